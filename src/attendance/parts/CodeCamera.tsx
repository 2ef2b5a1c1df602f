/*
 * Shows the camera that reads a pickup code, with a button below for typing it instead. Camera
 * access decides what fills the view: the scanner under an aiming frame, a request for permission,
 * or just the dark background while neither applies. A scanned code goes straight to the parent,
 * which also owns the checking flag that lays a spinner over the picture.
 */
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';

import { CodeScanner, useCameraAccess } from '@/device/codeScanner';
import { withSystemUi } from '@/session/appLock';
import { T } from '@/theme/tokens';
import { Button, EmptyState, FormFooter } from '@/ui';

type Props = { checking: boolean; onCode: (code: string) => void; onType: () => void };

export function CodeCamera({ checking, onCode, onType }: Props) {
  const { t } = useTranslation();
  // The three cases are kept apart: a bare falsy test would show the permission request even
  // before the answer is known. A rejected request is swallowed, which leaves the button there to
  // press again.
  const { granted, ask } = useCameraAccess();
  return (
    <>
      <View style={[styles.view, granted !== false && styles.dark]}>
        {granted && (
          <>
            <CodeScanner onCode={onCode} />
            <Frame hint={t('pickup.scanHint')} />
          </>
        )}
        {granted === false && (
          <EmptyState
            icon="camera-outline"
            iconColor={T.blue}
            title={t('pickup.cameraPermission')}
            ctaLabel={t('pickup.grantAccess')}
            onCta={() => withSystemUi(ask).catch(() => {})}
          />
        )}
        {checking && (
          <View style={[StyleSheet.absoluteFill, styles.checking]}>
            <ActivityIndicator size="large" color={T.card} />
          </View>
        )}
      </View>
      <FormFooter>
        <Button
          icon="keypad-outline"
          label={t('pickup.enterManually')}
          color={T.card}
          textColor={T.blue}
          onPress={onType}
          style={styles.type}
        />
      </FormFooter>
    </>
  );
}

/**
 * Time for one direction. The repeat below runs back and forth, so a full pulse takes 2.4 seconds.
 */
const BEAT = { duration: 1200, easing: Easing.inOut(Easing.ease) };

/** Shows where to hold the code. */
function Frame({ hint }: { hint: string }) {
  const scale = useSharedValue(1);
  // -1 repeats without end and true reverses every second run: 1 to 1.05, then back to 1. Without
  // the reversal the square would jump back at the end of each run.
  useEffect(() => {
    scale.set(withRepeat(withTiming(1.05, BEAT), -1, true));
  }, [scale]);
  const pulsing = useAnimatedStyle(() => ({ transform: [{ scale: scale.get() }] }));
  // Four veils surround the square and leave it clear; one veil over everything would dim the code
  // too. Touches pass through to what lies beneath.
  return (
    <View pointerEvents="none" style={StyleSheet.absoluteFill}>
      <View style={styles.veil} />
      <View style={styles.band}>
        <View style={styles.veil} />
        <Animated.View style={[styles.square, pulsing]}>
          <View style={[styles.corner, styles.top, styles.start]} />
          <View style={[styles.corner, styles.top, styles.end]} />
          <View style={[styles.corner, styles.bottom, styles.start]} />
          <View style={[styles.corner, styles.bottom, styles.end]} />
        </Animated.View>
        <View style={styles.veil} />
      </View>
      <View style={styles.veil}>
        <Text style={styles.hint}>{hint}</Text>
      </View>
    </View>
  );
}

/**
 * The veils share what the band leaves, which centres the square: a view 390 wide and 650 high
 * gets 70 at each side and 200 above and below.
 */
const styles = StyleSheet.create({
  view: { flex: 1, justifyContent: 'center', overflow: 'hidden' },
  dark: { backgroundColor: T.label },
  checking: {
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.4)',
  },
  type: { minHeight: 56 },
  veil: { flex: 1, backgroundColor: 'rgba(0,0,0,0.55)' },
  band: { flexDirection: 'row', height: 250 },
  square: { width: 250 },
  corner: { position: 'absolute', width: 28, height: 28, borderRadius: 8, borderColor: T.blue },
  top: { top: 0, borderTopWidth: 3 },
  bottom: { bottom: 0, borderBottomWidth: 3 },
  start: { left: 0, borderLeftWidth: 3 },
  end: { right: 0, borderRightWidth: 3 },
  hint: {
    marginTop: 24,
    paddingHorizontal: 24,
    fontSize: 17,
    fontWeight: '600',
    textAlign: 'center',
    color: T.card,
  },
});
