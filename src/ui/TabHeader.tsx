import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { ink, T } from '@/theme/tokens';

type Props = {
  title: string;
  /** A small line above the title. */
  over?: string;
  /** What can be opened from here, at the end of the line. */
  children?: ReactNode;
};

/** The large heading of a tab. */
export const TabHeader = ({ title, over, children }: Props) => (
  <View style={styles.header}>
    <View style={styles.texts}>
      {over !== undefined && <Text style={styles.over}>{over}</Text>}
      <Text accessibilityRole="header" numberOfLines={2} style={styles.title}>
        {title}
      </Text>
    </View>
    {children}
  </View>
);

const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 52,
    paddingHorizontal: 16,
    paddingTop: 8,
  },
  texts: { flex: 1, gap: 2 },
  over: { fontSize: 13, fontWeight: '600', color: ink(T.placeholder) },
  title: { fontSize: 28, fontWeight: '800', letterSpacing: -0.4, color: T.label },
});
