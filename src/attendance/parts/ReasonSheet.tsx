/*
 * Lets somebody pick a fixed reason or write their own, and saves it as one string. The choice
 * holds the picked reason and the typed text; choiceOf builds it from the stored string and textOf
 * turns it back.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, TextInput } from 'react-native';

import type { Result } from '@/data/result';
import { isRTL } from '@/device/direction';
import { ink, R, T } from '@/theme/tokens';
import { FormSheet, Pills, useOneAction } from '@/ui';

import { choiceOf, REASONS, textOf } from '../absenceReason';

type Props = {
  visible: boolean;
  onClose: () => void;
  /** The day, as the list names it. */
  day: string;
  stored: string | null;
  onSave: (reason: string) => Promise<Result<null>>;
};

/** Asks why somebody was away. It stays open until that is saved. */
export function ReasonSheet({ visible, onClose, day, stored, onSave }: Props) {
  const { t } = useTranslation();
  // Read once, on mount. A new stored value or day does not reset the choice, so each day needs
  // its own mount, for example through a key.
  const [choice, setChoice] = useState(() => choiceOf(stored, t));
  const [problem, setProblem] = useState<string | null>(null);
  const { running, run } = useOneAction({ tell: setProblem });
  const text = textOf(choice, t);

  // Both handlers copy the old choice, so text typed under 'rAutre' is still there after a visit
  // to another pill.
  return (
    <FormSheet
      visible={visible}
      onClose={onClose}
      title={t('presence.justifierAbsence')}
      running={running !== null}
      problem={problem}
      action={{
        label: t('presence.enregistrerMotif'),
        disabled: text === '',
        // Passes onClose only when the text equals what is stored, otherwise false. With nothing
        // stored, null never equals a string, so a first reason always counts as a change.
        onPress: () => run('save', () => onSave(text), { unchanged: text === stored && onClose }),
      }}
    >
      <Text style={styles.day}>{day}</Text>
      <Pills
        items={REASONS.map((id) => ({ id, label: t(`presence.${id}`) }))}
        selected={choice.reason}
        onChange={(reason) => setChoice({ ...choice, reason })}
      />
      {choice.reason === 'rAutre' && (
        <TextInput
          accessibilityLabel={t('presence.motif')}
          placeholder={t('presence.motif')}
          placeholderTextColor={T.placeholder}
          multiline
          value={choice.text}
          onChangeText={(typed) => setChoice({ ...choice, text: typed })}
          style={styles.input}
        />
      )}
    </FormSheet>
  );
}

const styles = StyleSheet.create({
  day: { marginBottom: 14, fontSize: 15, color: ink(T.placeholder) },
  input: {
    minHeight: 80,
    marginTop: 12,
    padding: 12,
    borderRadius: R.cell,
    fontSize: 16,
    textAlign: isRTL ? 'right' : 'left',
    textAlignVertical: 'top',
    color: T.label,
    backgroundColor: T.bg,
  },
});
