/*
 * The lower part of the story viewer: how long the Moment stays available, its caption and the
 * buttons for it, laid over the video on a dark gradient. The Moment decides which buttons exist,
 * and `running` decides which of them spins or is blocked. The work itself is done by the caller's
 * handlers. The layer lets touches through wherever there is no button, so the video beneath can
 * still be pressed.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import type { Moment } from '@/data/moments';
import { useAndroidBottomInset, useSideInset } from '@/theme/insets';
import { T } from '@/theme/tokens';
import { Button, Icon } from '@/ui';

import { daysLeft, isExpiringSoon } from '../momentTimes';
import { Shade, TEXT_SHADOW } from './Shade';
import { Control } from './StoryHeader';

/**
 * The handlers take no arguments, so the caller must bind them to the same Moment it passes here.
 */
type Props = {
  moment: Moment;
  /** The name of the action that is under way. */
  running: string | null;
  onSave: () => void;
  onShare: () => void;
  onSeenBy: () => void;
  onDelete: () => void;
};

/**
 * Saving and sharing exclude each other: with `running` at 'save' the first button spins and the
 * second is disabled, and at 'share' the reverse. Any other name, or null, leaves both open. A
 * saved Moment changes the look of the save button but does not disable it.
 */
export function StoryActions({ moment, running, onSave, onShare, onSeenBy, onDelete }: Props) {
  const { t } = useTranslation();
  // Added to the fixed 12 below the buttons, so an inset of 24 gives a padding of 36.
  const bottom = useAndroidBottomInset();
  const side = useSideInset();
  const { caption, saved } = moment;
  // Only null hides the list of viewers. A count of 0 still shows the eye button, which a plain
  // truth test would lose. Deleting depends on `can_delete` alone, so either button can appear
  // without the other.
  const isStaffs = moment.children_count !== null;
  // `box-none` makes the block itself ignore touches while its buttons still take them. The expiry
  // chip and the caption opt out as well. `Shade` has to come first, or it would darken the text
  // and buttons too.
  return (
    <View
      pointerEvents="box-none"
      style={[styles.block, { paddingBottom: bottom + 12, paddingHorizontal: side + 16 }]}
    >
      <Shade from="bottom" />
      <Expiry moment={moment} />
      {!!caption && (
        <Text pointerEvents="none" numberOfLines={4} style={styles.caption}>
          {caption}
        </Text>
      )}
      <View style={styles.row}>
        <Button
          icon={saved ? 'checkmark' : 'download-outline'}
          label={t(saved ? 'moments.viewer.savedShort' : 'moments.viewer.save')}
          color={saved ? T.green : T.card}
          textColor={saved ? T.card : T.label}
          loading={running === 'save'}
          disabled={running === 'share'}
          onPress={onSave}
          style={styles.action}
        />
        <Button
          icon="share-outline"
          label={t('moments.viewer.share')}
          color="rgba(255,255,255,0.2)"
          loading={running === 'share'}
          disabled={running === 'save'}
          onPress={onShare}
          style={styles.action}
        />
        {(isStaffs || moment.can_delete) && (
          <View style={styles.controls}>
            {isStaffs && (
              <Control icon="eye-outline" label={t('moments.viewer.seenBy')} onPress={onSeenBy} />
            )}
            {moment.can_delete && (
              <Control icon="trash-outline" label={t('moments.viewer.delete')} onPress={onDelete} />
            )}
          </View>
        )}
      </View>
    </View>
  );
}

/**
 * Chooses among three texts and, apart from that, between two looks. The look follows
 * `isExpiringSoon` alone.
 */
function Expiry({ moment: { expires_at } }: { moment: Moment }) {
  const { t } = useTranslation();
  const count = daysLeft(expires_at);
  const soon = isExpiringSoon(expires_at);
  // Zero is handled first because it has a text without a number. With 3 days left, the text is
  // 'moments.expiresIn' if that counts as soon and 'moments.availableFor' if not, both with a
  // count of 3.
  const text =
    count === 0
      ? t('moments.expiresToday')
      : t(soon ? 'moments.expiresIn' : 'moments.availableFor', { count });
  return (
    <View pointerEvents="none" style={[styles.chip, soon && styles.soon]}>
      <Icon name="hourglass-outline" size={13} color={soon ? SOON : T.card} />
      <Text style={[styles.chipText, soon && styles.soonText]}>{text}</Text>
    </View>
  );
}

/**
 * Stands below `Expiry` but is read only when that renders, after the module has loaded. `styles`
 * reads it at once, so it must stay above them.
 */
const SOON = '#FFD08A';

/**
 * The block is anchored to the bottom and grows upwards with its content. Its top padding of 40
 * lets the gradient begin above the first line of text. `row` wraps, so buttons that do not fit
 * move to another line.
 */
const styles = StyleSheet.create({
  block: {
    position: 'absolute',
    start: 0,
    end: 0,
    bottom: 0,
    alignItems: 'flex-start',
    gap: 10,
    paddingTop: 40,
  },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 10,
    paddingVertical: 5,
    borderRadius: 13,
    backgroundColor: 'rgba(255,255,255,0.2)',
  },
  soon: { backgroundColor: `${T.orange}4D` },
  chipText: { fontSize: 13, fontWeight: '600', color: T.card },
  soonText: { color: SOON },
  caption: {
    fontSize: 16,
    lineHeight: 22,
    color: T.card,
    ...TEXT_SHADOW,
  },
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    alignSelf: 'stretch',
    gap: 8,
  },
  // Also while a spinner takes the place of the words, so that nothing moves to another line.
  action: { flexGrow: 1, minWidth: 130, paddingHorizontal: 12, borderRadius: 24 },
  controls: { flexDirection: 'row', gap: 8 },
});
