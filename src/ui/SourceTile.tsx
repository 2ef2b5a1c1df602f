/*
 * Draws a pressable tile with an icon above its label, and leaves what a press does to the caller.
 * The label is both the visible text and the name a screen reader speaks.
 */
import { StyleSheet, Text } from 'react-native';

import { ink, R, T } from '@/theme/tokens';

import { AnimatedPress } from './AnimatedPress';
import { Icon, type IconName } from './Icon';

type Props = { icon: IconName; label: string; onPress: () => void };

/** Where a file is taken from: camera, pictures or documents, side by side. */
export const SourceTile = ({ icon, label, onPress }: Props) => (
  <AnimatedPress
    accessibilityRole="button"
    accessibilityLabel={label}
    onPress={onPress}
    style={styles.tile}
  >
    <Icon name={icon} size={22} color={T.blue} />
    <Text style={styles.label}>{label}</Text>
  </AnimatedPress>
);

/**
 * `flex: 1` gives tiles in the same row equal widths, whatever the length of their labels.
 */
const styles = StyleSheet.create({
  tile: {
    flex: 1,
    alignItems: 'center',
    gap: 6,
    minHeight: 72,
    padding: 10,
    borderRadius: R.cell,
    backgroundColor: `${T.blue}10`,
  },
  label: { fontSize: 12, fontWeight: '600', textAlign: 'center', color: ink(T.blue) },
});
