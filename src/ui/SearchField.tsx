/*
 * Draws a search box: an icon, a text input and a button that clears the text. The text lives with
 * the caller, and both typing and clearing report through `onChangeText`. Other input props are
 * spread between the defaults and the fixed props, so a caller may change `returnKeyType` or
 * `autoCorrect`, for instance.
 */
import type { ComponentProps, ComponentRef, Ref } from 'react';
import { useTranslation } from 'react-i18next';
import { type StyleProp, StyleSheet, TextInput, View, type ViewStyle } from 'react-native';

import { isRTL } from '@/device/direction';
import { R, T } from '@/theme/tokens';

import { Icon } from './Icon';
import { IconButton } from './IconButton';

type Props = Omit<ComponentProps<typeof TextInput>, 'onChangeText'> & {
  /**
   * Travels with the remaining props to the `TextInput`, so a caller can focus the input itself
   * and not the box.
   */
  ref?: Ref<ComponentRef<typeof TextInput>>;
  placeholder: string;
  value: string;
  onChangeText: (text: string) => void;
  boxStyle?: StyleProp<ViewStyle>;
};

export function SearchField({
  placeholder,
  value,
  onChangeText,
  style,
  boxStyle,
  ...input
}: Props) {
  const { t } = useTranslation();
  return (
    <View style={[styles.box, boxStyle]}>
      <Icon name="search" size={18} color={T.placeholder} />
      <TextInput
        accessibilityLabel={placeholder}
        autoCapitalize="none"
        autoCorrect={false}
        returnKeyType="search"
        placeholderTextColor={T.placeholder}
        {...input}
        placeholder={placeholder}
        value={value}
        onChangeText={onChangeText}
        style={[styles.input, style]}
      />
      {value !== '' && (
        <IconButton
          icon="close-circle"
          label={t('search.clear')}
          size={18}
          color={T.g3}
          onPress={() => onChangeText('')}
        />
      )}
    </View>
  );
}

/**
 * Built once when the module loads, so the text alignment keeps the direction read at that moment.
 */
const styles = StyleSheet.create({
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 12,
    borderRadius: R.cell,
    backgroundColor: T.card,
  },
  input: {
    flex: 1,
    minWidth: 0,
    minHeight: 44,
    fontSize: 16,
    color: T.label,
    textAlign: isRTL ? 'right' : 'left',
  },
});
