/*
 * Draws the days of one month as a grid of buttons under a bar that steps between months. It keeps
 * no state: the caller holds the month and the selection, and gets new ones through `onMonth` and
 * `onDay`. Dates are used to count and to format, while day texts are used to compare, to look up
 * dots and to report.
 */
import {
  addDays,
  addMonths,
  format,
  getDay,
  getDaysInMonth,
  type Locale,
  parseISO,
  startOfMonth,
} from 'date-fns';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { localDay } from '@/data/day';
import { getDateLocale } from '@/i18n';
import { ink, T } from '@/theme/tokens';

import { StepBar } from './StepBar';

type Props = {
  /** A day of the month to show. All days are texts, "yyyy-MM-dd". */
  month: string;
  /**
   * The month changes only when the caller passes this day back as `month`.
   */
  onMonth: (firstDay: string) => void;
  /**
   * One day or several; a press reports the day, and the caller decides what becomes of the
   * selection.
   */
  selected?: string | readonly string[];
  onDay: (day: string) => void;
  /**
   * Both limits are themselves still allowed. They disable days but not the steps, so a month
   * wholly outside can be shown.
   */
  minDate?: string;
  maxDate?: string;
  /** Of the chosen day. */
  color?: string;
  /** The colours of the dots below a day. */
  dots?: ReadonlyMap<string, readonly string[]>;
  /** Of the names; the app's own when not given. */
  locale?: Locale;
};

const WEEK = [0, 1, 2, 3, 4, 5, 6];
/**
 * The first of January 2024 was a Monday; adding 0 to 6 days gives the weekday names in order.
 */
const MONDAY = new Date(2024, 0, 1);

/** One month, its weeks beginning on Monday. */
export function MonthCalendar({
  month,
  onMonth,
  selected = [],
  onDay,
  minDate,
  maxDate,
  color = T.blue,
  dots,
  locale = getDateLocale(),
}: Props) {
  useTranslation(); // The names of days and months follow the language.
  // `parseISO` reads a text without a time as local midnight, where `new Date` would take it as
  // UTC and could land on the day before. A text that is no date makes `format` throw below.
  const first = startOfMonth(parseISO(month));
  const today = localDay();
  // `getDay` counts from Sunday as 0; adding 6 makes Monday 0. A month that begins on a Thursday
  // gets (4 + 6) % 7 = 3 empty cells, one that begins on a Sunday gets 6.
  const blanks = (getDay(first) + 6) % 7;
  // `addDays` moves by calendar days, not by 24 hours, so a change of the clocks neither repeats
  // nor skips one.
  const days = Array.from({ length: getDaysInMonth(first) }, (_, index) => addDays(first, index));

  const step = (months: 1 | -1) => {
    // Counted from the first of the month, so the target is a first as well and a short month
    // cannot shift it.
    const target = addMonths(first, months);
    return {
      label: format(target, 'LLLL yyyy', { locale }),
      onPress: () => onMonth(localDay(target)),
    };
  };

  return (
    <View>
      <StepBar back={step(-1)} forward={step(1)}>
        <Text accessibilityLiveRegion="polite" style={styles.month}>
          {format(first, 'LLLL yyyy', { locale })}
        </Text>
      </StepBar>
      <View importantForAccessibility="no-hide-descendants" style={styles.row}>
        {WEEK.map((day) => (
          <Text key={day} maxFontSizeMultiplier={1.4} style={styles.weekday}>
            {format(addDays(MONDAY, day), 'EEEEE', { locale })}
          </Text>
        ))}
      </View>
      <View style={[styles.row, styles.weeks]}>
        {WEEK.slice(0, blanks).map((day) => (
          <View key={day} style={styles.cell} />
        ))}
        {days.map((date) => {
          const day = localDay(date);
          // `includes` serves both forms: in a list it looks for an equal entry, in a text for a
          // part, and a whole day can only be part of a day text equal to it.
          const chosen = selected.includes(day);
          // Texts in this form sort like their dates, because the year leads and months and days
          // have two digits: "2024-09-30" comes before "2024-10-01".
          const outside = (!!minDate && day < minDate) || (!!maxDate && day > maxDate);
          // Later styles win: the chosen colour covers the tint of today and the grey of a press.
          // A chosen day outside the limits looks chosen but takes no press.
          return (
            <Pressable
              key={day}
              accessibilityRole="button"
              accessibilityLabel={format(date, 'EEEE d MMMM yyyy', { locale })}
              accessibilityState={{ selected: chosen, disabled: outside }}
              disabled={outside}
              onPress={() => onDay(day)}
              style={styles.cell}
            >
              {({ pressed }) => (
                <>
                  <View
                    style={[
                      styles.day,
                      day === today && styles.today,
                      pressed && styles.held,
                      chosen && { backgroundColor: color },
                    ]}
                  >
                    <Text
                      maxFontSizeMultiplier={1.4}
                      style={[
                        styles.number,
                        day === today && styles.todayNumber,
                        outside && styles.outsideNumber,
                        chosen && styles.chosenNumber,
                      ]}
                    >
                      {date.getDate()}
                    </Text>
                  </View>
                  <View style={styles.dots}>
                    {dots?.get(day)?.map((color, index) => (
                      <View key={index} style={[styles.dot, { backgroundColor: color }]} />
                    ))}
                  </View>
                </>
              )}
            </Pressable>
          );
        })}
      </View>
    </View>
  );
}

/** A phone adds exact sevenths up to a hair more than the whole, and Sunday would break into the next line. */
const DAY_WIDTH = '14.28%';

/**
 * Six rows are the most a month needs: 6 empty cells and 31 days make 37, two more than five weeks
 * hold.
 */
const styles = StyleSheet.create({
  month: {
    fontSize: 16,
    fontWeight: '600',
    textAlign: 'center',
    textTransform: 'capitalize',
    color: T.label,
  },
  row: { flexDirection: 'row', flexWrap: 'wrap' },
  weekday: {
    width: DAY_WIDTH,
    paddingVertical: 6,
    fontSize: 12,
    fontWeight: '600',
    textAlign: 'center',
    textTransform: 'uppercase',
    color: ink(T.placeholder),
  },
  // Room for six weeks, so that the sheet keeps its height from month to month.
  weeks: { minHeight: 6 * 44, alignContent: 'flex-start' },
  cell: { width: DAY_WIDTH, height: 44, alignItems: 'center', justifyContent: 'center' },
  day: {
    width: 38,
    height: 38,
    borderRadius: 19,
    alignItems: 'center',
    justifyContent: 'center',
  },
  today: { backgroundColor: `${T.blue}12` },
  held: { backgroundColor: T.g5 },
  number: { fontSize: 16, fontVariant: ['tabular-nums'], color: T.label },
  todayNumber: { fontWeight: '600', color: ink(T.blue) },
  outsideNumber: { color: T.g4 },
  chosenNumber: { fontWeight: '600', color: T.card },
  // In the gap between the circles of two weeks.
  dots: { position: 'absolute', bottom: -2, flexDirection: 'row', gap: 3 },
  dot: { width: 5, height: 5, borderRadius: 2.5 },
});
