/*
 * Gives a family's account the texts and looks it is listed with. familyInitials builds on
 * parentsOf, so a family without a father takes its initials from the mother's name. The labels of
 * accountState are translation keys, which the caller has yet to translate.
 */
import type { ParentAccount } from '@/data/families';
import { T } from '@/theme/tokens';

type Names = Pick<ParentAccount, 'father_name' | 'mother_name'>;

/** "Omar El Idrissi & Salma Bennani" */
export const parentsOf = ({ father_name, mother_name }: Names) =>
  [father_name, mother_name].filter(Boolean).join(' & ') || '—';

/** Of the first two words: "OE" */
export const familyInitials = (family: Names) =>
  parentsOf(family)
    .split(' ')
    .slice(0, 2)
    .map((word) => [...word][0])
    .join('');

/** "Lina, Adam" */
export const childrenOf = ({ children }: Pick<ParentAccount, 'children'>, comma: string) =>
  children.map(({ first_name }) => first_name).join(comma);

/**
 * Serves families without an account, and also any status that LOOKS doesn't hold.
 */
const NONE = { icon: 'person-add-outline', color: T.orange } as const;
const LOOKS = {
  actif: { icon: 'checkmark-circle-outline', color: T.green },
  bloque: { icon: 'close-circle-outline', color: T.red },
} as const;

type Account = Pick<ParentAccount, 'parent_user_id' | 'user_status'>;

/** Whether the parents of a family can sign in. */
export function accountState({ parent_user_id, user_status }: Account) {
  if (!parent_user_id) return { ...NONE, label: 'parents.noAccount' } as const;
  // The label depends on 'actif' alone: 'inactif' or null takes the icon and colour of NONE, yet
  // is labelled as blocked.
  const look = LOOKS[user_status as keyof typeof LOOKS] ?? NONE;
  return {
    ...look,
    label: user_status === 'actif' ? 'parents.active' : 'parents.blocked',
  } as const;
}
