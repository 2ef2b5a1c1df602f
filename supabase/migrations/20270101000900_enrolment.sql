set check_function_bodies = off;

-- One family's application for one child.
create table public.enrollment_dossiers (
  id                       uuid primary key default gen_random_uuid(),
  school_id                uuid not null references public.schools,
  family_id                uuid not null,
  submitted_by             uuid not null,
  status                   text not null
    check (status in ('brouillon', 'soumis', 'en_verification', 'correction_demandee', 'valide', 'refuse')),
  submitted_at             timestamptz,
  validated_at             timestamptz,
  -- Lists are ordered by it.
  updated_at               timestamptz default clock_timestamp(),
  correction_message       text,
  child_first_name         text not null,
  child_last_name          text not null,
  child_birth_date         date,
  child_gender             text check (child_gender in ('M', 'F')),
  pe_alimentation          text,
  pe_hygiene               text,
  pe_sieste                boolean,
  health_allergies         text[],
  health_blood_type        text,
  health_doctor_name       text,
  health_doctor_phone      text,
  health_insurance_company text,
  health_insurance_number  text,
  health_current_treatment text,
  health_has_pai           boolean,
  health_pai_details       text,
  emergency_contact        text,
  emergency_phone          text,
  emergency_relation       text,
  -- Signed addresses of scans; the photo is a path in the gallery.
  doc_carnet_sante         text,
  doc_carte_identite       text,
  doc_certificat_naissance text,
  doc_photo_enfant         text,
  doc_autres               text[],
  preferred_level_id       uuid,
  -- Fee types, some of which may be gone.
  preferred_services       uuid[],
  preferred_duration       text check (preferred_duration in ('mensuel', 'trimestriel', 'semestriel', 'annuel')),
  preferred_group_note     text,
  -- What the validation has made.
  student_id               uuid,
  invoice_id               uuid,
  created_at               timestamptz not null default clock_timestamp(),
  constraint enrollment_dossiers_notes check (
    greatest(length(correction_message), length(preferred_group_note), length(health_current_treatment),
             length(health_pai_details)) <= 5000),
  constraint enrollment_dossiers_family_id_fkey
    foreign key (school_id, family_id) references public.families (school_id, id),
  constraint enrollment_dossiers_submitted_by_fkey
    foreign key (school_id, submitted_by) references private.accounts (school_id, id),
  constraint enrollment_dossiers_preferred_level_id_fkey
    foreign key (school_id, preferred_level_id) references public.levels (school_id, id),
  constraint enrollment_dossiers_student_id_fkey
    foreign key (school_id, student_id) references public.students (school_id, id),
  constraint enrollment_dossiers_invoice_id_fkey
    foreign key (school_id, invoice_id) references public.invoices (school_id, id)
);
create index on public.enrollment_dossiers (school_id, status);
create index on public.enrollment_dossiers (family_id);
create index on public.enrollment_dossiers (doc_photo_enfant);

create table public.student_withdrawals (
  id              uuid primary key default gen_random_uuid(),
  school_id       uuid not null references public.schools,
  student_id      uuid not null,
  reason          text not null check (reason in ('fin_cycle', 'demenagement', 'changement_ecole', 'autre')),
  reason_details  text,
  effective_date  date not null,
  withdrawn_by    uuid not null,
  previous_status text not null,
  -- The parent whose last child left, as long as this is why the account is blocked.
  blocked_user_id uuid,
  cancelled_at    timestamptz,
  created_at      timestamptz not null default clock_timestamp(),
  constraint student_withdrawals_student_id_fkey
    foreign key (school_id, student_id) references public.students (school_id, id),
  constraint student_withdrawals_withdrawn_by_fkey
    foreign key (school_id, withdrawn_by) references private.accounts (school_id, id)
);
create index on public.student_withdrawals (school_id, created_at);
create index on public.student_withdrawals (student_id);

alter table public.enrollment_dossiers enable row level security;
grant select,
  insert (id, school_id, family_id, submitted_by, status, submitted_at, child_first_name, child_last_name,
          child_birth_date, child_gender, pe_alimentation, pe_hygiene, pe_sieste, health_allergies, health_blood_type,
          health_doctor_name, health_doctor_phone, health_insurance_company, health_insurance_number,
          health_current_treatment, health_has_pai, health_pai_details, emergency_contact, emergency_phone, emergency_relation, doc_carnet_sante,
          doc_carte_identite, doc_certificat_naissance, doc_photo_enfant, doc_autres, preferred_level_id,
          preferred_services, preferred_duration, preferred_group_note),
  update (status, submitted_at, updated_at, correction_message, child_first_name, child_last_name, child_birth_date,
          child_gender, pe_alimentation, pe_hygiene, pe_sieste, health_allergies, health_blood_type, health_doctor_name,
          health_doctor_phone, health_insurance_company, health_insurance_number, health_current_treatment,
          health_has_pai, health_pai_details, emergency_contact, emergency_phone, emergency_relation, doc_carnet_sante,
          doc_carte_identite, doc_certificat_naissance, doc_photo_enfant, doc_autres, preferred_level_id,
          preferred_services, preferred_duration, preferred_group_note)
  on public.enrollment_dossiers to authenticated;
create policy "direction and office read the files, parents their own" on public.enrollment_dossiers
  for select to authenticated
  using (school_id = (select private.my_school())
         and ((select private.is_direction() or private.is_office()) or family_id in (select private.my_families())));
create policy "parents apply for their family" on public.enrollment_dossiers
  for insert to authenticated
  with check (family_id in (select private.my_families()) and submitted_by = (select private.me())
              and status = 'soumis');
create policy "parents correct their files, the direction decides" on public.enrollment_dossiers
  for update to authenticated
  using (school_id = (select private.my_school())
         and ((select private.is_direction()) or family_id in (select private.my_families())));
create trigger enrollment_dossiers_once before insert on public.enrollment_dossiers
  for each row execute function private.once(
    'submitted_by', 'family_id', 'child_first_name', 'child_last_name', 'child_birth_date', 'child_gender',
    'pe_alimentation', 'pe_hygiene', 'pe_sieste', 'health_allergies', 'health_blood_type', 'health_doctor_name',
    'health_doctor_phone', 'health_insurance_company', 'health_insurance_number', 'health_current_treatment',
    'health_has_pai', 'health_pai_details', 'emergency_contact', 'emergency_phone', 'emergency_relation',
    'doc_carnet_sante', 'doc_carte_identite', 'doc_certificat_naissance', 'doc_photo_enfant', 'doc_autres',
    'preferred_level_id', 'preferred_services', 'preferred_duration', 'preferred_group_note');

alter table public.student_withdrawals enable row level security;
grant select on public.student_withdrawals to authenticated;
create policy "the direction reads the withdrawals" on public.student_withdrawals
  for select to authenticated
  using (school_id = (select private.directed_school()));

-- A validated file is closed for good; only the procedures below validate. A parent may send a refused one again.
create function private.guard_dossier() returns trigger
language plpgsql set search_path = '' as $$
declare
  decision text[] := array['status', 'correction_message', 'updated_at'];
  known    text[] := array[old.doc_carnet_sante, old.doc_carte_identite, old.doc_certificat_naissance] || old.doc_autres;
begin
  if current_user <> 'authenticated' then
    return new;
  end if;
  -- The validation makes it the child's photo, which the family may open.
  if new.doc_photo_enfant is distinct from old.doc_photo_enfant and new.doc_photo_enfant is not null
     and not private.may_read_file(new.doc_photo_enfant) then
    perform private.deny();
  end if;
  if exists (
    select
    from unnest(array[new.doc_carnet_sante, new.doc_carte_identite, new.doc_certificat_naissance] || new.doc_autres) scan
    where scan <> '' and array_position(known, scan) is null
      -- Under the very name that the file has, by which `keep_proof` finds it.
      and not coalesce(private.signed_file(scan)
                         ~ format('^documents/%s/enrollment/[A-Za-z0-9_-]+/[A-Za-z0-9._-]+$', new.school_id),
                       false)
  ) then
    perform private.refuse('BAD_DOCUMENT', 'Document invalide');
  end if;
  if tg_op = 'INSERT' then
    return new;
  end if;
  if old.status = 'valide' then
    perform private.refuse('DOSSIER_CLOSED', 'Ce dossier est déjà validé');
  end if;
  if private.is_direction() and new.status in ('correction_demandee', 'refuse')
     and to_jsonb(new) - decision = to_jsonb(old) - decision then
    if old.status not in ('soumis', 'en_verification', 'correction_demandee') then
      perform private.refuse('DOSSIER_CLOSED', 'Ce dossier n''attend plus de décision');
    end if;
  elsif old.family_id not in (select private.my_families()) or new.status not in (old.status, 'soumis')
        or new.correction_message is distinct from old.correction_message then
    perform private.deny();
  elsif new.status = 'soumis' then
    -- What was asked for is done.
    new.correction_message := null;
  end if;
  -- By this the validation knows what the direction has read.
  new.updated_at := clock_timestamp();
  return new;
end $$;
create trigger enrollment_dossiers_guard before insert or update on public.enrollment_dossiers
  for each row execute function private.guard_dossier();

create function private.tell_dossier() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  child jsonb := jsonb_build_object('name', new.child_first_name || ' ' || new.child_last_name);
  kind  text := case new.status when 'correction_demandee' then 'dossier_correction'
                                when 'refuse' then 'dossier_refused'
                                when 'valide' then 'dossier_accepted' end;
begin
  if new.status = old.status and new.correction_message is not distinct from old.correction_message then
    return null;
  end if;
  if new.status = 'soumis' then
    perform private.notify_direction(new.school_id, 'dossier', child, 'inscription',
      '/(screens)/dossiers-moderation?dossierId=' || new.id, false, 'dossier', new.id);
  elsif kind is not null then
    perform private.notify(new.submitted_by, kind,
      child || jsonb_build_object('text', case kind when 'dossier_correction' then new.correction_message end),
      'inscription',
      case new.status when 'valide' then '/(tabs)' else '/(screens)/inscription?mode=parent&dossierId=' || new.id end,
      false, 'dossier', new.id);
  end if;
  return null;
end $$;
create trigger enrollment_dossiers_tell after insert or update on public.enrollment_dossiers
  for each row execute function private.tell_dossier();

-- A parent whose account was blocked only because the last child had left signs in again.
create function private.readmit_parent(family uuid) returns void
language sql security definer set search_path = '' as $$
  update private.accounts set status = 'actif'
  where status = 'bloque' and id in (
    select w.blocked_user_id from public.student_withdrawals w join public.students s on s.id = w.student_id
    where s.family_id = family)
$$;

-- Whoever was let in again and is blocked later is blocked for another reason.
create function private.forget_block() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  update public.student_withdrawals set blocked_user_id = null where blocked_user_id = new.id;
  return null;
end $$;
create trigger accounts_forget_block after update of status on private.accounts
  for each row when (new.status = 'actif') execute function private.forget_block();

-- The whole staff reads a child's row, but not the scans: their addresses lose the token that opens them.
create function private.without_tokens(documents jsonb) returns jsonb
language sql immutable set search_path = '' as $$
  select regexp_replace(documents::text, '\?token=[^"\\]*', '', 'g')::jsonb
$$;

-- Brings a child into its class with services, health record, contract and, when there are lines, its first invoice,
-- whose id it gives.
-- Without an invoice nothing would ever free a child who waits for its payment, so it is enrolled at once.
create function private.enrol(
  child public.students, services uuid[], health jsonb, lines jsonb, total numeric, period text, due date, notes text
) returns uuid
language plpgsql security definer set search_path = '' as $$
declare
  year      uuid := (select id from public.school_years where school_id = child.school_id and status = 'active');
  is_billed boolean := coalesce(lines, '[]') <> '[]';
  invoice   uuid;
begin
  if coalesce(btrim(child.first_name), '') = '' or coalesce(btrim(child.last_name), '') = '' then
    perform private.refuse('NAME_REQUIRED', 'Indiquez le prénom et le nom de l''enfant');
  elsif not exists (select from public.classes where id = child.class_id and school_id = child.school_id) then
    perform private.refuse('CLASS_NOT_FOUND', 'Groupe introuvable');
  elsif is_billed and year is null then
    perform private.refuse('NO_SCHOOL_YEAR', 'Aucune année scolaire active');
  end if;
  insert into public.students (id, school_id, school_year_id, family_id, class_id, first_name, last_name, birth_date,
                               gender, photo_url, pe_profile, documents, status)
  values (child.id, child.school_id, year, child.family_id, child.class_id, btrim(child.first_name),
          btrim(child.last_name), child.birth_date, child.gender, child.photo_url, coalesce(child.pe_profile, '{}'),
          private.without_tokens(child.documents), case when is_billed then child.status else 'actif' end);
  perform private.readmit_parent(child.family_id);
  insert into public.student_services (school_id, student_id, school_year_id, service, fee_type_id)
  select child.school_id, child.id, year, private.service_code(name), id
  from public.fee_types
  where school_id = child.school_id and id = any (services) and year is not null;
  if health is not null then
    insert into public.health_records (school_id, student_id, allergies, blood_type, doctor_name, doctor_phone,
                                       insurance_company, insurance_number, current_treatment, has_pai, pai_details)
    select child.school_id, child.id, allergies, blood_type, doctor_name, doctor_phone, insurance_company,
           insurance_number, current_treatment, has_pai, pai_details
    from jsonb_populate_record(null::public.health_records, health);
  end if;
  if is_billed then
    invoice := private.make_invoice(child.school_id, year, child.family_id, child.id, total, period, due, notes, lines);
  end if;
  perform private.ensure_contract(child.id);
  return invoice;
end $$;

-- For an enrolment that is sent again: refuses ALREADY_SENT when the child has other services, or its first invoice
-- another total.
create function private.must_be_billed_so(child public.students, services uuid[], invoice uuid, total numeric)
returns void
language plpgsql security definer set search_path = '' as $$
begin
  if array(select fee_type_id from public.student_services where student_id = child.id order by 1)
     <> array(select id from public.fee_types
              where school_id = child.school_id and id = any (services) and child.school_year_id is not null
              order by 1) then
    perform private.refuse('ALREADY_SENT', 'Déjà envoyé avec un autre contenu');
  end if;
  perform private.already_stored('public.invoices', id, jsonb_build_object('total_mad', round(total, 2)))
  from public.invoices where id = invoice and status <> 'annule';
end $$;

-- One without a name or a number takes no other's place. The whole contact is replaced: a name with somebody else's
-- number would be worse than none.
create function private.set_emergency_contact(
  family uuid, contact text, phone text, relation text, only_missing boolean default false
) returns void
language sql security definer set search_path = '' as $$
  update public.families set emergency_contact = contact, emergency_phone = phone, emergency_relation = relation
  where id = family and concat(btrim(contact), btrim(phone)) <> ''
    and not (only_missing and concat(btrim(emergency_contact), btrim(emergency_phone)) <> '')
$$;

-- Direction and office. `p_id` is the child's.
create function public.create_student_enrollment(
  p_school_id uuid, p_use_existing boolean, p_class_id uuid, p_first_name text, p_last_name text,
  p_family_id uuid default null, p_father_name text default null, p_mother_name text default null,
  p_phone_primary text default null, p_phone_secondary text default null, p_email text default null,
  p_address text default null, p_city text default null, p_birth_date date default null, p_gender text default null,
  p_pe_profile jsonb default '{}', p_student_status text default 'actif', p_photo_url text default null,
  p_invoice_lines jsonb default '[]', p_invoice_total numeric default 0, p_invoice_period text default null,
  p_invoice_due_date date default null, p_services uuid[] default '{}', p_health jsonb default null,
  p_documents jsonb default null, p_emergency_contact text default null, p_emergency_phone text default null,
  p_emergency_relation text default null, p_id uuid default gen_random_uuid()
) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  child   public.students;
  invoice uuid;
begin
  if not private.is_direction() and not private.is_office() then
    perform private.deny();
  end if;
  perform private.must_be_school(p_school_id);
  if private.already_stored('public.students', p_id,
                            jsonb_build_object('school_id', p_school_id, 'class_id', p_class_id,
                                               'first_name', btrim(p_first_name), 'last_name', btrim(p_last_name),
                                               'birth_date', p_birth_date, 'gender', p_gender, 'photo_url', p_photo_url,
                                               'pe_profile', coalesce(p_pe_profile, '{}'),
                                               'documents', private.without_tokens(p_documents))) then
    select * into child from public.students where id = p_id;
    select id into invoice from public.invoices where student_id = p_id order by created_at limit 1;
    perform private.already_stored(
      'public.families', child.family_id,
      case when p_use_existing then jsonb_build_object('id', p_family_id)
           else jsonb_build_object('father_name', p_father_name, 'mother_name', p_mother_name,
                                   'phone_primary', coalesce(p_phone_primary, ''), 'phone_secondary', p_phone_secondary,
                                   'email', p_email, 'address', p_address, 'city', p_city) end
      || case when p_use_existing and concat(btrim(p_emergency_contact), btrim(p_emergency_phone)) = '' then '{}'
              else jsonb_build_object('emergency_contact', p_emergency_contact, 'emergency_phone', p_emergency_phone,
                                      'emergency_relation', p_emergency_relation) end);
    if private.already_stored('public.health_records',
                              (select id from public.health_records where student_id = p_id), p_health)
         <> (p_health is not null) then
      perform private.refuse('ALREADY_SENT', 'Déjà envoyé avec un autre contenu');
    end if;
    perform private.must_be_billed_so(child, p_services, invoice, p_invoice_total);
    return jsonb_build_object('family_id', child.family_id, 'invoice_id', invoice);
  end if;

  if p_student_status is null or p_student_status not in ('actif', 'paiement_requis') then
    perform private.refuse('BAD_STATUS', 'Statut inconnu');
  end if;
  if p_use_existing then
    select id into child.family_id from public.families where id = p_family_id and school_id = p_school_id;
    if not found then
      perform private.refuse('FAMILY_NOT_FOUND', 'Famille introuvable');
    end if;
    -- The form holds stale or blank fields of a family that exists, so its row stays, but for the emergency contact.
    perform private.set_emergency_contact(child.family_id, p_emergency_contact, p_emergency_phone,
                                          p_emergency_relation);
  else
    insert into public.families (school_id, father_name, mother_name, phone_primary, phone_secondary, email, address,
                                 city, emergency_contact, emergency_phone, emergency_relation)
    values (p_school_id, p_father_name, p_mother_name, coalesce(p_phone_primary, ''), p_phone_secondary, p_email,
            p_address, p_city, p_emergency_contact, p_emergency_phone, p_emergency_relation)
    returning id into child.family_id;
  end if;
  child.id := p_id;
  child.school_id := p_school_id;
  child.class_id := p_class_id;
  child.first_name := p_first_name;
  child.last_name := p_last_name;
  child.birth_date := p_birth_date;
  child.gender := p_gender;
  child.photo_url := p_photo_url;
  child.pe_profile := p_pe_profile;
  child.documents := p_documents;
  child.status := p_student_status;
  invoice := private.enrol(child, p_services, p_health, p_invoice_lines, p_invoice_total, p_invoice_period,
                           p_invoice_due_date, null);
  return jsonb_build_object('family_id', child.family_id, 'invoice_id', invoice);
end $$;
grant execute on function public.create_student_enrollment to authenticated;

-- The direction. Makes the child of an open file, once; with lines, its first invoice too. `p_id` is the child's. Refuses
-- a file that was changed after the direction read it (`updated_at` of the file that was read).
create function public.rpc_validate_dossier_and_invoice(
  p_dossier_id uuid, p_class_id uuid, p_validated_by uuid, p_services uuid[], p_invoice_lines jsonb,
  p_total_mad numeric, p_period text, p_due_date date, p_invoice_notes text default null,
  p_id uuid default gen_random_uuid(), p_updated_at timestamptz default null
) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  dossier public.enrollment_dossiers;
  child   public.students;
begin
  perform private.must_be_direction();
  perform private.must_be_me(p_validated_by);
  select * into dossier from public.enrollment_dossiers
  where id = p_dossier_id and school_id = private.my_school() for no key update;
  if not found then
    perform private.refuse('DOSSIER_NOT_FOUND', 'Dossier introuvable');
  elsif private.already_stored('public.students', p_id,
                               jsonb_build_object('id', dossier.student_id, 'class_id', p_class_id)) then
    select * into child from public.students where id = p_id;
    perform private.must_be_billed_so(child, p_services, dossier.invoice_id, p_total_mad);
    return jsonb_build_object('invoice_id', dossier.invoice_id);
  elsif dossier.status = 'valide' then
    perform private.refuse('DOSSIER_CLOSED', 'Ce dossier est déjà validé');
  elsif dossier.status not in ('soumis', 'en_verification', 'correction_demandee') then
    perform private.refuse('DOSSIER_CLOSED', 'Ce dossier n''attend plus de décision');
  elsif p_updated_at <> dossier.updated_at then
    perform private.refuse('DOSSIER_CHANGED', 'Le dossier a été modifié : relisez-le avant de le valider');
  end if;

  -- The parents may have named another one since they applied.
  perform private.set_emergency_contact(dossier.family_id, dossier.emergency_contact, dossier.emergency_phone,
                                        dossier.emergency_relation, only_missing => true);
  child.id := p_id;
  child.school_id := dossier.school_id;
  child.family_id := dossier.family_id;
  child.class_id := p_class_id;
  child.first_name := dossier.child_first_name;
  child.last_name := dossier.child_last_name;
  child.birth_date := dossier.child_birth_date;
  child.gender := dossier.child_gender;
  child.photo_url := dossier.doc_photo_enfant;
  child.pe_profile := jsonb_build_object('alimentation', dossier.pe_alimentation, 'hygiene', dossier.pe_hygiene,
                                         'sieste', dossier.pe_sieste);
  child.documents := jsonb_build_object(
    'carnet_sante', dossier.doc_carnet_sante, 'carte_identite', dossier.doc_carte_identite,
    'certificat_naissance', dossier.doc_certificat_naissance, 'photo_enfant', dossier.doc_photo_enfant,
    'autres', coalesce(dossier.doc_autres, '{}'));
  child.status := 'paiement_requis';
  dossier.invoice_id := private.enrol(
    child, p_services,
    (select jsonb_object_agg(substr(key, 8), value) from jsonb_each(to_jsonb(dossier)) where key like 'health\_%'),
    p_invoice_lines, p_total_mad, p_period, p_due_date, p_invoice_notes);
  update public.enrollment_dossiers
  set status = 'valide', validated_at = now(), updated_at = now(), student_id = child.id,
      invoice_id = dossier.invoice_id
  where id = dossier.id;
  return jsonb_build_object('invoice_id', dossier.invoice_id);
end $$;
grant execute on function public.rpc_validate_dossier_and_invoice to authenticated;

-- The same without an invoice.
create function public.validate_dossier(
  p_dossier_id uuid, p_class_id uuid, p_validated_by uuid, p_services uuid[] default '{}',
  p_id uuid default gen_random_uuid(), p_updated_at timestamptz default null
) returns jsonb
language sql security definer set search_path = '' as $$
  select public.rpc_validate_dossier_and_invoice(p_dossier_id, p_class_id, p_validated_by, p_services, '[]', 0, null,
                                                 null, null, p_id, p_updated_at)
$$;
grant execute on function public.validate_dossier to authenticated;

-- The direction. The child keeps its class, family and file, and leaves every list; a parent without another child here
-- or on its way can no longer sign in.
create function public.withdraw_student(
  p_student_id uuid, p_school_id uuid, p_reason text, p_reason_details text, p_effective_date date, p_withdrawn_by uuid,
  p_id uuid default gen_random_uuid()
) returns void
language plpgsql security definer set search_path = '' as $$
declare
  child   public.students;
  blocked uuid;
begin
  perform private.must_be_direction();
  perform private.must_be_school(p_school_id);
  perform private.must_be_me(p_withdrawn_by);
  if private.already_stored('public.student_withdrawals', p_id,
                            jsonb_build_object('student_id', p_student_id, 'reason', p_reason,
                                               'effective_date', p_effective_date, 'withdrawn_by', p_withdrawn_by)) then
    return;
  end if;
  -- Of two children who leave at once, the second is the last one.
  perform from public.families
  where id = (select family_id from public.students where id = p_student_id and school_id = p_school_id)
  for no key update;
  select * into child from public.students where id = p_student_id and school_id = p_school_id for no key update;
  if not found then
    perform private.refuse('STUDENT_NOT_FOUND', 'Élève introuvable');
  elsif child.status in ('inactif', 'exclu') then
    perform private.refuse('ALREADY_ARCHIVED', 'Cet élève est déjà archivé');
  elsif coalesce(p_effective_date > private.school_today(p_school_id), true) then
    perform private.refuse('BAD_DATE', 'La date de départ doit être aujourd''hui ou passée');
  end if;

  update public.students set status = 'inactif' where id = child.id;
  update public.pickup_authorizations set status = 'expired', departure_date = null
  where student_id = child.id and (status = 'active' or departure_date is not null);
  perform private.cancel_open_contracts(child.id);
  perform private.cancel_coming_bookings(child.id);
  update public.student_services set is_active = false where student_id = child.id and is_active;
  -- A mother marks the nappies as brought while her child is archived: the lock waits for her and passes over them.
  -- Else `move_supply` would find them closed and refuse the whole departure.
  perform private.move_supply(id, 'cancelled')
  from (select id from public.supply_requests where student_id = child.id and status in ('pending', 'acknowledged')
        for no key update) asked;
  update private.accounts a set status = 'bloque'
  from public.families f, public.roles r
  where f.id = child.family_id and a.id = f.parent_user_id and a.status = 'actif'
    and r.id = a.role_id and private.plain(r.name) = 'parent'
    and not exists (select from public.students where family_id = f.id and status in ('actif', 'paiement_requis'))
    and not exists (select from public.enrollment_dossiers
                    where family_id = f.id and status not in ('valide', 'refuse'))
  returning a.id into blocked;
  insert into public.student_withdrawals (id, school_id, student_id, reason, reason_details, effective_date,
                                          withdrawn_by, previous_status, blocked_user_id)
  values (p_id, p_school_id, child.id, p_reason, nullif(btrim(p_reason_details), ''), p_effective_date, p_withdrawn_by,
          child.status, blocked);
end $$;
grant execute on function public.withdraw_student to authenticated;

-- The direction. The child is back as it was, and its parent signs in again; canteen and childcare stay off until they
-- are switched on. Refuses CLASS_NOT_FOUND when the child's class is gone, or is one of a past year that the others have
-- left.
create function public.cancel_withdrawal(p_withdrawal_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  withdrawal public.student_withdrawals;
begin
  perform private.must_be_direction();
  -- A run that is at work has passed the child by, and its row shows only after the wait.
  perform private.lock_invoicing(private.my_school());
  update public.student_withdrawals set cancelled_at = now()
  where id = p_withdrawal_id and school_id = private.my_school() and cancelled_at is null
  returning * into withdrawal;
  if withdrawal.id is null then
    perform private.refuse('WITHDRAWAL_NOT_FOUND', 'Départ introuvable ou déjà annulé');
  end if;
  if not exists (
    select
    from public.students s
    join public.classes c on c.id = s.class_id
    join public.school_years y on y.id = c.school_year_id
    where s.id = withdrawal.student_id
      and (y.status = 'active'
           or exists (select from public.students where class_id = c.id and status in ('actif', 'paiement_requis')))
  ) then
    perform private.refuse('CLASS_NOT_FOUND', 'Le groupe de cet enfant n''existe plus : nommez-en un autre');
  end if;
  update public.students set status = withdrawal.previous_status
  where id = withdrawal.student_id and status = 'inactif';
  -- The app switches no other service, so these were on.
  update public.student_services v set is_active = true
  from public.students s
  where s.id = withdrawal.student_id and v.student_id = s.id and v.school_year_id = s.school_year_id
    and v.service not in ('cantine', 'garde');
  -- The present month's own run has passed the child by: the job comes back to whom it left open.
  update public.auto_invoice_runs
  set open_children = open_children || withdrawal.student_id, invoices_skipped = invoices_skipped + 1
  where school_id = withdrawal.school_id and period = to_char(private.school_today(school_id), 'YYYY-MM')
    and triggered_by is null and not dry_run and withdrawal.student_id <> all (open_children);
  -- Its first invoice may have been paid meanwhile.
  perform private.admit_child(withdrawal.student_id);
  perform private.renew_contract(withdrawal.student_id);
  perform private.readmit_parent(family_id) from public.students where id = withdrawal.student_id;
end $$;
grant execute on function public.cancel_withdrawal to authenticated;

-- The operator: takes back a child who had left, by its full name or, among namesakes, by its id. It returns to its
-- group, or into the one of the active year that is named in the same way.
create function private.take_back_child(p_director_email text, p_child text, p_group text default null) returns void
language plpgsql set search_path = '' as $$
declare
  school uuid := private.act_for(p_director_email);
  named  uuid[] := array(
    select id from public.students
    where school_id = school and status = 'inactif'
      and private.plain(btrim(p_child)) in (id::text, private.plain(first_name || ' ' || last_name)));
  groups uuid[] := array(
    select c.id from public.classes c join public.school_years y on y.id = c.school_year_id and y.status = 'active'
    where c.school_id = school and p_group in (c.id::text, c.name));
begin
  if cardinality(named) <> 1 then
    perform private.refuse('STUDENT_NOT_FOUND',
                           format('%s enfants archivés portent ce nom %s', cardinality(named), named));
  end if;
  if p_group is not null then
    if cardinality(groups) <> 1 then
      perform private.refuse('CLASS_NOT_FOUND',
                             format('%s groupes de l''année active portent ce nom %s', cardinality(groups), groups));
    end if;
    update public.students set class_id = groups[1] where id = named[1];
  end if;
  perform public.cancel_withdrawal((select id from public.student_withdrawals
                                    where student_id = named[1] and cancelled_at is null
                                    order by created_at desc limit 1));
end $$;

-- The operator: offers canteen and childcare, switched off, to each child who was enrolled without them and whose level
-- has a price for them. Gives how many were missing. They count as off since long before the school year: that may begin
-- in the middle of a month which was invoiced earlier.
create function private.offer_services(p_director_email text) returns integer
language plpgsql set search_path = '' as $$
declare
  school  uuid := private.act_for(p_director_email);
  missing integer;
begin
  insert into public.student_services (school_id, student_id, school_year_id, service, fee_type_id, is_active, off_since)
  select school, s.id, y.id, private.service_code(t.name), t.id, false, y.start_date - interval '1 year'
  from public.students s
  join public.school_years y on y.id = s.school_year_id
  join public.classes c on c.id = s.class_id
  join public.level_fees f on f.level_id = c.level_id and f.amount_mad > 0
  join public.fee_types t on t.id = f.fee_type_id and t.name in ('Cantine', 'Garde')
  where s.school_id = school
  on conflict do nothing;
  get diagnostics missing = row_count;
  return missing;
end $$;
