create table private.accounts (
  id                   uuid primary key default gen_random_uuid(),
  auth_id              uuid unique references auth.users on delete set null,
  school_id            uuid not null references public.schools,
  role_id              uuid not null,
  first_name           text,
  last_name            text,
  email                text,
  phone                text,
  cin                  text,
  contract_type        text,
  avatar_url           text,
  hire_date            date,
  status               text not null default 'actif' check (status in ('actif', 'bloque', 'inactif', 'archive')),
  civility             text check (civility in ('Mr', 'Mme')),
  access_scope         text check (access_scope in ('all', 'assigned')),
  teaching_specialties text[],
  must_change_password boolean not null default false,
  created_at           timestamptz not null default clock_timestamp(),
  constraint accounts_role_id_fkey foreign key (school_id, role_id) references public.roles (school_id, id),
  unique (school_id, id)
);
create index on private.accounts (avatar_url);

alter table public.school_years add constraint school_years_closed_by_fkey
  foreign key (school_id, closed_by) references private.accounts (school_id, id);

create table public.teacher_assignments (
  id              uuid primary key default gen_random_uuid(),
  school_id       uuid not null references public.schools,
  school_year_id  uuid not null,
  teacher_id      uuid not null,
  class_id        uuid not null,
  subject_id      uuid not null,
  is_main_teacher boolean not null default false,
  created_at      timestamptz not null default clock_timestamp(),
  constraint teacher_assignments_school_year_id_fkey
    foreign key (school_id, school_year_id) references public.school_years (school_id, id),
  constraint teacher_assignments_teacher_id_fkey
    foreign key (school_id, teacher_id) references private.accounts (school_id, id),
  constraint teacher_assignments_class_id_fkey
    foreign key (school_id, class_id) references public.classes (school_id, id) on delete cascade,
  constraint teacher_assignments_subject_id_fkey
    foreign key (school_id, subject_id) references public.subjects (school_id, id),
  unique (class_id, teacher_id)
);
create index on public.teacher_assignments (teacher_id);
create index on public.teacher_assignments (school_id);

create table public.families (
  id                 uuid primary key default gen_random_uuid(),
  school_id          uuid not null references public.schools,
  father_name        text,
  mother_name        text,
  phone_primary      text not null default '',
  phone_secondary    text,
  email              text,
  address            text,
  city               text,
  emergency_contact  text,
  emergency_phone    text,
  emergency_relation text,
  father_profession  text,
  mother_profession  text,
  parent_user_id     uuid unique,
  created_at         timestamptz not null default clock_timestamp(),
  constraint families_parent_user_id_fkey
    foreign key (school_id, parent_user_id) references private.accounts (school_id, id),
  unique (school_id, id)
);

create table public.family_members (
  id         uuid primary key default gen_random_uuid(),
  school_id  uuid not null references public.schools,
  family_id  uuid not null,
  user_id    uuid not null unique,
  created_at timestamptz not null default clock_timestamp(),
  constraint family_members_family_id_fkey
    foreign key (school_id, family_id) references public.families (school_id, id) on delete cascade,
  constraint family_members_user_id_fkey
    foreign key (school_id, user_id) references private.accounts (school_id, id)
);

create table public.push_tokens (
  id          uuid primary key default gen_random_uuid(),
  school_id   uuid not null references public.schools,
  user_id     uuid not null,
  expo_token  text not null,
  platform    text not null,
  app_version text,
  language    text not null default 'fr' check (language in ('fr', 'ar')),
  updated_at  timestamptz,
  -- Its notices end with it.
  session_id  uuid references auth.sessions on delete cascade,
  created_at  timestamptz not null default clock_timestamp(),
  constraint push_tokens_user_id_fkey
    foreign key (school_id, user_id) references private.accounts (school_id, id) on delete cascade,
  unique (user_id, expo_token)
);
create index on public.push_tokens (expo_token);
create index on public.push_tokens (session_id);

create function private.parent_roles() returns setof uuid
language sql stable security definer set search_path = '' as $$
  select id from public.roles where school_id = (select private.my_school()) and private.plain(name) = 'parent'
$$;
grant execute on function private.parent_roles to authenticated;

-- Everybody's public face, with the private columns blank for those who may not see them. Keys and plain
-- columns come straight from the one table, so that the REST interface follows its links through the view.
create view public.users with (security_barrier) as
select
  id,
  auth_id,
  school_id,
  role_id,
  first_name,
  last_name,
  case
    when auth_id = (select auth.uid()) or (select private.is_direction())
      or ((select private.is_office()) and role_id in (select private.parent_roles())) then email
  end as email,
  case
    when auth_id = (select auth.uid()) or (select private.is_direction())
      or ((select private.is_office()) and role_id in (select private.parent_roles())) then phone
  end as phone,
  case when auth_id = (select auth.uid()) or (select private.is_direction()) then cin end as cin,
  case when auth_id = (select auth.uid()) or (select private.is_direction()) then contract_type end as contract_type,
  avatar_url,
  case when auth_id = (select auth.uid()) or (select private.is_direction()) then hire_date end as hire_date,
  status,
  civility,
  case when auth_id = (select auth.uid()) or (select private.is_direction()) then access_scope end as access_scope,
  case
    when auth_id = (select auth.uid()) or (select private.is_direction()) then teaching_specialties
  end as teaching_specialties,
  case
    when auth_id = (select auth.uid()) or (select private.is_direction()) then must_change_password
  end as must_change_password,
  created_at
from private.accounts
where auth_id = (select private.signed_in())
   or (school_id = (select private.my_school())
       and (not (select private.is_parent()) or role_id not in (select private.parent_roles())));

grant select, update (
  role_id, first_name, last_name, email, phone, cin, contract_type, avatar_url, hire_date, status, civility,
  access_scope, teaching_specialties, must_change_password
) on public.users to authenticated;

alter table public.teacher_assignments enable row level security;
grant select, insert (school_id, school_year_id, teacher_id, class_id, subject_id, is_main_teacher),
  update (is_main_teacher, subject_id), delete on public.teacher_assignments to authenticated;
create policy "members read the assignments" on public.teacher_assignments
  for select to authenticated using (school_id = (select private.my_school()));
create policy "the direction assigns" on public.teacher_assignments
  for insert to authenticated
  with check (school_id = (select private.directed_school()));
create policy "the direction changes assignments" on public.teacher_assignments
  for update to authenticated
  using (school_id = (select private.directed_school()));
create policy "the direction ends assignments" on public.teacher_assignments
  for delete to authenticated
  using (school_id = (select private.directed_school()));

alter table public.families enable row level security;
grant select, insert (
  id, school_id, father_name, mother_name, phone_primary, phone_secondary, email, address, city, emergency_contact,
  emergency_phone, emergency_relation, father_profession, mother_profession
), update (
  father_name, mother_name, phone_primary, phone_secondary, email, address, city, emergency_contact,
  emergency_phone, emergency_relation
), delete on public.families to authenticated;
create policy "the staff reads families, a parent the own" on public.families
  for select to authenticated
  using (school_id = (select private.my_school())
         and ((select private.is_staff()) or parent_user_id = (select private.me())));
create policy "direction and office add families" on public.families
  for insert to authenticated
  with check (school_id = (select private.my_school())
              and (select private.is_direction() or private.is_office()));
create policy "the staff changes families, a parent the own" on public.families
  for update to authenticated
  using (school_id = (select private.my_school())
         and ((select private.is_staff()) or parent_user_id = (select private.me())));
create policy "direction and office delete families" on public.families
  for delete to authenticated
  using (school_id = (select private.my_school())
         and (select private.is_direction() or private.is_office()));
create trigger families_once before insert on public.families
  for each row execute function private.once(
    'school_id', 'father_name', 'mother_name', 'phone_primary', 'phone_secondary', 'email', 'address',
    'city');

-- At this address the direction opens the family's account: whoever chooses it becomes the parent.
create function private.guard_family_email() returns trigger
language plpgsql set search_path = '' as $$
begin
  if current_user = 'authenticated'
     and (private.is_direction() or private.is_office() or old.parent_user_id = private.me()) is not true then
    perform private.deny();
  end if;
  return new;
end $$;
create trigger families_guard_email before update on public.families
  for each row when (new.email is distinct from old.email) execute function private.guard_family_email();

-- A parent who is also the emergency contact is called by the new number there too; anybody else who shares the old one
-- keeps it. Without a number of their own, parents give the other's.
create function private.renew_emergency_phone() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  contact text := nullif(private.plain(btrim(old.emergency_contact)), '');
  phone   text := old.emergency_phone;
  own     text[] := array[old.phone_primary, new.phone_primary];
  others  text[] := array[old.phone_secondary, new.phone_secondary];
begin
  if contact = private.plain(btrim(old.mother_name)) then
    own := others;
    others := array[old.phone_primary, new.phone_primary];
  elsif (contact = private.plain(btrim(old.father_name))) is not true then
    return new;
  end if;
  new.emergency_phone := coalesce(
    nullif(btrim(case
      when phone = own[1] then own[2]
      when phone = others[1] and phone is distinct from own[2] then others[2]
    end), ''),
    phone);
  return new;
end $$;
create trigger families_renew_emergency_phone before update of phone_primary, phone_secondary on public.families
  for each row when (new.emergency_contact = old.emergency_contact and new.emergency_phone = old.emergency_phone)
  execute function private.renew_emergency_phone();

alter table public.family_members enable row level security;
grant select on public.family_members to authenticated;
create policy "members read their own row" on public.family_members
  for select to authenticated using (user_id = (select private.me()));

alter table public.push_tokens enable row level security;
grant select, insert (school_id, user_id, expo_token, platform, app_version, language, updated_at),
  update (school_id, user_id, expo_token, platform, app_version, language, updated_at), delete
  on public.push_tokens to authenticated;
grant select, delete on public.push_tokens to service_role;
create policy "own tokens" on public.push_tokens
  for all to authenticated using (user_id = (select private.me()));

-- Blocks an account's sign-in and ends its sessions, or allows it to sign in again.
create function private.ban(account uuid, banned boolean) returns void
language sql security definer set search_path = '' as $$
  update auth.users set banned_until = case when banned then timestamptz '2999-01-01' end where id = account;
  delete from auth.sessions where user_id = account and banned
$$;

create function private.ban_by_status() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform private.ban(new.auth_id, new.status <> 'actif');
  return null;
end $$;
create trigger accounts_ban after update of status on private.accounts
  for each row execute function private.ban_by_status();

-- The sign-in address and the one shown in the school are one: changed together or not at all. So is the one in the
-- account's identity: the sign-in service gives nobody else an address that still stands there.
create function private.follow_sign_in_address() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  update private.accounts set email = new.email where auth_id = new.id;
  update auth.identities set identity_data = identity_data || jsonb_build_object('email', new.email)
  where user_id = new.id and provider = 'email';
  return null;
end $$;
create trigger accounts_follow_address after update of email on auth.users
  for each row execute function private.follow_sign_in_address();

-- Writes the changed columns alone. Members change their own card, the direction everybody's with the
-- employment data, but not its own status or role: that could lock the school out.
create function private.update_user() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  account private.accounts;
  changes jsonb;
  allowed text[] := array['first_name', 'last_name', 'phone', 'cin', 'civility', 'avatar_url', 'must_change_password'];
begin
  -- Two directors who block each other at once would leave a school without one: the second is asked anew who it is.
  if (new.status, new.role_id) is distinct from (old.status, old.role_id) then
    perform from public.schools where id = old.school_id for no key update;
  end if;
  select * into account from private.accounts where id = old.id for no key update;
  if private.is_direction() then
    allowed := allowed || array['hire_date', 'contract_type', 'access_scope', 'teaching_specialties'];
    if account.id <> private.me() then
      allowed := allowed || array['status', 'role_id'];
    end if;
    if account.auth_id is null then
      allowed := allowed || array['email'];
    end if;
  else
    perform private.must_be_me(account.id);
  end if;
  select coalesce(jsonb_object_agg(key, value), '{}') into changes
  from jsonb_each(to_jsonb(new)) where value is distinct from to_jsonb(old) -> key;
  -- Everybody's phone loads the picture: it is a file of the school, not an address elsewhere.
  if changes - allowed <> '{}'
     or changes ->> 'avatar_url' <> '' and not private.may_read_file(changes ->> 'avatar_url') then
    perform private.deny();
  end if;
  account := jsonb_populate_record(account, changes);
  update private.accounts
  set role_id = account.role_id, first_name = account.first_name, last_name = account.last_name,
      email = account.email, phone = account.phone, cin = account.cin, contract_type = account.contract_type,
      avatar_url = account.avatar_url, hire_date = account.hire_date, status = account.status,
      civility = account.civility, access_scope = account.access_scope,
      teaching_specialties = account.teaching_specialties, must_change_password = account.must_change_password
  where id = account.id;
  return new;
end $$;
create trigger users_update instead of update on public.users
  for each row execute function private.update_user();

-- A phone passes from one account to another, and from one session to the next: its notices go to the last one alone.
create function private.take_over_push_token() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  new.session_id := auth.jwt() ->> 'session_id';
  delete from public.push_tokens where expo_token = new.expo_token and user_id <> new.user_id;
  return new;
end $$;
create trigger push_tokens_take_over before insert or update on public.push_tokens
  for each row execute function private.take_over_push_token();

-- Every member, with the caller's own rights: all classes, but for teachers whose account is limited to their own.
create function public.classes_for_me() returns setof public.classes
language sql stable set search_path = '' as $$
  select * from public.classes
  where (select private.sees_all_classes())
        or id in (select class_id from public.teacher_assignments where teacher_id = (select private.me()))
$$;
grant execute on function public.classes_for_me to authenticated;

-- Every member: the public face of the people named, or, with p_direction, of the active direction.
create function public.rpc_users_public(p_ids uuid[] default null, p_direction boolean default false)
returns table (id uuid, first_name text, last_name text, avatar_url text, civility text, role_name text)
language sql stable security definer set search_path = '' as $$
  select a.id, a.first_name, a.last_name, a.avatar_url, a.civility, r.name
  from private.accounts a join public.roles r on r.id = a.role_id
  where a.school_id = (select private.my_school())
    and (a.id = any (p_ids)
         or (p_ids is null and p_direction and a.status = 'actif' and private.directs(r.name)))
  order by a.created_at, a.id
$$;
grant execute on function public.rpc_users_public to authenticated;

-- Direction and office. Looks in every school, for a sign-in address is free only once.
create function public.check_email_exists(p_email text, p_id uuid default null) returns boolean
language plpgsql stable security definer set search_path = '' as $$
declare
  address text := lower(btrim(p_email));
begin
  if not private.is_direction() and not private.is_office() then
    perform private.deny();
  end if;
  return exists (select from auth.users where lower(email) = address and id is distinct from p_id)
      or exists (select from private.accounts
                 where lower(email) = address and coalesce(auth_id, id) is distinct from p_id);
end $$;
grant execute on function public.check_email_exists to authenticated;

-- The direction, for anyone else of its school.
create function public.toggle_user_auth_ban(p_user_id uuid, p_ban boolean) returns void
language plpgsql security definer set search_path = '' as $$
declare
  account uuid;
begin
  perform private.must_be_direction();
  select auth_id into account from private.accounts
  where id = p_user_id and school_id = private.my_school() and id <> private.me();
  if not found then
    perform private.deny();
  end if;
  perform private.ban(account, p_ban);
end $$;
grant execute on function public.toggle_user_auth_ban to authenticated;

-- The direction. Takes a specialty off the school's list and off everybody who has it.
create function public.remove_staff_specialty(p_specialty text) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform private.must_be_direction();
  update public.school_config
  set staff_specialties = array_remove(
    coalesce(nullif(staff_specialties, '{}'), array['Arabe', 'Français', 'Anglais']), p_specialty)
  where school_id = private.my_school();
  update private.accounts set teaching_specialties = array_remove(teaching_specialties, p_specialty)
  where school_id = private.my_school() and p_specialty = any (teaching_specialties);
end $$;
grant execute on function public.remove_staff_specialty to authenticated;

-- For the server function alone, which has asked who may and made the sign-in account: the member's row and
-- the link to the family, or neither. Nobody of a class role is born with every class.
create function public.add_member(p_member jsonb, p_family_id uuid default null) returns void
language plpgsql security definer set search_path = '' as $$
declare
  member uuid := p_member ->> 'id';
begin
  if private.already_stored('private.accounts', member, jsonb_build_object('auth_id', p_member -> 'auth_id')) then
    return;
  end if;
  insert into private.accounts (
    id, auth_id, school_id, role_id, first_name, last_name, email, phone, cin, contract_type, hire_date, civility,
    access_scope, teaching_specialties, must_change_password
  )
  select m.id, m.auth_id, m.school_id, m.role_id, m.first_name, m.last_name, m.email, m.phone, m.cin, m.contract_type,
         m.hire_date, m.civility,
         coalesce(m.access_scope, case
           when not private.directs(r.name) and private.plain(r.name) not in ('secretaire', 'comptable', 'parent')
           then 'assigned'
         end),
         m.teaching_specialties, true
  from jsonb_populate_record(null::private.accounts, p_member) m
  join public.roles r on r.id = m.role_id;
  if p_family_id is not null then
    update public.families set parent_user_id = member where id = p_family_id and parent_user_id is null;
    if not found then
      perform private.refuse('FAMILY_HAS_ACCOUNT', 'Cette famille a déjà un compte');
    end if;
  end if;
end $$;
grant execute on function public.add_member to service_role;
