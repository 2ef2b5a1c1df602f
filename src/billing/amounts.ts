import type { Reduction } from '@/data/fees';
import { i18n } from '@/i18n';
import { leftToRight } from '@/i18n/leftToRight';

/** With the phone's own separators. */
export const formatAmount = (amount: number) => amount.toLocaleString();

/** Only Arabic turns it. */
export const inOrder = (text: string) => (i18n.language === 'ar' ? leftToRight(text) : text);

/** In one piece: no line ends between a sum and its unit. */
export const mad = (amount: number, sign: '' | '+' | '-' = '') =>
  inOrder(`${sign}${formatAmount(amount)}\u00a0MAD`);

/** In whole thousands, for figures that must stay short. */
export const thousands = (amount: number) => inOrder(`${Math.round(amount / 1000)}k`);

/** "-10%" or "-150 MAD" */
export const reductionText = ({ type, value }: Pick<Reduction, 'type' | 'value'>) =>
  type === 'pourcentage' ? inOrder(`-${value}%`) : mad(value, '-');

/**
 * What a person types as a price, in dirhams; null when it is none. The comma of a French keyboard is
 * a decimal separator too, and blanks may part the thousands.
 */
export function readPrice(text: string): number | null {
  const typed = text.replace(/\s/g, '').replace(',', '.');
  return /^\d+(\.\d{0,2})?$/.test(typed) ? Number(typed) : null;
}

/** The same for a sum, which cannot be nothing. */
export const readAmount = (text: string) => readPrice(text) || null;
