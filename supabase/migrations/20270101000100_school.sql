-- The ground of every other file: who is calling, refusals, the audit log; then the school itself.
-- Some functions here name tables of later files.
set check_function_bodies = off;

-- Older projects of the platform grant everything to everyone, newer ones nothing to anybody, the server functions
-- included. Here each table and procedure grants what it needs.
alter default privileges for role postgres revoke execute on functions from public;
alter default privileges for role postgres in schema public revoke execute on functions from anon, authenticated;
alter default privileges for role postgres in schema public revoke all on tables from anon, authenticated;

create schema private;
grant usage on schema private to authenticated, service_role;

-- "Secrétaire" → "secretaire", as the app compares role names.
create function private.plain(value text) returns text
language sql immutable set search_path = '' as $$
  select lower(regexp_replace(normalize(value, nfd), '[\u0300-\u036f]', '', 'g'))
$$;

-- Whether people of this role direct their school, however it writes the name.
create function private.directs(role text) returns boolean
language sql immutable set search_path = '' as $$
  select coalesce(private.plain(role) in ('directeur', 'directrice'), false)
$$;

-- The sign-in account of the caller. A token outlives its session by up to an hour, and is nobody's then: a new password
-- shuts out every other phone at once. One of no session is the operator's (`act_for`).
create function private.signed_in() returns uuid
language plpgsql stable security definer set search_path = '' as $$
declare
  claims  jsonb := auth.jwt();
  session uuid := claims ->> 'session_id';
begin
  if session is null or exists (select from auth.sessions where id = session) then
    return claims ->> 'sub';
  end if;
  return null;
end $$;

-- Only an active account counts as a caller: a blocked person with an open session is a stranger.
-- Every row rule asks these helpers; in plpgsql their plans last for the connection, in SQL for one request.
create function private.me() returns uuid
language plpgsql stable security definer set search_path = '' as $$
begin
  return (select id from private.accounts where auth_id = (select private.signed_in()) and status = 'actif');
end $$;

create function private.my_school() returns uuid
language plpgsql stable security definer set search_path = '' as $$
begin
  return (select school_id from private.accounts where auth_id = (select private.signed_in()) and status = 'actif');
end $$;

create function private.my_role() returns text
language plpgsql stable security definer set search_path = '' as $$
begin
  return (
    select private.plain(r.name)
    from private.accounts a join public.roles r on r.id = a.role_id
    where a.auth_id = (select private.signed_in()) and a.status = 'actif'
  );
end $$;

create function private.is_direction() returns boolean
language sql stable security definer set search_path = '' as $$
  select private.directs(private.my_role())
$$;

-- The school that the caller directs; null for everybody else, and so no row's.
create function private.directed_school() returns uuid
language plpgsql stable security definer set search_path = '' as $$
begin
  return case when private.is_direction() then private.my_school() end;
end $$;

create function private.is_office() returns boolean
language sql stable security definer set search_path = '' as $$
  select coalesce(private.my_role() in ('secretaire', 'comptable'), false)
$$;

create function private.is_parent() returns boolean
language sql stable security definer set search_path = '' as $$
  select coalesce(private.my_role() = 'parent', false)
$$;

-- Direction, office and every class role, the ones a school adds included.
create function private.is_staff() returns boolean
language sql stable security definer set search_path = '' as $$
  select coalesce(private.my_role() not in ('', 'parent'), false)
$$;

create function private.sees_all_classes() returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (
    select from private.accounts
    where id = private.me()
      and (coalesce(access_scope, 'all') = 'all'
           or private.is_direction() or private.is_office() or private.is_parent())
  )
$$;

-- Also for members of the staff who have children here.
create function private.my_families() returns setof uuid
language sql stable security definer set search_path = '' as $$
  select id from public.families where parent_user_id = (select private.me())
$$;

create function private.my_children() returns setof uuid
language sql stable security definer set search_path = '' as $$
  select id from public.students where family_id in (select private.my_families())
$$;

create function private.my_classes() returns setof uuid
language plpgsql stable security definer set search_path = '' as $$
begin
  return query
  select id from public.classes
  where school_id = (select private.my_school())
    and (select private.is_staff() and private.sees_all_classes())
  union
  select class_id from public.teacher_assignments
  where teacher_id = (select private.me()) and (select private.is_staff())
  union
  select class_id from public.students
  where family_id in (select private.my_families()) and (select private.is_parent())
    and class_id is not null and status not in ('inactif', 'exclu');
end $$;

create function private.reachable_students() returns setof uuid
language plpgsql stable security definer set search_path = '' as $$
begin
  return query
  select id from public.students
  where school_id = (select private.my_school())
    and (select private.is_staff())
    and ((select private.sees_all_classes()) or class_id in (select private.my_classes()))
  union
  select private.my_children();
end $$;

create function private.school_now(school uuid) returns timestamp
language sql stable security definer set search_path = '' as $$
  select now() at time zone timezone from public.school_config where school_id = school
$$;

create function private.school_today(school uuid) returns date
language sql stable security definer set search_path = '' as $$
  select private.school_now(school)::date
$$;

-- Callers look for the code; the sentence reaches the user when they do not know it.
create function private.refuse(code text, sentence text, state text default 'P0001') returns void
language plpgsql set search_path = '' as $$
begin
  raise exception '%: %', code, sentence using errcode = state;
end $$;

create function private.deny() returns void
language sql set search_path = '' as $$
  select private.refuse('ACCESS_DENIED', 'Action non autorisée', '42501')
$$;

create function private.must_be_me(person uuid) returns void
language plpgsql stable set search_path = '' as $$
begin
  if person is null or person is distinct from private.me() then
    perform private.deny();
  end if;
end $$;

create function private.must_be_school(school uuid) returns void
language plpgsql stable set search_path = '' as $$
begin
  if school is null or school is distinct from private.my_school() then
    perform private.deny();
  end if;
end $$;

create function private.must_be_direction() returns void
language plpgsql stable set search_path = '' as $$
begin
  if not private.is_direction() then
    perform private.deny();
  end if;
end $$;

create function private.must_be_staff() returns void
language plpgsql stable set search_path = '' as $$
begin
  if not private.is_staff() then
    perform private.deny();
  end if;
end $$;

-- The file ("bucket/path") behind a signed address of this project's own storage, else null: the school opens on its own
-- phones what parents send. The token's issuer is the project's own address, and no caller can change it.
create function private.signed_file(address text) returns text
language sql stable set search_path = '' as $$
  select substring(substr(address, length(home) + 1) from '^([^?]+)\?token=[A-Za-z0-9._-]+$')
  from regexp_replace(auth.jwt() ->> 'iss', '/auth/v1$', '/storage/v1/object/sign/') home
  where starts_with(address, home)
$$;

-- On a phone network a request can arrive and its answer get lost; the person presses again. So the phone names the
-- rows that a press creates, and one that arrives twice is taken once.

-- Whether this row stands already. Refuses CANCELLED_SINCE when it no longer counts: the phone sends the row of that id
-- once more, under a new one. Refuses ALREADY_SENT when it stands with other content than the columns given here.
create function private.already_stored(p_table regclass, p_id uuid, p_content jsonb) returns boolean
language plpgsql security definer set search_path = '' as $$
declare
  standing jsonb;
begin
  -- The second request waits here for the first, if that is still at work.
  perform pg_advisory_xact_lock(hashtextextended(p_id::text, 0));
  execute format('select to_jsonb(t) from %s t where id = $1', p_table) into standing using p_id;
  if standing ->> 'status' in ('annule', 'annulee', 'refusee', 'cancelled', 'used', 'revoked', 'expired')
     or coalesce(standing ->> 'cancelled_at', standing ->> 'deleted_at') is not null then
    perform private.refuse('CANCELLED_SINCE', p_id::text);
  end if;
  if standing || p_content <> standing then
    perform private.refuse('ALREADY_SENT', 'Déjà envoyé avec un autre contenu');
  end if;
  return standing is not null;
end $$;

-- For the tables that the app inserts into itself: skips a row that stands, so that nobody is told twice. The arguments
-- are the columns that make its content, the author's among them.
create function private.once() returns trigger
language plpgsql set search_path = '' as $$
begin
  if current_user = 'authenticated'
     and private.already_stored(tg_relid, new.id, (select jsonb_object_agg(key, value) from jsonb_each(to_jsonb(new))
                                                   where key = any (tg_argv))) then
    return null;
  end if;
  return new;
end $$;

grant execute on all functions in schema private to authenticated;
-- Triggers refuse the server functions too.
grant execute on function private.plain, private.refuse, private.deny to service_role;

create table public.schools (
  id         uuid primary key default gen_random_uuid(),
  name       text not null,
  address    text,
  city       text,
  phone      text,
  email      text,
  logo_url   text,
  ice        text,
  if_fiscal  text,
  patente    text,
  rc         text,
  cnss       text,
  created_at timestamptz not null default clock_timestamp()
);

create table private.audit_log (
  id         uuid primary key default gen_random_uuid(),
  school_id  uuid not null references public.schools,
  who        uuid not null,
  what       text not null,
  details    jsonb not null,
  created_at timestamptz not null default clock_timestamp()
);

create function private.trace(what text, details jsonb) returns void
language sql security definer set search_path = '' as $$
  insert into private.audit_log (school_id, who, what, details)
  values (private.my_school(), private.me(), what, details)
$$;

create table public.school_config (
  id                                 uuid primary key default gen_random_uuid(),
  school_id                          uuid not null unique references public.schools,
  msg_parent_to_director             boolean not null default true,
  msg_parent_to_teacher              boolean not null default true,
  staff_specialties                  text[],
  timezone                           text not null default 'Africa/Casablanca',
  attendance_schedule                jsonb not null default '{
    "1": {"open": true, "from": "08:00", "to": "18:00"},
    "2": {"open": true, "from": "08:00", "to": "18:00"},
    "3": {"open": true, "from": "08:00", "to": "18:00"},
    "4": {"open": true, "from": "08:00", "to": "18:00"},
    "5": {"open": true, "from": "08:00", "to": "18:00"},
    "6": {"open": false},
    "7": {"open": false}}',
  attendance_min_children            integer not null default 3 check (attendance_min_children >= 0),
  attendance_late_grace_min          integer not null default 15 check (attendance_late_grace_min >= 0),
  geo_pointage_enabled               boolean not null default false,
  school_lat                         double precision check (school_lat between -90 and 90),
  school_lng                         double precision check (school_lng between -180 and 180),
  geo_radius_m                       integer not null default 150 check (geo_radius_m between 10 and 5000),
  trimester_months                   integer not null default 3 check (trimester_months >= 2),
  semester_months                    integer not null default 5,
  parent_payment_declaration_enabled boolean not null default true,
  parent_billing_visible             boolean not null default true,
  reminder_j_minus_3_enabled         boolean not null default true,
  reminder_j_plus_1_enabled          boolean not null default true,
  reminder_j_plus_7_enabled          boolean not null default true,
  reminder_j_plus_15_enabled         boolean not null default false,
  reminder_j_plus_30_enabled         boolean not null default false,
  auto_send_credentials              boolean not null default false,
  reminder_popup_enabled             boolean not null default true,
  reminder_banner_enabled            boolean not null default true,
  reminder_popup_threshold_days      integer not null default 15 check (reminder_popup_threshold_days between 1 and 90),
  reminder_popup_snooze_hours        integer not null default 24 check (reminder_popup_snooze_hours between 1 and 720),
  reminder_popup_frequency           text not null default 'once_per_day'
    check (reminder_popup_frequency in ('once_per_day', 'every_launch', 'weekly')),
  auto_invoice_enabled               boolean not null default false,
  auto_invoice_day                   integer not null default 1,
  auto_invoice_trimestre_months      integer not null default 3,
  auto_invoice_semestre_months       integer not null default 5,
  bank_name                          text,
  bank_rib                           text,
  bank_account_holder                text,
  cantine_occasionnel_prix           numeric(12, 2) not null default 30 check (cantine_occasionnel_prix >= 0),
  cantine_reservation_deadline       text not null default '24h'
    check (cantine_reservation_deadline in ('12h', '24h', '48h')),
  cantine_auto_confirm               boolean not null default true,
  cantine_occasional_enabled         boolean not null default true,
  cantine_menu_mode                  text not null default 'tableau',
  cantine_week_enabled               boolean not null default false,
  cantine_week_price                 numeric(12, 2) check (cantine_week_price >= 0),
  garde_quotidien_prix               numeric(12, 2) check (garde_quotidien_prix >= 0),
  garde_demi_journee_prix            numeric(12, 2) check (garde_demi_journee_prix >= 0),
  garde_demi_journee_day             integer,
  garde_auto_confirm                 boolean not null default true,
  contract_paiement_text             text not null default '',
  contract_image_text                text not null default '',
  contract_parents_text              text not null default '',
  reglement_interieur_text           text not null default '',
  contract_content_version           integer not null default 1,
  payment_modes                      jsonb default '{"cash": true, "check": true, "transfer": true, "card": false}',
  moments_enabled                    boolean not null default true,
  moments_max_seconds                integer not null default 30,
  moments_max_clips                  integer not null default 5,
  moments_retention_days             integer not null default 30,
  moments_max_mb                     integer not null default 50,
  moments_daily_limit                integer not null default 50,
  created_at                         timestamptz not null default clock_timestamp(),
  check (trimester_months < semester_months)
);

create table public.school_years (
  id         uuid primary key default gen_random_uuid(),
  school_id  uuid not null references public.schools,
  name       text not null,
  start_date date not null,
  end_date   date not null,
  status     text not null default 'draft' check (status in ('draft', 'active', 'closed')),
  closed_by  uuid,
  created_at timestamptz not null default clock_timestamp(),
  unique (school_id, id),
  unique (school_id, name)
);
create unique index school_years_one_active on public.school_years (school_id) where status = 'active';

create table public.levels (
  id         uuid primary key default gen_random_uuid(),
  school_id  uuid not null references public.schools,
  name       text not null,
  sort_order integer not null,
  profile    text not null,
  created_at timestamptz not null default clock_timestamp(),
  unique (school_id, id),
  unique (school_id, name)
);

create table public.subjects (
  id         uuid primary key default gen_random_uuid(),
  school_id  uuid not null references public.schools,
  name       text not null,
  created_at timestamptz not null default clock_timestamp(),
  unique (school_id, id)
);

create table public.classes (
  id             uuid primary key default gen_random_uuid(),
  school_id      uuid not null references public.schools,
  school_year_id uuid not null,
  level_id       uuid not null,
  name           text not null,
  capacity       integer,
  created_at     timestamptz not null default clock_timestamp(),
  constraint classes_school_year_id_fkey
    foreign key (school_id, school_year_id) references public.school_years (school_id, id),
  constraint classes_level_id_fkey foreign key (school_id, level_id) references public.levels (school_id, id),
  unique (school_id, id)
);

create table public.roles (
  id         uuid primary key default gen_random_uuid(),
  school_id  uuid not null references public.schools,
  name       text not null,
  created_at timestamptz not null default clock_timestamp(),
  unique (school_id, id),
  unique (school_id, name)
);

alter table public.schools enable row level security;
grant select, update (name, address, city, phone, email, logo_url, ice, if_fiscal, patente, rc, cnss)
  on public.schools to authenticated;
grant select on public.schools to service_role;
create policy "members read their school" on public.schools
  for select to authenticated using (id = (select private.my_school()));
create policy "the direction changes its school" on public.schools
  for update to authenticated using (id = (select private.directed_school()));

alter table public.school_config enable row level security;
grant select, update (
  msg_parent_to_director, msg_parent_to_teacher, staff_specialties, timezone, attendance_schedule,
  attendance_min_children, attendance_late_grace_min, geo_pointage_enabled, school_lat, school_lng, geo_radius_m,
  trimester_months, semester_months, parent_payment_declaration_enabled, parent_billing_visible,
  reminder_j_minus_3_enabled, reminder_j_plus_1_enabled, reminder_j_plus_7_enabled, reminder_j_plus_15_enabled,
  reminder_j_plus_30_enabled, auto_send_credentials, reminder_popup_enabled, reminder_banner_enabled,
  reminder_popup_threshold_days, reminder_popup_snooze_hours, reminder_popup_frequency, auto_invoice_enabled,
  auto_invoice_day, auto_invoice_trimestre_months, auto_invoice_semestre_months, bank_name, bank_rib,
  bank_account_holder, cantine_occasionnel_prix, cantine_reservation_deadline, cantine_auto_confirm,
  cantine_occasional_enabled, cantine_menu_mode, cantine_week_enabled, cantine_week_price, garde_quotidien_prix,
  garde_demi_journee_prix, garde_demi_journee_day, garde_auto_confirm
) on public.school_config to authenticated;
create policy "members read the settings" on public.school_config
  for select to authenticated using (school_id = (select private.my_school()));
create policy "the direction changes the settings" on public.school_config
  for update to authenticated
  using (school_id = (select private.directed_school()));

alter table public.school_years enable row level security;
grant select, insert (id, school_id, name, start_date, end_date, status),
  update (name, start_date, end_date, status, closed_by) on public.school_years to authenticated;
create policy "members read the years" on public.school_years
  for select to authenticated using (school_id = (select private.my_school()));
create policy "the direction adds years" on public.school_years
  for insert to authenticated
  with check (school_id = (select private.directed_school()));
create policy "the direction changes years" on public.school_years
  for update to authenticated
  using (school_id = (select private.directed_school()));
create trigger school_years_once before insert on public.school_years
  for each row execute function private.once('school_id', 'name', 'start_date', 'end_date');

alter table public.levels enable row level security;
grant select on public.levels to authenticated;
create policy "members read the levels" on public.levels
  for select to authenticated using (school_id = (select private.my_school()));

alter table public.subjects enable row level security;
grant select, insert (school_id, name) on public.subjects to authenticated;
create policy "the direction reads the subjects" on public.subjects
  for select to authenticated
  using (school_id = (select private.directed_school()));
create policy "the direction adds subjects" on public.subjects
  for insert to authenticated
  with check (school_id = (select private.directed_school()));

alter table public.classes enable row level security;
grant select, insert (id, school_id, school_year_id, level_id, name, capacity),
  update (name, capacity, level_id), delete
  on public.classes to authenticated;
create policy "members read the classes" on public.classes
  for select to authenticated using (school_id = (select private.my_school()));
create policy "the direction adds classes" on public.classes
  for insert to authenticated
  with check (school_id = (select private.directed_school()));
create policy "the direction changes classes" on public.classes
  for update to authenticated
  using (school_id = (select private.directed_school()));
create policy "the direction deletes classes" on public.classes
  for delete to authenticated
  using (school_id = (select private.directed_school()));
create trigger classes_once before insert on public.classes
  for each row execute function private.once(
    'school_id', 'school_year_id', 'level_id', 'name', 'capacity');

alter table public.roles enable row level security;
grant select on public.roles to authenticated;
create policy "members read the roles" on public.roles
  for select to authenticated using (school_id = (select private.my_school()));

-- The app writes none of these, so a school is born with them.
create function private.equip_school() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into public.school_config (school_id) values (new.id);
  insert into public.roles (school_id, name)
  select new.id, name
  from unnest(array['Directeur', 'Directrice', 'Secrétaire', 'Comptable', 'Enseignant', 'Educateur', 'Educatrice',
                    'Assistant(e)', 'Parent']) name;
  insert into public.levels (school_id, name, sort_order, profile)
  select new.id, name, place, 'PE'
  from unnest(array['Crèche', 'PS', 'MS', 'GS']) with ordinality level (name, place);
  insert into public.subjects (school_id, name) values (new.id, 'Éveil PE');
  return null;
end $$;
create trigger schools_equip after insert on public.schools
  for each row execute function private.equip_school();

create function private.check_school_year() returns trigger
language plpgsql set search_path = '' as $$
begin
  if new.end_date <= new.start_date then
    perform private.refuse('BAD_DATES', 'La fin de l''année doit suivre son début');
  end if;
  return new;
end $$;
create trigger school_years_dates before insert or update on public.school_years
  for each row execute function private.check_school_year();

-- Children who wait for their first payment count too: without a class they would vanish from every list.
create function private.keep_class_with_students() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if exists (select from public.students where class_id = old.id and status in ('actif', 'paiement_requis')) then
    perform private.refuse('CLASS_HAS_STUDENTS', 'Impossible de supprimer un groupe avec des élèves actifs');
  end if;
  return old;
end $$;
create trigger classes_guard before delete on public.classes
  for each row execute function private.keep_class_with_students();

-- The direction. Gives the version of the texts, a new one when any of them has changed.
create function public.rpc_update_contract_texts(
  p_school_id uuid, p_paiement text, p_image text, p_parents text, p_reglement text
) returns integer
language plpgsql security definer set search_path = '' as $$
declare
  version integer;
begin
  perform private.must_be_direction();
  perform private.must_be_school(p_school_id);
  update public.school_config
  set contract_paiement_text = paiement,
      contract_image_text = image,
      contract_parents_text = parents,
      reglement_interieur_text = reglement,
      contract_content_version = contract_content_version + (
        (contract_paiement_text, contract_image_text, contract_parents_text, reglement_interieur_text)
        <> (paiement, image, parents, reglement))::integer
  from (select coalesce(p_paiement, ''), coalesce(p_image, ''), coalesce(p_parents, ''), coalesce(p_reglement, ''))
       typed (paiement, image, parents, reglement)
  where school_id = p_school_id
  returning contract_content_version into version;
  return version;
end $$;
grant execute on function public.rpc_update_contract_texts to authenticated;

-- How a school begins: the operator makes the sign-in account, then runs this in the SQL console.
create function private.open_school(
  p_name text, p_director_email text, p_first_name text, p_last_name text,
  p_year text, p_first_day date, p_last_day date
) returns uuid
language plpgsql set search_path = '' as $$
declare
  director uuid;
  school   uuid;
begin
  select id into director from auth.users
  where email = lower(btrim(p_director_email)) and email_confirmed_at is not null;
  if director is null then
    perform private.refuse('NO_SIGN_IN_ACCOUNT',
                           'Créez d''abord le compte de connexion de cette adresse, et confirmez-le');
  end if;
  insert into public.schools (name) values (p_name) returning id into school;
  -- Else a school without a canteen sells meals.
  update public.school_config set cantine_occasional_enabled = false where school_id = school;
  insert into private.accounts (auth_id, school_id, role_id, first_name, last_name, email)
  select director, school, id, p_first_name, p_last_name, lower(btrim(p_director_email))
  from public.roles where school_id = school and name = 'Directeur';
  insert into public.school_years (school_id, name, start_date, end_date, status)
  values (school, p_year, p_first_day, p_last_day, 'active');
  return school;
end $$;

-- The operator, in the SQL console, acts for a school as one of its direction. Gives the school.
create function private.act_for(p_director_email text) returns uuid
language plpgsql set search_path = '' as $$
begin
  perform set_config('request.jwt.claims', jsonb_build_object('sub', auth_id)::text, true)
  from private.accounts where email = lower(btrim(p_director_email));
  if not found or not private.is_direction() then
    perform private.refuse('NO_SIGN_IN_ACCOUNT', 'Personne de la direction ne se connecte avec cette adresse');
  end if;
  return private.my_school();
end $$;

-- The operator: closes the active year and begins one that the direction has made in the app. There is no way back to an
-- earlier year once children are in the later one: they would move up a second time.
create function private.begin_school_year(p_director_email text, p_year text) returns void
language plpgsql set search_path = '' as $$
declare
  school uuid := private.act_for(p_director_email);
begin
  if exists (
    select
    from public.school_years begun
    join public.school_years later on later.school_id = school and later.start_date > begun.start_date
    join public.students s on s.school_year_id = later.id and s.status not in ('inactif', 'exclu')
    where begun.school_id = school and begun.name = p_year
  ) then
    perform private.refuse('YEAR_HAS_CHILDREN', 'Des enfants sont déjà dans l''année suivante');
  end if;
  -- One that was begun too early is a draft again.
  update public.school_years y
  set status = case when y.start_date > begun.start_date then 'draft' else 'closed' end, closed_by = private.me()
  from public.school_years begun
  where y.school_id = school and y.status = 'active' and y.id <> begun.id
    and begun.school_id = school and begun.name = p_year;
  update public.school_years set status = 'active', closed_by = null where school_id = school and name = p_year;
  if not found then
    perform private.refuse('NO_SCHOOL_YEAR', 'Année scolaire introuvable');
  end if;
end $$;
