/*
 * Checks, without a backend, how a draft becomes rows: who is asked, and what is written for each
 * thing. String is passed as the id maker, so each id is simply the key that requestsOf builds and
 * can be compared.
 */
import type { AccessibleClass } from '@/data/classes';

import { newSupplyDraft, requestsOf, type SupplyDraft, typedItem } from './supplyDraft';

const author = { school_id: 'school', reported_by: 'me' };
const group = (id: string, level: string): AccessibleClass => ({
  id,
  name: id,
  // As for a teacher who has only the own classes.
  level_id: '',
  school_id: 'school',
  level: { name: level, profile: 'PE' },
});
/**
 * Two classes share the level PS with another between them, so the level case must find both and
 * keep their order.
 */
const classes = [group('a', 'PS'), group('b', 'MS'), group('c', 'PS')];
/**
 * Holds one item unless a case overrides it, so the number of rows equals the number of targets.
 */
const draft = (values: Partial<SupplyDraft>): SupplyDraft => ({
  ...newSupplyDraft(),
  items: [typedItem(' Boîte ', 1)],
  ...values,
});

// Each case gives the draft's values and then the expected child or class ids in order. An empty
// list means that nothing would be sent.
test.each([
  ['nobody yet', {}, []],
  ['a child', { childIds: ['x'] }, ['x']],
  ['the first class', { target: 'class' }, ['a']],
  ['a class', { target: 'class', classId: 'b' }, ['b']],
  ['no level yet', { target: 'level' }, []],
  ['a level', { target: 'level', level: 'PS' }, ['a', 'c']],
  ['the school', { target: 'school' }, ['a', 'b', 'c']],
  ['no thing', { target: 'school', items: [] }, []],
] as const)('asks %s', (_, values, targets) => {
  const rows = requestsOf(draft(values as Partial<SupplyDraft>), classes, author, String);
  expect(rows.map(({ student_id, class_id }) => student_id ?? class_id)).toEqual(targets);
});

test('writes each thing with its amount, also two of one name, and nothing for what was left empty', () => {
  const items = [
    { ...typedItem('Boîte', 3), itemTypeId: 'box', isCustom: false },
    typedItem(' Boîte ', 1),
  ];
  const rows = requestsOf(draft({ childIds: ['x'], items, notes: '  ' }), classes, author, String);
  expect(rows).toMatchObject([
    { item_type_id: 'box', item_label_snapshot: 'Boîte', qty_label: '3' },
    { item_type_id: null, item_label_snapshot: 'Boîte', qty_label: null },
  ]);
  // Label and child are the same in both rows; only the item's own id in the key tells them apart.
  expect(rows[0]!.id).not.toBe(rows[1]!.id);
  expect(rows[1]).toMatchObject({ ...author, notes: null, due_date: null, is_urgent: false });
});
