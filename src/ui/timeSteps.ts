/** A time of day as a text, "09:05". A missing or unreadable part counts as 0. */
export function parseTime(text: string) {
  const [hours = 0, minutes = 0] = text.split(':').map((part) => Number(part) || 0);
  return { hours, minutes };
}

export const formatTime = (hours: number, minutes: number) =>
  [hours, minutes].map((part) => String(part).padStart(2, '0')).join(':');

export const toMinutes = (hours: number, minutes: number) => hours * 60 + minutes;

const STEP = 5;

/**
 * What the two buttons may do with a time of today that lies at most `maxPast` minutes before `now`
 * (minutes since midnight). A step that would leave this window is dropped, not shortened: its
 * button is enabled and its result null.
 */
export function timeSteps(value: string, now: number, maxPast: number) {
  const { hours, minutes } = parseTime(value);
  const current = toMinutes(hours, minutes);
  const earliest = Math.max(0, now - maxPast);
  const after = (change: number) => {
    const result = current + change;
    if (result < earliest || result > now) return null;
    return formatTime(Math.floor(result / 60), result % 60);
  };
  return {
    minus: { enabled: current > earliest, result: after(-STEP) },
    plus: { enabled: current < now, result: after(STEP) },
  };
}
