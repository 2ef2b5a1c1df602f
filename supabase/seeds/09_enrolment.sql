-- Younger brothers and sisters apply: one file in each status, parent2@ecole.test's waiting for a better scan. Lamia's
-- has a photo and further papers; Sami (child 8) came in through such a file.
insert into public.enrollment_dossiers (
  school_id, family_id, submitted_by, status, submitted_at, validated_at, updated_at, correction_message,
  child_first_name, child_last_name, child_birth_date, child_gender, pe_alimentation, pe_hygiene, pe_sieste,
  health_allergies, health_blood_type, health_doctor_name, health_doctor_phone, health_has_pai, emergency_contact,
  emergency_phone, emergency_relation, doc_carnet_sante, doc_carte_identite, doc_certificat_naissance,
  doc_photo_enfant, doc_autres, preferred_level_id, preferred_services, preferred_duration,
  preferred_group_note, student_id, invoice_id, created_at
)
select f.school_id, f.id, f.parent_user_id, dossier.status,
       case when dossier.status <> 'brouillon' then made end,
       case dossier.status when 'valide' then decided end,
       case when dossier.status in ('brouillon', 'soumis') then made else decided end, message,
       coalesce(s.first_name, dossier.first_name),
       coalesce(s.last_name, substr(f.father_name, strpos(f.father_name, ' ') + 1)),
       coalesce(s.birth_date, current_date - make_interval(months => months, days => family * 3)),
       coalesce(s.gender, dossier.gender), case when months < 18 then 'biberon' else 'mixte' end, 'couche', true,
       allergies, 'O+', 'Dr Amal Benomar', '0522254870', false, f.emergency_contact, f.emergency_phone,
       f.emergency_relation, scan || 'carnet_sante.jpg?token=', scan || 'carte_identite.jpg?token=',
       scan || 'certificat_naissance.jpg?token=',
       case dossier.first_name when 'Lamia' then f.school_id || '/photos/portrait_g11.jpg' end,
       case dossier.first_name
         when 'Lamia' then array[scan || 'certificat_medical.jpg?token=', scan || 'attestation_assurance.jpg?token=']
         else '{}'
       end, l.id,
       array(select id from public.fee_types where school_id = f.school_id and name = any (fees)), duration, l.name,
       s.id, i.id, made
from (values
  ('soumis', 4, null, 'Lamia', 'F', 9, '{}'::text[], '{Scolarité,Inscription,Assurance,Cantine}'::text[],
   'trimestriel', 0, null),
  ('soumis', 12, null, 'Jad', 'M', 14, '{Œuf}', '{Scolarité,Inscription,Assurance}', 'mensuel', 1, null),
  ('en_verification', 17, null, 'Mehdi', 'M', 20, '{}', '{Scolarité,Inscription,Assurance,Garde}', 'annuel', 4, null),
  ('correction_demandee', 2, null, 'Inès', 'F', 22, '{Kiwi}', '{Scolarité,Inscription,Assurance,Cantine}', 'mensuel', 3,
   'Le carnet de santé est illisible, merci de le photographier à nouveau.'),
  ('refuse', 21, null, 'Anas', 'M', 5, '{}', '{Scolarité,Inscription,Assurance}', 'mensuel', 23, null),
  ('brouillon', 23, null, 'Sirine', 'F', 11, '{}', '{Scolarité,Inscription,Assurance}', 'mensuel', 6, null),
  ('valide', 6, 8, null, null, 12, '{}', '{Scolarité,Inscription,Assurance,Garde}', 'mensuel', null, null)
) dossier (status, family, child, first_name, gender, months, allergies, fees, duration, days, message)
join public.families f on f.id = pg_temp.id(6, family)
join public.levels l on l.school_id = f.school_id and l.name = 'Crèche'
left join public.students s on s.id = pg_temp.id(7, child)
left join public.invoices i on i.student_id = s.id and i.period is null
-- The signature has run out, as it does after a year: the app signs the file afresh.
cross join lateral (
  select 'http://127.0.0.1:54321/storage/v1/object/sign/documents/' || f.school_id || '/enrollment/temp/'
) a (scan)
cross join lateral (
  select coalesce(i.created_at - interval '3 days', now() - make_interval(days => days, hours => 2 + family % 3)),
         coalesce(i.created_at, now() - make_interval(days => days) + interval '20 minutes')
) t (made, decided);

update public.notifications n set created_at = d.updated_at, is_read = d.updated_at < now() - interval '5 days'
from public.enrollment_dossiers d where n.entity_id = d.id;

-- Aya's (child 16) brother left the school; their parent keeps the account.
insert into public.students (id, school_id, school_year_id, family_id, class_id, first_name, last_name, birth_date,
                             gender, status)
select pg_temp.id(7, 41), school_id, school_year_id, family_id, pg_temp.id(3, 6), 'Ilyes', last_name,
       current_date - interval '68 months', 'M', 'inactif'
from public.students where id = pg_temp.id(7, 16);
insert into public.student_withdrawals (school_id, student_id, reason, effective_date, withdrawn_by, previous_status,
                                        created_at)
values (pg_temp.id(1, 1), pg_temp.id(7, 41), 'demenagement', current_date - 20, pg_temp.id(4, 1), 'actif',
        now() - interval '21 days');
