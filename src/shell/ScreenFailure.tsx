import type { ErrorBoundaryProps } from 'expo-router';
import { StyleSheet, View } from 'react-native';

import { T } from '@/theme/tokens';
import { ErrorRetry, ScreenHeader } from '@/ui';

/** In place of a screen that cannot be drawn: everything else goes on. */
export const ScreenFailure = ({ retry }: ErrorBoundaryProps) => (
  <View style={styles.screen}>
    <ScreenHeader title="" />
    <ErrorRetry onRetry={retry} />
  </View>
);

const styles = StyleSheet.create({ screen: { flex: 1, backgroundColor: T.bg } });
