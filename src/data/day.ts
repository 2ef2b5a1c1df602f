import { format } from 'date-fns';

/** The phone's own day, "yyyy-MM-dd". */
export const localDay = (date = new Date()) => format(date, 'yyyy-MM-dd');

/** "yyyy-MM" */
export const thisMonth = () => localDay().slice(0, 7);

/** The phone's own time of day, "HH:mm". */
export const localTime = (date = new Date()) => format(date, 'HH:mm');

/** The last day of a month "yyyy-MM". */
export const monthEndDate = (month: string) => {
  const [year = 0, number = 0] = month.split('-').map(Number);
  return `${month}-${new Date(year, number, 0).getDate()}`;
};

const clocks = new Map<string, Intl.DateTimeFormat>();

const newClock = (timeZone: string) =>
  new Intl.DateTimeFormat('en-GB', {
    timeZone,
    year: 'numeric',
    month: '2-digit',
    day: '2-digit',
    hour: '2-digit',
    minute: '2-digit',
  });

/**
 * Morocco stays at UTC since 20 September 2026. Phones without updates still add an hour, the oldest in summer
 * only: all of them show 13:00 for this noon, whatever Morocco decides next.
 */
const NOON = new Date('2026-10-01T12:00Z');

function clockOf(tz: string) {
  let clock = clocks.get(tz);
  if (clock) return clock;
  clock = newClock(tz);
  if (tz === 'Africa/Casablanca' && clock.format(NOON).includes('13:00')) clock = newClock('UTC');
  clocks.set(tz, clock);
  return clock;
}

/** Day, month, year, hour and minute as clocks show them in a zone. */
const inZone = (instant: string | Date, tz: string) =>
  clockOf(tz).format(new Date(instant)).match(/\d+/g)!;

/** An instant's day in a zone. */
export const _tzDate = (instant: string | Date, tz: string) =>
  inZone(instant, tz).slice(0, 3).reverse().join('-');

/** An instant's time of day in a zone. */
export const _tzHm = (instant: string | Date, tz: string) => inZone(instant, tz).slice(3).join(':');

/** An instant's day in a zone; on the phone's own calendar when the zone is unknown. */
export function dayIn(tz: string, instant: Date) {
  try {
    return _tzDate(instant, tz);
  } catch {
    return localDay(instant);
  }
}

export const _todayTz = (tz: string) => dayIn(tz, new Date());

const DAY_MS = 86_400_000;

/** Every date from one to another, both included. */
export function datesBetween(from: string, to: string) {
  const dates = [];
  for (let time = Date.parse(from); time <= Date.parse(to); time += DAY_MS) {
    dates.push(new Date(time).toISOString().slice(0, 10));
  }
  return dates;
}

/** 1 for Monday to 7 for Sunday. */
export const _isoDow = (date: string) => new Date(date).getUTCDay() || 7;
