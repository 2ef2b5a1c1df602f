import { fr } from 'date-fns/locale/fr';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { _isoDow, localDay } from '@/data/day';
import { R, T } from '@/theme/tokens';
import { MonthCalendar } from '@/ui';

import { dayAfter } from '../week';

type Props = {
  selected: readonly string[];
  /** Days that are taken already. */
  booked?: readonly string[];
  /** Of the chosen days. */
  color?: string;
  /** Told weekdays from tomorrow on. */
  onDay: (day: string) => void;
};

/** The days that a parent may book, in French whatever the language. */
export function BookingCalendar({ selected, booked = [], color, onDay }: Props) {
  const tomorrow = dayAfter(localDay(), 1);
  const [month, setMonth] = useState(tomorrow);
  return (
    <View style={styles.card}>
      <MonthCalendar
        locale={fr}
        month={month}
        onMonth={setMonth}
        minDate={tomorrow}
        selected={selected}
        color={color}
        dots={new Map(booked.map((day) => [day, [T.orange]]))}
        onDay={(day) => {
          if (_isoDow(day) < 6 && !booked.includes(day)) onDay(day);
        }}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  card: { marginHorizontal: 16, padding: 8, borderRadius: R.card, backgroundColor: T.card },
});
