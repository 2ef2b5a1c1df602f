/*
 * A labelled text field whose value is held by the caller; pressing anywhere on its frame focuses
 * the input.
 */
import { type ComponentRef, useRef } from 'react';
import { Pressable, TextInput, type TextInputProps } from 'react-native';

import { T } from '@/theme/tokens';
import { Icon, type IconName } from '@/ui';
import { inputStyle, ProposalFrame } from '@/ui/ProposalFrame';

type Props = Pick<TextInputProps, 'placeholder' | 'keyboardType' | 'autoCapitalize'> & {
  label: string;
  value: string;
  onChange: (value: string) => void;
  icon?: IconName;
  iconColor?: string;
};

/**
 * `input` is spread first, so the props set here win over it.
 */
export function InputField({ label, value, onChange, icon, iconColor = T.blue, ...input }: Props) {
  const field = useRef<ComponentRef<typeof TextInput>>(null);
  // Blanks alone do not count as filled, yet the caller gets the text untrimmed.
  const filled = value.trim() !== '';
  // Not accessible itself, so that screen readers reach the input inside, which carries the label.
  return (
    <Pressable accessible={false} onPress={() => field.current?.focus()}>
      <ProposalFrame label={label} icon={icon} color={iconColor} filled={filled}>
        <TextInput
          {...input}
          ref={field}
          accessibilityLabel={label}
          placeholderTextColor={T.placeholder}
          style={inputStyle}
          value={value}
          onChangeText={onChange}
        />
        {filled && <Icon name="checkmark-circle" size={20} color={iconColor} />}
      </ProposalFrame>
    </Pressable>
  );
}
