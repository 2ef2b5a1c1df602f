/*
 * Supplies the common look of a feed's rows, and placeholders for the time before they arrive. The
 * caller gives the icon, the title and the press; what stands below the title is left to it as
 * children.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { R, T } from '@/theme/tokens';
import { Icon, type IconName, IconTile, ListCard, SkeletonBox } from '@/ui';

type Props = {
  icon: IconName;
  color: string;
  title: string;
  /** Below the title. */
  children: ReactNode;
  /**
   * Off unless asked for; the director's school feed turns it on.
   */
  chevron?: boolean;
  onPress: () => void;
};

/** One thing that happened, as the homes list it. */
export const FeedRow = ({ icon, color, title, children, chevron = false, onPress }: Props) => (
  <ListCard onPress={onPress} style={styles.card}>
    <IconTile icon={icon} color={color} />
    <View style={styles.texts}>
      <Text numberOfLines={1} style={styles.title}>
        {title}
      </Text>
      {children}
    </View>
    {chevron && <Icon name="chevron-forward" size={16} color={T.g3} />}
  </ListCard>
);

/** Three rows that are still to come. */
export const FeedBones = () =>
  [0, 1, 2].map((row) => (
    <SkeletonBox key={row} width="auto" height={64} borderRadius={R.card} style={styles.bone} />
  ));

/**
 * The placeholder is as high as the card's least height, 64, so the list hardly moves when short
 * rows replace it.
 */
const styles = StyleSheet.create({
  card: { minHeight: 64, padding: 12 },
  bone: { marginHorizontal: 16, marginBottom: 8 },
  texts: { flex: 1, gap: 4 },
  title: { fontSize: 15, fontWeight: '600', color: T.label },
});
