/**
 * French texts for saving or sharing a photo, with messages for success, refused access and
 * failure.
 */
export const viewer = {
  enregistrer: 'Enregistrer',
  partager: 'Partager',
  enregistree: 'Enregistrée dans la galerie',
  permission: "Autorisez l'accès aux photos dans les réglages du téléphone pour enregistrer.",
  erreur: "Impossible d'enregistrer la photo. Réessayez.",
} as const;
