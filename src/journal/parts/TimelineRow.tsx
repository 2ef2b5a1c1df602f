/*
 * Draws one line of the day's journal as a button, for either a record or a filmed moment.
 * `lookOf` reduces both to an icon, a colour, a title and a detail, which go to `TL` with the
 * time. The row is memoized, so `line` and `onOpen` must keep their identity for a redraw to be
 * skipped.
 */
import type { TFunction } from 'i18next';
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet } from 'react-native';

import { inLine } from '@/i18n/leftToRight';
import { momentNames } from '@/moments/momentNames';
import { R, T } from '@/theme/tokens';
import { nameOf, TL } from '@/ui';

import type { DayLine } from '../journalDay';
import { describeJournalRecord, hourMinute, journalIcon, journalTitle } from '../vocabulary';

type Props = {
  line: DayLine;
  first: boolean;
  last: boolean;
  onOpen: (line: DayLine) => void;
};

/**
 * A line without a `record` is a moment, and this test lets TypeScript treat `moment` as present.
 */
function lookOf({ record, moment }: DayLine, t: TFunction) {
  if (!record) {
    // With `||` an empty caption also falls back to the number of children, and a missing number
    // counts as 0.
    return {
      icon: 'videocam-outline',
      color: T.pink,
      title: inLine(t('moments.short'), momentNames(moment)),
      detail:
        moment.caption || t('moments.new.selectedCount', { count: moment.children_count ?? 0 }),
    } as const;
  }
  return {
    ...journalIcon(record),
    title: inLine(journalTitle(record, t), nameOf(record.student)),
    detail: describeJournalRecord(record, t),
  };
}

/** An entry in the journal of the day. */
export const TimelineRow = memo(function TimelineRow({ line, first, last, onOpen }: Props) {
  const { t } = useTranslation();
  // A line that is alone in its day is both first and last, and gets all four corners rounded.
  return (
    <Pressable
      accessibilityRole="button"
      onPress={() => onOpen(line)}
      style={({ pressed }) => [
        styles.row,
        first && styles.first,
        last && styles.last,
        pressed && styles.pressed,
      ]}
    >
      <TL time={hourMinute(line.time)} last={last} {...lookOf(line, t)} />
    </Pressable>
  );
});

const styles = StyleSheet.create({
  row: { marginHorizontal: 16, overflow: 'hidden' },
  first: { borderTopStartRadius: R.card, borderTopEndRadius: R.card },
  last: { borderBottomStartRadius: R.card, borderBottomEndRadius: R.card },
  pressed: { opacity: 0.6 },
});
