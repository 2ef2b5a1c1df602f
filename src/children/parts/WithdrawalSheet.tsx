/*
 * Asks for the reason and date of a child's departure, has the first name typed as a confirmation,
 * and then sends the withdrawal. `named` guards the action: until the typed name matches, the
 * button is disabled and grey. `useSave` carries the attempt from there, and its `state` drives
 * both the progress display and the closing of the sheet.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, TextInput } from 'react-native';

import { localDay } from '@/data/day';
import { withdrawStudent } from '@/data/enrolment';
import { getSchoolId, getUserId } from '@/session/useAuth';
import { R, T } from '@/theme/tokens';
import {
  DatePickerField,
  Field,
  FormSheet,
  Pills,
  TextField,
  useNow,
  useOnOpening,
  useSave,
} from '@/ui';

import type { ChildDetail } from '../childFacts';
import { isNamedSo } from '../childInfos';

/**
 * Pairs of the value that is sent and the translation key of its label. `as const` keeps the
 * values literal, so the type of `reason` below is drawn from this table and a new row extends it.
 */
const REASONS = [
  ['fin_cycle', 'enfant.finDeCycle'],
  ['demenagement', 'enfant.demenagement'],
  ['changement_ecole', 'enfant.changementEcole'],
  ['autre', 'enfant.autre'],
] as const;

type Props = {
  visible: boolean;
  child: ChildDetail;
  onClose: () => void;
};

/** Takes a child who has left off every list, after its first name was typed, and leaves its profile. */
export function WithdrawalSheet({ visible, child, onClose }: Props) {
  const { t } = useTranslation();
  const [reason, setReason] = useState<(typeof REASONS)[number][0]>('fin_cycle');
  const [details, setDetails] = useState('');
  const today = useNow(localDay);
  // Stays undefined until a date is picked. Until then `date` follows `today`, so a sheet that
  // stays mounted past midnight is not tied to the day it was first drawn.
  const [chosenDate, setDate] = useState<string>();
  const date = chosenDate ?? today;
  const [typed, setTyped] = useState('');
  const { state, problem, setProblem, save } = useSave({
    message: t('enfant.desinscriptionReussie'),
    wording: 'enfant.archiveErr_',
  });

  // The rest stays as it was chosen.
  useOnOpening(visible, () => {
    // The name has to be typed anew at each opening. If it were kept, a sheet closed and opened
    // again would show its red button ready to press. Reason, details and date are left alone.
    setTyped('');
    setProblem(null);
  });

  const { id, first_name } = child;
  // Decides the button's colour, whether it can be pressed, and the green border of the name
  // field, so the three agree.
  const named = isNamedSo(typed, first_name);
  // School and user are read at the press, not at render. The details go along only with the
  // reason 'autre': text typed there stays in the state after another reason is chosen, but null
  // is sent in its place. The row's id comes from `idOf`, which `save` supplies, and is distinct
  // from `studentId`.
  const archive = () =>
    save((idOf) =>
      withdrawStudent({
        id: idOf(),
        studentId: id,
        schoolId: getSchoolId(),
        reason,
        reasonDetails: reason === 'autre' ? details.trim() : null,
        effectiveDate: date,
        withdrawnBy: getUserId(),
      }),
    );

  // The sheet hides as soon as the state is 'saved', without waiting for the parent to change
  // `visible`.
  return (
    <FormSheet
      visible={visible && state !== 'saved'}
      title={t('enfant.desinscription')}
      onClose={onClose}
      running={state === 'saving'}
      problem={problem}
      action={{
        icon: 'archive-outline',
        label: t('enfant.confirmerDesinscription'),
        color: named ? T.red : T.placeholder,
        disabled: !named,
        onPress: archive,
      }}
    >
      <Field title={t('enfant.motifDepart')}>
        <Pills
          items={REASONS.map(([value, label]) => ({ id: value, label: t(label) }))}
          selected={reason}
          onChange={setReason}
        />
      </Field>
      {reason === 'autre' && (
        <TextField
          multiline
          title={t('enfant.detailsMotif')}
          value={details}
          onChangeText={setDetails}
        />
      )}
      <Field title={t('enfant.dateEffective')}>
        <DatePickerField placeholder={t('enfant.dateEffective')} value={date} onChange={setDate} />
      </Field>
      <Text style={styles.warning}>{t('enfant.avertissementDepart')}</Text>
      <Field title={t('enfant.archiveTypeName', { name: first_name })}>
        <TextInput
          accessibilityLabel={t('enfant.archiveTypeName', { name: first_name })}
          placeholder={first_name}
          placeholderTextColor={T.placeholder}
          autoCapitalize="words"
          autoCorrect={false}
          value={typed}
          onChangeText={setTyped}
          style={[styles.name, named && { borderColor: T.green }]}
        />
      </Field>
    </FormSheet>
  );
}

const styles = StyleSheet.create({
  warning: {
    marginTop: 20,
    padding: 14,
    borderRadius: R.cell,
    overflow: 'hidden',
    fontSize: 14,
    lineHeight: 20,
    color: T.label,
    backgroundColor: `${T.orange}15`,
  },
  name: {
    minHeight: 50,
    paddingHorizontal: 14,
    borderWidth: 1.5,
    borderColor: T.g4,
    borderRadius: R.cell,
    fontSize: 16,
    color: T.label,
  },
});
