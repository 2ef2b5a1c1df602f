/*
 * Shows the upload queue's state as a line of text, a percentage and a bar. It only reads from the
 * queue's hook; the bar's width runs through a shared value, so it glides between two reports
 * while the text changes at once.
 */
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';

import { inLine, leftToRight } from '@/i18n/leftToRight';
import { ink, T } from '@/theme/tokens';

import { useMomentUpload } from '../uploadQueue';

/** How far the upload is that is under way. */
export function UploadProgress() {
  const { t } = useTranslation();
  const { offline, phase, index, total, fraction } = useMomentUpload();
  // Begins at the present fraction, so a bar that appears halfway through does not grow from
  // nothing.
  const width = useSharedValue(fraction);
  useEffect(() => width.set(withTiming(fraction, { duration: 160 })), [fraction, width]);
  const filled = useAnimatedStyle(() => ({ width: `${width.get() * 100}%` }));

  // Being offline goes before the phase, which may still say "upload" while the work waits. A
  // phase other than the two named here reads as finishing.
  const step = offline
    ? t('moments.upload.waitingNetwork')
    : phase === 'compress'
      ? t('moments.new.compressing')
      : t(phase === 'upload' ? 'moments.new.uploading' : 'moments.new.finishing');
  // The count appears from two clips on. `index` starts at 0, so index 1 of 3 is announced as 2.
  return (
    <View style={styles.box}>
      <View style={styles.row}>
        <Text style={styles.label}>
          {total > 1 ? inLine(t('moments.new.sendingOf', { index: index + 1, total }), step) : step}
        </Text>
        <Text style={styles.percent}>{leftToRight(`${Math.round(fraction * 100)} %`)}</Text>
      </View>
      <View style={styles.track}>
        <Animated.View style={[styles.fill, filled]} />
      </View>
      <Text style={styles.hint}>{t('moments.upload.hintAndroid')}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  box: { gap: 8, paddingVertical: 4 },
  row: { flexDirection: 'row', gap: 10 },
  label: { flex: 1, fontSize: 15, fontWeight: '600', color: T.label },
  percent: { fontSize: 15, fontWeight: '700', fontVariant: ['tabular-nums'], color: ink(T.blue) },
  track: { height: 6, borderRadius: 3, overflow: 'hidden', backgroundColor: T.g5 },
  fill: { height: 6, borderRadius: 3, backgroundColor: T.blue },
  hint: { fontSize: 13, lineHeight: 18, color: ink(T.placeholder) },
});
