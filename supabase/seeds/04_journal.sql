-- Five weeks of the demo school's days, and this morning. Nothing here is random: the same child has the same day at
-- the same distance from today. Today counts as a school day even on a weekend.
create function pg_temp.dice(child integer, ago integer, throw integer) returns integer language sql immutable as $$
  select (hashint8(child * 1000003::bigint + ago * 7919 + throw * 104729) & 2147483647) % 100
$$;
create function pg_temp.clock(minutes integer) returns text language sql immutable as $$
  select lpad((minutes / 60)::text, 2, '0') || ':' || lpad((minutes % 60)::text, 2, '0')
$$;

-- `ago` counts school days, 0 is today. Stays for the other seed files.
create temporary table school_day as
select day::date, (row_number() over (order by day desc) - 1)::integer as ago
from private.school_today(pg_temp.id(1, 1)) today, generate_series(today - 34, today, interval '1 day') day
where extract(isodow from day) < 6 or day = today;

-- Every child on every day: whether it came, when, and who noted it.
create temporary table child_day as
select number, s.id as student, class, day, ago,
       case class when 1 then 5 when 2 then 6 when 3 then 4 when 4 then 7 when 5 then 8 else 9 end as teacher,
       pg_temp.dice(number, ago, 1) >= 6 as came,
       475 + pg_temp.dice(number, ago, 2) * 70 / 100 as arrival,
       990 + pg_temp.dice(number, ago, 3) * 85 / 100 as departure
from generate_series(1, 40) number
join public.students s on s.id = pg_temp.id(7, number)
cross join lateral (select class from generate_series(1, 6) class where pg_temp.id(3, class) = s.class_id) c
cross join school_day;
-- This morning: two are absent, a few still expected, and both children of parent@ecole.test are here.
update child_day set came = number not in (9, 20, 13, 26, 31, 38, 40), arrival = 478 + number * 7 % 62 where ago = 0;

create temporary table entry as
select * from public.pe_daily_records limit 0;
alter table entry alter id set default gen_random_uuid(), alter school_id set default pg_temp.id(1, 1),
  alter is_staff_only set default false, alter notify_parent set default false, add teacher integer, add ago integer,
  add clock integer, alter school_id drop not null, alter recorded_by drop not null, alter created_at drop not null;

insert into entry (student_id, teacher, date, ago, clock, record_type)
select student, teacher, day, ago, arrival, 'checkin' from child_day where came;
insert into entry (student_id, teacher, date, ago, clock, record_type, observation)
select student, teacher, day, ago, departure, 'checkout',
       (array['maman', 'maman', 'maman', 'papa', 'papa', 'autre'])[pg_temp.dice(number, ago, 4) % 6 + 1]
from child_day where came and ago > 0;

-- Bottles of the youngest, lunch with its three courses, and the afternoon snack.
insert into entry (student_id, teacher, date, ago, clock, record_type, meal_type, quantity, meal_detail)
select student, teacher, day, ago, time + number % 4 * 5, 'meal', 'biberon_infantile',
       (150 + pg_temp.dice(number, ago, time) % 3 * 50) || 'ml',
       (array['bien', 'bien', 'bien', 'moyen'])[pg_temp.dice(number, ago, time) % 4 + 1]
from child_day, (values (565), (925)) feed (time)
where came and class = 1 and (ago > 0 or time < 600);
insert into entry (student_id, teacher, date, ago, clock, record_type, meal_type, meal_detail, observation)
select student, teacher, day, ago, 730 + class * 3, 'meal', 'dejeuner',
       (select string_agg((array['bien', 'bien', 'bien', 'bien', 'moyen', 'peu', 'bien', 'refuse'])
                          [pg_temp.dice(number, ago, 10 + course) % 8 + 1], '/') from generate_series(1, 3) course),
       case when pg_temp.dice(number, ago, 14) < 6 then 'A repris du dessert' end
from child_day where came and ago > 0;
insert into entry (student_id, teacher, date, ago, clock, record_type, meal_type, meal_detail)
select student, teacher, day, ago, 955 + class * 2, 'meal', 'gouter',
       (array['bien', 'bien', 'bien', 'moyen', 'peu'])[pg_temp.dice(number, ago, 15) % 5 + 1]
from child_day where came and ago > 0 and class > 1;

insert into entry (student_id, teacher, date, ago, clock, record_type, nap_start, nap_end, nap_quality)
select student, teacher, day, ago, start, 'nap', pg_temp.clock(start),
       pg_temp.clock(start + 45 + pg_temp.dice(number, ago, 21) * 70 / 100),
       (array['paisible', 'paisible', 'paisible', 'agite', 'paisible', 'pleurs'])[pg_temp.dice(number, ago, 22) % 6 + 1]
from child_day, lateral (select 775 + pg_temp.dice(number, ago, 20) % 25) n (start)
where came and ago > 0 and class < 5;
-- Two of the youngest are asleep right now.
insert into entry (student_id, teacher, date, ago, clock, record_type, nap_start)
select student, teacher, day, ago, 590 + number, 'nap', pg_temp.clock(590 + number)
from child_day where ago = 0 and number in (4, 8);

insert into entry (student_id, teacher, date, ago, clock, record_type, diaper_type, observation)
select student, teacher, day, ago, time + number % 5 * 4, 'diaper',
       (array['sale', 'propre', 'selles', 'sale'])[pg_temp.dice(number, ago, time) % 4 + 1],
       case when pg_temp.dice(number, ago, time + 1) < 30 then 'creme' else 'rien' end
from child_day, (values (575), (690), (890)) change (time)
where came and class < 3 and (ago > 0 or time < 600);

insert into entry (student_id, teacher, date, ago, clock, record_type, mood, observation)
select student, teacher, day, ago, 545 + class * 4, 'mood',
       (array['content', 'tres-content', 'content', 'neutre', 'tres-content', 'grognon', 'content', 'triste'])
       [case ago when 0 then number % 5 else pg_temp.dice(number, ago, 30) % 8 end + 1],
       case when pg_temp.dice(number, ago, 31) < 25 then 'Joue avec ses amis' end
from child_day where came and (ago = 0 and number % 2 = 1 or pg_temp.dice(number, ago, 32) < 70);

-- A class does one thing together each morning; some mornings there are pictures of it.
create temporary table workshop (place integer, domain text, description text, picture text, caption text);
insert into workshop values
  (0, 'peinture', 'Peinture au chevalet : chacun son arc-en-ciel', 'peinture', 'Nos artistes au chevalet'),
  (1, 'motricite', 'Tours de cubes, à deux puis chacun la sienne', 'cubes', 'Plus haut, encore plus haut !'),
  (2, 'lecture', 'Histoire du petit hérisson, puis chacun raconte', 'conte', 'L''heure du conte'),
  (3, 'eveil-musical', 'Tambourin, maracas et comptines en arabe', 'musique', 'Un vrai petit orchestre'),
  (4, 'sortie', 'Arrosage des fleurs du jardin', 'jardin', 'Les jardiniers de la classe'),
  (5, 'autre', 'Pâte à modeler : animaux et formes', 'pate', 'Les mains dans la pâte'),
  (6, 'jeu-libre', 'Jeu libre dans la cour', null, null);
insert into entry (student_id, teacher, date, ago, clock, record_type, activity_domain, activity_description)
select student, teacher, day, ago, 600 + class * 3, 'activity', domain, description
from child_day join workshop on place = (class * 3 + ago) % 7 where came;
insert into entry (student_id, teacher, date, ago, clock, record_type, photo_url, photo_urls, photo_caption)
select student, teacher, day, ago, 625 + class * 3, 'photo', pictures[1],
       case when cardinality(pictures) > 1 then pictures end, caption
from child_day join workshop on place = (class * 3 + ago) % 7,
     lateral (select array(select pg_temp.id(1, 1) || '/photos/journal_' || name || '.jpg'
                           from unnest(array[picture, case when (class + ago) % 4 = 1 then 'repas' end]) name
                           where name is not null)) p (pictures)
where came and picture is not null and (ago = 0 and class in (1, 3) or ago > 0 and (class + ago) % 3 = 0);
insert into entry (student_id, teacher, date, ago, clock, record_type, photo_url, photo_caption)
select student, teacher, day, ago, 800, 'photo', pg_temp.id(1, 1) || '/photos/journal_sieste.jpg', 'Chut, on dort'
from child_day where came and class = 1 and ago in (1, 6, 13);

insert into entry (student_id, teacher, date, ago, clock, record_type, activity_domain, observation, is_staff_only)
select student, teacher, day, ago, 670, 'observation', domain, observation, staff_only
from child_day join (values
  (0, 'developpement', 'Compte jusqu''à dix sans aide.', false),
  (1, 'comportement', 'A consolé un camarade qui pleurait.', false),
  (2, 'developpement', 'Met ses chaussures sans aide pour la première fois.', false),
  (3, 'sommeil', 'S''endort plus vite depuis que le doudou reste près du lit.', false),
  (4, 'alimentation', 'Goûte tous les légumes quand la classe les a épluchés.', false),
  (5, 'comportement', 'Séparation difficile ce matin : à reprendre en réunion d''équipe.', true),
  (6, 'developpement', 'Langage à suivre, en parler à la directrice avant les parents.', true)
) note (place, domain, observation, staff_only) on place = (number + ago) % 7
where came and ago > 0 and pg_temp.dice(number, ago, 40) < 9;

insert into entry (student_id, teacher, date, ago, clock, record_type, observation, incident_location, incident_action,
                   notify_parent)
select student, teacher, day, ago, time, 'incident', what, place, action, true
from child_day join (values
  (1, 8, 1010, 'Chute en courant, genou écorché', 'Cour', 'Nettoyé à l''eau et au savon, pansement'),
  (11, 3, 640, 'Petite morsure au bras par un camarade', 'Salle de jeux', 'Froid pendant dix minutes, pas de marque'),
  (17, 14, 985, 'Bosse au front contre la table', 'Classe', 'Poche froide, surveillé jusqu''au départ'),
  (33, 5, 660, 'Saignement de nez', 'Classe', 'Arrêté en cinq minutes')
) incident (child, days, time, what, place, action) on child = number and days = ago
where came;

update entry set recorded_by = pg_temp.id(4, teacher), time = pg_temp.clock(clock), created_at =
  case ago when 0 then now() - make_interval(mins => 700 - clock)
           else (date + make_interval(mins => clock)) at time zone 'Africa/Casablanca' end
  + right(student_id::text, 3)::integer * interval '1 ms';
alter table entry drop teacher, drop ago, drop clock;

-- The past tells nobody; today's arrivals reach the families as they would in life.
alter table public.pe_daily_records disable trigger pe_daily_records_tell;
insert into public.pe_daily_records select * from entry where date < (select max(day) from school_day);
alter table public.pe_daily_records enable trigger pe_daily_records_tell;
insert into public.pe_daily_records
select * from entry where date = (select max(day) from school_day) order by created_at;

-- Albums are number 1 to 5 of kind 80000000; a picture without its folder is the album's own.
create temporary table album (
  number integer, title text, category text, author integer, class integer, child integer, days integer, pictures text[]
);
insert into album values
  (1, 'Anniversaires du mois', 'officiel', 1, null, null, 4, '{anniversaire,photos/journal_musique}'),
  (2, 'Sortie au parc', 'classe', 4, 3, null, 9, '{toboggan,cerf-volant,bulles}'),
  (3, 'Jeux d''eau', 'classe', 5, 1, null, 16, '{eau}'),
  (4, 'Nos ateliers', 'officiel', 1, null, null, 21,
   '{photos/journal_peinture,photos/journal_cubes,photos/journal_jardin,photos/journal_conte,photos/journal_pate,
     photos/journal_repas}'),
  (5, 'Les progrès de Lina', 'prive', 4, null, 1, 2, '{photos/journal_peinture,photos/portrait_g01}');
update album set pictures = array(
  select concat_ws('/', pg_temp.id(1, 1),
                   case when picture not like 'photos/%' then 'albums/' || pg_temp.id(8, number) end, picture || '.jpg')
  from unnest(pictures) with ordinality p (picture, place) order by place);
insert into public.albums (id, school_id, title, category, created_by, is_published, class_id, student_id,
                           cover_photo_url, created_at)
select pg_temp.id(8, number), pg_temp.id(1, 1), title, category, pg_temp.id(4, author), category <> 'prive',
       pg_temp.id(3, class), pg_temp.id(7, child), pictures[1], now() - make_interval(days => days)
from album;
insert into public.photos (school_id, album_id, uploaded_by, url, created_at)
select pg_temp.id(1, 1), pg_temp.id(8, number), pg_temp.id(4, author), picture,
       now() - make_interval(days => days, secs => -place)
from album, unnest(pictures) with ordinality p (picture, place);

drop table entry, workshop, album;
