/*
 * Shows a child's status as one short line: the kind picks the mark and the colour, while the
 * caller supplies the words.
 */
import { StyleSheet, Text, View } from 'react-native';

import { ink, T } from '@/theme/tokens';
import { Icon } from '@/ui';

import type { DayStatus } from './daySummary';

/**
 * Keyed by each kind, so a new kind of status fails to compile until it has a colour.
 * DayReportSheet adds alpha digits to these values, which must therefore stay #RRGGBB.
 */
export const DAY_STATUS_COLOR: Record<DayStatus['kind'], string> = {
  in: T.green,
  out: T.blue,
  absent: T.red,
  none: T.placeholder,
};

/**
 * The text is drawn as given and is not checked against the status.
 */
type Props = { status: DayStatus; text: string };

/** Where a child stands today, in the colour of its status. */
export const DayStatusLine = ({ status: { kind }, text }: Props) => (
  <View style={styles.line}>
    {kind === 'in' && <View style={styles.dot} />}
    {kind === 'out' && <Icon name="log-out-outline" size={14} color={T.blue} />}
    <Text
      numberOfLines={1}
      maxFontSizeMultiplier={1.3}
      style={[styles.text, { color: ink(DAY_STATUS_COLOR[kind]) }]}
    >
      {text}
    </Text>
  </View>
);

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  dot: { width: 7, height: 7, borderRadius: 4, backgroundColor: T.green },
  text: { flexShrink: 1, fontSize: 14, fontWeight: '600', fontVariant: ['tabular-nums'] },
});
