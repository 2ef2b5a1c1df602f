-- 99 more schools like the one that stands: every row again with ids of its own, side by side as schools write them.
create temporary table neighbour as
select number, id::text as model, md5(id::text || number)::uuid::text as school
from public.schools, generate_series(1, 99) number;

set session_replication_role = replica;
do $$
declare
  place record;
begin
  for place in
    select c.oid::regclass as name, string_agg(quote_ident(attname), ', ' order by attnum) as columns,
           string_agg(case
             when atttypid = 'uuid'::regtype then format('md5(%I::text || number)::uuid', attname)
             -- Files lie in the school's folder.
             when attname in ('photo_url', 'photo_urls') or c.oid = 'storage.objects'::regclass and attname = 'name'
               then format('replace(%I::text, model, school)::%s', attname, atttypid::regtype)
             else 't.' || quote_ident(attname)
           end, ', ' order by attnum) as values
    from pg_class c join pg_attribute a on a.attrelid = c.oid
    where c.relkind = 'r' and attnum > 0 and not attisdropped and attgenerated = ''
      and (c.relnamespace in ('public'::regnamespace, 'private'::regnamespace) or c.oid = 'storage.objects'::regclass)
      and c.relname not in ('app_settings', 'app_releases')
    group by c.oid
  loop
    execute format('insert into %s (%s) select %s from %1$s t, pg_temp.neighbour order by t.ctid, number',
                   place.name, place.columns, place.values);
  end loop;
end $$;
reset session_replication_role;
