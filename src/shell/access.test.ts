/*
 * Tries mayOpen with sample screens against a list of roles, and holds the keys of SCREENS against
 * the route files on disk, so that a screen added on one side alone fails.
 */
import { readdirSync } from 'node:fs';
import { join } from 'node:path';

import { mayOpen } from './access';
import { SCREENS } from './screens';

/**
 * filter keeps this order, so the expected lists below have to follow it.
 */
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

test('every screen says whom it is for', () => {
  // Names that begin with an underscore are left out: they are no screens.
  const files = readdirSync(join(__dirname, '../routes/(screens)'))
    .filter((file) => !file.startsWith('_'))
    .map((file) => file.replace('.tsx', ''));
  expect(files.sort()).toEqual(Object.keys(SCREENS).sort());
});
