import { StyleSheet, Text } from 'react-native';

import { ink, T } from '@/theme/tokens';

/** Why something did not go through, beside the button that tried it. */
export const Problem = ({ text }: { text: string | null }) =>
  text && (
    <Text accessibilityRole="alert" accessibilityLiveRegion="polite" style={styles.text}>
      {text}
    </Text>
  );

const styles = StyleSheet.create({
  text: {
    marginVertical: 12,
    fontSize: 14,
    lineHeight: 20,
    textAlign: 'center',
    color: ink(T.red),
  },
});
