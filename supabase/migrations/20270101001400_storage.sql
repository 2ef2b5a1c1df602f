set check_function_bodies = off;

insert into storage.buckets (id, name, public, file_size_limit, allowed_mime_types)
select bucket, bucket, open, megabytes * 1048576, types || case when documents then array[
  'image/gif', 'application/pdf', 'application/msword', 'application/vnd.ms-excel',
  'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet', 'application/octet-stream'] end
from (values
  ('gallery',          false, 10, array['image/jpeg', 'image/png', 'image/webp'], true),
  ('announcements',    true,  20, array['image/jpeg', 'image/png', 'image/webp'], true),
  ('documents',        false, 10, array['image/jpeg', 'image/png', 'image/webp'], true),
  ('payment-receipts', false, 10, array['image/jpeg', 'image/png', 'image/webp', 'application/pdf'], false),
  ('contracts',        false, 20, array['application/pdf'], false),
  ('pickup-photos',    false, 5,  array['image/jpeg'], false),
  ('school-logos',     true,  5,  array['image/jpeg', 'image/png'], false),
  ('cantine-menus',    true,  10, array['image/jpeg'], false),
  ('moments',          false, 50, array['video/mp4', 'image/jpeg'], false)
) buckets (bucket, open, megabytes, types, documents);

-- A gallery file is seen by its sender and by whoever may see a row that shows it. Photos sent in messages are seen
-- with the message alone, also by the staff. The staff sees every portrait, and files that no row shows any more: the
-- app removes those after a deletion.
create function private.may_read_file(path text) returns boolean
language plpgsql stable security definer set search_path = '' as $$
declare
  staff boolean := private.is_staff();
begin
  return case
    when path is null or private.me() is null then false
    when exists (select from storage.objects
                 where bucket_id = 'gallery' and name = path and owner_id = auth.uid()::text) then true
    when exists (select from private.messages_with(path)) then
      exists (select from private.messages_with(path)
              where deleted_at is null
                and (private.me() in (sender_id, recipient_id) or school_id = private.directed_school()))
    when path like '%\_chat\_%' or not starts_with(path, private.my_school() || '/') then false
    when private.is_direction() or private.is_office() then true
    else
      exists (select from public.students where photo_url = path and (staff or id in (select private.my_children())))
      or exists (select from public.enrollment_dossiers
                 where doc_photo_enfant = path and family_id in (select private.my_families()))
      -- To parents those of the staff alone: a parent could name any file as the own avatar.
      or exists (select from private.accounts a join public.roles r on r.id = a.role_id
                 where a.avatar_url = path and a.school_id = private.my_school()
                   and (staff or private.plain(r.name) <> 'parent'))
      or exists (select from private.entries_with(path)
                 where (staff or not is_staff_only) and student_id in (select private.reachable_students()))
      or exists (select from public.photos p join public.albums a on a.id = p.album_id
                 where p.url = path and a.school_id = private.my_school()
                   and (staff and private.album_is_common(a.category, a.class_id, a.student_id, a.created_by)
                        or private.album_is_for(a.category, a.class_id, a.student_id, a.level_id,
                                                array(select private.reachable_students()),
                                                array(select private.my_classes()), array(select private.my_levels()))))
      or staff and not private.file_in_use(path)
  end;
end $$;

-- Where the caller may put a file, by bucket.
create function private.may_upload(bucket text, path text) returns boolean
language plpgsql stable security definer set search_path = '' as $$
declare
  folder text[] := storage.foldername(path);
begin
  if bucket = 'payment-receipts' then
    -- The school is the second folder here.
    folder := case when folder[1] = bucket then folder[2:] end;
  end if;
  if folder[1] is distinct from private.my_school()::text then
    return false;
  end if;
  return coalesce(case bucket
    when 'gallery' then folder[2] = 'photos' or folder[2] = 'albums' and private.is_staff()
    when 'announcements' then private.is_staff()
    when 'documents' then folder[2] = 'enrollment'
    when 'payment-receipts' then
      split_part(storage.filename(path), '_', 1)
        in (select id::text from public.invoices where family_id in (select private.my_families()))
    when 'contracts' then private.is_staff()
      or folder[2] in (select id::text from private.my_children() id)
         and storage.filename(path) not like 'contrat\_signe\_papier\_%'
    when 'pickup-photos' then folder[2] = 'pickup'
    when 'school-logos' then private.is_direction()
    when 'cantine-menus' then private.is_direction()
  end, false);
end $$;
grant execute on function private.may_read_file, private.may_upload, private.file_in_use to authenticated;

-- What was signed, what proves a payment, what an accepted application shows, what parents watch and every photo that a
-- row shows stays as it was, nobody replaces another's file, and whoever is shut out sends nothing more. No policy sees
-- who uses an upload address that was given out before.
create function private.keep_proof() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  file    storage.objects := case tg_op when 'INSERT' then new else old end;
  -- Not every name holds an id. In a query the cast would fail even behind `case`: planning it computes the cast.
  invoice uuid := case when pg_input_is_valid(split_part(storage.filename(file.name), '_', 1), 'uuid')
                       then split_part(storage.filename(file.name), '_', 1) end;
  moment  uuid := case when pg_input_is_valid(split_part(file.name, '/', 2), 'uuid')
                       then split_part(file.name, '/', 2) end;
  -- Nobody's when a file is deleted.
  sender  uuid := case when pg_input_is_valid(new.owner_id, 'uuid') then new.owner_id end;
begin
  -- The platform itself may note other things about a file.
  if tg_op = 'UPDATE' and (new.bucket_id, new.name, new.version) is not distinct from (old.bucket_id, old.name, old.version)
  then
    return new;
  end if;
  if file.bucket_id = 'contracts' and exists (select from public.contracts where signed_pdf_url = file.name)
     or file.bucket_id = 'payment-receipts'
        and exists (select from public.payments
                    where invoice_id = invoice
                      and strpos(receipt_url || '?', '/payment-receipts/' || file.name || '?') > 0)
     or file.bucket_id = 'documents' and tg_op = 'UPDATE'
        and exists (select from public.enrollment_dossiers
                    where status = 'valide'
                      and strpos(concat(doc_carnet_sante, doc_carte_identite, doc_certificat_naissance, doc_autres),
                                 '/documents/' || file.name || '?') > 0)
     or file.bucket_id = 'gallery' and tg_op = 'UPDATE' and private.file_in_use(file.name)
     or file.bucket_id = 'moments' and tg_op <> 'INSERT'
        and exists (select from private.moments where id = moment and ready_at is not null)
     or tg_op = 'UPDATE' and new.owner_id <> old.owner_id
     or exists (select from private.accounts where auth_id = sender and status <> 'actif') then
    perform private.deny();
  end if;
  return case tg_op when 'DELETE' then old else new end;
end $$;
create trigger objects_keep_proof before insert or update or delete on storage.objects
  for each row execute function private.keep_proof();

-- An upload that replaces a file asks for the rights to read, insert and update.
create policy "members read their own uploads" on storage.objects
  for select to authenticated
  using (owner_id = (select auth.uid())::text and (select private.me()) is not null);
create policy "members upload" on storage.objects
  for insert to authenticated with check (private.may_upload(bucket_id, name));
create policy "members replace their own uploads" on storage.objects
  for update to authenticated
  using (owner_id = (select auth.uid())::text and (select private.me()) is not null)
  with check (owner_id = (select auth.uid())::text and private.may_upload(bucket_id, name));

create policy "gallery files are seen with the rows that show them" on storage.objects
  for select to authenticated using (bucket_id = 'gallery' and private.may_read_file(name));
-- The app deletes the row first.
create policy "staff delete gallery files" on storage.objects
  for delete to authenticated
  using (bucket_id = 'gallery' and (select private.is_staff()) and private.may_read_file(name)
         and not private.file_in_use(name));

create policy "direction and office read the enrolment papers" on storage.objects
  for select to authenticated
  using (bucket_id = 'documents' and (storage.foldername(name))[1] = (select private.my_school())::text
         and ((select private.is_direction()) or (select private.is_office())));

create policy "the direction reads the payment receipts" on storage.objects
  for select to authenticated
  using (bucket_id = 'payment-receipts' and (storage.foldername(name))[2] = (select private.directed_school())::text);

create policy "staff and the child's parents read contracts" on storage.objects
  for select to authenticated
  using (bucket_id = 'contracts' and (storage.foldername(name))[1] = (select private.my_school())::text
         and ((select private.is_staff())
              or (storage.foldername(name))[2] in (select id::text from private.my_children() id)));

create policy "staff read the pickup photos" on storage.objects
  for select to authenticated
  using (bucket_id = 'pickup-photos' and (storage.foldername(name))[1] = (select private.my_school())::text
         and (select private.is_staff()));

-- Everybody sees the menus by their public address; deleting one asks for the right to read it too.
create policy "the direction reads the menus" on storage.objects
  for select to authenticated
  using (bucket_id = 'cantine-menus' and (storage.foldername(name))[1] = (select private.directed_school())::text);
create policy "the direction deletes the menus" on storage.objects
  for delete to authenticated
  using (bucket_id = 'cantine-menus' and (storage.foldername(name))[1] = (select private.directed_school())::text);
