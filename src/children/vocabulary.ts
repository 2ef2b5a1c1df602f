import { T } from '@/theme/tokens';

/** How a child eats, and how its changing goes, as the profile keeps them. */
export const FEEDING = [
  { id: 'biberon', label: 'enfant.biberon', color: T.orange },
  { id: 'mixte', label: 'journal.mixte', color: T.yellow },
  { id: 'solide', label: 'enfant.solide', color: T.green },
] as const;

export const HYGIENE = [
  { id: 'couche', label: 'enfant.couche', color: T.teal },
  { id: 'transition', label: 'enfant.transition', color: T.orange },
  { id: 'pot', label: 'enfant.pot', color: T.green },
  { id: 'toilettes', label: 'enfant.toilettes', color: T.blue },
] as const;
