/**
 * French texts for setting a new password and signing in with it afterwards.
 */
export const resetPw = {
  title: 'Nouveau mot de passe',
  subtitle: 'Choisissez un mot de passe sécurisé pour votre compte.',
  save: 'Mettre à jour',
  success: 'Mot de passe mis à jour. Connectez-vous.',
} as const;
