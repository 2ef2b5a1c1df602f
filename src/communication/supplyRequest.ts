/*
 * Turns supply requests into what the screens show: colours, groups by day, and lines of text
 * about deadlines, progress and the student or class concerned. The functions keep no state; the
 * translator and, for deadlines, today's date come from the caller. One ranking of status and
 * urgency gives the colour, and the calendar dots use it with a single exception.
 */
import { differenceInCalendarDays, parseISO } from 'date-fns';
import type { TFunction } from 'i18next';

import { localDay } from '@/data/day';
import type { SupplyRequest } from '@/data/supplies';
import { inWords } from '@/i18n/dates';
import { finds } from '@/i18n/fold';
import { inLine } from '@/i18n/leftToRight';
import { nameOf } from '@/i18n/names';
import { T } from '@/theme/tokens';

type Status = Pick<SupplyRequest, 'status'>;
type Urgency = Status & Pick<SupplyRequest, 'is_urgent'>;

const MAX_DOTS = 3;

export const isOpen = ({ status }: Status) => status === 'pending' || status === 'acknowledged';

export const matches = (request: SupplyRequest, search: string) =>
  finds(
    search,
    request.item_label_snapshot,
    request.student?.first_name,
    request.student?.last_name,
    request.class?.name,
  );

export function statusColor({ status, is_urgent }: Urgency) {
  // The order of the tests is the ranking: an urgent request turns green once resolved, but stays
  // red when acknowledged or cancelled.
  if (status === 'resolved') return T.green;
  if (is_urgent) return T.red;
  if (status === 'acknowledged') return T.blue;
  return status === 'cancelled' ? T.placeholder : T.orange;
}

/**
 * A cancelled request that is not urgent would get the placeholder colour; in the calendar it gets
 * orange, like a pending one.
 */
const dotColor = (request: Urgency) =>
  request.status === 'cancelled' && !request.is_urgent ? T.orange : statusColor(request);

/** The requests by the day, on the phone's own calendar, on which they were made. */
export function byDay(requests: readonly SupplyRequest[]) {
  const days = new Map<string, SupplyRequest[]>();
  for (const request of requests) {
    const day = localDay(parseISO(request.created_at));
    days.set(day, [...(days.get(day) ?? []), request]);
  }
  return days;
}

/** A day's colours in the calendar. */
export const dotsOf = (requests: readonly Urgency[]) => requests.slice(0, MAX_DOTS).map(dotColor);

/** By when it is wanted, and how pressing that is. */
export function dueLine(due: string, open: boolean, today: string, t: TFunction) {
  // Counts calendar days, not spans of 24 hours: due on 5 March with today 4 March gives 1, and a
  // day already past gives a negative number.
  const days = differenceInCalendarDays(parseISO(due), parseISO(today));
  const distance =
    days < 0
      ? t('supply.echeancePassee')
      : days === 0
        ? t('home.aujourdhui')
        : days === 1
          ? t('supply.demain')
          : t('supply.dansJours', { count: days });
  // Up to 1 is red, 2 and 3 are orange, from 4 on it is indigo. Past days land in red here too,
  // but the colour returned below replaces it.
  const pressing = days <= 1 ? T.red : days <= 3 ? T.orange : T.indigo;
  return {
    text: inLine(`📅 ${inWords(due, 'd MMM')}`, distance),
    color: open && days >= 0 ? pressing : T.placeholder,
  };
}

/** When the school asked, and who did. */
export const filingLine = ({ created_at, reporter }: SupplyRequest) =>
  inLine(inWords(created_at, 'd MMM yyyy HH:mm'), reporter?.first_name);

/** What has last become of a request, for the family. */
export function familyLine(request: SupplyRequest, t: TFunction) {
  const { status, acknowledged_at, resolved_at, created_at } = request;
  const date = (timestamp: string) => ({ date: inWords(timestamp, 'd MMM HH:mm') });
  // A status whose timestamp is missing falls through to the date of the request, as pending and
  // cancelled ones do.
  if (status === 'acknowledged' && acknowledged_at) return t('supply.vuLe', date(acknowledged_at));
  if (status === 'resolved' && resolved_at) return t('supply.apporteLe', date(resolved_at));
  return t('supply.demandeLe', date(created_at));
}

export function targetOf({ student, class: group }: SupplyRequest, t: TFunction) {
  // The student wins over the class when a request has both; with neither, a dash stands in.
  if (student) return nameOf(student);
  return group ? `${t('annonces.classe')} ${group.name}` : '—';
}
