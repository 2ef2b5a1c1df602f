/*
 * Decides whether a parent is reminded of overdue invoices and holds the popup's state. When a day
 * arrives, the effect checks the school's settings, the length of the delay and the memory kept on
 * the device, then opens the popup and stores the time. Snoozing writes to the same memory, which
 * is erased once no invoice is overdue.
 */
import { useEffect, useRef, useState } from 'react';

import { storage } from '@/device/storage';
import { useAuth } from '@/session/useAuth';

import type { OverdueInvoice, ParentDay } from './parentDay';

const HOUR_MS = 3_600_000;
/**
 * A frequency that is not listed, such as 'every_launch', counts as 0 ms and so sets no waiting
 * time.
 */
const EVERY_MS: Record<string, number> = {
  once_per_day: 24 * HOUR_MS,
  weekly: 7 * 24 * HOUR_MS,
};

/** ISO times. */
type Memory = { last_shown?: string; snoozed_until?: string };

/**
 * Read at each call, so that each profile keeps its own memory.
 */
const key = () => `reminder_popup_${useAuth.getState().profile?.id ?? 'anon'}`;

async function recall(): Promise<Memory> {
  try {
    return JSON.parse((await storage.getItem(key())) ?? '{}') ?? {};
  } catch {
    return {};
  }
}

/**
 * Merges into what is stored, so that a snooze keeps last_shown.
 */
const remember = async (change: Memory) =>
  storage.setItem(key(), JSON.stringify({ ...(await recall()), ...change })).catch(() => {});

/** A time that is missing or cannot be read holds nothing back. */
export const mayRemind = ({ last_shown, snoozed_until }: Memory, frequency: string, now: number) =>
  !(now - Date.parse(last_shown ?? '') < (EVERY_MS[frequency] ?? 0)) &&
  !(now < Date.parse(snoozed_until ?? ''));

/** The overdue invoices of which the school wants the parent reminded now. */
async function invoicesToRemindOf({ overdue, reminders }: ParentDay): Promise<OverdueInvoice[]> {
  // Must come before the removal below: null means the invoices are unknown, not settled.
  if (!overdue || !reminders?.reminder_popup_enabled || !reminders.parent_billing_visible)
    return [];
  // Only the first invoice is measured, so the list must arrive with the longest delay first.
  const [longest] = overdue;
  if (!longest) {
    // A later delay begins with no snooze.
    storage.removeItem(key()).catch(() => {});
    return [];
  }
  const { reminder_popup_threshold_days, reminder_popup_frequency } = reminders;
  if (longest.days_overdue < reminder_popup_threshold_days) return [];
  return mayRemind(await recall(), reminder_popup_frequency, Date.now()) ? overdue : [];
}

/** The popup of overdue invoices: shown once at most while the home stands. */
export function useReminderPopup(day: ParentDay | undefined) {
  const [invoices, setInvoices] = useState<OverdueInvoice[]>([]);
  const [isDue, setDue] = useState(false);
  const shown = useRef(false);
  useEffect(() => {
    if (!day || shown.current) return;
    invoicesToRemindOf(day).then((found) => {
      // Checked again because a second day may have started its own lookup while this one was
      // waiting.
      if (found.length === 0 || shown.current) return;
      shown.current = true;
      setInvoices(found);
      setDue(true);
      remember({ last_shown: new Date().toISOString() });
    });
  }, [day]);

  return {
    due: isDue,
    invoices,
    hide: () => setDue(false),
    snooze() {
      const hours = day?.reminders?.reminder_popup_snooze_hours ?? 24;
      remember({ snoozed_until: new Date(Date.now() + hours * HOUR_MS).toISOString() });
      setDue(false);
    },
  };
}
