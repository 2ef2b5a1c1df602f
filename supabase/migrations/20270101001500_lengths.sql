-- No person writes as much as these bounds allow, in bytes; without one 8 MB would fit into an address, and weigh on
-- every list that shows it. What the server makes itself has none. This looks at the tables of the files before it; a
-- later one bounds its own columns, by `check (pg_column_size(…) <= …)`.
do $$
declare
  place record;
begin
  for place in
    select c.oid::regclass as name,
           string_agg(format('pg_column_size(%I) <= %s', a.attname, case
             when a.attname in ('body', 'contract_paiement_text', 'contract_image_text', 'contract_parents_text',
                                'reglement_interieur_text') then 200000
             else 20000
           end), ' and ' order by a.attnum) as bounds
    from pg_class c join pg_attribute a on a.attrelid = c.oid
    where (c.relnamespace = 'public'::regnamespace or c.oid = 'private.accounts'::regclass) and c.relkind = 'r'
      and a.attnum > 0 and a.atttypid in ('text'::regtype, 'text[]'::regtype, 'jsonb'::regtype)
      and a.attname not in ('content_snapshot', 'errors')
    group by c.oid
  loop
    execute format('alter table %s add constraint lengths check (%s)', place.name, place.bounds);
  end loop;
end $$;
