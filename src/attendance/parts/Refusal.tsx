/*
 * Fills the screen with a large cross, the reason and whatever buttons the caller passes. Those
 * buttons sit outside the scroll view, so a long reason cannot push them away.
 */
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import Animated, { ZoomIn } from 'react-native-reanimated';

import { T } from '@/theme/tokens';
import { Icon } from '@/ui';

/** Nobody may leave with the child: red over the whole screen, to be seen at arm's length. */
export const Refusal = ({ reason, children }: { reason: string; children: ReactNode }) => (
  <View style={styles.screen}>
    <ScrollView contentContainerStyle={styles.middle}>
      <Animated.View entering={ZoomIn.springify()}>
        <Icon name="close-circle" size={180} color={T.card} />
      </Animated.View>
      <Text accessibilityRole="alert" maxFontSizeMultiplier={1.3} style={styles.reason}>
        {reason}
      </Text>
    </ScrollView>
    <View style={styles.actions}>{children}</View>
  </View>
);

/**
 * Growing, not fixed, content centres a short reason and still lets a long one scroll. With the
 * font limit of 1.3, the text reaches 39 at most.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.red },
  middle: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: 16, padding: 24 },
  reason: { fontSize: 30, lineHeight: 38, fontWeight: '800', textAlign: 'center', color: T.card },
  actions: { gap: 8, padding: 16 },
});
