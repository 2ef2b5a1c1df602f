/*
 * Draws a track and, inside it, a coloured part whose width is the share of the value in the
 * maximum.
 */
import { StyleSheet, View } from 'react-native';

import { T } from '@/theme/tokens';

type Props = { value: number; max: number; color: string };

/** A thin progress bar. */
export const Bar = ({ value, max, color }: Props) => {
  // A maximum of zero gives an empty bar and no division: 3 of 4 fills 75 percent, 9 of 6 stops at
  // 100.
  const percent = max > 0 ? Math.min((value / max) * 100, 100) : 0;
  return (
    <View style={styles.track}>
      <View style={[styles.fill, { backgroundColor: color, width: `${percent}%` }]} />
    </View>
  );
};

const styles = StyleSheet.create({
  track: { height: 6, borderRadius: 3, backgroundColor: T.g5, overflow: 'hidden' },
  fill: { height: 6, borderRadius: 3 },
});
