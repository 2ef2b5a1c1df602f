-- What the demo accounts find in their bell, besides this morning's arrivals.
insert into public.notifications (school_id, user_id, title, body, module, action_url, is_urgent, is_read, created_at)
select pg_temp.id(1, 1), pg_temp.id(4, person), title, body, module, url, urgent, read, now() - make_interval(hours => hours)
from (values
  (101, 'Départ', 'Lina est parti(e) à 16:52', 'sortie', null, false, true, 19),
  (101, 'Départ', 'Adam est parti(e) à 16:55', 'sortie', null, false, true, 19),
  (101, 'Incident', 'Lina : Chute en courant, genou écorché',  'journal',
   (select '/(screens)/journal-detail?id=' || id from public.pe_daily_records
    where student_id = pg_temp.id(7, 1) and record_type = 'incident'), true, false, 270),
  (102, 'Départ', 'Rayan est parti(e) à 17:10', 'sortie', null, false, true, 19)
) notice (person, title, body, module, url, urgent, read, hours);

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

create temporary table message (
  sender integer, recipient integer, ago integer, clock text, body text, state text, photo text
);
insert into message (sender, recipient, ago, clock, body, state) values
  (101, 4, 9, '19:12', 'Bonsoir Maîtresse, Lina tousse un peu ce soir. Si elle a de la fièvre demain je la garde à la maison.', null),
  (4, 101, 9, '19:40', 'Bonsoir Madame, pas de souci. Prévenez-moi demain matin, et bon rétablissement à Lina !', null),
  (101, 4, 8, '07:35', 'Elle va mieux, hamdoullah. Je la dépose comme d''habitude.', null),
  (4, 101, 8, '07:52', 'Très bien, à tout à l''heure.', null),
  (4, 101, 3, '11:20', 'Lina a peint un arc-en-ciel ce matin, elle en était très fière.', null),
  (101, 4, 3, '12:48', 'Oh qu''il est beau ! Merci beaucoup, on va l''accrocher dans sa chambre.', null),
  (101, 4, 1, '18:05', 'Bonsoir, est-ce que Lina a fini son repas aujourd''hui ? Elle avait très faim à la sortie.', null),
  (4, 101, 1, '18:31', 'Elle a laissé les légumes mais repris deux fois du riz. Je lui proposerai un fruit en plus au goûter.', null),
  (4, 101, 0, '08:40', 'Bonjour Madame, pensez à la casquette de Lina pour la sortie à la ferme.', 'unread'),

  (101, 5, 6, '13:15', 'Bonjour Hajar, Adam a-t-il dormi ? Il s''est réveillé à 5 h ce matin.', null),
  (5, 101, 6, '14:50', 'Oui, presque deux heures. Il vient de se réveiller tout souriant.', null),
  (101, 5, 6, '14:55', 'Parfait, merci !', null),
  (5, 101, 1, '16:10', 'Il ne reste que trois couches pour Adam, pouvez-vous en apporter un paquet ?', 'unread'),

  (101, 1, 12, '10:02', 'Bonjour Madame Benjelloun, j''aurais besoin d''une attestation de scolarité pour Lina, pour mon employeur.', null),
  (1, 101, 12, '11:30', 'Bonjour Madame Bennani, elle sera prête demain matin au secrétariat.', null),
  (101, 1, 11, '17:20', 'Je l''ai récupérée, merci beaucoup.', null),

  (102, 8, 7, '20:15', 'Bonsoir, Rayan n''a pas voulu me dire ce qu''il a fait aujourd''hui. C''est un secret, paraît-il !', null),
  (8, 102, 6, '08:05', 'Bonjour, en effet : les enfants préparent une surprise pour leurs parents. Je ne dirai rien non plus.', null),
  (102, 8, 6, '08:20', 'Me voilà rassurée, merci :)', null),
  (8, 102, 1, '17:45', 'Rayan a beaucoup aidé les plus petits au jardin cet après-midi. Vous pouvez être fière de lui.', 'unread'),

  (102, 2, 4, '09:30', 'Bonjour, est-il possible de payer la cantine par virement ce mois-ci ?', null),
  (2, 102, 4, '10:05', 'Bonjour Madame, oui, le RIB de l''école est sur votre facture. Déclarez le paiement dans l''application et je le valide à réception.', null),
  (102, 2, 4, '10:07', 'Merci Samira.', null),

  (104, 5, 2, '07:58', 'Bonjour, Ilyas a son nouveau lait dans le sac, la boîte bleue.', null),
  (5, 104, 2, '09:10', 'Bien reçu, je l''ai rangé à son nom.', null),
  (112, 6, 5, '16:32', 'Bonsoir, c''est son oncle qui viendra chercher Amir demain.', null),
  (6, 112, 5, '16:45', 'D''accord. Pensez à créer l''autorisation de sortie dans l''application, il montrera son code à l''entrée.', null),
  (114, 4, 2, '19:02', 'Bonsoir Maîtresse, Idris a perdu son bonnet gris. Vous l''avez peut-être vu ?', null),
  (4, 114, 1, '08:30', 'Bonjour, il était sous le banc du vestiaire. Je l''ai mis dans son casier.', null),
  (115, 4, 1, '20:21', 'Bonsoir, Malak peut-elle apporter un gâteau pour son anniversaire ? Elle est allergique aux œufs, je le ferai moi-même.', 'unread'),
  (108, 2, 10, '11:11', 'Bonjour, je confirme le changement de numéro de téléphone.', 'deleted'),
  (108, 2, 10, '11:14', 'Bonjour, notre nouveau numéro est le 0668 45 12 36.', null),

  (4, 1, 5, '12:40', 'Nadia, puis-je échanger ma surveillance de vendredi avec Loubna ?', null),
  (1, 4, 5, '13:05', 'Oui, si Loubna est d''accord. Merci de me prévenir.', null),
  (5, 1, 1, '17:30', 'Nous n''avons plus de gants taille S dans la salle de change.', 'unread');
insert into message values (4, 101, 3, '11:21', '', null, '/photos/1_chat_arc-en-ciel.jpg');

-- The past tells nobody, here and below; what is of today reaches people as it would in life.
alter table public.private_messages disable trigger private_messages_tell;
create function pg_temp.send(today boolean) returns void language sql as $$
  insert into public.private_messages (
    school_id, sender_id, recipient_id, body, attachment_urls, is_read, read_at, deleted_at, created_at, updated_at
  )
  select pg_temp.id(1, 1), pg_temp.id(4, sender), pg_temp.id(4, recipient), body,
         case when photo is not null then array[pg_temp.id(1, 1) || photo] end, state is distinct from 'unread',
         case when state is distinct from 'unread' then sent + interval '4 minutes' end,
         case state when 'deleted' then sent + interval '2 minutes' end, sent, sent
  from message, lateral (select pg_temp.at(ago, clock)) m (sent)
  where (ago = 0) = today
  order by sent
$$;
select pg_temp.send(false);
alter table public.private_messages enable trigger private_messages_tell;
select pg_temp.send(true);

create temporary table article (
  number integer, type text, author integer, class integer, ago integer, clock text, title text, body text, cover text,
  attachment text, replies boolean
);
insert into article values
  (1, 'urgence', 1, null, 0, '07:30', 'Coupure d''eau ' || pg_temp.in_words(pg_temp.ahead(1)),
   format('Chers parents,

Le quartier sera privé d''eau %s de 9 h à 13 h. L''école reste ouverte et nous avons fait des réserves pour les repas et l''hygiène.

Merci de remettre à votre enfant une gourde pleine.

La direction', pg_temp.in_words(pg_temp.ahead(1))), null, null, false),
  (2, 'ecole', 1, null, 2, '10:15', 'Sortie à la ferme pédagogique',
   format('Chers parents,

Le %s, les enfants de PS, MS et GS passeront la matinée à la ferme : soins aux animaux, traite des chèvres et atelier pain. Départ en car à 9 h, retour à 14 h.

Prévoyez un pique-nique, une gourde, une casquette et des chaussures fermées. Le programme complet est joint à cette annonce.

Merci de nous dire en réponse si votre enfant participe.', pg_temp.in_words(pg_temp.ahead(7))),
   'sortie-ferme.jpg', 'programme-sortie.pdf', true),
  (3, 'classe', 4, 3, 1, '17:10', 'Cette semaine, nous voyons la vie en rouge',
   'Bonjour à tous,

Les enfants de PS A découvrent les couleurs, et cette semaine c''est le rouge. Chacun peut apporter un petit objet rouge de la maison : une cuillère, une chaussette, un jouet… Nous en ferons une exposition dans le couloir.

À demain !', null, null, true),
  (4, 'ecole', 2, null, 7, '09:00', 'Les photos de classe sont arrivées',
   'Les photos de classe vous attendent au secrétariat, de 8 h à 17 h 30. La pochette est offerte par l''école ; les tirages supplémentaires sont à 20 MAD.',
   'photo-de-classe.jpg', null, false),
  (5, 'classe', 5, 1, 11, '16:45', 'Un nouvel ami chez les Coccinelles',
   'Les tout-petits ont adopté Nounours Citron. Chaque vendredi il part en week-end dans une famille, avec son carnet : collez-y une photo ou racontez-nous ses aventures. Premier voyage chez Adam !',
   null, null, true),
  (6, 'ecole', 1, null, 18, '18:20', 'Merci pour cette belle kermesse !',
   'Vous étiez plus de cent vingt à faire la fête avec nous samedi. Grâce à vos gâteaux et à vos mains, la kermesse a rapporté 4 350 MAD, qui deviendront une cabane en bois pour la cour.

Un grand merci aux parents qui ont tenu les stands, et bravo à nos petits danseurs.', 'kermesse.jpg', null, true);
alter table article add id uuid default gen_random_uuid();

-- The embedded platform's usual address: rows keep whole ones.
create function pg_temp.address(file text) returns text language sql immutable as $$
  select 'http://127.0.0.1:54321/storage/v1/object/public/announcements/' || pg_temp.id(1, 1) || '/' || file
$$;
insert into public.announcements (
  id, school_id, author_id, title, body, announcement_type, cover_photo_url, attachment_urls, allow_comments,
  is_published, published_at, created_at
)
select id, pg_temp.id(1, 1), pg_temp.id(4, author), title, body, type, pg_temp.address(cover),
       case when attachment is not null then array[pg_temp.address(attachment)] end, replies, true, published, published
from article, lateral (select pg_temp.at(ago, clock)) a (published);
insert into public.announcement_classes (announcement_id, class_id)
select id, pg_temp.id(3, class) from article where class is not null;
select private.notify(p.id, 'Nouvelle annonce', a.title, 'annonce', '/(screens)/annonce-detail?id=' || a.id, true,
                      'announcement', a.id, 'announcement')
from article a join private.accounts p on p.school_id = pg_temp.id(1, 1) and p.id <> pg_temp.id(4, a.author)
where type = 'urgence';

insert into public.announcement_replies (
  school_id, announcement_id, parent_user_id, body, teacher_reply, teacher_replied_at, created_at
)
select pg_temp.id(1, 1), id, pg_temp.id(4, person), reply.body, answer,
       case when answer is not null then written + interval '40 minutes' end, written
from (values
  (2, 101, 2, '12:20', 'C''est noté, Lina sera là et elle compte déjà les jours !', null),
  (2, 102, 2, '13:05', 'Rayan participe aussi. Faut-il prévoir un change ?', 'Oui, un change complet dans le sac, marqué à son nom.'),
  (2, 114, 1, '08:10', 'Idris et Selma viennent tous les deux.', null),
  (2, 109, 1, '21:34', 'Anir sera présent. Je peux accompagner si vous manquez de monde.', 'Avec plaisir, merci ! Passez nous voir au secrétariat.'),
  (3, 115, 1, '19:45', 'Malak a choisi le chapeau de son grand-père, un vrai tarbouche :)', null),
  (5, 101, 10, '20:02', 'Adam est ravi, Nounours Citron aussi !', null),
  (6, 108, 17, '19:10', 'Bravo à toute l''équipe, quelle organisation.', null),
  (6, 102, 17, '21:15', 'Rayan danse encore dans le salon.', null)
) reply (article, person, ago, clock, body, answer)
join article on number = article,
     lateral (select pg_temp.at(reply.ago, reply.clock)) r (written);

-- Only parent@ecole.test and the educator have something new to see.
insert into public.announcement_views (announcement_id, user_id)
select a.id, p.id
from article a join private.accounts p on p.school_id = pg_temp.id(1, 1)
where p.id not in (pg_temp.id(4, 5), pg_temp.id(4, 101)) or ago > 1;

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

drop table message, article, wanted;
