/*
 * Holds the basic controls of the journal's forms: a titled block, a text input inside such a
 * block, and a labelled switch. None of them keeps a value, so the parent must pass back what the
 * change callbacks report.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Switch, Text, TextInput, type TextInputProps, View } from 'react-native';

import { F, R, T } from '@/theme/tokens';

/** A titled control of the journal's forms. */
export const Field = ({ title, children }: { title: string; children: ReactNode }) => (
  <View>
    <Text style={styles.title}>{title}</Text>
    {children}
  </View>
);

/**
 * Four props of the input are open to callers; the style and the accessibility label are not.
 */
type TextFieldProps = Pick<
  TextInputProps,
  'value' | 'onChangeText' | 'placeholder' | 'multiline'
> & {
  title: string;
};

/**
 * The spread comes first so that the props after it win. In the style list `tall` comes last for
 * the same reason: its 96 replaces the 50 of `input`.
 */
export const TextField = ({ title, ...input }: TextFieldProps) => (
  <Field title={title}>
    <TextInput
      {...input}
      accessibilityLabel={title}
      placeholderTextColor={T.placeholder}
      style={[F.textInput, styles.input, input.multiline && styles.tall]}
    />
  </Field>
);

type ToggleProps = { label: string; value: boolean; onChange: (on: boolean) => void };

/**
 * The switch is controlled: if the parent does not store the new value, it goes back to the old
 * one. The text beside it is not tied to it for screen readers, so the label is given to the
 * switch too.
 */
export const Toggle = ({ label, value, onChange }: ToggleProps) => (
  <View style={styles.toggle}>
    <Text style={styles.label}>{label}</Text>
    <Switch
      accessibilityLabel={label}
      value={value}
      onValueChange={onChange}
      trackColor={{ false: T.g4, true: T.green }}
      thumbColor={T.card}
    />
  </View>
);

const styles = StyleSheet.create({
  title: {
    marginTop: 20,
    marginBottom: 8,
    fontSize: 13,
    fontWeight: '600',
    letterSpacing: 0.5,
    textTransform: 'uppercase',
    color: T.placeholder,
  },
  input: { marginHorizontal: 0, minHeight: 50 },
  tall: { minHeight: 96, textAlignVertical: 'top' },
  toggle: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 52,
    marginTop: 12,
    paddingHorizontal: 14,
    borderRadius: R.cell,
    backgroundColor: T.card,
  },
  label: { flex: 1, fontSize: 16, color: T.label },
});
