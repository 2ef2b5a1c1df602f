import { fetchActiveSchoolYear } from '@/data/classes';
import { fetchCantineBookingContext, fetchCantineConfig } from '@/data/canteen';
import { fetchStudentServices } from '@/data/fees';
import { failed, mapped, ok, type Result } from '@/data/result';
import { fetchStudentDetail, fetchStudentsByFamily, type Student } from '@/data/students';
import { getSchoolId, useAuth } from '@/session/useAuth';

import { mealRules } from './mealRules';

export type ChildToBook = Pick<
  Student,
  'id' | 'first_name' | 'last_name' | 'photo_url' | 'family_id' | 'school_year_id'
>;

/** The child that a parent's screen was opened for, else the family's first one. */
export async function fetchChildToBook(studentId?: string): Promise<Result<ChildToBook | null>> {
  if (studentId) return fetchStudentDetail(studentId);
  const family = useAuth.getState().profile?.family_id;
  if (!family) return ok(null);
  return mapped(
    fetchStudentsByFamily(getSchoolId(), family),
    (children) => children.find(({ status }) => status === 'actif') ?? null,
  );
}

/**
 * Whether the child's own year includes that service, so that nothing is booked day by day. After
 * the summer the new year is active before the children have moved up into it.
 */
export const isSubscribed = (
  studentId: string,
  ownYearId: string | null,
  service: 'cantine' | 'garde',
) =>
  mapped(fetchStudentServices(studentId, ownYearId), (services) =>
    services.some((row) => row.service === service && row.is_active),
  );

/** The child with what it may book in the canteen. */
export async function fetchMealChild(studentId?: string) {
  const child = await fetchChildToBook(studentId);
  if (child.error !== null) return child;
  if (child.data === null) return ok(null);
  const school = getSchoolId();
  const [context, settings, year] = await Promise.all([
    fetchCantineBookingContext(child.data.id),
    fetchCantineConfig(school),
    fetchActiveSchoolYear(school),
  ]);
  if (context.error !== null && settings.error !== null) return failed(context.error);
  const subscribed =
    context.error !== null && year.data
      ? await isSubscribed(child.data.id, child.data.school_year_id, 'cantine')
      : ok(false);
  if (subscribed.error !== null) return subscribed;
  return ok({
    ...child.data,
    yearId: year.data?.id ?? null,
    rules: mealRules(context.data, settings.data, subscribed.data),
  });
}

export type MealChild = NonNullable<Awaited<ReturnType<typeof fetchMealChild>>['data']>;

/** Null while no year is open. */
export const fetchYearId = async (schoolId: string): Promise<Result<string | null>> =>
  ok((await fetchActiveSchoolYear(schoolId)).data?.id ?? null);
