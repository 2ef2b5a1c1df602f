-- Contracts came with the enrolment invoices. Most are signed: in the app by the families with an account, on paper by
-- the others. Adam's (child 2) waits for parent@ecole.test's signature.
update public.school_config set payment_modes = '{"cash": true, "check": true, "transfer": true, "card": false}'
where school_id = pg_temp.id(1, 1);

insert into public.contracts (
  school_id, student_id, family_id, school_year_id, status, content_snapshot, signed_at, signed_by, signature_code,
  signature_auth_method, refused_at, sent_at, reminder_count, last_reminder_at, created_at
)
select s.school_id, s.id, s.family_id, s.school_year_id, state,
       private.contract_snapshot(s.id) || jsonb_build_object(
         'generated_at', i.created_at,
         'image_consent', case when state = 'signe' then case when number % 6 = 0 then 'refuse' else 'accepte' end end),
       signed, case state when 'signe' then f.parent_user_id end,
       case state when 'signe' then upper(left(md5(s.id::text), 12)) end,
       case state when 'signe' then 'session_active' when 'signe_papier' then 'offline_scan' end,
       case state when 'refuse' then i.created_at + interval '2 days 9 hours' end,
       case when state = 'envoye' then now() - make_interval(days => days)
            when state <> 'genere' then i.created_at + interval '1 hour' end,
       reminders, now() - make_interval(days => days - 3 * reminders), i.created_at
from (select generate_series(1, 40) union all values (201), (202)) child (number)
join public.students s on s.id = pg_temp.id(7, number)
join public.families f on f.id = s.family_id
join public.invoices i on i.student_id = s.id and i.period is null
left join (values
  (2, 'envoye', 2, null::integer), (15, 'envoye', 12, 2), (22, 'envoye', 9, 1),
  (27, 'genere', null, null), (36, 'genere', null, null), (202, 'genere', null, null),
  (18, 'refuse', null, null), (34, 'annule', null, null)
) waiting (child, status, days, reminders) on child = number
cross join lateral (
  select coalesce(waiting.status, case when f.parent_user_id is null then 'signe_papier' else 'signe' end)
) t (state)
cross join lateral (
  select case when state like 'signe%'
              then i.created_at + make_interval(days => 1 + number % 5, hours => 8, mins => number) end
) d (signed);

insert into public.notifications (school_id, user_id, kind, details, module, action_url, entity_type, entity_id,
                                  created_at)
select c.school_id, f.parent_user_id, 'contract', jsonb_build_object('name', s.first_name || ' ' || s.last_name),
       'inscription', '/(tabs)?contractId=' || c.id, 'contract', c.id, c.sent_at
from public.contracts c
join public.students s on s.id = c.student_id
join public.families f on f.id = c.family_id
where c.status = 'envoye';
