/*
 * Shows a month with dots on the days that have requests, and below it the chosen day in words
 * with its number of requests. The chosen day belongs to the caller, while the month in view is
 * kept here.
 */
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import type { SupplyRequest } from '@/data/supplies';
import { inWords } from '@/i18n/dates';
import { R, T } from '@/theme/tokens';
import { MonthCalendar } from '@/ui';

import { dotsOf } from '../supplyRequest';

type Props = {
  days: ReadonlyMap<string, readonly SupplyRequest[]>;
  day: string;
  onDay: (day: string) => void;
};

/** The days on which something was asked for, and the heading of the chosen one. */
export function SupplyCalendar({ days, day, onDay }: Props) {
  const { t } = useTranslation();
  // The day counts for the first render alone. Paging through months leaves the chosen day as it
  // is, and a new day from outside does not turn the page.
  const [month, setMonth] = useState(day);
  const dots = useMemo(
    () => new Map([...days].map(([date, requests]) => [date, dotsOf(requests)])),
    [days],
  );
  // A day missing from the map counts as 0, and the heading then shows just the date.
  const count = days.get(day)?.length ?? 0;
  return (
    <>
      <View style={styles.card}>
        <MonthCalendar month={month} onMonth={setMonth} selected={day} onDay={onDay} dots={dots} />
      </View>
      <Text accessibilityRole="header" style={styles.title}>
        <Text style={styles.day}>{inWords(day, 'EEEE d MMMM yyyy')}</Text>
        {count > 0 && ` · ${t('supply.totalDemandes', { count })}`}
      </Text>
    </>
  );
}

const styles = StyleSheet.create({
  card: { marginHorizontal: 16, padding: 8, borderRadius: R.card, backgroundColor: T.card },
  title: {
    paddingHorizontal: 16,
    paddingTop: 20,
    paddingBottom: 10,
    fontSize: 15,
    fontWeight: '600',
    color: T.secondary,
  },
  day: { textTransform: 'capitalize' },
});
