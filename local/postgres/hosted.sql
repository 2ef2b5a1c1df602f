-- What a hosted project has beyond ../platform.sql: its services own their tables, and migrations run as `postgres`,
-- who is no superuser there.
create role postgres login createdb createrole replication bypassrls;
create role supabase_auth_admin login noinherit createrole;
create role supabase_storage_admin login noinherit createrole;
do $$
declare
  place record;
begin
  for place in select schemaname, tablename from pg_tables where schemaname in ('auth', 'storage') loop
    execute format('alter table %I.%I owner to supabase_%1$s_admin', place.schemaname, place.tablename);
    execute format('grant all on %I.%I to postgres', place.schemaname, place.tablename);
  end loop;
end $$;
grant usage on schema auth, storage, extensions to postgres, supabase_auth_admin, supabase_storage_admin;
grant anon, authenticated, service_role to postgres with admin option;
alter database postgres owner to postgres;
alter publication supabase_realtime owner to postgres;
