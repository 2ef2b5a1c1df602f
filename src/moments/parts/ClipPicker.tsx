/*
 * Shows one of two views, decided on each render by `clips.current`: two large source rows while
 * there is no current clip, or a preview with its tools and a strip of tiles once there is one.
 * Nothing here keeps state of its own. A press calls `add`, `show`, `trim` or `remove` on the
 * `clips` object from the caller, and the result comes back as new props. `settings` supplies the
 * length limit for the texts and for `isTooLong`, which decides whether a tile previews its clip
 * or leads to trimming.
 */
import { Image } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, useWindowDimensions, View } from 'react-native';

import type { MomentSettings } from '@/data/moments';
import { VideoClip } from '@/device/VideoClip';
import { ink, R, T } from '@/theme/tokens';
import {
  AddTile,
  AnimatedPress,
  Button,
  Icon,
  type IconName,
  IconTile,
  Picked,
  PickedStrip,
  RowTexts,
} from '@/ui';

import { type Clip, isTooLong } from '../clips';
import { formatDuration } from '../momentTimes';
import type { Clips } from '../useClips';

/**
 * `paused` is the caller's way to stop the preview. It is combined with `clips.away`, and either
 * one being true is enough to stop playback.
 */
type Props = { clips: Clips; settings: MomentSettings; paused: boolean };

/** Films and chooses the videos of a publication, and shows them. */
export const ClipPicker = ({ clips, settings, paused }: Props) =>
  clips.current ? (
    <Chosen {...{ clips, settings, paused }} current={clips.current} />
  ) : (
    <Sources clips={clips} settings={settings} />
  );

/**
 * `paused` is left out because nothing plays before a clip is chosen. `add` is taken out of
 * `clips` and called on its own, so it must not depend on `this`.
 */
function Sources({ clips: { add, max }, settings }: Omit<Props, 'paused'>) {
  // The numbers in these texts come from the live settings and from `max`, so a changed limit
  // needs no new translation. `max_seconds` is also in the settings that `isTooLong` checks, which
  // keeps the promise and the check in step.
  const { t } = useTranslation();
  return (
    <View style={styles.sources}>
      <Source
        icon="videocam"
        color={T.pink}
        title={t('moments.new.film')}
        text={t('moments.new.filmSub', { seconds: settings.max_seconds })}
        onPress={() => add('camera')}
      />
      <Source
        icon="images"
        color={T.blue}
        title={t('moments.new.gallery')}
        text={t('moments.new.gallerySub', { max })}
        onPress={() => add('gallery')}
      />
      <Text style={styles.note}>{t('moments.new.note', { days: settings.retention_days })}</Text>
    </View>
  );
}

/**
 * What one source row needs. `title` is both shown and used as the accessibility label, so it has
 * to make sense without `text`.
 */
type SourceProps = {
  icon: IconName;
  color: string;
  title: string;
  text: string;
  onPress: () => void;
};

/**
 * The whole row is a single button, with the chevron as mere decoration. The row knows nothing
 * about clips: the camera or the gallery is bound into `onPress` by `Sources`.
 */
const Source = ({ icon, color, title, text, onPress }: SourceProps) => (
  <AnimatedPress
    accessibilityRole="button"
    accessibilityLabel={title}
    onPress={onPress}
    style={styles.source}
  >
    <IconTile icon={icon} color={color} size={56} />
    <RowTexts title={title} detail={text} size={17} />
    <Icon name="chevron-forward" size={18} color={T.g3} />
  </AnimatedPress>
);

/** Fits the clip into the width and less than half the height of the screen. */
function usePreviewSize({ width, height }: Clip) {
  // The hook renders again when the window changes, so a rotation or a split screen gives the
  // preview a new height.
  const window = useWindowDimensions();
  // This width serves only to work out the height. It is not returned, and the box itself
  // stretches to the width its parent leaves.
  const room = window.width - 32;
  // Height per unit of width. Only two shapes exist, whatever the exact proportions of the clip: a
  // 4:3 landscape clip also gets the 9/16 box. The comparison is strict, so a square clip counts
  // as upright.
  const shape = width > height ? 9 / 16 : 16 / 9;
  // The smaller height wins. In a window of 390 by 844 the room is 358: an upright clip would need
  // about 636 and is cut to 354.48, while a landscape clip needs 201.375 and keeps it.
  return { height: Math.min(window.height * 0.42, room * shape) };
}

/**
 * `current` comes as a separate prop because `ClipPicker` has already ruled out null, so the code
 * below can use it without further checks. Trim and remove under the preview act on this clip; the
 * tiles act on their own.
 */
function Chosen({ clips, settings, paused, current }: Props & { current: Clip }) {
  const { t } = useTranslation();
  // Worked out from the clip on show, so the preview can change height when another tile is
  // pressed.
  const size = usePreviewSize(current);
  // The length of the list decides what appears. With a `max` of 5, one clip shows no counter, two
  // to four show the counter and both add tiles, and five show the counter without add tiles. The
  // order of the list gives the tiles their numbers, starting at 1.
  const list = clips.clips;
  // The player is keyed by `uri`, so another video mounts a new player instead of reusing the old
  // one. A tile is outlined when its clip is the same object as `current`, so `current` must be
  // taken from the list: an equal copy would leave no tile outlined. The warning looks at the
  // whole list, since the clip that is too long need not be the one on show.
  return (
    <View style={styles.chosen}>
      <View style={[styles.preview, size]}>
        <VideoClip
          key={current.uri}
          uri={current.uri}
          playing={!paused && !clips.away}
          muted
          loop
          whole
        />
        <Text style={[styles.chip, styles.length]}>{formatDuration(current.durationMs)}</Text>
        {list.length > 1 && (
          <Text style={[styles.chip, styles.counter]}>
            {t('moments.new.clipsCounter', { count: list.length, max: clips.max })}
          </Text>
        )}
      </View>
      <View style={styles.actions}>
        <Button
          icon="cut-outline"
          label={t('moments.new.trim')}
          color={T.card}
          textColor={T.blue}
          onPress={() => clips.trim(current)}
          style={styles.action}
        />
        <Button
          icon="trash-outline"
          label={t('moments.new.removeVideo')}
          color={T.card}
          textColor={T.red}
          onPress={() => clips.remove(current.key)}
          style={styles.action}
        />
      </View>
      <PickedStrip>
        {list.map((clip, index) => (
          <Tile
            key={clip.key}
            clip={clip}
            number={index + 1}
            shown={clip === current}
            tooLong={isTooLong(clip, settings)}
            clips={clips}
          />
        ))}
        {list.length < clips.max && (
          <>
            <AddTile
              style={styles.tile}
              icon="images-outline"
              label={t('moments.new.gallery')}
              onPress={() => clips.add('gallery')}
            />
            <AddTile
              style={styles.tile}
              icon="videocam-outline"
              label={t('moments.new.film')}
              onPress={() => clips.add('camera')}
            />
          </>
        )}
      </PickedStrip>
      {list.some((clip) => isTooLong(clip, settings)) && (
        <Text accessibilityRole="alert" style={styles.warning}>
          {t('moments.new.needTrim', { seconds: settings.max_seconds })}
        </Text>
      )}
    </View>
  );
}

/**
 * `number` counts from 1 and is spoken, not drawn. `tooLong` is decided by `Chosen`, so a tile
 * needs no settings.
 */
type TileProps = { clip: Clip; number: number; shown: boolean; tooLong: boolean; clips: Clips };

/**
 * A press depends on the length: a clip that fits becomes the one on show, one that is too long
 * goes straight to trimming. `show` and `remove` take the key, while `trim` takes the clip itself.
 */
function Tile({ clip, number, shown, tooLong, clips }: TileProps) {
  const { t } = useTranslation();
  // Needed even when the band says that the clip must be trimmed, because the accessibility label
  // still gives the length.
  const length = formatDuration(clip.durationMs);
  return (
    <Picked removeLabel={t('moments.new.removeVideo')} onRemove={() => clips.remove(clip.key)}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${t('moments.new.videoN', { n: number })} · ${length}`}
        accessibilityState={{ selected: shown }}
        onPress={() => (tooLong ? clips.trim(clip) : clips.show(clip.key))}
        style={[styles.tile, shown && styles.shown]}
      >
        {clip.thumb ? (
          <Image
            accessibilityLabel=""
            source={clip.thumb}
            contentFit="cover"
            style={StyleSheet.absoluteFill}
          />
        ) : (
          <Icon name="film-outline" size={24} color={T.placeholder} />
        )}
        <Text numberOfLines={1} style={[styles.band, tooLong && styles.tooLong]}>
          {tooLong ? t('moments.new.toTrim') : length}
        </Text>
      </Pressable>
    </Picked>
  );
}

/**
 * `chip` holds what the length and the counter share; `length` and `counter` only pin it to
 * opposite ends of the same bottom edge. `start` and `end` swap sides in right-to-left layouts.
 * `tile` is used for the clips and for the add tiles, so one change keeps the strip even.
 */
const styles = StyleSheet.create({
  sources: { gap: 12, paddingTop: 16 },
  source: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    padding: 16,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  note: { paddingHorizontal: 4, fontSize: 13, lineHeight: 18, color: ink(T.placeholder) },
  chosen: { gap: 12, paddingTop: 12 },
  preview: { borderRadius: R.card, overflow: 'hidden', backgroundColor: '#000' },
  chip: {
    position: 'absolute',
    bottom: 10,
    paddingHorizontal: 9,
    paddingVertical: 3,
    borderRadius: 11,
    overflow: 'hidden',
    fontSize: 13,
    fontWeight: '700',
    fontVariant: ['tabular-nums'],
    color: T.card,
    backgroundColor: 'rgba(0,0,0,0.55)',
  },
  length: { start: 10 },
  counter: { end: 10 },
  actions: { flexDirection: 'row', gap: 10 },
  action: { flex: 1 },
  tile: {
    width: 66,
    height: 88,
    borderRadius: R.cell,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.g5,
  },
  shown: { borderWidth: 2.5, borderColor: T.blue },
  band: {
    position: 'absolute',
    start: 0,
    end: 0,
    bottom: 0,
    paddingVertical: 2,
    fontSize: 11,
    fontWeight: '700',
    textAlign: 'center',
    color: T.card,
    backgroundColor: 'rgba(0,0,0,0.5)',
  },
  tooLong: { backgroundColor: T.red },
  warning: { fontSize: 14, lineHeight: 19, color: ink(T.red) },
});
