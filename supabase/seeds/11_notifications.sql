-- What the demo parent finds in the bell, besides this morning's arrivals.
insert into public.notifications (school_id, user_id, kind, details, module, action_url, is_urgent, entity_type,
                                  entity_id, notification_type, created_at)
select school_id, pg_temp.id(4, 101), 'incident', jsonb_build_object('name', 'Lina', 'text', observation), 'journal',
       '/(screens)/journal-detail?id=' || id, true, 'journal', id, 'incident', created_at
from public.pe_daily_records
where student_id = pg_temp.id(7, 1) and record_type = 'incident';
