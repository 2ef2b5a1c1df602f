/*
 * Fixes how a request reads on screen: its due text, colours, day, family line and search. The
 * expected words are French, so t must answer in French here. Today's date is handed to dueLine,
 * which keeps those cases independent of the clock.
 */
import type { SupplyRequest } from '@/data/supplies';
import { t } from '@/i18n';
import { T } from '@/theme/tokens';

import { byDay, dotsOf, dueLine, familyLine, matches, statusColor } from './supplyRequest';

/**
 * The cast lets a case name only the fields that the tested function reads.
 */
const request = (values: Partial<SupplyRequest>) =>
  ({ status: 'pending', is_urgent: false, ...values }) as SupplyRequest;

// Today is the 10th: that day and the next are red, three days ahead is orange and four is indigo.
// A date that has passed, or a request no longer open, is grey however near it is.
test.each([
  ['2027-03-09', true, 'échéance passée', T.placeholder],
  ['2027-03-10', true, "Aujourd'hui", T.red],
  ['2027-03-11', true, 'demain', T.red],
  ['2027-03-13', true, 'dans 3 j', T.orange],
  ['2027-03-14', true, 'dans 4 j', T.indigo],
  ['2027-03-11', false, 'demain', T.placeholder],
])('due on %s (open: %s) reads "%s"', (due, open, text, color) => {
  const line = dueLine(due, open, '2027-03-10', t);
  // Only the words after the dot are checked, not the date written before them.
  expect(line.text).toMatch(new RegExp(` · ${text}$`));
  expect(line.color).toBe(color);
});

test('the status shows before the urgency only once the thing was brought', () => {
  const statuses = ['pending', 'acknowledged', 'resolved', 'cancelled'];
  const colors = (is_urgent: boolean) =>
    statuses.map((status) => statusColor(request({ status, is_urgent })));
  expect(colors(false)).toEqual([T.orange, T.blue, T.green, T.placeholder]);
  // Urgent red covers every status except resolved, even cancelled.
  expect(colors(true)).toEqual([T.red, T.red, T.green, T.red]);
  const cancelled = request({ status: 'cancelled' });
  // Four requests give three dots in the order of the list. A cancelled one is orange here,
  // although statusColor gives it the placeholder tone.
  expect(dotsOf([cancelled, request({ is_urgent: true }), cancelled, cancelled])).toEqual([
    T.orange,
    T.red,
    T.orange,
  ]);
});

test('a request stands on the day that its time shows on this phone', () => {
  // Months count from 0, so 2 is March. The two times lie twenty minutes apart on either side of
  // local midnight; away from UTC both ISO strings can carry the same date, so cutting the day out
  // of the string would fail.
  const late = new Date(2027, 2, 10, 23, 50).toISOString();
  const early = new Date(2027, 2, 11, 0, 10).toISOString();
  const days = byDay([request({ created_at: early }), request({ created_at: late })]);
  expect([...days.keys()]).toEqual(['2027-03-11', '2027-03-10']);
});

test('a family reads what it did last', () => {
  const created_at = '2027-03-10T09:00:00Z';
  const acknowledged_at = '2027-03-11T09:00:00Z';
  const line = (values: Partial<SupplyRequest>) =>
    familyLine(request({ created_at, ...values }), t);
  expect(line({})).toMatch(/^Demandé le 10 mars/);
  expect(line({ status: 'acknowledged', acknowledged_at })).toMatch(/^Vu le 11 mars/);
  // Without a time for the acknowledgement the line falls back to when the request was made.
  expect(line({ status: 'acknowledged', acknowledged_at: null })).toMatch(/^Demandé le/);
  // Both times are set and equal, so the status has to decide the wording.
  expect(line({ status: 'resolved', acknowledged_at, resolved_at: acknowledged_at })).toMatch(
    /^Apporté le 11 mars/,
  );
});

test('a search looks at the thing, the child and the class', () => {
  const student = { id: '1', first_name: 'Inès', last_name: 'Alami', class: null };
  const wanted = request({ item_label_snapshot: 'Gâteau', student, class: null });
  // An empty search matches, and outer spaces, case and accents do not count. The class is null on
  // both the request and the child, which must not break the search.
  expect(['', ' gateau ', 'ines', 'ALAMI'].every((text) => matches(wanted, text))).toBe(true);
  expect(matches(wanted, 'couches')).toBe(false);
});
