-- Two demo schools, dated relative to the day they are loaded. Everybody signs in with "Ecole2027".
--
-- The ids tell what they are, so that the files in seeds/ can name them: KIND-0000-4000-8000-NUMBER.
--   10000000  schools    1 the demo school, 2 a small one beside it
--   20000000  years      1, 2 the present ones, 11 the past and 12 the next of school 1
--   30000000  classes    1 Les Coccinelles, 2 Les Papillons (Crèche), 3 PS A, 4 PS B, 5 MS, 6 GS; 201 in school 2
--   40000000  users      1 directrice@ecole.test, 2 secretaire@, 3 comptable@, 4 enseignante@ (class 3 only),
--                        5 educatrice@ (every class), 6–11 more staff; 201 directrice@autre.test;
--                        100 + n the parent of family n: 101 parent@ecole.test, 102 parent2@ecole.test,
--                        301 parent@autre.test
--   50000000  sign-in accounts, with the number of their user
--   60000000  families   1–34, of which 1–24 have a parent account; 201 in school 2
--   70000000  children
--   80000000  albums
--   90000000  pickup authorisations
create function pg_temp.id(kind integer, number integer) returns uuid language sql immutable as $$
  select (kind || '0000000-0000-4000-8000-' || lpad(number::text, 12, '0'))::uuid
$$;
-- The nth weekday before today; today's rows are never ahead of the clock.
create function pg_temp.at(ago integer, clock text) returns timestamptz language sql stable as $$
  select least((day::date + clock::time) at time zone 'Africa/Casablanca', now() - interval '3 minutes')
  from private.school_today(pg_temp.id(1, 1)) today, generate_series(today - 90, today, interval '1 day') day
  where extract(isodow from day) < 6 or day = today
  order by day desc offset ago limit 1
$$;
-- The first weekday at least so many days ahead, and how people write it.
create function pg_temp.ahead(days integer) returns date language sql stable as $$
  select day::date
  from private.school_today(pg_temp.id(1, 1)) today, generate_series(today + days, today + days + 2, interval '1 day') day
  where extract(isodow from day) < 6
  order by day limit 1
$$;
create function pg_temp.in_words(day date) returns text language sql immutable as $$
  select concat_ws(' ',
    (array['lundi', 'mardi', 'mercredi', 'jeudi', 'vendredi', 'samedi', 'dimanche'])[extract(isodow from day)],
    case extract(day from day) when 1 then '1er' else extract(day from day)::text end,
    (array['janvier', 'février', 'mars', 'avril', 'mai', 'juin', 'juillet', 'août', 'septembre', 'octobre', 'novembre',
           'décembre'])[extract(month from day)])
$$;

insert into public.schools (id, name, address, city, phone, email, ice, if_fiscal, patente, rc, cnss) values
  (pg_temp.id(1, 1), 'Crèche Les Petits Jasmins', '14, rue des Orangers, Maârif', 'Casablanca', '0522987610',
   'contact@ecole.test', '002145987000063', '45871236', '35789412', '412587', '7896541'),
  (pg_temp.id(1, 2), 'Crèche Arc-en-ciel', '3, avenue Atlas, Agdal', 'Rabat', '0537681245',
   'contact@autre.test', null, null, null, null, null);

-- Said here although it is the default: the backend of a developer's machine reads its own clock in the place of this
-- name, wherever it stands in these files.
update public.school_config set timezone = 'Africa/Casablanca';
update public.school_config
set bank_name = 'Banque de démonstration',
    bank_rib = '000 780 0001234567890123 45',
    bank_account_holder = 'Crèche Les Petits Jasmins',
    school_lat = 33.584312,
    school_lng = -7.634518,
    contract_paiement_text = 'Les frais de scolarité sont dus avant le 5 de chaque mois.',
    contract_image_text = 'L''école peut photographier l''enfant pour le journal réservé à sa famille.',
    contract_parents_text = 'Les parents signalent toute absence avant 9 h et tout changement de santé.',
    reglement_interieur_text = 'L''école accueille les enfants du lundi au vendredi, de 8 h à 18 h.'
where school_id = pg_temp.id(1, 1);

-- A school year runs from September to July; the present one covers two months before and after today on any day.
insert into public.school_years (id, school_id, name, start_date, end_date, status)
select pg_temp.id(2, number), pg_temp.id(1, school), autumn || '-' || autumn + 1,
       least(make_date(autumn, 9, 1), case status when 'active' then date_trunc('month', current_date - 60)::date end),
       greatest(make_date(autumn + 1, 7, 31), case status when 'active' then current_date + 60 end), status
from (values (11, 1, -1, 'closed'), (1, 1, 0, 'active'), (2, 2, 0, 'active'), (12, 1, 1, 'draft'))
       year (number, school, ahead, status),
     cast(ahead + extract(year from current_date - interval '8 months') as integer) autumn;

insert into public.classes (id, school_id, school_year_id, level_id, name, capacity)
select pg_temp.id(3, number), l.school_id, pg_temp.id(2, school), l.id, class.name, capacity
from (values
  (1, 1, 'Crèche', 'Les Coccinelles', 10),
  (2, 1, 'Crèche', 'Les Papillons', 10),
  (3, 1, 'PS', 'PS A', 15),
  (4, 1, 'PS', 'PS B', 15),
  (5, 1, 'MS', 'MS', 18),
  (6, 1, 'GS', 'GS', 18),
  (201, 2, 'PS', 'Les Étoiles', 12)
) class (number, school, level, name, capacity)
join public.levels l on l.school_id = pg_temp.id(1, school) and l.name = class.level;

create temporary table family as
select number, case when number < 200 then 1 else 2 end as school, father, mother, phone, address
from (values
  (1, 'Omar El Idrissi', 'Salma Bennani', '0661204518', '27, rue Ibn Batouta, Maârif'),
  (2, 'Mehdi Chaoui', 'Leïla Amrani', '0662317840', '8, boulevard Ghandi'),
  (3, 'Rachid Ouali', 'Fatima Zahra Ouali', '0663458127', '45, rue Jean Jaurès, Gauthier'),
  (4, 'Anas Skalli', 'Meryem Skalli', '0664891230', '12, rue des Hôpitaux'),
  (5, 'Hicham Mansouri', 'Asmaa Rami', '0665127893', '3, allée des Mimosas, Aïn Diab'),
  (6, 'Youssef Zniber', 'Houda Zniber', '0666239014', '61, boulevard Zerktouni'),
  (7, 'Khalid Bouzidi', 'Nawal Bouzidi', '0667340125', '19, rue Abou Inane, Maârif'),
  (8, 'Amine Fassi Fihri', 'Kenza Fassi Fihri', '0668451236', '5, rue de la Mer Noire'),
  (9, 'Samir Haddad', 'Ilham Haddad', '0669562347', '33, boulevard Bir Anzarane'),
  (10, 'Driss Lamrani', 'Sanaa Lamrani', '0670673458', '22, rue Socrate, Maârif'),
  (11, 'Adil Cherkaoui', 'Btissam Cherkaoui', '0671784569', '9, rue Al Banafsaj, Oasis'),
  (12, 'Nabil Sabri', 'Rajae Sabri', '0672895670', '14, rue Ahmed El Mokri'),
  (13, 'Tarik Benkirane', 'Soukaina Benkirane', '0673906781', '77, boulevard d''Anfa'),
  (14, 'Mourad Jettou', 'Hanane Jettou', '0674017892', '6, rue Taha Hussein, Gauthier'),
  (15, null, 'Wafaa Guessous', '0675128903', '31, rue Annaba'),
  (16, 'Othmane Belhaj', 'Chaimae Belhaj', '0676239014', '18, rue du Vignemale'),
  (17, 'Reda Squalli', 'Oumaima Squalli', '0677340126', '52, boulevard Abdelmoumen'),
  (18, 'Ismail Daoudi', 'Nisrine Daoudi', '0678451237', '4, rue Ibn Sina, Hay Hassani'),
  (19, 'Jamal Regragui', 'Latifa Regragui', '0679562348', '29, rue Oued Ziz'),
  (20, 'Hamza Benchekroun', 'Yasmine Benchekroun', '0660673459', '11, rue Normandie'),
  (21, 'Abdellah Marrakchi', 'Zohra Marrakchi', '0661784560', '38, boulevard Yacoub El Mansour'),
  (22, 'Simon Azoulay', 'Rachel Azoulay', '0662895671', '7, rue Lusitania'),
  (23, 'Bilal Moutawakil', 'Safae Moutawakil', '0663906782', '16, rue Najib Mahfoud'),
  (24, 'Said Harrak', 'Karima Harrak', '0664017893', '24, rue Bachir Laalej'),
  (25, 'Fouad Touimi', 'Amal Touimi', '0665128904', '2, rue Mozart'),
  (26, 'Walid Bensouda', 'Rim Bensouda', '0666239015', '48, boulevard Moulay Youssef'),
  (27, 'Hassan Aït Lahcen', 'Malika Aït Lahcen', '0667340127', '13, rue Sebta, Derb Ghallef'),
  (28, 'Zakaria Slaoui', 'Dounia Slaoui', '0668451238', '35, rue de Rome'),
  (29, 'Aziz Kabbaj', null, '0669562349', '21, rue Chella'),
  (30, 'Marouane Drissi', 'Ibtissam Drissi', '0670673450', '10, rue Ali Abderrazak'),
  (31, 'Soufiane Hilali', 'Ghizlane Hilali', '0671784561', '59, boulevard Massira Al Khadra'),
  (32, 'Brahim Oukacha', 'Naïma Oukacha', '0672895672', '15, rue Stendhal'),
  (33, 'Ayoub Rahmouni', 'Sara Rahmouni', '0673906783', '42, rue El Kadi Ilyas'),
  (34, 'Mustapha Zerouali', 'Loubna Zerouali', '0674017894', '1, allée des Citronniers, Californie'),
  (201, 'Hakim Sbihi', 'Jihane Sbihi', '0675128905', '20, rue Oum Er-Rbia, Agdal')
) row (number, father, mother, phone, address);

create temporary table person (
  number integer, school integer, role text, civility text, first_name text, last_name text, email text, phone text,
  cin text, contract_type text, months_here integer, access_scope text, teaching_specialties text[]
);
insert into person values
  (1, 1, 'Directrice', 'Mme', 'Nadia', 'Benjelloun', 'directrice@ecole.test', '0661000101', 'BE451287', 'cdi', 74, 'all', null),
  (2, 1, 'Secrétaire', 'Mme', 'Samira', 'Alaoui', 'secretaire@ecole.test', '0661000102', 'BK320145', 'cdi', 51, 'all', null),
  (3, 1, 'Comptable', 'Mr', 'Karim', 'Tazi', 'comptable@ecole.test', '0661000103', 'BJ198456', 'cdi', 38, 'all', null),
  (4, 1, 'Enseignant', 'Mme', 'Salma', 'Berrada', 'enseignante@ecole.test', '0661000104', 'BH564123', 'cdi', 27, 'assigned', '{Français}'),
  (5, 1, 'Educatrice', 'Mme', 'Hajar', 'Lahlou', 'educatrice@ecole.test', '0661000105', 'BE778451', 'cdi', 40, 'all', null),
  (6, 1, 'Educatrice', 'Mme', 'Imane', 'Chraibi', 'imane.chraibi@ecole.test', '0661000106', 'BK845120', 'cdd', 5, 'assigned', null),
  (7, 1, 'Enseignant', 'Mme', 'Ghita', 'Sefrioui', 'ghita.sefrioui@ecole.test', '0661000107', 'BL230147', 'cdi', 17, 'assigned', '{Arabe}'),
  (8, 1, 'Enseignant', 'Mr', 'Younes', 'Kettani', 'younes.kettani@ecole.test', '0661000108', 'BB697412', 'cdi', 29, 'assigned', '{Français,Anglais}'),
  (9, 1, 'Enseignant', 'Mme', 'Loubna', 'Naciri', 'loubna.naciri@ecole.test', '0661000109', 'BJ417896', 'cdi', 63, 'assigned', '{Arabe,Français}'),
  (10, 1, 'Assistant(e)', 'Mme', 'Khadija', 'Ouazzani', 'khadija.ouazzani@ecole.test', '0661000110', 'BW102365', 'cdd', 15, 'all', null),
  (11, 1, 'Assistant(e)', 'Mme', 'Zineb', 'Filali', 'zineb.filali@ecole.test', '0661000111', 'BE963214', 'stagiaire', 3, 'assigned', null),
  (201, 2, 'Directrice', 'Mme', 'Amina', 'Kadiri', 'directrice@autre.test', '0661000201', null, 'cdi', 60, 'all', null);

-- The parent who signs in is the father in every third family, else the mother.
insert into person (number, school, role, civility, first_name, last_name, email, phone)
select 100 + number, school, 'Parent', civility, first_name, last_name,
       case number
         when 1 then 'parent@ecole.test'
         when 2 then 'parent2@ecole.test'
         when 201 then 'parent@autre.test'
         else 'famille' || number || '@ecole.test'
       end,
       phone
from family,
     lateral (select case when father is not null and number % 3 = 0 or mother is null then 'Mr' else 'Mme' end) c (civility),
     lateral (select case civility when 'Mr' then father else mother end) f (full_name),
     lateral (select split_part(full_name, ' ', 1), substr(full_name, strpos(full_name, ' ') + 1)) n (first_name, last_name)
where number <= 24 or number = 201;

insert into auth.users (
  instance_id, id, aud, role, email, encrypted_password, email_confirmed_at, confirmation_token, recovery_token,
  email_change_token_new, email_change, raw_app_meta_data, raw_user_meta_data, created_at, updated_at
)
select '00000000-0000-0000-0000-000000000000', pg_temp.id(5, number), 'authenticated', 'authenticated', email, hash,
       now(), '', '', '', '', '{"provider": "email", "providers": ["email"]}', '{}', now(), now()
from person, (select extensions.crypt('Ecole2027', extensions.gen_salt('bf')) as hash offset 0) password;

insert into auth.identities (provider_id, user_id, identity_data, provider, last_sign_in_at, created_at, updated_at)
select id, id, jsonb_build_object('sub', id, 'email', email, 'email_verified', true), 'email', now(), now(), now()
from auth.users where email in (select email from person);

insert into private.accounts (
  id, auth_id, school_id, role_id, first_name, last_name, email, phone, cin, contract_type, hire_date, civility,
  access_scope, teaching_specialties, created_at
)
select pg_temp.id(4, number), pg_temp.id(5, number), r.school_id, r.id, first_name, last_name, email, phone, cin,
       contract_type,
       -- Nobody of the staff came in the middle of the school year.
       case when months_here > 0 then least(current_date - make_interval(months => months_here), y.start_date) end,
       civility, access_scope, teaching_specialties,
       y.start_date - interval '2 months' + make_interval(mins => number)
from person
join public.roles r on r.school_id = pg_temp.id(1, school) and r.name = person.role
join public.school_years y on y.id = pg_temp.id(2, school)
order by number;

insert into public.families (
  id, school_id, father_name, mother_name, phone_primary, email, address, city, emergency_contact, emergency_phone,
  emergency_relation, parent_user_id
)
select pg_temp.id(6, f.number), pg_temp.id(1, f.school), father, mother, f.phone, p.email, address,
       case f.school when 1 then 'Casablanca' else 'Rabat' end,
       emergency.contact, '05222' || lpad((f.number * 1373 % 100000)::text, 5, '0'), emergency.relation,
       case when p.number is not null then pg_temp.id(4, p.number) end
from family f
left join person p on p.number = 100 + f.number and p.role = 'Parent'
join (values
  (0, 'Fatna Benslimane', 'Grand-mère'),
  (1, 'Ahmed Tahiri', 'Grand-père'),
  (2, 'Zineb Alami', 'Tante'),
  (3, 'Hassan Bakkali', 'Oncle')
) emergency (place, contact, relation) on place = f.number % 4;

insert into public.teacher_assignments (school_id, school_year_id, teacher_id, class_id, subject_id, is_main_teacher)
select s.school_id, pg_temp.id(2, 1), pg_temp.id(4, teacher), pg_temp.id(3, class), s.id, main
from (values
  (5, 1, true), (10, 1, false), (6, 2, true), (4, 3, true), (11, 3, false), (7, 4, true), (8, 5, true), (9, 6, true)
) assignment (teacher, class, main)
join public.subjects s on s.school_id = pg_temp.id(1, 1);

drop table family, person;
