import { type StyleProp, StyleSheet, Text, type TextStyle } from 'react-native';

import { T } from '@/theme/tokens';

type Props = { number: string; style?: StyleProp<TextStyle> };

/** A bank account's number, which people copy by hand: in one line and in its order. */
export const AccountNumber = ({ number, style }: Props) => (
  <Text selectable adjustsFontSizeToFit numberOfLines={1} style={[styles.number, style]}>
    {/* These blanks keep the groups in their order in Arabic too. Marks would be copied along. */}
    {number.replace(/\s+/g, '\u00a0')}
  </Text>
);

const styles = StyleSheet.create({
  number: { fontSize: 16, fontFamily: 'monospace', color: T.label },
});
