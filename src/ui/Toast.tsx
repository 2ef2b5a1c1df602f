import { useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import Animated, {
  useAnimatedStyle,
  useSharedValue,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { create } from 'zustand';

import { useSideInset } from '@/theme/insets';
import { T } from '@/theme/tokens';

import { useInFront } from './front';
import { IconTile } from './IconTile';

type Variant = 'success' | 'error';

type Props = {
  visible: boolean;
  message: string;
  onHide: () => void;
  /** Of a success; an error stays longer. */
  duration?: number;
  variant?: Variant;
  /** When it began, for one that has only moved to another layer. */
  since?: number;
};

const ABOVE = -100;
const ARRIVAL_MS = 400;
const DEPARTURE_MS = 250;
const ERROR_MS = 3500;

/** A banner at the top of the screen that leaves by itself. */
export function Toast({
  visible,
  message,
  onHide,
  duration = 2500,
  variant = 'success',
  since,
}: Props) {
  const { t } = useTranslation();
  const { top } = useSafeAreaInsets();
  const side = useSideInset();
  const offset = useSharedValue(ABOVE);
  const opacity = useSharedValue(0);
  const moving = useAnimatedStyle(() => ({
    opacity: opacity.get(),
    transform: [{ translateY: offset.get() }],
  }));

  const current = useRef({ onHide, hold: duration, since });
  useEffect(() => {
    current.current = { onHide, hold: variant === 'error' ? ERROR_MS : duration, since };
  });

  useEffect(() => {
    if (!visible) return;
    const shown = Date.now() - (current.current.since ?? Date.now());
    const held = Math.max(0, ARRIVAL_MS + current.current.hold - shown);
    if (shown < ARRIVAL_MS) {
      offset.set(ABOVE);
      opacity.set(0);
      offset.set(withSpring(0, { stiffness: 375, damping: 31, mass: 1 }));
      opacity.set(withTiming(1, { duration: 200 }));
    } else {
      offset.set(0);
      opacity.set(1);
    }
    const leaving = setTimeout(() => {
      offset.set(withTiming(ABOVE, { duration: DEPARTURE_MS }));
      opacity.set(withTiming(0, { duration: DEPARTURE_MS }));
    }, held);
    const gone = setTimeout(() => current.current.onHide(), held + DEPARTURE_MS);
    return () => {
      clearTimeout(leaving);
      clearTimeout(gone);
    };
  }, [visible, offset, opacity]);

  if (!visible) return null;
  const failed = variant === 'error';
  const accent = failed ? T.red : T.green;
  return (
    <Animated.View
      accessibilityLiveRegion="polite"
      accessibilityRole="alert"
      pointerEvents="none"
      style={[styles.card, { top: top + 8, marginHorizontal: side }, moving]}
    >
      <View style={[styles.bar, { backgroundColor: accent }]} />
      <IconTile
        icon={failed ? 'alert-circle' : 'checkmark-circle'}
        color={accent}
        size={36}
        round
      />
      <View style={styles.texts}>
        <Text style={styles.title}>{t(failed ? 'common.error' : 'common.success')}</Text>
        <Text numberOfLines={3} style={styles.message}>
          {message}
        </Text>
      </View>
    </Animated.View>
  );
}

type Showing = { since: number; id: number; visible: boolean; message: string; variant: Variant };

const useShowing = create<Showing>(() => ({
  since: 0,
  id: 0,
  visible: false,
  message: '',
  variant: 'success',
}));

/** Reports a result. It outlives the screen that reports it, so a screen may close at once. */
export function showToast(message: string, variant: Variant = 'success') {
  const shown = useShowing.getState();
  // Several loads that fail together say it once.
  if (shown.visible && shown.message === message && shown.variant === variant) return;
  useShowing.setState({ since: Date.now(), id: shown.id + 1, visible: true, message, variant });
}

/** Reports a success, unless a failure is still to be read. */
export function mentionSuccess(message: string) {
  const { visible, variant } = useShowing.getState();
  if (!visible || variant === 'success') showToast(message);
}

/** Reports what nobody has asked about, unless there is something else to read. */
export function mentionProblem(message: string) {
  if (!useShowing.getState().visible) showToast(message, 'error');
}

/** Draws what `showToast` reports, for the screens and for each layer: the one in front shows it. */
export function Toasts() {
  const { id, ...toast } = useShowing();
  const inFront = useInFront();
  return (
    inFront && <Toast key={id} {...toast} onHide={() => useShowing.setState({ visible: false })} />
  );
}

const styles = StyleSheet.create({
  card: {
    position: 'absolute',
    start: 16,
    end: 16,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 12,
    paddingStart: 16,
    paddingEnd: 14,
    borderRadius: 14,
    backgroundColor: T.card,
    boxShadow: '0 4px 16px rgba(0,0,0,0.12)',
    overflow: 'hidden',
  },
  bar: { position: 'absolute', start: 0, top: 0, bottom: 0, width: 4 },
  texts: { flex: 1, gap: 1 },
  title: { fontSize: 13, fontWeight: '700', color: T.label },
  message: { fontSize: 14, lineHeight: 20, color: T.secondary },
});
