/*
 * Shows a day's journal as one paged list of entries and moments. Two loads feed it: a head with
 * the day's counts and moments, and pages of records that grow as the list is scrolled. They are
 * joined into one load state for the list, and timelineOf merges their data into lines. A tap on a
 * line leads either to the detail screen or to the moment viewer laid over the list. The role
 * decides what the header offers: a parent gets neither the supplies button nor the grid for new
 * entries.
 */
import { useCallback, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { localDay } from '@/data/day';
import { type DayPlace, fetchDayHead } from '@/data/journal';
import { ok } from '@/data/result';
import { isDirection, isParent } from '@/session/roles';
import { getSchoolId, useAuth } from '@/session/useAuth';
import { F, R, T } from '@/theme/tokens';
import {
  AnimatedPress,
  EmptyState,
  Icon,
  LoadList,
  MomentViewer,
  NextPage,
  SkeletonBox,
  SkeletonTL,
  TabHeader,
  useLoad,
  useNow,
  useOpen,
  usePages,
  withHead,
} from '@/ui';

import { countEntries, type DayLine, fetchMyDay, fetchMyMoments, timelineOf } from './journalDay';
import { ChildSearch } from './parts/ChildSearch';
import { EntryGrid } from './parts/EntryGrid';
import { MomentCard } from './parts/MomentCard';
import { TimelineRow } from './parts/TimelineRow';
import { ENTRY_TYPES } from './vocabulary';

/** The day's entries and the ways to add one. Parents find their own children's day. */
export function JournalScreen() {
  const { t } = useTranslation();
  const { top } = useSafeAreaInsets();
  const openScreen = useOpen();
  const role = useAuth(({ profile }) => profile?.role_name ?? '');
  // Both loads below depend on this value, so the counts, the moments and the records belong to
  // the same day.
  const today = useNow(localDay);
  // The number in the header is counted from this head and not from the list, so it does not grow
  // as further pages come in.
  const head = useLoad(
    () => ({
      day: fetchDayHead(getSchoolId(), today),
      moments: fetchMyMoments(today).then(ok),
    }),
    [today],
  );
  // The optional last is a place in the day to go on from; the first page has none.
  const records = usePages((limit, last?: DayPlace) => fetchMyDay(today, limit, last), [today]);
  // The list takes its error, refresh and waiting state from the two loads together, while the
  // lines are built from the data of each.
  const day = withHead(head, records.load);
  // Undefined while the head loads; the card for a new moment shows only once this is set.
  const moments = head.data?.moments;
  const page = records.load.data;
  // Stays unset until the head and the first page are both there, so moments do not push in late
  // between rows already on screen. The rows may end before the day does, so timelineOf is also
  // told whether more will follow. Memoised, because opening the viewer renders the screen again
  // without changing a line.
  const lines = useMemo(
    () => head.data && page && timelineOf(page.rows, moments ?? [], page.hasMore),
    [head.data, page, moments],
  );
  // The id of the moment in the viewer, null while it is closed. One value decides both whether
  // the viewer shows and where it starts.
  const [playing, setPlaying] = useState<string | null>(null);

  // Keeps its identity when playing changes, so the rows get no new onOpen each time the viewer
  // opens or closes.
  const open = useCallback(
    ({ id, record }: DayLine) => {
      // A line with a record has a screen of its own. One without is a moment, and its id serves
      // as startId among the same moments the lines were made from.
      if (record) openScreen({ pathname: '/journal-detail', params: { id } });
      else setPlaying(id);
    },
    [openScreen, setPlaying],
  );

  // In renderItem, last is measured on the lines loaded so far, so another row becomes the last
  // one when a page is added. The assertion on lines holds there because rows are rendered from
  // that very array.
  return (
    <View style={[styles.screen, { paddingTop: top }]}>
      <LoadList
        load={day}
        data={lines}
        keyExtractor={({ id }) => id}
        contentContainerStyle={styles.content}
        ListHeaderComponent={
          <>
            <TabHeader
              title={t('journal.title')}
              over={
                head.data
                  ? t('home.todayEntries', { count: countEntries(head.data.day, ENTRY_TYPES) })
                  : t('common.today')
              }
            >
              {!isParent(role) && (
                <AnimatedPress
                  accessibilityRole="button"
                  onPress={() =>
                    openScreen(isDirection(role) ? '/directeur-a-apporter' : '/prof-a-apporter')
                  }
                  style={styles.supplies}
                >
                  <Icon name="cube-outline" size={18} color={T.purple} />
                  <Text style={styles.suppliesLabel}>{t('supply.title')}</Text>
                </AnimatedPress>
              )}
            </TabHeader>
            {/* A failed load leaves the page to its error. */}
            {day.error === null && (
              <>
                <ChildSearch
                  onOpen={({ id }) => openScreen({ pathname: '/enfant', params: { id } })}
                />
                {!isParent(role) && (
                  <EntryGrid
                    onOpen={(type) =>
                      openScreen(
                        type === 'nap'
                          ? '/sieste'
                          : { pathname: '/journal-form', params: { type } },
                      )
                    }
                  />
                )}
                {moments && <MomentCard onPress={() => openScreen('/moment-new')} />}
                {!head.data && !isParent(role) && (
                  <SkeletonBox height={64} borderRadius={R.card} style={styles.moment} />
                )}
                <Text accessibilityRole="header" style={F.sectionTitle}>
                  {t('journal.historique')}
                </Text>
              </>
            )}
          </>
        }
        renderItem={({ item, index }) => (
          <TimelineRow
            line={item}
            first={index === 0}
            last={index === lines!.length - 1}
            onOpen={open}
          />
        )}
        onEndReached={records.loadMore}
        ListFooterComponent={<NextPage {...records} />}
        // Three screens ahead and behind: ten, as by default, would be most of a long day.
        windowSize={7}
        skeleton={
          <View style={styles.bones}>
            {[0, 1, 2, 3, 4].map((row) => (
              <SkeletonTL key={row} last={row === 4} />
            ))}
          </View>
        }
        empty={<EmptyState icon="book-outline" title={t('common.noData')} iconColor={T.indigo} />}
      />
      <MomentViewer
        visible={playing !== null}
        items={moments ?? []}
        startId={playing}
        mode="browse"
        onClose={() => setPlaying(null)}
        onDeleted={() => {
          // playing still names the moment that has just gone, so it is cleared before anything
          // else. Reloading the head is enough: the moments come from there, and the pages of
          // records are a separate load.
          setPlaying(null);
          head.reload();
        }}
      />
    </View>
  );
}

/**
 * The screen takes the top inset as its own padding, so the list content adds none.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  content: { paddingTop: 0, paddingBottom: 32 },
  moment: { width: 'auto', marginHorizontal: 16, marginTop: 10 },
  supplies: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    minHeight: 44,
    paddingHorizontal: 14,
    borderRadius: 22,
    backgroundColor: T.card,
  },
  suppliesLabel: { fontSize: 14, fontWeight: '600', color: T.label },
  bones: {
    marginHorizontal: 16,
    borderRadius: R.card,
    overflow: 'hidden',
    backgroundColor: T.card,
  },
});
