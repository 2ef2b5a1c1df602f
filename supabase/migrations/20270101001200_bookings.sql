set check_function_bodies = off;

create table public.menus (
  id           uuid primary key default gen_random_uuid(),
  school_id    uuid not null references public.schools,
  date         date not null,
  starter      text,
  main_course  text,
  side         text,
  dessert      text,
  drink        text,
  gouter       text,
  week_number  integer,
  is_published boolean not null default false,
  updated_at   timestamptz,
  created_at   timestamptz not null default clock_timestamp(),
  unique (school_id, date)
);

-- A week's menu as one picture.
create table public.cantine_menu_images (
  id          uuid primary key default gen_random_uuid(),
  school_id   uuid not null references public.schools,
  week_start  date not null check (extract(isodow from week_start) = 1),
  image_url   text not null,
  uploaded_by uuid,
  updated_at  timestamptz,
  created_at  timestamptz not null default clock_timestamp(),
  constraint cantine_menu_images_uploaded_by_fkey
    foreign key (school_id, uploaded_by) references private.accounts (school_id, id),
  unique (school_id, week_start)
);

create table public.meal_week_bookings (
  id          uuid primary key default gen_random_uuid(),
  school_id   uuid not null references public.schools,
  student_id  uuid not null,
  family_id   uuid not null,
  week_start  date not null check (extract(isodow from week_start) = 1),
  days        date[] not null,
  price       numeric(12, 2) not null check (price >= 0),
  status      text not null check (status in ('en_attente', 'confirmee', 'annulee')),
  reserved_by uuid not null,
  invoice_id  uuid,
  created_at  timestamptz not null default clock_timestamp(),
  constraint meal_week_bookings_student_id_fkey
    foreign key (school_id, student_id) references public.students (school_id, id),
  constraint meal_week_bookings_family_id_fkey
    foreign key (school_id, family_id) references public.families (school_id, id),
  constraint meal_week_bookings_reserved_by_fkey
    foreign key (school_id, reserved_by) references private.accounts (school_id, id),
  constraint meal_week_bookings_invoice_id_fkey
    foreign key (school_id, invoice_id) references public.invoices (school_id, id),
  unique (school_id, id)
);
create unique index meal_week_bookings_one_per_week on public.meal_week_bookings (student_id, week_start)
  where status <> 'annulee';

-- Every meal booked, the days of a week booking too: the kitchen counts one table.
create table public.meal_reservations (
  id               uuid primary key default gen_random_uuid(),
  school_id        uuid not null references public.schools,
  student_id       uuid not null,
  family_id        uuid not null,
  date             date not null,
  reserved_by      uuid not null,
  reservation_type text not null default 'occasionnel' check (reservation_type in ('occasionnel', 'semaine')),
  -- As it was on the day of booking; the days of a week booking have none of their own.
  price            numeric(12, 2) check (price >= 0),
  status           text not null check (status in ('en_attente', 'confirmee', 'annulee')),
  cancelled        boolean not null default false,
  billed           boolean not null default false,
  invoice_id       uuid,
  week_booking_id  uuid,
  created_at       timestamptz not null default clock_timestamp(),
  constraint meal_reservations_student_id_fkey
    foreign key (school_id, student_id) references public.students (school_id, id),
  constraint meal_reservations_family_id_fkey
    foreign key (school_id, family_id) references public.families (school_id, id),
  constraint meal_reservations_reserved_by_fkey
    foreign key (school_id, reserved_by) references private.accounts (school_id, id),
  constraint meal_reservations_invoice_id_fkey
    foreign key (school_id, invoice_id) references public.invoices (school_id, id),
  constraint meal_reservations_week_booking_id_fkey
    foreign key (school_id, week_booking_id) references public.meal_week_bookings (school_id, id)
);
create unique index meal_reservations_one_per_day on public.meal_reservations (student_id, date)
  where not cancelled and status <> 'annulee';
create index on public.meal_reservations (school_id, date);
create index on public.meal_reservations (week_booking_id);

create table public.garde_slots (
  id          uuid primary key default gen_random_uuid(),
  school_id   uuid not null references public.schools,
  slot_type   text not null default 'quotidien',
  name        text,
  -- 1 is Monday; null is every day.
  day_of_week smallint check (day_of_week between 1 and 5),
  start_time  text not null check (start_time ~ '^([01]\d|2[0-3]):[0-5]\d$'),
  end_time    text not null check (end_time ~ '^([01]\d|2[0-3]):[0-5]\d$'),
  capacity    integer not null default 20 check (capacity >= 0),
  price       numeric(12, 2) not null default 50 check (price >= 0),
  is_active   boolean not null default true,
  created_at  timestamptz not null default clock_timestamp(),
  unique (school_id, id)
);

create table public.garde_reservations (
  id               uuid primary key default gen_random_uuid(),
  school_id        uuid not null references public.schools,
  student_id       uuid not null,
  family_id        uuid not null,
  garde_slot_id    uuid,
  date             date not null,
  reserved_by      uuid not null,
  reservation_type text not null default 'occasionnel',
  -- As they were on the day of booking.
  start_time       text not null,
  end_time         text not null,
  price            numeric(12, 2) not null check (price >= 0),
  status           text not null check (status in ('en_attente', 'confirmee', 'refusee', 'annulee')),
  billed           boolean not null default false,
  invoice_id       uuid,
  created_at       timestamptz not null default clock_timestamp(),
  constraint garde_reservations_student_id_fkey
    foreign key (school_id, student_id) references public.students (school_id, id),
  constraint garde_reservations_family_id_fkey
    foreign key (school_id, family_id) references public.families (school_id, id),
  constraint garde_reservations_garde_slot_id_fkey
    foreign key (school_id, garde_slot_id) references public.garde_slots (school_id, id)
    on delete set null (garde_slot_id),
  constraint garde_reservations_reserved_by_fkey
    foreign key (school_id, reserved_by) references private.accounts (school_id, id),
  constraint garde_reservations_invoice_id_fkey
    foreign key (school_id, invoice_id) references public.invoices (school_id, id)
);
create unique index garde_reservations_one_per_slot on public.garde_reservations (student_id, garde_slot_id, date)
  where status in ('en_attente', 'confirmee');
create index on public.garde_reservations (school_id, date);
create index on public.garde_reservations (student_id, date);
create index on public.garde_reservations (garde_slot_id, date);

alter table public.menus enable row level security;
grant select,
  insert (school_id, date, starter, main_course, side, dessert, drink, gouter, week_number, is_published, updated_at),
  update (school_id, date, starter, main_course, side, dessert, drink, gouter, week_number, is_published, updated_at),
  delete on public.menus to authenticated;
create policy "members read the published menus, the direction all" on public.menus
  for select to authenticated
  using (school_id = (select private.my_school()) and (is_published or (select private.is_direction())));
create policy "the direction adds menus" on public.menus
  for insert to authenticated
  with check (school_id = (select private.directed_school()));
create policy "the direction changes menus" on public.menus
  for update to authenticated
  using (school_id = (select private.directed_school()));
create policy "the direction deletes menus" on public.menus
  for delete to authenticated
  using (school_id = (select private.directed_school()));

alter table public.cantine_menu_images enable row level security;
grant select, insert (school_id, week_start, image_url, uploaded_by, updated_at),
  update (school_id, week_start, image_url, uploaded_by, updated_at), delete
  on public.cantine_menu_images to authenticated;
create policy "members read the menu pictures" on public.cantine_menu_images
  for select to authenticated using (school_id = (select private.my_school()));
create policy "the direction adds menu pictures" on public.cantine_menu_images
  for insert to authenticated
  with check (school_id = (select private.directed_school()) and (uploaded_by is null or uploaded_by = (select private.me())));
create policy "the direction replaces menu pictures" on public.cantine_menu_images
  for update to authenticated
  using (school_id = (select private.directed_school()))
  with check (school_id = (select private.my_school())
              and (uploaded_by is null or uploaded_by = (select private.me())));
create policy "the direction deletes menu pictures" on public.cantine_menu_images
  for delete to authenticated
  using (school_id = (select private.directed_school()));

-- Read through get_cantine_booking_context alone.
alter table public.meal_week_bookings enable row level security;

alter table public.meal_reservations enable row level security;
grant select on public.meal_reservations to authenticated;
create policy "staff read the meals, parents their children's" on public.meal_reservations
  for select to authenticated
  using (school_id = (select private.my_school())
         and ((select private.is_staff()) or student_id in (select private.my_children())));

alter table public.garde_slots enable row level security;
grant select, insert (id, school_id, slot_type, name, day_of_week, start_time, end_time, capacity, price, is_active),
  update (slot_type, name, day_of_week, start_time, end_time, capacity, price, is_active), delete
  on public.garde_slots to authenticated;
create policy "members read the childcare slots" on public.garde_slots
  for select to authenticated using (school_id = (select private.my_school()));
create policy "the direction adds slots" on public.garde_slots
  for insert to authenticated
  with check (school_id = (select private.directed_school()));
create policy "the direction changes slots" on public.garde_slots
  for update to authenticated
  using (school_id = (select private.directed_school()));
create policy "the direction deletes slots" on public.garde_slots
  for delete to authenticated
  using (school_id = (select private.directed_school()));
create trigger garde_slots_once before insert on public.garde_slots
  for each row execute function private.once(
    'school_id', 'slot_type', 'name', 'day_of_week', 'start_time', 'end_time', 'capacity', 'price');

alter table public.garde_reservations enable row level security;
grant select on public.garde_reservations to authenticated;
create policy "staff read the childcare bookings, parents their children's" on public.garde_reservations
  for select to authenticated
  using (school_id = (select private.my_school())
         and ((select private.is_staff()) or student_id in (select private.my_children())));

create function private.open_days(config public.school_config) returns integer[]
language sql immutable set search_path = '' as $$
  select array(select key::integer from jsonb_each(config.attendance_schedule)
               where (value ->> 'open')::boolean order by 1)
$$;

-- The first day that a parent may still book: meals are served at noon in the school's zone.
create function private.first_meal_day(config public.school_config, moment timestamptz default now()) returns date
language sql stable set search_path = '' as $$
  select ((moment + config.cantine_reservation_deadline::interval) at time zone config.timezone
          + interval '12 hours' - interval '1 microsecond')::date
$$;

-- A child that has not moved up into that year yet still has the services of its own.
create function private.has_service(student uuid, year uuid, code text) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (select from public.student_services
                 where student_id = student and service = code and is_active
                   and school_year_id in (year, (select school_year_id from public.students where id = student)))
$$;

-- A child for whom the caller may book, with its row locked: two phones cannot take one day twice. Refuses
-- ACCESS_DENIED, NO_FAMILY, STUDENT_INACTIVE.
create function private.child_to_book(p_student uuid, p_family uuid) returns public.students
language plpgsql security definer set search_path = '' as $$
declare
  child public.students;
begin
  select * into child from public.students
  where id = p_student
    and (id in (select private.my_children()) or school_id = private.my_school() and private.is_staff())
  for no key update;
  if child.id is null then
    perform private.deny();
  elsif p_family is null or child.family_id is distinct from p_family then
    perform private.refuse('NO_FAMILY', 'Cet enfant n''est pas rattaché à cette famille');
  elsif child.status <> 'actif' then
    perform private.refuse('STUDENT_INACTIVE', 'Cet enfant n''est pas actif dans l''école');
  end if;
  return child;
end $$;

-- The active school year, which must hold the day when one is given.
create function private.year_to_book(p_school uuid, p_day date default null) returns public.school_years
language plpgsql stable security definer set search_path = '' as $$
declare
  year public.school_years;
begin
  select * into year from public.school_years where school_id = p_school and status = 'active';
  if year.id is null or p_day not between year.start_date and year.end_date then
    perform private.refuse('NO_SCHOOL_YEAR', 'Aucune année scolaire n''est ouverte à cette date');
  end if;
  return year;
end $$;

-- These two are for a booking that stands as a request and is the caller's to confirm. For `bill_left_out` they also
-- bill one that is confirmed already.
create function private.confirm_meal(p_meal uuid, p_method text default null) returns public.meal_reservations
language sql security definer set search_path = '' as $$
  update public.meal_reservations
  set status = 'confirmee', billed = true,
      invoice_id = private.bill_booking(id, student_id, (private.year_to_book(school_id, date)).id, 'Cantine',
                                        'Repas du ' || to_char(date, 'DD/MM/YYYY'), price, p_method, date)
  where id = p_meal
  returning *
$$;

create function private.confirm_week(p_week uuid) returns void
language sql security definer set search_path = '' as $$
  update public.meal_week_bookings
  set status = 'confirmee',
      invoice_id = private.bill_booking(id, student_id, (private.year_to_book(school_id, days[1])).id, 'Cantine',
                                        format('Repas du %s au %s', to_char(days[1], 'DD/MM'),
                                               to_char(days[cardinality(days)], 'DD/MM/YYYY')),
                                        price, null, days[1], p_alone => true)
  where id = p_week;
  update public.meal_reservations m set status = 'confirmee', billed = true, invoice_id = w.invoice_id
  from public.meal_week_bookings w
  where w.id = p_week and m.week_booking_id = w.id
$$;

create function private.cancel_meal(meal public.meal_reservations) returns void
language sql security definer set search_path = '' as $$
  select private.unbill(meal.id, 'BOOKING_PAID');
  update public.meal_reservations set status = 'annulee', cancelled = true where id = meal.id
$$;

create function private.cancel_week(week public.meal_week_bookings) returns void
language sql security definer set search_path = '' as $$
  select private.unbill(week.id, 'WEEK_PAID');
  update public.meal_reservations set status = 'annulee', cancelled = true where week_booking_id = week.id;
  update public.meal_week_bookings set status = 'annulee' where id = week.id
$$;

create function private.cancel_garde(booking public.garde_reservations) returns void
language sql security definer set search_path = '' as $$
  select private.unbill(booking.id, 'BOOKING_PAID');
  update public.garde_reservations set status = 'annulee' where id = booking.id
$$;

-- For a child that leaves: everything from tomorrow on, but for what is paid and for a week that has begun. From the
-- last day back, so that what was paid counts for the first ones.
create function private.cancel_coming_bookings(student uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  today   date := (select private.school_today(school_id) from public.students where id = student);
  meal    public.meal_reservations;
  week    public.meal_week_bookings;
  booking public.garde_reservations;
begin
  for meal in select * from public.meal_reservations
              where student_id = student and date > today and status <> 'annulee' and week_booking_id is null
              order by date desc loop
    if not private.is_paid_for(meal.id) then
      perform private.cancel_meal(meal);
    end if;
  end loop;
  for week in select * from public.meal_week_bookings
              where student_id = student and days[1] > today and status <> 'annulee' loop
    if not private.is_paid_for(week.id) then
      perform private.cancel_week(week);
    end if;
  end loop;
  for booking in select * from public.garde_reservations
                 where student_id = student and date > today and status in ('en_attente', 'confirmee')
                 order by date desc loop
    if not private.is_paid_for(booking.id) then
      perform private.cancel_garde(booking);
    end if;
  end loop;
end $$;

-- The parent's next request for the same child takes the place of an unread notice: one list shows them all.
create function private.ask_for_meals(child public.students, kind text) returns void
language sql security definer set search_path = '' as $$
  select private.notify_direction(
    child.school_id, kind, jsonb_build_object('name', child.first_name || ' ' || child.last_name), 'cantine',
    '/(screens)/cantine-menu', false, 'student', child.id, 'cantine_request')
$$;

-- Tells the parent what somebody else did with a booking. A child may stay in several slots of a day: the time tells
-- them apart.
create function private.tell_parent(
  p_student uuid, p_kind text, p_day date, p_module text, p_screen text, p_booking uuid
) returns void
language sql security definer set search_path = '' as $$
  select private.notify_family(
    id, p_kind,
    jsonb_strip_nulls(jsonb_build_object(
      'date', p_day, 'time', (select start_time from public.garde_reservations where id = p_booking))),
    p_module,
    format('/(screens)/%s?date=%s&studentId=%s&studentName=%s', p_screen, p_day, id,
           private.url_encode(first_name || ' ' || last_name)),
    false, 'booking', p_booking)
  from public.students where id = p_student and id not in (select private.my_children())
$$;
create trigger meal_reservations_settled after update of status on public.meal_reservations
  for each row when (new.status = 'annulee') execute function private.settled('booking', 'meal_confirmed');
create trigger meal_week_bookings_settled after update of status on public.meal_week_bookings
  for each row when (new.status = 'annulee') execute function private.settled('booking', 'meal_week_confirmed');
create trigger garde_reservations_settled after update of status on public.garde_reservations
  for each row when (new.status = 'annulee') execute function private.settled('booking', 'childcare_confirmed');

-- A family asks for lunch on Monday and on Tuesday: the direction's notice is read once both are answered. A lunch of
-- last year that was never answered does not keep it unread: nobody can confirm that one any more.
create function private.settle_meals() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if not exists (select from public.meal_reservations
                 where student_id = new.student_id and status = 'en_attente' and not cancelled
                   and date >= (select start_date from public.school_years
                                where school_id = new.school_id and status = 'active')) then
    perform private.settle('student', new.student_id, 'cantine_request');
  end if;
  return null;
end $$;
create trigger meal_reservations_answered after update of status on public.meal_reservations
  for each row when (old.status = 'en_attente' and new.status <> 'en_attente') execute function private.settle_meals();

-- The direction has answered a day's last request for childcare.
create function private.settle_garde() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if not exists (select from public.garde_reservations
                 where school_id = new.school_id and date = new.date and status = 'en_attente') then
    perform private.settle('garde', new.school_id, 'garde:' || new.date);
  end if;
  return null;
end $$;
create trigger garde_reservations_answered after update of status on public.garde_reservations
  for each row when (old.status = 'en_attente' and new.status <> 'en_attente') execute function private.settle_garde();

-- The child's parent, or staff. Everything that the parent's canteen screen asks about one child.
create function public.get_cantine_booking_context(p_student_id uuid) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  child  public.students;
  config public.school_config;
  year   public.school_years;
begin
  select * into child from public.students
  where id = p_student_id
    and (id in (select private.my_children()) or school_id = private.my_school() and private.is_staff());
  if child.id is null then
    perform private.deny();
  end if;
  select * into config from public.school_config where school_id = child.school_id;
  select * into year from public.school_years where school_id = child.school_id and status = 'active';
  return jsonb_build_object(
    'day_enabled', config.cantine_occasional_enabled,
    'week_enabled', config.cantine_week_enabled and config.cantine_week_price is not null,
    'day_price', config.cantine_occasionnel_prix,
    'week_price', config.cantine_week_price,
    'auto_confirm', config.cantine_auto_confirm,
    'billing_visible', config.parent_billing_visible,
    'open_days', private.open_days(config),
    'min_parent_date', private.first_meal_day(config),
    'deadline', config.cantine_reservation_deadline,
    'student_active', child.status = 'actif',
    'lunch_subscriber', private.has_service(child.id, year.id, 'cantine'),
    'subscriptions', (
      select jsonb_agg(jsonb_build_object('kind', kind, 'subscribed', private.has_service(child.id, year.id, service)))
      from (values ('lunch', 'cantine'), ('breakfast', 'petit-déjeuner'), ('snack', 'goûter')) meal (kind, service)),
    'year_start', year.start_date,
    'year_end', year.end_date,
    'week_bookings', (
      select coalesce(jsonb_agg(jsonb_build_object(
        'id', w.id, 'week_start', w.week_start, 'status', w.status, 'days', w.days, 'price', w.price,
        'invoice_id', w.invoice_id, 'invoice_status', i.status) order by w.week_start), '[]')
      from public.meal_week_bookings w left join public.invoices i on i.id = w.invoice_id
      where w.student_id = child.id and w.status <> 'annulee'));
end $$;
grant execute on function public.get_cantine_booking_context to authenticated;

-- A subscribed child's meals and childcare are in its invoices, also for the rest of a month that was invoiced before
-- it unsubscribed, but not for a month whose fee was cancelled for good: no run bills that one again.
create function private.is_included(student uuid, year uuid, code text, day date) returns boolean
language sql stable security definer set search_path = '' as $$
  select coalesce(bool_or(i.status <> 'annule'), private.has_service(student, year, code))
  from public.invoices i
  join public.invoice_lines l on l.invoice_id = i.id
  join public.fee_types t on t.id = l.fee_type_id
  cross join lateral to_char(day, 'YYYY-MM') month
  where i.student_id = student and private.service_code(t.name) = code
    and (i.status <> 'annule' and month = any (l.covered_periods) or i.do_not_regenerate and i.period = month)
$$;

-- What a child has booked singly for a month that is billed whole, or for a coming one that will be, leaves its invoice
-- and stays booked, but for what is paid. A coming month whose invoices are made already may never be run again. From the
-- last day back, so that what was paid counts for the first ones. A week counts by its first day.
create function private.include_bookings(student uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  line public.invoice_lines;
begin
  for line in
    select l.*
    from public.invoices i
    join public.invoice_lines l on l.invoice_id = i.id
    join public.fee_types t on t.id = l.fee_type_id
    where i.student_id = student and i.status not in ('paye', 'annule') and l.booking_id is not null
      and (private.is_billed(student, t.id, array[to_char(l.booking_day, 'YYYY-MM')])
           or date_trunc('month', l.booking_day) > private.school_today(i.school_id)
              and private.is_included(student, i.school_year_id, private.service_code(t.name), l.booking_day)
              and not exists (select from public.auto_invoice_runs
                              where school_id = i.school_id and period = to_char(l.booking_day, 'YYYY-MM')
                                and not dry_run))
    order by l.booking_day desc
  loop
    -- A payment under way shows only after the wait.
    perform from public.invoices where id = line.invoice_id for no key update;
    if not private.is_paid_for(line.booking_id) then
      perform private.unbill(line.booking_id, 'BOOKING_PAID');
      update public.meal_reservations set invoice_id = null where line.booking_id in (id, week_booking_id);
      update public.meal_week_bookings set invoice_id = null where id = line.booking_id;
      update public.garde_reservations set invoice_id = null where id = line.booking_id;
    end if;
  end loop;
end $$;

-- What stayed for a payment that did not come.
create function private.include_unpaid() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform private.include_bookings(student_id) from public.invoices where id = new.invoice_id;
  return null;
end $$;
create trigger payments_include_unpaid after update of status on public.payments
  for each row when (new.status = 'annule') execute function private.include_unpaid();

-- Bills the single bookings that had been included, once nothing includes them any more.
create function private.bill_left_out(student uuid, service text, first date, last date) returns void
language sql security definer set search_path = '' as $$
  select private.confirm_meal(id) from public.meal_reservations
  where service = 'cantine' and student_id = student and date between first and last and status = 'confirmee'
    and week_booking_id is null and invoice_id is null;
  select private.confirm_week(id) from public.meal_week_bookings
  where service = 'cantine' and student_id = student and days[1] between first and last and status = 'confirmee'
    and invoice_id is null;
  select private.confirm_garde(id) from public.garde_reservations
  where service = 'garde' and student_id = student and date between first and last and status = 'confirmee'
    and invoice_id is null
$$;

create function private.follow_cancelled_month() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform private.bill_left_out(new.student_id, private.service_code(t.name), greatest(month, y.start_date),
                                least((month + interval '1 month - 1 day')::date, y.end_date))
  from public.invoice_lines l
  join public.fee_types t on t.id = l.fee_type_id
  join public.school_years y on y.school_id = l.school_id and y.status = 'active'
  cross join lateral (select (period || '-01')::date from unnest(l.covered_periods) period) covered (month)
  where l.invoice_id = new.id;
  return null;
end $$;
create trigger invoices_follow_cancelled_month after update of status on public.invoices
  for each row when (new.status = 'annule' and old.status <> 'annule') execute function private.follow_cancelled_month();

-- A service that is switched on includes what is booked singly for the coming months. Switched off, it has that billed
-- again, from the present month on.
create function private.follow_subscription() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if new.is_active then
    perform private.include_bookings(new.student_id);
  else
    perform private.bill_left_out(new.student_id, new.service,
                                  greatest(date_trunc('month', private.school_today(y.school_id))::date, y.start_date),
                                  y.end_date)
    from public.school_years y where y.id = new.school_year_id and y.status = 'active';
  end if;
  return null;
end $$;
create trigger student_services_follow_subscription after update of is_active on public.student_services
  for each row when (new.is_active <> old.is_active) execute function private.follow_subscription();

-- One lunch. Refuses, after the child's own refusals: NO_SCHOOL_YEAR, SUBSCRIBED; for parents DAY_DISABLED,
-- NO_OPEN_DAY, DEADLINE; DAY_TAKEN. The school may book any day.
create function private.book_meal(
  p_student uuid, p_family uuid, p_date date, p_confirmed boolean, p_method text, p_id uuid
) returns public.meal_reservations
language plpgsql security definer set search_path = '' as $$
declare
  child  public.students := private.child_to_book(p_student, p_family);
  year   public.school_years := private.year_to_book(child.school_id, p_date);
  config public.school_config;
  meal   public.meal_reservations;
begin
  if private.already_stored('public.meal_reservations', p_id,
                            jsonb_build_object('student_id', child.id, 'date', p_date,
                                               'reserved_by', private.me())) then
    select * into meal from public.meal_reservations where id = p_id;
    return meal;
  end if;
  select * into config from public.school_config where school_id = child.school_id;
  if private.is_included(child.id, year.id, 'cantine', p_date) then
    perform private.refuse('SUBSCRIBED', 'Cet enfant est abonné à la cantine : ses repas sont déjà compris');
  end if;
  if not private.is_staff() then
    if not config.cantine_occasional_enabled then
      perform private.refuse('DAY_DISABLED', 'La réservation à la journée n''est pas ouverte par l''école');
    elsif extract(isodow from p_date) <> all (private.open_days(config)) then
      perform private.refuse('NO_OPEN_DAY', 'L''école est fermée ce jour-là');
    elsif p_date < private.first_meal_day(config) then
      perform private.refuse('DEADLINE', 'Le délai de réservation est dépassé pour ce jour');
    end if;
  end if;
  if exists (select from public.meal_reservations
             where student_id = child.id and date = p_date and not cancelled and status <> 'annulee') then
    perform private.refuse('DAY_TAKEN', 'Un repas est déjà réservé ce jour-là');
  end if;
  insert into public.meal_reservations (id, school_id, student_id, family_id, date, reserved_by, price, status)
  values (p_id, child.school_id, child.id, child.family_id, p_date, private.me(), config.cantine_occasionnel_prix,
          'en_attente')
  returning * into meal;
  if p_confirmed and (config.cantine_auto_confirm or private.is_staff()) then
    return private.confirm_meal(meal.id, p_method);
  end if;
  perform private.ask_for_meals(child, 'meal_request');
  return meal;
end $$;

-- The child's parent, or staff. The school answers later.
create function public.rpc_request_meal_reservation(
  p_school_id uuid, p_student_id uuid, p_family_id uuid, p_date date, p_reserved_by uuid,
  p_id uuid default gen_random_uuid()
) returns public.meal_reservations
language plpgsql security definer set search_path = '' as $$
begin
  perform private.must_be_school(p_school_id);
  perform private.must_be_me(p_reserved_by);
  return private.book_meal(p_student_id, p_family_id, p_date, false, null, p_id);
end $$;
grant execute on function public.rpc_request_meal_reservation to authenticated;

-- The child's parent, or staff. Confirmed and billed at once, unless the school wants to answer a parent itself. The
-- price is the school's: another one than the caller was shown refuses with PRICE_CHANGED. So is the school year: the
-- one that is active.
create function public.create_occasional_meal_and_bill(
  p_school_id uuid, p_student_id uuid, p_family_id uuid, p_school_year_id uuid, p_date date, p_reserved_by uuid,
  p_amount numeric, p_method text default 'especes',
  p_id uuid default gen_random_uuid()
) returns public.meal_reservations
language plpgsql security definer set search_path = '' as $$
begin
  perform private.must_be_school(p_school_id);
  perform private.must_be_me(p_reserved_by);
  if p_amount is distinct from (select cantine_occasionnel_prix from public.school_config
                                where school_id = p_school_id) then
    perform private.refuse('PRICE_CHANGED', 'Le prix a changé, vérifiez-le');
  end if;
  return private.book_meal(p_student_id, p_family_id, p_date, true, p_method, p_id);
end $$;
grant execute on function public.create_occasional_meal_and_bill to authenticated;

create function private.meal_to_change(p_meal uuid) returns public.meal_reservations
language plpgsql security definer set search_path = '' as $$
declare
  meal public.meal_reservations;
begin
  perform from public.students
  where id = (select student_id from public.meal_reservations where id = p_meal) for no key update;
  select * into meal from public.meal_reservations where id = p_meal and school_id = private.my_school();
  if meal.id is null then
    perform private.refuse('BOOKING_NOT_FOUND', 'Réservation introuvable');
  end if;
  return meal;
end $$;

create function private.must_be_waiting(status text) returns void
language plpgsql set search_path = '' as $$
begin
  if status <> 'en_attente' then
    perform private.refuse('BOOKING_CLOSED', 'Cette réservation n''attend plus de réponse');
  end if;
end $$;

-- From today on a parent cancels what is booked for the own child.
create function private.must_be_mine_to_cancel(student uuid, day date) returns void
language plpgsql stable security definer set search_path = '' as $$
begin
  if student not in (select private.my_children()) then
    perform private.deny();
  elsif day < private.school_today(private.my_school()) then
    perform private.refuse('BOOKING_PAST', 'Cette réservation est passée');
  end if;
end $$;

-- The direction. A day of a booked week confirms the week.
create function public.rpc_validate_meal_reservation(p_reservation_id uuid, p_validated_by uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  meal public.meal_reservations;
begin
  perform private.must_be_direction();
  perform private.must_be_me(p_validated_by);
  meal := private.meal_to_change(p_reservation_id);
  perform private.must_be_waiting(meal.status);
  if meal.week_booking_id is null then
    perform private.confirm_meal(meal.id);
    perform private.tell_parent(meal.student_id, 'meal_confirmed', meal.date, 'cantine', 'parent-menu',
                                meal.id);
  else
    perform private.confirm_week(meal.week_booking_id);
    perform private.tell_parent(student_id, 'meal_week_confirmed', week_start, 'cantine', 'parent-menu', id)
    from public.meal_week_bookings where id = meal.week_booking_id;
  end if;
end $$;
grant execute on function public.rpc_validate_meal_reservation to authenticated;

-- Staff, or the child's parent from today on. Takes the invoice back; refuses BOOKING_PAID once money is on its way.
create function public.rpc_delete_meal_reservation(p_reservation_id uuid, p_school_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  meal public.meal_reservations;
begin
  perform private.must_be_school(p_school_id);
  meal := private.meal_to_change(p_reservation_id);
  if not private.is_staff() then
    perform private.must_be_mine_to_cancel(meal.student_id, meal.date);
  end if;
  if meal.status = 'annulee' then
    return;
  elsif meal.week_booking_id is not null then
    perform private.refuse('WEEK_DAY', 'Ce repas fait partie d''une semaine réservée, annulez la semaine');
  end if;
  perform private.cancel_meal(meal);
  perform private.tell_parent(
    meal.student_id, case meal.status when 'en_attente' then 'meal_refused' else 'meal_cancelled' end, meal.date,
    'cantine', 'parent-menu', meal.id);
end $$;
grant execute on function public.rpc_delete_meal_reservation to authenticated;

-- The child's parent, or staff. All these weeks or none, each with its invoice and its id. Refuses, after the child's
-- own refusals: NO_SCHOOL_YEAR, WEEK_DISABLED, WEEK_PRICE_MISSING, NO_WEEK; for each week BAD_WEEK, NO_OPEN_DAY,
-- SUBSCRIBED, WEEK_STARTED, DEADLINE (parents), WEEK_TAKEN, DAY_TAKEN.
create function public.rpc_book_meal_weeks(p_student_id uuid, p_week_starts date[], p_ids uuid[] default '{}')
returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  child     public.students := private.child_to_book(
    p_student_id, (select family_id from public.students where id = p_student_id));
  year      public.school_years := private.year_to_book(child.school_id);
  config    public.school_config;
  confirmed boolean;
  is_new    boolean := false;
  monday    date;
  meals     date[];
  week      uuid;
begin
  select * into config from public.school_config where school_id = child.school_id;
  confirmed := config.cantine_auto_confirm or private.is_staff();
  if not config.cantine_week_enabled then
    perform private.refuse('WEEK_DISABLED', 'La réservation à la semaine n''est pas ouverte par l''école');
  elsif config.cantine_week_price is null then
    perform private.refuse('WEEK_PRICE_MISSING', 'La réservation à la semaine n''est pas encore disponible');
  elsif coalesce(cardinality(p_week_starts), 0) = 0 then
    perform private.refuse('NO_WEEK', 'Choisissez une semaine');
  end if;
  for monday, week in
    select start, coalesce(id, gen_random_uuid()) from unnest(p_week_starts, p_ids) wanted (start, id)
  loop
    continue when private.already_stored(
      'public.meal_week_bookings', week,
      jsonb_build_object('student_id', child.id, 'week_start', monday, 'reserved_by', private.me()));
    if extract(isodow from monday) is distinct from 1 then
      perform private.refuse('BAD_WEEK', 'Semaine invalide');
    end if;
    meals := array(
      select day::date from generate_series(monday, monday + 6, interval '1 day') day
      where extract(isodow from day) = any (private.open_days(config)) and day between year.start_date and year.end_date
      order by day);
    if meals = '{}' then
      perform private.refuse('NO_OPEN_DAY', 'L''école est fermée cette semaine');
    elsif private.is_included(child.id, year.id, 'cantine', meals[1]) then
      perform private.refuse('SUBSCRIBED', 'Cet enfant est abonné à la cantine : ses repas sont déjà compris');
    elsif meals[1] <= private.school_today(child.school_id) then
      perform private.refuse('WEEK_STARTED', 'Cette semaine a déjà commencé');
    elsif meals[1] < private.first_meal_day(config) and not private.is_staff() then
      perform private.refuse('DEADLINE', 'Le délai de réservation est dépassé pour cette semaine');
    elsif exists (select from public.meal_week_bookings
                  where student_id = child.id and week_start = monday and status <> 'annulee') then
      perform private.refuse('WEEK_TAKEN', 'Cette semaine est déjà réservée');
    elsif exists (select from public.meal_reservations
                  where student_id = child.id and date = any (meals) and not cancelled and status <> 'annulee') then
      perform private.refuse('DAY_TAKEN', 'Un repas est déjà réservé cette semaine');
    end if;
    insert into public.meal_week_bookings (id, school_id, student_id, family_id, week_start, days, price, status,
                                           reserved_by)
    values (week, child.school_id, child.id, child.family_id, monday, meals, config.cantine_week_price, 'en_attente',
            private.me());
    is_new := true;
    insert into public.meal_reservations (school_id, student_id, family_id, date, reserved_by, reservation_type, status,
                                          week_booking_id)
    select child.school_id, child.id, child.family_id, day, private.me(), 'semaine', 'en_attente', week
    from unnest(meals) day;
    if confirmed then
      perform private.confirm_week(week);
    end if;
  end loop;
  if is_new and not confirmed then
    perform private.ask_for_meals(child, 'meal_week_request');
  end if;
  return jsonb_build_object('status', case when confirmed then 'confirmee' else 'en_attente' end);
end $$;
grant execute on function public.rpc_book_meal_weeks to authenticated;

-- The child's parent, or the direction. Refuses a parent the confirmed week whose first meal is past the deadline, and
-- everybody a paid one (WEEK_PAID).
create function public.rpc_cancel_meal_week(p_booking_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  week   public.meal_week_bookings;
  config public.school_config;
begin
  perform from public.students
  where id = (select student_id from public.meal_week_bookings where id = p_booking_id) for no key update;
  select * into week from public.meal_week_bookings
  where id = p_booking_id and school_id = private.my_school() and status <> 'annulee';
  if week.id is null then
    perform private.refuse('WEEK_NOT_FOUND', 'Réservation introuvable');
  end if;
  if not private.is_direction() then
    if week.student_id not in (select private.my_children()) then
      perform private.deny();
    end if;
    select * into config from public.school_config where school_id = week.school_id;
    if week.status = 'confirmee' and week.days[1] < private.first_meal_day(config) then
      perform private.refuse('DEADLINE', 'Le délai d''annulation est dépassé pour cette semaine');
    end if;
  end if;
  perform private.cancel_week(week);
  perform private.tell_parent(
    week.student_id,
    case week.status when 'en_attente' then 'meal_week_refused' else 'meal_week_cancelled' end,
    week.days[1], 'cantine', 'parent-menu', week.id);
end $$;
grant execute on function public.rpc_cancel_meal_week to authenticated;

-- Every member: the places taken, by all children.
create function public.rpc_garde_slot_used(p_garde_slot_id uuid, p_date date) returns integer
language sql stable security definer set search_path = '' as $$
  select count(*)::integer from public.garde_reservations
  where garde_slot_id = p_garde_slot_id and date = p_date and status in ('en_attente', 'confirmee')
    and school_id = private.my_school()
$$;
grant execute on function public.rpc_garde_slot_used to authenticated;

-- For a booking that stands as a request and is the caller's to confirm. For `bill_left_out` it also bills one that is
-- confirmed already.
create function private.confirm_garde(p_booking uuid, p_method text default null) returns public.garde_reservations
language sql security definer set search_path = '' as $$
  update public.garde_reservations
  set status = 'confirmee', billed = true,
      invoice_id = private.bill_booking(
        id, student_id, (private.year_to_book(school_id)).id, 'Garde',
        format('Garde du %s, %s - %s', to_char(date, 'DD/MM/YYYY'), start_time, end_time), price, p_method, date)
  where id = p_booking
  returning *
$$;

-- One child in one slot on one day. Refuses ALREADY_BOOKED, PRICE_CHANGED (no amount is asked of a request); for
-- parents SLOT_CLOSED, SLOT_FULL. The direction may overbook and book any day. Children who are subscribed pay nothing
-- more.
create function private.book_garde(
  p_student uuid, p_family uuid, p_slot uuid, p_date date, p_confirmed boolean, p_amount numeric, p_method text,
  p_id uuid
) returns public.garde_reservations
language plpgsql security definer set search_path = '' as $$
declare
  child   public.students := private.child_to_book(p_student, p_family);
  year    public.school_years := private.year_to_book(child.school_id);
  slot    public.garde_slots;
  booking public.garde_reservations;
begin
  if not private.is_direction() and child.id not in (select private.my_children()) then
    perform private.deny();
  end if;
  if private.already_stored('public.garde_reservations', p_id,
                            jsonb_build_object('student_id', child.id, 'garde_slot_id', p_slot, 'date', p_date,
                                               'reserved_by', private.me())) then
    select * into booking from public.garde_reservations where id = p_id;
    return booking;
  end if;
  -- Two families cannot both take the last place.
  select * into slot from public.garde_slots where id = p_slot and school_id = child.school_id for no key update;
  if slot.id is null
     or not private.is_direction()
        and not coalesce(slot.is_active and p_date > private.school_today(child.school_id)
                         and extract(isodow from p_date) between 1 and 5
                         and extract(isodow from p_date) = coalesce(slot.day_of_week, extract(isodow from p_date))
                         and p_date between year.start_date and year.end_date,
                         false) then
    perform private.refuse('SLOT_CLOSED', 'Ce créneau n''est pas ouvert ce jour');
  elsif exists (select from public.garde_reservations
                where student_id = child.id and garde_slot_id = slot.id and date = p_date
                  and status in ('en_attente', 'confirmee')) then
    perform private.refuse('ALREADY_BOOKED', 'Ce créneau est déjà réservé');
  elsif not private.is_direction() and public.rpc_garde_slot_used(slot.id, p_date) >= slot.capacity then
    perform private.refuse('SLOT_FULL', 'Ce créneau est complet');
  elsif p_confirmed and p_amount is distinct from slot.price then
    perform private.refuse('PRICE_CHANGED', 'Le prix a changé, vérifiez-le');
  end if;
  insert into public.garde_reservations (id, school_id, student_id, family_id, garde_slot_id, date, reserved_by,
                                         start_time, end_time, price, status)
  values (p_id, child.school_id, child.id, child.family_id, slot.id, p_date, private.me(), slot.start_time,
          slot.end_time,
          case when private.is_included(child.id, year.id, 'garde', p_date) then 0 else slot.price end, 'en_attente')
  returning * into booking;
  if p_confirmed and (private.is_direction()
                      or (select garde_auto_confirm from public.school_config where school_id = child.school_id)) then
    booking := private.confirm_garde(booking.id, p_method);
    -- Else the last that the parent has heard of this day may be that its childcare was cancelled.
    if exists (select from public.garde_reservations
               where student_id = child.id and date = p_date and status = 'annulee') then
      perform private.tell_parent(child.id, 'childcare_confirmed', p_date, 'garde', 'parent-garde', booking.id);
    end if;
    return booking;
  end if;
  -- One for the day: it opens the list of all who ask.
  perform private.notify_direction(
    child.school_id, 'childcare_request', jsonb_build_object('date', p_date), 'garde',
    '/(screens)/garde?date=' || p_date, false, 'garde', child.school_id, 'garde:' || p_date);
  return booking;
end $$;

-- The child's parent, or the direction. The school answers later.
create function public.rpc_request_garde_reservation(
  p_school_id uuid, p_student_id uuid, p_family_id uuid, p_garde_slot_id uuid, p_date date, p_reserved_by uuid,
  p_id uuid default gen_random_uuid()
) returns public.garde_reservations
language plpgsql security definer set search_path = '' as $$
begin
  perform private.must_be_school(p_school_id);
  perform private.must_be_me(p_reserved_by);
  return private.book_garde(p_student_id, p_family_id, p_garde_slot_id, p_date, false, null, null, p_id);
end $$;
grant execute on function public.rpc_request_garde_reservation to authenticated;

-- The child's parent, or the direction. Confirmed and billed at once, unless the school wants to answer a parent
-- itself.
create function public.create_occasional_garde_and_bill(
  p_school_id uuid, p_student_id uuid, p_family_id uuid, p_school_year_id uuid, p_garde_slot_id uuid, p_date date,
  p_reserved_by uuid, p_amount numeric, p_method text default 'especes',
  p_id uuid default gen_random_uuid()
) returns public.garde_reservations
language plpgsql security definer set search_path = '' as $$
begin
  perform private.must_be_school(p_school_id);
  perform private.must_be_me(p_reserved_by);
  return private.book_garde(p_student_id, p_family_id, p_garde_slot_id, p_date, true, p_amount, p_method, p_id);
end $$;
grant execute on function public.create_occasional_garde_and_bill to authenticated;

create function private.garde_to_change(p_booking uuid) returns public.garde_reservations
language plpgsql security definer set search_path = '' as $$
declare
  booking public.garde_reservations;
begin
  perform from public.students
  where id = (select student_id from public.garde_reservations where id = p_booking) for no key update;
  select * into booking from public.garde_reservations where id = p_booking and school_id = private.my_school();
  if booking.id is null then
    perform private.refuse('BOOKING_NOT_FOUND', 'Réservation introuvable');
  end if;
  return booking;
end $$;

-- The direction.
create function public.rpc_validate_garde_reservation(p_reservation_id uuid, p_validated_by uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  booking public.garde_reservations;
begin
  perform private.must_be_direction();
  perform private.must_be_me(p_validated_by);
  booking := private.garde_to_change(p_reservation_id);
  perform private.must_be_waiting(booking.status);
  perform private.confirm_garde(booking.id);
  perform private.tell_parent(booking.student_id, 'childcare_confirmed', booking.date, 'garde', 'parent-garde',
                              booking.id);
end $$;
grant execute on function public.rpc_validate_garde_reservation to authenticated;

-- The same under its other name.
create function public.confirm_garde_reservation(p_reservation_id uuid, p_confirmed_by uuid) returns void
language sql security definer set search_path = '' as $$
  select public.rpc_validate_garde_reservation(p_reservation_id, p_confirmed_by)
$$;
grant execute on function public.confirm_garde_reservation to authenticated;

-- The direction, or the child's parent from today on. Takes the invoice back; refuses BOOKING_PAID once money is on its
-- way.
create function public.rpc_delete_garde_reservation(p_reservation_id uuid, p_school_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  booking public.garde_reservations;
begin
  perform private.must_be_school(p_school_id);
  booking := private.garde_to_change(p_reservation_id);
  if not private.is_direction() then
    perform private.must_be_mine_to_cancel(booking.student_id, booking.date);
  end if;
  if booking.status = 'annulee' then
    return;
  end if;
  perform private.cancel_garde(booking);
  perform private.tell_parent(
    booking.student_id, case booking.status when 'en_attente' then 'childcare_refused' else 'childcare_cancelled' end,
    booking.date, 'garde', 'parent-garde', booking.id);
end $$;
grant execute on function public.rpc_delete_garde_reservation to authenticated;
