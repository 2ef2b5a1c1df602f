-- Children: 1 and 2 are parent@ecole.test's, 3 is parent2@ecole.test's, 201 and 202 belong to the second school.
-- `photo` is a portrait in the gallery; about half of the children have one.
create temporary table child (
  number integer, family integer, class integer, first_name text, gender text, months integer, photo text, regime text
);
insert into child values
  (1, 1, 3, 'Lina', 'F', 42, 'g01', null),
  (2, 1, 1, 'Adam', 'M', 17, 'b08', null),
  (3, 2, 5, 'Rayan', 'M', 55, 'b01', 'végétarien'),
  (4, 3, 1, 'Jana', 'F', 14, null, null),
  (5, 4, 1, 'Ilyas', 'M', 19, 'b09', null),
  (6, 5, 1, 'Nour', 'F', 20, null, null),
  (7, 5, 4, 'Yasmine', 'F', 44, 'g06', null),
  (8, 6, 1, 'Sami', 'M', 12, null, null),
  (9, 7, 1, 'Ines', 'F', 21, null, null),
  (10, 8, 2, 'Ghali', 'M', 27, 'b04', null),
  (11, 9, 2, 'Maya', 'F', 30, 'g07', null),
  (12, 9, 6, 'Anir', 'M', 66, 'b02', null),
  (13, 10, 2, 'Zakaria', 'M', 25, null, null),
  (14, 11, 2, 'Sofia', 'F', 32, 'g03', 'sans lactose'),
  (15, 12, 2, 'Amir', 'M', 28, null, null),
  (16, 13, 2, 'Aya', 'F', 26, null, null),
  (17, 14, 3, 'Idris', 'M', 40, 'b07', null),
  (18, 14, 5, 'Selma', 'F', 57, 'g09', null),
  (19, 15, 3, 'Malak', 'F', 43, 'g05', null),
  (20, 16, 3, 'Haroun', 'M', 39, null, null),
  (21, 17, 3, 'Kenza', 'F', 45, null, null),
  (22, 18, 3, 'Nassim', 'M', 41, 'b06', null),
  (23, 19, 3, 'Rim', 'F', 38, null, null),
  (24, 20, 4, 'Ziad', 'M', 46, 'b10', null),
  (25, 20, 6, 'Lilia', 'F', 68, null, null),
  (26, 21, 4, 'Chama', 'F', 40, null, null),
  (27, 22, 4, 'Noah', 'M', 43, 'b03', null),
  (28, 23, 4, 'Hiba', 'F', 37, null, null),
  (29, 24, 4, 'Yahya', 'M', 45, null, null),
  (30, 25, 5, 'Dina', 'F', 52, 'g10', null),
  (31, 26, 5, 'Taha', 'M', 50, null, null),
  (32, 27, 5, 'Tiziri', 'F', 56, 'g02', null),
  (33, 27, 6, 'Massin', 'M', 70, null, null),
  (34, 28, 5, 'Ali', 'M', 53, 'b05', null),
  (35, 29, 5, 'Meriem', 'F', 51, null, null),
  (36, 30, 6, 'Ayman', 'M', 64, null, null),
  (37, 31, 6, 'Salma', 'F', 69, 'g08', null),
  (38, 32, 6, 'Bakr', 'M', 63, null, null),
  (39, 33, 6, 'Aïcha', 'F', 67, 'g04', null),
  (40, 34, 6, 'Hamza', 'M', 65, null, 'sans porc'),
  (201, 201, 201, 'Rania', 'F', 41, null, null),
  (202, 201, 201, 'Wassim', 'M', 44, null, null);

insert into public.students (
  id, school_id, school_year_id, family_id, class_id, first_name, last_name, birth_date, birth_place, nationality,
  photo_url, gender, status, day_mode, pe_profile, created_at
)
select pg_temp.id(7, c.number), f.school_id, k.school_year_id, f.id, k.id, c.first_name,
       substr(coalesce(father_name, mother_name), strpos(coalesce(father_name, mother_name), ' ') + 1),
       current_date - make_interval(months => months, days => c.number * 11 % 28), f.city, 'Marocaine',
       f.school_id || '/photos/portrait_' || photo || '.jpg', gender,
       case c.number when 36 then 'paiement_requis' else 'actif' end, case c.number when 7 then 'demi' end,
       jsonb_build_object(
         'alimentation', case when months < 18 then 'biberon' when months < 26 then 'mixte' else 'solide' end,
         'hygiene', case when months < 24 then 'couche' when months < 32 then 'transition' when months < 40 then 'pot'
                         else 'toilettes' end,
         'sieste', months < 56,
         'regime', regime,
         'profile_color', (array['#FF9500', '#34C759', '#007AFF', '#AF52DE', '#FF2D55', '#5AC8FA', '#5856D6', '#FF3B30'])
                          [c.number % 8 + 1]),
       -- Nobody joined in the middle of the school year.
       y.start_date - interval '2 months'
from child c
join public.families f on f.id = pg_temp.id(6, family)
join public.classes k on k.id = pg_temp.id(3, class)
join public.school_years y on y.id = k.school_year_id;

-- A few families have not filled the health form in yet.
insert into public.health_records (
  school_id, student_id, allergies, chronic_conditions, blood_type, doctor_name, doctor_phone, current_treatment,
  has_pai, pai_details, wears_glasses, notes, insurance_company, insurance_number, vaccinations
)
select s.school_id, s.id, allergies, conditions, (array['A+', 'O+', 'B+', 'O+', 'AB+', 'O-', 'A+', 'A-'])[number % 8 + 1],
       doctor.name, doctor.phone, treatment, pai is not null, pai, number in (22, 30), notes,
       case when number % 3 = 0 then 'Mutuelle Atlas' end, case when number % 3 = 0 then 'MA-' || 48210 + number * 37 end,
       vaccinations
from child
join public.students s on s.id = pg_temp.id(7, number)
left join (values
  (1, '{Arachides}'::text[], null::text[], null, 'Éviction totale des arachides. Antihistaminique dans la trousse de la classe, puis appeler le 15 et les parents.', null),
  (2, null, null, null, null, 'Dort avec son doudou lapin.'),
  (5, '{Protéines de lait de vache}', null, null, null, 'Son lait est dans le placard du biberon, à son nom.'),
  (12, null, '{Asthme}', 'Ventoline, 2 bouffées avec la chambre d''inhalation', 'Ventoline dans la trousse, à donner dès les premiers sifflements.', null),
  (14, '{Lactose}', null, null, null, null),
  (19, '{Œufs,Kiwi}', null, null, null, null),
  (24, null, '{Eczéma}', 'Crème émolliente après la sieste', null, null),
  (31, '{Pénicilline}', null, null, null, null),
  (39, null, '{Diabète de type 1}', 'Insuline', 'Glycémie avant le déjeuner et le goûter. Sucre dans la trousse. Protocole affiché en salle des maîtres.', null)
) special (child, allergies, conditions, treatment, pai, notes) on child = number
cross join lateral (
  select * from (values (0, 'Dr Amal Benomar', '0522254870'), (1, 'Dr Hicham Lahbabi', '0522361294'),
                        (2, 'Dr Sofia El Fassi', '0522487103')) list (place, name, phone) where place = number % 3
) doctor
cross join lateral (
  select jsonb_agg(jsonb_build_object('name', vaccine, 'date', due, 'status',
                                      case when due <= current_date then 'fait' else 'a_faire' end) order by due, vaccine)
  from (values ('BCG', 0), ('Pentavalent 1', 2), ('Pentavalent 2', 3), ('Pentavalent 3', 4), ('ROR 1', 9),
               ('ROR 2', 18), ('Rappel DTC', 18), ('Rappel DTC 2', 60)) calendar (vaccine, age),
       cast(s.birth_date + make_interval(months => age) as date) due
  where due < current_date + 365
) vaccines (vaccinations)
where number % 7 <> 0 or child is not null;

drop table child;
