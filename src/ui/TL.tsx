/*
 * Draws a timeline entry: a tinted icon tile, a title with an optional detail, and an optional
 * time at the end. The time is shown as the text it arrives as, so formatting and order are left
 * to the caller. An empty or null detail or time takes up no room.
 */
import { StyleSheet, Text, View } from 'react-native';

import { ink, S, T } from '@/theme/tokens';

import { Icon, type IconName } from './Icon';

type Props = {
  time?: string | null;
  icon: IconName;
  /**
   * A hex colour of six digits, since the tile's background appends an alpha to it.
   */
  color: string;
  title: string;
  detail?: string | null;
  last?: boolean;
};

/** One row of a timeline. */
export const TL = ({ time, icon, color, title, detail, last = false }: Props) => (
  <View style={styles.row}>
    <View style={[styles.tile, { backgroundColor: `${color}24` }]}>
      <Icon name={icon} size={16} color={color} />
    </View>
    <View style={[styles.body, !last && styles.separated]}>
      <View style={styles.texts}>
        <Text numberOfLines={1} style={styles.title}>
          {title}
        </Text>
        {!!detail && (
          <Text numberOfLines={1} style={styles.detail}>
            {detail}
          </Text>
        )}
      </View>
      {!!time && <Text style={styles.time}>{time}</Text>}
    </View>
  </View>
);

/**
 * The separator belongs to the body, so it starts beyond the tile, 16 + 32 + 12 = 60 points in.
 * Stretching the body to the row's full height keeps that line on the lower edge even when a short
 * text leaves the row at its minimum of 58.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 58,
    paddingStart: 16,
    backgroundColor: T.card,
  },
  tile: { width: 32, height: 32, borderRadius: 9, alignItems: 'center', justifyContent: 'center' },
  body: {
    flex: 1,
    alignSelf: 'stretch',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingVertical: 9,
    paddingEnd: 16,
  },
  separated: { borderBottomWidth: S.separator, borderBottomColor: T.separator },
  texts: { flex: 1, gap: 1 },
  title: { fontSize: 15, lineHeight: 21, fontWeight: '600', color: T.label },
  detail: { fontSize: 13, lineHeight: 18, color: ink(T.placeholder) },
  time: { fontSize: 13, color: ink(T.placeholder), fontVariant: ['tabular-nums'] },
});
