-- A school of `period.places` children, from `period.first` to `period.last`. A child stays three years; whoever left is
-- still on file. Triggers are off: nothing here is random, and nothing is told to anybody.
--
-- Ids read KIND-0000-4000-8000-NUMBER as in the demo school: 1 school, 2 years, 3 classes, 4 users, 5 sign-in accounts,
-- 6 families, 7 children. Users: 1 the direction, 11 to 22 the teachers of classes 1 to 12, 1000 + n the parent of
-- family n. Child and family n: the place in the school, and 1000 for each child that had it before.
create function pg_temp.id(kind integer, number integer) returns uuid language sql immutable as $$
  select (kind || '0000000-0000-4000-8000-' || lpad(number::text, 12, '0'))::uuid
$$;

insert into public.schools (id, name) values (pg_temp.id(1, 1), 'La grande école');

set session_replication_role = replica;

insert into public.school_years (id, school_id, name, start_date, end_date, status)
select pg_temp.id(2, 1), pg_temp.id(1, 1), 'Cette année', september, september + interval '1 year - 1 day', 'active'
from period, lateral (select date_trunc('year', last + 122) - interval '4 months') year (september);

insert into public.classes (id, school_id, school_year_id, level_id, name, capacity)
select pg_temp.id(3, number), l.school_id, pg_temp.id(2, 1), l.id, 'Classe ' || number, 25
from generate_series(1, 12) number
join public.levels l on l.school_id = pg_temp.id(1, 1) and l.sort_order = (number + 2) / 3;

-- The place's child of today, the one before, and so on; a third of the places change each year.
create temporary table stay as
select place + 1000 * generation as number, pg_temp.id(7, place + 1000 * generation) as student,
       (place - 1) / 25 + 1 as class, generation = 0 as here,
       greatest(period.first, period.last + 1 - 365 * (3 * (generation + 1) - place % 3)) as first,
       least(period.last, period.last - 365 * (3 * generation - place % 3)) as last
from period, generate_series(1, places) place, generate_series(0, 2) generation;
delete from stay where first > last;
create index on stay (first, last);
analyze stay;

create temporary table person as
select 1 as number, 'Directrice' as role
union all select generate_series(11, 22), 'Enseignant'
union all select 1000 + number, 'Parent' from stay;

-- Everybody signs in with the demo school's password.
insert into auth.users (id, aud, role, email, encrypted_password, email_confirmed_at, confirmation_token,
                        recovery_token, email_change_token_new, email_change)
select pg_temp.id(5, number), 'authenticated', 'authenticated', number || '@grande.test', hash, now(), '', '', '', ''
from person, (select extensions.crypt('Ecole2027', extensions.gen_salt('bf', 4)) as hash offset 0) password;
insert into auth.identities (provider_id, user_id, identity_data, provider)
select id, id, jsonb_build_object('sub', id, 'email', email), 'email' from auth.users;
insert into auth.sessions (id, user_id) select id, id from auth.users;
insert into private.accounts (id, auth_id, school_id, role_id, first_name, last_name, access_scope)
select pg_temp.id(4, number), pg_temp.id(5, number), r.school_id, r.id, 'Prénom', 'Nom ' || number,
       case p.role when 'Enseignant' then 'assigned' end
from person p join public.roles r on r.school_id = pg_temp.id(1, 1) and r.name = p.role;

insert into public.teacher_assignments (school_id, school_year_id, teacher_id, class_id, subject_id, is_main_teacher)
select s.school_id, pg_temp.id(2, 1), pg_temp.id(4, 10 + class), pg_temp.id(3, class), s.id, true
from generate_series(1, 12) class, public.subjects s where s.school_id = pg_temp.id(1, 1);

insert into public.families (id, school_id, father_name, mother_name, phone_primary, parent_user_id)
select pg_temp.id(6, number), pg_temp.id(1, 1), 'Père ' || number, 'Mère ' || number, '0600000000',
       pg_temp.id(4, 1000 + number)
from stay;
insert into public.students (id, school_id, school_year_id, family_id, class_id, first_name, last_name, status,
                             created_at)
select student, pg_temp.id(1, 1), pg_temp.id(2, 1), pg_temp.id(6, number), pg_temp.id(3, class), 'Enfant ' || number,
       'Nom ' || number, case when here then 'actif' else 'inactif' end, first
from stay;

-- Day after day, as such rows come: six for each child that is there, and one in twelve stays at home.
do $$
declare
  today date;
begin
  for today in
    select day from period, generate_series(first, last, interval '1 day') day
    where extract(isodow from day) < 6 and extract(month from day) <> 8
  loop
    insert into public.pe_daily_records (
      school_id, student_id, recorded_by, record_type, date, time, meal_type, meal_detail, nap_start, nap_end,
      observation, photo_url, photo_urls, photo_caption, created_at
    )
    select pg_temp.id(1, 1), student, pg_temp.id(4, 10 + class), kind, today, clock,
           case kind when 'meal' then 'dejeuner' end, case kind when 'meal' then 'bien/moyen/bien' end,
           case kind when 'nap' then clock end, case kind when 'nap' then '14:40' end,
           case when kind not in ('checkin', 'nap') then 'Une remarque comme on en écrit' end,
           case kind when 'photo' then picture end,
           case when kind = 'photo' and number % 2 = 0 then array[picture, picture || '.2'] end,
           case kind when 'photo' then 'L''atelier du matin' end,
           today + clock::time + number * interval '1 millisecond'
    from stay, lateral (values
      ('checkin', '08:10'),
      ((array['photo', 'incident', 'mood', 'mood', 'mood', 'diaper', 'diaper', 'diaper', 'observation', 'observation'])
       [(stay.number + today - date '2000-01-01') % 10 + 1], '10:20'),
      ('activity', '11:00'), ('meal', '12:15'), ('nap', '13:00'), ('checkout', '16:45')
    ) entry (kind, clock),
    format('%s/photos/%s_%s.jpg', pg_temp.id(1, 1), today, class) picture
    where today between first and last and (number + (today - date '2000-01-01') * 5) % 12 > 0
    order by clock, number;

    insert into public.student_absences (school_id, student_id, date, created_at)
    select pg_temp.id(1, 1), student, today, today + time '10:00'
    from stay
    where today between first and last and (number + (today - date '2000-01-01') * 5) % 12 = 0;
  end loop;
end $$;

insert into storage.objects (bucket_id, name, version, metadata)
select distinct 'gallery', name, 'bench', '{}'::jsonb
from public.pe_daily_records, unnest(photo_urls || photo_url) name where record_type = 'photo';

-- Each teacher sends a Moment a day; they last a month.
insert into private.moments (id, school_id, author_id, duration_ms, width, height, video_bytes, thumb_bytes,
                             reserved_at, ready_at, expires_at)
select md5(day || ' ' || class)::uuid, pg_temp.id(1, 1), pg_temp.id(4, 10 + class), 9000, 720, 1280, 1000000, 9000,
       sent, sent, sent + interval '30 days'
from period, generate_series(greatest(first, last - 29), last, interval '1 day') day,
     (select distinct class from stay where here) classes,
     lateral (select day + time '11:00' + class * interval '1 minute') moment (sent)
where extract(isodow from day) < 6;
insert into private.moment_students (moment_id, student_id)
select m.id, s.student from private.moments m join stay s on s.here and m.author_id = pg_temp.id(4, 10 + s.class);

-- Parents are told of each arrival and departure, and look at it within three days.
insert into public.notifications (school_id, user_id, kind, details, module, is_read, entity_type, entity_id,
                                  notification_type, created_at)
select r.school_id, pg_temp.id(4, 1000 + s.number), 'arrival',
       jsonb_build_object('name', 'Enfant ' || s.number, 'time', r.time), 'pointage',
       r.record_type = 'checkin' or r.date < period.last - 3, 'attendance', r.student_id, 'attendance:' || r.date, r.created_at
from period, public.pe_daily_records r join stay s on s.student = r.student_id
where record_type in ('checkin', 'checkout')
order by r.created_at;

-- A family and its teacher write to each other once a week, and to the direction once in two months.
insert into public.private_messages (school_id, sender_id, recipient_id, body, is_read, created_at)
select pg_temp.id(1, 1), case when week % 2 = 0 then parent else school end,
       case when week % 2 = 0 then school else parent end, 'Un message de quelques mots, comme on en écrit', true,
       first + 7 * week + time '18:00' + number * interval '1 second'
from stay, generate_series(0, (last - first) / 7) week,
     lateral (select pg_temp.id(4, 1000 + number), pg_temp.id(4, case when week % 9 = 0 then 1 else 10 + class end))
       side (parent, school)
order by week, number;

-- One invoice a month, all paid but a third of the latest.
insert into public.invoices (school_id, school_year_id, family_id, student_id, invoice_number, total_mad, status, period,
                             due_date, created_at)
select pg_temp.id(1, 1), pg_temp.id(2, 1), pg_temp.id(6, number), student,
       to_char(month, 'YYYYMM-') || number, 1800,
       case when month > period.last - 45 and number % 3 = 0 then 'en_retard' else 'paye' end,
       to_char(month, 'YYYY-MM'), month::date + 9, month + number * interval '1 second'
from period, stay, generate_series(date_trunc('month', stay.first), stay.last, interval '1 month') month
order by month, number;
insert into public.payments (school_id, invoice_id, family_id, amount_mad, method, status, payment_date, created_at)
select school_id, id, family_id, total_mad, 'especes', 'confirme', due_date, created_at + interval '9 days'
from public.invoices where status = 'paye' order by created_at;

-- Two announcements a week.
insert into public.announcements (school_id, author_id, title, body, is_published, published_at, created_at)
select pg_temp.id(1, 1), pg_temp.id(4, 1), 'Une annonce', 'Ce que l''école fait cette semaine.', true, day, day
from period, generate_series(first, last, interval '84 hours') day;

reset session_replication_role;
drop table stay, person;
