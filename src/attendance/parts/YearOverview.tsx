import { ScrollView, StyleSheet, Text, View } from 'react-native';

import type { PresenceDay } from '@/data/presenceDays';
import { inWordsFirst } from '@/i18n/dates';
import { ink, T } from '@/theme/tokens';

import { lookOf } from './presenceDay';

type Month = { name: string; days: PresenceDay[] };

/** `days` run backwards; so do the months, but not the days in them. */
function monthsOf(days: readonly PresenceDay[]): Month[] {
  const months = new Map<string, PresenceDay[]>();
  for (const day of days) {
    const name = day.date.slice(0, 7);
    months.set(name, [day, ...(months.get(name) ?? [])]);
  }
  return [...months].map(([name, own]) => ({ name, days: own }));
}

/**
 * The year at a glance: a square a day, months in reading order. Drawn backwards and mirrored, so
 * that it opens at the latest month.
 */
export const YearOverview = ({ days }: { days: readonly PresenceDay[] }) => (
  <ScrollView
    horizontal
    showsHorizontalScrollIndicator={false}
    contentContainerStyle={styles.months}
    style={styles.mirrored}
  >
    {monthsOf(days).map((month) => (
      <View key={month.name} style={styles.mirrored}>
        <Text maxFontSizeMultiplier={1.3} style={styles.name}>
          {inWordsFirst(month.days[0]!.date, 'MMM')}
        </Text>
        <View style={styles.days}>
          {month.days.map(({ date, status }) => (
            <View key={date} style={[styles.day, { backgroundColor: lookOf(status).color }]} />
          ))}
        </View>
      </View>
    ))}
  </ScrollView>
);

const DAY = 11;
const GAP = 3;

const styles = StyleSheet.create({
  mirrored: { transform: [{ scaleX: -1 }] },
  months: { flexGrow: 1, justifyContent: 'flex-end', gap: 14, padding: 14 },
  name: { marginBottom: 6, fontSize: 12, color: ink(T.placeholder) },
  days: { flexDirection: 'row', flexWrap: 'wrap', gap: GAP, width: 3 * DAY + 2 * GAP },
  day: { width: DAY, height: DAY, borderRadius: 3 },
});
