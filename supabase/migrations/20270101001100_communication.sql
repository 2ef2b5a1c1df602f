set check_function_bodies = off;

create table public.notifications (
  id                uuid primary key default gen_random_uuid(),
  school_id         uuid not null references public.schools,
  user_id           uuid not null,
  title             text not null,
  body              text not null,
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
    foreign key (school_id, user_id) references private.accounts (school_id, id) on delete cascade
);
create index on public.notifications (user_id, created_at desc);
create index on public.notifications (user_id) where not is_read;
create index on public.notifications (entity_id);

alter table public.notifications enable row level security;
grant select, delete on public.notifications to authenticated;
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

-- One unread notice for one thing: a newer one takes its place.
create function private.notify(
  p_user uuid, p_title text, p_body text, p_module text, p_url text, p_urgent boolean default false,
  p_entity_type text default null, p_entity_id uuid default null, p_type text default null
) returns void
language plpgsql security definer set search_path = '' as $$
begin
  delete from public.notifications
  where user_id = p_user and entity_id = p_entity_id and not is_read
    and entity_type is not distinct from p_entity_type and notification_type is not distinct from p_type;
  insert into public.notifications (school_id, user_id, title, body, module, action_url, is_urgent, entity_type,
                                    entity_id, notification_type)
  select school_id, id, p_title, p_body, p_module, p_url, p_urgent, p_entity_type, p_entity_id, p_type
  from private.accounts where id = p_user and status = 'actif';
end $$;

create function private.notify_family(
  p_student uuid, p_title text, p_body text, p_module text, p_url text, p_urgent boolean default false,
  p_entity_type text default null, p_entity_id uuid default null, p_type text default null
) returns void
language sql security definer set search_path = '' as $$
  select private.notify(f.parent_user_id, p_title, p_body, p_module, p_url, p_urgent, p_entity_type, p_entity_id,
                        p_type)
  from public.students s join public.families f on f.id = s.family_id
  where s.id = p_student and f.parent_user_id is not null
$$;

-- Everybody of the direction but the one who caused it.
create function private.notify_direction(
  p_school uuid, p_title text, p_body text, p_module text, p_url text, p_urgent boolean default false,
  p_entity_type text default null, p_entity_id uuid default null, p_type text default null
) returns void
language sql security definer set search_path = '' as $$
  select private.notify(a.id, p_title, p_body, p_module, p_url, p_urgent, p_entity_type, p_entity_id, p_type)
  from private.accounts a join public.roles r on r.id = a.role_id
  where a.school_id = p_school and private.plain(r.name) in ('directeur', 'directrice')
    and a.id is distinct from private.me()
$$;

-- Hands the notice to the server function that reaches the phones. Without `pg_net` or its two settings the list in
-- the app is all there is.
create function private.push_notification() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  settings private.app_settings;
begin
  if not exists (select from pg_catalog.pg_extension where extname = 'pg_net') then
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

create table public.private_messages (
  id              uuid primary key default gen_random_uuid(),
  school_id       uuid not null references public.schools,
  sender_id       uuid not null,
  recipient_id    uuid not null,
  subject         text,
  body            text not null default '',
  attachment_urls text[],
  is_read         boolean not null default false,
  read_at         timestamptz,
  reply_to_id     uuid,
  deleted_at      timestamptz,
  created_at      timestamptz not null default clock_timestamp(),
  updated_at      timestamptz not null default now(),
  constraint private_messages_sender_id_fkey
    foreign key (school_id, sender_id) references private.accounts (school_id, id),
  constraint private_messages_recipient_id_fkey
    foreign key (school_id, recipient_id) references private.accounts (school_id, id),
  unique (school_id, id),
  constraint private_messages_reply_to_id_fkey
    foreign key (school_id, reply_to_id) references public.private_messages (school_id, id)
);
create index on public.private_messages (school_id, sender_id, created_at);
create index on public.private_messages (school_id, recipient_id, created_at);
create index on public.private_messages (school_id, created_at);
create index on public.private_messages using gin (attachment_urls) where attachment_urls is not null;

create table public.announcements (
  id                uuid primary key default gen_random_uuid(),
  school_id         uuid not null references public.schools,
  author_id         uuid not null,
  title             text not null,
  body              text not null,
  announcement_type text not null default 'ecole' check (announcement_type in ('ecole', 'classe', 'urgence')),
  -- Older announcements name their one class here; saving moves it to `announcement_classes`.
  scope_class_id    uuid,
  cover_photo_url   text,
  attachment_urls   text[],
  allow_comments    boolean not null default true,
  is_published      boolean not null default false,
  published_at      timestamptz,
  created_at        timestamptz not null default clock_timestamp(),
  updated_at        timestamptz,
  constraint announcements_author_id_fkey
    foreign key (school_id, author_id) references private.accounts (school_id, id),
  constraint announcements_scope_class_id_fkey
    foreign key (school_id, scope_class_id) references public.classes (school_id, id) on delete set null (scope_class_id),
  unique (school_id, id)
);
create index on public.announcements (school_id, created_at);

create table public.announcement_classes (
  id              uuid primary key default gen_random_uuid(),
  announcement_id uuid not null references public.announcements on delete cascade,
  class_id        uuid not null references public.classes on delete cascade,
  created_at      timestamptz not null default clock_timestamp(),
  unique (announcement_id, class_id)
);
create index on public.announcement_classes (class_id);

create table public.announcement_replies (
  id                 uuid primary key default gen_random_uuid(),
  school_id          uuid not null references public.schools,
  announcement_id    uuid not null,
  -- Whoever writes, whatever the role.
  parent_user_id     uuid not null,
  body               text not null check (btrim(body) <> ''),
  teacher_reply      text,
  teacher_replied_at timestamptz,
  created_at         timestamptz not null default clock_timestamp(),
  constraint announcement_replies_announcement_id_fkey
    foreign key (school_id, announcement_id) references public.announcements (school_id, id) on delete cascade,
  constraint announcement_replies_parent_user_id_fkey
    foreign key (school_id, parent_user_id) references private.accounts (school_id, id)
);
create index on public.announcement_replies (announcement_id);

create table public.announcement_views (
  id              uuid primary key default gen_random_uuid(),
  announcement_id uuid not null references public.announcements on delete cascade,
  user_id         uuid not null references private.accounts,
  created_at      timestamptz not null default clock_timestamp(),
  unique (announcement_id, user_id)
);

create table public.supply_item_types (
  id         uuid primary key default gen_random_uuid(),
  school_id  uuid not null references public.schools,
  label      text not null check (btrim(label) <> ''),
  icon       text not null,
  color      text not null,
  sort_order integer not null,
  is_active  boolean not null default true,
  created_at timestamptz not null default clock_timestamp(),
  unique (school_id, id)
);

create table public.supply_requests (
  id                  uuid primary key default gen_random_uuid(),
  school_id           uuid not null references public.schools,
  reported_by         uuid not null,
  item_type_id        uuid,
  item_label_snapshot text not null,
  item_icon_snapshot  text not null,
  qty_label           text,
  notes               text,
  is_urgent           boolean not null default false,
  due_date            date,
  student_id          uuid,
  class_id            uuid,
  status              text not null default 'pending'
    check (status in ('pending', 'acknowledged', 'resolved', 'cancelled')),
  acknowledged_at     timestamptz,
  resolved_at         timestamptz,
  created_at          timestamptz not null default clock_timestamp(),
  constraint supply_requests_reported_by_fkey
    foreign key (school_id, reported_by) references private.accounts (school_id, id),
  constraint supply_requests_item_type_id_fkey
    foreign key (school_id, item_type_id) references public.supply_item_types (school_id, id),
  constraint supply_requests_student_id_fkey
    foreign key (school_id, student_id) references public.students (school_id, id),
  constraint supply_requests_class_id_fkey
    foreign key (school_id, class_id) references public.classes (school_id, id) on delete set null (class_id),
  constraint supply_requests_one_target check (student_id is null or class_id is null)
);
create index on public.supply_requests (school_id, created_at);
create index on public.supply_requests (student_id);
create index on public.supply_requests (class_id);

-- What one family answered to a request for the whole class: it closes nothing for the others.
create table public.supply_request_marks (
  id         uuid primary key default gen_random_uuid(),
  request_id uuid not null references public.supply_requests on delete cascade,
  family_id  uuid not null references public.families,
  status     text not null check (status in ('acknowledged', 'resolved')),
  marked_at  timestamptz not null default now(),
  created_at timestamptz not null default clock_timestamp(),
  unique (request_id, family_id)
);

-- The sides that the messaging switches tell apart.
create function private.messaging_side(role text) returns text
language sql immutable set search_path = '' as $$
  select case
    when role like '%direct%' then 'direction'
    when role ~ 'teacher|enseign|prof|educ' then 'teacher'
    when role like '%parent%' then 'parent'
    else 'office'
  end
$$;

-- Families write to the school, never to each other, and to the direction and the teachers only as long as the school
-- allows it. The direction and the office write to everybody.
create function private.may_write_to(person uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (
    select
    from private.accounts a
    join public.roles r on r.id = a.role_id
    join public.school_config c on c.school_id = a.school_id
    where a.id = person and a.id <> private.me() and a.school_id = private.my_school() and a.status = 'actif'
      and case private.messaging_side(private.my_role()) || ' to ' || private.messaging_side(private.plain(r.name))
        when 'parent to parent' then false
        when 'parent to direction' then c.msg_parent_to_director
        when 'parent to teacher' then c.msg_parent_to_teacher
        when 'teacher to parent' then c.msg_parent_to_teacher
        else true
      end
  )
$$;

-- Whether the caller uploaded all these photos. A message opens its photos to both sides and closes them to everybody
-- else, so nobody may name somebody else's.
create function private.own_photos(paths text[]) returns boolean
language sql stable security definer set search_path = '' as $$
  select not exists (
    select from unnest(paths) path
    where not exists (select from storage.objects
                      where bucket_id = 'gallery' and name = path and owner_id = auth.uid()::text
                        and starts_with(name, private.my_school() || '/photos/'))
  )
$$;
grant execute on function private.may_write_to, private.own_photos to authenticated;

alter table public.private_messages enable row level security;
grant select, insert (school_id, sender_id, recipient_id, body, attachment_urls, reply_to_id, is_read)
  on public.private_messages to authenticated;
create policy "both sides read a message, the direction its school's" on public.private_messages
  for select to authenticated
  using (sender_id = (select private.me()) or recipient_id = (select private.me())
         or (school_id = (select private.my_school()) and (select private.is_direction())));
create policy "people write to those they may reach" on public.private_messages
  for insert to authenticated
  with check (sender_id = (select private.me()) and not is_read and private.may_write_to(recipient_id)
              and private.own_photos(attachment_urls));
alter publication supabase_realtime add table public.private_messages;

alter table public.announcement_classes enable row level security;
grant select on public.announcement_classes to authenticated;
create policy "members read the targets" on public.announcement_classes
  for select to authenticated using (class_id in (select id from public.classes));

alter table public.announcements enable row level security;
grant select, delete on public.announcements to authenticated;
-- One for classes that are all gone reaches no parent, rather than the whole school.
create policy "people read what is published for them, authors and the direction everything" on public.announcements
  for select to authenticated
  using (school_id = (select private.my_school())
         and (author_id = (select private.me()) or (select private.is_direction())
              or is_published and ((select private.is_staff())
                                   or announcement_type <> 'classe'
                                   or scope_class_id in (select private.my_classes())
                                   or id in (select announcement_id from public.announcement_classes
                                             where class_id in (select private.my_classes())))));
create policy "authors and the direction delete" on public.announcements
  for delete to authenticated
  using (school_id = (select private.my_school())
         and (author_id = (select private.me()) or (select private.is_direction())));

alter table public.announcement_replies enable row level security;
grant select, insert (school_id, announcement_id, parent_user_id, body) on public.announcement_replies to authenticated;
create policy "replies are read with their announcement" on public.announcement_replies
  for select to authenticated using (announcement_id in (select id from public.announcements));
create policy "readers reply where it is allowed" on public.announcement_replies
  for insert to authenticated
  with check (parent_user_id = (select private.me())
              and announcement_id in (select id from public.announcements where is_published and allow_comments));

alter table public.announcement_views enable row level security;

alter table public.supply_item_types enable row level security;
grant select, insert (school_id, label, icon, color, sort_order, is_active),
  update (label, icon, color, sort_order, is_active) on public.supply_item_types to authenticated;
create policy "staff read the catalogue" on public.supply_item_types
  for select to authenticated using (school_id = (select private.my_school()) and (select private.is_staff()));
create policy "the direction adds to the catalogue" on public.supply_item_types
  for insert to authenticated
  with check (school_id = (select private.my_school()) and (select private.is_direction()));
create policy "the direction changes the catalogue" on public.supply_item_types
  for update to authenticated
  using (school_id = (select private.my_school()) and (select private.is_direction()));

alter table public.supply_requests enable row level security;
grant select, insert (school_id, reported_by, item_type_id, item_label_snapshot, item_icon_snapshot, qty_label, notes,
                      is_urgent, due_date, student_id, class_id)
  on public.supply_requests to authenticated;
create policy "staff read the requests, parents those for their children" on public.supply_requests
  for select to authenticated
  using (school_id = (select private.my_school())
         and ((select private.is_staff())
              or student_id in (select private.my_children())
              or class_id in (select private.my_classes())));
create policy "staff ask in their own name" on public.supply_requests
  for insert to authenticated with check (reported_by = (select private.me()) and (select private.is_staff()));

alter table public.supply_request_marks enable row level security;
grant select on public.supply_request_marks to authenticated;
create policy "families read their marks" on public.supply_request_marks
  for select to authenticated using (family_id in (select private.my_families()));

create function private.touch() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.updated_at := now();
  return new;
end $$;
create trigger private_messages_touch before update on public.private_messages
  for each row execute function private.touch();

create function private.tell_message() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  sender text := (select concat_ws(' ', first_name, last_name) from private.accounts where id = new.sender_id);
begin
  perform private.notify(
    new.recipient_id, 'Nouveau message', coalesce(nullif(left(new.body, 120), ''), 'Photo'), 'message',
    format('/(screens)/messagerie-chat?recipientId=%s&recipientName=%s', new.sender_id, private.url_encode(sender)),
    false, 'user', new.sender_id, 'message');
  return null;
end $$;
create trigger private_messages_tell after insert on public.private_messages
  for each row execute function private.tell_message();

create function private.tell_supply() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform private.notify_family(
    id, 'À apporter',
    format('%s : %s', first_name, new.item_label_snapshot) || coalesce(' × ' || new.qty_label, '')
      || coalesce(' pour le ' || to_char(new.due_date, 'DD/MM'), ''),
    'fournitures', '/(screens)/parent-a-apporter', new.is_urgent, 'supply', new.id, 'supply')
  from public.students
  where id = new.student_id or (class_id = new.class_id and status not in ('inactif', 'exclu'));
  return null;
end $$;
create trigger supply_requests_tell after insert on public.supply_requests
  for each row execute function private.tell_supply();

-- The recipient: everything that this person sent.
create function public.rpc_mark_messages_read(p_other_user_id uuid) returns void
language sql security definer set search_path = '' as $$
  update public.private_messages set is_read = true, read_at = now()
  where school_id = private.my_school() and recipient_id = private.me() and sender_id = p_other_user_id and not is_read
$$;
grant execute on function public.rpc_mark_messages_read to authenticated;

-- The sender. The row stays, marked as deleted.
create function public.rpc_delete_private_message(p_message_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
begin
  update public.private_messages set deleted_at = coalesce(deleted_at, now())
  where id = p_message_id and sender_id = private.me();
  if not found then
    perform private.deny();
  end if;
end $$;
grant execute on function public.rpc_delete_private_message to authenticated;

-- The direction, in its own name or a colleague's, never in a family's.
create function public.rpc_director_send_message(
  p_sender_id uuid, p_recipient_id uuid, p_body text, p_attachments text[] default null
) returns void
language plpgsql security definer set search_path = '' as $$
declare
  message uuid;
begin
  perform private.must_be_direction();
  if not exists (select from private.accounts a join public.roles r on r.id = a.role_id
                 where a.id = p_sender_id and a.school_id = private.my_school() and private.plain(r.name) <> 'parent')
     or not exists (select from private.accounts where id = p_recipient_id and school_id = private.my_school())
     or p_sender_id = p_recipient_id or not private.own_photos(p_attachments) then
    perform private.deny();
  end if;
  if coalesce(btrim(p_body), '') = '' and coalesce(cardinality(p_attachments), 0) = 0 then
    perform private.refuse('EMPTY_MESSAGE', 'Écrivez un message');
  end if;
  insert into public.private_messages (school_id, sender_id, recipient_id, body, attachment_urls)
  values (private.my_school(), p_sender_id, p_recipient_id, coalesce(btrim(p_body), ''), p_attachments)
  returning id into message;
  if p_sender_id <> private.me() then
    perform private.trace('rpc_director_send_message', jsonb_build_object('message', message));
  end if;
end $$;
grant execute on function public.rpc_director_send_message to authenticated;

-- Staff. Refuses, in this order: STAFF_ONLY, NOT_FOUND, NOT_ALLOWED (an edit by neither the author nor the direction),
-- TITLE_BODY_REQUIRED, CLASSES_REQUIRED, CLASS_NOT_ALLOWED. The first publication tells whom it reaches: everybody, or
-- the families and teachers of the classes.
create function public.rpc_save_announcement(
  p_id uuid, p_title text, p_body text, p_type text, p_class_ids uuid[], p_cover_photo_url text,
  p_attachment_urls text[], p_allow_comments boolean, p_publish boolean
) returns public.announcements
language plpgsql security definer set search_path = '' as $$
declare
  before  public.announcements;
  saved   public.announcements;
  targets uuid[] := '{}';
begin
  if not private.is_staff() then
    perform private.refuse('STAFF_ONLY', 'Action réservée à l''équipe de l''école', '42501');
  end if;
  if p_id is not null then
    select * into before from public.announcements where id = p_id and school_id = private.my_school() for update;
    if before.id is null then
      perform private.refuse('NOT_FOUND', 'Cette annonce n''existe plus');
    end if;
    if before.author_id <> private.me() and not private.is_direction() then
      perform private.refuse('NOT_ALLOWED', 'Seul l''auteur ou la direction peut modifier cette annonce', '42501');
    end if;
  end if;
  if coalesce(btrim(p_title), '') = '' or coalesce(btrim(p_body), '') = '' then
    perform private.refuse('TITLE_BODY_REQUIRED', 'Le titre et le message sont obligatoires');
  end if;
  if p_type = 'classe' then
    targets := array(select distinct class from unnest(p_class_ids) class where class is not null);
    if targets = '{}' then
      perform private.refuse('CLASSES_REQUIRED', 'Choisissez au moins une classe');
    end if;
    if exists (
      select from unnest(targets) class
      where class is distinct from before.scope_class_id
        and class not in (select private.my_classes()
                          union select class_id from public.announcement_classes where announcement_id = p_id)
    ) then
      perform private.refuse('CLASS_NOT_ALLOWED', 'Vous ne pouvez cibler que vos classes', '42501');
    end if;
  end if;

  insert into public.announcements as a (
    id, school_id, author_id, title, body, announcement_type, cover_photo_url, attachment_urls, allow_comments,
    is_published, published_at
  )
  values (
    coalesce(p_id, gen_random_uuid()), private.my_school(), private.me(), btrim(p_title), btrim(p_body), p_type,
    p_cover_photo_url, p_attachment_urls, coalesce(p_allow_comments, true), coalesce(p_publish, false),
    case when p_publish then now() end
  )
  on conflict (id) do update
  set title = excluded.title, body = excluded.body, announcement_type = excluded.announcement_type,
      scope_class_id = null, cover_photo_url = excluded.cover_photo_url, attachment_urls = excluded.attachment_urls,
      allow_comments = excluded.allow_comments, is_published = excluded.is_published,
      published_at = coalesce(a.published_at, excluded.published_at), updated_at = now()
  returning * into saved;
  delete from public.announcement_classes where announcement_id = saved.id and class_id <> all (targets);
  insert into public.announcement_classes (announcement_id, class_id) select saved.id, unnest(targets)
  on conflict do nothing;

  if before.published_at is null and saved.published_at is not null then
    perform private.notify(
      id, 'Nouvelle annonce', saved.title, 'annonce', '/(screens)/annonce-detail?id=' || saved.id,
      saved.announcement_type = 'urgence', 'announcement', saved.id, 'announcement')
    from private.accounts
    where school_id = saved.school_id and id <> private.me()
      and (saved.announcement_type <> 'classe'
           or id in (select teacher_id from public.teacher_assignments where class_id = any (targets))
           or id in (select f.parent_user_id from public.families f join public.students s on s.family_id = f.id
                     where s.class_id = any (targets) and s.status not in ('inactif', 'exclu')));
  end if;
  return saved;
end $$;
grant execute on function public.rpc_save_announcement to authenticated;

create function private.has_seen(announcement uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (select from public.announcement_views where announcement_id = announcement and user_id = private.me())
$$;
grant execute on function private.has_seen to authenticated;

-- Every member, with the caller's own rights: the last month's announcements by others, the unseen first.
create function public.get_announcement_popup(p_limit integer default 5) returns jsonb
language sql stable set search_path = '' as $$
  select jsonb_build_object('snooze', '3h', 'items', coalesce(jsonb_agg(to_jsonb(item)), '[]'))
  from (
    select a.id, a.title, a.body, a.announcement_type,
           array(select name from public.classes
                 where id = a.scope_class_id
                    or id in (select class_id from public.announcement_classes where announcement_id = a.id)
                 order by name) as class_names,
           u.first_name as author_first_name, u.last_name as author_last_name, r.name as author_role,
           a.created_at, private.has_seen(a.id) as seen, a.cover_photo_url, a.attachment_urls
    from public.announcements a
    left join public.users u on u.id = a.author_id
    left join public.roles r on r.id = u.role_id
    where a.is_published and a.author_id <> private.me() and a.created_at > now() - interval '30 days'
    order by seen, a.announcement_type = 'urgence' desc, a.created_at desc
    limit p_limit
  ) item
$$;
grant execute on function public.get_announcement_popup to authenticated;

-- Every member, as often as they like.
create function public.mark_announcements_seen(p_ids uuid[]) returns void
language sql security definer set search_path = '' as $$
  insert into public.announcement_views (announcement_id, user_id)
  select id, private.me() from public.announcements where id = any (p_ids) and school_id = private.my_school()
  on conflict do nothing
$$;
grant execute on function public.mark_announcements_seen to authenticated;

-- Staff move a request for everybody. A parent moves one for the own child; on one for the whole class the parent's
-- answer is a mark of that family alone.
create function private.move_supply(p_request uuid, p_status text) returns public.supply_requests
language plpgsql security definer set search_path = '' as $$
declare
  request public.supply_requests;
  family  uuid;
  current text;
begin
  select * into request from public.supply_requests
  where id = p_request and school_id = private.my_school()
    and (private.is_staff()
         or p_status <> 'cancelled' and (student_id in (select private.my_children())
                                         or class_id in (select private.my_classes())))
  for update;
  if request.id is null then
    perform private.deny();
  end if;
  if not private.is_staff() and request.class_id is not null then
    family := (select private.my_families());
  end if;
  current := request.status;
  if current not in ('resolved', 'cancelled') then
    current := coalesce(
      (select status from public.supply_request_marks where request_id = p_request and family_id = family), current);
  end if;
  if current in ('resolved', 'cancelled') then
    perform private.refuse('REQUEST_CLOSED', 'Cette demande est déjà close');
  end if;
  -- Seen twice is seen once.
  if current = p_status then
    return request;
  end if;
  if family is not null then
    insert into public.supply_request_marks (request_id, family_id, status) values (p_request, family, p_status)
    on conflict (request_id, family_id) do update set status = excluded.status, marked_at = excluded.marked_at;
    return request;
  end if;
  update public.supply_requests
  set status = p_status,
      acknowledged_at = case when p_status = 'acknowledged' then now() else acknowledged_at end,
      resolved_at = case when p_status = 'resolved' then now() end
  where id = p_request
  returning * into request;
  return request;
end $$;

-- Staff, and the parents that the request reaches.
create function public.rpc_acknowledge_supply(p_request_id uuid) returns public.supply_requests
language sql security definer set search_path = '' as $$ select private.move_supply(p_request_id, 'acknowledged') $$;
create function public.rpc_resolve_supply(p_request_id uuid) returns public.supply_requests
language sql security definer set search_path = '' as $$ select private.move_supply(p_request_id, 'resolved') $$;
-- Staff.
create function public.rpc_cancel_supply(p_request_id uuid) returns public.supply_requests
language sql security definer set search_path = '' as $$ select private.move_supply(p_request_id, 'cancelled') $$;
grant execute on function public.rpc_acknowledge_supply, public.rpc_resolve_supply, public.rpc_cancel_supply
  to authenticated;
