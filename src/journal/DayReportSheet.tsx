/*
 * Draws the bottom sheet that tells one child's day from a ready-made summary, keeping no state of
 * its own. The sheet opens only when both the child and the summary are there, and Report then
 * receives them as non-null values. From there the summary goes to the tiles, while its timeline
 * is used twice: filtered for the photo strip, and whole for the list of entries. Taps travel the
 * other way, through the callbacks the caller passed in. A photo entry can therefore be opened
 * from either place, with the same record.
 */
import { Image } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';

import { cachedGalleryUrl, galleryPicture, recordPhotoPaths } from '@/data/gallery';
import type { DailyRecord } from '@/data/journal';
import { leftToRight } from '@/i18n/leftToRight';
import { ink, R, S, T } from '@/theme/tokens';
import {
  Avatar,
  BottomSheet,
  Button,
  EmptyState,
  Icon,
  type IconName,
  initialsOf,
  RowTexts,
} from '@/ui';

import { DAY_STATUS_COLOR, DayStatusLine } from './DayStatusLine';
import { type DaySummary, dayStatusLabel } from './daySummary';
import { hourMinute, journalDetailLine, journalIcon, journalTitle } from './vocabulary';

/**
 * The first name goes into the title, the empty state and the profile button. An empty classLabel
 * leaves its line out, and isGirl is passed on to choose the wording of the status.
 */
type Child = {
  first_name: string;
  last_name: string;
  photo_url: string | null;
  isGirl: boolean;
  classLabel: string;
};

/**
 * Child and summary may still be null while visible is true, for example during loading, so the
 * caller need not hold visible back itself.
 */
type Props = {
  visible: boolean;
  onClose: () => void;
  child: Child | null;
  summary: DaySummary | null;
  onOpenRecord: (record: DailyRecord) => void;
  onOpenProfile: () => void;
};

/** A child's whole day: how it went, its photos, and every entry. */
export default function DayReportSheet({ visible, onClose, child, summary, ...open }: Props) {
  const { t } = useTranslation();
  // With visible true and summary null the sheet stays shut. The same two values are tested again
  // before Report, because that test is what narrows their types to non-null.
  return (
    <BottomSheet
      visible={visible && child !== null && summary !== null}
      onClose={onClose}
      title={child ? t('home.journeeDe', { name: child.first_name }) : ''}
    >
      {child && summary && <Report child={child} summary={summary} {...open} />}
    </BottomSheet>
  );
}

/**
 * The callbacks are picked from Props so that their signatures stay the same, while child and
 * summary are declared again without null.
 */
type ReportProps = Pick<Props, 'onOpenRecord' | 'onOpenProfile'> & {
  child: Child;
  summary: DaySummary;
};

/**
 * Lays the day out from top to bottom, with the 18 of gap in the report style as the only spacing
 * between blocks. The tint behind the status is its colour with 18 added as hex alpha, about 9 %
 * opacity, which needs colours written as #RRGGBB. Photo records without a path are filtered out
 * here, and PhotoStrip relies on that.
 */
function Report({ child, summary, onOpenRecord, onOpenProfile }: ReportProps) {
  const { t } = useTranslation();
  const { status, timeline } = summary;
  return (
    <View style={styles.report}>
      <View style={styles.head}>
        <Avatar
          uri={child.photo_url}
          initials={initialsOf(child)}
          size={52}
          borderRadius={26}
          color={T.indigo}
        />
        <View style={styles.headTexts}>
          {!!child.classLabel && (
            <Text numberOfLines={1} style={styles.class}>
              {child.classLabel}
            </Text>
          )}
          <View style={[styles.status, { backgroundColor: `${DAY_STATUS_COLOR[status.kind]}18` }]}>
            <DayStatusLine status={status} text={dayStatusLabel(status, child.isGirl, t)} />
          </View>
        </View>
      </View>
      <Tiles summary={summary} />
      <PhotoStrip
        records={timeline.filter(
          (record) => record.record_type === 'photo' && recordPhotoPaths(record).length > 0,
        )}
        onOpen={onOpenRecord}
      />
      <View>
        <Text accessibilityRole="header" style={styles.heading}>
          {t('home.toutLaJournee')}
        </Text>
        {timeline.length === 0 && (
          <EmptyState
            icon="sunny-outline"
            iconColor={T.yellow}
            title={t('common.noData')}
            subtitle={`${t('home.pasEncoreActivites')} ${child.first_name}`}
          />
        )}
        {timeline.map((record, index) => (
          <Entry key={record.id} record={record} parted={index > 0} onOpen={onOpenRecord} />
        ))}
      </View>
      <Button
        label={t('home.voirProfilDe', { name: child.first_name })}
        icon="person-circle-outline"
        onPress={onOpenProfile}
      />
    </View>
  );
}

/**
 * Turns the summary into four tiles and decides which are lit. Zero meals gives the text "0",
 * which is truthy, so it is lit={false} that makes the tile show a grey icon rather than the
 * number; two meals show "2". A nap counts as missing when its text is empty. Mood has no value,
 * so its tile keeps an icon even when lit.
 */
function Tiles({ summary }: { summary: DaySummary }) {
  const { t } = useTranslation();
  const { mood, meals, mealSub, nap, napSub, diapers } = summary;
  return (
    <View style={styles.tiles}>
      <Tile
        icon={mood?.icon ?? 'happy-outline'}
        color={T.yellow}
        lit={mood !== null}
        label={t('home.humeur')}
        detail={mood?.label}
      />
      <Tile
        icon="restaurant-outline"
        color={T.green}
        lit={meals > 0}
        value={String(meals)}
        label={t('home.repas')}
        detail={mealSub}
      />
      <Tile
        icon="moon-outline"
        color={T.indigo}
        lit={nap !== ''}
        value={leftToRight(nap)}
        label={t('home.sieste')}
        detail={napSub}
      />
      <Tile
        icon="water-outline"
        color={T.teal}
        lit={diapers > 0}
        value={String(diapers)}
        label={t('home.change')}
      />
    </View>
  );
}

/**
 * What a tile needs to choose between a figure and an icon; lit and value are separate because a
 * lit tile may have no figure.
 */
type TileProps = {
  icon: IconName;
  color: string;
  /** There is something to tell. */
  lit: boolean;
  /**
   * Left out or empty, the icon takes its place.
   */
  value?: string;
  label: string;
  /**
   * Left out or empty, no line is drawn for it.
   */
  detail?: string;
};

/**
 * Three outcomes: lit with a value shows the value, lit without one shows the icon in colour, and
 * unlit shows the icon in grey whatever the value is. The figure area has a fixed height of 32, so
 * labels line up across tiles in all three cases. The accessible flag makes a screen reader take
 * the tile as one element instead of reading its texts apart.
 */
const Tile = ({ icon, color, lit, value, label, detail }: TileProps) => (
  <View accessible style={styles.tile}>
    <View style={styles.figure}>
      {lit && value ? (
        <Text
          numberOfLines={1}
          adjustsFontSizeToFit
          minimumFontScale={0.7}
          maxFontSizeMultiplier={1.3}
          style={[styles.value, { color: ink(color) }]}
        >
          {value}
        </Text>
      ) : (
        <Icon name={icon} size={26} color={lit ? color : T.g3} />
      )}
    </View>
    <Text numberOfLines={1} maxFontSizeMultiplier={1.3} style={styles.label}>
      {label}
    </Text>
    {!!detail && (
      <Text numberOfLines={2} maxFontSizeMultiplier={1.3} style={styles.detail}>
        {detail}
      </Text>
    )}
  </View>
);

type Entries = { records: readonly DailyRecord[]; onOpen: (record: DailyRecord) => void };

/**
 * Each record must have at least one photo path, which the filter in Report sees to.
 */
function PhotoStrip({ records, onOpen }: Entries) {
  const { t } = useTranslation();
  // Returning null, not an empty ScrollView, also spares the report a second gap around nothing.
  // It comes after the hook, since hooks must run in the same order on each render.
  if (records.length === 0) return null;
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      style={styles.strip}
      contentContainerStyle={styles.photos}
    >
      {records.map((record) => {
        // Only the first path is looked up, so an entry with three photos still gives one
        // thumbnail. The lookup is synchronous; without an address the thumbnail shows an icon and
        // can still be pressed.
        const address = cachedGalleryUrl(recordPhotoPaths(record)[0]);
        // The label falls back to the general word for a photo when the caption is empty as well
        // as when it is null, hence || and not ??. The image inside has an empty label because the
        // button already carries the text.
        return (
          <Pressable
            key={record.id}
            accessibilityRole="button"
            accessibilityLabel={record.photo_caption || t('journal.photo')}
            onPress={() => onOpen(record)}
            style={({ pressed }) => [styles.thumbnail, pressed && styles.pressed]}
          >
            {address ? (
              <Image
                accessibilityLabel=""
                source={galleryPicture(address)}
                contentFit="cover"
                style={StyleSheet.absoluteFill}
              />
            ) : (
              <Icon name="image-outline" size={24} color={T.g3} />
            )}
          </Pressable>
        );
      })}
    </ScrollView>
  );
}

/**
 * parted is true for each row but the first, so separators stand between rows and not above the
 * list.
 */
type EntryProps = { record: DailyRecord; parted: boolean; onOpen: Entries['onOpen'] };

/**
 * One line of the timeline: time, badge, title and detail. A press hands the whole record back to
 * the caller, not just its id.
 */
function Entry({ record, parted, onOpen }: EntryProps) {
  const { t } = useTranslation();
  // The badge is tinted with the icon's own colour plus 24 as hex alpha, about 14 %, so this
  // colour too must be in #RRGGBB form.
  const { icon, color } = journalIcon(record);
  const detail = journalDetailLine(record, t);
  return (
    <Pressable
      accessibilityRole="button"
      onPress={() => onOpen(record)}
      style={({ pressed }) => [styles.entry, parted && styles.parted, pressed && styles.pressed]}
    >
      <Text style={styles.time}>{hourMinute(record.time)}</Text>
      <View style={[styles.badge, { backgroundColor: `${color}24` }]}>
        <Icon name={icon} size={16} color={color} />
      </View>
      <RowTexts oneLine title={journalTitle(record, t)} detail={detail} />
      <Icon name="chevron-forward" size={16} color={T.g3} />
    </Pressable>
  );
}

/**
 * The strip's margin of -20 and its content padding of 20 belong together: photos scroll past the
 * sides of the report, yet the first one starts in line with the other blocks. Change both or
 * neither. The thumbnail's hidden overflow clips the absolutely placed image to the rounded
 * corners.
 */
const styles = StyleSheet.create({
  report: { gap: 18 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  headTexts: { flex: 1, gap: 5, alignItems: 'flex-start' },
  class: { fontSize: 14, color: ink(T.placeholder) },
  status: { paddingHorizontal: 10, paddingVertical: 4, borderRadius: 14 },
  tiles: { flexDirection: 'row', gap: 8 },
  tile: {
    flex: 1,
    alignItems: 'center',
    gap: 2,
    paddingHorizontal: 4,
    paddingVertical: 12,
    borderRadius: R.card,
    backgroundColor: T.bg,
  },
  figure: { height: 32, justifyContent: 'center' },
  value: { fontSize: 22, fontWeight: '800', fontVariant: ['tabular-nums'] },
  label: { fontSize: 13, fontWeight: '600', color: T.label },
  detail: { fontSize: 12, color: ink(T.placeholder), textAlign: 'center' },
  strip: { marginHorizontal: -20 },
  photos: { gap: 8, paddingHorizontal: 20 },
  thumbnail: {
    width: 76,
    height: 76,
    borderRadius: R.cell,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.g5,
  },
  pressed: { opacity: 0.6 },
  heading: {
    marginBottom: 4,
    fontSize: 13,
    fontWeight: '600',
    letterSpacing: 0.5,
    textTransform: 'uppercase',
    color: ink(T.placeholder),
  },
  entry: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 56,
    paddingVertical: 8,
  },
  parted: { borderTopWidth: S.separator, borderTopColor: T.separator },
  time: { minWidth: 40, fontSize: 13, color: ink(T.placeholder), fontVariant: ['tabular-nums'] },
  badge: { width: 32, height: 32, borderRadius: 9, alignItems: 'center', justifyContent: 'center' },
});
