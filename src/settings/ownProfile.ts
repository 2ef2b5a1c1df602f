/*
 * Writes one column of the signed-in person's row and, once that returns no error, copies the
 * value into the profile held by useAuth. A null name becomes '' there, other fields keep null,
 * and a missing profile stays missing.
 */
import type { TablesUpdate } from '@/data/database.types';
import { updateUserProfile } from '@/data/users';
import { getUserId, useAuth } from '@/session/useAuth';

export type OwnField = 'first_name' | 'last_name' | 'phone' | 'cin' | 'civility' | 'avatar_url';

/** Writes the signed-in person's own card, and shows the change on every screen. */
export async function updateOwnProfile(field: OwnField, value: string | null) {
  const values: TablesUpdate<'users'> = {};
  values[field] = value;
  const answer = await updateUserProfile(getUserId(), values);
  if (answer.error === null) {
    const isName = field === 'first_name' || field === 'last_name';
    useAuth.setState(({ profile }) => ({
      profile: profile && { ...profile, [field]: isName ? (value ?? '') : value },
    }));
  }
  return answer;
}
