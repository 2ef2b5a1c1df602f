import { StyleSheet, View } from 'react-native';

import { Icon, type IconName } from './Icon';

type Props = { icon: IconName; color: string; size?: number; round?: boolean };

/** An icon on a tile, or a disc, in a tint of its colour. */
export const IconTile = ({ icon, color, size = 40, round = false }: Props) => (
  <View
    style={[
      styles.tile,
      { width: size, height: size, borderRadius: size * (round ? 0.5 : 0.28) },
      { backgroundColor: `${color}15` },
    ]}
  >
    <Icon name={icon} size={Math.round(size * 0.52)} color={color} />
  </View>
);

const styles = StyleSheet.create({ tile: { alignItems: 'center', justifyContent: 'center' } });
