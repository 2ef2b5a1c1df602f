import type { TFunction } from 'i18next';

import type { CantineBookingContext, CantineConfig } from '@/data/canteen';
import { _isoDow, localDay } from '@/data/day';
import { errorText } from '@/data/errors';
import { t } from '@/i18n';
import { inWords } from '@/i18n/dates';

import { dayAfter } from './week';

type Context = Partial<CantineBookingContext>;

/** What the school lets a parent book for one child, and at which price. */
export type MealRules = ReturnType<typeof mealRules>;

/**
 * The server's own account of the child comes first. Without it the school's settings tell of single
 * days, and nothing is known of weeks.
 */
export function mealRules(
  context: Context | null,
  settings: CantineConfig | null,
  subscribed: boolean,
) {
  const known = context ?? {};
  const lunchSubscriber = context ? !!context.lunch_subscriber : subscribed;
  const mayBook = !lunchSubscriber && (known.student_active ?? true);
  const dayPrice = known.day_price ?? settings?.cantine_occasionnel_prix ?? null;
  return {
    lunchSubscriber,
    subscriptions: (known.subscriptions ?? []).filter((meal) => meal.subscribed),
    dayEnabled:
      mayBook && ((context ? known.day_enabled : settings?.cantine_occasional_enabled) ?? true),
    weekEnabled: mayBook && known.week_enabled === true && known.week_price != null,
    /** Null while nobody has told it: then nothing can be booked. */
    dayPrice,
    weekPrice: known.week_price ?? 0,
    autoConfirm: known.auto_confirm ?? settings?.cantine_auto_confirm ?? true,
    billingVisible: known.billing_visible ?? true,
    openDays: known.open_days ?? [1, 2, 3, 4, 5],
    minDate: known.min_parent_date ?? dayAfter(localDay(), 1),
    deadline: known.deadline ?? '24h',
    yearStart: known.year_start ?? null,
    yearEnd: known.year_end ?? null,
    weekBookings: known.week_bookings ?? [],
  };
}

export const isBookable = (
  { dayEnabled, minDate, openDays }: MealRules,
  day: string,
  booked: readonly string[],
) => dayEnabled && day >= minDate && openDays.includes(_isoDow(day)) && !booked.includes(day);

export type WeekBookingState =
  'confirmee' | 'en_attente' | 'fermee' | 'delai' | 'conflit' | 'libre';

/** How the week that begins on this Monday stands for the child. */
export function weekOf(rules: MealRules, monday: string, booked: readonly string[]) {
  const { openDays, yearStart, yearEnd, minDate, weekBookings } = rules;
  const days = [0, 1, 2, 3, 4, 5, 6]
    .map((count) => dayAfter(monday, count))
    .filter(
      (day) =>
        openDays.includes(_isoDow(day)) &&
        (!yearStart || day >= yearStart) &&
        (!yearEnd || day <= yearEnd),
    );
  const booking = weekBookings.find((week) => week.week_start === monday);
  const stateOf = (): WeekBookingState => {
    if (booking) return booking.status;
    if (!days[0]) return 'fermee';
    if (days[0] < minDate) return 'delai';
    return days.some((day) => booked.includes(day)) ? 'conflit' : 'libre';
  };
  return {
    days,
    booking,
    state: stateOf(),
    cancellable:
      !!booking &&
      (booking.status === 'en_attente' ||
        ((booking.days[0] ?? monday) >= minDate && booking.invoice_status !== 'paye')),
  };
}

/** "07/06/2027" */
export const writtenDay = (day: string) => inWords(day, 'dd/MM/yyyy');

const shortDay = (day: string) => inWords(day, 'dd/MM');

/** "du 07/06 au 11/06" */
export const rangeOf = (days: readonly string[], t: TFunction) =>
  days.length > 0
    ? t('cantine.duAu', { from: shortDay(days[0]!), to: shortDay(days.at(-1)!) })
    : '';

/** Why a meal was not booked, in the parent's words. */
export const mealErrorText = (message: string) =>
  message ? errorText(message, 'cantine.err_') : t('cantine.erreurReservation');
