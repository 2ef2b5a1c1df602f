/**
 * French texts for notifications. `marquesLues` has no `{{count}}`: it begins in lower case to
 * follow a number, which also lets the `Arabic` type accept plural forms for it.
 */
export const notif = {
  toutMarquerLu: 'Tout lire',
  marquesLues: 'notifications marquées comme lues',
  marquesLues_one: 'notification marquée comme lue',
  aucune: 'Aucune notification',
  aucuneDesc: 'Vous serez notifié des événements importants ici.',
  urgent: 'Urgent',
  facturesImpayees: '{{count}} facture(s) impayée(s)',
  voirFactures: 'Voir mes factures',
  rappelPaiement: 'Rappel de paiement',
  facture: 'Facture',
  toutSupprime: 'Notifications supprimées',
} as const;
