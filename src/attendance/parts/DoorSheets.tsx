/*
 * Asks for confirmation before an arrival, absence, cancellation or departure is noted. The
 * parent's question decides which sheet is visible, and as each sheet compares it with a different
 * value, no two show together. Confirming closes the sheet first and then calls the door action;
 * the arrival sheet can also pass on to the absence question. Only the chosen collector is kept
 * here.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { localTime } from '@/data/day';
import type { Student } from '@/data/students';
import { ink, T } from '@/theme/tokens';
import { Avatar, BottomSheet, Button, ConfirmSheet, initialsOf, nameOf, Pills, useNow } from '@/ui';

import type { Collector, useClassDay } from '../useClassDay';
import type { Question } from './ChildRow';

type Props = {
  child: Student;
  /**
   * Used in the title of the departure sheet; the other sheets take the name from the child.
   */
  called: string;
  /** None once it is answered: the child stays in the picture while the sheet leaves. */
  question: Question | null;
  /**
   * Null closes the sheet. The arrival sheet passes 'absence' to swap itself for the next
   * question.
   */
  onAsk: (question: Question | null) => void;
  /**
   * No sheet waits for these or shows their outcome, since it has been told to close before they
   * start.
   */
  door: Pick<ReturnType<typeof useClassDay>, 'checkIn' | 'checkOut' | 'markAbsent' | 'cancel'>;
};

/** Each step at the door is confirmed in a sheet, which leaves at once. */
export function DoorSheets({ child, called, question, onAsk, door }: Props) {
  const { t } = useTranslation();
  const name = nameOf(child);
  // Lives beside the sheets, not inside one, so it outlasts a departure. Without the reset in
  // close, 'papa' picked for one child would be preselected for the next.
  const [collector, setCollector] = useState<Collector>('maman');
  const close = () => {
    onAsk(null);
    setCollector('maman');
  };
  // Builds the press handler for one sheet. After the first press the question is null, so a late
  // press on the arrival sheet compares null with 'arrival' and does nothing.
  const confirm = (answered: Question, act: () => void) => () => {
    // A second press can reach a sheet that is already leaving.
    if (question !== answered) return;
    // Closing resets the collector, yet the action still sends the right one: act holds the value
    // from the render that was pressed, so 'papa' goes out although 'maman' is already set for
    // next time.
    close();
    act();
  };
  return (
    <>
      <BottomSheet visible={question === 'arrival'} onClose={close} title={name} atOnce>
        <View style={styles.person}>
          <Avatar uri={child.photo_url} initials={initialsOf(child)} size={64} color={T.green} />
          <Clock />
        </View>
        <Button
          label={t('pointage.confirmerArrivee')}
          color={T.green}
          onPress={confirm('arrival', () => door.checkIn(child))}
          style={styles.confirm}
        />
        <Button
          label={t('pointage.absentAujourdhui')}
          color={`${T.red}12`}
          textColor={T.red}
          onPress={() => onAsk('absence')}
          style={styles.other}
        />
      </BottomSheet>
      <ConfirmSheet
        visible={question === 'absence'}
        onClose={close}
        title={t('pointage.confirmerAbsenceTitre')}
        message={t('pointage.confirmerAbsenceMsg', { name })}
        confirmLabel={t('pointage.confirmerAbsence')}
        cancelLabel={t('common.cancel')}
        onConfirm={confirm('absence', () => door.markAbsent(child))}
      />
      <ConfirmSheet
        visible={question === 'cancellation'}
        onClose={close}
        title={t('pointage.annulerPointageTitre')}
        message={t('pointage.annulerPointageMsg', { name })}
        confirmLabel={t('pointage.annulerPointage')}
        cancelLabel={t('common.close')}
        onConfirm={confirm('cancellation', () => door.cancel(child))}
      />
      <BottomSheet
        visible={question === 'departure'}
        onClose={close}
        title={t('pointage.departDe', { name: called })}
      >
        <Text style={styles.label}>{t('pointage.recuperePar')}</Text>
        <Pills
          items={[
            { id: 'maman', label: t('pointage.maman') },
            { id: 'papa', label: t('pointage.papa') },
            { id: 'autre', label: t('pointage.autrePersonne') },
          ]}
          selected={collector}
          onChange={setCollector}
        />
        <Button
          label={t('pointage.confirmerDepart')}
          onPress={confirm('departure', () => door.checkOut(child, collector))}
          style={[styles.confirm, styles.spaced]}
        />
      </BottomSheet>
    </>
  );
}

/**
 * A component of its own, so that a new time redraws this text and not all the sheets.
 */
const Clock = () => <Text style={styles.clock}>{useNow(localTime)}</Text>;

const styles = StyleSheet.create({
  person: { alignItems: 'center', gap: 10, marginBottom: 20 },
  clock: { fontSize: 28, fontWeight: '700', color: T.label },
  confirm: { minHeight: 60 },
  other: { minHeight: 52, marginTop: 10 },
  label: { marginBottom: 10, fontSize: 14, color: ink(T.placeholder) },
  spaced: { marginTop: 24 },
});
