import { addWeeks } from 'date-fns';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { T } from '@/theme/tokens';
import { Icon } from '@/ui';

import { getWeekNumber } from '../week';

type Props = {
  monday: Date;
  /** The days of the week in words. */
  range: string;
  onMove: (weeks: 1 | -1) => void;
  onToday?: () => void;
};

/** Names the week and leads to its neighbours. */
export function WeekBar({ monday, range, onMove, onToday }: Props) {
  const { t } = useTranslation();
  const titleOf = (week: Date) => `${t('cantine.semaine')} ${getWeekNumber(week)}`;
  const arrow = (weeks: 1 | -1) => (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={titleOf(addWeeks(monday, weeks))}
      onPress={() => onMove(weeks)}
      style={({ pressed }) => [styles.arrow, pressed && styles.pressed]}
    >
      <Icon name={weeks === 1 ? 'chevron-forward' : 'chevron-back'} size={22} color={T.blue} />
    </Pressable>
  );
  return (
    <View style={styles.bar}>
      {arrow(-1)}
      <Pressable
        accessibilityRole={onToday && 'button'}
        disabled={!onToday}
        onPress={onToday}
        style={({ pressed }) => [styles.week, pressed && styles.pressed]}
      >
        <Text accessibilityLiveRegion="polite" style={styles.title}>
          {titleOf(monday)}
        </Text>
        <Text style={styles.range}>{range}</Text>
      </Pressable>
      {arrow(1)}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 8, paddingVertical: 4 },
  arrow: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.5 },
  week: { flex: 1, minHeight: 48, alignItems: 'center', justifyContent: 'center' },
  title: { fontSize: 17, fontWeight: '700', color: T.label },
  range: { fontSize: 13, color: T.placeholder },
});
