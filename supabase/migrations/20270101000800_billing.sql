set check_function_bodies = off;

create table public.fee_types (
  id         uuid primary key default gen_random_uuid(),
  school_id  uuid not null references public.schools,
  name       text not null,
  frequency  text not null check (frequency in ('mensuel', 'annuel')),
  is_custom  boolean not null default false,
  created_at timestamptz not null default clock_timestamp(),
  unique (school_id, id),
  unique (school_id, name)
);

create table public.level_fees (
  id              uuid primary key default gen_random_uuid(),
  school_id       uuid not null references public.schools,
  level_id        uuid not null,
  fee_type_id     uuid not null,
  amount_mad      numeric(12, 2) not null check (amount_mad >= 0),
  amount_mad_demi numeric(12, 2) check (amount_mad_demi >= 0),
  created_at      timestamptz not null default clock_timestamp(),
  constraint level_fees_level_id_fkey foreign key (school_id, level_id) references public.levels (school_id, id),
  constraint level_fees_fee_type_id_fkey
    foreign key (school_id, fee_type_id) references public.fee_types (school_id, id),
  unique (level_id, fee_type_id)
);
create index on public.level_fees (school_id);

create table public.reductions (
  id                  uuid primary key default gen_random_uuid(),
  school_id           uuid not null references public.schools,
  name                text not null,
  type                text not null check (type in ('pourcentage', 'fixe')),
  value               numeric(12, 2) not null check (value > 0),
  is_auto             boolean not null default false,
  is_active           boolean not null default true,
  cumul_rule          text not null default 'cumul' check (cumul_rule in ('cumul', 'meilleure_seule')),
  icon                text,
  -- Fee types; none means all of them.
  applies_to          uuid[] not null default '{}',
  applies_to_duration text not null default 'tous'
    check (applies_to_duration in ('tous', 'mensuel', 'trimestriel', 'semestriel', 'annuel')),
  min_children        integer not null default 1 check (min_children >= 1),
  created_at          timestamptz not null default clock_timestamp(),
  check (type = 'fixe' or value <= 100),
  unique (school_id, id)
);

create table public.student_services (
  id             uuid primary key default gen_random_uuid(),
  school_id      uuid not null references public.schools,
  student_id     uuid not null,
  school_year_id uuid not null,
  service        text not null,
  fee_type_id    uuid not null,
  is_active      boolean not null default true,
  off_since      date,
  -- The months without it, before it was switched on again.
  off_months     text[] not null default '{}',
  created_at     timestamptz not null default clock_timestamp(),
  constraint student_services_student_id_fkey
    foreign key (school_id, student_id) references public.students (school_id, id),
  constraint student_services_school_year_id_fkey
    foreign key (school_id, school_year_id) references public.school_years (school_id, id),
  constraint student_services_fee_type_id_fkey
    foreign key (school_id, fee_type_id) references public.fee_types (school_id, id),
  unique (student_id, fee_type_id, school_year_id)
);
create index on public.student_services (school_id);

create table public.invoices (
  id                 uuid primary key default gen_random_uuid(),
  school_id          uuid not null references public.schools,
  school_year_id     uuid not null,
  family_id          uuid not null,
  student_id         uuid,
  invoice_number     text not null,
  total_mad          numeric(12, 2) not null check (total_mad >= 0),
  status             text not null default 'en_attente'
    check (status in ('en_attente', 'partiel', 'en_retard', 'paye', 'annule')),
  period             text check (period ~ '^\d{4}-(0[1-9]|1[0-2])$'),
  -- On the invoice that collects a child's single meals and childcare of one month.
  bookings_month     text,
  due_date           date,
  notes              text,
  billed_parent_name text,
  billed_child_name  text,
  do_not_regenerate  boolean not null default false,
  -- Made by a monthly run, which bills what other invoices of the month have left out.
  is_auto            boolean not null default false,
  reminder_count     integer not null default 0,
  last_reminder_at   timestamptz,
  created_at         timestamptz not null default clock_timestamp(),
  updated_at         timestamptz,
  constraint invoices_school_year_id_fkey
    foreign key (school_id, school_year_id) references public.school_years (school_id, id),
  constraint invoices_family_id_fkey foreign key (school_id, family_id) references public.families (school_id, id),
  constraint invoices_student_id_fkey foreign key (school_id, student_id) references public.students (school_id, id),
  unique (school_id, id),
  unique (school_id, invoice_number)
);
create index on public.invoices (school_id, created_at);
create index on public.invoices (family_id);
create index on public.invoices (student_id);
create index on public.invoices (school_id, status);

create table public.invoice_lines (
  id               uuid primary key default gen_random_uuid(),
  school_id        uuid not null references public.schools,
  invoice_id       uuid not null,
  fee_type_id      uuid,
  description      text not null,
  amount_mad       numeric(12, 2) not null,
  reduction_id     uuid,
  reduction_amount numeric(12, 2) not null default 0,
  covered_periods  text[] not null default '{}',
  -- The meal, week of meals or childcare that the line bills, and its day.
  booking_id       uuid unique,
  booking_day      date,
  created_at       timestamptz not null default clock_timestamp(),
  constraint invoice_lines_invoice_id_fkey
    foreign key (school_id, invoice_id) references public.invoices (school_id, id) on delete cascade,
  constraint invoice_lines_fee_type_id_fkey
    foreign key (school_id, fee_type_id) references public.fee_types (school_id, id),
  constraint invoice_lines_reduction_id_fkey
    foreign key (school_id, reduction_id) references public.reductions (school_id, id) on delete restrict
);
create index on public.invoice_lines (invoice_id);
create index on public.invoice_lines (reduction_id);

create table public.payments (
  id           uuid primary key default gen_random_uuid(),
  school_id    uuid not null references public.schools,
  invoice_id   uuid not null,
  family_id    uuid not null,
  amount_mad   numeric(12, 2) not null check (amount_mad > 0),
  method       text not null check (method in ('especes', 'cheque', 'virement', 'versement')),
  status       text not null check (status in ('en_attente', 'confirme', 'annule')),
  payment_date date not null,
  reference    text,
  notes        text,
  receipt_url  text,
  received_by  uuid,
  declared_by  uuid,
  created_at   timestamptz not null default clock_timestamp(),
  -- For a confirmed payment the moment of its confirmation: lists are ordered by it.
  updated_at   timestamptz not null default clock_timestamp(),
  constraint payments_invoice_id_fkey foreign key (school_id, invoice_id) references public.invoices (school_id, id),
  constraint payments_family_id_fkey foreign key (school_id, family_id) references public.families (school_id, id),
  constraint payments_received_by_fkey
    foreign key (school_id, received_by) references private.accounts (school_id, id),
  constraint payments_declared_by_fkey
    foreign key (school_id, declared_by) references private.accounts (school_id, id)
);
create index on public.payments (invoice_id);
create index on public.payments (family_id);
create index on public.payments (school_id, payment_date);
create index on public.payments (school_id, status);

create table public.reminder_messages (
  id          uuid primary key default gen_random_uuid(),
  school_id   uuid not null references public.schools,
  family_id   uuid not null,
  invoice_ids uuid[] not null,
  channel     text not null check (channel in ('push', 'sms', 'whatsapp', 'call')),
  message     text,
  sent_by     uuid,
  created_at  timestamptz not null default clock_timestamp(),
  constraint reminder_messages_family_id_fkey
    foreign key (school_id, family_id) references public.families (school_id, id),
  constraint reminder_messages_sent_by_fkey
    foreign key (school_id, sent_by) references private.accounts (school_id, id)
);
create index on public.reminder_messages (school_id, created_at);

create table public.auto_invoice_runs (
  id               uuid primary key default gen_random_uuid(),
  school_id        uuid not null references public.schools,
  period           text not null,
  dry_run          boolean not null,
  status           text not null check (status in ('completed', 'failed')),
  started_at       timestamptz not null,
  total_amount     numeric(12, 2) not null default 0,
  invoices_created integer not null default 0,
  invoices_skipped integer not null default 0,
  errors           jsonb not null default '[]',
  -- Who could not be invoiced yet.
  open_children    uuid[] not null default '{}',
  triggered_by     uuid,
  created_at       timestamptz not null default clock_timestamp(),
  constraint auto_invoice_runs_triggered_by_fkey
    foreign key (school_id, triggered_by) references private.accounts (school_id, id)
);
create index on public.auto_invoice_runs (school_id, created_at);
-- The daily job has one for each month.
create unique index auto_invoice_runs_own on public.auto_invoice_runs (school_id, period)
  where triggered_by is null and not dry_run;

create table private.invoice_counters (
  school_id uuid not null references public.schools,
  year      integer not null,
  last      integer not null,
  primary key (school_id, year)
);

alter table public.fee_types enable row level security;
grant select on public.fee_types to authenticated;
create policy "members read the fee types" on public.fee_types
  for select to authenticated using (school_id = (select private.my_school()));

alter table public.level_fees enable row level security;
grant select, insert (id, school_id, level_id, fee_type_id, amount_mad), update (amount_mad), delete
  on public.level_fees to authenticated;
create policy "members read the fee grid" on public.level_fees
  for select to authenticated using (school_id = (select private.my_school()));
create policy "the direction adds prices" on public.level_fees
  for insert to authenticated
  with check (school_id = (select private.directed_school()));
create policy "the direction changes prices" on public.level_fees
  for update to authenticated
  using (school_id = (select private.directed_school()));
create policy "the direction deletes prices" on public.level_fees
  for delete to authenticated
  using (school_id = (select private.directed_school()));
create trigger level_fees_once before insert on public.level_fees
  for each row execute function private.once('school_id', 'level_id', 'fee_type_id', 'amount_mad');

alter table public.reductions enable row level security;
grant select,
  insert (id, school_id, name, type, value, is_auto, is_active, cumul_rule, icon, applies_to, applies_to_duration,
          min_children),
  update (name, type, value, is_auto, is_active, cumul_rule, icon, applies_to, applies_to_duration, min_children),
  delete on public.reductions to authenticated;
create policy "members read the reductions" on public.reductions
  for select to authenticated using (school_id = (select private.my_school()));
create policy "the direction adds reductions" on public.reductions
  for insert to authenticated
  with check (school_id = (select private.directed_school()));
create policy "the direction changes reductions" on public.reductions
  for update to authenticated
  using (school_id = (select private.directed_school()));
create policy "the direction deletes reductions" on public.reductions
  for delete to authenticated
  using (school_id = (select private.directed_school()));
create trigger reductions_once before insert on public.reductions
  for each row execute function private.once(
    'school_id', 'name', 'type', 'value', 'is_auto', 'cumul_rule', 'applies_to', 'applies_to_duration',
    'min_children');

alter table public.student_services enable row level security;
grant select, insert (school_id, student_id, school_year_id, service, fee_type_id, is_active),
  update (school_id, student_id, school_year_id, service, fee_type_id, is_active)
  on public.student_services to authenticated;
create policy "staff read the services, parents their children's" on public.student_services
  for select to authenticated
  using (school_id = (select private.my_school())
         and ((select private.is_staff()) or student_id in (select private.my_children())));
create policy "direction and office subscribe children" on public.student_services
  for insert to authenticated
  with check (school_id = (select private.my_school())
              and (select private.is_direction() or private.is_office()));
create policy "staff switch canteen and childcare, direction and office every service" on public.student_services
  for update to authenticated
  using (school_id = (select private.my_school())
         and ((select private.is_direction() or private.is_office())
              or ((select private.is_staff()) and service in ('cantine', 'garde'))));

-- What is billed for a service is not a teacher's to change: she switches it on and off.
create function private.guard_service() returns trigger
language plpgsql set search_path = '' as $$
begin
  if current_user = 'authenticated' and not (private.is_direction() or private.is_office())
     and to_jsonb(new) - 'is_active' <> to_jsonb(old) - 'is_active' then
    perform private.deny();
  end if;
  return new;
end $$;
create trigger student_services_guard before update on public.student_services
  for each row execute function private.guard_service();

-- For which months a service was off is noted, so that no later run bills them: past ones that it missed whole, and those
-- whose invoices were first made without it. On again by the next day, it was off by mistake.
create function private.note_off() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  today date := private.school_today(new.school_id);
begin
  if new.is_active then
    new.off_months := old.off_months || array(
      select own.period
      from generate_series(date_trunc('month', old.off_since), today, interval '1 month') month
      cross join lateral to_char(month, 'YYYY-MM') own (period)
      where old.off_since < today - 1
        and (month >= old.off_since and month < date_trunc('month', today)
             or old.off_since <= (select min(started_at) from public.auto_invoice_runs
                                  where school_id = new.school_id and period = own.period and not dry_run)));
  else
    new.off_since := today;
  end if;
  return new;
end $$;
-- Triggers run in the order of their names: this one after the guard, which compares what was sent.
create trigger student_services_note_off before update of is_active on public.student_services
  for each row when (new.is_active <> old.is_active) execute function private.note_off();

alter table public.invoices enable row level security;
grant select, update (status, do_not_regenerate, last_reminder_at, reminder_count, updated_at)
  on public.invoices to authenticated;
create policy "staff read the invoices, parents their family's" on public.invoices
  for select to authenticated
  using (school_id = (select private.my_school())
         and ((select private.is_staff()) or family_id in (select private.my_families())));
create policy "the direction cancels invoices and notes reminders" on public.invoices
  for update to authenticated
  using (school_id = (select private.directed_school()));

alter table public.invoice_lines enable row level security;
grant select on public.invoice_lines to authenticated;
create policy "lines are read with their invoice" on public.invoice_lines
  for select to authenticated
  using (school_id = (select private.my_school())
         and ((select private.is_staff()) or exists (select from public.invoices where id = invoice_id)));

alter table public.payments enable row level security;
grant select, update (status, updated_at) on public.payments to authenticated;
create policy "staff read the payments, parents their family's" on public.payments
  for select to authenticated
  using (school_id = (select private.my_school())
         and ((select private.is_staff()) or family_id in (select private.my_families())));
create policy "the direction refuses declared payments" on public.payments
  for update to authenticated
  using (school_id = (select private.directed_school()) and status = 'en_attente')
  with check (status = 'annule');

alter table public.reminder_messages enable row level security;
grant select, insert (school_id, family_id, invoice_ids, channel, message, sent_by)
  on public.reminder_messages to authenticated;
create policy "the direction reads the reminders" on public.reminder_messages
  for select to authenticated
  using (school_id = (select private.directed_school()));
create policy "the direction records its reminders" on public.reminder_messages
  for insert to authenticated
  with check (school_id = (select private.directed_school()) and sent_by = (select private.me()));

alter table public.auto_invoice_runs enable row level security;
grant select on public.auto_invoice_runs to authenticated;
create policy "the direction reads the runs" on public.auto_invoice_runs
  for select to authenticated
  using (school_id = (select private.directed_school()));

create function private.equip_billing() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into public.fee_types (school_id, name, frequency) values
    (new.id, 'Scolarité', 'mensuel'),
    (new.id, 'Cantine', 'mensuel'),
    (new.id, 'Garde', 'mensuel'),
    (new.id, 'Inscription', 'annuel'),
    (new.id, 'Assurance', 'annuel');
  return null;
end $$;
create trigger schools_equip_billing after insert on public.schools
  for each row execute function private.equip_billing();

-- What the app calls a service: "Scolarité" → "scolarite"; a fee of the school's own keeps its marks.
create function private.service_code(fee_name text) returns text
language sql immutable set search_path = '' as $$
  select case
    when fee_name in ('Scolarité', 'Cantine', 'Transport', 'Garde', 'Inscription', 'Assurance')
    then private.plain(fee_name)
    else lower(fee_name)
  end
$$;

-- What came in for an invoice, what is declared and waits for the school's word, and what the invoice still asks.
create function private.invoice_sums(invoice uuid, out paid numeric, out declared numeric, out rest numeric)
language sql stable security definer set search_path = '' as $$
  select p.paid, p.declared, i.total_mad - p.paid
  from public.invoices i,
       lateral (select coalesce(sum(amount_mad) filter (where status = 'confirme'), 0),
                       coalesce(sum(amount_mad) filter (where status = 'en_attente'), 0)
                from public.payments where invoice_id = i.id) p (paid, declared)
  where i.id = invoice
$$;

-- The only place that tells an invoice's status.
create function private.invoice_status(invoice uuid) returns text
language sql stable security definer set search_path = '' as $$
  select case
    when i.status = 'annule' then 'annule'
    when sums.rest <= 0 then 'paye'
    when sums.paid > 0 then 'partiel'
    when i.due_date < private.school_today(i.school_id) then 'en_retard'
    else 'en_attente'
  end
  from public.invoices i, private.invoice_sums(i.id) sums
  where i.id = invoice
$$;

create function private.follow_payment() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  invoice uuid := coalesce(new.invoice_id, old.invoice_id);
begin
  perform from public.invoices where id = invoice for no key update;
  update public.invoices set status = private.invoice_status(id), updated_at = clock_timestamp()
  where id = invoice and status <> private.invoice_status(id);
  return null;
end $$;
create trigger payments_follow after insert or update or delete on public.payments
  for each row execute function private.follow_payment();

create function private.guard_invoice() returns trigger
language plpgsql set search_path = '' as $$
begin
  if new.status = old.status then
    return new;
  end if;
  if current_user = 'authenticated' and new.status <> 'annule' then
    perform private.deny();
  end if;
  if new.status = 'annule'
     and exists (select from public.payments where invoice_id = new.id and status = 'confirme') then
    perform private.refuse('INVOICE_HAS_PAYMENTS',
                           'Impossible d''annuler une facture avec des paiements confirmés');
  end if;
  return new;
end $$;
create trigger invoices_guard before update on public.invoices
  for each row execute function private.guard_invoice();

-- A new child may start once it has had an invoice and none is open.
create function private.admit_child(child uuid) returns void
language sql security definer set search_path = '' as $$
  -- Of two invoices that are settled at once, the second is the last one.
  select from public.students where id = child and status = 'paiement_requis' for no key update;
  update public.students set status = 'actif'
  where id = child and status = 'paiement_requis'
    and exists (select from public.invoices where student_id = child)
    and not exists (select from public.invoices where student_id = child and status not in ('paye', 'annule'))
$$;

create function private.follow_settlement() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform private.admit_child(new.student_id);
  return null;
end $$;
create trigger invoices_admit after update of status on public.invoices
  for each row when (new.status in ('paye', 'annule')) execute function private.follow_settlement();

create function private.next_invoice_number(school uuid) returns text
language sql security definer set search_path = '' as $$
  insert into private.invoice_counters as counter (school_id, year, last)
  values (school, extract(year from private.school_today(school)), 1)
  on conflict (school_id, year) do update set last = counter.last + 1
  returning 'F' || year || '-' || lpad(last::text, 5, '0')
$$;

-- For what belongs to no month: the 28th, from the 29th on the next month's.
create function private.next_due_date(school uuid) returns date
language sql stable security definer set search_path = '' as $$
  select date_trunc('month', private.school_today(school) - 28) + interval '1 month 27 days'
$$;

-- Whether a child has been invoiced a fee for one of these months.
create function private.is_billed(child uuid, fee uuid, months text[]) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (
    select from public.invoices i join public.invoice_lines l on l.invoice_id = i.id
    where i.student_id = child and i.status <> 'annule' and l.fee_type_id = fee and l.covered_periods && months)
$$;

-- Whether each fee of these lines was invoiced for the month, and every such invoice is cancelled.
create function private.is_billed_anew(child uuid, month text, lines jsonb) returns boolean
language sql stable security definer set search_path = '' as $$
  select coalesce(bool_and(coalesce(past.all_cancelled, false)), false)
  from jsonb_to_recordset(lines) line (fee_type_id uuid)
  cross join lateral (
    select bool_and(i.status = 'annule')
    from public.invoices i join public.invoice_lines l on l.invoice_id = i.id
    where i.student_id = child and l.fee_type_id = line.fee_type_id
      and (i.period = month or month = any (l.covered_periods))
  ) past (all_cancelled)
$$;

-- Whoever invoices months waits for the others of the school: what they bill must not be billed again.
create function private.lock_invoicing(school uuid) returns void
language sql set search_path = '' as $$
  select pg_advisory_xact_lock(hashtextextended('invoicing ' || school, 0))
$$;

-- The only writer of invoices and their lines. The total holds as given.
create function private.make_invoice(
  p_school uuid, p_year uuid, p_family uuid, p_student uuid, p_total numeric, p_period text, p_due date, p_notes text,
  p_lines jsonb, p_id uuid default gen_random_uuid(), p_auto boolean default false
) returns uuid
language plpgsql security definer set search_path = '' as $$
begin
  if coalesce(p_total < 0 or p_total = 'NaN', true) or p_period !~ '^\d{4}-(0[1-9]|1[0-2])$'
     or jsonb_typeof(p_lines) is distinct from 'array' then
    perform private.refuse('BAD_INVOICE', 'Facture incomplète');
  end if;
  if not p_auto
     and (exists (select from public.invoices
                  where student_id = p_student and period = p_period and status <> 'annule')
            and not private.is_billed_anew(p_student, p_period, p_lines)
          or exists (select from jsonb_to_recordset(p_lines) line (fee_type_id uuid, covered_periods text[])
                     where private.is_billed(p_student, fee_type_id, covered_periods))) then
    perform private.refuse('DUPLICATE_INVOICE', 'Une facture existe déjà pour cet enfant cette période');
  end if;
  insert into public.invoices (id, school_id, school_year_id, family_id, student_id, invoice_number, total_mad, period,
                               due_date, notes, billed_parent_name, billed_child_name, is_auto)
  select p_id, p_school, p_year, p_family, p_student, private.next_invoice_number(p_school), p_total, p_period, p_due,
         nullif(btrim(p_notes), ''), coalesce(f.father_name, f.mother_name), s.first_name || ' ' || s.last_name, p_auto
  from public.families f left join public.students s on s.id = p_student
  where f.id = p_family;
  insert into public.invoice_lines (school_id, invoice_id, fee_type_id, description, amount_mad, reduction_id,
                                    reduction_amount, covered_periods)
  select p_school, p_id, fee_type_id, coalesce(description, ''), coalesce(amount_mad, 0), reduction_id,
         coalesce(reduction_amount, 0), coalesce(covered_periods, '{}')
  from jsonb_to_recordset(p_lines) line (fee_type_id uuid, description text, amount_mad numeric, reduction_id uuid,
                                         reduction_amount numeric, covered_periods text[]);
  perform private.include_bookings(p_student);
  update public.invoices set status = private.invoice_status(id) where id = p_id;
  return p_id;
end $$;

-- Bills a booking and tells on which invoice; null when it costs nothing or is included. What a child books day by day
-- collects on one invoice a month, until that is due or money is on its way for it; a week has an invoice of its own.
-- The way of paying is only noted: nobody has received the money yet.
create function private.bill_booking(
  p_booking uuid, p_student uuid, p_year uuid, p_fee_name text, p_description text, p_amount numeric, p_method text,
  p_day date, p_alone boolean default false
) returns uuid
language plpgsql security definer set search_path = '' as $$
declare
  child   public.students;
  month   text := case when not p_alone then to_char(p_day, 'YYYY-MM') end;
  invoice uuid;
begin
  if p_amount = 0 or private.is_included(p_student, p_year, private.service_code(p_fee_name), p_day) then
    return null;
  end if;
  select * into child from public.students where id = p_student;
  -- A payment under way holds the row: its sum shows only after the wait.
  perform from public.invoices where student_id = child.id and bookings_month = month and status = 'en_attente'
  for no key update;
  select id into invoice from public.invoices i
  where student_id = child.id and family_id = child.family_id and school_year_id = p_year and bookings_month = month
    and status = 'en_attente' and due_date >= private.school_today(child.school_id)
    and not exists (select from public.payments where invoice_id = i.id and status <> 'annule');
  if invoice is null then
    invoice := private.make_invoice(
      child.school_id, p_year, child.family_id, child.id, p_amount, null,
      greatest(to_char(p_day, 'YYYY-MM-28')::date, private.next_due_date(child.school_id)), null, '[]');
    update public.invoices set bookings_month = month where id = invoice;
  else
    update public.invoices set total_mad = total_mad + p_amount, updated_at = clock_timestamp() where id = invoice;
  end if;
  -- It may have been on one that was cancelled.
  update public.invoice_lines set booking_id = null where booking_id = p_booking;
  insert into public.invoice_lines (school_id, invoice_id, fee_type_id, description, amount_mad, booking_id, booking_day)
  values (child.school_id, invoice,
          (select id from public.fee_types where school_id = child.school_id and name = p_fee_name),
          p_description || case p_method when 'especes' then ' (en espèces)' when 'cheque' then ' (par chèque)'
                                         when 'virement' then ' (par virement)' when 'versement' then ' (par versement)'
                                         else '' end,
          p_amount, p_booking, p_day);
  return invoice;
end $$;

-- Whether the family has paid more than the invoice would ask without this booking. Money under way counts as paid.
create function private.is_paid_for(booking uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (
    select from public.invoice_lines l join public.invoices i on i.id = l.invoice_id
    where l.booking_id = booking and (select rest - declared < l.amount_mad and paid + declared > 0
                                    from private.invoice_sums(i.id)))
$$;

-- Takes a booking off its invoice. The last one cancels the invoice. Refuses what is paid for: with `code`, or
-- PAYMENT_FIRST to the direction, who can take the money back.
create function private.unbill(booking uuid, code text) returns void
language plpgsql security definer set search_path = '' as $$
declare
  line public.invoice_lines;
begin
  select * into line from public.invoice_lines where booking_id = booking;
  perform from public.invoices where id = line.invoice_id for no key update;
  if private.is_paid_for(booking) then
    if private.is_direction() then
      perform private.refuse('PAYMENT_FIRST',
                             'Annulez d''abord le paiement sur la facture, ou refusez celui qui est déclaré');
    end if;
    perform private.refuse(code, 'Un paiement a déjà été fait, contactez l''école');
  elsif exists (select from public.invoice_lines where invoice_id = line.invoice_id and id <> line.id) then
    delete from public.invoice_lines where id = line.id;
    update public.invoices set total_mad = total_mad - line.amount_mad, updated_at = clock_timestamp()
    where id = line.invoice_id;
    update public.invoices set status = private.invoice_status(id) where id = line.invoice_id;
  else
    update public.invoices set status = 'annule', updated_at = clock_timestamp() where id = line.invoice_id;
  end if;
end $$;

-- Tells the family's parent about an invoice, unless the school keeps billing off the parents' phones.
create function private.notify_billing(
  invoice uuid, kind text, amount numeric default null, urgent boolean default false, type text default null
) returns void
language sql security definer set search_path = '' as $$
  select private.notify(
    f.parent_user_id, kind,
    jsonb_build_object('invoice', i.invoice_number, 'amount', coalesce(amount, i.total_mad), 'period', i.period),
    'facturation', '/(screens)/facturation-detail?invoiceId=' || i.id, urgent, 'invoice', i.id, type)
  from public.invoices i
  join public.families f on f.id = i.family_id
  join public.school_config c on c.school_id = i.school_id
  where i.id = invoice and f.parent_user_id is not null and c.parent_billing_visible
$$;

-- Not where the money has come: the school has recorded it itself, or on an invoice in place of the cancelled one.
create function private.tell_refusal() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if private.invoice_status(new.invoice_id) not in ('paye', 'annule') then
    perform private.notify_billing(new.invoice_id, 'payment_refused', new.amount_mad);
  end if;
  return null;
end $$;
create trigger payments_tell_refusal after update of status on public.payments
  for each row when (old.status = 'en_attente' and new.status = 'annule' and current_user = 'authenticated')
  execute function private.tell_refusal();

-- The direction. Uses the number up.
create function public.get_next_invoice_number(p_school_id uuid) returns text
language plpgsql security definer set search_path = '' as $$
begin
  perform private.must_be_direction();
  perform private.must_be_school(p_school_id);
  return private.next_invoice_number(p_school_id);
end $$;
grant execute on function public.get_next_invoice_number to authenticated;

-- The direction. Refuses a second invoice of the same child and month, and a fee whose month is billed.
create function public.rpc_create_invoice(
  p_school_id uuid, p_school_year_id uuid, p_family_id uuid, p_total_mad numeric, p_lines jsonb,
  p_student_id uuid default null, p_period text default null, p_due_date date default null, p_notes text default null,
  p_id uuid default gen_random_uuid()
) returns public.invoices
language plpgsql security definer set search_path = '' as $$
declare
  invoice public.invoices;
begin
  perform private.must_be_direction();
  perform private.must_be_school(p_school_id);
  if not exists (select from public.families where id = p_family_id and school_id = p_school_id)
     or p_student_id is not null
        and not exists (select from public.students where id = p_student_id and family_id = p_family_id) then
    perform private.deny();
  end if;
  if not private.already_stored(
    'public.invoices', p_id,
    jsonb_build_object('family_id', p_family_id, 'student_id', p_student_id, 'total_mad', round(p_total_mad, 2),
                       'period', p_period, 'due_date', p_due_date, 'notes', nullif(btrim(p_notes), ''))
  ) then
    perform private.lock_invoicing(p_school_id);
    -- What is being booked for the child shows only after the wait.
    perform from public.students where id = p_student_id for no key update;
    perform private.make_invoice(p_school_id, p_school_year_id, p_family_id, p_student_id, p_total_mad, p_period,
                                 p_due_date, p_notes, p_lines, p_id);
    if p_student_id is not null then
      perform private.ensure_contract(p_student_id);
    end if;
  end if;
  select * into invoice from public.invoices where id = p_id;
  return invoice;
end $$;
grant execute on function public.rpc_create_invoice to authenticated;

-- The direction. Cancelled invoices do not count.
create function public.check_existing_invoices(p_school_id uuid, p_student_id uuid, p_period text) returns integer
language plpgsql stable security definer set search_path = '' as $$
begin
  perform private.must_be_direction();
  perform private.must_be_school(p_school_id);
  return (select count(*) from public.invoices
          where school_id = p_school_id and student_id = p_student_id and period = p_period and status <> 'annule');
end $$;
grant execute on function public.check_existing_invoices to authenticated;

-- Locks the invoice and refuses a payment that it cannot take. For a declaration (`declared`) the ones that still wait
-- count as paid.
create function private.check_payment(
  p_invoice uuid, p_family uuid, p_amount numeric, p_method text, declared boolean
) returns void
language plpgsql security definer set search_path = '' as $$
declare
  invoice public.invoices;
  remains numeric;
begin
  select * into invoice from public.invoices
  where id = p_invoice and family_id = p_family and school_id = private.my_school() for no key update;
  if not found then
    perform private.refuse('INVOICE_NOT_FOUND', 'Facture introuvable');
  elsif invoice.status = 'annule' then
    perform private.refuse('INVOICE_CANCELLED', 'Facture annulée');
  elsif invoice.status = 'paye' then
    perform private.refuse('INVOICE_ALREADY_PAID', 'Facture déjà payée');
  elsif coalesce(p_amount <= 0, true) then
    perform private.refuse('BAD_AMOUNT', 'Indiquez un montant supérieur à 0');
  elsif coalesce(p_method, '') not in ('especes', 'cheque', 'virement', 'versement') then
    perform private.refuse('BAD_METHOD', 'Mode de paiement inconnu');
  end if;
  select rest - case when check_payment.declared then sums.declared else 0 end into remains
  from private.invoice_sums(p_invoice) sums;
  if remains <= 0 then
    perform private.refuse('AMOUNT_FULLY_COVERED', 'Montant total déjà couvert (confirmé + en attente)');
  elsif p_amount > remains then
    perform private.refuse('AMOUNT_EXCEEDS_REMAINING', 'Le montant dépasse le reste à payer');
  end if;
end $$;

-- The direction, for money it has received.
create function public.rpc_create_payment(
  p_invoice_id uuid, p_family_id uuid, p_school_id uuid, p_amount_mad numeric, p_method text, p_received_by uuid,
  p_payment_date date, p_reference text default null, p_notes text default null, p_id uuid default gen_random_uuid()
) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  -- The phone subtracts in binary fractions: 1000.1 − 300.2 arrives as 699.9000000000001.
  amount numeric := round(p_amount_mad, 2);
  day    date := coalesce(p_payment_date, private.school_today(p_school_id));
begin
  perform private.must_be_direction();
  perform private.must_be_school(p_school_id);
  perform private.must_be_me(p_received_by);
  if private.already_stored('public.payments', p_id,
                            jsonb_build_object('invoice_id', p_invoice_id, 'amount_mad', amount, 'method', p_method,
                                               'payment_date', day, 'reference', p_reference, 'notes', p_notes,
                                               'received_by', p_received_by)) then
    return jsonb_build_object('payment_id', p_id);
  end if;
  perform private.check_payment(p_invoice_id, p_family_id, amount, p_method, false);
  insert into public.payments (id, school_id, invoice_id, family_id, amount_mad, method, status, payment_date,
                               reference, notes, received_by)
  values (p_id, p_school_id, p_invoice_id, p_family_id, amount, p_method, 'confirme', day, p_reference, p_notes,
          p_received_by);
  return jsonb_build_object('payment_id', p_id);
end $$;
grant execute on function public.rpc_create_payment to authenticated;

-- The family's parent, while the school takes declarations. The direction opens the receipt on its own phones, so only
-- a file of this very invoice in this project's storage is taken.
create function public.rpc_declare_payment(
  p_invoice_id uuid, p_family_id uuid, p_school_id uuid, p_amount_mad numeric, p_method text, p_declared_by uuid,
  p_payment_date date, p_reference text default null, p_notes text default null, p_receipt_url text default null,
  p_id uuid default gen_random_uuid()
) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  amount  numeric := round(p_amount_mad, 2);
  -- The whole staff reads the row: the address loses the token that opens the file.
  receipt text := nullif(split_part(p_receipt_url, '?', 1), '');
begin
  perform private.must_be_school(p_school_id);
  perform private.must_be_me(p_declared_by);
  if not exists (select from private.my_families() id where id = p_family_id) then
    perform private.deny();
  end if;
  if private.already_stored('public.payments', p_id,
                            jsonb_build_object('invoice_id', p_invoice_id, 'amount_mad', amount, 'method', p_method,
                                               'reference', p_reference, 'notes', p_notes,
                                               'receipt_url', receipt, 'declared_by', p_declared_by)) then
    return jsonb_build_object('payment_id', p_id);
  end if;
  if not (select parent_payment_declaration_enabled from public.school_config where school_id = p_school_id) then
    perform private.refuse('DECLARATION_DISABLED', 'Les paiements se règlent à l''école');
  end if;
  perform private.check_payment(p_invoice_id, p_family_id, amount, p_method, true);
  if p_receipt_url <> ''
     and not coalesce(private.signed_file(p_receipt_url)
                        ~ format('^payment-receipts/payment-receipts/%s/%s_\d+\.[A-Za-z0-9]+$', p_school_id, p_invoice_id),
                      false) then
    perform private.refuse('BAD_RECEIPT', 'Justificatif invalide');
  end if;
  insert into public.payments (id, school_id, invoice_id, family_id, amount_mad, method, status, payment_date,
                               reference, notes, receipt_url, declared_by)
  values (p_id, p_school_id, p_invoice_id, p_family_id, amount, p_method, 'en_attente',
          coalesce(p_payment_date, private.school_today(p_school_id)), p_reference, p_notes, receipt, p_declared_by);
  perform private.notify_direction(
    p_school_id, 'payment_declared',
    (select jsonb_build_object('name', billed_parent_name, 'amount', amount, 'invoice', invoice_number)
     from public.invoices where id = p_invoice_id),
    'facturation', '/(screens)/facturation-declarations?paymentId=' || p_id, false, 'payment', p_id);
  return jsonb_build_object('payment_id', p_id);
end $$;
grant execute on function public.rpc_declare_payment to authenticated;

create function private.payment_to_change(payment uuid) returns public.payments
language plpgsql security definer set search_path = '' as $$
declare
  found_payment public.payments;
begin
  perform private.must_be_direction();
  -- The invoice first, as everywhere.
  perform from public.invoices where id = (select invoice_id from public.payments where id = payment) for no key update;
  select * into found_payment from public.payments where id = payment and school_id = private.my_school()
  for no key update;
  if not found then
    perform private.refuse('PAYMENT_NOT_FOUND', 'Paiement introuvable');
  end if;
  return found_payment;
end $$;

-- The direction. Refuses more than remains: that is mostly money which the school has recorded itself.
create function public.rpc_confirm_payment(p_payment_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  payment public.payments := private.payment_to_change(p_payment_id);
begin
  if payment.status <> 'en_attente' then
    perform private.refuse('PAYMENT_NOT_PENDING', 'Déclaration déjà traitée');
  end if;
  perform private.check_payment(payment.invoice_id, payment.family_id, payment.amount_mad, payment.method, false);
  update public.payments set status = 'confirme', updated_at = clock_timestamp() where id = p_payment_id;
  perform private.notify_billing(payment.invoice_id, 'payment_confirmed', payment.amount_mad, false,
                                 'payment_confirmed:' || payment.id);
end $$;
grant execute on function public.rpc_confirm_payment to authenticated;

-- The direction. Takes a confirmed payment back: one that a parent has declared waits for the school's word again, as
-- its notice says.
create function public.rpc_cancel_payment(p_payment_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  payment public.payments := private.payment_to_change(p_payment_id);
begin
  if payment.status <> 'confirme' then
    perform private.refuse('PAYMENT_NOT_CONFIRMED', 'Ce paiement n''est pas confirmé');
  end if;
  update public.payments
  set status = case when declared_by is null then 'annule' else 'en_attente' end, updated_at = clock_timestamp()
  where id = p_payment_id;
  delete from public.notifications
  where entity_id = payment.invoice_id and notification_type = 'payment_confirmed:' || payment.id;
  update public.notifications set is_read = false where entity_type = 'payment' and entity_id = payment.id;
end $$;
grant execute on function public.rpc_cancel_payment to authenticated;

-- The direction: what parents have declared, oldest first.
create function public.fetch_pending_payments_with_types(p_school_id uuid)
returns table (
  id uuid, invoice_id uuid, father_name text, mother_name text, invoice_number text, invoice_total numeric,
  invoice_notes text, fee_types text[], amount_mad numeric, method text, payment_date date, reference text, notes text,
  receipt_url text
)
language plpgsql stable security definer set search_path = '' as $$
begin
  perform private.must_be_direction();
  perform private.must_be_school(p_school_id);
  return query
    select p.id, p.invoice_id, f.father_name, f.mother_name, i.invoice_number, i.total_mad, i.notes,
           array(select distinct t.name
                 from public.invoice_lines l join public.fee_types t on t.id = l.fee_type_id
                 where l.invoice_id = i.id order by t.name),
           p.amount_mad, p.method, p.payment_date, p.reference, p.notes, p.receipt_url
    from public.payments p
    join public.invoices i on i.id = p.invoice_id
    join public.families f on f.id = p.family_id
    where p.school_id = p_school_id and p.status = 'en_attente'
    order by p.created_at, p.id;
end $$;
grant execute on function public.fetch_pending_payments_with_types to authenticated;

-- The direction: every family, also without invoices, with the number to call. A family that paid too much has a balance
-- below 0.
create function public.get_families_with_balance(p_school_id uuid)
returns table (
  id uuid, father_name text, mother_name text, phone_primary text, total_invoiced numeric, total_paid numeric,
  balance numeric, student_count integer
)
language plpgsql stable security definer set search_path = '' as $$
begin
  perform private.must_be_direction();
  perform private.must_be_school(p_school_id);
  return query
    select f.id, f.father_name, f.mother_name, coalesce(nullif(f.phone_primary, ''), f.phone_secondary, ''),
           coalesce(i.total, 0), coalesce(p.total, 0), coalesce(i.total, 0) - coalesce(p.total, 0), coalesce(s.number, 0)
    from public.families f
    left join (select family_id, sum(total_mad) as total from public.invoices
               where school_id = p_school_id and status <> 'annule' group by family_id) i on i.family_id = f.id
    left join (select family_id, sum(amount_mad) as total from public.payments
               where school_id = p_school_id and status = 'confirme' group by family_id) p on p.family_id = f.id
    left join (select family_id, count(*)::integer as number from public.students
               where school_id = p_school_id and status in ('actif', 'paiement_requis') group by family_id) s
           on s.family_id = f.id
    where f.school_id = p_school_id
    order by f.father_name, f.mother_name, f.id;
end $$;
grant execute on function public.get_families_with_balance to authenticated;

-- The direction: each family by the name it is shown under, and how it stands with the school.
create function private.family_states(p_school uuid)
returns table (
  id uuid, name text, state text, phone_primary text, total_invoiced numeric, total_paid numeric, balance numeric,
  student_count integer
)
language sql stable set search_path = '' as $$
  select id, coalesce(father_name, mother_name, '—'),
         case when total_invoiced = 0 or balance <= 0 then 'a_jour' when total_paid > 0 then 'partiel' else 'impaye' end,
         phone_primary, total_invoiced, total_paid, balance, student_count
  from public.get_families_with_balance(p_school)
$$;

-- The direction: how many families stand each way with the school, and their sums. One family's credit pays no other
-- family's debt.
create function public.get_family_totals(p_school_id uuid)
returns table (state text, families integer, total_invoiced numeric, outstanding numeric)
language sql stable set search_path = '' as $$
  select state, count(*)::integer, sum(total_invoiced), sum(greatest(balance, 0))
  from private.family_states(p_school_id) group by state
$$;

-- The direction: a page of its families, behind the one named by p_after. Who owes most comes first.
create function public.list_families(
  p_school_id uuid, p_limit integer, p_after uuid default null, p_state text default null, p_query text default ''
)
returns table (
  id uuid, name text, state text, phone_primary text, total_invoiced numeric, total_paid numeric, balance numeric,
  student_count integer
)
language sql stable set search_path = '' as $$
  with family as materialized (
    select f, array[private.plain(name), id::text] as place from private.family_states(p_school_id) f
  )
  select (f).* from family
  where (p_state is null or (f).state = p_state)
    and strpos(private.plain((f).name), private.plain(p_query)) > 0
    and (p_after is null
         or (-(f).balance, place) > (select -(l.f).balance, l.place from family l where (l.f).id = p_after))
  order by -(f).balance, place
  limit p_limit
$$;
grant execute on function private.family_states, public.get_family_totals, public.list_families to authenticated;

-- The direction. The day counts for presence and incidents; the money is that of all time.
create function public.get_director_kpis(p_school_id uuid, p_date date) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  children integer;
  present  integer;
  invoiced numeric;
  paid     numeric;
begin
  perform private.must_be_direction();
  perform private.must_be_school(p_school_id);
  select count(*), count(*) filter (where exists (
           select from public.pe_daily_records r
           where r.student_id = s.id and r.date = p_date and r.record_type = 'checkin'))
  into children, present
  from public.students s where school_id = p_school_id and status in ('actif', 'paiement_requis');
  select coalesce(sum(total_mad), 0) into invoiced
  from public.invoices where school_id = p_school_id and status <> 'annule';
  select coalesce(sum(amount_mad), 0) into paid
  from public.payments where school_id = p_school_id and status = 'confirme';
  return jsonb_build_object(
    'totalStudents', children,
    'presentToday', present,
    'presenceRate', coalesce(round(100.0 * present / nullif(children, 0)), 0),
    'totalInvoiced', invoiced,
    'totalPaid', paid,
    'unpaid', greatest(invoiced - paid, 0),
    'incidents', (select count(*) from public.pe_daily_records
                  where school_id = p_school_id and date = p_date and record_type = 'incident'));
end $$;
grant execute on function public.get_director_kpis to authenticated;

-- Every member, of the invoices that it may read: how many there are of each status, and their sum.
create function public.get_invoice_totals(p_school_id uuid)
returns table (status text, invoices integer, total_mad numeric)
language sql stable set search_path = '' as $$
  select i.status, count(*)::integer, sum(i.total_mad)
  from public.invoices i where i.school_id = p_school_id and i.status <> 'annule' group by i.status
$$;
grant execute on function public.get_invoice_totals to authenticated;

-- Every member: a page of the invoices that it may read, behind the one named by p_after. p_sort is 'recent', 'overdue'
-- (the most urgent first) or 'amount'; equal ones come newest first.
create function public.list_invoices(
  p_school_id uuid, p_limit integer, p_after uuid default null, p_status text default null, p_query text default '',
  p_sort text default 'recent'
)
returns table (
  id uuid, status text, invoice_number text, total_mad numeric, created_at timestamptz, family_name text,
  child_name text
)
language sql stable set search_path = '' as $$
  with placed as (
    select i.id, i.status, i.invoice_number, i.total_mad, i.created_at, i.family_id, i.student_id,
           i.billed_parent_name, i.billed_child_name,
           case p_sort
             when 'overdue' then array_position(array['annule', 'paye', 'en_attente', 'partiel', 'en_retard'], i.status)
             when 'amount' then i.total_mad
             else 0
           end as rank
    from public.invoices i where i.school_id = p_school_id
  )
  select i.id, i.status, i.invoice_number, i.total_mad, i.created_at,
         coalesce(f.father_name, f.mother_name, i.billed_parent_name, '—'), child.name
  from placed i
  left join public.families f on f.id = i.family_id
  left join public.students s on s.id = i.student_id
  cross join lateral (
    select coalesce(s.first_name || ' ' || s.last_name, i.billed_child_name, '') as name
  ) child
  where i.status <> 'annule' and (p_status is null or i.status = p_status)
    and (strpos(lower(concat(f.father_name, ' ', f.mother_name, ' ', i.billed_parent_name)), lower(p_query)) > 0
         or strpos(lower(child.name), lower(p_query)) > 0
         or strpos(lower(i.invoice_number), lower(p_query)) > 0)
    and (p_after is null
         or (i.rank, i.created_at, i.id) < (select l.rank, l.created_at, l.id from placed l where l.id = p_after))
  order by i.rank desc, i.created_at desc, i.id desc
  limit p_limit
$$;
grant execute on function public.list_invoices to authenticated;

-- Every member, of what it may read: what a family was invoiced and has paid, or what of one child's invoices was paid,
-- by whomever.
create function public.get_billing_balance(
  p_school_id uuid, p_family_id uuid default null, p_student_id uuid default null
)
returns table (total_invoiced numeric, total_paid numeric, balance numeric)
language sql stable set search_path = '' as $$
  with invoice as (
    select id, student_id, total_mad from public.invoices
    where school_id = p_school_id and status <> 'annule' and (family_id = p_family_id or student_id = p_student_id)
  )
  select invoiced, paid, greatest(invoiced - paid, 0)
  from (select coalesce(sum(total_mad), 0) from invoice) i (invoiced),
       (select coalesce(sum(amount_mad), 0) from public.payments
        where school_id = p_school_id and status = 'confirme'
          and (family_id = p_family_id
               or invoice_id = any (array(select id from invoice where student_id = p_student_id)))) p (paid)
$$;
grant execute on function public.get_billing_balance to authenticated;

-- Every member, of the invoices that it may read: a family's, or one child's of them, newest first, with the months that
-- each bills. As many as asked for, and all that bill a month of the present school year.
create function public.list_family_invoices(
  p_school_id uuid, p_family_id uuid, p_limit integer, p_student_id uuid default null
)
returns table (
  id uuid, status text, invoice_number text, total_mad numeric, created_at timestamptz, first_name text, last_name text,
  months text[]
)
language sql stable set search_path = '' as $$
  with year as (
    select to_char(coalesce(min(start_date), private.school_today(p_school_id) - 365), 'YYYY-MM') as first
    from public.school_years where school_id = p_school_id and status = 'active'
  ), invoice as (
    select i.*, row_number() over (order by i.created_at desc, i.id desc) as place,
           coalesce((select array_agg(distinct month order by month)
                     from public.invoice_lines l, unnest(l.covered_periods) month where l.invoice_id = i.id),
                    array_remove(array[i.period], null)) as months
    from public.invoices i
    where i.school_id = p_school_id and i.family_id = p_family_id and i.status <> 'annule'
      and (p_student_id is null or i.student_id = p_student_id)
  )
  select i.id, i.status, i.invoice_number, i.total_mad, i.created_at, s.first_name, s.last_name, i.months
  from invoice i cross join year left join public.students s on s.id = i.student_id
  where i.place <= p_limit or i.months[cardinality(i.months)] >= year.first
  order by i.place
$$;
grant execute on function public.list_family_invoices to authenticated;

-- Every member, of the received payments that it may read, from a day on: how many came in by each method, and their
-- sum. The most used method first; among equals that of the newest payment.
create function public.get_payment_totals(p_school_id uuid, p_from date)
returns table (method text, payments integer, amount_mad numeric)
language sql stable set search_path = '' as $$
  select p.method, count(*)::integer, sum(p.amount_mad)
  from public.payments p
  where p.school_id = p_school_id and p.status = 'confirme' and p.payment_date >= p_from
  group by p.method
  order by count(*) desc, max(array[p.payment_date, p.created_at]) desc
$$;
grant execute on function public.get_payment_totals to authenticated;

-- Every member: a page of the received payments that it may read, newest first, behind the one named by p_after. Each
-- tells what the payments found in its whole month add up to.
create function public.list_payments(
  p_school_id uuid, p_limit integer, p_after uuid default null, p_method text default null, p_from date default null,
  p_to date default null, p_query text default ''
)
returns table (
  id uuid, invoice_id uuid, amount_mad numeric, method text, payment_date date, reference text, notes text,
  created_at timestamptz, family_name text, invoice_number text, month_mad numeric
)
language sql stable set search_path = '' as $$
  with found as (
    select p.id, p.invoice_id, p.amount_mad, p.method, p.payment_date, p.reference, p.notes, p.created_at,
           payer.name, i.invoice_number,
           sum(p.amount_mad) over (partition by date_trunc('month', p.payment_date)) as month_mad
    from public.payments p
    left join public.invoices i on i.id = p.invoice_id
    left join public.families f on f.id = p.family_id
    cross join lateral (
      select coalesce(f.father_name, f.mother_name, i.billed_parent_name, '—') as name
    ) payer
    where p.school_id = p_school_id and p.status = 'confirme'
      and (p_method is null or p.method = p_method)
      and (p_from is null or p.payment_date >= p_from)
      and (p_to is null or p.payment_date <= p_to)
      and (p_query = '' or strpos(private.plain(payer.name), private.plain(p_query)) > 0
           or strpos(lower(i.invoice_number), lower(p_query)) > 0)
  )
  select * from found
  where p_after is null
     or (payment_date, created_at, id) < (select l.payment_date, l.created_at, l.id from public.payments l
                                          where l.id = p_after)
  order by payment_date desc, created_at desc, id desc
  limit p_limit
$$;
grant execute on function public.list_payments to authenticated;

-- The direction, to anyone of its school who can sign in, with a link into the app.
create function public.create_notification(
  p_school_id uuid, p_user_id uuid, p_title text, p_body text, p_module text, p_entity_type text, p_entity_id uuid,
  p_notification_type text, p_action_url text, p_is_urgent boolean
) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform private.must_be_direction();
  perform private.must_be_school(p_school_id);
  if not exists (select from private.accounts
                 where id = p_user_id and school_id = p_school_id and status = 'actif') then
    perform private.deny();
  end if;
  if coalesce(p_action_url !~ '^/\((tabs\)|screens\)/)', true) then
    perform private.refuse('BAD_ADDRESS', 'Lien invalide');
  end if;
  perform private.notify(p_user_id, null, jsonb_build_object('title', p_title, 'body', p_body), p_module,
                         p_action_url, coalesce(p_is_urgent, false), p_entity_type, p_entity_id, p_notification_type);
end $$;
grant execute on function public.create_notification to authenticated;

-- The level whose prices hold for a child in a school year. For a year that the child has left its contract tells it.
create function private.level_in(child uuid, year uuid) returns uuid
language sql stable security definer set search_path = '' as $$
  select coalesce(
    (select l.id
     from public.contracts k
     join public.levels l on l.school_id = k.school_id and l.name = k.content_snapshot #>> '{class,level_name}'
     where k.student_id = s.id and k.school_year_id = year and year <> s.school_year_id),
    (select level_id from public.classes where id = s.class_id))
  from public.students s where s.id = child
$$;

-- The lines that a child's monthly services make for one month, less those already invoiced or cancelled for good, with
-- the reductions that apply by themselves. What was off when a month's invoices were made is billed as long as that month
-- is the present one. Shares and rounding are those of the app's own invoice form. With `cancelled` those alone that were
-- cancelled for good.
create function private.month_lines(child uuid, year uuid, month text, cancelled boolean default false) returns jsonb
language sql stable security definer set search_path = '' as $$
  with fee as (
    select t.id, t.name || case when half then ' (demi-journée)' else '' end as description,
           case when half then f.amount_mad_demi else f.amount_mad end as amount
    from public.students s
    join public.student_services v on v.student_id = s.id and v.school_year_id = year and v.is_active
                                      and (month <> all (v.off_months)
                                           or month = to_char(private.school_today(v.school_id), 'YYYY-MM'))
    join public.fee_types t on t.id = v.fee_type_id and t.frequency = 'mensuel'
    join public.level_fees f on f.fee_type_id = t.id and f.level_id = (select private.level_in(child, year))
    cross join lateral (select coalesce(s.day_mode = 'demi' and f.amount_mad_demi > 0, false)) d (half)
    where s.id = child and (half or f.amount_mad > 0) and not private.is_billed(child, t.id, array[month])
      and cancelled = exists (
        select from public.invoices i join public.invoice_lines l on l.invoice_id = i.id
        where i.student_id = child and i.status = 'annule' and i.do_not_regenerate and i.period = month
          and l.fee_type_id = t.id)
  ), share as (
    select fee.id as fee, r.id, r.name, r.cumul_rule,
           case r.type when 'pourcentage' then fee.amount * r.value / 100
                       -- A fixed reduction is spread over the fees that it covers.
                       else r.value * fee.amount / sum(fee.amount) over (partition by r.id) end as amount
    from fee
    join public.students s on s.id = child
    join public.reductions r on r.school_id = s.school_id and (r.applies_to = '{}' or fee.id = any (r.applies_to))
    where r.is_active and r.is_auto and r.applies_to_duration in ('tous', 'mensuel')
      and r.min_children <= (select count(*) from public.students where family_id = s.family_id and status = 'actif')
      -- A fixed one is given once a month. A line names only the first of its reductions, so all that cover it count,
      -- unless the named one is a percentage that explains the whole.
      and not (r.type = 'fixe' and exists (
        select from public.invoices i join public.invoice_lines l on l.invoice_id = i.id
        where i.student_id = child and i.status <> 'annule' and month = any (l.covered_periods)
          and l.reduction_amount > 0 and (r.applies_to = '{}' or l.fee_type_id = any (r.applies_to))
          and (r.applies_to_duration = 'tous' or cardinality(l.covered_periods) = 1)
          and not exists (select from public.reductions
                          where id = l.reduction_id and type = 'pourcentage'
                            and l.reduction_amount <= round(l.amount_mad * value / 100))))
  )
  select coalesce(jsonb_agg(jsonb_build_object(
    'fee_type_id', fee.id,
    'description', fee.description,
    'amount_mad', fee.amount,
    'reduction_id', case when reduction > 0 then first end,
    'reduction_amount', least(fee.amount, round(reduction)),
    'covered_periods', jsonb_build_array(month)) order by fee.description), '[]')
  from fee
  cross join lateral (
    select least(fee.amount, coalesce(sum(amount) filter (where cumul_rule = 'cumul'), 0)
                             + coalesce(max(amount) filter (where cumul_rule = 'meilleure_seule'), 0)),
           (array_agg(id order by name))[1]
    from share where share.fee = fee.id
  ) r (reduction, first)
$$;

-- What a child was invoiced in other months and would be for this one, had its level a price for it.
create function private.unpriced_services(child uuid, year uuid, month text) returns setof text
language sql stable security definer set search_path = '' as $$
  select t.name
  from public.student_services v
  join public.fee_types t on t.id = v.fee_type_id and t.frequency = 'mensuel'
  where v.student_id = child and v.school_year_id = year and v.is_active
    and not private.is_billed(child, t.id, array[month])
    and not exists (select from public.level_fees where fee_type_id = t.id and level_id = private.level_in(child, year))
    and exists (select from public.invoices i join public.invoice_lines l on l.invoice_id = i.id
                where i.student_id = child and i.status <> 'annule' and l.fee_type_id = t.id and l.covered_periods <> '{}')
  order by t.name
$$;

-- Notes in the history what a run has made. The daily job, which has no caller, goes on writing in its own row of the
-- month: what that one said of `p_children` gives way, what it said of the others stays.
create function private.note_run(run public.auto_invoice_runs, p_children uuid[]) returns void
language plpgsql set search_path = '' as $$
declare
  everybody boolean := p_children is null;
begin
  insert into public.auto_invoice_runs as own (
    school_id, period, dry_run, status, started_at, total_amount, invoices_created, invoices_skipped, errors,
    open_children, triggered_by)
  values (run.school_id, run.period, run.dry_run, 'completed', run.started_at, run.total_amount, run.invoices_created,
          run.invoices_skipped, run.errors, run.open_children, run.triggered_by)
  on conflict (school_id, period) where triggered_by is null and not dry_run do update
  set status = 'completed',
      total_amount = own.total_amount + excluded.total_amount,
      invoices_created = own.invoices_created + excluded.invoices_created,
      -- Who was open has been counted before.
      invoices_skipped = own.invoices_skipped + excluded.invoices_skipped
                         - (select count(*) from unnest(own.open_children) id where everybody or id = any (p_children)),
      errors = excluded.errors
               || (select coalesce(jsonb_agg(error), '[]') from jsonb_array_elements(own.errors) error
                   where not everybody and (error ->> 'child')::uuid <> all (p_children)),
      -- A child may have been taken back meanwhile.
      open_children = excluded.open_children
                      || array(select id from unnest(own.open_children) id
                               where not everybody and id <> all (p_children));
end $$;

-- Why a run has not billed a child, in French. By the kind each phone words it in its own language.
create function private.unbilled(
  child public.students, reason text, kind text default null, service text default null
) returns jsonb
language sql stable set search_path = '' as $$
  select jsonb_strip_nulls(jsonb_build_object('child', child.id, 'name', name, 'kind', kind, 'service', service,
                                              'error', name || ' : ' || reason))
  from (select child.first_name || ' ' || child.last_name) own (name)
$$;

-- What it says of several children at once; nothing of nobody.
create function private.unbilled_number(
  number bigint, reason text, kind text, details jsonb default '{}'
) returns jsonb
language sql stable set search_path = '' as $$
  select case when number = 0 then '[]' else
    details || jsonb_build_object('kind', kind, 'number', number, 'error', format('%s : %s', reason, number)) end
$$;

-- Who joined the school after a month, or, where nobody had by then, after the month of its first child.
create function private.joined_after(school uuid, month text) returns uuid[]
language sql stable security definer set search_path = '' as $$
  select array_agg(id) filter (where joined > greatest(month, first))
  from (
    select s.id, joined, min(joined) over () as first
    from public.students s
    join public.school_config c on c.school_id = s.school_id
    cross join lateral to_char(s.created_at at time zone c.timezone, 'YYYY-MM') joined
    where s.school_id = school and s.status in ('actif', 'paiement_requis')
  ) child
$$;

-- What an invoice of these lines asks for.
create function private.lines_total(lines jsonb) returns numeric
language sql stable set search_path = '' as $$
  select round(coalesce(sum(amount_mad - reduction_amount), 0))
  from jsonb_to_recordset(lines) line (amount_mad numeric, reduction_amount numeric)
$$;

-- Makes a child's invoice of one month, and answers why it failed. Where two writes waited for each other, it is tried
-- once more.
create function private.invoice_child(
  child public.students, p_year uuid, p_month text, p_due date, p_lines jsonb
) returns text
language plpgsql security definer set search_path = '' as $$
declare
  invoice uuid;
begin
  for attempt in 1..2 loop
    begin
      invoice := private.make_invoice(child.school_id, p_year, child.family_id, child.id, private.lines_total(p_lines),
                                      p_month, p_due, null, p_lines, p_auto => true);
      perform private.ensure_contract(child.id);
      perform private.notify_billing(invoice, 'invoice');
      return null;
    exception when others then
      if sqlstate <> '40P01' or attempt = 2 then
        return regexp_replace(sqlerrm, '^[A-Z_]+: ', '');
      end if;
    end;
  end loop;
end $$;

-- The other months of a school year that have been invoiced and would bill somebody if they were run again, with the
-- number of invoices that this would make. Not the present one, where it would also bill whole what came on in the middle
-- of the month. Nor one whose invoices hold none of these fees: they were free then. A past month in which no run could
-- bill anybody counts too, for whom it left open.
create function private.late_months(year public.school_years, month text) returns jsonb
language sql stable security definer set search_path = '' as $$
  select coalesce(jsonb_agg(private.unbilled_number(number, 'Reste à facturer pour ' || period, 'late',
                                                    jsonb_build_object('month', period)) order by period), '[]')
  from (
    select period, count(*) as number
    from to_char(private.school_today(year.school_id), 'YYYY-MM') present
    cross join lateral (
      select period, array_agg(fee) as fees, array_agg(child) as open,
             private.joined_after(year.school_id, period) as newcomers
      from (
        select i.period, l.fee_type_id, null::uuid
        from public.invoices i join public.invoice_lines l on l.invoice_id = i.id
        where i.school_year_id = year.id and i.is_auto and i.status <> 'annule'
        union all
        select period, null, unnest(open_children)
        from (select *, sum(invoices_created) over (partition by period) as invoices
              from public.auto_invoice_runs where school_id = year.school_id and not dry_run) run
        where invoices = 0 and period >= to_char(year.start_date, 'YYYY-MM') and period < present
      ) run (period, fee, child)
      where period not in (month, present)
      group by period
    ) invoiced
    join public.students s on s.school_year_id = year.id and s.status = 'actif' and (s.id = any (newcomers)) is not true
    cross join lateral private.month_lines(s.id, year.id, period) lines
    where private.lines_total(lines) > 0
    group by period
    having bool_or(s.id = any (open) or exists (select from jsonb_to_recordset(lines) line (fee_type_id uuid)
                                                where fee_type_id = any (fees)))
  ) late
$$;

-- Invoices each child, or those of `p_children`, what is not billed yet of one month, so a second run makes nothing
-- twice. One child's failure is noted and does not stop the others. Who waits for its first payment or for a group stays
-- open. Whoever starts a run by hand (`p_by`) also reads whose fees it has passed over on purpose.
create function private.invoice_month(
  p_school uuid, p_month text, p_dry_run boolean default false, p_by uuid default null, p_children uuid[] default null
) returns public.auto_invoice_runs
language plpgsql security definer set search_path = '' as $$
declare
  by_hand   boolean := p_by is not null;
  year      public.school_years;
  due       date := (p_month || '-28')::date;
  newcomers uuid[];
  child     public.students;
  lines     jsonb;
  total     numeric;
  failure   text;
  missing   integer := 0;
  left_out  integer := 0;
  waiting   integer := 0;
  run       public.auto_invoice_runs;
begin
  -- Who was left open is invoiced also when the month's year has been closed since.
  select y.* into year
  from public.school_years y
  cross join lateral (
    select p_month between to_char(y.start_date, 'YYYY-MM') and to_char(y.end_date, 'YYYY-MM')
  ) month (held)
  where y.school_id = p_school and (y.status = 'active' or y.status = 'closed' and held and p_children is not null)
  order by held desc, y.status = 'active' desc, y.start_date desc limit 1;
  if year.id is null then
    perform private.refuse('NO_SCHOOL_YEAR', 'Aucune année scolaire active');
  elsif p_month not between to_char(year.start_date, 'YYYY-MM') and to_char(year.end_date, 'YYYY-MM') then
    perform private.refuse('OUTSIDE_SCHOOL_YEAR', 'Ce mois est en dehors de l''année scolaire ' || year.name);
  end if;
  run.school_id := p_school;
  run.period := p_month;
  run.dry_run := p_dry_run;
  run.triggered_by := p_by;
  run.started_at := clock_timestamp();
  perform private.lock_invoicing(p_school);

  if due < private.school_today(p_school) then
    due := private.next_due_date(p_school);
  end if;
  run.total_amount := 0;
  run.invoices_created := 0;
  run.invoices_skipped := 0;
  run.errors := '[]';
  run.open_children := '{}';
  if by_hand then
    newcomers := private.joined_after(p_school, p_month);
  end if;
  for child in
    select * from public.students
    where school_id = p_school and status in ('actif', 'paiement_requis') and family_id is not null
      and (p_children is null or id = any (p_children))
    order by last_name, first_name, id
  loop
    run.invoices_skipped := run.invoices_skipped + 1;
    lines := private.month_lines(child.id, year.id, p_month);
    total := private.lines_total(lines);
    if child.id = any (newcomers) then
      left_out := left_out + (total > 0)::integer;
      continue;
    end if;
    if by_hand and private.month_lines(child.id, year.id, p_month, cancelled => true) <> '[]' then
      run.errors := run.errors || private.unbilled(child, 'facture annulée, non refaite', 'cancelled');
    end if;
    if child.status = 'paiement_requis' then
      run.open_children := run.open_children || child.id;
      waiting := waiting + (by_hand and total > 0)::integer;
      continue;
    elsif child.class_id is null or year.status = 'active' and child.school_year_id is distinct from year.id then
      -- Between two years: their services are those of the past one.
      run.open_children := run.open_children || child.id;
      missing := missing + 1;
      continue;
    end if;
    select run.errors || coalesce(jsonb_agg(private.unbilled(
             child, service || ' sans tarif pour son niveau', 'unpriced', service)), '[]')
    into run.errors
    from private.unpriced_services(child.id, year.id, p_month) service;
    continue when total <= 0;
    failure := case when not p_dry_run then private.invoice_child(child, year.id, p_month, due, lines) end;
    if failure is null then
      run.invoices_created := run.invoices_created + 1;
      run.invoices_skipped := run.invoices_skipped - 1;
      run.total_amount := run.total_amount + total;
    else
      run.open_children := run.open_children || child.id;
      run.errors := run.errors || private.unbilled(child, failure);
    end if;
  end loop;
  run.errors := run.errors
    || private.unbilled_number(missing, 'Enfants sans groupe en ' || year.name, 'ungrouped',
                               jsonb_build_object('year', year.name))
    || private.unbilled_number(left_out, 'Enfants inscrits après ce mois, non facturés', 'newcomers')
    || private.unbilled_number(waiting, 'Première facture impayée, enfants non facturés', 'unpaid');
  if p_children is null then
    run.errors := run.errors || private.late_months(year, p_month);
  end if;
  perform private.note_run(run, p_children);
  return run;
end $$;

-- The direction. What is invoiced already is not invoiced again.
create function public.auto_generate_invoices(
  p_school_id uuid, p_period text, p_dry_run boolean default false, p_triggered_by uuid default null
) returns jsonb
language plpgsql security definer set search_path = '' set statement_timeout = '60s' as $$
declare
  run public.auto_invoice_runs;
begin
  perform private.must_be_direction();
  perform private.must_be_school(p_school_id);
  if p_triggered_by is not null then
    perform private.must_be_me(p_triggered_by);
  end if;
  if coalesce(p_period !~ '^\d{4}-(0[1-9]|1[0-2])$', true) then
    perform private.refuse('BAD_PERIOD', 'Mois invalide');
  end if;
  run := private.invoice_month(p_school_id, p_period, p_dry_run, private.me());
  return jsonb_build_object('dry_run', p_dry_run, 'invoices_created', run.invoices_created,
                            'invoices_skipped', run.invoices_skipped, 'total_amount', run.total_amount,
                            'errors', run.errors);
end $$;
grant execute on function public.auto_generate_invoices to authenticated;
