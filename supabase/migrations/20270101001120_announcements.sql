set check_function_bodies = off;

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
  body               text not null check (btrim(body) <> '' and length(body) <= 5000),
  teacher_reply      text check (length(teacher_reply) <= 5000),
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

alter table public.announcement_classes enable row level security;
grant select on public.announcement_classes to authenticated;
create policy "members read the targets" on public.announcement_classes
  for select to authenticated using (class_id in (select id from public.classes));

alter table public.announcements enable row level security;
grant select, delete on public.announcements to authenticated;
-- One for classes that are all gone reaches no other parent, rather than the whole school. Whoever was told of one may
-- open it, also after the child has changed class.
create policy "people read what is published for them, authors and the direction everything" on public.announcements
  for select to authenticated
  using (school_id = (select private.my_school())
         and (author_id = (select private.me()) or (select private.is_direction())
              or is_published and ((select private.is_staff())
                                   or announcement_type <> 'classe'
                                   or scope_class_id in (select private.my_classes())
                                   or id in (select announcement_id from public.announcement_classes
                                             where class_id in (select private.my_classes()))
                                   or id in (select entity_id from public.notifications
                                             where user_id = (select private.me())
                                               and entity_type = 'announcement'))));
create policy "authors and the direction delete" on public.announcements
  for delete to authenticated
  using (school_id = (select private.my_school())
         and (author_id = (select private.me()) or (select private.is_direction())));

create function private.take_back_announcement() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from public.notifications where entity_type = 'announcement' and entity_id = old.id;
  return null;
end $$;
create trigger announcements_take_back after delete on public.announcements
  for each row execute function private.take_back_announcement();

alter table public.announcement_replies enable row level security;
grant select, insert (id, school_id, announcement_id, parent_user_id, body)
  on public.announcement_replies to authenticated;
create policy "replies are read with their announcement" on public.announcement_replies
  for select to authenticated
  using (school_id = (select private.my_school()) and announcement_id in (select id from public.announcements));
create policy "readers reply where it is allowed" on public.announcement_replies
  for insert to authenticated
  with check (parent_user_id = (select private.me())
              and announcement_id in (select id from public.announcements where is_published and allow_comments));
create trigger announcement_replies_once before insert on public.announcement_replies
  for each row execute function private.once('parent_user_id', 'announcement_id', 'body');

-- Says why before the policy refuses without a reason.
create function private.say_it_is_gone() returns trigger
language plpgsql set search_path = '' as $$
begin
  if current_user = 'authenticated'
     and not exists (select from public.announcements where id = new.announcement_id) then
    perform private.refuse('NOT_FOUND', 'Cette annonce n''existe plus', '42501');
  end if;
  return new;
end $$;
create trigger announcement_replies_say_it_is_gone before insert on public.announcement_replies
  for each row execute function private.say_it_is_gone();

-- The author hears of every reply, and the parents who have written there of what the school answers. An announcement
-- has one such notice, read or not, as a conversation has.
create function private.tell_reply() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  reader uuid;
begin
  for reader in
    select author_id from public.announcements where id = new.announcement_id and author_id <> new.parent_user_id
    union
    select a.id
    from public.announcement_replies w
    join private.accounts a on a.id = w.parent_user_id
    join public.roles r on r.id = a.role_id and private.plain(r.name) = 'parent'
    where w.announcement_id = new.announcement_id and private.is_staff()
      -- A notice opens the announcement, and it may be for others by now.
      and (a.id in (select private.audience(new.announcement_id))
           or exists (select from public.notifications
                      where user_id = a.id and entity_type = 'announcement' and entity_id = new.announcement_id))
  loop
    delete from public.notifications
    where user_id = reader and entity_id = new.announcement_id and notification_type = 'reply';
    perform private.notify(
      reader, 'reply', jsonb_build_object('name', private.writer_name(new.parent_user_id, reader))
                       || private.quote(new.body),
      'annonce', '/(screens)/annonce-detail?id=' || new.announcement_id, false, 'announcement', new.announcement_id,
      'reply');
  end loop;
  return null;
end $$;
create trigger announcement_replies_tell after insert on public.announcement_replies
  for each row execute function private.tell_reply();

alter table public.announcement_views enable row level security;

-- Whom a published announcement is for: everybody, or the families and teachers of its classes.
create function private.audience(announcement uuid) returns setof uuid
language sql stable security definer set search_path = '' as $$
  with target as (
    select class_id from public.announcement_classes where announcement_id = announcement
    union select scope_class_id from public.announcements where id = announcement
  )
  select p.id
  from public.announcements a join private.accounts p using (school_id)
  where a.id = announcement and a.is_published
    and (a.announcement_type <> 'classe'
         or p.id in (select teacher_id from public.teacher_assignments join target using (class_id))
         or p.id in (select f.parent_user_id
                     from public.families f join public.students s on s.family_id = f.id join target using (class_id)
                     where s.status not in ('inactif', 'exclu')))
$$;

-- Staff. Refuses, in this order: STAFF_ONLY, NOT_FOUND, NOT_ALLOWED (an edit by neither the author nor the direction),
-- TITLE_BODY_REQUIRED, CLASSES_REQUIRED, CLASS_NOT_ALLOWED. Tells those whom it did not reach before, and takes the
-- notice from those whom it no longer reaches. `p_id` names the one that is changed, `p_new_id` a new one.
create function public.rpc_save_announcement(
  p_id uuid, p_title text, p_body text, p_type text, p_class_ids uuid[], p_cover_photo_url text,
  p_attachment_urls text[], p_allow_comments boolean, p_publish boolean, p_new_id uuid default gen_random_uuid()
) returns public.announcements
language plpgsql security definer set search_path = '' as $$
declare
  before  public.announcements;
  saved   public.announcements;
  targets uuid[] := '{}';
  reached uuid[];
begin
  if not private.is_staff() then
    perform private.refuse('STAFF_ONLY', 'Action réservée à l''équipe de l''école', '42501');
  end if;
  if p_id is not null then
    select * into before from public.announcements where id = p_id and school_id = private.my_school() for no key update;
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
  if p_id is null
     and private.already_stored('public.announcements', p_new_id,
                                jsonb_build_object('author_id', private.me(), 'title', btrim(p_title),
                                                   'body', btrim(p_body), 'announcement_type', p_type,
                                                   'cover_photo_url', p_cover_photo_url,
                                                   'attachment_urls', p_attachment_urls,
                                                   'allow_comments', coalesce(p_allow_comments, true),
                                                   'is_published', coalesce(p_publish, false))) then
    if array(select unnest(targets) order by 1)
       <> array(select class_id from public.announcement_classes where announcement_id = p_new_id order by 1) then
      perform private.refuse('ALREADY_SENT', 'Déjà envoyé avec un autre contenu');
    end if;
    select * into saved from public.announcements where id = p_new_id;
    return saved;
  end if;

  reached := array(select private.audience(p_id));
  insert into public.announcements as a (
    id, school_id, author_id, title, body, announcement_type, cover_photo_url, attachment_urls, allow_comments,
    is_published, published_at
  )
  values (
    coalesce(p_id, p_new_id), private.my_school(), private.me(), btrim(p_title), btrim(p_body), p_type,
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

  -- A family that has changed group since keeps its invitation, as long as there is one.
  delete from public.notifications
  where entity_type = 'announcement' and entity_id = saved.id and (user_id = any (reached) or not saved.is_published)
    and user_id not in (select private.audience(saved.id)) and user_id <> saved.author_id;
  -- Who was told of it reads the correction in the list, without being rung again.
  update public.notifications
  set details = jsonb_build_object('title', saved.title), is_urgent = saved.announcement_type = 'urgence'
  where entity_type = 'announcement' and entity_id = saved.id and kind = 'announcement';
  perform private.notify(
    person, 'announcement', jsonb_build_object('title', saved.title), 'annonce',
    '/(screens)/annonce-detail?id=' || saved.id, saved.announcement_type = 'urgence', 'announcement', saved.id,
    'announcement')
  from private.audience(saved.id) person
  where person <> private.me() and person <> all (reached);
  return saved;
end $$;
grant execute on function public.rpc_save_announcement to authenticated;

create function private.has_seen(announcement uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (select from public.announcement_views where announcement_id = announcement and user_id = private.me())
$$;
grant execute on function private.has_seen to authenticated;

-- Every member, with the caller's own rights: what is for the whole school or for a class of the caller's. Staff may
-- read the rest too, but neither their feed nor their popup shows it.
create function public.announcements_for_me() returns setof public.announcements
language sql stable set search_path = '' as $$
  select * from public.announcements a
  where is_published
    and case when exists (select from public.announcement_classes c where c.announcement_id = a.id)
             then exists (select from public.announcement_classes c
                          where c.announcement_id = a.id and c.class_id in (select private.my_classes()))
             when scope_class_id is not null then scope_class_id in (select private.my_classes())
             -- For a class that is gone. Whoever was told of it may still open it.
             else announcement_type <> 'classe' or author_id = (select private.me())
                  or (select private.is_staff() and private.sees_all_classes()) end
$$;
grant execute on function public.announcements_for_me to authenticated;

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
    from public.announcements_for_me() a
    left join public.users u on u.id = a.author_id
    left join public.roles r on r.id = u.role_id
    where a.author_id <> private.me() and a.created_at > now() - interval '30 days'
    order by seen, a.announcement_type = 'urgence' desc, a.created_at desc
    limit p_limit
  ) item
$$;
grant execute on function public.get_announcement_popup to authenticated;

-- Every member, as often as they like. Their notices are read with them.
create function public.mark_announcements_seen(p_ids uuid[]) returns void
language sql security definer set search_path = '' as $$
  insert into public.announcement_views (announcement_id, user_id)
  select id, private.me() from public.announcements where id = any (p_ids) and school_id = private.my_school()
  on conflict do nothing;
  select private.read_notice('announcement', variadic p_ids);
$$;
grant execute on function public.mark_announcements_seen to authenticated;
