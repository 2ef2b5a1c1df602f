/*
 * Reads a school's staff, counts them by role and creates or changes their accounts. Parents live
 * in the same `users` table, so the lists filter them out by the name of their role. The
 * specialties on offer are a list in the school's settings, with a default until one is stored.
 * Plain fields of a member are written directly, while accounts and the addresses of those who
 * sign in go through server functions.
 */
import { fetchExpectedDays } from './attendance';
import { YEAR } from './classes';
import { supabase } from './client';
import type { TablesUpdate } from './database.types';
import { done, failed, mapped, type Result, wrap } from './result';
import { readConfig, updateConfig } from './schoolConfig';
import { invoke } from './serverFunctions';
import { type AccountCredentials, setUserStatus, updateUserProfile } from './users';

/**
 * `roles!inner` lets a filter on `roles.name` drop the user; without it only the embedded role
 * would be emptied and the user would stay. `as const` keeps the text a literal, from which the
 * client derives the type of the rows.
 */
const MEMBER = `id, first_name, last_name, email, phone, status, cin, hire_date, contract_type,
  avatar_url, teaching_specialties, roles!inner(id, name),
  teacher_assignments(id, classes(name, level:levels(name), ${YEAR}))` as const;

const DEFAULT_SPECIALTIES = ['Arabe', 'Français', 'Anglais'];
const MOST_SPECIALTIES = 40;

/**
 * Trims before it compares, so "Arabe" and " Arabe " count once. Blank names fall out, and the
 * order of first appearance stays.
 */
const trimmedOnce = (names: readonly string[]) => [
  ...new Set(names.map((name) => name.trim()).filter(Boolean)),
];

export const fetchStaff = (schoolId: string, roleName?: string) => {
  const members = supabase
    .from('users')
    .select(`${MEMBER}, created_at`)
    .eq('school_id', schoolId)
    .neq('roles.name', 'Parent')
    .neq('status', 'archive')
    .order('last_name');
  // The role is asked for on top of the other filters, so 'Parent' finds nobody.
  return mapped(wrap(roleName ? members.eq('roles.name', roleName) : members), (rows) =>
    rows.map((row) => ({ ...row, teaching_specialties: row.teaching_specialties ?? [] })),
  );
};

export const fetchStaffById = (userId: string) =>
  wrap(
    supabase.from('users').select(`${MEMBER}, civility, access_scope`).eq('id', userId).single(),
  );

/** Who is active, and whether they were expected on the day that is given. */
export async function fetchAllStaff(schoolId: string, day?: string) {
  // Wider than the filter of `fetchStaff`: any role with "parent" in its name is left out, in
  // capitals or not.
  const staff = await mapped(
    wrap(
      supabase
        .from('users')
        .select('id, first_name, last_name, avatar_url, civility, roles!inner(name)')
        .eq('school_id', schoolId)
        .eq('status', 'actif')
        .not('roles.name', 'ilike', '%parent%')
        .order('first_name'),
    ),
    (rows) =>
      rows.map(({ roles, ...person }) => ({ ...person, role_name: roles.name, expected: true })),
  );
  // Without a day there is nothing to compare, and everybody stays `expected: true`.
  if (staff.error !== null || !day) return staff;
  const ids = staff.data.map(({ id }) => id);
  // Somebody for whom no days are known is not expected. If the days cannot be read, the whole
  // answer is an error.
  return mapped(fetchExpectedDays(ids, day, day), (days) =>
    staff.data.map((person) => ({ ...person, expected: days.get(person.id)?.has(day) ?? false })),
  );
}

export type RoleCount = { role_name: string; role_id: string; total: number; actifs: number };

export const fetchRoleCounts = (schoolId: string): Promise<Result<RoleCount[]>> =>
  mapped(
    wrap(
      supabase
        .from('users')
        .select('role_id, status, roles!inner(id, name)')
        .eq('school_id', schoolId)
        .neq('roles.name', 'Parent')
        .neq('status', 'archive'),
    ),
    (rows) => {
      // Counted by the name of the role: two roles of one name make one entry, with the `role_id`
      // of the first row met. A role without members has no entry.
      const counts = new Map<string, RoleCount>();
      for (const { role_id, status, roles } of rows) {
        const role_name = roles.name || 'Inconnu';
        const count = counts.get(role_name) ?? {
          role_name,
          role_id: role_id!,
          total: 0,
          actifs: 0,
        };
        // `total` takes in everyone who is not archived: two 'actif' and one of another status
        // give 3 and 2.
        count.total += 1;
        if (status === 'actif') count.actifs += 1;
        counts.set(role_name, count);
      }
      return [...counts.values()];
    },
  );

export const fetchRoles = (schoolId: string) =>
  wrap(
    supabase
      .from('roles')
      .select('id, name')
      .eq('school_id', schoolId)
      .neq('name', 'Parent')
      .order('name'),
  );

export const toggleStaffStatus = setUserStatus;

export async function fetchStaffSpecialties(schoolId: string): Promise<string[]> {
  const { data } = await readConfig(schoolId, ['staff_specialties']);
  // A failed read, a missing row and an empty list all come out as the defaults, so callers cannot
  // tell them apart.
  return data?.staff_specialties?.length ? data.staff_specialties : DEFAULT_SPECIALTIES;
}

/** Adds to the list as it is stored by now, and answers the whole of it. */
export async function addStaffSpecialty(schoolId: string, name: string): Promise<Result<string[]>> {
  const config = await readConfig(schoolId, ['staff_specialties']);
  // Must stop here: going on with the defaults after a failed read would overwrite the stored
  // list.
  if (config.error !== null) return config;
  const stored = config.data?.staff_specialties ?? [];
  // The first addition stores the defaults along with the new name: an empty list and "Chinois"
  // give Arabe, Français, Anglais, Chinois.
  const names = trimmedOnce([...(stored.length > 0 ? stored : DEFAULT_SPECIALTIES), name]);
  return mapped(updateStaffSpecialties(schoolId, names), () => names);
}

/**
 * Duplicates and blanks go before the cut, so they take up none of the 40 places.
 */
export const updateStaffSpecialties = (schoolId: string, names: readonly string[]) =>
  updateConfig(schoolId, { staff_specialties: trimmedOnce(names).slice(0, MOST_SPECIALTIES) });

export async function removeStaffSpecialty(name: string): Promise<Result<true>> {
  // Names are stored trimmed, so this one is trimmed to match them.
  const specialty = name.trim();
  if (!specialty) return failed('Spécialité invalide');
  return mapped(
    done(supabase.rpc('remove_staff_specialty', { p_specialty: specialty })),
    () => true as const,
  );
}

export type StaffForm = {
  /** Of the account to come, so that a second try does not make a second one. */
  id?: string;
  first_name: string;
  last_name: string;
  email: string;
  civility?: string | null;
  phone?: string | null;
  cin?: string | null;
  hire_date?: string | null;
  contract_type?: string | null;
  role_name: string;
  teaching_specialties: string[];
  access_scope?: 'all' | 'assigned' | null;
};

/** The server writes specialties and access with the account: an answer may come too late. */
export const createStaffMember = (form: StaffForm): Promise<Result<AccountCredentials>> =>
  invoke(
    'create-user-account',
    { ...form, teaching_specialties: trimmedOnce(form.teaching_specialties) },
    'Failed to create account',
  );

/**
 * The form in which addresses are compared and stored; a blank one becomes null.
 */
const address = (email: string | null | undefined) => email?.trim().toLowerCase() || null;

/** The address of someone who signs in is changed by the server, together with the sign-in. */
export async function updateStaffMember(userId: string, fields: TablesUpdate<'users'>) {
  // The key decides, not its value: an `email` that is null or undefined still counts as given,
  // and means none.
  if (!('email' in fields)) return updateUserProfile(userId, fields);
  const { email, ...others } = fields;
  const stored = await wrap(
    supabase.from('users').select('auth_id, email').eq('id', userId).maybeSingle(),
  );
  if (stored.error !== null) return stored;
  if (!stored.data) return failed('Staff not found');

  const wanted = address(email);
  // Both sides are brought to the same form, so a change of capitals or outer spaces alone does
  // not call the server. The stored address then stays as it is.
  if (wanted === address(stored.data.email)) return updateUserProfile(userId, others);
  // Without `auth_id` there is no sign-in to keep in step, so the address is written like any
  // other field and may be emptied.
  if (!stored.data.auth_id) return updateUserProfile(userId, { ...others, email: wanted });
  if (!wanted) return failed('Email required');
  const moved = await invoke(
    'update-parent-email',
    { parent_user_id: userId, new_email: wanted },
    'Email update failed',
  );
  // The other fields wait for the address: if the server refuses it, none of them is written.
  return moved.error === null ? updateUserProfile(userId, others) : moved;
}
