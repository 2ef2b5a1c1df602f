set check_function_bodies = off;

create table public.private_messages (
  id              uuid primary key default gen_random_uuid(),
  school_id       uuid not null references public.schools,
  sender_id       uuid not null,
  recipient_id    uuid not null,
  subject         text,
  body            text not null default '' check (length(body) <= 5000),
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
create index on public.private_messages (recipient_id) where not is_read and deleted_at is null;
create index on public.private_messages using gin (attachment_urls) where attachment_urls is not null;

-- The messages that show a gallery file; like `entries_with`.
create function private.messages_with(path text) returns setof public.private_messages
language plpgsql stable set search_path = '' as $$
begin
  return query select * from public.private_messages where attachment_urls @> array[path];
end $$;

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
grant select, insert (id, school_id, sender_id, recipient_id, body, attachment_urls, reply_to_id, is_read)
  on public.private_messages to authenticated;
create policy "both sides read a message, the direction its school's" on public.private_messages
  for select to authenticated
  using (school_id = (select private.my_school())
         and (sender_id = (select private.me()) or recipient_id = (select private.me())
              or (select private.is_direction())));
create policy "people write to those they may reach" on public.private_messages
  for insert to authenticated
  with check (sender_id = (select private.me()) and not is_read and private.may_write_to(recipient_id)
              and private.own_photos(attachment_urls));
create trigger private_messages_once before insert on public.private_messages
  for each row execute function private.once('sender_id', 'recipient_id', 'body', 'attachment_urls', 'reply_to_id');

-- Says why before the policy refuses without a reason. After `once`: a message that has arrived is not refused. To a
-- parent the conversation with a director who has left is the one with the school, which is still there.
create function private.say_why_not() returns trigger
language plpgsql set search_path = '' as $$
declare
  closed text;
begin
  if current_user = 'authenticated' and new.sender_id = private.me() and not private.may_write_to(new.recipient_id) then
    select r.name into closed from public.users u join public.roles r on r.id = u.role_id
    where u.id = new.recipient_id and u.status <> 'actif';
    if private.is_parent() and private.speaks_for_school(closed) then
      perform private.refuse('WRITE_TO_SCHOOL', 'Écrivez à l''école par « Nouvelle conversation »', '42501');
    elsif closed is not null then
      perform private.refuse('ACCOUNT_CLOSED', 'Ce compte est fermé', '42501');
    end if;
    perform private.refuse('MESSAGES_OFF', 'La messagerie a été désactivée par l''établissement', '42501');
  end if;
  return new;
end $$;
create trigger private_messages_say_why_not before insert on public.private_messages
  for each row execute function private.say_why_not();
alter publication supabase_realtime add table public.private_messages;

create function private.touch() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.updated_at := now();
  return new;
end $$;
create trigger private_messages_touch before update on public.private_messages
  for each row execute function private.touch();

-- To parents, direction and office write as the school.
create function private.speaks_for_school(role text) returns boolean
language sql immutable set search_path = '' as $$
  select private.plain(role) ~ 'direct|secretaire|comptable|مدير'
$$;

-- What a notice quotes of a message: nothing of a photo without a word.
create function private.quote(body text) returns jsonb
language sql immutable set search_path = '' as $$ select jsonb_build_object('text', nullif(left(body, 120), '')) $$;

-- As a notice names the one who wrote.
create function private.writer_name(writer uuid, reader uuid) returns text
language sql stable security definer set search_path = '' as $$
  select case when private.speaks_for_school(r.name) and private.plain(to_role.name) = 'parent'
              then s.name else concat_ws(' ', a.first_name, a.last_name) end
  from private.accounts a
  join public.roles r on r.id = a.role_id
  join public.schools s on s.id = a.school_id
  join private.accounts recipient on recipient.id = reader
  join public.roles to_role on to_role.id = recipient.role_id
  where a.id = writer
$$;

create function private.tell_message() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  sender text := private.writer_name(new.sender_id, new.recipient_id);
begin
  -- A conversation has one notice, read or not.
  delete from public.notifications
  where user_id = new.recipient_id and entity_id = new.sender_id and notification_type = 'message';
  perform private.notify(
    new.recipient_id, 'message', jsonb_build_object('name', sender) || private.quote(new.body), 'message',
    format('/(screens)/messagerie-chat?recipientId=%s&recipientName=%s', new.sender_id, private.url_encode(sender)),
    false, 'user', new.sender_id, 'message');
  return null;
end $$;
create trigger private_messages_tell after insert on public.private_messages
  for each row execute function private.tell_message();

-- The recipient: everything that this person sent, and the notice of it.
create function public.rpc_mark_messages_read(p_other_user_id uuid) returns void
language sql security definer set search_path = '' as $$
  update public.private_messages set is_read = true, read_at = now()
  where school_id = private.my_school() and recipient_id = private.me() and sender_id = p_other_user_id and not is_read;
  select private.read_notice('user', p_other_user_id);
$$;
grant execute on function public.rpc_mark_messages_read to authenticated;

create function private.person(p_id uuid) returns jsonb
language sql stable set search_path = '' as $$
  select jsonb_build_object('first_name', u.first_name, 'last_name', u.last_name, 'avatar_url', u.avatar_url,
                            'role_name', r.name)
  from (select) nobody
  left join public.users u on u.id = p_id
  left join public.roles r on r.id = u.role_id
$$;

-- As the caller sees it above a conversation.
create function private.shown_name(person uuid) returns text
language sql stable set search_path = '' as $$
  select case when private.speaks_for_school(r.name) and private.is_parent()
              then s.name else concat_ws(' ', u.first_name, u.last_name) end
  from public.users u
  join public.roles r on r.id = u.role_id
  join public.schools s on s.id = u.school_id
  where u.id = person
$$;

-- What a list of conversations tells of the newest message.
create function private.preview(message public.private_messages) returns jsonb
language sql immutable set search_path = '' as $$
  select jsonb_build_object(
    'last_message', case kind when 'text' then message.body else '' end, 'last_message_kind', kind,
    'last_message_at', message.created_at, 'last_sender_id', message.sender_id)
  from (select case when message.deleted_at is not null then 'deleted'
                    when message.body = '' and message.attachment_urls <> '{}' then 'attachment'
                    else 'text' end) it (kind)
$$;

-- With the caller's own rights: one entry for everybody with whom this person wrote, the newest first; all of them, or
-- a page of those behind the last one shown. The search looks at the name that the caller sees and the newest message.
create function public.get_inbox(
  p_school_id uuid, p_user_id uuid, p_limit integer default null, p_before timestamptz default null,
  p_before_id uuid default null, p_query text default ''
) returns jsonb
language sql stable set search_path = '' as $$
  with mine as materialized (
    select case sender_id when p_user_id then recipient_id else sender_id end as other, m
    from public.private_messages m
    where school_id = p_school_id and (sender_id = p_user_id or recipient_id = p_user_id)
  ), newest as (
    select distinct on (other) other, m from mine order by other, (m).created_at desc, (m).id
  ), page as (
    select other, m from newest
    where (p_before is null or ((m).created_at, other) < (p_before, p_before_id))
      and (p_query = ''
           or strpos(private.plain(private.preview(m) ->> 'last_message'), private.plain(p_query)) > 0
           or strpos(private.plain(private.shown_name(other)), private.plain(p_query)) > 0)
    order by (m).created_at desc, other desc
    limit p_limit
  ), unread as (
    select other, count(*) from mine
    where (m).sender_id = other and not (m).is_read and (m).deleted_at is null
    group by other
  )
  select coalesce(jsonb_agg(
    jsonb_build_object('user_id', other, 'unread_count', coalesce(count, 0)) || private.person(other)
      || private.preview(m)
    order by (m).created_at desc, other desc), '[]')
  from page left join unread using (other)
$$;

-- Every two people who wrote to each other, as far as the school's 2000 newest messages tell.
create function private.recent_pairs(p_school uuid)
returns table (pair_id text, a uuid, b uuid, total bigint, unread boolean, newest public.private_messages)
language sql stable set search_path = '' as $$
  select a || '_' || b, a, b, count(*), bool_or(not (m).is_read and (m).deleted_at is null),
         (array_agg(m order by (m).created_at desc, (m).id))[1]
  from (select least(sender_id, recipient_id), greatest(sender_id, recipient_id), m
        from public.private_messages m
        where school_id = p_school
        order by created_at desc, id
        limit 2000) recent (a, b, m)
  group by a, b
$$;

-- With the caller's own rights: their number, and of how many something is unread.
create function public.count_school_conversations(p_school_id uuid) returns table (total bigint, unread bigint)
language sql stable set search_path = '' as $$
  select count(*), count(*) filter (where unread) from private.recent_pairs(p_school_id)
$$;

-- With the caller's own rights, the newest first: all of them, or a page of those behind the last one shown. The search
-- looks at both names and the newest message.
create function public.get_school_conversations(
  p_school_id uuid, p_query text default '', p_unread boolean default false, p_limit integer default null,
  p_before timestamptz default null, p_before_id text default null
) returns jsonb
language sql stable set search_path = '' as $$
  with page as (
    select * from private.recent_pairs(p_school_id)
    where (unread or not p_unread)
      and (p_before is null or ((newest).created_at, pair_id) < (p_before, p_before_id))
      and (p_query = ''
           or strpos(private.plain(private.preview(newest) ->> 'last_message'), private.plain(p_query)) > 0
           or exists (select from public.users
                      where id in (a, b)
                        and strpos(private.plain(first_name || ' ' || last_name), private.plain(p_query)) > 0))
    order by (newest).created_at desc, pair_id desc
    limit p_limit
  )
  select coalesce(jsonb_agg(
    jsonb_build_object(
      'pair_id', pair_id, 'user_a', jsonb_build_object('id', a) || private.person(a),
      'user_b', jsonb_build_object('id', b) || private.person(b), 'total_messages', total, 'has_unread', unread)
      || private.preview(newest)
    order by (newest).created_at desc, pair_id desc), '[]')
  from page
$$;
grant execute on function private.person, private.speaks_for_school, private.shown_name, private.preview,
  private.recent_pairs, public.get_inbox, public.count_school_conversations, public.get_school_conversations
  to authenticated;

-- The sender. The row stays, marked as deleted. Its notice speaks of the newest message that is left to read, without
-- ringing again; with none left it goes.
create function public.rpc_delete_private_message(p_message_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  message public.private_messages;
  newest  public.private_messages;
begin
  update public.private_messages set deleted_at = coalesce(deleted_at, now())
  where id = p_message_id and sender_id = private.me()
  returning * into message;
  if message.id is null then
    perform private.deny();
  end if;
  -- What came after it, read or not, is what the notice speaks of already.
  select * into newest from public.private_messages
  where school_id = message.school_id and sender_id = message.sender_id and recipient_id = message.recipient_id
    and deleted_at is null and (not is_read or created_at > message.created_at)
  order by created_at desc limit 1;
  if newest.id is null then
    delete from public.notifications
    where user_id = message.recipient_id and entity_id = message.sender_id and notification_type = 'message';
  else
    update public.notifications
    set details = jsonb_strip_nulls(details || private.quote(newest.body)), created_at = newest.created_at
    where user_id = message.recipient_id and entity_id = message.sender_id and notification_type = 'message';
  end if;
end $$;
grant execute on function public.rpc_delete_private_message to authenticated;

-- The direction, in its own name or a colleague's, never in a family's. Refuses where either account is closed.
create function public.rpc_director_send_message(
  p_sender_id uuid, p_recipient_id uuid, p_body text, p_attachments text[] default null,
  p_id uuid default gen_random_uuid()
) returns void
language plpgsql security definer set search_path = '' as $$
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
  if private.already_stored('public.private_messages', p_id,
                            jsonb_build_object('sender_id', p_sender_id, 'recipient_id', p_recipient_id,
                                               'body', coalesce(btrim(p_body), ''),
                                               'attachment_urls', p_attachments)) then
    return;
  end if;
  if exists (select from private.accounts where id in (p_sender_id, p_recipient_id) and status <> 'actif') then
    perform private.refuse('ACCOUNT_CLOSED', 'Ce compte est fermé', '42501');
  end if;
  insert into public.private_messages (id, school_id, sender_id, recipient_id, body, attachment_urls)
  values (p_id, private.my_school(), p_sender_id, p_recipient_id, coalesce(btrim(p_body), ''), p_attachments);
  if p_sender_id <> private.me() then
    perform private.trace('rpc_director_send_message', jsonb_build_object('message', p_id));
  end if;
end $$;
grant execute on function public.rpc_director_send_message to authenticated;
