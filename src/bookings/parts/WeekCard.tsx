/*
 * Shows how one week of meals stands for a child and lets the whole week be booked or cancelled.
 * `weekOf` derives what the card branches on from the rules, the Monday and the days already
 * booked; the card itself only keeps which sheet is open. A button or link opens a sheet, its
 * action goes through the shared `run`, and the sheet closes once the call has settled.
 * `onChanged` is handed over as the reload that brings in the new state.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { mad } from '@/billing/amounts';
import { bookMealWeeks, cancelMealWeek } from '@/data/canteen';
import { inLine } from '@/i18n/leftToRight';
import { ink, R, T } from '@/theme/tokens';
import {
  AnimatedPress,
  ConfirmSheet,
  FormSheet,
  Icon,
  IconTile,
  RowTexts,
  showToast,
  useOneAction,
  useOpen,
} from '@/ui';

import type { MealChild } from '../childToBook';
import { rangeOf, weekOf } from '../mealRules';

import { BookedChild } from './BookedChild';
import { BookingNote } from './BookingNote';
import { SumRow } from './SumRow';

type Props = {
  child: MealChild;
  /**
   * Serves as the start of the week for `weekOf`, as the week to book and as the key for `idOf`.
   */
  monday: string;
  /** The days of this week on which the child eats already. */
  booked: readonly string[];
  onChanged: () => Promise<void>;
};

/** Books all meals of a week at once, and tells how that week stands. */
export function WeekCard({ child, monday, booked, onChanged }: Props) {
  const { t } = useTranslation();
  const open = useOpen();
  // One value for both sheets, so they cannot be open at once.
  const [sheet, setSheet] = useState<'book' | 'cancel' | null>(null);
  // Booking and cancelling share one action, so `running` is set during either of them.
  const { running, run } = useOneAction({
    reload: onChanged,
    reloadAlways: true,
    wording: 'cantine.err_',
  });
  const { rules } = child;
  // No `days` means the school is closed all week. Of the states, 'libre' offers the booking,
  // while 'conflit' and 'delai' each show a note that explains why it is not offered.
  const { days, booking, state, cancellable } = weekOf(rules, monday, booked);
  const range = rangeOf(days, t);
  // A booking keeps the price it was made at: booked at 200 with a week price of 250 now, the card
  // shows 200. A booked price of 0 is kept too, since `??` passes over only null and undefined.
  // The booking sheet shows the week price instead.
  const price = mad(booking?.price ?? rules.weekPrice);

  const close = () => setSheet(null);
  // The week and its id go in two lists that belong together by position, here with one entry
  // each. `finally` closes the sheet after a failure as well and passes the result on unchanged;
  // that is why the form is given no problem to show.
  const book = () =>
    run('book', (idOf) => bookMealWeeks(child.id, [monday], [idOf(monday)]).finally(close), {
      // The wording follows the status that came back, not `autoConfirm`, so it tells what really
      // happened to the booking.
      done: ({ status }) =>
        showToast(t(status === 'confirmee' ? 'cantine.semaineReservee' : 'cantine.demandeEnvoyee')),
    });
  // The link that opens this sheet is drawn only where there is a booking, which is what
  // `booking!` relies on.
  const cancel = () =>
    run('cancel', () => cancelMealWeek(booking!.id).finally(close), {
      success: t('cantine.reservationAnnulee'),
    });

  // The price shows for a free or a booked week, not beside a conflict or a missed deadline
  // without a booking. The invoice link needs three things at once: a confirmed booking, billing
  // that is visible and an invoice id. `cancellable` decides on the cancel link by itself, so a
  // pending request can have one too if `weekOf` allows it.
  return (
    <View style={styles.card}>
      <View style={styles.head}>
        <IconTile icon="calendar" color={T.orange} />
        <RowTexts
          title={t('cantine.touteLaSemaine')}
          detail={
            days.length > 0
              ? inLine(t('cantine.nbRepas', { count: days.length }), range)
              : t('cantine.ecoleFermeeSemaine')
          }
          size={17}
        />
        {(state === 'libre' || booking) && <Text style={styles.price}>{price}</Text>}
      </View>

      {state === 'libre' && (
        <AnimatedPress
          accessibilityRole="button"
          onPress={() => setSheet('book')}
          style={styles.book}
        >
          <Text style={styles.bookLabel}>
            {t(rules.autoConfirm ? 'cantine.reserverSemaine' : 'cantine.demanderSemaine')}
          </Text>
        </AnimatedPress>
      )}
      {booking && (
        <View style={styles.booked}>
          <Status confirmed={state === 'confirmee'} />
          <View style={styles.links}>
            {state === 'confirmee' && rules.billingVisible && booking.invoice_id && (
              <Link
                label={t('cantine.voirFacture')}
                color={T.blue}
                onPress={() =>
                  open({
                    pathname: '/(screens)/facturation-detail',
                    params: { invoiceId: booking.invoice_id! },
                  })
                }
              />
            )}
            {cancellable && (
              <Link label={t('common.cancel')} color={T.red} onPress={() => setSheet('cancel')} />
            )}
          </View>
        </View>
      )}
      {state === 'conflit' && <Text style={styles.note}>{t('cantine.semaineConflit')}</Text>}
      {state === 'delai' && (
        <Text style={styles.note}>{t('cantine.semaineDelai', { deadline: rules.deadline })}</Text>
      )}

      <FormSheet
        visible={sheet === 'book'}
        onClose={close}
        title={t('cantine.reserverSemaine')}
        running={running !== null}
        problem={null}
        action={{
          label: t(rules.autoConfirm ? 'cantine.reserverSemaine' : 'cantine.envoyerDemande'),
          onPress: book,
        }}
      >
        <BookedChild child={child} note={range} />
        <SumRow
          label={t('cantine.nbRepas', { count: days.length })}
          value={t('cantine.sub_lunch')}
        />
        <SumRow label={t('cantine.total')} value={mad(rules.weekPrice)} />
        <BookingNote rules={rules} />
      </FormSheet>
      <ConfirmSheet
        visible={sheet === 'cancel'}
        onClose={close}
        title={t('cantine.annulerSemaineTitre')}
        message={t('cantine.annulerSemaineMsg', { range })}
        confirmLabel={t('cantine.annulerSemaine')}
        cancelLabel={t('common.back')}
        loading={running !== null}
        onConfirm={cancel}
      />
    </View>
  );
}

/**
 * A booking in any state but 'confirmee' is shown as waiting. The background appends the hex
 * digits 18 to the colour, 24 of 255 or about 9 % opacity, so the theme colours must be six-digit
 * hex.
 */
function Status({ confirmed }: { confirmed: boolean }) {
  const { t } = useTranslation();
  const color = confirmed ? T.green : T.orange;
  return (
    <View style={[styles.status, { backgroundColor: `${color}18` }]}>
      <Icon name={confirmed ? 'checkmark-circle' : 'time-outline'} size={16} color={color} />
      <Text style={[styles.statusText, { color: ink(color) }]}>
        {t(confirmed ? 'cantine.semaineReservee' : 'cantine.demandeEnAttente')}
      </Text>
    </View>
  );
}

type LinkProps = { label: string; color: string; onPress: () => void };

/**
 * The hit slop widens the touch area of a text link without moving its neighbours.
 */
const Link = ({ label, color, onPress }: LinkProps) => (
  <Pressable
    accessibilityRole="button"
    hitSlop={8}
    onPress={onPress}
    style={({ pressed }) => [styles.link, pressed && styles.pressed]}
  >
    <Text style={[styles.linkText, { color: ink(color) }]}>{label}</Text>
  </Pressable>
);

/**
 * `marginStart: 'auto'` pushes the links to the end of the row, whichever way the language reads;
 * if the status leaves too little room, they wrap below it.
 */
const styles = StyleSheet.create({
  card: {
    gap: 12,
    marginHorizontal: 16,
    marginBottom: 12,
    padding: 14,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  note: { fontSize: 14, lineHeight: 20, color: T.secondary },
  price: { fontSize: 17, fontWeight: '700', color: T.label },
  book: {
    minHeight: 48,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: R.cell,
    backgroundColor: T.blue,
  },
  bookLabel: { fontSize: 16, fontWeight: '600', color: T.card },
  booked: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  status: {
    flexDirection: 'row',
    flexShrink: 1,
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 10,
    paddingVertical: 6,
    borderRadius: 14,
  },
  statusText: { flexShrink: 1, fontSize: 14, fontWeight: '600' },
  links: { flexDirection: 'row', gap: 4, marginStart: 'auto' },
  link: { minHeight: 40, paddingHorizontal: 8, justifyContent: 'center' },
  linkText: { fontSize: 15, fontWeight: '600' },
  pressed: { opacity: 0.5 },
});
