/**
 * French texts for checking where staff clock in. The 150 m advice and the 10 to 5000 m range are
 * written into the sentences without placeholders, so they do not follow a change of the limits in
 * code.
 */
export const geoPointage = {
  title: 'Localisation du pointage',
  desc: "Vérifier que le personnel pointe depuis l'école",
  explication:
    "Quand c'est activé, chaque pointage enregistre la position. Hors zone, le pointage passe quand même mais est signalé (jamais bloquant).",
  activer: 'Activer la vérification GPS',
  maPosition: 'Utiliser ma position actuelle',
  coordsNonDefinies: 'Coordonnées non définies',
  rayon: "Rayon « dans l'école »",
  aide: "150 m couvre l'imprécision du GPS en intérieur. Place-toi dans l'école avant de capturer la position.",
  rayonInvalide: 'Rayon invalide (10 à 5000 m)',
  coordsRequises: "Capture la position de l'école pour activer la vérification",
} as const;
