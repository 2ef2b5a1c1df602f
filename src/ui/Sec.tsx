/*
 * Groups rows under an optional heading, by default on a rounded card. An empty or missing title
 * leaves no heading behind.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';

import { F, R, T } from '@/theme/tokens';

type Props = {
  title?: string;
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
  /** Without the card round the rows. */
  flat?: boolean;
};

/** A titled group of rows. */
export const Sec = ({ title, children, style, flat = false }: Props) => (
  <View style={[styles.section, style]}>
    {!!title && (
      <Text accessibilityRole="header" style={styles.title}>
        {title}
      </Text>
    )}
    {flat ? children : <View style={styles.card}>{children}</View>}
  </View>
);

/**
 * The card clips its rows, so their backgrounds do not cover its round corners. It also brings the
 * side margin, which flat children have to set for themselves.
 */
const styles = StyleSheet.create({
  section: { marginBottom: 20 },
  title: { ...F.sectionTitle, paddingTop: 0 },
  card: {
    backgroundColor: T.card,
    borderRadius: R.cell,
    marginHorizontal: 16,
    overflow: 'hidden',
  },
});
