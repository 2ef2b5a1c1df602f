/*
 * Builds the director's home from two separate loads: the school's day, which fills the figures,
 * notices and journal, and the recent activity, which fills the other feed. The day decides
 * whether the page stands at all, while a failed activity read costs only its own feed. Both feeds
 * go through the one list of `HomeFrame`, and a local choice says which of them supplies the rows.
 * What stands above the list is drawn from the day's data alone.
 */
import type { Href } from 'expo-router';
import type { TFunction } from 'i18next';
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { fetchDirectorKPIs } from '@/data/balances';
import { localDay } from '@/data/day';
import { fetchDayHead, fetchDayPage, type RecordWithStudent } from '@/data/journal';
import { countUnreadNotifications } from '@/data/notifications';
import { ok } from '@/data/result';
import { getSchoolId, getUserId } from '@/session/useAuth';
import { F, ink, R, T } from '@/theme/tokens';
import {
  Cell,
  EmptyState,
  JournalChoice,
  LoadStates,
  nameOf,
  Skeleton,
  SkeletonQuickActions,
  SkeletonRingsRow,
  useLoad,
  useNow,
  useOpen,
  withRest,
} from '@/ui';

import { DayRings } from './DayRings';
import { Entering, useEntrance } from './Entering';
import { FeedBones, FeedRow } from './FeedRow';
import { HomeFrame } from './HomeFrame';
import { JournalRow } from './JournalRow';
import { MoneyRings } from './MoneyRings';
import { type QuickAction, QuickActions } from './QuickActions';
import { type Activity, activityOf, type ActivitySources, fetchActivity } from './schoolActivity';

/**
 * A function, because the labels need the current language. The tiles are given in this order, and
 * each `href` must be an existing route.
 */
const actionsOf = (t: TFunction): QuickAction[] => [
  { label: t('home.enfants'), icon: 'people-outline', color: T.blue, href: '/profils' },
  { label: t('home.personnel'), icon: 'briefcase-outline', color: T.indigo, href: '/personnel' },
  { label: t('home.facturation'), icon: 'cash-outline', color: T.green, href: '/facturation' },
  {
    label: t('home.inscriptions'),
    icon: 'person-add-outline',
    color: T.orange,
    href: '/inscription-center',
  },
  {
    label: t('home.comptesParents'),
    icon: 'people-circle-outline',
    color: T.pink,
    href: '/parents',
  },
  {
    label: t('home.groupes'),
    icon: 'grid-outline',
    color: T.purple,
    href: '/personnel-affectations',
  },
  {
    label: t('home.parametresCreche'),
    icon: 'settings-outline',
    color: T.g,
    href: '/parametres-creche',
  },
  {
    label: t('home.dossiers'),
    icon: 'document-text-outline',
    color: T.orange,
    href: '/dossiers-moderation',
  },
  {
    label: t('home.gererAnnees'),
    icon: 'calendar-outline',
    color: T.teal,
    href: '/annee-scolaire',
  },
  {
    label: t('home.retrait'),
    icon: 'shield-checkmark-outline',
    color: T.indigo,
    href: '/retrait',
  },
  { label: t('home.cantine'), icon: 'restaurant-outline', color: T.green, href: '/cantine-menu' },
  { label: t('home.garde'), icon: 'time-outline', color: T.purple, href: '/garde' },
  {
    label: t('home.messagerie'),
    icon: 'chatbubbles-outline',
    color: T.blue,
    href: '/directeur-messagerie',
  },
  {
    label: t('home.pointageStaffShort'),
    icon: 'finger-print-outline',
    color: T.teal,
    href: '/staff-pointage',
  },
  {
    label: t('home.aApporterShort'),
    icon: 'cube-outline',
    color: T.purple,
    href: '/directeur-a-apporter',
  },
];

/**
 * The length of the journal feed, which is read once and not continued on scrolling.
 */
const SHOWN_ENTRIES = 15;
/**
 * Incidents are asked for apart from the latest entries, so that one which is not among those 15
 * still gets its notice.
 */
const MOST_INCIDENTS = 100;

/**
 * Holds both loads and keeps them apart, so that the caller can treat their failures differently.
 */
function useSchoolDay() {
  const today = useNow(localDay);
  // Depends on `today`, so the figures and entries are read again when the date changes.
  const day = useLoad(() => {
    const [school, me] = [getSchoolId(), getUserId()];
    // The reads start together. A failure of the figures, the head or the entries is passed on,
    // whereas an unread count without data becomes an `ok(0)`: a missing badge number is no reason
    // to hold back the day.
    return {
      figures: fetchDirectorKPIs(school, today),
      head: fetchDayHead(school, today),
      latest: fetchDayPage(school, today, { limit: SHOWN_ENTRIES }),
      incidents: fetchDayPage(school, today, { limit: MOST_INCIDENTS, types: ['incident'] }),
      unread: countUnreadNotifications(me).then(({ data }) => ok(data ?? 0)),
    };
  }, [today]);
  // On its own, so that the day shows although these cannot be read.
  const shown = useRef<ActivitySources>(undefined);
  // Hands the sources of the last answer to the next read; on the first one there are none. They
  // come through a ref, because as a dependency each answer would start another load.
  const activity = useLoad(async () => fetchActivity(getSchoolId(), shown.current), []);
  useEffect(() => {
    shown.current = activity.data;
  }, [activity.data]);
  return { day, activity };
}

/**
 * School is the activity across the school, journal the day's latest entries.
 */
type Feed = 'school' | 'journal';

/** The school's day: whether all is well, and the way to everything. */
export function DirectorHome() {
  const { t } = useTranslation();
  const openScreen = useOpen();
  const [feed, setFeed] = useState<Feed>('school');
  const { day, activity } = useSchoolDay();
  // `&&` passes on `activity.data` once the day is there as well. The entrance therefore starts
  // again with a new activity answer, but not when only the day is refreshed.
  const entrance = useEntrance(day.data && activity.data);
  // Stays undefined until there is an answer, and otherwise keeps the same rows until the data or
  // the language changes.
  const activities = useMemo(
    () => activity.data && activityOf(activity.data, t),
    [activity.data, t],
  );
  // Keeps its identity between draws as long as `openScreen` does, so the journal rows are not
  // handed a new function each time.
  const openEntry = useCallback(
    (id: string) => openScreen({ pathname: '/journal-detail', params: { id } }),
    [openScreen],
  );

  // The two kinds of row have different shapes. `renderItem` tells them apart by `href`, so an
  // activity must carry one and a journal record must not.
  const rows: readonly (Activity | RecordWithStudent)[] | undefined =
    feed === 'school' ? activities : day.data?.latest;
  // `day.data && rows` holds the list back until the day is there, even if the activity answers
  // first. With the school feed chosen, the empty list shows the state of the activity load: its
  // skeleton, its error, or the plain note that there is nothing. The figures above stay in place
  // meanwhile.
  return (
    <HomeFrame
      role="director"
      load={withRest(day, activity)}
      unread={day.data?.unread ?? 0}
      data={day.data && rows}
      keyExtractor={({ id }) => id}
      renderItem={({ item, index }) =>
        'href' in item ? (
          <Entering clock={entrance} index={index} rise={10}>
            <FeedRow chevron {...item} onPress={() => openScreen(item.href)}>
              <Text numberOfLines={1} style={styles.fact}>
                {item.subtitle}
              </Text>
            </FeedRow>
          </Entering>
        ) : (
          <JournalRow record={item} onOpen={openEntry} />
        )
      }
      skeleton={<FeedBones />}
      empty={
        feed === 'school' ? (
          <LoadStates load={activity} skeleton={<FeedBones />}>
            {() => <EmptyState icon="grid-outline" title={t('common.noData')} />}
          </LoadStates>
        ) : (
          <EmptyState icon="book-outline" title={t('common.noData')} />
        )
      }
    >
      {day.data ? (
        <>
          <SchoolDay {...day.data} onOpen={openScreen} />
          <QuickActions actions={actionsOf(t)} day={day.data} onOpen={openScreen} />
          <View style={styles.feeds}>
            <JournalChoice
              items={[
                { id: 'school', label: t('home.vueGlobale') },
                { id: 'journal', label: t('tabs.journal'), color: T.indigo },
              ]}
              value={feed}
              onChange={setFeed}
            />
          </View>
          <Text accessibilityRole="header" style={F.sectionTitle}>
            {t('home.activiteRecente')}
          </Text>
        </>
      ) : (
        <Skeleton>
          <SkeletonRingsRow size={68} />
          <SkeletonRingsRow count={3} size={72} />
          <SkeletonQuickActions count={8} />
        </Skeleton>
      )}
    </HomeFrame>
  );
}

/**
 * Derived from the loader, so a read added there arrives here with its type. `NonNullable` takes
 * away the time before the first answer, which the caller has to rule out.
 */
type SchoolDayProps = NonNullable<ReturnType<typeof useSchoolDay>['day']['data']> & {
  onOpen: (href: Href) => void;
};

/**
 * Leaves out the rings when there are no children, as `DayRings` divides by their number, and the
 * notices with their heading when there are no incidents. The money is drawn in either case.
 */
function SchoolDay({ figures, head, incidents, onOpen }: SchoolDayProps) {
  const { t } = useTranslation();
  return (
    <>
      {figures.totalStudents > 0 && (
        <DayRings entries={head.entries} total={figures.totalStudents} />
      )}
      {incidents.length > 0 && (
        <>
          <Text accessibilityRole="header" style={F.sectionTitle}>
            {t('home.alertes')}
          </Text>
          <View style={styles.notices}>
            {incidents.map(({ id, student, observation }, index) => (
              <Cell
                key={id}
                icon="warning-outline"
                iconColor={T.red}
                title={`${t('journal.incident')} — ${nameOf(student)}`}
                subtitle={observation}
                last={index === incidents.length - 1}
                onPress={() => onOpen({ pathname: '/journal-detail', params: { id } })}
              />
            ))}
          </View>
        </>
      )}
      <MoneyRings figures={figures} onPress={() => onOpen('/facturation')} />
    </>
  );
}

/**
 * `overflow: 'hidden'` on the notices cuts the square cells to the card's round corners.
 */
const styles = StyleSheet.create({
  notices: {
    marginHorizontal: 16,
    borderRadius: R.card,
    overflow: 'hidden',
    backgroundColor: T.card,
  },
  feeds: { marginTop: 24, marginHorizontal: 16 },
  fact: { fontSize: 13, color: ink(T.placeholder) },
});
