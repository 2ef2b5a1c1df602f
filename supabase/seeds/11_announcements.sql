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
select private.notify(p.id, 'announcement', jsonb_build_object('title', a.title), 'annonce',
                      '/(screens)/annonce-detail?id=' || a.id, true, 'announcement', a.id, 'announcement')
from article a join private.accounts p on p.school_id = pg_temp.id(1, 1) and p.id <> pg_temp.id(4, a.author)
where type = 'urgence';

alter table public.announcement_replies disable trigger announcement_replies_tell;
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
alter table public.announcement_replies enable trigger announcement_replies_tell;

-- Only parent@ecole.test and the educator have something new to see.
insert into public.announcement_views (announcement_id, user_id)
select a.id, p.id
from article a join private.accounts p on p.school_id = pg_temp.id(1, 1)
where p.id not in (pg_temp.id(4, 5), pg_temp.id(4, 101)) or ago > 1;

drop table article;
