-- Two children wait for someone their parents named this morning; past departures stand in the log.
insert into public.pickup_authorizations (
  id, school_id, student_id, created_by, authorized_name, authorized_relation, method, cin, status, scanned_by, scanned_at,
  revoked_at, created_at
)
select pg_temp.id(9, number), pg_temp.id(1, 1), pg_temp.id(7, child), pg_temp.id(5, parent), name, relation,
       case when cin is null then 'qr' else 'cin' end, cin, status,
       case status when 'used' then pg_temp.id(5, 5) end, case status when 'used' then made + interval '6 hours' end,
       case status when 'revoked' then made + interval '1 hour' end, made
from (values
  (1, 1, 101, 'Khadija Bennani', 'Grand-mère', null, 'active', 0),
  (2, 3, 102, 'Hassan Chaoui', 'Oncle', 'BE512874', 'active', 0),
  (3, 1, 101, 'Mina Sabir', 'Nounou', null, 'used', 8),
  (4, 2, 101, 'Mina Sabir', 'Nounou', 'BK774120', 'used', 8),
  (5, 3, 102, 'Zineb Amrani', 'Tante', null, 'revoked', 12)
) permit (number, child, parent, name, relation, cin, status, days),
     lateral (select now() - make_interval(days => days, mins => 25 + number)) m (made);

insert into public.pickup_log (school_id, student_id, picked_up_by, relation, authorization_id, is_authorized_parent,
                               scanned_by, method, picked_up_at)
select school_id, student_id, authorized_name, authorized_relation, id, false, scanned_by,
       case method when 'cin' then 'manual' else 'qr_scan' end, scanned_at
from public.pickup_authorizations where status = 'used' and school_id = pg_temp.id(1, 1)
union all
select school_id, student_id, observation, null, null, true, a.auth_id, 'parent_direct', r.created_at
from public.pe_daily_records r join private.accounts a using (school_id)
where a.id = r.recorded_by and record_type = 'checkout' and school_id = pg_temp.id(1, 1)
  and date > private.school_today(school_id) - 15;

drop table child_day, school_day;
