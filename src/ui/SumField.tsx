/*
 * Draws a titled input for an amount with its unit behind it. The text is passed on as typed,
 * neither parsed nor checked, so the caller has to deal with empty input and with a decimal comma.
 */
import { StyleSheet, Text, type TextInputProps, View } from 'react-native';

import { ink, R, T } from '@/theme/tokens';

import { Field, Input } from './Field';

/**
 * These props are spread after the default placeholder, so a caller can replace the "0", but
 * before the keyboard type and label, which stay fixed.
 */
type Props = Pick<TextInputProps, 'value' | 'onChangeText' | 'autoFocus' | 'placeholder'> & {
  title: string;
  unit?: string;
  /** On a page rather than in a sheet. */
  onPage?: boolean;
};

/** A sum to type. */
export const SumField = ({ title, unit = 'MAD', onPage = false, ...input }: Props) => (
  <Field title={title}>
    <View style={[styles.box, onPage && styles.onPage]}>
      <Input
        placeholder="0"
        {...input}
        accessibilityLabel={title}
        keyboardType="decimal-pad"
        placeholderTextColor={T.placeholder}
        style={styles.input}
      />
      <Text style={styles.unit}>{unit}</Text>
    </View>
  </Field>
);

/**
 * `onPage` comes later in the style list and so replaces the background of `box`.
 */
const styles = StyleSheet.create({
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 14,
    borderRadius: R.cell,
    backgroundColor: T.bg,
  },
  onPage: { backgroundColor: T.card },
  input: { flex: 1, minWidth: 0, minHeight: 50, fontSize: 20, fontWeight: '700', color: T.label },
  unit: { fontSize: 15, fontWeight: '600', color: ink(T.placeholder) },
});
