/*
 * Draws a labelled text input in a frame whose colour and check mark follow the value. The caller
 * owns the text and judges it: `value` and `problem` come in, and each change goes out through
 * `onChange`. A press anywhere on the frame reaches the input through a ref.
 */
import { type ComponentRef, useRef } from 'react';
import { Pressable, StyleSheet, Text, TextInput, type TextInputProps } from 'react-native';

import { ink, T } from '@/theme/tokens';

import { Input } from './Field';
import { Icon, type IconName } from './Icon';
import { inputStyle, ProposalFrame } from './ProposalFrame';

type Props = Pick<TextInputProps, 'placeholder' | 'keyboardType' | 'autoCapitalize'> & {
  label: string;
  value: string;
  /**
   * The new text must come back as `value`, or the input returns to the old one.
   */
  onChange: (value: string) => void;
  icon?: IconName;
  iconColor?: string;
  /** Why what was typed will not do. */
  problem?: string | null;
};

/** A text field in a box, which shows when it holds something. */
export function InputField({
  label,
  value,
  onChange,
  icon,
  iconColor = T.blue,
  problem,
  ...input
}: Props) {
  const field = useRef<ComponentRef<typeof TextInput>>(null);
  // Spaces alone do not count as filled, though they stay in the value.
  const filled = value.trim() !== '';
  // A problem outranks the field's own colour, and also hides the check mark.
  const color = problem ? T.red : iconColor;
  return (
    <Pressable accessible={false} onPress={() => field.current?.focus()}>
      <ProposalFrame label={label} icon={icon} color={color} filled={filled}>
        <Input
          {...input}
          ref={field}
          accessibilityLabel={label}
          placeholderTextColor={T.placeholder}
          style={inputStyle}
          value={value}
          onChangeText={onChange}
        />
        {filled && !problem && <Icon name="checkmark-circle" size={20} color={color} />}
      </ProposalFrame>
      {problem && (
        <Text accessibilityLiveRegion="polite" style={styles.problem}>
          {problem}
        </Text>
      )}
    </Pressable>
  );
}

const styles = StyleSheet.create({ problem: { marginTop: 6, fontSize: 13, color: ink(T.red) } });
