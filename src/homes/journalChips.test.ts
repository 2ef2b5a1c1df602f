/*
 * Checks which chips a journal entry yields and in what order, with the real French wording, and
 * that a mood chip carries the colour of its tone.
 */
import type { DailyRecord } from '@/data/journal';
import { t } from '@/i18n';
import { T } from '@/theme/tokens';

import { journalChips } from './journalChips';

/**
 * Strips the isolate marks U+2066 and U+2069 that may surround left-to-right text, so expected
 * strings can be written plainly. The default time becomes the 14:20 chip unless a nap brings its
 * own times.
 */
const texts = (record: Partial<DailyRecord>) =>
  journalChips({ time: '14:20:00', ...record } as DailyRecord, t).map(({ text }) =>
    text.replace(/[\u2066\u2069]/g, ''),
  );

test.each<[string, Partial<DailyRecord>, string[]]>([
  [
    'a bottle',
    { record_type: 'meal', meal_type: 'biberon_infantile', quantity: '150ml', meal_detail: 'bien' },
    ['150ml', 'Bien bu', '14:20'],
  ],
  [
    'a nap that has ended',
    { record_type: 'nap', nap_start: '13:05:00', nap_end: '14:10:00', nap_quality: 'paisible' },
    ['1h05', 'Paisible', '13:05 → 14:10'],
  ],
  ['a nap that runs', { record_type: 'nap', nap_start: '13:05:00' }, ['13:05']],
  ['an arrival', { record_type: 'checkin' }, ['14:20']],
])('%s in chips', (_, record, chips) => expect(texts(record)).toEqual(chips));

test('a chip has the colour of what it tells', () => {
  const [mood] = journalChips({ record_type: 'mood', mood: 'triste' } as DailyRecord, t);
  expect(mood).toMatchObject({ text: 'Triste', color: T.red });
});
