/**
 * Pairs of a value and its dotted text key; `as const` keeps both literal.
 */
export const FEEDING = [
  ['biberon', 'enfant.biberon'],
  ['mixte', 'journal.mixte'],
  ['solide', 'enfant.solide'],
] as const;

export const HYGIENE = [
  ['couche', 'enfant.couche'],
  ['transition', 'enfant.transition'],
  ['pot', 'enfant.pot'],
  ['toilettes', 'enfant.toilettes'],
] as const;
