/*
 * Prepares a notification for display: an icon and colour by module, a short time, and the screen
 * that it opens. These are independent functions without shared state; the current day and the
 * translations are passed in.
 */
import { format, parseISO, subDays } from 'date-fns';
import type { TFunction } from 'i18next';

import { localDay } from '@/data/day';
import { fetchNotifications, isAppScreen } from '@/data/notifications';
import type { Answered } from '@/data/result';
import { T } from '@/theme/tokens';
import type { IconName } from '@/ui';

export type AppNotification = Answered<typeof fetchNotifications>[number];

type Look = { icon: IconName; color: string };

const LOOKS: Record<string, Look> = {
  facturation: { icon: 'receipt-outline', color: T.green },
  cantine: { icon: 'restaurant-outline', color: T.orange },
  garde: { icon: 'time-outline', color: T.teal },
  pointage: { icon: 'finger-print-outline', color: T.blue },
  inscription: { icon: 'person-add-outline', color: T.purple },
  sortie: { icon: 'shield-checkmark-outline', color: T.indigo },
  message: { icon: 'chatbubble-outline', color: T.blue },
  moments: { icon: 'videocam-outline', color: T.pink },
};

/**
 * A module without an entry gets the general bell in blue.
 */
export const notificationLook = (module: string): Look =>
  LOOKS[module] ?? { icon: 'notifications', color: T.blue };

/** "09h05" today, then "Hier", then "03/11". */
export function notificationTime(createdAt: string, today: string, t: TFunction): string {
  const at = parseISO(createdAt);
  // Days are compared in the phone's local time, not in that of the timestamp.
  const day = localDay(at);
  if (day === today) return format(at, "HH'h'mm");
  // Calendar days count, not hours: 23:59 is already yesterday a minute later.
  if (day === localDay(subDays(parseISO(today), 1))) return t('common.yesterday');
  return format(at, 'dd/MM');
}

/** The screen that a notification opens, if it names one of the app's. */
export function notificationTarget(actionUrl: string | null) {
  // Splits at the first question mark; later ones belong to the query. Null is treated like an
  // empty string.
  const [, pathname = '', query = ''] = /^([^?]*)\??(.*)$/s.exec(actionUrl ?? '') ?? [];
  if (!isAppScreen(pathname)) return null;
  const params: Record<string, string> = {};
  try {
    for (const piece of query.split('&')) {
      // Splits at the first equals sign before decoding, so "a=3=4" gives a the value "3=4" and an
      // encoded separator does no harm.
      const [, name, value] = /^([^=]*)=?(.*)$/s.exec(piece)!.map(decodeURIComponent);
      // Skips empty pieces, as between two ampersands. A repeated name keeps its last value.
      if (name) params[name] = value ?? '';
    }
  } catch {
    // decodeURIComponent throws on malformed escapes; the notification then opens nothing, instead
    // of a screen with half its parameters.
    return null;
  }
  return { pathname, params };
}
