/*
 * Holds the pieces a child's journal feed is drawn from: the heading of a day, a row for a plain
 * entry, a row for a photo post and the placeholder rows. Wording, icons and times are worked out
 * from the record by the journal's helpers, so the rows keep no state. Entry and post rows are
 * memoised and are drawn again only when their props or the language change.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import type { DailyRecord } from '@/data/journal';
import { PhotoPostCard } from '@/journal/PhotoPostCard';
import { journalIcon, journalTitle } from '@/journal/vocabulary';
import { ink, R, T } from '@/theme/tokens';
import { Icon, RowTexts, SkeletonBox } from '@/ui';

import { feedDetail, feedTime } from '../journalFeed';

/**
 * The header role lets a screen reader announce the day as a heading.
 */
export const DayHeading = ({ label }: { label: string }) => (
  <Text accessibilityRole="header" style={styles.day}>
    {label}
  </Text>
);

/** An entry of the child's journal. */
export const EntryRow = memo(function EntryRow({ record }: { record: DailyRecord }) {
  const { t } = useTranslation();
  const { icon, color } = journalIcon(record);
  const detail = feedDetail(record, t);
  // The tile's tint is the icon's colour with `24` appended as hexadecimal opacity, 36 of 255 or
  // about 14 %. This needs colours written as `#rrggbb`. `accessible` makes the row one element
  // for screen readers.
  return (
    <View accessible style={styles.row}>
      <View style={[styles.tile, { backgroundColor: `${color}24` }]}>
        <Icon name={icon} size={17} color={color} />
      </View>
      <RowTexts oneLine title={journalTitle(record, t)} detail={detail} />
      <Text style={styles.time}>{feedTime(record)}</Text>
    </View>
  );
});

/**
 * Both callbacks take the record, so a list can hand the same two functions to all its rows. A new
 * closure for each row would defeat `memo`.
 */
type PostProps = {
  record: DailyRecord;
  mayManage: boolean;
  onPhoto: (record: DailyRecord, index: number) => void;
  onMenu: (record: DailyRecord) => void;
};

/** A photo post of the child's journal. */
export const PostRow = memo(function PostRow({ record, mayManage, onPhoto, onMenu }: PostProps) {
  // The closures over the record are made inside the memoised row, where they cost no extra
  // render. Without the right to manage, the card gets no menu handler.
  return (
    <View style={styles.post}>
      <PhotoPostCard
        rec={record}
        onPress={(index) => onPhoto(record, index)}
        onMenu={mayManage ? () => onMenu(record) : undefined}
      />
    </View>
  );
});

/**
 * Shares `styles.row` with the real entries, so the placeholders have the same card, margins and
 * minimum height.
 */
export const FeedBones = () => (
  <View style={styles.bones}>
    {[0, 1, 2, 3].map((index) => (
      <View key={index} style={styles.row}>
        <SkeletonBox width={32} height={32} borderRadius={9} />
        <View style={styles.texts}>
          <SkeletonBox width={140} height={12} />
          <SkeletonBox width={90} height={10} />
        </View>
      </View>
    ))}
  </View>
);

/**
 * Tile and padding of a row make 32 + 2 × 10 = 52, so the minimum height of 56 decides unless the
 * texts are taller.
 */
const styles = StyleSheet.create({
  day: {
    marginHorizontal: 16,
    marginTop: 18,
    marginBottom: 8,
    fontSize: 13,
    fontWeight: '600',
    letterSpacing: 0.5,
    textTransform: 'uppercase',
    color: ink(T.placeholder),
  },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 56,
    marginHorizontal: 16,
    marginBottom: 8,
    paddingHorizontal: 12,
    paddingVertical: 10,
    borderRadius: R.cell,
    backgroundColor: T.card,
  },
  tile: { width: 32, height: 32, borderRadius: 9, alignItems: 'center', justifyContent: 'center' },
  texts: { flex: 1, gap: 3 },
  time: { fontSize: 13, fontVariant: ['tabular-nums'], color: ink(T.placeholder) },
  post: { marginHorizontal: 16, marginBottom: 8 },
  bones: { marginTop: 18 },
});
