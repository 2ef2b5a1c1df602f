set check_function_bodies = off;

-- One row for each thing that happens in a child's day, arrival and departure included.
create table public.pe_daily_records (
  id                   uuid primary key default gen_random_uuid(),
  school_id            uuid not null references public.schools,
  student_id           uuid not null,
  recorded_by          uuid not null,
  record_type          text not null check (record_type in (
    'checkin', 'checkout', 'meal', 'nap', 'diaper', 'mood', 'activity', 'observation', 'photo', 'incident')),
  date                 date not null,
  time                 text check (time ~ '^([01]\d|2[0-3]):[0-5]\d$'),
  meal_type            text,
  meal_detail          text,
  quantity             text,
  observation          text,
  nap_start            text check (nap_start ~ '^([01]\d|2[0-3]):[0-5]\d$'),
  nap_end              text check (nap_end ~ '^([01]\d|2[0-3]):[0-5]\d$'),
  nap_quality          text,
  diaper_type          text,
  mood                 text,
  activity_domain      text,
  activity_description text,
  photo_url            text,
  photo_urls           text[],
  photo_caption        text,
  incident_type        text,
  incident_location    text,
  incident_action      text,
  is_staff_only        boolean not null default false,
  notify_parent        boolean not null default false,
  created_at           timestamptz not null default clock_timestamp(),
  constraint pe_daily_records_student_id_fkey
    foreign key (school_id, student_id) references public.students (school_id, id),
  constraint pe_daily_records_recorded_by_fkey
    foreign key (school_id, recorded_by) references private.accounts (school_id, id)
);
create index on public.pe_daily_records (school_id, date);
create index on public.pe_daily_records (student_id, date);
create index on public.pe_daily_records (student_id, created_at);
-- A hash only finds: the planner took a plain index here for a list of all photos, and read every year's.
create index on public.pe_daily_records using hash (photo_url) where photo_url is not null;
create index on public.pe_daily_records using gin (photo_urls) where photo_urls is not null;
-- Arrivals of a month or a year are counted, and the latest photos shown, without reading the whole journal: the index
-- holds what the row rules look at.
create index pe_daily_records_arrivals on public.pe_daily_records (school_id, date, student_id)
  include (id, record_type, is_staff_only) where record_type = 'checkin';
create index pe_daily_records_photos on public.pe_daily_records (school_id, created_at) where record_type = 'photo';
-- Two phones can both pass the app's count; it words these two names.
create unique index pe_daily_records_one_arrival on public.pe_daily_records (student_id, date)
  where record_type = 'checkin';
create unique index pe_daily_records_one_open_nap on public.pe_daily_records (student_id, date)
  where record_type = 'nap' and nap_start is not null and nap_end is null;
-- A child is in one school: else the planner takes both together for far fewer rows than the child has.
create statistics public.pe_daily_records_school_of_child (dependencies)
  on school_id, student_id from public.pe_daily_records;

create table public.albums (
  id              uuid primary key default gen_random_uuid(),
  school_id       uuid not null references public.schools,
  title           text not null check (btrim(title) <> ''),
  category        text not null check (category in ('officiel', 'classe', 'prive')),
  created_by      uuid not null,
  is_published    boolean not null default true,
  class_id        uuid,
  student_id      uuid,
  level_id        uuid,
  cover_photo_url text,
  created_at      timestamptz not null default clock_timestamp(),
  constraint albums_created_by_fkey foreign key (school_id, created_by) references private.accounts (school_id, id),
  constraint albums_class_id_fkey
    foreign key (school_id, class_id) references public.classes (school_id, id) on delete set null (class_id),
  constraint albums_student_id_fkey foreign key (school_id, student_id) references public.students (school_id, id),
  constraint albums_level_id_fkey foreign key (school_id, level_id) references public.levels (school_id, id),
  constraint albums_private_has_student check (category <> 'prive' or student_id is not null),
  constraint albums_one_audience check (student_id is null or class_id is null),
  unique (school_id, id)
);
create index on public.albums (cover_photo_url);

create table public.photos (
  id          uuid primary key default gen_random_uuid(),
  school_id   uuid not null references public.schools,
  album_id    uuid not null,
  uploaded_by uuid not null,
  url         text not null,
  caption     text,
  created_at  timestamptz not null default clock_timestamp(),
  constraint photos_album_id_fkey
    foreign key (school_id, album_id) references public.albums (school_id, id) on delete cascade,
  constraint photos_uploaded_by_fkey foreign key (school_id, uploaded_by) references private.accounts (school_id, id)
);
create index on public.photos (album_id);
create index on public.photos (url);

-- Whether an album is meant for the families of these children, classes and levels. A class album whose class is gone
-- does not open to the whole school.
create function private.album_is_for(
  category text, class_id uuid, student_id uuid, level_id uuid, students uuid[], classes uuid[], levels uuid[]
) returns boolean
language sql immutable set search_path = '' as $$
  select case
    when student_id is not null then student_id = any (students)
    when class_id is not null then class_id = any (classes)
    when level_id is not null then level_id = any (levels)
    else category = 'officiel'
  end
$$;

-- Whether an album of no group and no child is open to this member of the staff. One whose group is gone stays with
-- whoever made it and with those who see every group.
create function private.album_is_common(category text, class_id uuid, student_id uuid, created_by uuid) returns boolean
language sql stable set search_path = '' as $$
  select coalesce(class_id, student_id) is null
     and (category <> 'classe' or created_by = private.me() or private.sees_all_classes())
$$;

create function private.my_levels() returns setof uuid
language sql stable security definer set search_path = '' as $$
  select level_id from public.classes where id in (select private.my_classes())
$$;

-- Whether a row may name these gallery files: it opens them to everybody who reads the row, its author too.
create function private.may_show(paths text[]) returns boolean
language sql stable security definer set search_path = '' as $$
  select not exists (select from storage.objects
                     where bucket_id = 'gallery' and name = any (paths) and not private.may_read_file(name))
$$;
grant execute on function private.album_is_for, private.album_is_common, private.my_levels, private.may_show
  to authenticated;

alter table public.pe_daily_records enable row level security;
grant select,
  insert (id, school_id, student_id, recorded_by, record_type, date, time, meal_type, meal_detail, quantity,
          observation, nap_start, nap_end, nap_quality, diaper_type, mood, activity_domain, activity_description,
          photo_url, photo_urls, photo_caption, incident_type, incident_location, incident_action, is_staff_only,
          notify_parent),
  update (nap_end, nap_quality, observation),
  delete
  on public.pe_daily_records to authenticated;
-- Arrivals and departures are everybody's at the door; the rest belongs to the child's own group.
create policy "staff read their children's journal, parents what is meant for them" on public.pe_daily_records
  for select to authenticated
  using (school_id = (select private.my_school())
         and ((select private.is_staff())
                and (record_type in ('checkin', 'checkout') or student_id in (select private.reachable_students()))
              or not is_staff_only and student_id in (select private.my_children())));
create policy "staff write in their own name" on public.pe_daily_records
  for insert to authenticated
  with check (recorded_by = (select private.me()) and (select private.is_staff())
              and (record_type in ('checkin', 'checkout') or student_id in (select private.reachable_students()))
              and private.may_show(photo_urls || photo_url));
-- Whoever is there ends a nap, not only the one who started it; the first to end it is right.
create policy "staff end their children's naps" on public.pe_daily_records
  for update to authenticated
  using (school_id = (select private.my_school()) and record_type = 'nap' and nap_end is null
         and (select private.is_staff()) and student_id in (select private.reachable_students()))
  with check (true);
create policy "authors and the direction delete" on public.pe_daily_records
  for delete to authenticated
  using (school_id = (select private.my_school())
         and (recorded_by = (select private.me()) or (select private.is_direction())));
-- Without the times: most are those of the press, and the second press has another one.
create trigger pe_daily_records_once before insert on public.pe_daily_records
  for each row execute function private.once(
    'recorded_by', 'student_id', 'record_type', 'date', 'meal_type', 'meal_detail', 'quantity', 'observation',
    'nap_quality', 'diaper_type', 'mood', 'activity_domain', 'activity_description', 'photo_url', 'photo_urls',
    'photo_caption', 'incident_type', 'incident_location', 'incident_action', 'is_staff_only', 'notify_parent');

alter table public.albums enable row level security;
grant select, insert (id, school_id, title, category, created_by, is_published, class_id, student_id, level_id,
                      cover_photo_url),
  update (title, cover_photo_url), delete
  on public.albums to authenticated;
create policy "staff keep the school's albums and those of their groups" on public.albums
  for all to authenticated
  using (school_id = (select private.my_school()) and (select private.is_staff())
         and (private.album_is_common(category, class_id, student_id, created_by)
              or student_id in (select private.reachable_students())
              or class_id in (select private.my_classes())));
create policy "staff make albums in their own name" on public.albums
  as restrictive for insert to authenticated with check (created_by = (select private.me()));
create policy "parents see the albums meant for them" on public.albums
  for select to authenticated
  using (school_id = (select private.my_school())
         and private.album_is_for(category, class_id, student_id, level_id, array(select private.my_children()),
                                  array(select private.my_classes()), array(select private.my_levels())));
create trigger albums_once before insert on public.albums
  for each row execute function private.once(
    'created_by', 'title', 'category', 'class_id', 'student_id', 'level_id');

alter table public.photos enable row level security;
grant select, insert (id, school_id, album_id, uploaded_by, url, caption), delete on public.photos to authenticated;
create policy "photos are seen with their album" on public.photos
  for select to authenticated
  using (school_id = (select private.my_school()) and album_id in (select id from public.albums));
create policy "staff add photos" on public.photos
  for insert to authenticated
  with check (uploaded_by = (select private.me()) and (select private.is_staff())
              and album_id in (select id from public.albums) and private.may_show(array[url]));
create policy "staff remove photos" on public.photos
  for delete to authenticated
  using (school_id = (select private.my_school())
         and (select private.is_staff()) and album_id in (select id from public.albums));
create trigger photos_once before insert on public.photos
  for each row execute function private.once('uploaded_by', 'album_id', 'caption');

create function private.tell_journal() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  attendance text := '/(screens)/presence?studentId=' || new.student_id;
begin
  if new.record_type = 'checkout' then
    perform from public.students where id = new.student_id for no key update;
    update public.pickup_authorizations set status = 'expired', departure_date = new.date
    where student_id = new.student_id and status = 'active';
    -- Who has gone home sleeps no more.
    update public.pe_daily_records set nap_end = greatest(nap_start, new.time)
    where student_id = new.student_id and date = new.date and record_type = 'nap'
      and nap_start is not null and nap_end is null;
  end if;
  if new.date < private.school_today(new.school_id) then
    return null;
  end if;
  if new.record_type in ('checkin', 'checkout') then
    -- Who came and went on earlier days would fill the list. An absence that nobody has read is still news.
    delete from public.notifications
    where entity_type = 'attendance' and entity_id = new.student_id and notification_type <> 'attendance:' || new.date
      and (is_read or kind <> 'absence');
  end if;
  if new.record_type = 'checkin' then
    perform private.notify_family(new.student_id, 'arrival', jsonb_build_object('time', new.time),
      'pointage', attendance, false, 'attendance', new.student_id, 'attendance:' || new.date);
  elsif new.record_type = 'checkout' then
    perform private.notify_family(new.student_id, 'departure', jsonb_build_object('time', new.time),
      'sortie', attendance, false, 'attendance', new.student_id, 'attendance:' || new.date);
  elsif new.notify_parent and not new.is_staff_only then
    perform private.notify_family(new.student_id, 'incident', jsonb_build_object('text', new.observation),
      'journal', '/(screens)/journal-detail?id=' || new.id, true, 'journal', new.id, 'incident');
  end if;
  return null;
end $$;
create trigger pe_daily_records_tell after insert on public.pe_daily_records
  for each row when (new.record_type in ('checkin', 'checkout', 'incident')) execute function private.tell_journal();

-- An arrival, a departure or an absence that is taken back leaves a trace, and its family reads no more of it. Who has
-- not left today after all may still be collected.
create function private.take_back_attendance() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from public.notifications
  where entity_id = old.student_id and notification_type = 'attendance:' || old.date
    and module = case to_jsonb(old) ->> 'record_type' when 'checkout' then 'sortie' else 'pointage' end;
  if to_jsonb(old) ->> 'record_type' = 'checkout' and old.date = private.school_today(old.school_id) then
    -- Of two departures that are taken back at once, the second is the last one.
    perform from public.students where id = old.student_id for no key update;
    if not private.has_left(old.student_id, old.date) then
      update public.pickup_authorizations set status = 'active', departure_date = null
      where student_id = old.student_id and departure_date = old.date and status = 'expired';
    end if;
  end if;
  if private.me() is not null then
    perform private.trace('take_back_attendance', to_jsonb(old));
  end if;
  return null;
end $$;
create trigger pe_daily_records_take_back after delete on public.pe_daily_records
  for each row when (old.record_type in ('checkin', 'checkout')) execute function private.take_back_attendance();

-- The notice of a deleted incident would lead to nothing.
create function private.take_back_incident() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from public.notifications where entity_type = 'journal' and entity_id = old.id;
  return null;
end $$;
create trigger pe_daily_records_take_back_incident after delete on public.pe_daily_records
  for each row when (old.record_type = 'incident') execute function private.take_back_incident();

-- An album whose cover is deleted shows its oldest photo instead, if one is left.
create function private.renew_cover() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  update public.albums
  set cover_photo_url = (select url from public.photos where album_id = old.album_id order by created_at, id limit 1)
  where id = old.album_id and cover_photo_url = old.url;
  return null;
end $$;
create trigger photos_renew_cover after delete on public.photos
  for each row execute function private.renew_cover();

-- The entries that show a gallery file. The planner expects a list of photos in 200 to hold any given one: asked here
-- for all of them it uses the index, asked for a first one it would walk through every school's journal.
create function private.entries_with(path text) returns setof public.pe_daily_records
language plpgsql stable set search_path = '' as $$
begin
  return query select * from public.pe_daily_records where photo_url = path or photo_urls @> array[path];
end $$;

-- Whether any row still shows this gallery file.
create function private.file_in_use(path text) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (select from private.entries_with(path))
      or exists (select from public.photos where url = path)
      or exists (select from public.albums where cover_photo_url = path)
      or exists (select from public.students where photo_url = path)
      or exists (select from private.accounts where avatar_url = path)
      or exists (select from public.enrollment_dossiers where doc_photo_enfant = path)
      or exists (select from private.messages_with(path))
$$;

-- The path behind what a row keeps of a gallery file; rows of former days keep its full address.
create function private.gallery_path(reference text) returns text
language sql immutable set search_path = '' as $$
  select case strpos(reference, '/gallery/')
    when 0 then regexp_replace(reference, '^gallery/', '')
    else split_part(substr(reference, strpos(reference, '/gallery/') + length('/gallery/')), '?', 1)
  end
$$;

-- For the daily job: photos that were replaced, or sent and never published. Those of the last days may still be.
-- In plpgsql, which plans it for this one school: in SQL it reads the files of all.
create function private.unnamed_photos(p_school uuid) returns text[]
language plpgsql stable security definer set search_path = '' as $$
begin
  return array(
    select name
    from (
      select name from storage.objects
      where bucket_id = 'gallery' and starts_with(name, p_school || '/') and created_at < now() - interval '7 days'
      except
      select private.gallery_path(reference)
      from (
        select unnest(photo_urls || photo_url) from public.pe_daily_records
        where school_id = p_school and record_type = 'photo'
        union all select url from public.photos where school_id = p_school
        union all select cover_photo_url from public.albums where school_id = p_school
        union all select unnest(array[photo_url, documents ->> 'photo_enfant']) from public.students
                  where school_id = p_school
        union all select doc_photo_enfant from public.enrollment_dossiers where school_id = p_school
        union all select avatar_url from private.accounts where school_id = p_school
        union all select unnest(attachment_urls) from public.private_messages where school_id = p_school
      ) named (reference)
    ) rest
    -- Looked up one by one, they are few by now.
    where not private.file_in_use(name));
end $$;

-- The journal row whose photos the caller may change or delete: the own, for the direction each of the school.
create function private.own_journal_row(p_id uuid) returns public.pe_daily_records
language plpgsql security definer set search_path = '' as $$
declare
  entry public.pe_daily_records;
begin
  select * into entry from public.pe_daily_records where id = p_id and school_id = private.my_school()
  for no key update;
  if entry.id is null then
    perform private.refuse('NOT_FOUND', 'Élément introuvable');
  end if;
  if entry.recorded_by <> private.me() and not private.is_direction() then
    perform private.deny();
  end if;
  return entry;
end $$;

create function private.unused_files(paths text[]) returns jsonb
language sql stable security definer set search_path = '' as $$
  select jsonb_build_object('paths', coalesce(jsonb_agg(distinct path), '[]'))
  from unnest(paths) path where path <> '' and path not like 'http%' and not private.file_in_use(path)
$$;
grant execute on function private.unused_files to authenticated;

-- With the caller's own rights: how many children the caller looks after, and how many entries of each kind a day has.
-- Staff also read arrivals of other children: those are no part of their day.
create function public.get_day_head(p_school_id uuid, p_date date) returns jsonb
language sql stable set search_path = '' as $$
  select jsonb_build_object(
    'children', (
      select count(*) from public.students_for_me() s
      join public.classes c on c.id = s.class_id
      join public.levels l on l.id = c.level_id
      where s.school_id = p_school_id and l.profile = 'PE' and s.status not in ('inactif', 'exclu')),
    'entries', (
      select coalesce(jsonb_object_agg(record_type, number), '{}')
      from (select record_type, count(*) as number from public.pe_daily_records
            where school_id = p_school_id and date = p_date
              and student_id in (select private.reachable_students())
            group by record_type) kind))
$$;

-- With the caller's own rights: these entries, the latest first; a page of those behind the last one shown.
create function public.list_day_records(
  p_school_id uuid, p_date date, p_limit integer, p_types text[] default null, p_before_time text default null,
  p_before timestamptz default null, p_before_id uuid default null
) returns setof public.pe_daily_records
language sql stable set search_path = '' as $$
  select * from public.pe_daily_records
  where school_id = p_school_id and date = p_date
    and student_id in (select private.reachable_students())
    and (p_types is null or record_type = any (p_types))
    and (p_before_id is null
         or (coalesce(time, ''), created_at, id) < (coalesce(p_before_time, ''), p_before, p_before_id))
  order by coalesce(time, '') desc, created_at desc, id desc
  limit p_limit
$$;
grant execute on function public.get_day_head, public.list_day_records to authenticated;

-- The author or the direction. Photos that the entry has already may stay, also those with a full address. Gives the
-- files that no row shows any more, for the app to remove.
create function public.rpc_update_journal_photos(p_id uuid, p_photo_urls text[], p_caption text) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  before public.pe_daily_records := private.own_journal_row(p_id);
begin
  if before.record_type <> 'photo' or coalesce(cardinality(p_photo_urls), 0) not between 1 and 10
     or exists (select from unnest(p_photo_urls) path
                where path is null
                   or not starts_with(path, before.school_id || '/photos/')
                      and array_position(before.photo_urls || before.photo_url, path) is null)
     or not private.may_show(p_photo_urls) then
    perform private.refuse('BAD_PHOTOS', 'Une publication compte de 1 à 10 photos');
  end if;
  update public.pe_daily_records
  set photo_url = p_photo_urls[1],
      photo_urls = case when cardinality(p_photo_urls) > 1 then p_photo_urls end,
      photo_caption = nullif(btrim(p_caption), '')
  where id = p_id;
  return private.unused_files(before.photo_urls || before.photo_url);
end $$;
grant execute on function public.rpc_update_journal_photos to authenticated;

-- The author or the direction. Gives the files that no row shows any more, for the app to remove.
create function public.rpc_delete_journal_record(p_id uuid) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  before public.pe_daily_records := private.own_journal_row(p_id);
begin
  delete from public.pe_daily_records where id = p_id;
  return private.unused_files(before.photo_urls || before.photo_url);
end $$;
grant execute on function public.rpc_delete_journal_record to authenticated;

-- Who may delete the album. Gives the files that no row shows any more, for the app to remove.
create function public.rpc_delete_album(p_id uuid) returns jsonb
language plpgsql set search_path = '' as $$
declare
  cover text;
  paths text[];
begin
  -- A photo on its way in holds the album: it is in the list, or comes too late.
  select cover_photo_url into cover from public.albums where id = p_id for update;
  paths := array(select url from public.photos where album_id = p_id union select cover);
  delete from public.albums where id = p_id;
  if not found then
    perform private.refuse('NOT_FOUND', 'Élément introuvable');
  end if;
  return private.unused_files(paths);
end $$;
grant execute on function public.rpc_delete_album to authenticated;

-- The same for one photo of an album.
create function public.rpc_delete_album_photo(p_id uuid) returns jsonb
language plpgsql set search_path = '' as $$
declare
  path text;
begin
  delete from public.photos where id = p_id returning url into path;
  if not found then
    perform private.refuse('NOT_FOUND', 'Élément introuvable');
  end if;
  return private.unused_files(array[path]);
end $$;
grant execute on function public.rpc_delete_album_photo to authenticated;
