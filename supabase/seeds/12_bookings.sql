-- Menus of this week and the next, childcare slots, and who has booked. Parents book whole weeks too; the direction
-- answers childcare requests itself.
update public.school_config
set cantine_week_enabled = true, cantine_week_price = 130, garde_auto_confirm = false
where school_id = pg_temp.id(1, 1);

insert into public.menus (school_id, date, starter, main_course, side, dessert, drink, gouter, week_number, is_published,
                          updated_at)
select pg_temp.id(1, 1), date, starter, main_course, side, dessert, 'Eau', gouter,
       -- As the app counts: from Sunday to Saturday, week 1 holds the 1st of January.
       (extract(doy from date)::integer - 1 + extract(dow from date_trunc('year', date))::integer) / 7 + 1, true, now()
from (values
  (0, 'Carottes râpées à l''orange', 'Tajine de poulet aux olives', 'Semoule', 'Yaourt', 'Pain, fromage et pomme'),
  (1, 'Soupe de légumes', 'Boulettes de kefta', 'Purée de pommes de terre', 'Banane', 'Msemen au miel'),
  (2, 'Salade de concombre', 'Filet de merlan au four', 'Riz aux petits légumes', 'Compote de pommes', 'Lait et biscuits'),
  (3, 'Taktouka', 'Lentilles à la marocaine', 'Œuf dur', 'Orange à la cannelle', 'Pain et confiture d''abricot'),
  (4, null, 'Couscous aux sept légumes', 'Poulet', 'Raisin', 'Yaourt et amandes en poudre'),
  (7, 'Betteraves', 'Gratin de courgettes au poulet', 'Riz', 'Poire', 'Harcha et fromage frais'),
  (8, 'Harira', 'Escalope de dinde', 'Haricots verts', 'Yaourt', 'Pain, beurre et dattes'),
  (9, 'Salade de tomates', 'Pâtes à la bolognaise', null, 'Clémentines', 'Crêpe et lait'),
  (10, 'Zaalouk', 'Tajine de poisson', 'Pommes de terre', 'Compote de poires', 'Pain et fromage'),
  (11, null, 'Couscous tfaya', 'Bœuf', 'Melon', 'Gâteau au yaourt')
) menu (day, starter, main_course, side, dessert, gouter)
cross join lateral (
  select date_trunc('week', private.school_today(pg_temp.id(1, 1)))::date + day
) d (date);

insert into public.cantine_menu_images (school_id, week_start, image_url, uploaded_by, updated_at)
select pg_temp.id(1, 1), date_trunc('week', private.school_today(pg_temp.id(1, 1))),
       pg_temp.id(1, 1) || '/menu-de-la-semaine.jpg', pg_temp.id(4, 1), now();

insert into public.garde_slots (school_id, name, day_of_week, start_time, end_time, capacity, price, is_active) values
  (pg_temp.id(1, 1), 'Accueil du matin', null, '07:15', '08:00', 12, 25, true),
  (pg_temp.id(1, 1), 'Garde du soir', null, '16:30', '18:30', 8, 50, true),
  (pg_temp.id(1, 1), 'Atelier du mercredi', 3, '14:00', '16:30', 10, 80, true),
  (pg_temp.id(1, 1), 'Garde tardive', null, '18:30', '19:30', 5, 60, false),
  (pg_temp.id(1, 2), null, null, '16:00', '18:00', 20, 50, true);

-- `place` counts weekdays from today on (0 on a weekday is today), below 0 those before it.
create temporary table weekday as
select day::date as date, row_number() over (order by day) - count(*) filter (where day < today) over () - 1 as place
from private.school_today(pg_temp.id(1, 1)) today, generate_series(today - 10, today + 14, interval '1 day') day
where extract(isodow from day) < 6;

-- The evening is nearly full today; whoever asked last still waits for an answer.
insert into public.garde_reservations (school_id, student_id, family_id, garde_slot_id, date, reserved_by, start_time,
                                       end_time, price, status, created_at)
select s.school_id, s.id, s.family_id, slot.id, date, coalesce(f.parent_user_id, pg_temp.id(4, 1)),
       slot.start_time, slot.end_time, slot.price, 'en_attente', now() - make_interval(hours => 30 - number)
from (values
  (2, -2, 'Garde du soir'), (3, -4, 'Garde du soir'),
  (4, 0, 'Garde du soir'), (6, 0, 'Garde du soir'), (9, 0, 'Garde du soir'), (11, 0, 'Garde du soir'),
  (17, 0, 'Garde du soir'), (21, 0, 'Garde du soir'), (28, 0, 'Garde du soir'),
  (13, 0, 'Accueil du matin'), (24, 0, 'Accueil du matin'),
  (2, 2, 'Garde du soir'), (3, 1, 'Garde du soir'), (10, 1, 'Garde du soir'), (16, 1, 'Accueil du matin')
) booking (number, day, slot_name)
join public.students s on s.id = pg_temp.id(7, number)
join public.families f on f.id = s.family_id
join public.garde_slots slot on slot.school_id = s.school_id and slot.name = slot_name
join weekday on place = day;
select private.confirm_garde(id) from public.garde_reservations
where student_id not in (pg_temp.id(7, 28), pg_temp.id(7, 16))
  and (student_id <> pg_temp.id(7, 2) or date < private.school_today(school_id));

insert into public.meal_reservations (school_id, student_id, family_id, date, reserved_by, price, status)
select s.school_id, s.id, s.family_id, date, coalesce(f.parent_user_id, pg_temp.id(4, 2)), 30, 'en_attente'
from (values (2, -3), (2, 0), (2, 3), (3, -1), (4, 0), (8, 0), (12, 0), (20, 1), (24, 1)) booking (number, day)
join public.students s on s.id = pg_temp.id(7, number)
join public.families f on f.id = s.family_id
join weekday on place = day;
select private.confirm_meal(id, 'especes') from public.meal_reservations where student_id <> pg_temp.id(7, 24);

-- Rayan eats at school all next week.
with week as (
  insert into public.meal_week_bookings (school_id, student_id, family_id, week_start, days, price, status, reserved_by)
  select pg_temp.id(1, 1), pg_temp.id(7, 3), pg_temp.id(6, 2), min(date), array_agg(date order by date), 130,
         'en_attente', pg_temp.id(4, 102)
  from weekday
  where date_trunc('week', date) = date_trunc('week', private.school_today(pg_temp.id(1, 1))) + interval '1 week'
  returning *
)
insert into public.meal_reservations (school_id, student_id, family_id, date, reserved_by, reservation_type, status,
                                      week_booking_id)
select school_id, student_id, family_id, unnest(days), reserved_by, 'semaine', 'en_attente', id from week;
select private.confirm_week(id) from public.meal_week_bookings;

drop table weekday;
