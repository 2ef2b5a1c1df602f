import type { TFunction } from 'i18next';

import type { Profile } from '@/session/useAuth';

const LABELS = {
  directeur: 'common.roleDirecteur',
  directrice: 'common.roleDirectrice',
  secretaire: 'common.roleSecretaire',
  comptable: 'common.roleComptable',
  parent: 'common.roleParent',
} as const;

const TEACHERS = ['enseignant', 'educateur', 'educatrice'];

/** What a person is called in the school. A role of the school's own goes by its name. */
export function roleLabel(
  { role_name, civility }: Pick<Profile, 'role_name' | 'civility'>,
  t: TFunction,
): string {
  if (TEACHERS.includes(role_name)) {
    return t(civility === 'Mr' ? 'common.roleEducateur' : 'common.roleEducatrice');
  }
  const label = LABELS[role_name as keyof typeof LABELS];
  return label ? t(label) : role_name.charAt(0).toUpperCase() + role_name.slice(1);
}
