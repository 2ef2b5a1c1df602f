import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import type { RecordWithStudent } from '@/data/journal';
import { journalIcon, journalTitle } from '@/journal/vocabulary';
import { R, T } from '@/theme/tokens';
import { AnimatedPress, Icon } from '@/ui';

import { journalChips } from './journalChips';

type Props = { record: RecordWithStudent; onOpen: (id: string) => void };

/** An entry of the day as the homes list it. */
export const JournalRow = memo(function JournalRow({ record, onOpen }: Props) {
  const { t } = useTranslation();
  const { icon, color } = journalIcon(record);
  const { first_name, last_name } = record.student;
  return (
    <AnimatedPress accessibilityRole="button" onPress={() => onOpen(record.id)} style={styles.card}>
      <View style={[styles.badge, { backgroundColor: `${color}15` }]}>
        <Icon name={icon} size={20} color={color} />
      </View>
      <View style={styles.texts}>
        <Text numberOfLines={1} style={styles.title}>
          {`${journalTitle(record, t)} · ${first_name} ${last_name}`}
        </Text>
        <View style={styles.chips}>
          {journalChips(record, t).map((chip, index) => (
            <View key={index} style={styles.chip}>
              <Icon name={chip.icon} size={13} color={chip.color ?? T.placeholder} />
              <Text numberOfLines={1} style={[styles.fact, chip.color && { color: chip.color }]}>
                {chip.text}
              </Text>
            </View>
          ))}
        </View>
      </View>
    </AnimatedPress>
  );
});

const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    marginHorizontal: 16,
    marginBottom: 8,
    padding: 12,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  badge: {
    width: 40,
    height: 40,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
  },
  texts: { flex: 1, gap: 4 },
  title: { fontSize: 15, fontWeight: '600', color: T.label },
  chips: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 10, rowGap: 2 },
  chip: { flexDirection: 'row', alignItems: 'center', gap: 4, maxWidth: '100%' },
  fact: { flexShrink: 1, fontSize: 13, color: T.placeholder },
});
