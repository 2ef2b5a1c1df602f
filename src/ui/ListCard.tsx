/*
 * Lays its children out in a row on a rounded card that is one single button. The caller's `style`
 * comes last and can replace the card's own values.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';

import { R, T } from '@/theme/tokens';

import { AnimatedPress } from './AnimatedPress';

type Props = { onPress: () => void; style?: StyleProp<ViewStyle>; children: ReactNode };

/** One of a list of cards, each of which opens something. */
export const ListCard = ({ onPress, style, children }: Props) => (
  <AnimatedPress accessibilityRole="button" onPress={onPress} style={[styles.card, style]}>
    {children}
  </AnimatedPress>
);

/**
 * The margins belong to the card: 16 at the sides and 8 below each one.
 */
const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 76,
    marginHorizontal: 16,
    marginBottom: 8,
    padding: 14,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
});
