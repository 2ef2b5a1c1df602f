/*
 * Shows a sheet with two faces: the caller's children until there is an outcome, then the result
 * with the refused days and their reasons. It keeps no state of its own; whether it is open, busy
 * or finished comes from the booking, and closing goes back through it.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { inWords } from '@/i18n/dates';
import { S, T } from '@/theme/tokens';
import { BottomSheet, Button, Icon, RowTexts } from '@/ui';

import type { DayBooking } from '../useDayBooking';

/**
 * The title heads only the question; once there is an outcome, the number of refused days takes
 * its place.
 */
type Props = { booking: DayBooking; title: string; children: ReactNode };

/** Asks before the chosen days are booked, then tells which ones were refused, and why. */
export function BookingSheet({ booking, title, children }: Props) {
  const { t } = useTranslation();
  const { asking, busy, close, outcome } = booking;
  // The success line needs a text in the outcome, so a partly refused booking can show both
  // results. The date is the key of each refused row, so a day may appear there only once.
  return (
    <BottomSheet
      visible={asking}
      // Closed meanwhile, it could not tell what was refused.
      onClose={() => !busy && close()}
      title={outcome ? t('cantine.joursRefuses', { count: outcome.refused.length }) : title}
    >
      {outcome ? (
        <>
          {outcome.success && (
            <View style={styles.row}>
              <Icon name="checkmark-circle" size={22} color={T.green} />
              <Text style={styles.success}>{outcome.success}</Text>
            </View>
          )}
          {outcome.refused.map(({ day, reason }) => (
            <View key={day} style={[styles.row, styles.separated]}>
              <Icon name="close-circle" size={22} color={T.red} />
              <RowTexts title={inWords(day, 'EEEE d MMMM')} detail={reason} />
            </View>
          ))}
          <Button label={t('common.close')} onPress={close} style={styles.close} />
        </>
      ) : (
        children
      )}
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 10, paddingVertical: 12 },
  separated: { borderTopWidth: S.separator, borderTopColor: T.separator },
  success: { flex: 1, fontSize: 16, lineHeight: 22, fontWeight: '600', color: T.label },
  close: { marginTop: 12 },
});
