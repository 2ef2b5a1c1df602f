/**
 * French labels for a parent's menu, including the text for an empty list of children.
 */
export const parentMenu = {
  menu: 'Menu',
  voirMonProfil: 'Voir mon profil',
  raccourcis: 'Raccourcis',
  ecole: 'École',
  mesEnfants: 'Mes enfants',
  aucunEnfant: 'Aucun enfant inscrit pour le moment',
} as const;
