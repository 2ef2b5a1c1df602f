/**
 * French texts for managing families and parent accounts. `{{name}}` in the two confirmations must
 * also stand in the Arabic twins, which the dictionary test checks. `withoutAccount` and
 * `noAccount` are separate keys, so each can be worded for its own place.
 */
export const parents = {
  title: 'Parents',
  subtitle: 'Familles et comptes parents',
  families: 'Familles',
  withAccount: 'Avec compte',
  withoutAccount: 'Sans compte',
  noAccount: 'Pas de compte',
  active: 'Actif',
  blocked: 'Bloqué',
  addParent: 'Nouveau parent',
  addParentDesc:
    "Créez un compte pour qu'un parent puisse se connecter et inscrire son enfant depuis l'application.",
  createAccount: 'Créer un compte',
  confirmDeactivate: "Désactiver l'accès parent de {{name}} ?",
  confirmActivate: "Réactiver l'accès parent de {{name}} ?",
  resetTempIndisponible:
    "Génération de mot de passe temporaire bientôt disponible — utilisez l'envoi par email",
} as const;
