/*
 * Takes a week's menu through saving, publishing and copying with nothing mocked, signed in by
 * turns as the one who plans and as a parent. The steps build on each other, so their order
 * counts. The second week must hold no dishes at the start, or the first copy would answer false.
 */
import { publishMenuWeek } from '@/data/canteen';
import { localDay } from '@/data/day';
import { getSchoolId, signIn } from '@/session/useAuth';

import { dishesOf, fetchWeekMenu, isBlank } from './menu';
import { copyWeek, saveWeek } from './saveWeek';
import { getWeekDates } from './week';

/**
 * The session is shared, so every call after this runs as that person until the next sign-in.
 */
const enter = (who: string) => signIn(`${who}@ecole.test`, 'Ecole2027');
const { dates } = getWeekDates(5);

/**
 * A failed fetch and a week in another mode also read as an empty list.
 */
async function read(week = dates) {
  const { data } = await fetchWeekMenu(getSchoolId(), localDay(week[0]));
  return data?.mode === 'tableau' ? data.rows : [];
}
/**
 * Fills missing days with '', which blanks them. A bare {} given to `saveWeek` leaves the stored
 * dishes alone.
 */
const plan = (meals: string[]) =>
  saveWeek(
    getSchoolId(),
    dates,
    dates.map((_, index) => ({ main_course: meals[index] ?? '' })),
  );
const meals = (rows: Awaited<ReturnType<typeof read>>) =>
  rows.map(({ date, main_course }) => [date, main_course]);
const [monday, tuesday] = dates.map((date) => localDay(date)) as [string, string];

test('a published week stays so with the days that are added, and loses those left blank', async () => {
  await enter('directrice');
  expect((await plan([' Rfissa ', '  '])).error).toBeNull();
  expect(meals(await read())).toEqual([[monday, 'Rfissa']]);
  await enter('parent');
  expect(await read()).toEqual([]);

  await enter('directrice');
  await publishMenuWeek(getSchoolId(), monday, localDay(dates[4]));
  // Monday is now blank and loses its row; Tuesday is new and has to be published along with the
  // week.
  expect((await plan(['', 'Tajine'])).error).toBeNull();
  // A colleague who still sees the week as it was adds a dessert.
  expect((await saveWeek(getSchoolId(), dates, [{}, { dessert: 'Orange' }])).error).toBeNull();
  const rows = await read();
  const days = dates.map((date) => dishesOf(rows, date));
  expect(days[1]).toMatchObject({ main_course: 'Tajine', dessert: 'Orange' });
  // Tuesday is the only day left with dishes.
  expect(days.map(isBlank)).toEqual([true, false, true, true, true]);

  const next = getWeekDates(6).dates;
  expect((await copyWeek(getSchoolId(), next, days, false)).data).toBe(true);
  expect(meals(await read(next))).toEqual([[localDay(next[1]), 'Tajine']]);
  const other = days.map((day) => ({ ...day, main_course: 'Couscous' }));
  // The week now holds Tuesday's dish, so without leave to overwrite nothing is copied.
  expect((await copyWeek(getSchoolId(), next, other, false)).data).toBe(false);
  expect(meals(await read(next))).toEqual([[localDay(next[1]), 'Tajine']]);

  await enter('parent');
  expect(meals(await read())).toEqual([[tuesday, 'Tajine']]);
  // Copying stores the dishes but does not publish them.
  expect(await read(next)).toEqual([]);
  expect((await plan(['Frites'])).error).not.toBeNull();
});
