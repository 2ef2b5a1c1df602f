/*
 * Shows a short piece of advice in a tinted box beside an information icon.
 */
import { StyleSheet, Text, View } from 'react-native';

import { R, T } from '@/theme/tokens';
import { Icon } from '@/ui';

export const Hint = ({ text }: { text: string }) => (
  <View style={styles.box}>
    <Icon name="information-circle" size={22} color={T.blue} />
    <Text style={styles.text}>{text}</Text>
  </View>
);

/**
 * `T.blue` has to be a six-digit hex colour, as the 12 adds its alpha.
 */
const styles = StyleSheet.create({
  box: {
    flexDirection: 'row',
    gap: 10,
    marginTop: 16,
    padding: 14,
    borderRadius: R.cell,
    backgroundColor: `${T.blue}12`,
  },
  text: { flex: 1, fontSize: 15, lineHeight: 21, color: T.label },
});
