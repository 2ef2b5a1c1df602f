/*
 * Shows one child's page as a single scrolling list: a header, a tab bar that sticks, then the
 * chosen tab. The journal's entries are rows of the list, while photos and health are drawn in its
 * footer. Several loads run side by side; the child's own decides whether there is a page at all,
 * and the others fill in their parts. Parents and staff get different bars, headers and tab styles
 * over the same data. The info sheet, post menu and photo viewer lie outside the list and are
 * opened through state kept here.
 */
import { useCallback, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useSharedValue } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { fetchAlbumsByStudent } from '@/data/albums';
import { fetchPEAttendance, fetchTodayAbsenceIds } from '@/data/attendance';
import { localDay } from '@/data/day';
import { fetchHealthRecord, mayReadHealth } from '@/data/health';
import type { DailyRecord } from '@/data/journal';
import { fetchReminderConfig } from '@/data/reminders';
import { ok } from '@/data/result';
import { fetchStudentDetail } from '@/data/students';
import { addressesOf, fetchPhotoPosts } from '@/moments/photoPosts';
import { isParent } from '@/session/roles';
import { getSchoolId, useAuth } from '@/session/useAuth';
import { T } from '@/theme/tokens';
import {
  EmptyState,
  IconButton,
  LoadList,
  LoadStates,
  NextPage,
  PhotoViewer,
  ScreenHeader,
  SearchButton,
  SearchPalette,
  SkeletonBox,
  SkeletonFilterChips,
  SkeletonSec,
  useGoBack,
  useLoad,
  useNow,
  useOpen,
  withRest,
} from '@/ui';

import { childStatusLine } from './childFacts';
import { fetchChildInfos } from './childInfos';
import { canManagePost, type FeedItem, feedItems, feedKey } from './journalFeed';
import { FamilyHeader } from './parts/FamilyHeader';
import { DayHeading, EntryRow, FeedBones, PostRow } from './parts/FeedRows';
import { HealthTab } from './parts/HealthTab';
import { InfosSheet } from './parts/InfosSheet';
import { MenuButton } from './parts/MenuButton';
import { MomentsOfChild } from './parts/MomentsOfChild';
import { PhotosTab } from './parts/PhotosTab';
import { PostMenu } from './parts/PostMenu';
import { PillTabBar, TabBar } from './parts/ProfileTabs';
import { StaffHeader } from './parts/StaffHeader';
import { useChildMoments } from './useChildMoments';
import { useHeldBack } from './useHeldBack';
import { useJournalFeed } from './useJournalFeed';

type Props = {
  studentId: string;
  initialTab?: string;
  /** In the bottom bar, where there is no way back. */
  inTab?: boolean;
};

/** Everything about one child, for the staff and for its parents. */
export function EnfantProfile({ studentId, initialTab = 'journee', inTab = false }: Props) {
  const { t } = useTranslation();
  const onOpen = useOpen();
  // The day is a dependency of the main load, so attendance and absences are read again when the
  // date changes.
  const today = useNow(localDay);
  const user = useAuth(({ profile }) => profile);
  const forParents = isParent(user?.role_name ?? '');
  // Written on every scroll event and passed to the header. A shared value changes without
  // rendering the whole page again.
  const offset = useSharedValue(0);
  // The initial tab only seeds the state: a later change of the prop does not move a page that is
  // already open.
  const [tab, setTab] = useState(initialTab);
  const [infosOpen, setInfosOpen] = useState(false);
  // The post whose menu is open; null means closed.
  const [menu, setMenu] = useState<DailyRecord | null>(null);
  // Closing only turns visible off, so the photos and the index stay as they were until the next
  // opening.
  const [viewer, setViewer] = useState({ visible: false, photos: [] as string[], index: 0 });

  // Attendance and absences are read for the whole school; this child's part is picked out further
  // down.
  const loaded = useLoad(
    () => ({
      child: fetchStudentDetail(studentId),
      health: fetchHealthRecord(getSchoolId(), studentId),
      readsHealth: mayReadHealth(studentId),
      attendance: fetchPEAttendance(getSchoolId(), today),
      absentIds: fetchTodayAbsenceIds(getSchoolId(), today),
    }),
    [studentId, today],
  );
  const journal = useJournalFeed(studentId);
  const moments = useChildMoments(studentId);
  // The Moments stand above what one presses, and would push it away from under the finger.
  const profile = useHeldBack(loaded, moments.known);
  const posts = useLoad(() => fetchPhotoPosts(studentId), [studentId]);
  const infos = useLoad(() => fetchChildInfos(studentId), [studentId]);
  // Staff get null without a request, since the setting concerns what parents see.
  const billing = useLoad(
    async () => (forParents ? fetchReminderConfig(getSchoolId()) : ok(null)),
    [forParents],
  );
  // Stays undefined while loading and after a failure. The family header tells the two apart: it
  // takes false while the answer is awaited, and true once the read has failed.
  const billingVisible = billing.data?.parent_billing_visible;
  // Memoised so that the array keeps its identity between renders, which in turn keeps openPhoto
  // stable for the rows.
  const photos = useMemo(() => addressesOf(posts.data ?? []), [posts.data]);

  const { rows } = journal;
  const entries = useMemo(() => feedItems(rows ?? [], t), [rows, t]);
  const openPhoto = useCallback(
    (record: DailyRecord, index: number) => {
      // The index counts within the post, while the viewer pages through all photos. If the second
      // photo of a post stands eighth among all, index 1 becomes place 7. An index with no address
      // gives place -1 and no own photo, so nothing opens.
      const own = addressesOf([record]);
      const place = photos.indexOf(own[index]!);
      // An old post is not among the latest photos.
      if (place >= 0) setViewer({ visible: true, photos, index: place });
      else if (own[index]) setViewer({ visible: true, photos: own, index });
    },
    [photos],
  );

  // Until the profile is there, all of these are undefined except health, which falls back to
  // null.
  const { child, health = null, readsHealth, attendance, absentIds } = profile.data ?? {};
  // First asked for when their tab opens.
  const albumsOf = tab === 'photos' ? child?.id : undefined;
  const classId = child?.class_id ?? undefined;
  // Outside the photos tab the child's id is withheld, and the load yields an empty list without a
  // request. The id is a dependency, so coming back to the tab asks again.
  const albums = useLoad(
    async () => (albumsOf ? fetchAlbumsByStudent(getSchoolId(), albumsOf, classId) : ok([])),
    [albumsOf, classId],
  );
  const Tabs = forParents ? PillTabBar : TabBar;

  const openInfos = () => setInfosOpen(true);
  // Without a child there is nothing to put in the sheet, so the bars get no handler and leave out
  // their menu button.
  const onInfos = child ? openInfos : undefined;
  // Shared by both headers. The status line combines the child's attendance row, the absence list
  // and the journal; absences not yet known count as not absent.
  const header = child && {
    child,
    health,
    status: childStatusLine(
      attendance?.find(({ student_id }) => student_id === child.id),
      !!absentIds?.includes(child.id),
      rows ?? [],
      t,
    ),
    offset,
    moments,
    onOpen,
    onHealth: () => setTab('sante'),
    onChanged: profile.reload,
  };

  // The header is index 0 of the list, so sticky index 1 is the tab bar, which must remain the
  // first data item. Entries follow it only on the journal tab, and only there does reaching the
  // end load more. Without a child the data is undefined, not empty, which leaves the list to its
  // skeleton or its empty state.
  return (
    <View style={styles.screen}>
      {forParents ? (
        <FamilyBar
          name={child?.first_name}
          inTab={inTab}
          billingVisible={billingVisible}
          onInfos={onInfos}
        />
      ) : (
        <StaffBar inTab={inTab} onInfos={onInfos} />
      )}
      <LoadList<FeedItem | 'tabs'>
        load={withRest(profile, journal.load, posts, albums, infos, moments, moments.school)}
        data={child ? ['tabs', ...(tab === 'journee' ? entries : [])] : undefined}
        keyExtractor={(item) => (item === 'tabs' ? item : feedKey(item))}
        stickyHeaderIndices={child ? [1] : undefined}
        scrollEventThrottle={16}
        onScroll={({ nativeEvent }) => offset.set(nativeEvent.contentOffset.y)}
        onEndReachedThreshold={0.5}
        onEndReached={tab === 'journee' ? journal.loadMoreJournal : undefined}
        contentContainerStyle={styles.content}
        skeleton={<Bones />}
        empty={<EmptyState icon="person-outline" title={t('common.noData')} />}
        ListHeaderComponent={
          header ? (
            <>
              {forParents ? (
                <FamilyHeader
                  {...header}
                  photoCount={posts.data && photos.length}
                  billingVisible={billingVisible ?? billing.error !== null}
                  onInfos={openInfos}
                />
              ) : (
                <StaffHeader {...header} />
              )}
              <MomentsOfChild child={header.child} moments={moments} onOpen={onOpen} />
            </>
          ) : undefined
        }
        renderItem={({ item }) => {
          if (item === 'tabs') return <Tabs tab={tab} onChange={setTab} />;
          // The string row has to be dealt with before this line, because the in operator throws
          // on a string.
          if ('__kind' in item) return <DayHeading label={item.label} />;
          // Photo posts are the records with a menu and photos to open; other types get the plain
          // row.
          if (item.record_type !== 'photo') return <EntryRow record={item} />;
          return (
            <PostRow
              record={item}
              mayManage={canManagePost(item, user)}
              onPhoto={openPhoto}
              onMenu={setMenu}
            />
          );
        }}
        ListFooterComponent={
          child ? (
            <>
              {tab === 'journee' && <FeedEnd journal={journal} />}
              {tab === 'photos' && (
                <PhotosTab
                  child={child}
                  load={posts}
                  photos={photos}
                  albums={albums}
                  onOpen={onOpen}
                />
              )}
              {tab === 'sante' &&
                (readsHealth ? (
                  <HealthTab
                    child={child}
                    record={health}
                    onChanged={(changed) => profile.update((now) => ({ ...now, health: changed }))}
                    reload={profile.reload}
                  />
                ) : (
                  <EmptyState
                    icon="lock-closed-outline"
                    iconColor={T.orange}
                    title={t('enfant.santeCachee')}
                    subtitle={t('enfant.santeCacheeAide')}
                  />
                ))}
            </>
          ) : undefined
        }
      />
      {child && (
        <InfosSheet
          visible={infosOpen}
          onClose={() => setInfosOpen(false)}
          child={child}
          infos={infos}
          onOpen={onOpen}
          reload={profile.reload}
        />
      )}
      <PostMenu
        record={menu}
        onClose={() => setMenu(null)}
        onOpen={onOpen}
        onDeleted={(record) => {
          // The journal and the photo posts are loaded separately, so a deleted post has to leave
          // both. Otherwise its pictures would stay in the photos tab and the viewer.
          journal.remove(record);
          posts.update((now) => now.filter(({ id }) => id !== record.id));
        }}
      />
      <PhotoViewer
        visible={viewer.visible}
        photos={viewer.photos}
        initialIndex={viewer.index}
        onClose={() => setViewer((now) => ({ ...now, visible: false }))}
      />
    </View>
  );
}

type StaffBarProps = { inTab: boolean; onInfos: (() => void) | undefined };

function StaffBar({ inTab, onInfos }: StaffBarProps) {
  const { top } = useSafeAreaInsets();
  // In the bottom bar there is no header to keep the content clear of the status bar, so an empty
  // view takes that height plus 8.
  if (inTab) return <View style={{ height: top + 8 }} />;
  return <ScreenHeader title="" right={onInfos && <MenuButton onPress={onInfos} />} />;
}

type FamilyBarProps = StaffBarProps & {
  name: string | undefined;
  /** Unknown until it is read. */
  billingVisible: boolean | undefined;
};

/**
 * The search state lives here, so opening the palette does not render the whole profile again. The
 * name is empty until the child is loaded, but the bar already offers search and, outside the
 * bottom bar, the way back.
 */
function FamilyBar({ name, inTab, billingVisible, onInfos }: FamilyBarProps) {
  const { t } = useTranslation();
  const { top } = useSafeAreaInsets();
  const goBack = useGoBack();
  const [searching, setSearching] = useState(false);
  return (
    <View style={[styles.bar, { paddingTop: top + 6 }]}>
      {!inTab && <IconButton icon="chevron-back" label={t('common.back')} onPress={goBack} />}
      <Text accessibilityRole="header" numberOfLines={1} style={styles.name}>
        {name}
      </Text>
      <SearchButton onPress={() => setSearching(true)} />
      {onInfos && <MenuButton onPress={onInfos} />}
      <SearchPalette
        role="parent"
        billingVisible={billingVisible}
        visible={searching}
        onClose={() => setSearching(false)}
      />
    </View>
  );
}

/** Under the loaded entries, or in their place. */
function FeedEnd({ journal }: { journal: ReturnType<typeof useJournalFeed> }) {
  // A short rule closes the journal once nothing more can be loaded, but only from 20 entries on:
  // a finished journal of 19 simply ends.
  const { t } = useTranslation();
  return (
    <LoadStates
      load={journal.load}
      skeleton={<FeedBones />}
      isEmpty={({ rows }) => rows.length === 0}
      empty={
        <EmptyState icon="document-text-outline" iconColor={T.blue} title={t('common.noData')} />
      }
    >
      {({ rows, hasMore }) => (
        <View style={styles.end}>
          <NextPage next={journal.next} loadMore={journal.loadMoreJournal} />
          {!hasMore && rows.length >= 20 && <View style={styles.rule} />}
        </View>
      )}
    </LoadStates>
  );
}

/**
 * Stands in for the header, the tabs and the first entries while there is no child to show.
 */
const Bones = () => (
  <>
    <View style={styles.bones}>
      <SkeletonBox width={80} height={80} borderRadius={24} />
      <SkeletonBox width={140} height={20} />
      <SkeletonBox width={100} height={13} />
    </View>
    <SkeletonFilterChips />
    <SkeletonSec cells={4} />
  </>
);

/**
 * The minimum height at the end of the journal holds its space even when neither the rule nor a
 * next page is drawn.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  content: { paddingTop: 0, paddingBottom: 40 },
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 16,
    paddingBottom: 10,
  },
  name: { flex: 1, fontSize: 26, fontWeight: '800', letterSpacing: -0.4, color: T.label },
  end: { minHeight: 48, alignItems: 'center', justifyContent: 'center' },
  rule: { width: 32, height: 2, borderRadius: 1, backgroundColor: T.g4 },
  bones: { alignItems: 'center', gap: 10, paddingVertical: 20 },
});
