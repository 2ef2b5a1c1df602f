/*
 * Draws the app's mark, a white stroke on a rounded square with a gradient, and its name beside it
 * unless `showWordmark` is false.
 */
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Defs, LinearGradient, Path, Rect, Stop } from 'react-native-svg';

import { T } from '@/theme/tokens';

type Props = { size?: number; showWordmark?: boolean };

/**
 * Drawn on a field of 200 by 200 and scaled to `size`, so corners and stroke keep their
 * proportions. The name follows: 28 × 0.72 = 20.16, rounded to 20. The label sits on the row, so
 * the mark is announced without the name too.
 */
export const NorvelaLogo = ({ size = 28, showWordmark = true }: Props) => (
  <View accessible accessibilityRole="image" accessibilityLabel="Norvela" style={styles.row}>
    <Svg width={size} height={size} viewBox="0 0 200 200">
      <Defs>
        <LinearGradient id="norvelaFire" x1="0" y1="0" x2="1" y2="1">
          <Stop offset="0" stopColor={T.orange} />
          <Stop offset="1" stopColor={T.pink} />
        </LinearGradient>
      </Defs>
      <Rect width={200} height={200} rx={44} fill="url(#norvelaFire)" />
      <Path
        d="M66 144V61L134 144V61"
        fill="none"
        stroke="#FFFFFF"
        strokeWidth={22}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Svg>
    {showWordmark && (
      <Text style={[styles.name, { fontSize: Math.round(size * 0.72) }]}>Norvela</Text>
    )}
  </View>
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  name: { fontWeight: '800', letterSpacing: -0.5, color: T.label },
});
