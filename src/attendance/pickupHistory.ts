/*
 * Turns a named period into the instant at which it starts, and gives each way of checking a
 * hand-over its label, colour and icon.
 */
import { startOfDay, startOfMonth, startOfWeek } from 'date-fns';

import { T } from '@/theme/tokens';
import type { IconName } from '@/ui';

/**
 * Starts are local midnights, which `periodStart` turns into UTC: one hour east of it, 31 January
 * begins at 30 January, 23:00Z. `all` gives undefined, so the history gets no lower bound.
 */
export const PERIODS = {
  today: { label: 'pickup.today', start: startOfDay },
  week: { label: 'pickup.thisWeek', start: (now: Date) => startOfWeek(now, { weekStartsOn: 1 }) },
  month: { label: 'pickup.thisMonth', start: startOfMonth },
  all: { label: 'pickup.all', start: () => undefined },
} as const;
export type Period = keyof typeof PERIODS;

/** When a period begins on the phone's calendar, as the backend compares it. */
export const periodStart = (period: Period, now = new Date()) =>
  PERIODS[period].start(now)?.toISOString();

type Look = { label: `pickup.method_${string}`; color: string; icon: IconName };

/** How a hand-over was checked. */
export const METHODS = {
  qr_scan: { label: 'pickup.method_qr_scan', color: T.indigo, icon: 'qr-code' },
  manual: { label: 'pickup.method_manual', color: T.orange, icon: 'hand-left' },
  parent_direct: { label: 'pickup.method_parent_direct', color: T.green, icon: 'person' },
} as const satisfies Record<string, Look>;
