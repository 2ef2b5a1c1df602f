import { deleteMenu, fetchMenusByWeek, publishMenuWeek, upsertMenu } from '@/data/canteen';
import { localDay } from '@/data/day';
import { failed, mapped, ok, type Result } from '@/data/result';

import { type Dishes, dishesOf, isBlank, MENU_FIELDS } from './menu';
import { getWeekNumber } from './week';

const storeDay = (schoolId: string, date: Date, dishes: Dishes) =>
  upsertMenu({
    school_id: schoolId,
    date: localDay(date),
    week_number: getWeekNumber(date),
    ...Object.fromEntries(MENU_FIELDS.map(({ key }) => [key, dishes[key].trim() || null])),
  });

/** One write after the other. A failure does not stop the rest; the first one is answered. */
async function inTurn(writes: readonly (() => Promise<Result<unknown>>)[]): Promise<Result<null>> {
  let problem: string | null = null;
  for (const write of writes) {
    const { error } = await write();
    problem ??= error;
  }
  return problem === null ? ok(null) : failed(problem);
}

/**
 * Lays what was typed, by day, over the week as it is stored by now: a colleague may have changed other
 * dishes. What is published stays so, with the days added.
 */
export async function saveWeek(
  schoolId: string,
  dates: readonly Date[],
  typed: readonly Partial<Dishes>[],
): Promise<Result<null>> {
  const [monday, friday] = [localDay(dates[0]), localDay(dates.at(-1))];
  const week = await fetchMenusByWeek(schoolId, monday, friday);
  if (week.error !== null) return week;
  const rows = week.data;
  const days = dates.map((date, index) => ({ ...dishesOf(rows, date), ...typed[index] }));
  const saved = await inTurn(
    dates.map((date, index) => async () => {
      const dishes = days[index]!;
      if (!isBlank(dishes)) return storeDay(schoolId, date, dishes);
      const row = rows.find((other) => other.date === localDay(date));
      return row ? deleteMenu(row.id, schoolId) : ok(null);
    }),
  );
  if (saved.error !== null || days.every(isBlank) || !rows.some((row) => row.is_published)) {
    return saved;
  }
  return publishMenuWeek(schoolId, monday, friday);
}

/**
 * Days without a menu leave the same weekday of the other week as it is. When that week holds dishes, they
 * are written over only if so asked: else nothing is copied, and the answer is false.
 */
export async function copyWeek(
  schoolId: string,
  dates: readonly Date[],
  days: readonly Dishes[],
  over: boolean,
): Promise<Result<boolean>> {
  const week = await fetchMenusByWeek(schoolId, localDay(dates[0]), localDay(dates.at(-1)));
  if (week.error !== null) return week;
  if (!over && dates.some((date) => !isBlank(dishesOf(week.data, date)))) return ok(false);
  const writes = days.flatMap((dishes, index) =>
    isBlank(dishes) ? [] : [() => storeDay(schoolId, dates[index]!, dishes)],
  );
  return mapped(inTurn(writes), () => true);
}
