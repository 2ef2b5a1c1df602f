/*
 * Covers what text and tag fields propose for typed text, and how a typed list becomes tags, with
 * case and accents ignored throughout.
 */
import { proposals, tagProposals, withTags } from './proposals';

const cities = ['Fès', 'Meknès', 'Salé', 'Témara', 'Tanger', 'Tétouan', 'Rabat', 'Casablanca'];

// 'fes' equals its single match once folded, so nothing is left to offer. 'fes ' finds the same
// city, but the space makes the text differ, and the city is still proposed.
test.each([
  ['', cities.slice(0, 6)],
  ['  ', cities.slice(0, 6)],
  ['NES', ['Meknès']],
  ['te', ['Témara', 'Tétouan']],
  ['fes', []],
  ['fes ', ['Fès']],
  ['Oujda', []],
])('a city field holding "%s" proposes %j', (value, expected) => {
  expect(proposals(cities, value)).toEqual(expected);
});

const allergies = ['Arachides', 'Œufs', 'Lait de vache', 'Lait de chèvre', 'Blé'];

test('tags: the chosen ones are not proposed again, and only a new text may be added as typed', () => {
  // 'Lait' is part of two suggestions but equals neither, so it may be added as typed.
  expect(tagProposals(allergies, ['lait de VACHE'], 'Lait ')).toEqual({
    proposals: ['Lait de chèvre'],
    isNew: true,
  });
  expect(tagProposals(allergies, [], 'ble')).toEqual({ proposals: ['Blé'], isNew: false });
  expect(tagProposals(allergies, [], 'oeuf').proposals).toEqual(['Œufs']);
  expect(tagProposals(allergies, ['Kiwi'], ' kiwi')).toEqual({ proposals: [], isNew: false });
  expect(tagProposals(allergies, allergies, ' ')).toEqual({ proposals: [], isNew: false });
});

test('no two tags read alike', () => {
  expect(withTags(['Blé'], ' Kiwi ')).toEqual(['Blé', 'Kiwi']);
  // 'BLE' repeats 'Blé', and 'lait' repeats the 'Lait' added just before it.
  expect(withTags(['Blé'], 'Arachides, BLE,, Lait, lait')).toEqual(['Blé', 'Arachides', 'Lait']);
  expect(withTags(['Blé'], 'BLE ')).toBeNull();
  expect(withTags([], '  ')).toBeNull();
});
