-- What the demo accounts find in their bell, besides this morning's arrivals.
insert into public.notifications (school_id, user_id, kind, details, module, action_url, is_urgent, is_read, created_at)
select pg_temp.id(1, 1), pg_temp.id(4, person), kind, jsonb_build_object('name', name) || details::jsonb, module, url,
       urgent, read, now() - make_interval(hours => hours)
from (values
  (101, 'departure', 'Lina', '{"time": "16:52"}', 'sortie', null, false, true, 19),
  (101, 'departure', 'Adam', '{"time": "16:55"}', 'sortie', null, false, true, 19),
  (101, 'incident', 'Lina', '{"text": "Chute en courant, genou écorché"}', 'journal',
   (select '/(screens)/journal-detail?id=' || id from public.pe_daily_records
    where student_id = pg_temp.id(7, 1) and record_type = 'incident'), true, false, 270),
  (102, 'departure', 'Rayan', '{"time": "17:10"}', 'sortie', null, false, true, 19)
) notice (person, kind, name, details, module, url, urgent, read, hours);
