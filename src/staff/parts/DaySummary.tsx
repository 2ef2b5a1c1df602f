/*
 * Shows one day's attendance: a ring for the share present, a stepper to the days on either side,
 * and three figures by status. The day itself belongs to the caller: a step works out the
 * neighbouring date and passes it to onDate, and the card changes when the new date and its
 * figures come back as props. Missing figures empty the values but remove none of the elements.
 */
import { addDays, parseISO } from 'date-fns';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { localDay } from '@/data/day';
import { inWords } from '@/i18n/dates';
import { ink, R, T } from '@/theme/tokens';
import { Figure, ProgressRing, StepBar } from '@/ui';

import { STATUS_LOOKS } from './staffDayLook';

type Props = {
  /**
   * Compared with today as text, which follows the calendar only while both are zero-padded
   * year-month-day strings: '2024-09-30' sorts before '2024-10-01'.
   */
  date: string;
  today: string;
  onDate: (date: string) => void;
  open: boolean;
  /** None yet: the card keeps its shape. */
  figures: { total: number; present: number; late: number; absent: number | string } | undefined;
};

/** The day, how many of the staff came, and the way to other days. */
export function DaySummary({ date, today, onDate, open, figures }: Props) {
  const { t } = useTranslation();
  const step = (days: 1 | -1) => {
    // parseISO reads a bare date as local midnight, where new Date would take it as UTC and could
    // land on the day before. addDays then moves by calendar days, so month ends and clock changes
    // need no care: one day back from 2024-03-01 is 2024-02-29.
    const target = localDay(addDays(parseISO(date), days));
    return { label: inWords(target, 'EEEE d MMMM'), onPress: () => onDate(target) };
  };
  // The zeros serve the ring alone, whose division is skipped at a total of 0 to avoid NaN. With
  // 12 of 16 present it gets 0.75 and '12/16'; without figures it gets 0 and an empty text, not
  // '0/0'.
  const { total = 0, present = 0 } = figures ?? {};
  return (
    <View style={styles.card}>
      <ProgressRing
        size={72}
        strokeWidth={6}
        icon="people"
        color={T.green}
        progress={total > 0 ? present / total : 0}
        value={figures ? `${present}/${total}` : ''}
        label={t('pointageStaff.presentsAujourdhui')}
      />
      <StepBar back={step(-1)} forward={step(1)} atEnd={date >= today}>
        <Text accessibilityLiveRegion="polite" style={styles.day}>
          {date === today ? t('home.aujourdhui') : inWords(date, 'EEE d MMM')}
        </Text>
        {!open && <Text style={styles.closed}>{t('pointageStaff.horsPlanning')}</Text>}
      </StepBar>
      <View style={styles.figures}>
        {(['present', 'late', 'absent'] as const).map((status) => (
          <Figure
            key={status}
            value={figures?.[status]}
            label={t(STATUS_LOOKS[status].title)}
            color={STATUS_LOOKS[status].color}
          />
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    gap: 8,
    marginHorizontal: 16,
    padding: 14,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  day: { fontSize: 17, fontWeight: '600', textTransform: 'capitalize', color: T.label },
  closed: { fontSize: 13, color: ink(T.placeholder) },
  figures: { flexDirection: 'row', gap: 8 },
});
