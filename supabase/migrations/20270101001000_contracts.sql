create table public.contracts (
  id                    uuid primary key default gen_random_uuid(),
  school_id             uuid not null references public.schools,
  student_id            uuid not null,
  family_id             uuid not null,
  school_year_id        uuid not null,
  status                text not null default 'genere'
    check (status in ('genere', 'envoye', 'signe', 'signe_papier', 'refuse', 'annule')),
  -- What the contract shows, as it stood when it was made.
  content_snapshot      jsonb not null,
  pdf_url               text,
  signed_pdf_url        text,
  signed_at             timestamptz,
  signed_by             uuid,
  signature_code        text,
  signature_auth_method text check (signature_auth_method in ('session_active', 'password_onsite', 'offline_scan')),
  refused_at            timestamptz,
  refusal_reason        text,
  sent_at               timestamptz,
  reminder_count        integer,
  last_reminder_at      timestamptz,
  last_popup_shown_at   timestamptz,
  created_at            timestamptz not null default clock_timestamp(),
  constraint contracts_student_id_fkey foreign key (school_id, student_id) references public.students (school_id, id),
  constraint contracts_family_id_fkey foreign key (school_id, family_id) references public.families (school_id, id),
  constraint contracts_school_year_id_fkey
    foreign key (school_id, school_year_id) references public.school_years (school_id, id),
  constraint contracts_signed_by_fkey foreign key (school_id, signed_by) references private.accounts (school_id, id),
  unique (student_id, school_year_id)
);
create index on public.contracts (family_id);
create index on public.contracts (school_id, status);
create index on public.contracts (signed_pdf_url);

alter table public.contracts enable row level security;
grant select, update (
  status, content_snapshot, signed_pdf_url, signed_at, signed_by, signature_code, signature_auth_method, refused_at,
  refusal_reason, sent_at, reminder_count, last_reminder_at, last_popup_shown_at
) on public.contracts to authenticated;
create policy "staff read the contracts, parents their family's" on public.contracts
  for select to authenticated
  using (school_id = (select private.my_school())
         and ((select private.is_staff()) or family_id in (select private.my_families())));
create policy "staff and parents move contracts along" on public.contracts
  for update to authenticated
  using (school_id = (select private.my_school())
         and ((select private.is_staff()) or family_id in (select private.my_families())));

create function private.contract_snapshot(student uuid) returns jsonb
language sql stable security definer set search_path = '' as $$
  select jsonb_build_object(
    'generated_at', now(),
    'student', jsonb_build_object(
      'first_name', s.first_name, 'last_name', s.last_name, 'birth_date', s.birth_date, 'birth_place', s.birth_place,
      'gender', s.gender, 'nationality', s.nationality),
    'class', case when c.id is not null then jsonb_build_object('class_name', c.name, 'level_name', l.name) end,
    'family', jsonb_build_object(
      'father_name', f.father_name, 'father_profession', f.father_profession, 'mother_name', f.mother_name,
      'mother_profession', f.mother_profession, 'phone_primary', f.phone_primary,
      'phone_secondary', f.phone_secondary, 'email', f.email, 'address', f.address, 'city', f.city,
      'emergency_contact', f.emergency_contact, 'emergency_phone', f.emergency_phone,
      'emergency_relation', f.emergency_relation),
    'school', jsonb_build_object(
      'name', school.name, 'logo_url', school.logo_url, 'address', school.address, 'city', school.city,
      'phone', school.phone, 'email', school.email, 'bank_name', config.bank_name,
      'bank_account_holder', config.bank_account_holder, 'bank_rib', config.bank_rib, 'ice', school.ice,
      'if_fiscal', school.if_fiscal, 'patente', school.patente, 'rc', school.rc, 'cnss', school.cnss
    ) || case when config.payment_modes is null then '{}'
              else jsonb_build_object('payment_modes', config.payment_modes) end,
    'contract_texts', jsonb_build_object(
      'paiement', config.contract_paiement_text, 'image', config.contract_image_text,
      'parents', config.contract_parents_text, 'reglement', config.reglement_interieur_text,
      'version', config.contract_content_version),
    'image_consent', null)
  from public.students s
  join public.schools school on school.id = s.school_id
  join public.school_config config on config.school_id = s.school_id
  left join public.families f on f.id = s.family_id
  left join public.classes c on c.id = s.class_id
  left join public.levels l on l.id = c.level_id
  where s.id = student
$$;

-- Every child who is enrolled or invoiced has one contract for the active year, but for one who leaves meanwhile: the
-- lock waits for that.
create function private.ensure_contract(student uuid) returns void
language sql security definer set search_path = '' as $$
  insert into public.contracts (school_id, student_id, family_id, school_year_id, content_snapshot)
  select s.school_id, s.id, s.family_id, y.id, private.contract_snapshot(s.id)
  from public.students s join public.school_years y on y.school_id = s.school_id and y.status = 'active'
  where s.id = student and s.family_id is not null and s.status not in ('inactif', 'exclu')
    and not exists (select from public.contracts where student_id = s.id and school_year_id = y.id)
  for no key update of s
  on conflict (student_id, school_year_id) do nothing
$$;

-- For a child who leaves or moves up: else its parents would be asked to sign for ever. That of `year` stays.
create function private.cancel_open_contracts(student uuid, year uuid default null) returns void
language sql security definer set search_path = '' as $$
  update public.contracts set status = 'annule'
  where student_id = student and school_year_id is distinct from year and status in ('genere', 'envoye', 'refuse')
$$;

-- For a child who comes back: the parents are asked once more for what leaving has cancelled.
create function private.renew_contract(student uuid) returns void
language sql security definer set search_path = '' as $$
  update public.contracts c
  set status = 'genere', content_snapshot = private.contract_snapshot(student), pdf_url = null, refused_at = null,
      refusal_reason = null, sent_at = null, last_popup_shown_at = null
  from public.school_years y
  where c.student_id = student and y.id = c.school_year_id and y.status = 'active'
    and c.status = 'annule' and c.signed_at is null;
  select private.ensure_contract(student)
$$;

-- Staff. The texts and details of today; an invoice that is named must be the child's.
create function public.build_contract_snapshot(p_student_id uuid, p_invoice_id uuid default null) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
begin
  perform private.must_be_staff();
  if not exists (select from public.students where id = p_student_id and school_id = private.my_school())
     or p_invoice_id is not null
        and not exists (select from public.invoices where id = p_invoice_id and student_id = p_student_id) then
    perform private.deny();
  end if;
  return private.contract_snapshot(p_student_id);
end $$;
grant execute on function public.build_contract_snapshot to authenticated;

-- The app decides on what it read a while ago: what the stored status no longer allows is refused, so that a signature
-- given meanwhile stands.
create function private.guard_contract() returns trigger
language plpgsql set search_path = '' as $$
declare
  is_open boolean := old.status in ('genere', 'envoye');
  allowed text[] := '{}';
begin
  if current_user <> 'authenticated' then
    return new;
  end if;
  if private.is_staff() then
    if new.status = 'annule' then
      allowed := array['status'];
    elsif is_open and new.status in (old.status, 'envoye') then
      allowed := array['status', 'sent_at', 'reminder_count', 'last_reminder_at'];
    elsif old.status in ('annule', 'refuse') and new.status = 'genere'
          and num_nonnulls(new.signed_at, new.signed_by, new.signature_code, new.signed_pdf_url,
                           new.signature_auth_method, new.refused_at, new.refusal_reason, new.sent_at) = 0 then
      allowed := array['status', 'signed_at', 'signed_by', 'signature_code', 'signed_pdf_url', 'signature_auth_method',
                       'refused_at', 'refusal_reason', 'sent_at'];
    end if;
    if old.status not in ('signe', 'signe_papier') then
      allowed := allowed || 'content_snapshot'::text;
    end if;
  end if;
  if old.family_id in (select private.my_families()) then
    allowed := allowed || 'last_popup_shown_at'::text;
    -- Also again, when the answer to the first refusal got lost.
    if new.status = 'refuse'
       and (is_open or old.status = 'refuse' and new.refusal_reason is not distinct from old.refusal_reason) then
      allowed := allowed || array['status', 'refused_at', 'refusal_reason'];
    end if;
  end if;
  if to_jsonb(new) - allowed <> to_jsonb(old) - allowed then
    perform private.refuse('CONTRACT_STATE', 'Contrat déjà signé ou annulé');
  end if;
  if new.content_snapshot <> old.content_snapshot then
    new.content_snapshot := public.build_contract_snapshot(new.student_id);
    new.pdf_url := null;
  end if;
  return new;
end $$;
create trigger contracts_guard before update on public.contracts
  for each row execute function private.guard_contract();

create function private.tell_contract() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  child jsonb := (select jsonb_build_object('name', first_name || ' ' || last_name)
                  from public.students where id = new.student_id);
begin
  if new.status = 'refuse' and old.status <> 'refuse' then
    perform private.notify_direction(new.school_id, 'contract_refused', child, 'inscription',
      '/(screens)/enfant?id=' || new.student_id, false, 'contract', new.id);
  elsif new.last_reminder_at is not null and new.last_reminder_at is distinct from old.last_reminder_at then
    perform private.notify_family(new.student_id, 'contract_reminder', child, 'inscription',
      '/(tabs)?contractId=' || new.id, false, 'contract', new.id);
  elsif new.sent_at is not null and new.sent_at is distinct from old.sent_at then
    perform private.notify_family(new.student_id, 'contract', child, 'inscription',
      '/(tabs)?contractId=' || new.id, false, 'contract', new.id);
  end if;
  return null;
end $$;
create trigger contracts_tell after update on public.contracts
  for each row execute function private.tell_contract();

-- The contract, locked, when it belongs to the caller's school.
create function private.contract_to_change(contract uuid) returns public.contracts
language sql security definer set search_path = '' as $$
  select * from public.contracts where id = contract and school_id = private.my_school() for no key update
$$;

-- Whether the file lies in the contract's own folder under one of the names that the app gives.
create function private.is_contract_file(path text, contract public.contracts, prefix text) returns boolean
language sql immutable set search_path = '' as $$
  select coalesce(path ~ format('^%s/%s/%s[A-Za-z0-9_-]+\.pdf$', contract.school_id, contract.student_id, prefix),
                  false)
$$;

-- Staff and the child's parents. A signed contract takes the first PDF: a later one changes nothing.
create function public.rpc_set_contract_pdf_url(p_contract_id uuid, p_pdf_url text, p_signed boolean) returns void
language plpgsql security definer set search_path = '' as $$
declare
  contract public.contracts := private.contract_to_change(p_contract_id);
begin
  if not coalesce((private.is_staff() or contract.family_id in (select private.my_families()))
                  and (not p_signed or contract.status in ('signe', 'signe_papier')), false) then
    perform private.deny();
  elsif p_signed and contract.signed_pdf_url is not null then
    return;
  end if;
  if not private.is_contract_file(p_pdf_url, contract, 'contrat_') then
    perform private.refuse('BAD_FILE', 'Fichier de contrat invalide');
  end if;
  update public.contracts
  set pdf_url = case when p_signed then pdf_url else p_pdf_url end,
      signed_pdf_url = case when p_signed then p_pdf_url else signed_pdf_url end
  where id = contract.id;
end $$;
grant execute on function public.rpc_set_contract_pdf_url to authenticated;

-- The family's parent, signed in on the own phone. Refuses a contract that is already signed, refused or cancelled, and
-- one that was rebuilt after the parent read it (`generated_at` of the snapshot that was read).
create function public.rpc_sign_contract(
  p_contract_id uuid, p_signed_by uuid, p_auth_method text, p_image_consent text default null,
  p_generated_at text default null
) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  contract public.contracts := private.contract_to_change(p_contract_id);
begin
  -- Nothing checks a password typed at the school, so that method signs nothing.
  if not coalesce(p_signed_by = private.me() and contract.family_id in (select private.my_families())
                  and p_auth_method = 'session_active', false) then
    perform private.refuse('BAD_SIGNER', 'Signataire non autorisé');
  elsif contract.status = 'signe' and contract.signed_by = p_signed_by
        and contract.content_snapshot ->> 'image_consent' is not distinct from p_image_consent then
    -- The answer to the first try got lost.
    return jsonb_build_object('signature_code', contract.signature_code, 'signed_at', contract.signed_at);
  elsif contract.status not in ('genere', 'envoye') then
    perform private.refuse('BAD_STATE', 'Contrat non signable');
  elsif p_image_consent not in ('accepte', 'refuse') then
    perform private.refuse('BAD_CONSENT', 'Choisissez Accepter ou Refuser pour l''autorisation d''image');
  elsif p_generated_at <> contract.content_snapshot ->> 'generated_at' then
    perform private.refuse('CONTRACT_CHANGED', 'Le contrat a été modifié : relisez-le avant de signer');
  end if;
  update public.contracts
  set status = 'signe', signed_at = now(), signed_by = p_signed_by, signature_auth_method = p_auth_method,
      signature_code = upper(left(replace(gen_random_uuid()::text, '-', ''), 12)),
      content_snapshot = content_snapshot || jsonb_build_object('image_consent', p_image_consent)
  where id = contract.id
  returning * into contract;
  return jsonb_build_object('signature_code', contract.signature_code, 'signed_at', contract.signed_at);
end $$;
grant execute on function public.rpc_sign_contract to authenticated;

-- Staff, for a contract signed on paper.
create function public.rpc_upload_signed_contract(
  p_contract_id uuid, p_signed_pdf_url text, p_uploaded_by_staff uuid
) returns void
language plpgsql security definer set search_path = '' as $$
declare
  contract public.contracts := private.contract_to_change(p_contract_id);
begin
  perform private.must_be_staff();
  perform private.must_be_me(p_uploaded_by_staff);
  if contract.status = 'signe_papier' and contract.signed_pdf_url = p_signed_pdf_url then
    return;
  elsif contract.status is null or contract.status not in ('genere', 'envoye') then
    perform private.refuse('BAD_STATE', 'Contrat non signable');
  elsif not private.is_contract_file(p_signed_pdf_url, contract, 'contrat_signe_papier_') then
    perform private.refuse('BAD_FILE', 'Fichier de contrat invalide');
  end if;
  update public.contracts
  set status = 'signe_papier', signed_pdf_url = p_signed_pdf_url, signed_at = now(),
      signature_auth_method = 'offline_scan'
  where id = contract.id;
  perform private.trace('rpc_upload_signed_contract',
                        jsonb_build_object('contract', contract.id, 'file', p_signed_pdf_url));
end $$;
grant execute on function public.rpc_upload_signed_contract to authenticated;
