/*
 * Checks that civility decides a teacher's title, and that unlisted or empty role names pass
 * without a translation.
 */
import { t } from '@/i18n';

import { roleLabel } from './roleLabel';

test.each([
  ['enseignant', null, 'Éducatrice'],
  ['enseignant', 'Mr', 'Éducateur'],
  ['educatrice', 'Mme', 'Éducatrice'],
  ['secretaire', 'Mr', 'Secrétaire'],
  ['assistant(e)', null, 'Assistant(e)'],
  ['', null, ''],
])('%s (%s) is called %s', (role_name, civility, label) => {
  expect(roleLabel({ role_name, civility }, t)).toBe(label);
});
