/*
 * Shows one childcare booking as a row with the child's name, class and status, and the buttons
 * that still make sense for that status. It decides nothing itself: a press goes to onConfirm or
 * onCancel, and the caller reports progress back through doing. The booking's own times are added
 * only where they differ from its slot's or the slot is absent.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import type { GardeReservation } from '@/data/childcare';
import { inLine, leftToRight } from '@/i18n/leftToRight';
import { S, T } from '@/theme/tokens';
import { Button, IconButton, nameOf, RowTexts } from '@/ui';

import { timesOf } from '../gardeSlot';

import { BookingBadge } from './BookingBadge';

type Props = {
  booking: GardeReservation;
  /** What is being done with it. */
  doing: string | undefined;
  /**
   * Offered only while the status is "en_attente". The value "confirm" in doing makes this button
   * spin; another value disables it without the spinner.
   */
  onConfirm: () => void;
  /**
   * Offered for "en_attente" and "confirmee". It runs at the press, with no question asked here,
   * so a caller that wants one must ask it.
   */
  onCancel: () => void;
};

/** One booked child, with the answers that the school may give. */
export function GardeBooking({ booking, doing, onConfirm, onCancel }: Props) {
  const { t } = useTranslation();
  const { student, status, slot } = booking;
  // Its slot may be gone or tell other times by now.
  const ownTimes = (!slot || timesOf(slot) !== timesOf(booking)) && leftToRight(timesOf(booking));
  // A status other than "en_attente" and "confirmee" leaves the badge alone, with no button.
  const waiting = status === 'en_attente';
  return (
    <View style={styles.booking}>
      <View style={styles.row}>
        <RowTexts title={nameOf(student)} detail={inLine(ownTimes, student.class?.name)} />
        <BookingBadge status={status} />
        {(waiting || status === 'confirmee') && (
          <IconButton
            icon="close-circle"
            label={`${t('common.cancel')} ${nameOf(student)}`}
            size={26}
            color={T.red}
            disabled={doing !== undefined}
            onPress={onCancel}
            style={styles.cancel}
          />
        )}
      </View>
      {waiting && (
        <Button
          label={t('common.confirm')}
          color={T.green}
          loading={doing === 'confirm'}
          disabled={doing !== undefined}
          onPress={onConfirm}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  booking: {
    gap: 10,
    paddingVertical: 8,
    borderTopWidth: S.separator,
    borderTopColor: T.separator,
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  cancel: { width: 44, height: 44 },
});
