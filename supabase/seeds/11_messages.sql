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

drop table message;
