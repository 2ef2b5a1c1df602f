import type { ReactNode } from 'react';
import { ScrollView, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

import { R, T } from '@/theme/tokens';

import { AnimatedPress } from './AnimatedPress';
import { Icon, type IconName } from './Icon';
import { IconButton } from './IconButton';
import { takingOut } from './PressShield';

/** Picked photos or videos side by side, and the ways to add another. */
export const PickedStrip = ({ children }: { children: ReactNode }) => (
  <ScrollView
    horizontal
    keyboardShouldPersistTaps="handled"
    showsHorizontalScrollIndicator={false}
    contentContainerStyle={styles.strip}
  >
    {children}
  </ScrollView>
);

type PickedProps = { removeLabel: string; onRemove: () => void; children: ReactNode };

/** One of them, with the button that takes it out over its corner. */
export const Picked = ({ removeLabel, onRemove, children }: PickedProps) => (
  <View>
    {children}
    <IconButton
      icon="close"
      label={removeLabel}
      size={16}
      color={T.card}
      hitSlop={8}
      onPress={takingOut(onRemove)}
      style={styles.remove}
    />
  </View>
);

type AddProps = {
  icon: IconName;
  label: string;
  onPress: () => void;
  /** Its size, that of the others. */
  style: StyleProp<ViewStyle>;
};

export const AddTile = ({ icon, label, onPress, style }: AddProps) => (
  <AnimatedPress
    accessibilityRole="button"
    accessibilityLabel={label}
    onPress={onPress}
    style={[style, styles.add]}
  >
    <Icon name={icon} size={24} color={T.blue} />
  </AnimatedPress>
);

const styles = StyleSheet.create({
  // Room for the buttons that stand over the corners.
  strip: { gap: 10, paddingTop: 8, paddingEnd: 8 },
  remove: {
    position: 'absolute',
    top: -8,
    end: -8,
    width: 26,
    height: 26,
    borderRadius: 13,
    backgroundColor: 'rgba(0,0,0,0.7)',
  },
  add: {
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: R.cell,
    backgroundColor: T.card,
  },
});
