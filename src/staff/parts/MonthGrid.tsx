/*
 * Draws one month as a wrapping grid of coloured day cells with a legend below. Blank cells push
 * the first day under its weekday, and from there wrapping alone puts each day in its column, so
 * `days` has to be in order and without gaps. Grid and legend take their colours from the same
 * `DAY_COLORS`, which keeps the two in step.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import type { StaffMonthDay } from '@/data/presenceDays';
import { ink, R, T } from '@/theme/tokens';

import { DAY_COLORS } from '../clockedMonth';

// The same in both languages.
const WEEK = ['L', 'M', 'M', 'J', 'V', 'S', 'D'];

/**
 * Pairs of a status and its translation key. `as const` keeps the statuses literal, so that they
 * can index `DAY_COLORS`.
 */
const LEGEND = [
  ['present', 'pointageStaff.kpiPresences'],
  ['late', 'pointageStaff.retard'],
  ['absent', 'pointageStaff.absents'],
  ['absent_justified', 'pointageStaff.justifiee'],
] as const;

/** The month's days in their colours, its weeks beginning on Monday. */
export function MonthGrid({ days }: { days: readonly StaffMonthDay[] }) {
  const { t } = useTranslation();
  // A first day with `dow` 3 gets two blanks and stands in the third column. Without days the
  // fallback 1 gives no blanks.
  const blanks = (days[0]?.dow ?? 1) - 1;
  // Android screen readers skip the whole grid, whose bare letters and numbers say nothing of a
  // status; the legend stays readable.
  return (
    <View style={styles.card}>
      <View importantForAccessibility="no-hide-descendants" style={styles.grid}>
        {WEEK.map((letter, index) => (
          <Text key={index} maxFontSizeMultiplier={1.4} style={[styles.cell, styles.weekday]}>
            {letter}
          </Text>
        ))}
        {WEEK.slice(0, blanks).map((_, index) => (
          <View key={index} style={styles.cell} />
        ))}
        {days.map(({ date, status }) => {
          // Has to be a six-digit hex colour, as two alpha digits are appended to it below.
          const color = DAY_COLORS[status];
          // These days keep the grey number of `styles.number` and get no background.
          const plain = status === 'closed' || status === 'future';
          // Outlined instead of tinted, which tells it from a day with a settled status.
          const pending = status === 'pending';
          return (
            <View key={date} style={styles.cell}>
              <View
                style={[
                  styles.day,
                  !plain && !pending && { backgroundColor: `${color}20` },
                  pending && { borderWidth: 1, borderColor: color },
                ]}
              >
                <Text
                  maxFontSizeMultiplier={1.4}
                  style={[
                    styles.number,
                    !plain && !pending && { fontWeight: '700', color: ink(color) },
                  ]}
                >
                  {Number(date.slice(8))}
                </Text>
              </View>
            </View>
          );
        })}
      </View>
      <View style={styles.legend}>
        {LEGEND.map(([status, label]) => (
          <View key={status} style={styles.entry}>
            <View style={[styles.dot, { backgroundColor: DAY_COLORS[status] }]} />
            <Text style={styles.label}>{t(label)}</Text>
          </View>
        ))}
      </View>
    </View>
  );
}

/**
 * Seven cells take 99.96 % of a row, so an eighth always wraps to the next one.
 */
const styles = StyleSheet.create({
  card: { marginHorizontal: 16, padding: 12, borderRadius: R.card, backgroundColor: T.card },
  grid: { flexDirection: 'row', flexWrap: 'wrap' },
  // Seven exact sevenths are a hair too wide for a phone, which would break the row.
  cell: { width: '14.28%', alignItems: 'center', paddingVertical: 3 },
  weekday: { fontSize: 12, fontWeight: '600', textAlign: 'center', color: ink(T.placeholder) },
  day: {
    width: 38,
    height: 38,
    borderRadius: R.iconLg,
    alignItems: 'center',
    justifyContent: 'center',
  },
  number: { fontSize: 15, fontVariant: ['tabular-nums'], color: ink(T.placeholder) },
  legend: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'center',
    columnGap: 14,
    rowGap: 6,
    marginTop: 10,
  },
  entry: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  dot: { width: 8, height: 8, borderRadius: 4 },
  label: { fontSize: 12, color: ink(T.placeholder) },
});
