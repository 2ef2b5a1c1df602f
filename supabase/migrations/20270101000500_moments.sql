-- Short videos from the staff to the parents of chosen children; they disappear after some days. Reserved first,
-- published once both files have arrived. Phones reach the tables through the procedures, the files through the server
-- function "moments" alone.
set check_function_bodies = off;

create table private.moments (
  id          uuid primary key default gen_random_uuid(),
  school_id   uuid not null references public.schools,
  author_id   uuid not null,
  caption     text check (length(caption) <= 500),
  duration_ms integer not null,
  width       integer not null,
  height      integer not null,
  video_bytes integer not null,
  thumb_bytes integer not null,
  reserved_at timestamptz not null default now(),
  ready_at    timestamptz,
  expires_at  timestamptz,
  warned      boolean not null default false,
  constraint moments_author_id_fkey foreign key (school_id, author_id) references private.accounts (school_id, id),
  -- Pages continue after a time: two Moments at the same one would lose one of them.
  unique (school_id, ready_at)
);

create table private.moment_students (
  moment_id  uuid references private.moments on delete cascade,
  student_id uuid references public.students,
  primary key (moment_id, student_id)
);
create index on private.moment_students (student_id);

create table private.moment_marks (
  moment_id uuid references private.moments on delete cascade,
  user_id   uuid references private.accounts,
  viewed_at timestamptz,
  saved_at  timestamptz,
  primary key (moment_id, user_id)
);

create function private.moment_video(moment private.moments) returns text
language sql immutable set search_path = '' as $$ select format('%s/%s/video.mp4', moment.school_id, moment.id) $$;
create function private.moment_thumb(moment private.moments) returns text
language sql immutable set search_path = '' as $$ select format('%s/%s/thumb.jpg', moment.school_id, moment.id) $$;

-- One format that sorts as text, and comes back without losing a microsecond.
create function private.moment_time(value timestamptz) returns text
language sql immutable set search_path = '' as $$
  select to_char(value at time zone 'UTC', 'YYYY-MM-DD"T"HH24:MI:SS.US"Z"')
$$;

-- The children whose Moments the caller sees and makes.
create function private.moment_children() returns setof uuid
language sql stable security definer set search_path = '' as $$
  select id from public.students
  where id in (select private.reachable_students()) and status not in ('inactif', 'exclu')
$$;

-- The phone asks for a new sign-in when it reads this code.
create function private.must_be_signed_in() returns void
language plpgsql stable set search_path = '' as $$
begin
  if private.me() is null then
    perform private.refuse('UNAUTHENTICATED', 'Session expirée, reconnectez-vous', '42501');
  end if;
end $$;

create function private.visible_moments() returns setof private.moments
language plpgsql stable security definer set search_path = '' as $$
begin
  perform private.must_be_signed_in();
  return query
    select * from private.moments m
    where school_id = private.my_school() and ready_at is not null and expires_at > now()
      and (author_id = private.me()
           or id in (select moment_id from private.moment_students
                     where student_id in (select private.moment_children())));
end $$;

-- A child has one such notice, read or not: one for each day would fill the list. An unread one of the last hour stays,
-- so that a sending of several clips rings once.
create function private.tell_moment(p_student uuid, p_kind text, p_query text) returns void
language sql security definer set search_path = '' as $$
  delete from public.notifications
  where entity_type = 'student' and entity_id = p_student and notification_type = p_kind
    and (is_read or created_at < now() - interval '1 hour');
  select private.notify_family(
    id, p_kind, '{}', 'moments',
    format('/(screens)/moments?studentId=%s&studentName=%s&%s', id, private.url_encode(first_name || ' ' || last_name),
           p_query),
    false, 'student', id, p_kind)
  from public.students
  where id = p_student and status not in ('inactif', 'exclu')
    and not exists (select from public.notifications
                    where entity_type = 'student' and entity_id = p_student and notification_type = p_kind)
$$;

-- Reads the notice of a child's new Moments once its parent has none left to watch, and that of those about to go once
-- none is left to save.
create function private.settle_moments() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  -- Of the Moment that was watched or saved, or the one whose Moment is gone.
  children uuid[] := case when tg_op = 'DELETE' then array[(to_jsonb(old) ->> 'student_id')::uuid]
                          else array(select student_id from private.moment_students
                                     where moment_id = new.moment_id) end;
begin
  update public.notifications n set is_read = true
  where entity_type = 'student' and entity_id = any (children) and not is_read
    and kind in ('moment', 'moments_expiring')
    and not exists (
      select
      from private.moment_students s
      join private.moments m on m.id = s.moment_id
      left join private.moment_marks k on k.moment_id = m.id and k.user_id = n.user_id
      where s.student_id = n.entity_id and m.ready_at is not null and m.expires_at > now()
        and case n.kind when 'moment' then k.viewed_at is null else m.warned and k.saved_at is null end);
  return null;
end $$;
create trigger moment_marks_settle after insert or update on private.moment_marks
  for each row execute function private.settle_moments();
create trigger moment_students_settle after delete on private.moment_students
  for each row execute function private.settle_moments();

-- Every member.
create function public.rpc_moment_settings() returns jsonb
language plpgsql stable security definer set search_path = '' as $$
begin
  perform private.must_be_signed_in();
  return (
    select jsonb_build_object(
      'enabled', moments_enabled, 'max_seconds', moments_max_seconds, 'max_clips', moments_max_clips,
      'retention_days', moments_retention_days, 'max_mb', moments_max_mb)
    from public.school_config where school_id = private.my_school()
  );
end $$;
grant execute on function public.rpc_moment_settings to authenticated;

-- A row for each child with Moments that the caller sees; null asks for all of them.
create function public.rpc_moments_counts_v2(p_student_ids uuid[] default null)
returns table (student_id uuid, unseen integer, total integer, latest_at text, latest_unseen_at text)
language sql stable security definer set search_path = '' as $$
  select s.student_id, cast(count(*) filter (where k.viewed_at is null) as integer), cast(count(*) as integer),
         private.moment_time(max(m.ready_at)),
         private.moment_time(max(m.ready_at) filter (where k.viewed_at is null))
  from private.visible_moments() m
  join private.moment_students s on s.moment_id = m.id
  left join private.moment_marks k on k.moment_id = m.id and k.user_id = private.me()
  where s.student_id in (select private.moment_children())
    and (p_student_ids is null or s.student_id = any (p_student_ids))
  group by s.student_id
$$;
-- The phone asks here after any error of the first, whose message would otherwise be lost.
create function public.rpc_moments_counts(p_student_ids uuid[] default null)
returns table (student_id uuid, unseen integer, total integer, latest_at text, latest_unseen_at text)
language sql stable security definer set search_path = '' as $$
  select * from public.rpc_moments_counts_v2(p_student_ids)
$$;
grant execute on function public.rpc_moments_counts_v2, public.rpc_moments_counts to authenticated;

-- The newest first, those before `p_before` alone; without a child, those of every child. Parents learn nothing of the
-- other children in a Moment. A child whose first name another of the caller's children has too is given by the whole
-- one: a Moment may also be for children of other groups.
create function public.rpc_moments_list(p_student_id uuid, p_before text default null, p_limit integer default 60)
returns table (
  id uuid, ready_at text, expires_at timestamptz, duration_ms integer, width integer, height integer, caption text,
  seen boolean, saved boolean, author_name text, children_count integer, children_names text[], can_delete boolean
)
language sql stable security definer set search_path = '' as $$
  with caller as materialized (
    select private.me() as id, private.is_staff() as staff, private.is_direction() as direction,
           array(select lower(btrim(first_name)) from public.students
                 where id in (select private.moment_children())) as first_names
  ), page as materialized (
    select * from private.visible_moments() m
    where (p_student_id is null
           or exists (select from private.moment_students where moment_id = m.id and student_id = p_student_id)
              and p_student_id in (select private.moment_children()))
      and (p_before is null or m.ready_at < p_before::timestamptz)
    order by m.ready_at desc
    limit least(p_limit, 200)
  )
  select m.id, private.moment_time(m.ready_at), m.expires_at, m.duration_ms, m.width, m.height, m.caption,
         k.viewed_at is not null, k.saved_at is not null, concat_ws(' ', a.first_name, a.last_name),
         case when caller.staff then cardinality(children.names) end, children.names,
         m.author_id = caller.id or caller.direction
  from page m
  cross join caller
  join private.accounts a on a.id = m.author_id
  left join private.moment_marks k on k.moment_id = m.id and k.user_id = caller.id
  cross join lateral (
    select array(select case when cardinality(array_positions(caller.first_names, lower(btrim(s.first_name))))
                                  > (s.id in (select private.moment_children()))::integer
                             then s.first_name || ' ' || s.last_name else s.first_name end
                 from private.moment_students ms join public.students s on s.id = ms.student_id
                 where ms.moment_id = m.id
                   and (caller.staff or s.id in (select private.my_children()))
                 order by s.first_name, s.last_name)
  ) children (names)
  order by m.ready_at desc
$$;
create function public.rpc_moments_since(p_since text, p_limit integer default 100)
returns table (
  id uuid, ready_at text, expires_at timestamptz, duration_ms integer, width integer, height integer, caption text,
  seen boolean, saved boolean, author_name text, children_count integer, children_names text[], can_delete boolean
)
language sql stable security definer set search_path = '' as $$
  select * from public.rpc_moments_list(null, null, p_limit) m where m.ready_at::timestamptz >= p_since::timestamptz
$$;
grant execute on function public.rpc_moments_list, public.rpc_moments_since to authenticated;

create function public.rpc_moment_mark_viewed(p_ids uuid[]) returns void
language sql security definer set search_path = '' as $$
  insert into private.moment_marks as k (moment_id, user_id, viewed_at)
  select id, private.me(), now() from private.visible_moments() where id = any (p_ids)
  on conflict (moment_id, user_id) do update set viewed_at = coalesce(k.viewed_at, excluded.viewed_at)
$$;
grant execute on function public.rpc_moment_mark_viewed to authenticated;

-- Gives the number of Moments marked.
create function public.rpc_moment_set_saved(p_ids uuid[], p_saved boolean) returns integer
language plpgsql security definer set search_path = '' as $$
declare
  marked integer;
begin
  insert into private.moment_marks (moment_id, user_id, saved_at)
  select id, private.me(), case when p_saved then now() end from private.visible_moments() where id = any (p_ids)
  on conflict (moment_id, user_id) do update set saved_at = excluded.saved_at;
  get diagnostics marked = row_count;
  return marked;
end $$;
grant execute on function public.rpc_moment_set_saved to authenticated;

-- Staff: the parents who have seen it.
create function public.rpc_moment_viewers(p_id uuid) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
begin
  perform private.must_be_staff();
  if not exists (select from private.visible_moments() where id = p_id) then
    perform private.refuse('NOT_FOUND', 'Ce Moment n''existe plus');
  end if;
  return (
    select jsonb_build_object('count', count(*), 'names', coalesce(jsonb_agg(name order by name), '[]'))
    from (select concat_ws(' ', a.first_name, a.last_name) as name
          from private.moment_marks k
          join private.accounts a on a.id = k.user_id
          join public.roles r on r.id = a.role_id
          where k.moment_id = p_id and k.viewed_at is not null and private.plain(r.name) = 'parent') viewer
  );
end $$;
grant execute on function public.rpc_moment_viewers to authenticated;

-- Staff. Refuses, in this order: ACCESS_DENIED, MOMENTS_DISABLED, BAD_STUDENTS, TOO_LONG, BAD_VIDEO, TOO_BIG,
-- BAD_THUMB, CAPTION_TOO_LONG, RATE_LIMIT. Gives the paths that the two files go to.
create function public.rpc_moment_reserve(
  p_student_ids uuid[], p_caption text, p_duration_ms integer, p_width integer, p_height integer, p_video_bytes bigint,
  p_thumb_bytes bigint
) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  config   public.school_config;
  students uuid[] := array(select distinct student from unnest(p_student_ids) student);
  moment   private.moments;
begin
  perform private.must_be_signed_in();
  perform private.must_be_staff();
  select * into config from public.school_config where school_id = private.my_school();
  if not config.moments_enabled then
    perform private.refuse('MOMENTS_DISABLED', 'Les Moments ne sont pas activés pour votre école');
  end if;
  if cardinality(students) not between 1 and 100 or not students <@ array(select private.moment_children()) then
    perform private.refuse('BAD_STUDENTS', 'Choisissez des enfants de vos classes');
  end if;
  -- The phone lets a clip pass that is a little longer.
  if p_duration_ms > (config.moments_max_seconds + 1) * 1000 then
    perform private.refuse('TOO_LONG', format('La vidéo dépasse %s secondes', config.moments_max_seconds));
  end if;
  if coalesce(p_video_bytes, 0) < 1 then
    perform private.refuse('BAD_VIDEO', 'Cette vidéo ne peut pas être lue');
  end if;
  if p_video_bytes > config.moments_max_mb * 1048576 then
    perform private.refuse('TOO_BIG', format('La vidéo dépasse %s Mo', config.moments_max_mb));
  end if;
  if coalesce(p_thumb_bytes, 0) not between 1 and 5 * 1048576 then
    perform private.refuse('BAD_THUMB', 'Impossible de préparer l''aperçu de la vidéo');
  end if;
  if length(btrim(p_caption)) > 500 then
    perform private.refuse('CAPTION_TOO_LONG', 'La légende est trop longue');
  end if;
  if config.moments_daily_limit <= (
    select count(*) from private.moments
    where school_id = config.school_id and author_id = (select private.me())
      and (ready_at at time zone config.timezone)::date = private.school_today(config.school_id)
  ) then
    perform private.refuse('RATE_LIMIT', 'Trop de Moments publiés aujourd''hui');
  end if;

  insert into private.moments (school_id, author_id, caption, duration_ms, width, height, video_bytes, thumb_bytes)
  values (config.school_id, private.me(), nullif(btrim(p_caption), ''), p_duration_ms, p_width, p_height,
          p_video_bytes, p_thumb_bytes)
  returning * into moment;
  insert into private.moment_students (moment_id, student_id) select moment.id, unnest(students);
  return jsonb_build_object('id', moment.id, 'video', private.moment_video(moment),
                            'thumb', private.moment_thumb(moment));
end $$;
grant execute on function public.rpc_moment_reserve to authenticated;

create function private.moment_to_change(p_moment uuid) returns private.moments
language plpgsql set search_path = '' as $$
declare
  moment private.moments;
begin
  perform private.must_be_signed_in();
  select * into moment from private.moments where id = p_moment and school_id = private.my_school() for no key update;
  if moment.id is null then
    perform private.refuse('NOT_FOUND', 'Ce Moment n''existe plus');
  end if;
  return moment;
end $$;

-- The author, as often as the phone repeats it. Refuses NOT_FOUND, ACCESS_DENIED, UPLOAD_INCOMPLETE.
create function public.rpc_moment_publish(p_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  moment private.moments := private.moment_to_change(p_id);
begin
  perform private.must_be_me(moment.author_id);
  if moment.ready_at is not null then
    return;
  end if;
  if 2 <> (select count(*) from storage.objects
           where bucket_id = 'moments' and name in (private.moment_video(moment), private.moment_thumb(moment))) then
    perform private.refuse('UPLOAD_INCOMPLETE', 'L''envoi n''est pas allé jusqu''au bout');
  end if;
  update private.moments m
  set ready_at = clock_timestamp(), expires_at = now() + make_interval(days => c.moments_retention_days)
  from public.school_config c
  where m.id = p_id and c.school_id = m.school_id;
  perform private.tell_moment(student_id, 'moment', 'filtre=unseen&play=1')
  from private.moment_students where moment_id = p_id;
end $$;
grant execute on function public.rpc_moment_publish to authenticated;

-- The files of those Moments that the caller sees.
create function public.rpc_moment_paths(p_ids uuid[]) returns table (id uuid, video text, thumb text)
language sql stable security definer set search_path = '' as $$
  select m.id, private.moment_video(m), private.moment_thumb(m) from private.visible_moments() m where m.id = any (p_ids)
$$;
grant execute on function public.rpc_moment_paths to authenticated;

-- The author or the direction. Refuses NOT_FOUND, ACCESS_DENIED. Gives the files, for the server function to remove.
create function public.rpc_moment_delete(p_id uuid) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  moment private.moments := private.moment_to_change(p_id);
begin
  if moment.author_id <> private.me() and not private.is_direction() then
    perform private.deny();
  end if;
  delete from private.moments where id = p_id;
  return jsonb_build_object('paths', array[private.moment_video(moment), private.moment_thumb(moment)]);
end $$;
grant execute on function public.rpc_moment_delete to authenticated;

-- For the daily job: parents hear once of what disappears within three days, unless they have saved it.
create function private.warn_of_expiring_moments(p_school uuid) returns void
language sql security definer set search_path = '' as $$
  with soon as (
    update private.moments set warned = true
    where school_id = p_school and not warned and expires_at between now() and now() + interval '3 days'
    returning id
  )
  select private.tell_moment(student_id, 'moments_expiring', 'filtre=soon')
  from (select distinct s.id as student_id
        from soon
        join private.moment_students ms on ms.moment_id = soon.id
        join public.students s on s.id = ms.student_id
        join public.families f on f.id = s.family_id
        left join private.moment_marks k on k.moment_id = soon.id and k.user_id = f.parent_user_id
        where k.saved_at is null) child
$$;

-- For the daily job: deletes what has expired and what was reserved and never sent. Gives every file without a Moment,
-- also those whose removal failed before.
create function private.drop_old_moments(p_school uuid) returns text[]
language plpgsql security definer set search_path = '' as $$
begin
  delete from private.moments
  where school_id = p_school and (expires_at < now() or ready_at is null and reserved_at < now() - interval '1 day');
  return array(select name from storage.objects
               where bucket_id = 'moments' and starts_with(name, p_school || '/')
                 and split_part(name, '/', 2) not in (select id::text from private.moments where school_id = p_school));
end $$;
