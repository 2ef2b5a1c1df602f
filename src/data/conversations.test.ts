/*
 * Checks which member sidesOf puts on the parent side, by role and by reader.
 */
import { type ConversationPair, sidesOf } from './conversations';

const pair = (a: string, b: string) =>
  ({
    user_a: { id: 'a', role_name: a },
    user_b: { id: 'b', role_name: b },
  }) as ConversationPair;

// Two colleagues default to user_b as parent; when b reads, a takes that side.
test.each([
  ['Parent', 'Enseignante', undefined, 'a'],
  ['Enseignante', 'Parent', undefined, 'b'],
  ['Enseignante', 'Directrice', undefined, 'b'],
  ['Enseignante', 'Directrice', 'b', 'a'],
])('between %s and %s, read by %s, the parent side is %s', (a, b, reader, side) => {
  expect(sidesOf(pair(a, b), reader).parent.id).toBe(side);
});
