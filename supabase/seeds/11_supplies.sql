insert into public.supply_item_types (school_id, label, icon, color, sort_order, is_active)
select pg_temp.id(1, 1), label, icon, color, place, label <> 'Bottes de pluie'
from (values
  (1, 'Couches', 'cube-outline', '#007AFF'),
  (2, 'Lingettes', 'water-outline', '#5AC8FA'),
  (3, 'Lait infantile', 'cafe-outline', '#FF9500'),
  (4, 'Change complet', 'shirt-outline', '#AF52DE'),
  (5, 'Crème de change', 'medical-outline', '#FF2D55'),
  (6, 'Doudou', 'heart-outline', '#FF3B30'),
  (7, 'Casquette', 'sunny-outline', '#FFCC00'),
  (8, 'Gâteau d''anniversaire', 'ice-cream-outline', '#34C759'),
  (9, 'Bottes de pluie', 'umbrella-outline', '#5856D6')
) item (place, label, icon, color);

create temporary table wanted (
  author integer, item text, quantity text, notes text, urgent boolean, due date, child integer, class integer,
  status text, ago integer, clock text
);
insert into wanted values
  (5, 'Couches', '2', 'Taille 4. Il n''en reste que trois.', true, pg_temp.ahead(1), 2, null, 'pending', 0, '08:20'),
  (4, 'Casquette', null, 'Pour la sortie à la ferme, marquée à son nom.', false, pg_temp.ahead(7), null, 3, 'pending', 1, '16:30'),
  (4, 'Change complet', null, 'Le pantalon de rechange est devenu trop petit.', false, pg_temp.ahead(3), 1, null, 'acknowledged', 2, '15:10'),
  (5, 'Lingettes', '3', null, false, pg_temp.ahead(4), null, 1, 'pending', 2, '11:45'),
  (8, 'Gâteau d''anniversaire', null, 'Sans fruits à coque, s''il vous plaît.', false, pg_temp.ahead(5), 3, null, 'pending', 1, '12:15'),
  (5, 'Lait infantile', null, null, true, pg_temp.at(3, '12:00')::date, 5, null, 'resolved', 4, '09:05'),
  (8, 'Une boîte à chaussures vide', null, 'Pour fabriquer nos petits théâtres.', false, pg_temp.at(8, '12:00')::date, null, 5, 'resolved', 13, '10:20'),
  (6, 'Crème de change', null, null, false, null, 14, null, 'resolved', 9, '14:40'),
  (4, 'Doudou', null, 'Retrouvé dans le casier.', false, null, 1, null, 'cancelled', 15, '13:00');
create function pg_temp.ask(today boolean) returns void language sql as $$
  insert into public.supply_requests (
    school_id, reported_by, item_type_id, item_label_snapshot, item_icon_snapshot, qty_label, notes, is_urgent, due_date,
    student_id, class_id, status, acknowledged_at, resolved_at, created_at
  )
  select pg_temp.id(1, 1), pg_temp.id(4, author), t.id, item, coalesce(t.icon, 'ellipsis-horizontal'), quantity, notes,
         urgent, due, pg_temp.id(7, child), pg_temp.id(3, class), w.status,
         case when w.status in ('acknowledged', 'resolved') then asked + interval '3 hours' end,
         case w.status when 'resolved' then asked + interval '1 day' end, asked
  from wanted w
  left join public.supply_item_types t on t.school_id = pg_temp.id(1, 1) and t.label = item,
       lateral (select pg_temp.at(ago, clock)) m (asked)
  where (ago = 0) = today
$$;
alter table public.supply_requests disable trigger supply_requests_tell;
select pg_temp.ask(false);
alter table public.supply_requests enable trigger supply_requests_tell;
select pg_temp.ask(true);

-- Two families have answered for a whole class, one of them for good.
insert into public.supply_request_marks (request_id, family_id, status)
select id, pg_temp.id(6, family), answer
from public.supply_requests, (values (14, 'resolved'), (15, 'acknowledged')) mark (family, answer)
where class_id = pg_temp.id(3, 3);
update public.supply_requests set brought = 1 where class_id = pg_temp.id(3, 3);

drop table wanted;
