/*
 * Draws the layer along the top of a playing story: a bar of segments for the day's Moments, a
 * line with the day and the way to the next one, and a line with the child, the author and the
 * controls. It keeps no state of its own; what it shows comes in as props, and presses go back
 * through the callbacks. How far the video has played arrives as a shared value that is read
 * inside an animated style, so the bar grows without the header being rendered again. The avatar
 * and the round control are exported as well, so a change to them can reach other screens.
 */
import { format } from 'date-fns';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { isLandscape, type Moment } from '@/data/moments';
import { inLine, leftToRight } from '@/i18n/leftToRight';
import { useSideInset } from '@/theme/insets';
import { T } from '@/theme/tokens';
import { Avatar, Icon, IconButton, type IconName } from '@/ui';

import { dayLabel } from '../momentTimes';
import { Shade, TEXT_SHADOW } from './Shade';

/**
 * The header gathers these fields in its rest object and spreads them into StoryAvatar. A prop
 * added to the header but not destructured by name would end up in that object too.
 */
export type StoryChild = {
  childName: string;
  childInitials: string;
  childColor?: string;
  /**
   * Null, undefined and an empty text all lead to the initials.
   */
  childPhotoUrl?: string | null;
};

type Props = StoryChild & {
  moment: Moment;
  /** Among those of its day. */
  place: number;
  /**
   * `place` counts from 0 within this number. Place 2 of 5 gives two full segments, one that is
   * filling and two empty ones, and the text "3/5".
   */
  length: number;
  /**
   * The played part of the current Moment, from 0 to 1.
   */
  progress: SharedValue<number>;
  /** When the next day's first Moment was made. */
  nextDay?: string;
  muted: boolean;
  onMute: () => void;
  onNextDay: () => void;
  onFullScreen: () => void;
  /**
   * Left out, the child's name cannot be pressed and loses its chevron.
   */
  onOpenProfile?: () => void;
  onClose: () => void;
};

export function StoryHeader({
  moment,
  place,
  length,
  progress,
  nextDay,
  muted,
  onMute,
  onNextDay,
  onFullScreen,
  onOpenProfile,
  onClose,
  ...child
}: Props) {
  const { t } = useTranslation();
  const { top } = useSafeAreaInsets();
  const side = useSideInset();
  // The time is that of the phone's own time zone. The parts stay apart until `inLine` joins them,
  // with the time already marked as running from left to right.
  const madeBy = [moment.author_name, leftToRight(format(moment.ready_at, 'HH:mm'))];
  // The header lies over the story, so its containers let touches through: with "box-none" the
  // buttons take theirs, while a press on the gaps reaches what is beneath. The Shade comes first
  // in order to be drawn behind the rest. Segments can use their index as key, since they differ
  // in nothing but their place.
  return (
    <View
      pointerEvents="box-none"
      style={[styles.header, { paddingTop: top + 6, paddingHorizontal: side + 12 }]}
    >
      <Shade from="top" />
      <View style={styles.segments}>
        {Array.from({ length }, (_, index) => (
          <Segment
            key={index}
            progress={progress}
            state={index < place ? 'past' : index === place ? 'now' : 'coming'}
          />
        ))}
      </View>
      <View pointerEvents="box-none" style={styles.row}>
        <View style={styles.chip}>
          <ChipText>
            {`${dayLabel(moment.ready_at)}  ${leftToRight(`${place + 1}/${length}`)}`}
          </ChipText>
        </View>
        <View pointerEvents="none" style={styles.fill} />
        {nextDay && (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t('moments.viewer.nextDay')}
            hitSlop={10}
            onPress={onNextDay}
            style={styles.chip}
          >
            <Icon name="chevron-up" size={14} color={T.card} />
            <ChipText>{dayLabel(nextDay)}</ChipText>
          </Pressable>
        )}
      </View>
      <View pointerEvents="box-none" style={styles.row}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('home.voirProfilDe', { name: child.childName })}
          disabled={!onOpenProfile}
          onPress={onOpenProfile}
          style={styles.child}
        >
          <StoryAvatar {...child} size={36} />
          <View style={styles.texts}>
            <View style={styles.nameRow}>
              <Text numberOfLines={1} style={styles.name}>
                {child.childName}
              </Text>
              {onOpenProfile && <Icon name="chevron-forward" size={14} color={T.card} />}
            </View>
            <Text numberOfLines={1} style={styles.author}>
              {inLine(...madeBy)}
            </Text>
          </View>
        </Pressable>
        {isLandscape(moment) && (
          <Control icon="expand" label={t('moments.viewer.fullscreen')} onPress={onFullScreen} />
        )}
        <Control
          icon={muted ? 'volume-mute' : 'volume-high'}
          label={t(muted ? 'moments.viewer.soundOn' : 'moments.viewer.soundOff')}
          onPress={onMute}
        />
        <Control icon="close" label={t('common.close')} onPress={onClose} />
      </View>
    </View>
  );
}

/**
 * Letters may grow by a tenth at most with the system's text size, and shrink when the line is too
 * narrow, so a chip stays one line high.
 */
const ChipText = ({ children }: { children: string }) => (
  <Text adjustsFontSizeToFit maxFontSizeMultiplier={1.1} numberOfLines={1} style={styles.chipText}>
    {children}
  </Text>
);

/**
 * The default colour steps in for undefined alone, and matters only where there is no photo.
 */
export const StoryAvatar = ({
  childInitials,
  childColor = T.indigo,
  childPhotoUrl,
  size,
}: StoryChild & { size: number }) => {
  // Half the size as radius makes a circle: size 36 gives radius 18, and initials of about 13.7.
  const round = { width: size, height: size, borderRadius: size / 2 };
  return childPhotoUrl ? (
    <Avatar uri={childPhotoUrl} initials={childInitials} size={size} borderRadius={size / 2} />
  ) : (
    <View style={[styles.initials, round, { backgroundColor: childColor }]}>
      <Text style={{ fontSize: size * 0.38, fontWeight: '700', color: T.card }}>
        {childInitials}
      </Text>
    </View>
  );
};

export const Control = ({
  icon,
  label,
  onPress,
}: {
  icon: IconName;
  label: string;
  onPress: () => void;
}) => (
  <IconButton icon={icon} label={label} color={T.card} onPress={onPress} style={styles.control} />
);

/**
 * The segments all get the same shared value; `state` decides which one follows it.
 */
type SegmentProps = { state: 'past' | 'now' | 'coming'; progress: SharedValue<number> };

function Segment({ state, progress }: SegmentProps) {
  // A past segment counts as 1 and a coming one as 0, so they stand at 100% and 0%. The current
  // one follows the video: 0.25 becomes 25%.
  const filled = useAnimatedStyle(() => ({
    width: `${(state === 'now' ? progress.get() : Number(state === 'past')) * 100}%`,
  }));
  return (
    <View style={styles.segment}>
      <Animated.View style={[styles.filled, filled]} />
    </View>
  );
}

/**
 * `start` and `end` follow the writing direction, unlike left and right. The chips and the name
 * may shrink, which keeps the controls beside them at their full 44 points.
 */
const styles = StyleSheet.create({
  header: {
    position: 'absolute',
    top: 0,
    start: 0,
    end: 0,
    gap: 10,
    paddingBottom: 24,
  },
  segments: { flexDirection: 'row', gap: 3 },
  segment: {
    flex: 1,
    height: 2.5,
    borderRadius: 2,
    overflow: 'hidden',
    backgroundColor: 'rgba(255,255,255,0.35)',
  },
  filled: { height: '100%', backgroundColor: T.card },
  row: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  fill: { flex: 1 },
  chip: {
    flexShrink: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 10,
    paddingVertical: 5,
    borderRadius: 13,
    backgroundColor: 'rgba(0,0,0,0.35)',
  },
  chipText: {
    flexShrink: 1,
    fontSize: 13,
    fontWeight: '600',
    fontVariant: ['tabular-nums'],
    color: T.card,
  },
  child: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 44 },
  initials: { alignItems: 'center', justifyContent: 'center' },
  texts: { flex: 1 },
  nameRow: { flexDirection: 'row', alignItems: 'center', gap: 3 },
  name: { flexShrink: 1, fontSize: 16, fontWeight: '700', color: T.card, ...TEXT_SHADOW },
  author: { fontSize: 13, color: 'rgba(255,255,255,0.85)', ...TEXT_SHADOW },
  control: { width: 44, height: 44 },
});
