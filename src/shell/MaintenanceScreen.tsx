/*
 * Fills the screen with a maintenance notice whose text comes from the parent, and offers leaving
 * through useLeaving as the only action. It does not find out by itself when the service is back,
 * so the parent has to take it away.
 */
import { StyleSheet, Text, View } from 'react-native';

import { ink, R, T } from '@/theme/tokens';
import { Button } from '@/ui';

import { useLeaving } from './useLeaving';

/** French in every language, like the message that the service sends. */
export function MaintenanceScreen({ message }: { message: string }) {
  const { leaving, leave } = useLeaving();
  // The message is joined with || and not ??, so an empty one also gives way to the built-in
  // sentence.
  return (
    <View style={styles.screen}>
      <Text style={styles.emoji}>🛠️</Text>
      <Text accessibilityRole="header" style={styles.title}>
        Maintenance en cours
      </Text>
      <Text style={styles.text}>{message || 'Le service sera de retour très vite.'}</Text>
      <Button
        label="Se déconnecter"
        color={T.card}
        textColor={T.label}
        loading={leaving}
        onPress={leave}
        style={styles.button}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 12,
    padding: 32,
    backgroundColor: T.bg,
  },
  emoji: { fontSize: 56 },
  title: { fontSize: 22, fontWeight: '700', color: T.label, textAlign: 'center' },
  text: { fontSize: 15, lineHeight: 21, color: ink(T.placeholder), textAlign: 'center' },
  button: { marginTop: 16, borderWidth: 1, borderColor: T.g4, borderRadius: R.cell },
});
