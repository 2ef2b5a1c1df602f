/*
 * Draws a single button in the form of a card, with an icon, two texts and a chevron, and leaves
 * what a press does to the caller.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet } from 'react-native';

import { R, T } from '@/theme/tokens';
import { AnimatedPress, Icon, IconTile, RowTexts } from '@/ui';

/** Leads to filming a Moment. */
export function MomentCard({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  return (
    <AnimatedPress accessibilityRole="button" onPress={onPress} style={styles.card}>
      <IconTile icon="videocam-outline" color={T.pink} />
      <RowTexts title={t('moments.short')} detail={t('moments.journalCardSub')} />
      <Icon name="chevron-forward" size={18} color={T.g3} />
    </AnimatedPress>
  );
}

/**
 * Minimum height, radius and side margins match the tiles of `EntryGrid`, and the top margin
 * equals the gap between them.
 */
const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 64,
    marginHorizontal: 16,
    marginTop: 10,
    paddingHorizontal: 10,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
});
