import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet } from 'react-native';

import { R } from '@/theme/tokens';
import { TL } from '@/ui';

import type { DayRecord } from '../journalDay';
import { describeJournalRecord, hourMinute, journalIcon, journalTitle } from '../vocabulary';

type Props = { record: DayRecord; first: boolean; last: boolean; onOpen: (id: string) => void };

/** An entry in the journal of the day. */
export const TimelineRow = memo(function TimelineRow({ record, first, last, onOpen }: Props) {
  const { t } = useTranslation();
  const { first_name, last_name } = record.student;
  return (
    <Pressable
      accessibilityRole="button"
      onPress={() => onOpen(record.id)}
      style={({ pressed }) => [
        styles.row,
        first && styles.first,
        last && styles.last,
        pressed && styles.pressed,
      ]}
    >
      <TL
        time={hourMinute(record.time)}
        title={`${journalTitle(record, t)} · ${first_name} ${last_name}`}
        detail={describeJournalRecord(record, t)}
        last={last}
        {...journalIcon(record)}
      />
    </Pressable>
  );
});

const styles = StyleSheet.create({
  row: { marginHorizontal: 16, overflow: 'hidden' },
  first: { borderTopStartRadius: R.card, borderTopEndRadius: R.card },
  last: { borderBottomStartRadius: R.card, borderBottomEndRadius: R.card },
  pressed: { opacity: 0.6 },
});
