/**
 * French hints for empty form fields, showing either what to enter or a sample of its format.
 */
export const placeholder = {
  nomPere: 'Nom complet du père',
  nomMere: 'Nom complet de la mère',
  telephone: '06 XX XX XX XX',
  email: 'prenom.nom@exemple.com',
  adresse: 'Adresse complète',
  ville: 'Ville',
  allergies: 'Arachides, Lait...',
  groupeSanguin: 'A+',
  assurance: 'CNSS, CNOPS...',
  numAdherent: 'N° adhérent',
  parentEmail: 'parent@exemple.com',
} as const;
