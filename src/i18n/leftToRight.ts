import { isolated } from '../../supabase/functions/_shared/arabic.ts';

import { i18n } from './index';

/** Keeps "45 min" or "13:05 → 14:10" in this order among Arabic words. */
export const leftToRight = (text: string) => `\u2066${text}\u2069`;

/** "Scolarité × 3 mois": in Arabic it begins at the right, also with a name in Latin letters. */
export const beginning = (first: string, rest: string) =>
  i18n.language === 'ar' ? `\u2067\u2068${first}\u2069${rest}\u2069` : isolated(first) + rest;

/** A line of several parts. In Arabic the first one stands at the right, also a name in Latin letters. */
export function inLine(...parts: (string | number | false | null | undefined)[]) {
  const shown = parts.filter((part) => part || part === 0);
  if (i18n.language !== 'ar') return shown.map((part) => isolated(String(part))).join(' · ');
  return shown.length > 0
    ? `\u2067${shown.map((part) => `\u2068${part}\u2069`).join(' · ')}\u2069`
    : '';
}
