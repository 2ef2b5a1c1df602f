/*
 * Turns a Moment's children into a short text of names, or a mere count when there are no names.
 */
import type { Moment } from '@/data/moments';
import { t } from '@/i18n';

const SHOWN = 3;

/** "Lina, Adam, Inès +2" */
export function momentNames({ children_names, children_count }: Moment): string {
  const names = children_names ?? [];
  const count = children_count ?? names.length;
  if (names.length === 0) return t('moments.new.selectedCount', { count });
  // A count of 5 gives " +2"; 3 or fewer add nothing.
  const more = count > SHOWN ? ` +${count - SHOWN}` : '';
  return names.slice(0, SHOWN).join(t('journal.listSeparator')) + more;
}
