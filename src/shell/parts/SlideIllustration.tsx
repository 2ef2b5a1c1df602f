/*
 * Spreads the given icons evenly on a circle over a disc: the styles centre each bubble in the
 * area, and a transform then moves it out to its angle.
 */
import { StyleSheet, View } from 'react-native';

import { T } from '@/theme/tokens';
import { Icon, type IconName } from '@/ui';

/**
 * The name is also the React key, so an icon may occur once in a list.
 */
type Props = { icons: readonly { name: IconName; color: string; bg: string; size: number }[] };

/**
 * From the centre of the disc to the centre of a bubble. The disc's radius is 70, so a bubble with
 * a radius above 15 sticks out over its edge.
 */
const ORBIT = 55;

/** Icons in bubbles round a disc, clockwise from the top. */
export const SlideIllustration = ({ icons }: Props) => (
  <View style={styles.area}>
    <View style={styles.disc} />
    {icons.map(({ name, color, bg, size }, index) => {
      // Angle 0 points right, so a quarter turn is taken off to start at the top; y grows
      // downwards, which makes rising angles run clockwise. Of four icons the first is moved by 0,
      // -55 and the second by 55, 0.
      const angle = (index / icons.length) * 2 * Math.PI - Math.PI / 2;
      // Leaves 10 on each side of the icon.
      const diameter = size + 20;
      return (
        <View
          key={name}
          style={[
            styles.bubble,
            {
              width: diameter,
              height: diameter,
              borderRadius: diameter / 2,
              backgroundColor: bg,
              transform: [
                { translateX: ORBIT * Math.cos(angle) },
                { translateY: ORBIT * Math.sin(angle) },
              ],
            },
          ]}
        >
          <Icon name={name} size={size} color={color} />
        </View>
      );
    })}
  </View>
);

const styles = StyleSheet.create({
  area: {
    width: 200,
    height: 200,
    alignItems: 'center',
    justifyContent: 'center',
    marginBottom: 40,
  },
  disc: { position: 'absolute', width: 140, height: 140, borderRadius: 70, backgroundColor: T.g6 },
  bubble: { position: 'absolute', alignItems: 'center', justifyContent: 'center' },
});
