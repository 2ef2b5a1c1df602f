/*
 * Draws the bar with a growing text field and a send button. The text belongs to the caller: each
 * edit goes out through onChange and returns as value, and onSend carries no text, so the caller
 * sends what it holds and empties the field itself. Any children stand before the field.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import {
  ActivityIndicator,
  Platform,
  Pressable,
  StyleSheet,
  TextInput,
  type TextStyle,
  View,
} from 'react-native';

import { isRTL } from '@/device/direction';
import { S, T } from '@/theme/tokens';
import { Icon } from '@/ui';

type Props = {
  value: string;
  onChange: (text: string) => void;
  onSend: () => void;
  placeholder: string;
  color?: string;
  /** The thread is not there yet. */
  disabled?: boolean;
  /**
   * Locks the field and puts a spinner in the button, which keeps its full colour; disabled alone
   * fades the button and leaves the field writable.
   */
  sending?: boolean;
  autoFocus?: boolean;
  /** Before the field. */
  children?: ReactNode;
};

/** Where a message is written. */
export function Composer({
  value,
  onChange,
  onSend,
  placeholder,
  color = T.blue,
  disabled = false,
  sending = false,
  autoFocus = false,
  children,
}: Props) {
  const { t } = useTranslation();
  // White space alone counts as empty, so "  " can't be sent. The trimming serves this test only;
  // value itself stays as typed.
  const idle = disabled || sending || value.trim() === '';
  return (
    <View style={styles.bar}>
      {children}
      <TextInput
        multiline
        maxLength={2000}
        autoFocus={autoFocus}
        accessibilityLabel={placeholder}
        placeholder={placeholder}
        placeholderTextColor={T.placeholder}
        value={value}
        editable={!sending}
        onChangeText={onChange}
        style={[styles.field, !children && styles.alone]}
      />
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('messagerie.envoyer')}
        accessibilityState={{ disabled: idle, busy: sending }}
        disabled={idle}
        onPress={onSend}
        style={({ pressed }) => [
          styles.send,
          { backgroundColor: color },
          idle && !sending && styles.idle,
          pressed && styles.pressed,
        ]}
      >
        {sending ? (
          <ActivityIndicator color={T.card} />
        ) : (
          <Icon name="send" size={19} color={T.card} />
        )}
      </Pressable>
    </View>
  );
}

/**
 * The bar aligns its items at the end, so the button stays at the bottom while the field grows.
 * One line needs 21 plus twice 11 of padding, 43, just under the minimum of 44 that matches the
 * button. The maximum of 132 leaves 110 for text, about five lines, before the field scrolls.
 */
const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'flex-end',
    gap: 6,
    paddingHorizontal: 8,
    paddingVertical: 6,
    borderTopWidth: S.separator,
    borderTopColor: T.separator,
    backgroundColor: T.bg,
  },
  field: {
    flex: 1,
    minWidth: 0,
    minHeight: 44,
    maxHeight: 132,
    paddingHorizontal: 16,
    paddingVertical: 11,
    borderRadius: 22,
    fontSize: 16,
    lineHeight: 21,
    textAlign: isRTL ? 'right' : 'left',
    textAlignVertical: 'center',
    color: T.label,
    backgroundColor: T.card,
    // Phones let the field grow by themselves.
    ...(Platform.OS === 'web' && ({ fieldSizing: 'content' } as TextStyle)),
  },
  alone: { marginStart: 4 },
  send: {
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
  },
  idle: { opacity: 0.35 },
  pressed: { opacity: 0.7, transform: [{ scale: 0.88 }] },
});
