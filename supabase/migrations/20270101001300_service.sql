-- Switches of the whole service, changed by the operator with SQL.
create table private.app_settings (
  id                  boolean primary key default true check (id),
  disabled_modules    text[] not null default '{}' check (disabled_modules <@ array['messagerie', 'presences']),
  maintenance_enabled boolean not null default false,
  maintenance_message text not null default '',
  push_url            text,
  push_key            text
);
insert into private.app_settings default values;

create table private.app_releases (
  platform   text primary key,
  enabled    boolean not null default false,
  latest     text,
  min        text,
  store_url  text,
  apk_url    text,
  message_fr text,
  message_ar text
);
insert into private.app_releases (platform) values ('android');

create table private.job_runs (
  school_id uuid not null references public.schools,
  job       text not null,
  day       date not null,
  primary key (school_id, job, day)
);

create function public.get_globally_disabled_modules() returns text[]
language sql stable security definer set search_path = '' as $$
  select disabled_modules from private.app_settings
$$;
grant execute on function public.get_globally_disabled_modules to authenticated;

create function public.get_maintenance_status() returns jsonb
language sql stable security definer set search_path = '' as $$
  select jsonb_build_object('enabled', maintenance_enabled, 'message', maintenance_message) from private.app_settings
$$;
grant execute on function public.get_maintenance_status to authenticated;

-- Also without a session: the update gate stands before the login screen.
create function public.get_app_update_policy(p_platform text) returns jsonb
language sql stable security definer set search_path = '' as $$
  select coalesce(
    (select to_jsonb(r) - 'platform' from private.app_releases r where platform = p_platform),
    '{"enabled": false, "latest": null, "min": null, "store_url": null, "apk_url": null, "message_fr": null, "message_ar": null}'
  )
$$;
grant execute on function public.get_app_update_policy to anon, authenticated;

create function private.mark_late_invoices(p_school uuid) returns void
language sql security definer set search_path = '' as $$
  update public.invoices set status = private.invoice_status(id), updated_at = now()
  where school_id = p_school and status = 'en_attente' and due_date < private.school_today(p_school)
$$;

-- On the days that the school has chosen, as long as parents see its invoices and can sign in. Makes up for days on which
-- the job did not run. What a parent has declared in full waits for the school, not for the parent.
create function private.remind_of_invoices(p_school uuid) returns void
language sql security definer set search_path = '' as $$
  with days as (
    select today, coalesce((select max(day) from private.job_runs
                            where school_id = p_school and job = 'reminders' and day < today), today - 1) as last
    from private.school_today(p_school) today
  ), reminded as (
    update public.invoices i set reminder_count = reminder_count + 1, last_reminder_at = now()
    from days, public.school_config c, public.families f join private.accounts a on a.id = f.parent_user_id
    where i.school_id = p_school and i.status not in ('paye', 'annule')
      and c.school_id = i.school_id and c.parent_billing_visible
      and f.id = i.family_id and a.status = 'actif'
      and exists (select from (values (-3, c.reminder_j_minus_3_enabled), (1, c.reminder_j_plus_1_enabled),
                                      (7, c.reminder_j_plus_7_enabled), (15, c.reminder_j_plus_15_enabled),
                                      (30, c.reminder_j_plus_30_enabled)) reminder (after, enabled)
                  where enabled and i.due_date + after > last and i.due_date + after <= today)
      and (select rest > declared from private.invoice_sums(i.id))
    returning i.id, i.family_id, i.due_date
  ), noted as (
    insert into public.reminder_messages (school_id, family_id, invoice_ids, channel)
    select p_school, family_id, array_agg(id order by due_date), 'push' from reminded group by family_id
  )
  select private.notify_billing(id, 'payment_reminder', rest, due_date < private.school_today(p_school),
                                'payment_reminder')
  from reminded, private.invoice_sums(id)
$$;

-- The present month, from the school's day on. Then, in whatever month of the school year, whom the job's own run left
-- open, and nobody else.
create function private.invoice_months(p_school uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  started  timestamptz := clock_timestamp();
  today    date := private.school_today(p_school);
  present  text := to_char(today, 'YYYY-MM');
  last_day date := date_trunc('month', today) + interval '1 month - 1 day';
  settings public.school_config;
  work     record;
begin
  select * into settings from public.school_config where school_id = p_school;
  if not settings.auto_invoice_enabled then
    return;
  end if;
  for work in
    with own as (
      select * from public.auto_invoice_runs where school_id = p_school and triggered_by is null and not dry_run
    )
    select period as month, open_children as children from own
    where open_children <> '{}' and (status = 'completed' or period < present)
    union all
    select present, null
    where extract(day from today) >= least(settings.auto_invoice_day, extract(day from last_day))
      and not exists (select from own where period = present and status = 'completed')
    order by month
  loop
    begin
      perform private.invoice_month(p_school, work.month, p_children => work.children);
    exception when others then
      -- Summer is no failure.
      continue when sqlerrm like 'OUTSIDE_SCHOOL_YEAR%';
      insert into public.auto_invoice_runs (school_id, period, dry_run, status, started_at, errors, open_children,
                                            invoices_skipped)
      select p_school, work.month, false, 'failed', started,
             jsonb_build_array(jsonb_build_object('error', regexp_replace(sqlerrm, '^[A-Z_]+: ', ''))),
             coalesce(array_agg(id), '{}'), count(*)
      from public.students where school_id = p_school and status in ('actif', 'paiement_requis')
      on conflict (school_id, period) where triggered_by is null and not dry_run do update set errors = excluded.errors;
    end;
  end loop;
end $$;

-- What is to be brought today or tomorrow, to each family that has not brought it.
create function private.remind_of_supplies(p_school uuid) returns void
language sql security definer set search_path = '' as $$
  select private.ask_families(r, 'supply_reminder')
  from public.supply_requests r
  where r.school_id = p_school and r.status in ('pending', 'acknowledged')
    and r.due_date - private.school_today(p_school) in (0, 1)
$$;

-- For the server function `daily`, school by school. Each job runs once per day of the school, however often this is
-- called; one that fails leaves the others alone and is tried again by the next call. What rings the parents' phones
-- waits for the morning. Gives the stored files to remove.
create function public.run_daily_jobs(p_school_id uuid) returns jsonb
language plpgsql security definer set search_path = '' set statement_timeout = '5min' as $$
declare
  task   text;
  videos text[] := '{}';
  photos text[] := '{}';
begin
  foreach task in array array['late', 'reminders', 'invoicing', 'supplies', 'moments', 'photos'] loop
    begin
      continue when task <> 'late' and private.school_now(p_school_id)::time < '07:00';
      insert into private.job_runs (school_id, job, day) values (p_school_id, task, private.school_today(p_school_id))
      on conflict do nothing;
      continue when not found;
      case task
        when 'late' then perform private.mark_late_invoices(p_school_id);
        when 'reminders' then perform private.remind_of_invoices(p_school_id);
        when 'invoicing' then perform private.invoice_months(p_school_id);
        when 'supplies' then perform private.remind_of_supplies(p_school_id);
        when 'moments' then
          perform private.warn_of_expiring_moments(p_school_id);
          videos := private.drop_old_moments(p_school_id);
        when 'photos' then photos := private.unnamed_photos(p_school_id);
      end case;
    exception when others then
      raise warning 'daily job % of school %: %', task, p_school_id, sqlerrm;
    end;
  end loop;
  return jsonb_build_object('files', jsonb_build_array(
    jsonb_build_object('bucket', 'moments', 'paths', videos), jsonb_build_object('bucket', 'gallery', 'paths', photos)));
end $$;
grant execute on function public.run_daily_jobs to service_role;

-- The operator, in the SQL console, with the project's address and its secret `JOB_KEY`: from now on notices are pushed to
-- the phones, and the daily jobs are called every hour, so that each school's midnight and morning are met in its own
-- zone. Can be run again.
create function private.start_jobs(p_project_url text, p_job_key text) returns void
language plpgsql set search_path = '' as $$
declare
  functions text := rtrim(btrim(p_project_url), '/') || '/functions/v1/';
begin
  if coalesce(functions !~ '^https?://[^/]+/functions/v1/$', true) or coalesce(btrim(p_job_key), '') = '' then
    perform private.refuse('BAD_ADDRESS', 'Indiquez l''adresse du projet et sa clé');
  end if;
  create extension if not exists pg_cron with schema pg_catalog;
  create extension if not exists pg_net with schema extensions;
  update private.app_settings set push_url = functions || 'push', push_key = btrim(p_job_key);
  perform cron.schedule('daily jobs', '5 * * * *', $job$
    select net.http_post(
      url := regexp_replace(push_url, 'push$', 'daily'),
      headers := jsonb_build_object('Content-Type', 'application/json', 'x-job-key', push_key))
    from private.app_settings
  $job$);
end $$;
