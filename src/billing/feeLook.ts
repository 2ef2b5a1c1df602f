/*
 * Gives a fee its icon and colour by a word in its name, and its frequency a label.
 */
import { T } from '@/theme/tokens';
import type { IconName } from '@/ui';

type Look = { icon: IconName; color: string };

/** Schools name their fees themselves. */
const LOOKS: [name: RegExp, look: Look][] = [
  [/scolarit/i, { icon: 'school-outline', color: T.blue }],
  [/cantin|repas/i, { icon: 'restaurant-outline', color: T.orange }],
  [/transport|bus/i, { icon: 'bus-outline', color: T.placeholder }],
  [/inscri/i, { icon: 'document-text-outline', color: T.indigo }],
  [/assur/i, { icon: 'shield-checkmark-outline', color: T.green }],
];
const OTHER: Look = { icon: 'pricetag-outline', color: T.placeholder };

/**
 * The first match wins, so 'Transport cantine' gets the canteen's look; a name that matches
 * nothing gets OTHER.
 */
export const feeLook = (name: string) => LOOKS.find(([known]) => known.test(name))?.[1] ?? OTHER;

export const frequencyLabel = (frequency: string) =>
  frequency === 'annuel' ? 'home.annuel' : 'home.mensuel';
