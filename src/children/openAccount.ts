import { isAlreadySent, isUnanswered } from '@/data/errors';
import { createFamily, createParentAccount, updateFamily } from '@/data/families';
import { failed, ok, type Result } from '@/data/result';
import { type AccountCredentials, checkEmailExists } from '@/data/users';
import { t } from '@/i18n';
import { getSchoolId } from '@/session/useAuth';

type Parents = { father_name: string | null; mother_name: string | null; email: string };

/** What is handed over to the parents. */
export type Credentials = AccountCredentials & { email: string };

/**
 * Gives the parents of a family their account, under the id that the first try has chosen for it: the
 * answer may have come too late.
 */
export async function openAccount(
  id: string,
  familyId: string,
  { father_name, mother_name, ...parents }: Parents,
  makeFamily: () => Promise<Result<unknown>> = async () => ok(null),
): Promise<Result<Credentials>> {
  const email = parents.email.trim().toLowerCase();
  // Before anything is written, so that a refusal leaves nothing behind.
  if (await checkEmailExists(email, id)) return failed(t('home.emailDejaUtilise'));
  const family = await makeFamily();
  if (family.error !== null) return family;
  const account = await createParentAccount(familyId, email, father_name, mother_name, id);
  if (account.error === null) return ok({ ...account.data, email });
  return failed(isUnanswered(account.error) ? t('home.timeoutCreation') : account.error);
}

export const NEW_PARENTS = {
  father_name: '',
  mother_name: '',
  phone_primary: '',
  phone_secondary: '',
  email: '',
};
export type NewParents = typeof NEW_PARENTS;

/** They give an address, and one of them a phone. */
export const isReachable = ({ email, phone_primary, phone_secondary }: NewParents) =>
  email.includes('@') && (phone_primary + phone_secondary).trim() !== '';

/** Whether what is typed now still means the family of an earlier try. */
export const isSameFamily = (before: NewParents, now: NewParents) =>
  Object.entries(before).some(([field, text]) => text && now[field as keyof NewParents] === text);

/** A new family and its account, both under one id. Another try goes on with the same family. */
export function openNewFamily(id: string, parents: NewParents): Promise<Result<Credentials>> {
  const written = (text: string) => text.trim() || null;
  const row = {
    father_name: written(parents.father_name),
    mother_name: written(parents.mother_name),
    phone_primary: parents.phone_primary.trim(),
    phone_secondary: written(parents.phone_secondary),
    email: parents.email.trim(),
  };
  return openAccount(id, id, row, async () => {
    const made = await createFamily({ ...row, id, school_id: getSchoolId() });
    return made.error !== null && isAlreadySent(made.error) ? updateFamily(id, row) : made;
  });
}
