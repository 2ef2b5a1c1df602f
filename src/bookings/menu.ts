/*
 * Loads a school's menu for one week, as a photo or as rows of dishes, and turns the rows into
 * texts for a single day. The keys of MENU_FIELDS shape the Dishes type, the texts and the test
 * for a blank day, so a dish added there reaches all three.
 */
import { localDay } from '@/data/day';
import {
  type DayMenu,
  fetchCantineMenuMode,
  fetchMenuImage,
  fetchMenusByWeek,
} from '@/data/canteen';
import { mapped, type Result } from '@/data/result';
import { T } from '@/theme/tokens';
import type { IconName } from '@/ui';

import { dayAfter } from './week';

/** What a day's menu is made of, in the order in which it is eaten. */
export const MENU_FIELDS = [
  { key: 'starter', icon: 'leaf-outline', color: T.green },
  { key: 'main_course', icon: 'restaurant-outline', color: T.orange },
  { key: 'side', icon: 'basket-outline', color: T.teal },
  { key: 'dessert', icon: 'ice-cream-outline', color: T.pink },
  { key: 'drink', icon: 'water-outline', color: T.blue },
  { key: 'gouter', icon: 'cafe-outline', color: T.purple },
] as const satisfies readonly { key: keyof DayMenu; icon: IconName; color: string }[];

/**
 * Position gives the weekday, from Monday on; the names also end translation keys such as
 * 'cantine.lundi'.
 */
export const WEEKDAYS = ['lundi', 'mardi', 'mercredi', 'jeudi', 'vendredi'] as const;

export type Dishes = Record<(typeof MENU_FIELDS)[number]['key'], string>;

export type WeekMenu =
  | { mode: 'tableau'; rows: DayMenu[] }
  /** Where the photo of the week is stored. */
  | { mode: 'image'; path: string | null };

export async function fetchWeekMenu(schoolId: string, monday: string): Promise<Result<WeekMenu>> {
  const mode = await fetchCantineMenuMode(schoolId);
  // Without a known mode neither menu is requested, and the error goes to the caller.
  if (mode.error !== null) return mode;
  // Any mode but 'image' is read as a table. Four days after Monday is Friday, the last day asked
  // for.
  return mode.data === 'image'
    ? mapped(fetchMenuImage(schoolId, monday), (row) => ({
        mode: 'image',
        path: row?.image_url ?? null,
      }))
    : mapped(fetchMenusByWeek(schoolId, monday, dayAfter(monday, 4)), (rows) => ({
        mode: 'tableau',
        rows,
      }));
}

const dishes = (read: (key: keyof Dishes) => string) =>
  Object.fromEntries(MENU_FIELDS.map(({ key }) => [key, read(key)])) as Dishes;

/** The dishes of one day as texts to show or to edit. */
export const dishesOf = (rows: readonly DayMenu[], date: Date) => {
  // A day without a row gives empty texts, not undefined.
  const row = rows.find((other) => other.date === localDay(date));
  return dishes((key) => row?.[key] ?? '');
};

export const isBlank = (day: Dishes) => MENU_FIELDS.every(({ key }) => day[key].trim() === '');
