/*
 * Shows a date as a field and lets it be changed in a calendar sheet. Two dates are kept apart:
 * `value`, which belongs to the parent, and `shown`, a local day that says which month is on view.
 * The year pills and the calendar's month changes move `shown` alone; pressing a day is what calls
 * `onChange` and closes the sheet.
 */
import { isValid, parseISO } from 'date-fns';
import { type ComponentRef, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, ScrollView, StyleSheet, Text } from 'react-native';

import { localDay } from '@/data/day';
import { inWords } from '@/i18n/dates';
import { ink, R, T } from '@/theme/tokens';

import { BottomSheet } from './BottomSheet';
import { Icon } from './Icon';
import { MonthCalendar } from './MonthCalendar';

type Props = {
  /** "yyyy-MM-dd", or empty. */
  value: string | null | undefined;
  onChange: (value: string) => void;
  /** Also the title of the sheet. */
  placeholder?: string;
  /**
   * Both limits go to the calendar alone; the range of year pills comes from `PAST_YEARS` and
   * `futureYears`.
   */
  minDate?: string;
  maxDate?: string;
  futureYears?: number;
};

/**
 * Years before the current one that get a pill. In 2030, with 5 on each side, the row runs from
 * 2025 to 2035: 5 + 1 + 5 = 11 pills.
 */
const PAST_YEARS = 5;

/** A field that opens a calendar. */
export function DatePickerField({
  value,
  onChange,
  placeholder,
  minDate,
  maxDate,
  futureYears = 5,
}: Props) {
  useTranslation(); // The date follows the language.
  // Empty or unreadable text counts as no date, so the field shows its placeholder and `inWords`
  // is not given a broken value. "2024-02-31" has the right form but is no real day, and is
  // dropped too.
  const chosen = value && isValid(parseISO(value)) ? value : undefined;
  const [open, setOpen] = useState(false);
  // Starts on the chosen day or else today, so there is a month to display even when the field is
  // empty.
  const [shown, setShown] = useState(chosen ?? localDay());

  return (
    <>
      <Pressable
        accessibilityRole="button"
        accessibilityHint={placeholder}
        onPress={() => setOpen(true)}
        style={({ pressed }) => [styles.field, pressed && styles.pressed]}
      >
        <Icon name="calendar-outline" size={20} color={chosen ? T.blue : T.placeholder} />
        <Text style={[styles.text, !chosen && styles.placeholder]}>
          {chosen ? inWords(chosen, 'd MMMM yyyy') : placeholder}
        </Text>
      </Pressable>
      <BottomSheet visible={open} title={placeholder} onClose={() => setOpen(false)}>
        <YearPills shown={shown} futureYears={futureYears} onYear={setShown} />
        <MonthCalendar
          month={shown}
          onMonth={setShown}
          selected={chosen}
          onDay={(day) => {
            // Closing the sheet in any other way reports nothing, and the value stays as it was.
            onChange(day);
            setOpen(false);
          }}
          minDate={minDate}
          maxDate={maxDate}
        />
      </BottomSheet>
    </>
  );
}

type YearPillsProps = {
  shown: string;
  futureYears: number;
  /**
   * Gets 1 January of the year pressed, so a change of year lands on January whatever month was on
   * view.
   */
  onYear: (firstDay: string) => void;
};

function YearPills({ shown, futureYears, onYear }: YearPillsProps) {
  const row = useRef<ComponentRef<typeof ScrollView>>(null);
  const oldest = new Date().getFullYear() - PAST_YEARS;
  // Kept as strings, because they are compared with the start of a "yyyy-MM-dd" text below.
  const years = Array.from({ length: PAST_YEARS + 1 + futureYears }, (_, i) => String(oldest + i));
  return (
    <ScrollView
      ref={row}
      horizontal
      showsHorizontalScrollIndicator={false}
      style={styles.years}
      contentContainerStyle={styles.yearRow}
    >
      {years.map((year) => {
        // "2030-03-10" starts with "2030", so that pill is the selected one.
        const selected = shown.startsWith(year);
        return (
          <Pressable
            key={year}
            accessibilityRole="button"
            accessibilityState={{ selected }}
            hitSlop={{ top: 4, bottom: 4 }}
            onLayout={({ nativeEvent: { layout } }) => {
              // A pill's position is known only once it has been laid out, hence the scroll from
              // here. A selected pill at x = 300 scrolls the row to 180, which leaves it 120 from
              // the left edge with earlier years still in sight.
              if (selected) row.current?.scrollTo({ x: layout.x - 120, animated: false });
            }}
            onPress={() => onYear(`${year}-01-01`)}
            style={({ pressed }) => [
              styles.year,
              selected && styles.selectedYear,
              pressed && styles.pressed,
            ]}
          >
            <Text style={[styles.yearText, selected && styles.selectedYearText]}>{year}</Text>
          </Pressable>
        );
      })}
    </ScrollView>
  );
}

/**
 * A scroll view grows to fill its parent by default; `flexGrow: 0` holds the year row to the
 * height of its pills.
 */
const styles = StyleSheet.create({
  field: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 48,
    paddingHorizontal: 14,
    paddingVertical: 10,
    borderWidth: 1.5,
    borderColor: `${T.blue}40`,
    borderRadius: R.cell,
    backgroundColor: T.card,
  },
  pressed: { opacity: 0.7 },
  text: { flex: 1, fontSize: 16, color: T.label },
  placeholder: { color: ink(T.placeholder) },
  years: { flexGrow: 0, marginBottom: 8 },
  yearRow: { gap: 6 },
  year: {
    minHeight: 36,
    justifyContent: 'center',
    paddingHorizontal: 12,
    borderRadius: 18,
    backgroundColor: T.bg,
  },
  selectedYear: { backgroundColor: T.blue },
  yearText: { fontSize: 14, fontWeight: '600', fontVariant: ['tabular-nums'], color: T.secondary },
  selectedYearText: { color: T.card },
});
