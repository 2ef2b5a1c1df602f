/*
 * Checks the rules of a thread without any screen: which switch closes which pair of roles, how
 * copies of a message are merged, and how rows are grouped under days. The messages are built so
 * that the id is also the body and the minute of creation, which lets a whole thread be compared
 * as one short string.
 */
import { addMinutes, startOfDay, subMinutes } from 'date-fns';

import { isConversationLocked, type ThreadMessage, threadOf, threadRows } from './thread';

/**
 * Unless overridden, all copies share one time of change, so a tie between two copies is the
 * normal case here.
 */
const message = (id: string, fields: Partial<ThreadMessage> = {}) =>
  ({
    id,
    sender_id: 'me',
    body: id,
    created_at: `2027-01-04T10:0${id}:00+00:00`,
    updated_at: '2027-01-04T11:00:00+00:00',
    ...fields,
  }) as ThreadMessage;
const bodies = (thread: ThreadMessage[]) => thread.map(({ body }) => body).join(' ');

test.each([
  ['parent', 'teacher', 'toTeacher'],
  ['parent', 'Enseignant', 'toTeacher'],
  ['parent', 'Éducatrice', 'toTeacher'],
  ['enseignante', 'Parent', 'toTeacher'],
  ['parent', 'Directrice', 'toDirector'],
  ['parent', 'director', 'toDirector'],
  ['parent', 'Secrétaire', 'none'],
  ['directrice', 'Parent', 'none'],
  ['comptable', 'parent', 'none'],
  ['enseignante', 'Directrice', 'none'],
  ['parent', '', 'none'],
])('%s to %s is closed by the switch: %s', (mine, theirs, closing) => {
  // Turns off one switch at a time and collects those that lock the pair. A pair locked by both
  // would give a joined name and match no row of the table.
  const closedBy = (['toDirector', 'toTeacher'] as const).filter((off) =>
    isConversationLocked(mine, theirs, {
      parentToDirector: off !== 'toDirector',
      parentToTeacher: off !== 'toTeacher',
    }),
  );
  expect(closedBy.join() || 'none').toBe(closing);
});

test('a thread joins what was loaded, sent and heard; of two copies the later change counts', () => {
  const loaded = [
    message('1', { is_read: true, updated_at: '2027-01-04T12:00:00+00:00' }),
    message('5'),
  ];
  const sent = [
    message('4', { _error: true, created_at: '2027-01-01T00:00:00Z' }),
    message('3', { _photo: 'file' }),
    // Its answer got lost, and this phone's clock is fast.
    message('5', { _error: true, updated_at: '2027-01-04T13:00:00+00:00' }),
  ];
  const heard = [message('2'), message('1', { is_read: false }), message('3', { body: 'gone' })];
  const thread = threadOf(loaded, sent, heard);
  // Message 3 was changed at the same time in both copies, so the one heard later wins. Message 4
  // is the oldest by its date but still waits, so it comes last.
  expect(bodies(thread)).toBe('1 2 gone 5 4');
  expect(thread[0]!.is_read).toBe(true);
  expect(thread[2]!._photo).toBe('file');
  expect(thread[3]!._error).toBeUndefined();
});

test('messages stand in groups under the days of this phone, the newest first', () => {
  // Built from local midnight, so the messages fall on two days in whatever time zone the test
  // runs.
  const midnight = startOfDay(new Date());
  const at = (moment: Date) => ({ created_at: moment.toISOString() });
  const rows = threadRows([
    message('1', at(subMinutes(midnight, 2))),
    message('2', at(addMinutes(midnight, 2))),
    message('3', at(addMinutes(midnight, 3))),
    message('4', { ...at(addMinutes(midnight, 4)), sender_id: 'other' }),
  ]);
  const shape = rows.map((row) =>
    'day' in row ? 'day' : row.message.body + (row.lastOfGroup ? '|' : ''),
  );
  // A bar marks the end of a group: 3 ends one because the sender changes, 1 because the day does.
  expect(shape).toEqual(['4|', '3|', '2', 'day', '1|', 'day']);
});
