/*
 * Shows one short result at a time and takes it away again by itself. The hook owns the notice and
 * its timer; its caller hands `notice` to the component and calls `tell` when a result is there. A
 * new result replaces the old one instead of waiting for it.
 */
import { useCallback, useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { T } from '@/theme/tokens';

import { Icon } from './Icon';

type Notice = { text: string; ok: boolean };

const SHOWN_MS = 2200;

export function useNotice() {
  const [notice, setNotice] = useState<Notice | null>(null);
  // `tell` makes a new object each time, so even the same text starts the time afresh. The cleanup
  // stops the old timer first: told at 0 and again at 1500 ms, the notice goes at 3700, not at
  // 2200.
  useEffect(() => {
    if (!notice) return;
    const timer = setTimeout(() => setNotice(null), SHOWN_MS);
    return () => clearTimeout(timer);
  }, [notice]);
  const tell = useCallback((text: string, ok: boolean) => setNotice({ text, ok }), []);
  return { notice, tell };
}

/** A result told on a photo or a video, where a whole toast would cover too much. */
export const LayerNotice = ({ notice, top }: { notice: Notice | null; top: number }) =>
  notice && (
    <View pointerEvents="none" style={[styles.row, { top }]}>
      <View
        accessibilityLiveRegion="polite"
        style={[styles.notice, { backgroundColor: notice.ok ? T.green : T.red }]}
      >
        <Icon name={notice.ok ? 'checkmark-circle' : 'alert-circle'} size={18} color={T.card} />
        <Text style={styles.text}>{notice.text}</Text>
      </View>
    </View>
  );

const styles = StyleSheet.create({
  row: { position: 'absolute', start: 16, end: 16, zIndex: 1, alignItems: 'center' },
  notice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 16,
    paddingVertical: 10,
    borderRadius: 20,
  },
  text: { flexShrink: 1, fontSize: 14, fontWeight: '600', color: T.card },
});
