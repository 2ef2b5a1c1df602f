set check_function_bodies = off;

-- Short enough to read out and to type: ten of 32 signs that cannot be taken for one another.
create function private.pickup_token() returns text
language sql volatile set search_path = '' as $$
  select string_agg(substr('ABCDEFGHJKLMNPQRSTUVWXYZ23456789', get_byte(bytes, place) % 32 + 1, 1), '')
  -- The bytes between hold the version of the id and are not all random.
  from uuid_send(gen_random_uuid()) bytes, unnest(array[0, 1, 2, 3, 4, 5, 10, 11, 12, 13]) place
$$;
grant execute on function private.pickup_token to authenticated;

-- Persons are named by their sign-in accounts here.
create table public.pickup_authorizations (
  id                  uuid primary key default gen_random_uuid(),
  school_id           uuid not null references public.schools,
  student_id          uuid not null,
  created_by          uuid not null default auth.uid(),
  authorized_name     text not null check (btrim(authorized_name) <> ''),
  authorized_relation text,
  method              text not null default 'qr' check (method in ('qr', 'cin')),
  cin                 text,
  photo_url           text,
  token               text not null unique default private.pickup_token(),
  status              text not null default 'active' check (status in ('active', 'used', 'revoked', 'expired')),
  scanned_by          uuid,
  scanned_at          timestamptz,
  revoked_at          timestamptz,
  -- Of the departure that ended it: taken back on that day, it counts again.
  departure_date      date,
  created_at          timestamptz not null default clock_timestamp(),
  constraint pickup_authorizations_student_id_fkey
    foreign key (school_id, student_id) references public.students (school_id, id),
  unique (school_id, id)
);
create index on public.pickup_authorizations (student_id, status);
create index on public.pickup_authorizations (school_id, status, created_at);

create table public.pickup_log (
  id                   uuid primary key default gen_random_uuid(),
  school_id            uuid not null references public.schools,
  student_id           uuid not null,
  picked_up_by         text not null,
  relation             text,
  authorization_id     uuid,
  is_authorized_parent boolean not null,
  scanned_by           uuid not null,
  method               text not null check (method in ('qr_scan', 'manual', 'parent_direct')),
  picked_up_at         timestamptz not null,
  proof_photo_url      text,
  created_at           timestamptz not null default clock_timestamp(),
  constraint pickup_log_student_id_fkey
    foreign key (school_id, student_id) references public.students (school_id, id),
  constraint pickup_log_authorization_id_fkey
    foreign key (school_id, authorization_id) references public.pickup_authorizations (school_id, id)
);
create index on public.pickup_log (school_id, picked_up_at);

alter table public.pickup_authorizations enable row level security;
grant select,
  insert (id, school_id, student_id, created_by, authorized_name, authorized_relation, method, cin, photo_url),
  update (status, revoked_at)
  on public.pickup_authorizations to authenticated;
create policy "staff read the authorisations, parents their children's" on public.pickup_authorizations
  for select to authenticated
  using (school_id = (select private.my_school())
         and ((select private.is_staff()) or student_id in (select private.my_children())));
create policy "parents authorise for their children" on public.pickup_authorizations
  for insert to authenticated
  with check (created_by = (select auth.uid()) and student_id in (select private.my_children())
              and (photo_url is null or starts_with(private.signed_file(photo_url), 'pickup-photos/')));
create policy "parents revoke what counts, and what may count again" on public.pickup_authorizations
  for update to authenticated
  using (school_id = (select private.my_school()) and (status = 'active' or departure_date is not null)
         and student_id in (select private.my_children()))
  with check (status = 'revoked');
create trigger pickup_authorizations_once before insert on public.pickup_authorizations
  for each row execute function private.once(
    'created_by', 'student_id', 'authorized_name', 'authorized_relation', 'method', 'cin');

-- Only parents take their authorisations back, and one whom the school has shut out no longer can.
create function private.end_authorizations() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  update public.pickup_authorizations set status = 'expired', departure_date = null
  where school_id = new.school_id and created_by = new.auth_id and (status = 'active' or departure_date is not null);
  return null;
end $$;
create trigger accounts_end_authorizations after update of status on private.accounts
  for each row when (new.status <> 'actif') execute function private.end_authorizations();

alter table public.pickup_log enable row level security;
grant select on public.pickup_log to authenticated;
create policy "staff read the log" on public.pickup_log
  for select to authenticated
  using (school_id = (select private.my_school()) and (select private.is_staff()));

-- The child leaves; that tells its family and ends its other authorisations. Day and time are the phone's, as with every
-- departure.
create function private.depart(student uuid, collector text, day date, clock text) returns void
language sql security definer set search_path = '' as $$
  insert into public.pe_daily_records (school_id, student_id, recorded_by, record_type, date, time, observation)
  values (private.my_school(), student, private.me(), 'checkout', day, clock, collector)
$$;

create function private.has_left(student uuid, day date) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (select from public.pe_daily_records
                 where student_id = student and date = day and record_type = 'checkout')
$$;

-- Whether this hand-over arrived. It no longer counts once the direction has deleted the departure.
create function private.handed_over(p_id uuid, p_content jsonb, day date) returns boolean
language plpgsql security definer set search_path = '' as $$
begin
  if not private.already_stored('public.pickup_log', p_id, p_content) then
    return false;
  elsif not private.has_left((select student_id from public.pickup_log where id = p_id), day) then
    perform private.refuse('CANCELLED_SINCE', p_id::text);
  end if;
  return true;
end $$;

-- A departure ends the child's authorisations: a new one would stay open until the next day.
create function private.refuse_authorization() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  -- A departure on its way in waits here, or is found.
  perform from public.students where id = new.student_id for no key update;
  if private.has_left(new.student_id, private.school_today(new.school_id)) then
    perform private.refuse('ALREADY_LEFT', 'Enfant déjà parti');
  end if;
  -- The school may be shutting this parent out: that waits for this one and ends it, or is found.
  perform from private.accounts where auth_id = new.created_by and status = 'actif' for share;
  if not found then
    perform private.deny();
  end if;
  return null;
end $$;
create trigger pickup_authorizations_refuse after insert on public.pickup_authorizations
  for each row execute function private.refuse_authorization();

-- Staff. Authorisation used, hand-over logged and child departed, all or nothing.
create function public.rpc_hand_over_child(
  p_authorization_id uuid, p_date date, p_time text, p_proof_photo_url text default null,
  p_id uuid default gen_random_uuid()
) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  permit public.pickup_authorizations;
begin
  perform private.must_be_staff();
  if private.handed_over(
    p_id, jsonb_build_object('authorization_id', p_authorization_id, 'scanned_by', auth.uid()), p_date) then
    return (select jsonb_build_object('authorization_id', authorization_id, 'picked_up_at', picked_up_at)
            from public.pickup_log where id = p_id);
  end if;
  -- A departure ends the child's other authorisations: of two at once the second waits here.
  perform from public.students
  where id = (select student_id from public.pickup_authorizations where id = p_authorization_id) for no key update;
  update public.pickup_authorizations
  set status = 'used', scanned_by = auth.uid(), scanned_at = clock_timestamp()
  where id = p_authorization_id and school_id = private.my_school() and status = 'active'
  returning * into permit;
  if permit.id is null then
    perform private.refuse('PICKUP_NOT_ACTIVE', 'Autorisation déjà utilisée ou annulée');
  end if;
  insert into public.pickup_log (id, school_id, student_id, picked_up_by, relation, authorization_id,
                                 is_authorized_parent, scanned_by, method, picked_up_at, proof_photo_url)
  values (p_id, permit.school_id, permit.student_id, permit.authorized_name, permit.authorized_relation, permit.id,
          false, permit.scanned_by, case permit.method when 'cin' then 'manual' else 'qr_scan' end, permit.scanned_at,
          p_proof_photo_url);
  perform private.depart(permit.student_id, permit.authorized_name, p_date, p_time);
  return jsonb_build_object('authorization_id', permit.id, 'picked_up_at', permit.scanned_at);
end $$;
grant execute on function public.rpc_hand_over_child to authenticated;

-- Staff. The same for one of the child's own parents, who needs no authorisation. With `p_first` it refuses ALREADY_LEFT
-- when the child's departure on that day is known.
create function public.rpc_hand_over_to_parent(
  p_student_id uuid, p_picked_up_by text, p_date date, p_time text, p_relation text default null,
  p_id uuid default gen_random_uuid(), p_first boolean default false
) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform private.must_be_staff();
  if not exists (select from public.students where id = p_student_id and school_id = private.my_school()) then
    perform private.deny();
  end if;
  if private.handed_over(
    p_id,
    jsonb_build_object('student_id', p_student_id, 'picked_up_by', p_picked_up_by, 'scanned_by', auth.uid()),
    p_date) then
    return;
  end if;
  -- Of two colleagues at once the second waits here.
  perform from public.students where id = p_student_id for no key update;
  if p_first and private.has_left(p_student_id, p_date) then
    perform private.refuse('ALREADY_LEFT', 'Enfant déjà parti');
  end if;
  insert into public.pickup_log (id, school_id, student_id, picked_up_by, relation, is_authorized_parent, scanned_by,
                                 method, picked_up_at)
  values (p_id, private.my_school(), p_student_id, p_picked_up_by, p_relation, true, auth.uid(), 'parent_direct',
          clock_timestamp());
  perform private.depart(p_student_id, p_picked_up_by, p_date, p_time);
end $$;
grant execute on function public.rpc_hand_over_to_parent to authenticated;
