/*
 * Stacks one Moment from back to front: its still picture, a veil if it is landscape, the video,
 * two zones to press, and on top a spinner, a pause sign or an error. The parent decides whether
 * the video plays; this component passes that on and reports readiness, the end, presses and
 * holds. The local state leaves "loading" once the clip is ready or has failed, and nothing here
 * sets it back, so a fresh start needs a fresh mount.
 */
import { type Ref, useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import type { SharedValue } from 'react-native-reanimated';

import { type ClipControls, VideoClip } from '@/device/VideoClip';
import { T } from '@/theme/tokens';
import { Button, Icon } from '@/ui';

import { isLandscape, type Moment } from '@/data/moments';

import { MomentThumb } from './MomentThumb';

type Props = {
  /**
   * Goes straight on to VideoClip, so there are controls to hold only while a clip is mounted.
   */
  ref: Ref<ClipControls>;
  moment: Moment;
  /**
   * While this is null and `missing` is false, the still picture and the spinner are shown.
   */
  videoUrl: string | null;
  thumbUrl: string | null;
  /** There is no video to be had. */
  missing: boolean;
  playing: boolean;
  muted: boolean;
  progress: SharedValue<number>;
  onReady: () => void;
  onEnd: () => void;
  onPrevious: () => void;
  onNext: () => void;
  /**
   * Called with false at the end of a short press too, not just after a hold.
   */
  onHold: (holding: boolean) => void;
  onRetry: () => void;
};

/**
 * A press this long counts as a hold. Pressable then leaves out `onPress`, so letting go does not
 * also change the Moment.
 */
const HOLD_MS = 220;

/** One Moment and the places to press: a third of the screen goes back, the rest goes on. */
export function StoryVideo({
  ref,
  moment,
  videoUrl,
  thumbUrl,
  missing,
  playing,
  muted,
  progress,
  onReady,
  onEnd,
  onPrevious,
  onNext,
  onHold,
  onRetry,
}: Props) {
  const { t } = useTranslation();
  const [video, setVideo] = useState<'loading' | 'ready' | 'broken'>('loading');
  const [held, setHeld] = useState(false);
  // Either the parent knows that there is no video, or the clip itself failed. Both take the clip
  // away and offer the retry.
  const broken = missing || video === 'broken';
  const whole = isLandscape(moment);
  // The shared value outlives this component and may still stand where the last Moment left it.
  useEffect(() => progress.set(0), [progress]);

  const hold = (holding: boolean) => {
    setHeld(holding);
    onHold(holding);
  };
  // A function that returns an element, not a component: one defined in here would be a new type
  // at each render, and mounting it anew would lose a press under way.
  const zone = (label: string, onPress: () => void, flex: number) => (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      delayLongPress={HOLD_MS}
      onPress={onPress}
      onLongPress={() => hold(true)}
      onPressOut={() => hold(false)}
      style={{ flex }}
    />
  );
  // The zones lie above the clip and below the message, whose container lets touches through
  // around its button. An end reported at 8 of 12 is ignored, while one at 11.8 counts.
  return (
    <View style={StyleSheet.absoluteFill}>
      <MomentThumb moment={moment} thumbUrl={thumbUrl} blurRadius={whole ? 28 : undefined} />
      {whole && <View style={styles.veil} />}
      {videoUrl && !broken && (
        <VideoClip
          ref={ref}
          uri={videoUrl}
          whole={whole}
          playing={playing}
          muted={muted}
          onReady={() => {
            setVideo('ready');
            onReady();
          }}
          onFail={() => setVideo('broken')}
          onProgress={(position, duration) => progress.set(Math.min(1, position / duration))}
          onEnd={(position, duration) => {
            // Some phones report the end of what was loaded as that of the video.
            if (position >= duration - 0.3) onEnd();
          }}
        />
      )}
      <View style={styles.zones}>
        {zone(t('moments.viewer.previous'), onPrevious, 1)}
        {zone(t('moments.viewer.next'), onNext, 2)}
      </View>
      {broken ? (
        <View pointerEvents="box-none" style={styles.centre}>
          <Icon name="cloud-offline-outline" size={44} color={T.card} />
          <Text accessibilityRole="alert" style={styles.problem}>
            {t('moments.viewer.loadError')}
          </Text>
          <Button label={t('common.retry')} color={T.card} textColor={T.label} onPress={onRetry} />
        </View>
      ) : (
        <View pointerEvents="none" style={styles.centre}>
          {video === 'loading' && <ActivityIndicator size="large" color={T.card} />}
          {video === 'ready' && held && (
            <View style={styles.pause}>
              <Icon name="pause" size={30} color={T.card} />
            </View>
          )}
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  veil: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(0,0,0,0.35)' },
  zones: { ...StyleSheet.absoluteFill, flexDirection: 'row' },
  centre: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 14,
    paddingHorizontal: 40,
  },
  problem: { fontSize: 16, lineHeight: 22, textAlign: 'center', color: T.card },
  pause: {
    width: 64,
    height: 64,
    borderRadius: 32,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.5)',
  },
});
