/*
 * Checks which of a child's naps the board shows and with what status, and how the length of a nap
 * is worded.
 */
import { calcDuration, napBoard } from './napBoard';

/**
 * Each nap is Lina's, so Adam must stay awake in every case.
 */
const nap = (id: string, nap_start: string | null, nap_end: string | null) => ({
  id,
  student_id: 'lina',
  nap_start,
  nap_end,
  nap_quality: null,
});

const morning = nap('morning', '09:30', '10:15');
const afternoon = nap('afternoon', '13:00', '14:20');
const running = nap('running', '13:05', null);

// A running nap wins wherever it stands; among finished ones the first stays.
test.each([
  ['no nap', [], 'awake', undefined],
  ['a nap that runs', [running], 'sleeping', 'running'],
  ['one that runs after another', [morning, running], 'sleeping', 'running'],
  ['one that runs before another', [running, nap('late', '14:00', '14:30')], 'sleeping', 'running'],
  ['two that are over', [morning, afternoon], 'done', 'morning'],
  ['an end alone', [nap('end', null, '14:00')], 'awake', undefined],
] as const)('%s', (_case, naps, status, shown) => {
  const [lina, adam] = napBoard([{ id: 'lina' }, { id: 'adam' }], naps);
  expect([lina!.status, lina!.nap?.id]).toEqual([status, shown]);
  expect(adam!.status).toBe('awake');
});

// 09:58:30 to 12:03 counts as 2h05, though half a minute is lacking. An end before the start, even
// just past midnight, reads as the shortest nap.
test.each([
  ['09:58', '09:58', '< 1 min'],
  ['09:58', '10:43', '45 min'],
  ['09:58:30', '12:03', '2h05'],
  ['13:00', '12:59', '< 1 min'],
  ['23:50', '00:20', '< 1 min'],
])('from %s to %s: %s', (start, end, text) => {
  expect(calcDuration(start, end)).toBe(text);
});
