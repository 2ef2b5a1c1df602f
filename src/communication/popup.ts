import { addDays, addHours, startOfDay } from 'date-fns';

import type { AnnouncementPopupData, AnnouncementPopupItem } from '@/data/announcements';
import { storage } from '@/device/storage';

type Snooze = AnnouncementPopupData['snooze'];

const FRESH_MS = 30 * 24 * 60 * 60 * 1000;

/** The first announcement worth a popup; those after it may be old or already seen. */
export const firstFresh = (items: readonly AnnouncementPopupItem[], now: number) =>
  items.find(({ seen, created_at }) => !seen && now - Date.parse(created_at) < FRESH_MS);

export function snoozeEnd(snooze: Snooze, now: Date): Date {
  if (snooze === 'tomorrow') return startOfDay(addDays(now, 1));
  return addHours(now, { '1h': 1, '3h': 3, '6h': 6 }[snooze]);
}

const keyOf = (userId: string) => `announcement_popup_snooze_${userId}`;

/** A date that cannot be read is no postponement. */
export const isPutOff = async (userId: string) => {
  const until = await storage.getItem(keyOf(userId)).catch(() => null);
  return until !== null && Date.parse(until) > Date.now();
};

export const putOff = (userId: string, snooze: Snooze) =>
  storage.setItem(keyOf(userId), snoozeEnd(snooze, new Date()).toISOString()).catch(() => {});
