import type { InvoiceStatus } from '@/data/invoices';
import { T } from '@/theme/tokens';
import type { IconName } from '@/ui';

/** How invoices look on screens. */
const LOOKS = {
  paye: { color: T.green, label: 'home.paye', icon: 'checkmark-circle' },
  partiel: { color: T.orange, label: 'home.partiel', icon: 'ellipse-outline' },
  en_attente: { color: T.blue, label: 'home.enAttente', icon: 'time-outline' },
  en_retard: { color: T.red, label: 'home.enRetard', icon: 'alert-circle' },
  annule: { color: T.placeholder, label: 'common.cancel', icon: 'close-circle' },
} as const satisfies Record<InvoiceStatus, { color: string; label: string; icon: IconName }>;

/** Chips, and invoices to be paid, tell what waits and what is paid in part by other colours than rows. */
const CHIPS: Partial<Record<InvoiceStatus, string>> = { en_attente: T.orange, partiel: T.yellow };

export const chipLook = (status: string) => {
  const look = invoiceLook(status);
  return { ...look, color: CHIPS[status as InvoiceStatus] ?? look.color };
};

/** Where only paid and late stand out. */
export const urgencyColor = (status: string) =>
  status === 'paye' ? T.green : status === 'en_retard' ? T.red : T.orange;

export const invoiceLook = (status: string) => LOOKS[status as InvoiceStatus] ?? LOOKS.en_attente;
