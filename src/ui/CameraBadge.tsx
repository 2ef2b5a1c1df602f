/*
 * Draws a small round badge with a camera, or with a spinner of the same size while busy, so
 * nothing shifts between the two.
 */
import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { T } from '@/theme/tokens';

import { Icon } from './Icon';

/** Says that a picture can be replaced. */
export const CameraBadge = ({ busy = false }: { busy?: boolean }) => (
  <View style={styles.badge}>
    {busy ? (
      <ActivityIndicator size={14} color={T.card} />
    ) : (
      <Icon name="camera" size={14} color={T.card} />
    )}
  </View>
);

/**
 * The radius is half the side of 28, which makes the square a circle.
 */
const styles = StyleSheet.create({
  badge: {
    width: 28,
    height: 28,
    borderRadius: 14,
    borderWidth: 2,
    borderColor: T.card,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.blue,
  },
});
