/*
 * Shows who is booked in one slot on one day, and adds a child, in two sheets that are never
 * visible together. `search` decides between them: null shows the bookings, anything else the
 * search for a child. Confirming and cancelling go through `answers`, adding goes through
 * `adding`. Both are given `onChanged` to reload and write to the same `problem`, which either
 * sheet displays.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';

import { createOccasionalGardeAndBill } from '@/data/childcare';
import { fetchPEClasses } from '@/data/classes';
import { failed } from '@/data/result';
import { fetchStudents } from '@/data/students';
import { inLine, leftToRight } from '@/i18n/leftToRight';
import { getSchoolId, getUserId } from '@/session/useAuth';
import { ink, T } from '@/theme/tokens';
import { BottomSheet, Button, FormSheet, Problem, useLoad, useOneAction, useOnOpening } from '@/ui';

import { fetchYearId } from '../childToBook';
import type { DaySlot } from '../gardeDay';
import { timesOf } from '../gardeSlot';
import { useGardeAnswers } from '../useGardeAnswers';

import { dayName } from './DayBar';
import { GardeBooking } from './GardeBooking';
import { ChildSearch, NO_SEARCH, type People, type Search } from './ChildSearch';

type Props = {
  visible: boolean;
  onClose: () => void;
  /**
   * While it is undefined the list stays hidden and `add` does nothing.
   */
  slot: DaySlot | undefined;
  day: string;
  onChanged: () => Promise<void>;
};

/** Who is booked in a slot, and the way to add a child. */
export function SlotSheet({ visible, onClose, slot, day, onChanged }: Props) {
  const { t } = useTranslation();
  const [problem, setProblem] = useState<string | null>(null);
  const answers = useGardeAnswers({ reload: onChanged, tell: setProblem });
  const adding = useOneAction({ reload: onChanged, reloadAlways: true, tell: setProblem });
  /** Null while the booked children are shown. */
  const [search, setSearch] = useState<Search | null>(null);
  // Nothing loaded here depends on the slot or the day, so the dependency list is empty. The year
  // may still be missing when a child is added, which `add` has to handle.
  const people = useLoad<People>(() => {
    const school = getSchoolId();
    return {
      students: fetchStudents(school),
      classes: fetchPEClasses(school),
      yearId: fetchYearId(school),
    };
  }, []);

  // `close` leaves the search and the message as they are, so they are cleared here: each opening
  // starts with the list of bookings.
  useOnOpening(visible, () => {
    setSearch(null);
    setProblem(null);
  });

  // Cancelling a booking is handed the bare `onClose` instead, so that way out does not pass
  // through `forget`.
  const close = () => {
    answers.forget();
    onClose();
  };
  // Without a family or a year the action answers with a failed result, so the message takes the
  // same way as a refusal by the backend. The key given to `idOf` joins slot, day and child: a
  // second try for the same three uses the same key, another child a different one.
  const add = () => {
    const child = search?.child;
    const yearId = people.data?.yearId;
    if (!child || !slot) return;
    adding.run(
      'add',
      async (idOf) =>
        child.family_id && yearId
          ? createOccasionalGardeAndBill(
              getSchoolId(),
              child.id,
              child.family_id,
              yearId,
              slot.id,
              day,
              getUserId(),
              slot.price,
              'especes',
              idOf(`${slot.id} ${day} ${child.id}`),
            )
          : failed(t('cantine.erreurReservation')),
      {
        success: `${t('garde.reserverPour')} ${child.first_name} — ${t('garde.reservationConfirmee')}`,
        done: close,
      },
    );
  };

  // With no slot, `slot?.reservations.length` is undefined and not 0, so the text for an empty
  // list stays away. A closed slot still lists its bookings but offers no button to add one.
  // Closing the search closes everything; it does not lead back to the list.
  return (
    <>
      <BottomSheet
        visible={visible && !!slot && !search}
        // Closed meanwhile, it could not tell a refusal.
        onClose={() => answers.doing.size === 0 && close()}
        title={slot && leftToRight(timesOf(slot))}
        footer={
          <>
            <Problem text={problem} />
            {slot && !slot.closed && (
              <Button
                icon="add"
                label={t('garde.nouvelleReservation')}
                onPress={() => setSearch(NO_SEARCH)}
                style={styles.add}
              />
            )}
          </>
        }
      >
        {slot?.reservations.length === 0 && (
          <Text style={styles.none}>{t('garde.aucuneReservation')}</Text>
        )}
        {slot?.reservations.map((booking) => (
          <GardeBooking
            key={booking.id}
            booking={booking}
            doing={answers.doing.get(booking.id)}
            onConfirm={() => answers.confirm(booking.id)}
            onCancel={() => answers.cancel(booking.id, onClose)}
          />
        ))}
      </BottomSheet>
      <FormSheet
        visible={visible && !!search}
        onClose={close}
        title={inLine(t('garde.nouvelleReservation'), dayName(day))}
        running={adding.running !== null}
        problem={problem}
        action={{
          label: search?.child
            ? `${t('garde.reserverPour')} ${search.child.first_name}`
            : t('garde.nouvelleReservation'),
          disabled: !search?.child,
          onPress: add,
        }}
      >
        <ChildSearch people={people} search={search ?? NO_SEARCH} onSearch={setSearch} />
      </FormSheet>
    </>
  );
}

const styles = StyleSheet.create({
  none: { paddingVertical: 24, fontSize: 15, textAlign: 'center', color: ink(T.placeholder) },
  add: { marginTop: 12 },
});
