/*
 * Fills the place of a menu that has not been published, with a drawing above a title and a text.
 * The drawing is laid out on a grid of 220 by 150 and scales from width alone: the default of 200
 * gives a height of about 136. Later shapes are painted over earlier ones, so their order matters.
 * The three dots in the bubble stand 12 units apart, at 153, 165 and 177, and use their opacity as
 * key, so the opacities must differ.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Circle, Defs, LinearGradient, Path, Rect, Stop } from 'react-native-svg';

import { T } from '@/theme/tokens';

/** A covered dish, set for somebody. */
export const MenuSoonIllustration = ({ width = 200 }: { width?: number }) => (
  <Svg width={width} height={(width * 150) / 220} viewBox="0 0 220 150">
    <Defs>
      <LinearGradient id="menuSoonRim" x1="0" y1="0" x2="1" y2="0">
        <Stop offset="0" stopColor={T.orange} />
        <Stop offset="1" stopColor={T.pink} />
      </LinearGradient>
    </Defs>
    <Circle cx={110} cy={78} r={68} fill={T.orange} fillOpacity={0.08} />
    <Path
      d="M28 52v14a7 7 0 0 0 14 0V52M35 52v64"
      fill="none"
      stroke={T.g3}
      strokeWidth={4}
      strokeLinecap="round"
    />
    <Path
      d="M188 116V52c-9 4-11 16-11 32h11"
      fill="none"
      stroke={T.g3}
      strokeWidth={4}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
    <Circle cx={110} cy={49} r={6} fill={T.red} />
    <Path d="M62 106a48 50 0 0 1 96 0Z" fill={T.orange} />
    <Path
      d="M76 94a34 34 0 0 1 20-26"
      fill="none"
      stroke={T.card}
      strokeOpacity={0.6}
      strokeWidth={5}
      strokeLinecap="round"
    />
    <Rect x={52} y={106} width={116} height={9} rx={4.5} fill="url(#menuSoonRim)" />
    <Path d="M46 121h128" stroke={T.g4} strokeWidth={4} strokeLinecap="round" />
    <Path d="m60 30 2.5 6 6 2.5-6 2.5-2.5 6-2.5-6-6-2.5 6-2.5Z" fill={T.yellow} />
    <Circle cx={48} cy={60} r={3} fill={T.teal} />
    <Circle cx={172} cy={58} r={3} fill={T.pink} />
    <Path
      d="M146 14h38a10 10 0 0 1 10 10v8a10 10 0 0 1-10 10h-24l-9 8v-8h-5a10 10 0 0 1-10-10v-8a10 10 0 0 1 10-10Z"
      fill={T.card}
      stroke={T.g5}
    />
    {[1, 0.65, 0.35].map((opacity, index) => (
      <Circle
        key={opacity}
        cx={153 + 12 * index}
        cy={28}
        r={3.5}
        fill={T.orange}
        fillOpacity={opacity}
      />
    ))}
  </Svg>
);

/** Stands for a week whose menu is not out yet. */
export function MenuSoon() {
  // Takes no props and keeps no state; whether the week has a menu is for the caller to decide.
  const { t } = useTranslation();
  return (
    <View style={styles.block}>
      <MenuSoonIllustration />
      <Text style={styles.title}>{t('cantine.menuBientot')}</Text>
      <Text style={styles.text}>{t('cantine.aucunMenuPublieDesc')}</Text>
    </View>
  );
}

/**
 * The side padding keeps both centred texts away from the screen edges when they wrap.
 */
const styles = StyleSheet.create({
  block: { alignItems: 'center', gap: 6, paddingHorizontal: 32, paddingVertical: 16 },
  title: { marginTop: 8, fontSize: 18, fontWeight: '700', textAlign: 'center', color: T.label },
  text: { fontSize: 15, lineHeight: 21, textAlign: 'center', color: T.secondary },
});
