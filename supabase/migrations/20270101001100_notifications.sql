set check_function_bodies = off;

create table public.notifications (
  id                uuid primary key default gen_random_uuid(),
  school_id         uuid not null references public.schools,
  user_id           uuid not null,
  -- What happened and to whom: each phone words it in its own language (`functions/_shared/notices.ts`).
  kind              text,
  details           jsonb,
  -- Only what a person wrote.
  title             text,
  body              text,
  -- Never null: parents who do not see billing filter `module <> 'facturation'`, which drops nulls too.
  module            text not null,
  action_url        text,
  is_urgent         boolean not null default false,
  is_read           boolean not null default false,
  entity_type       text,
  entity_id         uuid,
  notification_type text,
  created_at        timestamptz not null default clock_timestamp(),
  constraint notifications_user_id_fkey
    foreign key (school_id, user_id) references private.accounts (school_id, id) on delete cascade,
  constraint notifications_say_something
    check (kind is not null and details is not null or title is not null and body is not null)
);
create index on public.notifications (user_id, created_at desc);
create index on public.notifications (user_id) where not is_read;
create index on public.notifications (entity_id);
create unique index notifications_one_unread on public.notifications (user_id, entity_id, entity_type, notification_type)
  nulls not distinct where not is_read and entity_id is not null;

alter table public.notifications enable row level security;
grant select, delete on public.notifications to authenticated;
grant select on public.notifications to service_role;
create policy "people read their notifications" on public.notifications
  for select to authenticated using (user_id = (select private.me()));
create policy "people delete their notifications" on public.notifications
  for delete to authenticated using (user_id = (select private.me()));

-- For a parameter in `action_url`.
create function private.url_encode(value text) returns text
language sql immutable set search_path = '' as $$
  select coalesce(string_agg(
    case
      when sign collate "C" ~ '[A-Za-z0-9._~-]' then sign
      else regexp_replace(upper(encode(convert_to(sign, 'UTF8'), 'hex')), '(..)', '%\1', 'g')
    end, '' order by place), '')
  from regexp_split_to_table(value, '') with ordinality signs (sign, place)
$$;

-- One unread notice for one thing: a newer one takes its place. Nothing for a blocked account. Without a kind the
-- details are the written title and body.
create function private.notify(
  p_user uuid, p_kind text, p_details jsonb, p_module text, p_url text, p_urgent boolean default false,
  p_entity_type text default null, p_entity_id uuid default null, p_type text default null
) returns void
language plpgsql security definer set search_path = '' as $$
declare
  school uuid := (select school_id from private.accounts where id = p_user and status = 'actif');
begin
  if school is null then
    return;
  end if;
  delete from public.notifications
  where user_id = p_user and entity_id = p_entity_id and not is_read
    and entity_type is not distinct from p_entity_type and notification_type is not distinct from p_type;
  insert into public.notifications (school_id, user_id, kind, details, title, body, module, action_url, is_urgent,
                                    entity_type, entity_id, notification_type)
  values (school, p_user, p_kind, case when p_kind is not null then jsonb_strip_nulls(p_details) end,
          case when p_kind is null then p_details ->> 'title' end, case when p_kind is null then p_details ->> 'body' end,
          p_module, p_url, p_urgent, p_entity_type, p_entity_id, p_type)
  -- Told twice at the same moment.
  on conflict (user_id, entity_id, entity_type, notification_type) where not is_read and entity_id is not null
  do update set kind = excluded.kind, details = excluded.details, title = excluded.title, body = excluded.body,
                action_url = excluded.action_url, is_urgent = excluded.is_urgent, created_at = excluded.created_at;
end $$;

-- The child's parent. The details say by themselves whose child it is.
create function private.notify_family(
  p_student uuid, p_kind text, p_details jsonb, p_module text, p_url text, p_urgent boolean default false,
  p_entity_type text default null, p_entity_id uuid default null, p_type text default null
) returns void
language sql security definer set search_path = '' as $$
  select private.notify(f.parent_user_id, p_kind, jsonb_build_object('name', s.first_name) || p_details, p_module,
                        p_url, p_urgent, p_entity_type, p_entity_id, p_type)
  from public.students s join public.families f on f.id = s.family_id
  where s.id = p_student and f.parent_user_id is not null
$$;

-- Everybody of the direction but the one who caused it.
create function private.notify_direction(
  p_school uuid, p_kind text, p_details jsonb, p_module text, p_url text, p_urgent boolean default false,
  p_entity_type text default null, p_entity_id uuid default null, p_type text default null
) returns void
language sql security definer set search_path = '' as $$
  select private.notify(a.id, p_kind, p_details, p_module, p_url, p_urgent, p_entity_type, p_entity_id, p_type)
  from private.accounts a join public.roles r on r.id = a.role_id
  where a.school_id = p_school and private.directs(r.name)
    and a.id is distinct from private.me()
$$;

-- What was read where it stands counts as read in the list too.
create function private.read_notice(p_entity_type text, variadic p_entities uuid[]) returns void
language sql security definer set search_path = '' as $$
  update public.notifications set is_read = true
  where user_id = private.me() and not is_read and entity_type = p_entity_type and entity_id = any (p_entities)
$$;

-- What is settled asks for nothing more: whoever has an unread notice of it has read it. The other notices of the same
-- thing are news and stay. A notice is named by its kind or, when it was written by hand or speaks of several things,
-- by its type.
create function private.settle(p_entity_type text, p_entity uuid, variadic p_notices text[]) returns void
language sql security definer set search_path = '' as $$
  update public.notifications set is_read = true
  where entity_id = p_entity and entity_type = p_entity_type and not is_read
    and (kind = any (p_notices) or notification_type = any (p_notices))
$$;

-- For a trigger on the thing itself, which names the entity type and the notices.
create function private.settled() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform private.settle(tg_argv[0], new.id, variadic tg_argv[1:]);
  return null;
end $$;
create trigger payments_settled after update of status on public.payments
  for each row when (new.status <> 'en_attente') execute function private.settled('payment', 'payment_declared');
create trigger invoices_settled after update of status on public.invoices
  for each row when (new.status in ('paye', 'annule'))
  execute function private.settled('invoice', 'invoice', 'payment_reminder', 'payment_refused');
create trigger enrollment_dossiers_decided after update of status on public.enrollment_dossiers
  for each row when (new.status in ('valide', 'refuse', 'correction_demandee'))
  execute function private.settled('dossier', 'dossier');
create trigger enrollment_dossiers_corrected after update of status on public.enrollment_dossiers
  for each row when (new.status <> 'correction_demandee')
  execute function private.settled('dossier', 'dossier_correction');
create trigger contracts_settled after update of status on public.contracts
  for each row when (new.status not in ('genere', 'envoye'))
  execute function private.settled('contract', 'contract', 'contract_reminder');
create trigger contracts_accepted_again after update of status on public.contracts
  for each row when (new.status <> 'refuse') execute function private.settled('contract', 'contract_refused');
create trigger students_settled after update of status on public.students
  for each row when (new.status in ('inactif', 'exclu'))
  execute function private.settled('student', 'moment', 'moments_expiring');

-- Hands the notice to the server function that reaches the phones. Without `pg_net` or its two settings the list in
-- the app is all there is. Parents who do not see billing don't hear of it either.
create function private.push_notification() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  settings private.app_settings;
begin
  if not exists (select from pg_catalog.pg_extension where extname = 'pg_net')
     or new.module = 'facturation' and exists (
       select
       from private.accounts a
       join public.roles r on r.id = a.role_id and private.plain(r.name) = 'parent'
       join public.school_config c on c.school_id = a.school_id and not c.parent_billing_visible
       where a.id = new.user_id) then
    return null;
  end if;
  select * into settings from private.app_settings;
  if settings.push_url is not null and settings.push_key is not null then
    perform net.http_post(
      url := settings.push_url,
      body := jsonb_build_object('notification_id', new.id),
      headers := jsonb_build_object('Content-Type', 'application/json', 'x-job-key', settings.push_key));
  end if;
  return null;
exception when others then
  raise warning 'push: %', sqlerrm;
  return null;
end $$;
create trigger notifications_push after insert on public.notifications
  for each row execute function private.push_notification();

-- The recipient.
create function public.mark_notification_read(p_notification_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
begin
  update public.notifications set is_read = true where id = p_notification_id and user_id = private.me();
  if not found then
    perform private.deny();
  end if;
end $$;
grant execute on function public.mark_notification_read to authenticated;

-- The recipient. Gives the number of notifications that were unread.
create function public.mark_all_notifications_read(p_user_id uuid) returns integer
language plpgsql security definer set search_path = '' as $$
declare
  marked integer;
begin
  perform private.must_be_me(p_user_id);
  update public.notifications set is_read = true where user_id = p_user_id and not is_read;
  get diagnostics marked = row_count;
  return marked;
end $$;
grant execute on function public.mark_all_notifications_read to authenticated;
