import type { fetchRoles, fetchStaffById, StaffForm } from '@/data/staff';
import type { Answered } from '@/data/result';

import { isClassRole } from './members';

/** What the direction types of a member; the role by its stored name. */
export type MemberForm = {
  civility: string;
  first_name: string;
  last_name: string;
  email: string;
  phone: string;
  cin: string;
  /** "yyyy-MM-dd", or empty. */
  hire_date: string;
  contract: string;
  role: string;
  access_scope: 'all' | 'assigned';
};

export const NEW_MEMBER: MemberForm = {
  civility: 'Mme',
  first_name: '',
  last_name: '',
  email: '',
  phone: '',
  cin: '',
  hire_date: '',
  contract: 'CDI',
  role: 'Enseignant',
  access_scope: 'assigned',
};

export const CIVILITIES = [
  ['Mr', 'profil.monsieur'],
  ['Mme', 'profil.madame'],
] as const;

export const ROLES = [
  ['Enseignant', 'home.enseignant'],
  ['Assistant(e)', 'home.assistant'],
  ['Secrétaire', 'home.secretaire'],
  ['Comptable', 'home.comptable'],
] as const;

export const CONTRACTS = [
  ['CDI', 'home.cdi'],
  ['CDD', 'home.cdd'],
  ['Vacataire', 'home.vacataire'],
  ['Stagiaire', 'home.stagiaire'],
] as const;

type StoredMember = Answered<typeof fetchStaffById>;

/**
 * The form of a stored member. Nobody has decided on an empty access yet, nor on that of a role without
 * groups: both open as the narrow one, and an open form keeps what it shows.
 */
export function formOf(
  member: StoredMember,
  undecided: MemberForm['access_scope'] = 'assigned',
): MemberForm {
  const stored = member.contract_type || NEW_MEMBER.contract;
  const [contract = stored] =
    CONTRACTS.find(([id]) => id.toLowerCase() === stored.toLowerCase()) ?? [];
  const isDecided = isClassRole(member.roles.name) && member.access_scope !== null;
  return {
    civility: member.civility || NEW_MEMBER.civility,
    first_name: member.first_name ?? '',
    last_name: member.last_name ?? '',
    email: member.email ?? '',
    phone: member.phone ?? '',
    cin: member.cin ?? '',
    hire_date: member.hire_date ?? '',
    contract,
    role: member.roles.name,
    access_scope: isDecided ? (member.access_scope as MemberForm['access_scope']) : undecided,
  };
}

export const isNamed = ({ first_name, last_name }: MemberForm) =>
  first_name.trim() !== '' && last_name.trim() !== '';

export const isAddress = (email: string) => email.trim() !== '' && email.includes('@');

const cardOf = (form: MemberForm) => ({
  first_name: form.first_name.trim(),
  last_name: form.last_name.trim(),
  civility: form.civility || null,
  phone: form.phone.trim() || null,
  cin: form.cin.trim() || null,
  hire_date: form.hire_date || null,
  contract_type: form.contract.toLowerCase() || null,
});

/** Who works with no group sees them all. */
const accessOf = ({ role, access_scope }: MemberForm) => (isClassRole(role) ? access_scope : 'all');

export const newMember = (form: MemberForm, specialties: string[]): StaffForm => ({
  ...cardOf(form),
  email: form.email.trim().toLowerCase(),
  role_name: form.role,
  access_scope: accessOf(form),
  teaching_specialties: isClassRole(form.role) ? specialties : [],
});

/** What changes of a member. A new role that the school does not have leaves role and access alone. */
export function changesOf(
  form: MemberForm,
  storedRole: string,
  roles: Answered<typeof fetchRoles>,
) {
  const role = roles.find(({ name }) => name === form.role);
  const roleKept = !role && form.role !== storedRole;
  return {
    roleKept,
    changes: {
      ...cardOf(form),
      email: form.email.trim() || null,
      ...(role && { role_id: role.id }),
      ...(!roleKept && { access_scope: accessOf(form) }),
    },
  };
}
