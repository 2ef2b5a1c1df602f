/*
 * A text input that offers matching options below it while its list is open. The parent owns the
 * text, and the options are only suggestions: whatever is typed goes to `onChange` unchecked.
 */
import { type ComponentRef, useRef } from 'react';
import { TextInput } from 'react-native';

import { T } from '@/theme/tokens';

import { Icon, type IconName } from './Icon';
import { inputStyle, ProposalFrame, ProposalRow } from './ProposalFrame';
import { proposals } from './proposals';
import { useProposalList } from './useProposalList';

type Props = {
  label: string;
  value: string;
  onChange: (value: string) => void;
  /**
   * Should hold no duplicates, since each text serves as its row's key.
   */
  options: readonly string[];
  placeholder?: string;
  icon?: IconName;
  iconColor?: string;
};

/** A free text with proposals while it is typed. */
export function AutocompleteField({
  label,
  value,
  onChange,
  options,
  placeholder,
  icon,
  iconColor = T.blue,
}: Props) {
  const input = useRef<ComponentRef<typeof TextInput>>(null);
  const list = useProposalList();
  // Proposals are worked out only while the list is open; when it is closed, the empty array
  // leaves the frame without a list.
  const shown = list.open ? proposals(options, value) : [];
  // Blanks alone don't count, so they bring up no checkmark.
  const filled = value.trim() !== '';
  return (
    <ProposalFrame
      label={label}
      icon={icon}
      color={iconColor}
      filled={filled}
      list={
        shown.length > 0 &&
        shown.map((option, index) => (
          <ProposalRow
            key={option}
            icon="location-outline"
            color={T.placeholder}
            text={option}
            first={index === 0}
            onPress={() => {
              // The option replaces the whole text; then the list closes and the input gives up
              // the focus, and the keyboard with it.
              onChange(option);
              list.close();
              input.current?.blur();
            }}
          />
        ))
      }
    >
      <TextInput
        ref={input}
        {...list.focusEvents}
        accessibilityLabel={label}
        autoCapitalize="words"
        autoCorrect={false}
        placeholder={placeholder}
        placeholderTextColor={T.placeholder}
        style={inputStyle}
        value={value}
        onChangeText={onChange}
      />
      {filled && <Icon name="checkmark-circle" size={20} color={iconColor} />}
    </ProposalFrame>
  );
}
