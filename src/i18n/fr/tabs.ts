/**
 * French tab names; their keys are the ones the Arabic twin must have.
 */
export const tabs = {
  home: 'Accueil',
  pointage: 'Présences',
  journal: 'Journal',
  annonces: 'Annonces',
  profil: 'Profil',
  enfants: 'Enfants',
} as const;
