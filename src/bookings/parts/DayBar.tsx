import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { localDay } from '@/data/day';
import { inWords } from '@/i18n/dates';
import { T } from '@/theme/tokens';
import { Icon } from '@/ui';

import { neighbourDay } from '../gardeDay';

type Props = { day: string; onDay: (day: string) => void };

export const dayName = (day: string) => inWords(day, 'EEEE d MMMM yyyy');

/** Names the day and leads over the weekends to its neighbours; a touch on the name leads back to today. */
export function DayBar({ day, onDay }: Props) {
  const { t } = useTranslation();
  const arrow = (direction: 1 | -1) => {
    const target = neighbourDay(day, direction);
    return (
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={dayName(target)}
        onPress={() => onDay(target)}
        style={({ pressed }) => [styles.arrow, pressed && styles.pressed]}
      >
        <Icon
          name={direction === 1 ? 'chevron-forward' : 'chevron-back'}
          size={22}
          color={T.blue}
        />
      </Pressable>
    );
  };
  return (
    <View style={styles.bar}>
      {arrow(-1)}
      <Pressable
        accessibilityRole="button"
        onPress={() => onDay(localDay())}
        style={({ pressed }) => [styles.day, pressed && styles.pressed]}
      >
        <Text accessibilityLiveRegion="polite" style={styles.name}>
          {dayName(day)}
        </Text>
        {day === localDay() && <Text style={styles.today}>{t('garde.aujourdhui')}</Text>}
      </Pressable>
      {arrow(1)}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 8, paddingVertical: 4 },
  arrow: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.5 },
  day: { flex: 1, minHeight: 48, alignItems: 'center', justifyContent: 'center' },
  name: { fontSize: 17, fontWeight: '700', textAlign: 'center', color: T.label },
  today: { fontSize: 13, color: T.blue },
});
