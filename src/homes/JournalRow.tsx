/*
 * Draws one journal record as a feed row: its icon, a title that joins the entry's own title with
 * the child's name, and a wrapping line of small facts. The row is memoised and calls onOpen with
 * the record's id, so a list can give the same function to its rows and spare those whose record
 * is unchanged.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import type { RecordWithStudent } from '@/data/journal';
import { inLine } from '@/i18n/leftToRight';
import { journalIcon, journalTitle } from '@/journal/vocabulary';
import { ink, T } from '@/theme/tokens';
import { Icon, nameOf } from '@/ui';

import { FeedRow } from './FeedRow';
import { journalChips } from './journalChips';

type Props = { record: RecordWithStudent; onOpen: (id: string) => void };

/** An entry of the day as the homes list it. */
export const JournalRow = memo(function JournalRow({ record, onOpen }: Props) {
  const { t } = useTranslation();
  return (
    <FeedRow
      {...journalIcon(record)}
      title={inLine(journalTitle(record, t), nameOf(record.student))}
      onPress={() => onOpen(record.id)}
    >
      <View style={styles.chips}>
        {journalChips(record, t).map((chip, index) => (
          <View key={index} style={styles.chip}>
            <Icon name={chip.icon} size={13} color={chip.color ?? T.placeholder} />
            <Text numberOfLines={1} style={[styles.fact, chip.color && { color: ink(chip.color) }]}>
              {chip.text}
            </Text>
          </View>
        ))}
      </View>
    </FeedRow>
  );
});

/**
 * A chip may grow as wide as the row but no wider; flexShrink on its text then lets a long fact be
 * cut to its one line.
 */
const styles = StyleSheet.create({
  chips: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 10, rowGap: 2 },
  chip: { flexDirection: 'row', alignItems: 'center', gap: 4, maxWidth: '100%' },
  fact: { flexShrink: 1, fontSize: 13, color: ink(T.placeholder) },
});
