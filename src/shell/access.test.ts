import { mayOpen } from './access';

const EVERYBODY = ['directrice', 'secretaire', 'comptable', 'enseignant', 'parent', 'chauffeur'];

test.each([
  ['facturation', ['directrice']],
  ['staff-pointage', ['directrice']],
  ['journal-form', ['directrice', 'secretaire', 'comptable', 'enseignant', 'chauffeur']],
  ['moment-new', ['directrice', 'secretaire', 'comptable', 'enseignant', 'chauffeur']],
  ['parent-a-apporter', ['parent']],
  ['facturation-detail', EVERYBODY],
  ['reset-password', EVERYBODY],
])('%s is for %j', (screen, roles) => {
  expect(EVERYBODY.filter((role) => mayOpen(role, screen))).toEqual(roles);
  expect(mayOpen('', screen)).toBe(true);
});
