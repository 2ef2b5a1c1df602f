/*
 * Gives payment methods their label key, icon and colour, and lists them in the order of that
 * table.
 */
import type { PaymentMethod } from '@/data/payments';
import { T } from '@/theme/tokens';
import type { IconName } from '@/ui';

/** How ways to pay look on screens. */
const LOOKS = {
  especes: { label: 'home.especes', icon: 'cash-outline', color: T.green },
  cheque: { label: 'home.cheque', icon: 'card-outline', color: T.blue },
  virement: { label: 'home.virement', icon: 'swap-horizontal-outline', color: T.indigo },
  versement: { label: 'home.versement', icon: 'document-text-outline', color: T.purple },
} as const satisfies Record<PaymentMethod, { label: string; icon: IconName; color: string }>;

export const PAYMENT_METHODS = Object.keys(LOOKS) as PaymentMethod[];

/**
 * A method that is not in the table gets the look of cash, so callers need no check of their own.
 */
export const methodLook = (method: string) => LOOKS[method as PaymentMethod] ?? LOOKS.especes;
