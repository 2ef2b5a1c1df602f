/*
 * Checks the initials drawn for a school's name and the text key chosen for a job title.
 */
import { directionServiceKey, schoolInitials } from './schoolBrand';

// 'École' is a stop word, yet gives its own initial when no other word is left.
test.each([
  ['École Les Petits Lutins', 'PL'],
  ['La Ruche', 'R'],
  ['la ruche', 'R'],
  ['École', 'É'],
  ['', '?'],
  [null, '?'],
])('the school %s is shown as %s', (name, initials) => {
  expect(schoolInitials(name)).toBe(initials);
});

test.each([
  ['Secrétaire', 'home.secretaire'],
  ['COMPTABLE', 'home.comptable'],
  ['directrice', 'messagerie.grpDirection'],
  [null, 'messagerie.grpDirection'],
])('%s works in the service %s', (title, key) => {
  expect(directionServiceKey(title)).toBe(key);
});
