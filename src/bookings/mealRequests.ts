import type { Answered } from '@/data/result';
import { cancelMealReservation, cancelMealWeek, type fetchWaitingMeals } from '@/data/canteen';

type Meal = Answered<typeof fetchWaitingMeals>[number];

/** What a parent has asked for and the school has not answered: one lunch, or a whole week. */
export type MealRequest = {
  id: string;
  weekId: string | null;
  days: string[];
  student: Meal['student'];
};

/** The first day first. */
export function mealRequests(meals: readonly Meal[]): MealRequest[] {
  const requests = new Map<string, MealRequest>();
  for (const { id, week_booking_id, date, student } of meals) {
    const known = requests.get(week_booking_id ?? id);
    if (known) known.days.push(date);
    else {
      requests.set(week_booking_id ?? id, { id, weekId: week_booking_id, days: [date], student });
    }
  }
  return [...requests.values()];
}

export const refuseMeals = ({ id, weekId }: MealRequest, schoolId: string) =>
  weekId ? cancelMealWeek(weekId) : cancelMealReservation(id, schoolId);
