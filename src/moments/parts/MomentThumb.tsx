/*
 * Two pieces that other views lay over or into their own boxes: the still picture of a Moment and
 * its play mark with the length. The picture is positioned absolutely, so the parent must supply
 * the size and the rounded corners.
 */
import { Image } from 'expo-image';
import { StyleSheet, Text, View } from 'react-native';

import type { Moment } from '@/data/moments';
import { T } from '@/theme/tokens';
import { Icon } from '@/ui';

import { formatDuration } from '../momentTimes';

/**
 * A null, undefined or empty `thumbUrl` draws nothing, which leaves the parent's background in
 * view.
 */
type Props = { moment: Moment; thumbUrl: string | null | undefined; blurRadius?: number };

/** A picture of a Moment that fills its place. */
export const MomentThumb = ({ moment, thumbUrl, blurRadius }: Props) =>
  thumbUrl ? (
    <Image
      accessibilityLabel=""
      // The address changes with each signature, the picture does not.
      source={{ uri: thumbUrl, cacheKey: moment.id }}
      contentFit="cover"
      recyclingKey={moment.id}
      blurRadius={blurRadius}
      style={StyleSheet.absoluteFill}
    />
  ) : null;

/**
 * Sets no position or background, so the caller places it where its light text can be read.
 */
export const MomentLength = ({ moment }: { moment: Moment }) => (
  <View style={styles.length}>
    <Icon name="play" size={11} color={T.card} />
    <Text style={styles.time}>{formatDuration(moment.duration_ms)}</Text>
  </View>
);

const styles = StyleSheet.create({
  length: { flexDirection: 'row', alignItems: 'center', gap: 3 },
  time: { fontSize: 12, fontWeight: '700', fontVariant: ['tabular-nums'], color: T.card },
});
