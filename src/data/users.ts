import { recoveryAddress } from '@/device/recoveryAddress';
import { normalizeRole } from '@/session/roles';

import { supabase } from './client';
import type { TablesUpdate } from './database.types';
import { isOffline } from './errors';
import { changed, counted, done, failed, mapped, ok, type Result, wrap } from './result';
import { invoke } from './serverFunctions';

export type PublicUser = {
  id: string;
  first_name: string;
  last_name: string;
  avatar_url: string | null;
  civility: string | null;
  role_name: string | null;
};

const publicUsers = (which: { p_ids?: string[]; p_direction?: boolean }) =>
  mapped(wrap(supabase.rpc('rpc_users_public', which)), (users): PublicUser[] => users);

/** What everybody of the school may see of a person; nobody when it fails. */
export async function fetchUsersPublic(
  ids: readonly (string | null | undefined)[],
): Promise<PublicUser[]> {
  const wanted = [...new Set(ids.filter((id): id is string => Boolean(id)))];
  if (wanted.length === 0) return [];
  return (await publicUsers({ p_ids: wanted })).data ?? [];
}

export const fetchDirectionPublic = async (): Promise<PublicUser[]> =>
  (await publicUsers({ p_direction: true })).data ?? [];

export const fetchDirectorId = async (_schoolId: string) =>
  (await fetchDirectionPublic())[0]?.id ?? null;

export const fetchUserPublicInfo = (userId: string) =>
  mapped(publicUsers({ p_ids: [userId] }), ([user]) => {
    if (!user) return null;
    const { id, first_name, last_name, avatar_url, role_name } = user;
    return { id, first_name, last_name, avatar_url, role_name: normalizeRole(role_name) || null };
  });

/**
 * Whether somebody has this address. The account `id` does not count: it is being made, and may stand
 * already when an answer got lost.
 */
export async function checkEmailExists(address: string, id?: string): Promise<boolean> {
  const email = address.trim().toLowerCase();
  const { data, error } = await wrap(
    supabase.rpc('check_email_exists', { p_email: email, p_id: id }),
  );
  if (error === null) return data === true;
  const users = await counted(
    supabase.from('users').select('id', { count: 'exact', head: true }).eq('email', email),
  );
  return (users.data ?? 0) > 0;
}

export const updateUserProfile = (userId: string, values: TablesUpdate<'users'>) =>
  changed(supabase.from('users').update(values).eq('id', userId).select());

export const updateUserPhone = (userId: string, phone: string) =>
  updateUserProfile(userId, { phone });

export const updateUserAvatar = (userId: string, avatar_url: string) =>
  updateUserProfile(userId, { avatar_url });

export const fetchUserProfile = (authId: string) =>
  wrap(
    supabase
      .from('users')
      .select('id, first_name, last_name, email, phone, school_id, roles!inner(name)')
      .eq('auth_id', authId)
      .single(),
  );

/** The password that was sent last, if no answer came. */
let unanswered: string | undefined;

/** The first try may have arrived: then the second is refused, because the password is no new one. */
export async function changePassword(password: string): Promise<Result<null>> {
  const answer = await done(supabase.auth.updateUser({ password })).catch(({ message }: Error) =>
    failed(message),
  );
  const stands = password === unanswered && answer.error?.includes('different from the old');
  unanswered = answer.error !== null && isOffline(answer.error) ? password : undefined;
  return stands ? ok(null) : answer;
}

export const markPasswordChanged = (userId: string) =>
  changed(
    supabase.from('users').update({ must_change_password: false }).eq('id', userId).select('id'),
  );

/** Sends the mail whose link opens the app on the choice of a new password. */
export async function resetPassword(email: string): Promise<Result<null>> {
  try {
    return await done(
      supabase.auth.resetPasswordForEmail(email.trim().toLowerCase(), {
        redirectTo: recoveryAddress(),
      }),
    );
  } catch (error) {
    return failed((error as Error).message || 'Reset failed');
  }
}

export type AccountCredentials = {
  user?: { id: string };
  temp_password: string;
  email_sent: boolean;
  email_error: string | null;
};

const PATIENCE = 15_000;

/**
 * Gives a member a temporary password. When the answer takes long this fails, but the old password
 * may be gone all the same: `late` gets the new one if it still comes.
 */
export async function resetUserPassword(
  userId: string,
  late?: (credentials: AccountCredentials) => void,
): Promise<Result<AccountCredentials>> {
  const { data } = await wrap(
    supabase.from('users').select('auth_id').eq('id', userId).maybeSingle(),
  );
  if (!data?.auth_id) return failed('User auth_id not found');
  const answer = invoke<AccountCredentials>(
    'reset-user-password',
    { auth_id: data.auth_id },
    'Failed to reset password',
  );
  return new Promise((tell) => {
    let told = false;
    const timer = setTimeout(() => {
      told = true;
      tell(failed(''));
    }, PATIENCE);
    answer.then((result) => {
      clearTimeout(timer);
      if (!told) tell(result);
      else if (result.error === null) late?.(result.data);
    });
  });
}

/** Blocking ends the person's sign-in too: a ban that fails is the operation's error. */
export async function setUserStatus(userId: string, status: string) {
  const user = await updateUserProfile(userId, { status });
  if (user.error !== null) return user;
  const { error } = await done(
    supabase.rpc('toggle_user_auth_ban', { p_user_id: userId, p_ban: status === 'bloque' }),
  );
  return error === null ? user : failed(error);
}
