set check_function_bodies = off;

create table public.student_absences (
  id         uuid primary key default gen_random_uuid(),
  school_id  uuid not null references public.schools,
  student_id uuid not null,
  date       date not null,
  source     text not null default 'manual',
  justified  boolean not null default false,
  reason     text,
  created_at timestamptz not null default clock_timestamp(),
  constraint student_absences_student_id_fkey
    foreign key (school_id, student_id) references public.students (school_id, id),
  unique (student_id, date)
);
create index on public.student_absences (school_id, date);

create table public.staff_attendance (
  id          uuid primary key default gen_random_uuid(),
  school_id   uuid not null references public.schools,
  user_id     uuid not null,
  type        text not null check (type in ('arrivee', 'depart')),
  "timestamp" timestamptz not null,
  in_zone     boolean,
  distance_m  integer,
  created_at  timestamptz not null default clock_timestamp(),
  constraint staff_attendance_user_id_fkey foreign key (school_id, user_id) references private.accounts (school_id, id)
);
create index on public.staff_attendance (school_id, "timestamp");
create index on public.staff_attendance (user_id, "timestamp");

create table public.staff_absences (
  id         uuid primary key default gen_random_uuid(),
  school_id  uuid not null references public.schools,
  user_id    uuid not null,
  date       date not null,
  reason     text not null,
  created_at timestamptz not null default clock_timestamp(),
  constraint staff_absences_user_id_fkey foreign key (school_id, user_id) references private.accounts (school_id, id),
  unique (school_id, user_id, date)
);

-- From the day on which an account was closed to the one on which it was opened again, both included.
create table private.account_closures (
  id         uuid primary key default gen_random_uuid(),
  account_id uuid not null references private.accounts on delete cascade,
  first_day  date not null,
  last_day   date,
  created_at timestamptz not null default clock_timestamp()
);
create index on private.account_closures (account_id);

alter table public.student_absences enable row level security;
grant select, insert (school_id, student_id, date, source, justified),
  update (school_id, student_id, date, source, justified) on public.student_absences to authenticated;
create policy "staff read the absences, parents their children's" on public.student_absences
  for select to authenticated
  using (school_id = (select private.my_school())
         and ((select private.is_staff()) or student_id in (select private.my_children())));
create policy "staff record absences" on public.student_absences
  for insert to authenticated
  with check (school_id = (select private.my_school()) and (select private.is_staff()));
create policy "staff record an absence again" on public.student_absences
  for update to authenticated
  using (school_id = (select private.my_school()) and (select private.is_staff()));

alter table public.staff_attendance enable row level security;
grant select on public.staff_attendance to authenticated;
create policy "members read their own clock-ins, the direction its school's" on public.staff_attendance
  for select to authenticated
  using (school_id = (select private.my_school())
         and (user_id = (select private.me()) or (select private.is_direction())));

alter table public.staff_absences enable row level security;
grant select on public.staff_absences to authenticated;
create policy "members read their own absences, the direction its school's" on public.staff_absences
  for select to authenticated
  using (school_id = (select private.my_school())
         and (user_id = (select private.me()) or (select private.is_direction())));

-- Marking a child absent again sends `justified` false: a reason once given still counts.
create function private.keep_justified() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.justified := new.justified or coalesce(btrim(new.reason), '') <> '';
  return new;
end $$;
create trigger student_absences_justified before insert or update on public.student_absences
  for each row execute function private.keep_justified();

create function private.tell_absence() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if new.date = private.school_today(new.school_id) then
    perform private.notify_family(
      new.student_id, 'absence', jsonb_build_object('date', new.date), 'pointage',
      '/(screens)/presence?studentId=' || new.student_id, false,
      'attendance', new.student_id, 'attendance:' || new.date);
  end if;
  return null;
end $$;
create trigger student_absences_tell after insert on public.student_absences
  for each row execute function private.tell_absence();
create trigger student_absences_take_back after delete on public.student_absences
  for each row execute function private.take_back_attendance();

-- One teacher notes a child's arrival while another marks it absent: the absence waits for the arrival and is refused
-- below. Else both would stand, and the family could read "Absence" last. It waits before it is stored: two absences of
-- one child that are stored already would wait for each other.
create function private.wait_for_arrival() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform from public.students where id = new.student_id for update;
  return new;
end $$;
create trigger student_absences_wait before insert on public.student_absences
  for each row execute function private.wait_for_arrival();

-- Whoever has come is not absent that day. An absence that stands may still be marked again, or be given a reason. One
-- of today that the direction has taken back does not return with the reason of a sheet opened before.
create function private.refuse_absence() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if exists (select from public.pe_daily_records
             where student_id = new.student_id and date = new.date and record_type = 'checkin') then
    perform private.refuse('ALREADY_CHECKED_IN', 'Enfant déjà pointé aujourd''hui');
  elsif new.reason is not null and new.date = private.school_today(new.school_id) then
    perform private.refuse('NOT_CHANGED', 'Aucune modification enregistrée');
  end if;
  return null;
end $$;
create trigger student_absences_refuse after insert on public.student_absences
  for each row execute function private.refuse_absence();

-- Staff or a parent of the child; only today needs an absence row already. Refuses ALREADY_CHECKED_IN, NOT_CHANGED.
create function public.rpc_justify_absence(p_student_id uuid, p_date date, p_reason text) returns void
language plpgsql security definer set search_path = '' as $$
begin
  if not exists (select from private.reachable_students() id where id = p_student_id) then
    perform private.deny();
  end if;
  if coalesce(btrim(p_reason), '') = '' then
    perform private.refuse('REASON_REQUIRED', 'Indiquez un motif');
  end if;
  insert into public.student_absences (school_id, student_id, date, reason)
  values (private.my_school(), p_student_id, p_date, btrim(p_reason))
  on conflict (student_id, date) do update set reason = excluded.reason;
  -- A parent who gives the reason knows of the absence. When the school gives it, it is still news.
  update public.notifications set is_read = true
  where user_id = private.me() and not is_read and kind = 'absence' and entity_id = p_student_id
    and notification_type = 'attendance:' || p_date;
end $$;
grant execute on function public.rpc_justify_absence to authenticated;

-- The direction. Removes arrival, departure and absence.
create function public.rpc_delete_child_day(p_student_id uuid, p_date date) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform private.must_be_direction();
  if not exists (select from public.students where id = p_student_id and school_id = private.my_school()) then
    perform private.deny();
  end if;
  delete from public.pe_daily_records
  where student_id = p_student_id and date = p_date and record_type in ('checkin', 'checkout');
  delete from public.student_absences where student_id = p_student_id and date = p_date;
end $$;
grant execute on function public.rpc_delete_child_day to authenticated;

-- Every member. The days on which enough children came; the caller sees only its own children's arrivals.
create function public.get_school_open_days(p_school_id uuid, p_from date, p_to date) returns date[]
language plpgsql stable security definer set search_path = '' as $$
begin
  perform private.must_be_school(p_school_id);
  return (
    select coalesce(array_agg(date order by date), '{}')
    from (
      select date from public.pe_daily_records
      where school_id = p_school_id and record_type = 'checkin' and date between p_from and p_to
      group by date
      having count(*) >= (select attendance_min_children from public.school_config where school_id = p_school_id)
    ) days
  );
end $$;
grant execute on function public.get_school_open_days to authenticated;

create function private.note_closure() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if new.status = 'actif' then
    update private.account_closures set last_day = private.school_today(new.school_id)
    where account_id = new.id and last_day is null;
  else
    insert into private.account_closures (account_id, first_day)
    values (new.id, private.school_today(new.school_id));
  end if;
  return null;
end $$;
create trigger accounts_note_closure after update of status on private.accounts
  for each row when ((new.status = 'actif') <> (old.status = 'actif'))
  execute function private.note_closure();

-- The days on which each of these people is expected: a child's for whoever may see the child, a member's for that
-- member and the direction. A child is expected from its enrolment on, a member from the first day of work with an
-- account, both without the days from leaving to coming back. Phones ahead of the school's clock learn of tomorrow.
create function public.expected_days(p_people uuid[], p_from date, p_to date) returns table (person uuid, days date[])
language sql stable security definer set search_path = '' as $$
  with people (id, created_at, hire_date) as (
    select id, created_at, null::date from public.students
    where school_id = (select private.my_school())
      and ((select private.is_staff()) or family_id in (select private.my_families()))
    union all
    select id, created_at, hire_date from private.accounts
    where school_id = (select private.my_school()) and (id = (select private.me()) or (select private.is_direction()))
  ), away (id, first_day, last_day) as (
    select student_id, effective_date, (cancelled_at at time zone timezone)::date
    from public.student_withdrawals join public.school_config using (school_id)
    union all
    select account_id, first_day, last_day from private.account_closures
  )
  select p.id, array(
    select day::date
    from generate_series(greatest(p_from, p.hire_date, (p.created_at at time zone s.timezone)::date)::timestamp,
                         least(p_to, s.today + 1), interval '1 day') day
    where not exists (
      select from away a
      where a.id = p.id and day >= a.first_day
        -- Whoever is back today is expected today.
        and (a.last_day is null or day <= a.last_day and day < s.today)))
  from people p, (select timezone, private.school_today(school_id) from public.school_config
                  where school_id = (select private.my_school())) s (timezone, today)
  where p.id = any (p_people)
$$;
grant execute on function public.expected_days to authenticated;

-- A member's clock-ins of one day, as the school's clock counts days.
create function private.staff_day(member uuid, day date) returns setof public.staff_attendance
language sql stable security definer set search_path = '' as $$
  select s.*
  from public.staff_attendance s join public.school_config c using (school_id)
  where s.user_id = member
    and s."timestamp" >= day::timestamp at time zone c.timezone
    and s."timestamp" < (day + 1)::timestamp at time zone c.timezone
  order by s."timestamp"
$$;

-- Staff, for themselves, once a day each way. The place is noted, never a reason to refuse.
create function public.rpc_clock_staff(
  p_type text, p_lat double precision default null, p_lng double precision default null,
  p_accuracy double precision default null, p_id uuid default gen_random_uuid()
) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  member   uuid := private.me();
  school   uuid := private.my_school();
  today    date := private.school_today(school);
  config   public.school_config;
  distance double precision;
begin
  perform private.must_be_staff();
  if p_type is null or p_type not in ('arrivee', 'depart') then
    perform private.refuse('BAD_TYPE', 'Pointage inconnu');
  end if;
  if private.already_stored('public.staff_attendance', p_id, jsonb_build_object('user_id', member, 'type', p_type)) then
    return (select jsonb_build_object('in_zone', in_zone, 'distance_m', distance_m)
            from public.staff_attendance where id = p_id);
  end if;
  -- Two phones of one person: the second waits here and finds the first.
  perform from private.accounts where id = member for no key update;
  if exists (select from private.staff_day(member, today) where type = p_type) then
    perform private.refuse('ALREADY_CLOCKED', case p_type
      when 'arrivee' then 'Arrivée déjà pointée aujourd''hui' else 'Départ déjà pointé aujourd''hui' end);
  end if;
  if p_type = 'depart' and not exists (select from private.staff_day(member, today)) then
    perform private.refuse('NO_ARRIVAL', 'Pointez d''abord votre arrivée');
  end if;

  select * into config from public.school_config where school_id = school;
  if config.geo_pointage_enabled and p_lat between -90 and 90 and p_lng between -180 and 180 then
    -- Haversine on the mean radius of the earth, in metres.
    distance := 2 * 6371000 * asin(least(1, sqrt(
      sind((p_lat - config.school_lat) / 2) ^ 2
      + cosd(config.school_lat) * cosd(p_lat) * sind((p_lng - config.school_lng) / 2) ^ 2)));
  end if;
  insert into public.staff_attendance (id, school_id, user_id, type, "timestamp", in_zone, distance_m)
  values (p_id, school, member, p_type, clock_timestamp(), distance <= config.geo_radius_m, round(distance));
  return jsonb_build_object('in_zone', distance <= config.geo_radius_m, 'distance_m', round(distance));
end $$;
grant execute on function public.rpc_clock_staff to authenticated;

-- The caller's own clock-ins of today.
create function public.rpc_my_staff_today() returns jsonb
language sql stable security definer set search_path = '' as $$
  with day as (select * from private.staff_day(private.me(), private.school_today(private.my_school())))
  select jsonb_build_object('arrivee', (select to_jsonb(day) from day where type = 'arrivee' limit 1),
                            'depart', (select to_jsonb(day) from day where type = 'depart' limit 1))
$$;
grant execute on function public.rpc_my_staff_today to authenticated;

-- Takes the caller's latest clock-in of today back, within 15 minutes and one for the way. Asked again for the same one
-- (`p_type`), it leaves the one before alone.
create function public.rpc_cancel_my_last_clock(p_type text default null) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  latest public.staff_attendance;
begin
  -- A departure on its way in needs its arrival.
  perform from private.accounts where id = private.me() for no key update;
  select * into latest from private.staff_day(private.me(), private.school_today(private.my_school()))
  order by "timestamp" desc limit 1;
  if p_type <> coalesce(latest.type, '') then
    return jsonb_build_object('type', p_type);
  elsif latest.id is null then
    perform private.refuse('NOT_FOUND', 'Aucun pointage à annuler');
  end if;
  if latest."timestamp" < clock_timestamp() - interval '16 minutes' then
    perform private.refuse('TOO_LATE', 'Le pointage ne peut plus être annulé');
  end if;
  delete from public.staff_attendance where id = latest.id;
  return jsonb_build_object('type', latest.type);
end $$;
grant execute on function public.rpc_cancel_my_last_clock to authenticated;

-- The direction justifies any member's absence, a member the own.
create function public.rpc_justify_staff_absence(p_user_id uuid, p_date date, p_reason text) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform private.must_be_staff();
  if p_user_id is distinct from private.me() then
    perform private.must_be_direction();
  end if;
  if coalesce(btrim(p_reason), '') = '' then
    perform private.refuse('REASON_REQUIRED', 'Indiquez un motif');
  end if;
  insert into public.staff_absences (school_id, user_id, date, reason)
  values (private.my_school(), p_user_id, p_date, btrim(p_reason))
  on conflict (school_id, user_id, date) do update set reason = excluded.reason;
end $$;
grant execute on function public.rpc_justify_staff_absence to authenticated;

create function private.delete_clock_ins(ids uuid[], what text) returns void
language plpgsql security definer set search_path = '' as $$
declare
  removed jsonb;
begin
  perform private.must_be_direction();
  with events as (
    delete from public.staff_attendance where id = any (ids) and school_id = private.my_school()
    returning to_jsonb(staff_attendance) entry
  )
  select jsonb_agg(entry) into removed from events;
  -- Deleted twice is once.
  if removed is not null then
    perform private.trace(what, removed);
  end if;
end $$;

-- The direction.
create function public.rpc_delete_staff_day(p_user_id uuid, p_date date) returns void
language sql security definer set search_path = '' as $$
  select private.delete_clock_ins(array(select id from private.staff_day(p_user_id, p_date)), 'rpc_delete_staff_day')
$$;
grant execute on function public.rpc_delete_staff_day to authenticated;

-- The direction.
create function public.rpc_delete_staff_attendance(p_id uuid) returns void
language sql security definer set search_path = '' as $$
  select private.delete_clock_ins(array[p_id], 'rpc_delete_staff_attendance')
$$;
grant execute on function public.rpc_delete_staff_attendance to authenticated;
