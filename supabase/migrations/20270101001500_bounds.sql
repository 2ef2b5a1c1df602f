-- No person writes as much as these bounds allow, in bytes; without one 8 MB would fit into an address, and weigh on
-- every list that shows it. What the server makes itself has none. No day of a school lies outside of these years: a
-- phone cannot read "infinity" or the year 294000, and shows no screen that holds one. This looks at the tables of the
-- files before it; a later one bounds its own columns, in the same way.
do $$
declare
  place record;
begin
  for place in
    select c.oid::regclass as name, string_agg(format(bound, a.attname), ' and ' order by a.attnum) as bounds
    from pg_class c join pg_attribute a on a.attrelid = c.oid
    cross join lateral (
      select case
        when a.atttypid in ('date'::regtype, 'timestamptz'::regtype)
          then '%I between ''1900-01-01'' and ''2200-01-01'''
        when a.attname in ('content_snapshot', 'errors') then null
        when a.attname in ('body', 'contract_paiement_text', 'contract_image_text', 'contract_parents_text',
                           'reglement_interieur_text') then 'pg_column_size(%I) <= 200000'
        when a.atttypid in ('text'::regtype, 'jsonb'::regtype) then 'pg_column_size(%I) <= 20000'
        -- Of texts or ids, not of lists or gaps.
        when a.atttypid = 'text[]'::regtype or a.attname = 'preferred_services'
          then 'pg_column_size(%1$I) <= 20000 and array_ndims(%1$I) = 1 and array_position(%1$I, null) is null'
      end
    ) b (bound)
    where (c.relnamespace = 'public'::regnamespace or c.oid = 'private.accounts'::regclass) and c.relkind = 'r'
      and a.attnum > 0 and bound is not null
    group by c.oid
  loop
    execute format('alter table %s add constraint bounds check (%s)', place.name, place.bounds);
  end loop;
end $$;
