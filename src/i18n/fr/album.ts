/**
 * French texts for creating and naming photo albums. `nPhotos_one` serves the singular and bare
 * `nPhotos` the rest; `as const` keeps the literal text, in which the `Arabic` type looks for
 * `{{count}}`.
 */
export const album = {
  titre: 'Titre',
  titreExemple: "Ex: Sortie au parc, Fête de fin d'année...",
  visibilite: 'Visibilité',
  touteEcole: "Toute l'école",
  personnel: 'Personnel',
  nPhotos: '{{count}} photos',
  nPhotos_one: '{{count}} photo',
  creerAlbum: 'Créer un album',
  renommer: "Renommer l'album",
  compression: 'Compression {{current}}/{{total}}…',
} as const;
