/*
 * Puts a question in a bottom sheet with one button to refuse and one to confirm. It keeps no
 * state: confirming just calls `onConfirm`, and the sheet stays until the caller lowers `visible`,
 * which leaves time to show `loading` or a `problem` in place.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { T } from '@/theme/tokens';

import { BottomSheet } from './BottomSheet';
import { Button } from './Button';
import { Problem } from './Problem';

type Props = {
  visible: boolean;
  onClose: () => void;
  title?: string;
  message: string;
  onConfirm: () => void;
  confirmLabel?: string;
  confirmColor?: string;
  cancelLabel?: string;
  /**
   * Reaches the confirm button alone; the other one still calls `onClose` while work is under way.
   */
  loading?: boolean;
  /** For a sheet that stays open after a failure. */
  problem?: string | null;
};

/** Asks before a weighty action. The screen hides it. */
export function ConfirmSheet({
  visible,
  onClose,
  title,
  message,
  onConfirm,
  confirmLabel,
  confirmColor = T.red,
  cancelLabel,
  loading,
  problem = null,
}: Props) {
  const { t } = useTranslation();
  // An empty title falls back to the common one because of `||`, whereas the labels use `??` and
  // fall back on null or undefined.
  return (
    <BottomSheet visible={visible} onClose={onClose} title={title || t('common.confirm')}>
      <Text style={styles.message}>{message}</Text>
      <Problem text={problem} />
      <View style={styles.buttons}>
        <Button
          label={cancelLabel ?? t('common.no')}
          color={T.bg}
          textColor={T.placeholder}
          onPress={onClose}
          style={styles.button}
        />
        <Button
          label={confirmLabel ?? t('common.confirm')}
          color={confirmColor}
          loading={loading}
          onPress={onConfirm}
          style={styles.button}
        />
      </View>
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  message: {
    marginBottom: 20,
    fontSize: 15,
    lineHeight: 21,
    color: T.secondary,
    textAlign: 'center',
  },
  buttons: { flexDirection: 'row', gap: 10 },
  button: { flex: 1 },
});
