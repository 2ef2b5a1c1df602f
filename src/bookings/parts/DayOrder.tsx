/*
 * Shows a footer bar with the number of chosen days and their total price, and the sheet in which
 * the booking is confirmed. The bar's button calls booking.ask, and the button inside the sheet
 * calls onBook. Both places use the same meals and total, worked out once per render, so their
 * figures agree. The chosen days belong to the caller; nothing is kept in state here.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { mad } from '@/billing/amounts';
import { inWords } from '@/i18n/dates';
import { inLine } from '@/i18n/leftToRight';
import { Button, FormFooter, nameOf, RowTexts } from '@/ui';

import type { MealChild } from '../childToBook';
import type { DayBooking } from '../useDayBooking';

import { BookedChild } from './BookedChild';
import { BookingNote } from './BookingNote';
import { BookingSheet } from './BookingSheet';
import { SumRow } from './SumRow';

type Props = {
  child: MealChild;
  /**
   * With no days the footer goes away, while BookingSheet stays mounted and gets its state from
   * booking. The sheet lists the days in the order given here.
   */
  days: readonly string[];
  price: number;
  booking: DayBooking;
  onBook: () => void;
};

/** The chosen days with their price, and the way to have them. */
export function DayOrder({ child, days, price, booking, onBook }: Props) {
  const { t } = useTranslation();
  const meals = t('cantine.nbRepas', { count: days.length });
  // One price holds for each day: 3 days at 25 give mad(75).
  const total = mad(days.length * price);
  // Changes the wording of the two buttons only; the same callbacks run either way.
  const { autoConfirm } = child.rules;
  return (
    <>
      {days.length > 0 && (
        <FormFooter>
          <View style={styles.bar}>
            <RowTexts oneLine title={nameOf(child)} detail={inLine(meals, total)} />
            <Button
              label={t(autoConfirm ? 'cantine.reserverSelection' : 'cantine.demanderSelection')}
              onPress={booking.ask}
            />
          </View>
        </FormFooter>
      )}
      <BookingSheet booking={booking} title={t('cantine.confirmerReservation')}>
        <BookedChild
          child={child}
          note={inLine(
            meals,
            days.map((day) => inWords(day, 'dd/MM')).join(t('journal.listSeparator')),
          )}
        />
        <SumRow label={t('cantine.total')} value={total} />
        <BookingNote rules={child.rules} />
        <Button
          label={t(autoConfirm ? 'cantine.reserverSelection' : 'cantine.envoyerDemande')}
          loading={booking.busy}
          onPress={onBook}
        />
      </BookingSheet>
    </>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', gap: 12 },
});
