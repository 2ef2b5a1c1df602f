-- Who did not come, half of them with a reason.
alter table public.student_absences disable trigger student_absences_tell;
insert into public.student_absences (school_id, student_id, date, reason, created_at)
select pg_temp.id(1, 1), student, day,
       (array['Maladie', 'Rendez-vous médical', 'Congé / Voyage', null, null])[pg_temp.dice(number, ago, 50) % 5 + 1],
       (day + time '09:30') at time zone 'Africa/Casablanca'
from child_day where not came and ago > 0;
alter table public.student_absences enable trigger student_absences_tell;
insert into public.student_absences (school_id, student_id, date)
select pg_temp.id(1, 1), student, day from child_day where ago = 0 and number in (9, 20);

-- The staff's own days since the school year began, on the school's clock. The direction's account does not clock in;
-- enseignante@ecole.test has not done so yet this morning.
create temporary table staff_day as
select number, pg_temp.id(4, number) as member, day, ago, c.timezone,
       case when ago = 0 or pg_temp.dice(number, ago, 60) >= 3 then
         462 + pg_temp.dice(number, ago, 61) * 32 / 100
         + case when pg_temp.dice(number, ago, 62) < 7 or (number, ago) in ((7, 0), (10, 0)) then 32 else 0 end
       end as arrival
from (
  select day::date, (row_number() over (order by day desc) - 1)::integer as ago
  from public.school_years y, private.school_today(y.school_id) today,
       generate_series(y.start_date, today, interval '1 day') day
  where y.id = pg_temp.id(2, 1) and (extract(isodow from day) < 6 or day = today)
) school_day, generate_series(2, 11) number, public.school_config c
where c.school_id = pg_temp.id(1, 1) and (ago > 0 or number not in (4, 8));
insert into public.staff_attendance (school_id, user_id, type, "timestamp")
select pg_temp.id(1, 1), member, type,
       case when ago = 0 then least(moment, now() - interval '20 minutes') else moment end
from staff_day,
     lateral (values ('arrivee', arrival), ('depart', 1020 + pg_temp.dice(number, ago, 63) * 65 / 100))
       event (type, minutes),
     lateral (select (day + make_interval(mins => minutes)) at time zone timezone) m (moment)
where arrival is not null and (ago > 0 or type = 'arrivee');
insert into public.staff_absences (school_id, user_id, date, reason)
select pg_temp.id(1, 1), member, day, (array['Maladie', 'Formation', 'Raison familiale'])[(number + ago) % 3 + 1]
from staff_day where arrival is null and number % 2 = 0;

drop table staff_day;
