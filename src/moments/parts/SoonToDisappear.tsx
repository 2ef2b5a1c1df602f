/*
 * Two cards about Moments that are close to expiring: a banner that leads to them and a card that
 * saves them together. Neither decides which Moments those are or does the saving; the caller
 * passes the lists in and receives the presses.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { R, T } from '@/theme/tokens';
import { AnimatedPress, Button, Icon, RowTexts } from '@/ui';

import type { Moment, MomentLinks } from '@/data/moments';

import { MomentThumb } from './MomentThumb';

type BannerProps = {
  moments: readonly Moment[];
  /**
   * Keyed by Moment id. An id without an entry gives an undefined address, and its frame stays in
   * the pile with only the grey background.
   */
  thumbs: Readonly<Record<string, MomentLinks>>;
  onPress: () => void;
};

/** Leads to what soon disappears. */
export function SoonBanner({ moments, thumbs, onPress }: BannerProps) {
  // Only the first three Moments are pictured, while the title counts them all: five Moments give
  // three pictures and a count of 5. Each picture after the first moves 16 over the one before, so
  // three of 34 take 34 + 18 + 18 = 70.
  const { t } = useTranslation();
  return (
    <AnimatedPress accessibilityRole="button" onPress={onPress} style={[styles.card, styles.row]}>
      <View style={styles.pile}>
        {moments.slice(0, 3).map((moment, index) => (
          <View key={moment.id} style={[styles.thumb, index > 0 && styles.over]}>
            <MomentThumb moment={moment} thumbUrl={thumbs[moment.id]?.thumbUrl} />
          </View>
        ))}
      </View>
      <RowTexts
        title={t('moments.soonBanner', { count: moments.length })}
        detail={t('moments.soonBannerSub')}
      />
      <Icon name="chevron-forward" size={18} color={T.orange} />
    </AnimatedPress>
  );
}

type CardProps = {
  /** Not saved yet. */
  left: readonly Moment[];
  /** What the button says while videos are being saved. */
  saving: string | null;
  /**
   * Can be called only while `left` has entries, since the button is disabled at zero.
   */
  onSave: () => void;
};

/** Saves at once what soon disappears. */
export function SaveSoonCard({ left, saving, onSave }: CardProps) {
  const { t } = useTranslation();
  // Zero means that everything is saved: the icon becomes a tick and the button is disabled. A
  // `saving` text takes precedence over both labels, so progress stays readable even if the count
  // reaches zero first.
  const count = left.length;
  return (
    <View style={styles.card}>
      <Text style={styles.explain}>{t('moments.soonExplain')}</Text>
      <Button
        icon={count > 0 ? 'download-outline' : 'checkmark'}
        label={saving ?? (count > 0 ? t('moments.saveAll', { count }) : t('moments.allSaved'))}
        color={T.orange}
        loading={saving !== null && 'beside'}
        disabled={count === 0}
        onPress={onSave}
      />
    </View>
  );
}

/**
 * `card` serves both cards; the banner adds `row` after it to set its parts side by side.
 */
const styles = StyleSheet.create({
  card: {
    gap: 12,
    marginHorizontal: 16,
    padding: 14,
    borderRadius: R.card,
    backgroundColor: `${T.orange}12`,
  },
  row: { flexDirection: 'row', alignItems: 'center' },
  pile: { flexDirection: 'row' },
  thumb: {
    width: 34,
    height: 44,
    borderRadius: 8,
    borderWidth: 2,
    borderColor: T.card,
    overflow: 'hidden',
    backgroundColor: T.g5,
  },
  over: { marginStart: -16 },
  explain: { fontSize: 14, lineHeight: 20, color: T.secondary },
});
