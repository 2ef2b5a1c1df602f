/*
 * Sets an icon beside one string; flex: 1 gives the text the width that is left, so long
 * explanations wrap instead of running past the edge.
 */
import { StyleSheet, Text, View } from 'react-native';

import { T } from '@/theme/tokens';
import { Icon } from '@/ui';

/** What a sheet's settings do, above them. */
export const Explanation = ({ children }: { children: string }) => (
  <View style={styles.line}>
    <Icon name="information-circle-outline" size={18} color={T.blue} />
    <Text style={styles.text}>{children}</Text>
  </View>
);

const styles = StyleSheet.create({
  line: { flexDirection: 'row', gap: 8, marginBottom: 8 },
  text: { flex: 1, fontSize: 14, lineHeight: 20, color: T.secondary },
});
