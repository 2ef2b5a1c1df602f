/*
 * Shows all Moments kept of one child as a grid of three columns under day headings, with filters,
 * a strip of days, a selection mode for saving, and the full-screen viewer. One load brings the
 * Moments, the days they are kept and the children to choose from; rows, counts and banners are
 * derived from it at each change. Marks made in the viewer or by saving are written back into the
 * loaded data, so everything follows without another request. Row heights are computed, not
 * measured, and must agree with the styles at the end.
 */
import { useLocalSearchParams } from 'expo-router';
import { useMemo, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type FlatList, StyleSheet, Text, useWindowDimensions, View } from 'react-native';

import { fetchMomentCounts, fetchMomentSettings, type Moment } from '@/data/moments';
import { failed, ok } from '@/data/result';
import { fetchStudentsByFamily, type Student } from '@/data/students';
import { inLine } from '@/i18n/leftToRight';
import { useAuth } from '@/session/useAuth';
import { useSideInset } from '@/theme/insets';
import { ink, T } from '@/theme/tokens';
import {
  Button,
  EmptyState,
  FormFooter,
  IconButton,
  type IconName,
  initialsOf,
  LoadList,
  MomentViewer,
  Pills,
  ScreenHeader,
  showToast,
  SkeletonBox,
  SkeletonFilterChips,
  useLoad,
} from '@/ui';

import {
  fetchKeptMoments,
  type GridRow,
  gridRows,
  MOMENT_FILTERS,
  type MomentFilter,
  passing,
  rowOffsets,
} from './momentGrid';
import { dayLabel, daysFromTheirMorning, EXPIRING_SOON_DAYS } from './momentTimes';
import { DayStrip } from './parts/DayStrip';
import { MomentTile } from './parts/MomentTile';
import { SaveSoonCard, SoonBanner } from './parts/SoonToDisappear';
import { WhoseMoments } from './parts/WhoseMoments';
import { saveMoments } from './saveMoments';
import { type MomentStory, storyOf } from './useMomentStory';
import { useThumbs } from './useThumbs';

/**
 * Read from the route, so all are text or absent. The child, the filter and play set only the
 * first state; later choices on the screen do not change the route.
 */
type Params = { studentId?: string; studentName?: string; filtre?: string; play?: string };

const EMPTY_ICONS: Record<MomentFilter, IconName> = {
  all: 'videocam-outline',
  unseen: 'eye-outline',
  soon: 'hourglass-outline',
  saved: 'download-outline',
};
/**
 * Both numbers enter the computed offsets as well as the styles. A height written only in a style
 * would make the jumps to a day miss.
 */
const HEADING = 40;
const GAP = 2;

/** A parent's children of whom there are Moments, and the one in sight, to change from one to the other. */
async function fetchKids(studentId: string | undefined): Promise<Student[]> {
  // Read from the store directly, as this runs inside a request and not in a component, where a
  // hook would be needed.
  const { profile } = useAuth.getState();
  if (!profile?.family_id) return [];
  const [kids, counts] = await Promise.all([
    fetchStudentsByFamily(profile.school_id, profile.family_id),
    fetchMomentCounts(),
  ]);
  // The child in sight stays even without Moments, as its name and photo come from this list. If
  // the counts fail, that child alone is left.
  return (kids.data ?? []).filter(({ id }) => id === studentId || counts.data?.[id]?.total);
}

/**
 * Missing settings fall back to 30 days, and the children are wrapped in ok, so a refused answer
 * for either does not take the grid away. Without a child there is nothing to ask for and the load
 * fails as NOT_FOUND.
 */
const useMoments = (studentId: string | undefined) =>
  useLoad(
    () => ({
      moments: studentId ? fetchKeptMoments(studentId) : Promise.resolve(failed('NOT_FOUND')),
      days: fetchMomentSettings().then(({ data }) => ok(data?.retention_days ?? 30)),
      kids: fetchKids(studentId).then(ok),
    }),
    [studentId],
  );

/** Everything that is still kept of one child, by day. */
export function MomentsScreen() {
  const { t } = useTranslation();
  const width = useWindowDimensions().width - 2 * useSideInset();
  const params = useLocalSearchParams<Params>();
  // Kept as state because the row of children can change it without leaving the screen.
  const [studentId, setStudentId] = useState(params.studentId);
  // The value comes from outside, so it is looked up among the known filters; anything else gives
  // "all".
  const [filter, setFilter] = useState<MomentFilter>(
    () => MOMENT_FILTERS.find((known) => known === params.filtre) ?? 'all',
  );
  const [chosenDay, setChosenDay] = useState<string | null>(null);
  // Null means that no selection is going on, an empty list that it has begun with nothing chosen.
  // The two draw different screens, so test for null and not for length.
  const [selection, setSelection] = useState<readonly string[] | null>(null);
  // The progress text itself; being set also tells that a save is under way.
  const [saving, setSaving] = useState<string | null>(null);
  const [story, setStory] = useState<(Omit<MomentStory, 'studentId'> & { from?: string }) | null>(
    null,
  );
  const [autoPlay, setAutoPlay] = useState(params.play === '1');
  const [headerHeight, setHeaderHeight] = useState(0);
  const list = useRef<FlatList<GridRow>>(null);

  const load = useMoments(studentId);
  const { data, update } = load;
  // The memo matters before the load is there: a new empty array at each render would make the
  // memos below work again each time.
  const moments = useMemo(() => data?.moments ?? [], [data]);
  const shown = useMemo(() => passing(moments, filter), [moments, filter]);
  const rows = useMemo(() => gridRows(shown), [shown]);
  const thumbs = useThumbs(moments);

  // Until the children are loaded, the name from the route stands in: its first word becomes the
  // first name and the rest the last name.
  const kid = data?.kids.find(({ id }) => id === studentId);
  const [firstName = '', ...others] = (params.studentName ?? '').split(' ');
  const child = kid ?? { first_name: firstName, last_name: others.join(' '), photo_url: null };
  const name = child.first_name;

  // Writes into the loaded data, on which the grid, the filter counts and the banners all rest.
  // Under the filter "unseen" a Moment thus leaves the grid once it is seen, while the viewer
  // plays on from its own copy.
  const change = (ids: readonly string[], changes: Partial<Moment>) =>
    update((now) => ({
      ...now,
      moments: now.moments.map((one) => (ids.includes(one.id) ? { ...one, ...changes } : one)),
    }));
  const playRing = () => setStory(storyOf(studentId!, moments));
  // Runs while rendering, so the flag is taken down first and the story opens at most once. It
  // waits for the load, and when all was seen the grid is simply shown.
  if (autoPlay && data) {
    setAutoPlay(false);
    if (moments.some(({ seen }) => !seen)) playRing();
  }

  // Another filter means other rows, so the old scroll position would point at something
  // unrelated. The chosen day goes too, as its place was found among the old rows.
  function filterBy(next: MomentFilter) {
    setFilter(next);
    setChosenDay(null);
    list.current?.scrollToOffset({ offset: 0, animated: false });
  }

  // A width of 390 gives (390 - 4) / 3, about 128.7 for a tile, and a height of 172 after
  // rounding. With the gap below it a row takes 174.
  const tileWidth = (width - 2 * GAP) / 3;
  const tileHeight = Math.round((tileWidth * 4) / 3);
  // A heading is told from a row of tiles by the missing "tiles", here as in the list below.
  const heightOf = (row: GridRow) => ('tiles' in row ? tileHeight + GAP : HEADING);
  // Computed, so that a day far below can be reached without drawing all above it.
  const offsets = rowOffsets(rows, heightOf);
  function goToDay(day: string) {
    setChosenDay(day);
    // The key of a heading row is its day. With a header of 300, a first heading of 40 and one row
    // of 174, the second day lies at 300 + 214 = 514.
    const place = rows.findIndex(({ key }) => key === day);
    // A day that has no heading among the rows leaves the list where it is.
    if (place < 0) return;
    list.current?.scrollToOffset({ offset: headerHeight + offsets[place]!, animated: true });
  }

  const toggle = (id: string) =>
    setSelection((now) =>
      now?.includes(id) ? now.filter((other) => other !== id) : [...(now ?? []), id],
    );
  async function save(wanted: readonly Moment[]) {
    // The second condition keeps another press from starting a save beside the one that runs,
    // whichever button it comes from.
    if (wanted.length === 0 || saving !== null) return;
    const total = wanted.length;
    // Also handed to saveMoments, which calls it with the number done, so the label counts up as
    // it goes.
    const tell = (done: number) => setSaving(t('moments.savingProgress', { done, total }));
    tell(0);
    const saved = await saveMoments(
      wanted.map(({ id }) => id),
      tell,
    );
    setSaving(null);
    // Nothing was saved, so the selection is kept and the person can try again without choosing
    // anew.
    if (saved === null) return showToast(t('moments.viewer.permission'), 'error');
    // Only the ids that came back are marked. With 3 of 5 saved, those 3 get their mark, the
    // selection ends and the partial message is shown.
    change(saved, { saved: true });
    setSelection(null);
    if (saved.length === total) showToast(t('moments.savedToast', { count: total }));
    else showToast(t('moments.savedPartial', { done: saved.length, total }), 'error');
  }

  // Holds the saved ones as well: the banner and the card appear for all that will soon go, while
  // the card's button takes only those not yet saved.
  const soon = passing(moments, 'soon');
  // Its height changes with the filter and the number of children, so it is measured at each
  // layout; every offset in the list starts from that height.
  const header = data && (
    <View
      onLayout={({ nativeEvent }) => setHeaderHeight(nativeEvent.layout.height)}
      style={styles.header}
    >
      <WhoseMoments
        child={child}
        moments={moments}
        days={data.days}
        onPlay={playRing}
        kids={data.kids}
        selectedId={studentId}
        onSelect={(id) => {
          // Reset before the child changes, since the chosen ids belong to the Moments of the one
          // before.
          filterBy('all');
          setSelection(null);
          setStudentId(id);
        }}
      />
      <Pills
        scrollable
        filled
        items={MOMENT_FILTERS.map((id) => ({
          id,
          label: inLine(t(`moments.filters.${id}`), passing(moments, id).length),
          color: T.pink,
        }))}
        selected={filter}
        onChange={filterBy}
      />
      {filter === 'all' && moments.length > 0 && (
        <DayStrip moments={moments} chosen={chosenDay} onChoose={goToDay} />
      )}
      {filter === 'all' && soon.length > 0 && (
        <SoonBanner moments={soon} thumbs={thumbs} onPress={() => filterBy('soon')} />
      )}
      {filter === 'soon' && soon.length > 0 && (
        <SaveSoonCard
          left={soon.filter(({ saved }) => !saved)}
          saving={saving}
          onSave={() => save(soon.filter(({ saved }) => !saved))}
        />
      )}
    </View>
  );

  // The list counts its header as child 0 for sticky headings, hence index + 1: heading, tiles,
  // heading gives 1 and 3. getItemLayout counts rows alone and adds the header's height instead.
  // Thumbnails and selection are not part of the rows, so extraData must name them or the tiles
  // would not be redrawn. A press plays the Moments that pass the filter, starting at the one
  // touched, unless a selection is going on; then it adds or removes the tile.
  return (
    <>
      <ScreenHeader
        title={t('moments.title')}
        right={
          moments.length > 0 && (
            <IconButton
              icon={selection ? 'close-circle' : 'checkmark-circle-outline'}
              label={t(selection ? 'common.cancel' : 'moments.select')}
              onPress={() => setSelection(selection ? null : [])}
            />
          )
        }
      />
      <LoadList<GridRow>
        ref={list}
        load={load}
        data={data && rows}
        extraData={[thumbs, selection]}
        keyExtractor={({ key }) => key}
        ListHeaderComponent={header}
        stickyHeaderIndices={rows.flatMap((row, index) => ('tiles' in row ? [] : [index + 1]))}
        getItemLayout={(_, index) => ({
          index,
          length: rows[index] ? heightOf(rows[index]) : 0,
          offset: headerHeight + (offsets[index] ?? 0),
        })}
        initialNumToRender={18}
        windowSize={9}
        contentContainerStyle={styles.content}
        renderItem={({ item }) =>
          'tiles' in item ? (
            <View style={styles.row}>
              {item.tiles.map((moment) => (
                <MomentTile
                  key={moment.id}
                  moment={moment}
                  thumbUrl={thumbs[moment.id]?.thumbUrl}
                  width={tileWidth}
                  height={tileHeight}
                  selected={selection?.includes(moment.id)}
                  onPress={() =>
                    selection
                      ? toggle(moment.id)
                      : setStory({
                          items: daysFromTheirMorning(shown),
                          from: moment.id,
                          mode: 'browse',
                        })
                  }
                  onLongPress={() => !selection && setSelection([moment.id])}
                />
              ))}
            </View>
          ) : (
            <DayHeading date={item.date} count={item.count} daysLeft={item.daysLeft} />
          )
        }
        ListFooterComponent={
          data && rows.length > 0 ? (
            <Text style={styles.footer}>{t('moments.footer', { days: data.days })}</Text>
          ) : undefined
        }
        skeleton={<Bones height={tileHeight} />}
        empty={
          <EmptyState
            icon={EMPTY_ICONS[filter]}
            iconColor={T.pink}
            title={t(`moments.empty.${filter}.title`)}
            subtitle={name && t(`moments.empty.${filter}.sub`, { name })}
          />
        }
      />
      {selection && (
        <FormFooter>
          <View style={styles.selection}>
            <Text style={styles.selected}>
              {selection.length > 0
                ? t('moments.selectedCount', { count: selection.length })
                : t('moments.tapToSelect')}
            </Text>
            <Button
              icon="download-outline"
              label={saving ?? t('moments.save')}
              loading={saving !== null && 'beside'}
              disabled={selection.length === 0}
              onPress={() => save(moments.filter(({ id }) => selection.includes(id)))}
            />
          </View>
        </FormFooter>
      )}
      <MomentViewer
        visible={story !== null}
        items={story?.items ?? []}
        startId={story?.from}
        mode={story?.mode ?? 'browse'}
        childName={name}
        childInitials={initialsOf(child)}
        childPhotoUrl={child.photo_url}
        childColor={T.pink}
        onClose={() => setStory(null)}
        onSeen={(id) => change([id], { seen: true })}
        onSavedChange={(id, saved) => change([id], { saved })}
        onDeleted={(id) =>
          update((now) => ({ ...now, moments: now.moments.filter((one) => one.id !== id) }))
        }
        onSeeAll={() => {
          // Closes the story first, then lifts the filter, so that the whole grid is in sight
          // behind it.
          setStory(null);
          filterBy('all');
        }}
      />
    </>
  );
}

type HeadingProps = { date: string; count: number; daysLeft: number };

/**
 * The warning at the right appears from EXPIRING_SOON_DAYS downwards. Zero days has wording of its
 * own, as "in 0 days" would read oddly.
 */
function DayHeading({ date, count, daysLeft }: HeadingProps) {
  const { t } = useTranslation();
  return (
    <View style={styles.heading}>
      <Text accessibilityRole="header" numberOfLines={1} style={styles.day}>
        {dayLabel(date)}
        <Text style={styles.count}>{`  · ${count}`}</Text>
      </Text>
      {daysLeft <= EXPIRING_SOON_DAYS && (
        <Text style={styles.soon}>
          {daysLeft === 0
            ? t('moments.expiresToday')
            : t('moments.disappearsIn', { count: daysLeft })}
        </Text>
      )}
    </View>
  );
}

/**
 * Takes the computed tile height, so that the placeholders have the size of the tiles that replace
 * them and the grid does not jump.
 */
const Bones = ({ height }: { height: number }) => (
  <View style={styles.bones}>
    <View style={styles.who}>
      <SkeletonBox width={60} height={60} borderRadius={30} />
      <View style={styles.lines}>
        <SkeletonBox width={120} height={18} />
        <SkeletonBox width={170} height={12} />
      </View>
    </View>
    <SkeletonFilterChips />
    {[0, 1, 2].map((row) => (
      <View key={row} style={styles.row}>
        {[0, 1, 2].map((tile) => (
          <View key={tile} style={styles.bone}>
            <SkeletonBox height={height} borderRadius={0} />
          </View>
        ))}
      </View>
    ))}
  </View>
);

/**
 * The gap below a row and the fixed height of a heading are what heightOf counts. The content has
 * no padding at the top because the offsets do not include one. A heading needs its background, as
 * tiles pass beneath it while it sticks.
 */
const styles = StyleSheet.create({
  content: { paddingTop: 0, paddingBottom: 24 },
  header: { gap: 14, paddingTop: 14, paddingBottom: 8 },
  row: { flexDirection: 'row', gap: GAP, marginBottom: GAP },
  heading: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    height: HEADING,
    paddingHorizontal: 16,
    backgroundColor: T.bg,
  },
  day: { flex: 1, fontSize: 15, fontWeight: '700', color: T.label },
  count: { fontWeight: '400', color: ink(T.placeholder) },
  soon: { fontSize: 13, fontWeight: '600', color: ink(T.orange) },
  footer: {
    padding: 24,
    fontSize: 13,
    lineHeight: 18,
    textAlign: 'center',
    color: ink(T.placeholder),
  },
  selection: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  selected: { flex: 1, fontSize: 15, fontWeight: '600', color: T.label },
  bones: { gap: 14, paddingTop: 14 },
  who: { flexDirection: 'row', alignItems: 'center', gap: 14, paddingHorizontal: 16 },
  lines: { gap: 8 },
  bone: { flex: 1 },
});
