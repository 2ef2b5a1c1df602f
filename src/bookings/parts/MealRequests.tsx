/*
 * Shows a line with the number of meal requests that wait, and a sheet in which each can be
 * accepted or refused. Accepting runs at once; refusing goes through a ConfirmSheet first. Both
 * end in answer, which hands the work to run, and doing then tells each row what is under way. The
 * list itself comes from the props, so an answered row leaves only when the parent passes new
 * requests.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { validateMealReservation } from '@/data/canteen';
import { inWords } from '@/i18n/dates';
import { inLine } from '@/i18n/leftToRight';
import { getSchoolId, getUserId } from '@/session/useAuth';
import { R, S, T } from '@/theme/tokens';
import {
  AnimatedPress,
  BottomSheet,
  Button,
  ConfirmSheet,
  Icon,
  nameOf,
  Problem,
  shieldFinger,
  useRowActions,
} from '@/ui';

import { type MealRequest, refuseMeals } from '../mealRequests';
import { rangeOf } from '../mealRules';

/**
 * onAnswered serves as the reload, so it should bring a fresh list of requests. No copy is kept
 * here that could be updated instead.
 */
type Props = { requests: readonly MealRequest[]; onAnswered: () => Promise<void> };

/** The meals that families wait to hear about, and the answers to them. */
export function MealRequests({ requests, onAnswered }: Props) {
  const { t } = useTranslation();
  const [open, setOpen] = useState(false);
  // Shown in the footer of the sheet. While it is set, the sheet stays open even with an empty
  // list, so that a failure on the last request can still be read.
  const [problem, setProblem] = useState<string | null>(null);
  const [asking, setAsking] = useState(false);
  /** What was asked about: it stays in the picture while the question leaves. */
  const [asked, setAsked] = useState<MealRequest>();
  // doing is keyed by request id and holds "accept" or "refuse", the second argument given to run.
  // The buttons compare with these words to choose which one spins.
  const { doing, run } = useRowActions({
    reload: onAnswered,
    reloadAlways: true,
    rowsLeave: true,
    tell: setProblem,
    wording: 'cantine.err_',
  });
  const title = t('cantine.demandes', { count: requests.length });

  // What was refused may have been the last one.
  const visible = open && (requests.length > 0 || problem !== null);
  // Setting state while rendering makes React render again at once. Without this, open would stay
  // true after the last request left, and the sheet would spring up by itself when a new one came
  // in. The condition is false on the next pass, so it does not loop.
  if (open && !visible) setOpen(false);

  // Accepting needs the id of the user, refusing that of the school. Both are read inside the
  // async function, so an error thrown there becomes a rejected promise for run to deal with and
  // does not escape from the press handler.
  const answer = (request: MealRequest, accept: boolean) =>
    run(
      request.id,
      accept ? 'accept' : 'refuse',
      async () =>
        accept
          ? validateMealReservation(request.id, getUserId())
          : refuseMeals(request, getSchoolId()),
      { success: t(accept ? 'cantine.reservationConfirmee' : 'cantine.reservationAnnulee') },
    );

  // A single day is written out, so 2027-01-05 reads "mardi 5 janvier"; several become a range
  // with the number of meals. The list must hold at least one day, since days[0] is used
  // unchecked.
  const daysOf = ({ days }: MealRequest) =>
    days.length > 1
      ? inLine(rangeOf(days, t), t('cantine.nbRepas', { count: days.length }))
      : inWords(days[0]!, 'EEEE d MMMM');

  return (
    <>
      {requests.length > 0 && (
        <AnimatedPress
          accessibilityRole="button"
          onPress={() => {
            // Clears the message of an earlier attempt, which would otherwise still stand in the
            // footer on opening.
            setProblem(null);
            setOpen(true);
          }}
          style={styles.line}
        >
          <Icon name="time-outline" size={20} color={T.orange} />
          <Text style={styles.count}>{title}</Text>
          <Icon name="chevron-forward" size={16} color={T.g3} />
        </AnimatedPress>
      )}
      <BottomSheet
        visible={visible}
        // Closed meanwhile, it could not tell a refusal.
        onClose={() => doing.size === 0 && setOpen(false)}
        title={title}
        footer={<Problem text={problem} />}
      >
        {requests.map((request) => {
          // Only the row whose id is in doing is disabled, so other requests can be answered in
          // the meantime.
          const { id, student } = request;
          return (
            <View key={id} style={styles.request}>
              <Text style={styles.name}>{nameOf(student)}</Text>
              <Text style={styles.days}>{daysOf(request)}</Text>
              <View style={styles.answers}>
                <Button
                  label={t('facturation.refuser')}
                  color={`${T.red}12`}
                  textColor={T.red}
                  loading={doing.get(id) === 'refuse'}
                  disabled={doing.has(id)}
                  onPress={() => {
                    // Stores the whole request, not just its id, because the message needs the
                    // name and the days even after the row has left the list.
                    setAsked(request);
                    setAsking(true);
                  }}
                  style={styles.answer}
                />
                <Button
                  label={t('common.confirm')}
                  color={T.green}
                  loading={doing.get(id) === 'accept'}
                  disabled={doing.has(id)}
                  onPress={() => answer(request, true)}
                  style={styles.answer}
                />
              </View>
            </View>
          );
        })}
        <ConfirmSheet
          // Answered by a colleague meanwhile, it is asked about no more.
          visible={asking && requests.some(({ id }) => id === asked?.id)}
          onClose={() => setAsking(false)}
          title={t('facturation.refuser')}
          message={asked ? inLine(nameOf(asked.student), daysOf(asked)) : ''}
          confirmLabel={t('facturation.refuser')}
          onConfirm={() => {
            // "Confirmer" of another child lies below.
            shieldFinger();
            // Closing changes only the flag, so asked still holds the request that is refused on
            // the next line.
            setAsking(false);
            if (asked) answer(asked, false);
          }}
        />
      </BottomSheet>
    </>
  );
}

/**
 * Both answers have flex 1 and so share the width equally, however long their labels are.
 */
const styles = StyleSheet.create({
  line: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 48,
    marginHorizontal: 16,
    marginBottom: 12,
    paddingHorizontal: 14,
    paddingVertical: 6,
    borderRadius: R.cell,
    backgroundColor: `${T.orange}18`,
  },
  count: { flex: 1, fontSize: 15, fontWeight: '600', color: T.label },
  request: {
    gap: 4,
    paddingVertical: 14,
    borderTopWidth: S.separator,
    borderTopColor: T.separator,
  },
  name: { fontSize: 16, fontWeight: '600', color: T.label },
  days: { fontSize: 14, color: T.secondary },
  answers: { flexDirection: 'row', gap: 10, marginTop: 8 },
  answer: { flex: 1 },
});
