import { supabase } from './client';
import type { Tables, TablesInsert, TablesUpdate } from './database.types';
import { insertOnce } from './once';
import { allPages, changed, mapped, type Result, wrap } from './result';
import { invoke } from './serverFunctions';
import { type AccountCredentials, setUserStatus } from './users';

export const fetchFamiliesSimple = (schoolId: string) =>
  allPages((from, to) =>
    supabase
      .from('families')
      .select('id, father_name, mother_name, phone_primary', { count: 'exact' })
      .eq('school_id', schoolId)
      .order('father_name')
      .order('id')
      .range(from, to),
  );

type Phones = Pick<Tables<'families'>, 'phone_primary' | 'phone_secondary'>;

/** Where a family is called: many give the mother's number alone, which is the second one. */
export const phoneOf = ({ phone_primary, phone_secondary }: Phones) =>
  phone_primary || (phone_secondary ?? '');

/** Whom to call in an emergency: a name with somebody else's number would be worse than none. */
export const EMERGENCY_CONTACT = [
  'emergency_contact',
  'emergency_phone',
  'emergency_relation',
] as const;

export const fetchFamilyById = (familyId: string) =>
  wrap(supabase.from('families').select().eq('id', familyId).single());

/** The parent's account as far as the reader may see it; null when the family has none. */
export const fetchFamilyAccount = (familyId: string) =>
  mapped(
    wrap(
      supabase
        .from('families')
        .select('account:users!families_parent_user_id_fkey(status, email)')
        .eq('id', familyId)
        .single(),
    ),
    ({ account }) => account,
  );

export const createFamily = (row: TablesInsert<'families'>) => insertOnce('families', row);

export const updateFamily = (familyId: string, values: TablesUpdate<'families'>) =>
  changed(supabase.from('families').update(values).eq('id', familyId).select('id'));

export const deleteFamily = (familyId: string) =>
  changed(supabase.from('families').delete().eq('id', familyId).select('id'));

export const fetchFamilyByUser = (userId: string) =>
  wrap(supabase.from('family_members').select('id, family_id').eq('user_id', userId).single());

export type ParentAccount = Pick<
  Tables<'families'>,
  'father_name' | 'mother_name' | 'phone_primary' | 'phone_secondary' | 'email' | 'parent_user_id'
> & {
  family_id: string;
  children: { id: string; first_name: string; last_name: string; class_name: string }[];
  user_status: string | null;
  user_email: string | null;
};

export const fetchParentAccounts = (schoolId: string): Promise<Result<ParentAccount[]>> =>
  mapped(
    wrap(
      supabase
        .from('families')
        .select(
          `id, father_name, mother_name, phone_primary, phone_secondary, email, parent_user_id,
           students(id, first_name, last_name, class:classes(name)),
           account:users!families_parent_user_id_fkey(status, email)`,
        )
        .eq('school_id', schoolId)
        .eq('students.status', 'actif')
        .order('father_name'),
    ),
    (families) =>
      families.map(({ id, students, account, ...family }) => ({
        ...family,
        family_id: id,
        children: students.map((child) => ({
          id: child.id,
          first_name: child.first_name,
          last_name: child.last_name,
          class_name: child.class?.name ?? '',
        })),
        user_status: account?.status ?? null,
        user_email: account?.email ?? null,
      })),
  );

/** How many families there are, and how many of them have an account. */
export const countParentAccounts = (schoolId: string) =>
  wrap(supabase.rpc('count_parent_accounts', { p_school_id: schoolId }).single());

/** A page of the families, behind the last one shown. */
export const fetchParentAccountPage = (
  schoolId: string,
  { hasAccount, query }: { hasAccount?: boolean; query: string },
  limit: number,
  last?: { id: string },
) =>
  mapped(
    wrap(
      supabase.rpc('list_parent_accounts', {
        p_school_id: schoolId,
        p_limit: limit,
        p_after: last?.id,
        p_has_account: hasAccount,
        p_query: query.trim(),
      }),
    ),
    (families) =>
      families.map(
        (family) => ({ ...family, family_id: family.id }) as ParentAccount & { id: string },
      ),
  );

/** A family keeps each parent's name in one text: the first word is the first name. */
function accountName(fullName: string) {
  const [first, ...rest] = fullName.trim().split(/\s+/);
  return { first_name: first || 'Parent', last_name: rest.join(' ') || first || 'Parent' };
}

/** The server links the family itself: an answer may come too late. */
export const createParentAccount = (
  familyId: string,
  email: string,
  fatherName: string | null,
  motherName: string | null,
  id?: string,
): Promise<Result<AccountCredentials>> =>
  invoke(
    'create-user-account',
    {
      id,
      email,
      ...accountName(fatherName?.trim() || motherName || ''),
      role_name: 'Parent',
      family_id: familyId,
    },
    'Failed to create account',
  );

export const toggleParentStatus = (userId: string, status: string) =>
  mapped(setUserStatus(userId, status), ({ id }) => ({ id }));
