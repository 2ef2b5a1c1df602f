/*
 * Draws one Moment as a pressable picture with a band of marks along the top and another along the
 * bottom. The caller owns the size, the selection and both press handlers; the tile only reports
 * presses. Drawing order matters: the picture comes first, the bands lie over it, and the veil of
 * a selected tile comes last and covers them all.
 */
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { isLandscape, type Moment } from '@/data/moments';
import { T } from '@/theme/tokens';
import { Icon } from '@/ui';

import { daysLeft, isExpiringSoon } from '../momentTimes';
import { MomentLength, MomentThumb } from './MomentThumb';

type Props = {
  moment: Moment;
  /**
   * Passed on as it is to `MomentThumb`. Until there is an address, the grey of the tile shows
   * under the bands.
   */
  thumbUrl: string | null | undefined;
  /**
   * The size is set from outside because the picture fills the tile absolutely and gives it no
   * height of its own.
   */
  width: number;
  height: number;
  /** Undefined while nothing is being selected. */
  selected?: boolean;
  /**
   * Called in both modes, so the caller decides whether a press opens the Moment or toggles its
   * selection.
   */
  onPress: () => void;
  onLongPress: () => void;
};

/**
 * `selected` has three meanings. Undefined shows the landscape and saved marks, false shows an
 * empty circle in their place, and true adds the tick, the veil and the smaller scale. Passing
 * false where nothing is being selected would therefore bring up the circles. The badge for new
 * Moments and the bottom band stay in either mode.
 */
export function MomentTile({
  moment,
  thumbUrl,
  width,
  height,
  selected,
  onPress,
  onLongPress,
}: Props) {
  // The caption serves as the spoken label; `||` makes an empty caption fall back to the general
  // title too.
  const { t } = useTranslation();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={moment.caption || t('moments.title')}
      accessibilityState={{ selected }}
      onPress={onPress}
      onLongPress={onLongPress}
      style={[styles.tile, { width, height }, selected && styles.selected]}
    >
      <MomentThumb moment={moment} thumbUrl={thumbUrl} />
      <View style={[styles.band, styles.top]}>
        {!moment.seen && <Text style={styles.new}>{t('moments.newBadge')}</Text>}
        <View style={styles.fill} />
        {selected === undefined ? (
          <>
            {isLandscape(moment) && (
              <Icon name="phone-landscape-outline" size={15} color={T.card} />
            )}
            {moment.saved && <Icon name="download-outline" size={16} color={T.card} />}
          </>
        ) : (
          <View style={[styles.circle, selected && styles.ticked]}>
            {selected && <Icon name="checkmark" size={15} color={T.card} />}
          </View>
        )}
      </View>
      <View style={[styles.band, styles.bottom]}>
        <MomentLength moment={moment} />
        <View style={styles.fill} />
        {isExpiringSoon(moment.expires_at) && (
          <Text style={styles.days}>
            {t('moments.daysShort', { count: daysLeft(moment.expires_at) })}
          </Text>
        )}
      </View>
      {selected && <View style={styles.veil} />}
    </Pressable>
  );
}

/**
 * `fill` is an empty stretch between the two ends of a band. It keeps the marks on the right in
 * place even when the badge on the left is absent. A selected tile shrinks by a transform, which
 * leaves its place in the layout, and so its neighbours, untouched.
 */
const styles = StyleSheet.create({
  tile: { overflow: 'hidden', backgroundColor: T.g5 },
  selected: { borderRadius: 8, transform: [{ scale: 0.9 }] },
  band: {
    position: 'absolute',
    start: 0,
    end: 0,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    minHeight: 30,
    paddingHorizontal: 6,
    backgroundColor: 'rgba(0,0,0,0.22)',
  },
  top: { top: 0 },
  bottom: { bottom: 0 },
  fill: { flex: 1 },
  new: {
    paddingHorizontal: 6,
    paddingVertical: 2,
    borderRadius: 8,
    overflow: 'hidden',
    fontSize: 10,
    fontWeight: '800',
    color: T.card,
    backgroundColor: T.pink,
  },
  circle: {
    width: 22,
    height: 22,
    borderRadius: 11,
    borderWidth: 1.5,
    borderColor: T.card,
    alignItems: 'center',
    justifyContent: 'center',
  },
  ticked: { backgroundColor: T.blue },
  days: {
    paddingHorizontal: 6,
    paddingVertical: 2,
    borderRadius: 8,
    overflow: 'hidden',
    fontSize: 11,
    fontWeight: '700',
    color: T.card,
    backgroundColor: T.orange,
  },
  veil: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(255,255,255,0.18)' },
});
