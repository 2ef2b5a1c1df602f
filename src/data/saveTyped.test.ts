/*
 * Checks how a form is merged with a row that somebody else may have changed meanwhile. The first
 * table gives `typedOver` one stored and one typed form, with the opened one as all that was
 * shown. The later tests go through `saveTyped` by way of `storedAfter`, which plays a series of
 * tries against a row held in memory, where a try may be stored, lost or refused.
 */
import { failed, ok } from './result';
import { saveTyped, type Together, typedOver } from './saveTyped';

const opened = {
  name: 'Ali',
  type: 'fixe',
  value: 5,
  allergies: ['Lait', 'Kiwi'],
  profile: { nap: true, diet: 'sans porc' },
};
const TOGETHER: Together<typeof opened> = [['type', 'value']];
/**
 * Both arguments are laid over `opened`, so a case names only what differs from it.
 */
const laid = (elsewhere: object, here: object) =>
  typedOver({ ...opened, ...elsewhere }, [opened], { ...opened, ...here }, TOGETHER);

test.each([
  ['what is not typed here stays as it is stored', { name: 'Aya' }, {}, { name: 'Aya' }],
  ['fields count singly', { name: 'Aya' }, { value: 6 }, { name: 'Aya', value: 6 }],
  [
    'but for those that belong together',
    { type: 'pourcentage', value: 10 },
    { value: 6 },
    { type: 'fixe', value: 6 },
  ],
  [
    'fields within a field count singly too',
    { profile: { nap: false, diet: 'sans porc' } },
    { profile: { nap: true, diet: '' } },
    { profile: { nap: false, diet: '' } },
  ],
  [
    'what both have added to a list is there, what either has taken out is gone',
    { allergies: ['Kiwi', 'Œufs'] },
    { allergies: ['Lait', 'Arachides', 'Œufs'] },
    { allergies: ['Œufs', 'Arachides'] },
  ],
  [
    'a list put in another order here keeps that order',
    { allergies: ['Lait', 'Kiwi', 'Œufs'] },
    { allergies: ['Kiwi', 'Lait'] },
    { allergies: ['Kiwi', 'Lait', 'Œufs'] },
  ],
])('%s', (_rule, elsewhere, here, expected) => {
  expect(laid(elsewhere, here)).toEqual({ ...opened, ...expected });
});

/**
 * The form is sent as it stood at each try, and only the last one is answered. A colleague's change may come before
 * any of them, and each may have arrived or not: what is stored in the end, in all these cases. Reopened, the form is
 * filled anew for each try, from the row that its page still shows.
 */
async function storedAfter(
  tries: object[],
  elsewhere: (row: typeof opened) => object,
  error: string | null,
  isReopened = false,
) {
  const rows = [];
  // `arrived` holds one bit for each of the first two tries: 2 means that the first was lost and
  // the second stored. Two bits are enough for three tries, as the last is always answered. Three
  // tries thus make 3 × 4 = 12 cases.
  const cases = tries.flatMap((_, before) => [0, 1, 2, 3].map((arrived) => ({ before, arrived })));
  for (const { before, arrived } of cases) {
    // `saveTyped` remembers tries by the identity of this object. A copy for each case keeps the
    // tries of one case out of the next.
    const first = { ...opened };
    let row = opened;
    for (const [index, typed] of tries.entries()) {
      // The colleague changes the row as it stands at that moment, with the tries that have
      // arrived by then.
      if (index === before) row = { ...row, ...elsewhere(row) };
      const isLast = index === tries.length - 1;
      await saveTyped({
        opened: isReopened ? { ...opened } : first,
        row: isReopened ? first : null,
        typed: { ...opened, ...typed },
        together: TOGETHER,
        stored: Promise.resolve(ok(row)),
        write: async (latest) => {
          const isAnswered = isLast || error === null;
          // A try without an answer is stored if its bit is set, though the form hears of a
          // failure either way. With any other error nothing is stored before the last try.
          if (isAnswered || (error === 'NO_ANSWER' && arrived & (1 << index))) row = latest;
          return isAnswered ? ok(null) : failed(error);
        },
      });
    }
    // As a set, the list is compared without its order, which depends on who came first.
    rows.push({ ...row, allergies: new Set(row.allergies) });
  }
  return rows;
}

test.each([
  [
    'an item put back into a list is there, and so is what a colleague has added',
    [{ allergies: ['Kiwi'] }, { allergies: ['Kiwi', 'Lait'] }],
    ({ allergies }) => ({ allergies: [...allergies, 'Œufs'] }),
    { allergies: new Set(['Lait', 'Kiwi', 'Œufs']) },
  ],
  [
    'an item that was added and taken out again is gone',
    [{ allergies: ['Lait', 'Kiwi', 'Soja'] }, { allergies: ['Lait'] }, {}],
    () => ({ name: 'Aya' }),
    { name: 'Aya' },
  ],
  [
    'a field put back within a field is stored, the others stay as a colleague has changed them',
    [{ profile: { nap: true, diet: '' } }, { name: 'Aya' }],
    ({ profile }) => ({ profile: { ...profile, nap: false } }),
    { name: 'Aya', profile: { nap: false, diet: 'sans porc' } },
  ],
  [
    'a value put back is stored with what belongs to it',
    [{ value: 6 }, { value: 7 }, {}],
    () => ({ type: 'pourcentage', value: 10 }),
    {},
  ],
  [
    'what was never typed is not',
    [{ name: 'Aya' }, { name: 'Ali' }, { name: 'Aya' }],
    () => ({ value: 10, profile: { nap: false, diet: '' } }),
    { name: 'Aya', value: 10, profile: { nap: false, diet: '' } },
  ],
] satisfies [string, object[], (row: typeof opened) => object, object][])(
  'after tries without an answer %s',
  async (_rule, tries, elsewhere, expected) => {
    // Fields that a case does not name must end as they were opened: `{}` expects 'fixe' and 5
    // again, although 6, 7 and the colleague's 10 came between.
    const row = { ...opened, allergies: new Set(opened.allergies), ...expected };
    for (const isReopened of [false, true]) {
      const rows = await storedAfter(tries, elsewhere, 'NO_ANSWER', isReopened);
      expect(rows).toEqual(rows.map(() => row));
    }
  },
);

test('a value put back after a refusal leaves what a colleague has stored', async () => {
  // The refused 1e9 is not kept as something shown, so the 5 of the second try equals all that the
  // form has shown and counts as untyped.
  const rows = await storedAfter([{ value: 1e9 }, {}], () => ({ value: 7 }), 'TOO_LARGE: …');
  expect(rows.map(({ value }) => value)).toEqual(rows.map(() => 7));
});

test('a value put back after a success is stored', async () => {
  // Here the 6 was stored and is remembered. The 5 differs from it and is therefore typed,
  // although it is what the form was opened with.
  const rows = await storedAfter([{ value: 6 }, {}], () => ({}), null);
  expect(rows.map(({ value }) => value)).toEqual(rows.map(() => opened.value));
});

test('a value saved stays when the form is reopened before its page has read the row anew', async () => {
  // The second form still shows 5, from the old row. The success has cleared the tries of that
  // row, so this 5 is not taken for a value put back over the stored 6.
  const rows = await storedAfter([{ value: 6 }, { name: 'Aya' }], () => ({}), null, true);
  expect(rows.map(({ name, value }) => [name, value])).toEqual(rows.map(() => ['Aya', 6]));
});
