/*
 * Draws one day of a member's month as a row: a coloured bar, the date, and then one of two
 * shapes. An absence shows its wording, a reason if there is one, and a button to justify it or
 * edit the justification. Any other day shows arrival and departure through Times, the duration
 * when known, and a bin if there is a clocking to cancel. Both actions pass the day to the caller,
 * who makes the change.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import type { StaffMonthDay } from '@/data/presenceDays';
import { inHours, inWords } from '@/i18n/dates';
import { ink, R, T } from '@/theme/tokens';
import { CardRow, Icon, IconButton, type IconName } from '@/ui';

import { DAY_COLORS } from '../clockedMonth';

import { Place } from './Place';

/**
 * The row is memoised, so day, onJustify and onCancel should keep their references between
 * renders. The handlers take the day as an argument so that one function can serve the whole
 * month.
 */
type Props = {
  day: StaffMonthDay;
  first: boolean;
  last: boolean;
  onJustify: (day: StaffMonthDay) => void;
  onCancel: (day: StaffMonthDay) => void;
};

/** One day of a member's month, with what the direction can do about it. */
export const MonthDayRow = memo(function MonthDayRow({
  day,
  first,
  last,
  onJustify,
  onCancel,
}: Props) {
  const { t } = useTranslation();
  const { date, status, duration_min } = day;
  // The bar and the absence text share this colour, so a status needs an entry in DAY_COLORS
  // before it can be shown here.
  const color = DAY_COLORS[status];
  const justified = status === 'absent_justified';
  // Splits the row in two: both kinds of absence get the justify button, other days get times,
  // duration and bin. The two sets never appear together.
  const away = justified || status === 'absent';
  // Also added to the labels of both buttons, since a month of rows would otherwise read out the
  // same words again and again.
  const name = inWords(date, 'EEEE d');
  // The duration is tested against null, so a day of 0 minutes still shows its figure. The bin
  // needs at least one of the two ids: a day with an arrivee_id and no depart_id has it, a day
  // with neither does not.
  return (
    <CardRow first={first} last={last} style={styles.row}>
      <View style={[styles.bar, { backgroundColor: color }]} />
      <View style={styles.texts}>
        <Text style={styles.date}>{name}</Text>
        {away ? (
          <Text style={[styles.absence, { color: ink(color) }]}>
            {t(justified ? 'pointageStaff.justifiee' : 'pointageStaff.absent')}
            {!!day.reason && <Text style={styles.reason}>{` · ${day.reason}`}</Text>}
          </Text>
        ) : (
          <Times day={day} />
        )}
      </View>
      {!away && duration_min !== null && (
        <Text style={styles.duration}>{inHours(duration_min)}</Text>
      )}
      {away && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${t(justified ? 'common.edit' : 'pointageStaff.justifier')} ${name}`}
          hitSlop={6}
          onPress={() => onJustify(day)}
          style={({ pressed }) => [styles.justify, pressed && styles.pressed]}
        >
          <Text style={styles.justifyText}>
            {t(justified ? 'common.edit' : 'pointageStaff.justifier')}
          </Text>
        </Pressable>
      )}
      {!away && !!(day.arrivee_id || day.depart_id) && (
        <IconButton
          icon="trash-outline"
          label={`${t('pointageStaff.annulerConfirm')} ${name}`}
          size={19}
          color={T.red}
          hitSlop={6}
          onPress={() => onCancel(day)}
          style={styles.bin}
        />
      )}
    </CardRow>
  );
});

/**
 * Drawn for days that are not absences. The whole day is spread into Place, so a field added to
 * the day reaches it as a prop too.
 */
function Times({ day }: { day: StaffMonthDay }) {
  const { t } = useTranslation();
  // Lateness concerns the arrival alone: it turns that chip from green to orange and puts the
  // badge right after it, while the departure keeps its neutral colour.
  const late = day.status === 'late';
  return (
    <View style={styles.times}>
      <Chip icon="enter-outline" time={day.check_in} color={late ? T.orange : T.green} />
      {late && <Text style={styles.badge}>{t('pointageStaff.retard')}</Text>}
      <Chip icon="exit-outline" time={day.check_out} color={T.placeholder} />
      <Place {...day} />
    </View>
  );
}

/**
 * A missing time becomes a dash, so a day with an arrival and no departure still shows both chips
 * in their usual places.
 */
const Chip = ({ icon, time, color }: { icon: IconName; time: string | null; color: string }) => (
  <View style={styles.chip}>
    <Icon name={icon} size={14} color={color} />
    <Text style={[styles.time, { color: ink(color) }]}>{time ?? '—'}</Text>
  </View>
);

/**
 * The bar is taken out of the flow and stretches from 12 below the top to 12 above the bottom, so
 * it grows with a row whose times wrap. Using start instead of left puts it on the right in
 * right-to-left languages.
 */
const styles = StyleSheet.create({
  row: { gap: 10, overflow: 'hidden' },
  bar: { position: 'absolute', start: 0, top: 12, bottom: 12, width: 4, borderRadius: 2 },
  texts: { flex: 1, gap: 4 },
  date: { fontSize: 16, fontWeight: '600', textTransform: 'capitalize', color: T.label },
  absence: { fontSize: 14, fontWeight: '600' },
  reason: { fontWeight: '400', color: ink(T.placeholder) },
  times: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 10, rowGap: 4 },
  chip: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  time: { fontSize: 14, fontWeight: '600', fontVariant: ['tabular-nums'] },
  badge: {
    paddingHorizontal: 6,
    paddingVertical: 1,
    borderRadius: 6,
    overflow: 'hidden',
    fontSize: 10,
    fontWeight: '700',
    color: ink(T.orange),
    backgroundColor: `${T.orange}15`,
  },
  duration: { fontSize: 14, fontVariant: ['tabular-nums'], color: T.secondary },
  justify: {
    minHeight: 36,
    justifyContent: 'center',
    paddingHorizontal: 12,
    borderRadius: R.iconLg,
    backgroundColor: `${T.indigo}12`,
  },
  justifyText: { fontSize: 14, fontWeight: '600', color: ink(T.indigo) },
  bin: { width: 40, height: 40 },
  pressed: { opacity: 0.5 },
});
