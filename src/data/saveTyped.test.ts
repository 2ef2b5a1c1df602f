import { failed, ok } from './result';
import { saveTyped, typedOver } from './saveTyped';

const opened = {
  name: 'Ali',
  type: 'fixe',
  value: 5,
  allergies: ['Lait', 'Kiwi'],
  profile: { nap: true, diet: 'sans porc' },
};
const laid = (elsewhere: object, here: object) =>
  typedOver({ ...opened, ...elsewhere }, opened, { ...opened, ...here }, [['type', 'value']]);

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

test.each([
  ['has arrived', { ...opened, name: 'Aya', allergies: ['Kiwi'] }],
  ['has not', opened],
])(
  'what is put back is stored, whether the save before it, without an answer, %s',
  async (_, now) => {
    const save = (typed: typeof opened, stored: typeof opened, answer = ok(0)) => {
      const write = jest.fn(async () => answer);
      return saveTyped({ opened, typed, stored: Promise.resolve(ok(stored)), write }).then(
        () => (write.mock.lastCall as unknown[])[0],
      );
    };
    const first = { ...opened, name: 'Aya', allergies: ['Kiwi'] };
    await save(first, opened, failed('NO_ANSWER') as never);
    expect(await save(first, now)).toEqual(first);
    const before = { ...opened, allergies: expect.arrayContaining(opened.allergies) };
    expect(await save(opened, now, failed('NO_ANSWER') as never)).toEqual(before);
    expect(await save(opened, now)).toEqual(before);
  },
);
