/*
 * Brings together the day's totals, its entries page by page, the staff member's own clock and the
 * Moments setting. Their load states are merged into one for the frame, so a single retry covers
 * them all. The list itself holds the day's entries; rings, clock card and quick actions stand
 * above it. Both the totals and the entries depend on the local date and load anew when it
 * changes.
 */
import type { Href } from 'expo-router';
import type { TFunction } from 'i18next';
import { useCallback } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';

import { localDay } from '@/data/day';
import { type DayPlace, fetchDayHead, fetchDayPage } from '@/data/journal';
import { countUnreadNotifications } from '@/data/notifications';
import { ok } from '@/data/result';
import { countEntries } from '@/journal/journalDay';
import { type EntryType, JOURNAL_TYPES } from '@/journal/vocabulary';
import { useMomentsEnabled } from '@/moments/useMomentsEnabled';
import { getSchoolId, getUserId } from '@/session/useAuth';
import { ClockCard, useMyClock } from '@/staff/ClockCard';
import { F, T } from '@/theme/tokens';
import {
  EmptyState,
  NextPage,
  SkeletonRingsRow,
  useLoad,
  useNow,
  useOpen,
  usePages,
  withHead,
  withRest,
} from '@/ui';

import { DayRings } from './DayRings';
import { Entering, useEntrance } from './Entering';
import { FeedBones } from './FeedRow';
import { HomeFrame } from './HomeFrame';
import { JournalRow } from './JournalRow';
import { type QuickAction, QuickActions } from './QuickActions';

/**
 * Where an entry's tile leads unless it names a screen of its own, as the nap does.
 */
const form = (type: EntryType): Href => ({ pathname: '/journal-form', params: { type } });

/**
 * Makes 12 tiles, three full rows of four, or 13 with Moments. That tile stands before the
 * incident, so without it the five after it each move up by one place.
 */
function actionsOf(t: TFunction, withMoments: boolean): QuickAction[] {
  const entry = (type: EntryType, href = form(type)): QuickAction => {
    const { title, icon, color } = JOURNAL_TYPES[type];
    return { label: t(title), icon, color, href };
  };
  return [
    entry('bottle'),
    entry('meal'),
    entry('nap', '/sieste'),
    entry('mood'),
    entry('activity'),
    entry('diaper'),
    entry('photo'),
    ...(withMoments
      ? [
          {
            label: t('moments.short'),
            icon: 'videocam-outline',
            color: T.pink,
            href: '/moment-new',
          } as const,
        ]
      : []),
    entry('incident'),
    {
      label: t('home.enfants'),
      icon: 'people-circle-outline',
      color: T.indigo,
      href: '/profils',
    },
    {
      label: t('pickup.retraitShort'),
      icon: 'qr-code-outline',
      color: T.indigo,
      href: '/retrait',
    },
    {
      label: t('supply.title'),
      icon: 'cube-outline',
      color: T.purple,
      href: '/prof-a-apporter',
    },
    {
      label: t('home.messagerie'),
      icon: 'chatbubbles-outline',
      color: T.blue,
      href: '/(screens)/messagerie',
    },
  ];
}

function useStaffDay() {
  // Both requests below list the date among their dependencies, so a page left open past midnight
  // turns to the new day.
  const today = useNow(localDay);
  // A failed count of notifications becomes 0 and is passed on as a success: the badge is not
  // worth an error for the whole day. A failed day head is passed on as it is.
  const head = useLoad(
    () => ({
      day: fetchDayHead(getSchoolId(), today),
      unread: countUnreadNotifications(getUserId()).then(({ data }) => ok(data ?? 0)),
    }),
    [today],
  );
  // Each further page goes on from the place where the last one ended; the first has no such
  // place.
  const entries = usePages(
    async (limit, last?: DayPlace) => fetchDayPage(getSchoolId(), today, { limit, last }),
    [today],
  );
  return { head: head.data, entries, load: withHead(head, entries.load) };
}

/** The day of teachers and office: what they write down most, and what has been written. */
export function StaffHome() {
  const { t } = useTranslation();
  const openScreen = useOpen();
  const { head, entries, load } = useStaffDay();
  const clock = useMyClock();
  const moments = useMomentsEnabled();
  const entrance = useEntrance(head);
  // Stays the same function as long as openScreen does, so the rows do not get a new onOpen with
  // each render.
  const openEntry = useCallback(
    (id: string) => openScreen({ pathname: '/journal-detail', params: { id } }),
    [openScreen],
  );

  // Missing until the head has loaded. The bones stand in for the rings until then, and a day with
  // 0 children shows neither. The double negation further down matters: a bare 0 would be rendered
  // as text outside a Text, which React Native does not allow.
  const { day } = head ?? {};
  return (
    <HomeFrame
      role="staff"
      load={withRest(load, clock, moments)}
      unread={head?.unread ?? 0}
      data={head && entries.rows}
      onEndReached={entries.loadMore}
      ListFooterComponent={<NextPage {...entries} />}
      keyExtractor={({ id }) => id}
      renderItem={({ item, index }) => (
        <Entering clock={entrance} index={index} rise={10}>
          <JournalRow record={item} onOpen={openEntry} />
        </Entering>
      )}
      skeleton={<FeedBones />}
      empty={<EmptyState icon="sunny-outline" title={t('common.noData')} iconColor={T.yellow} />}
    >
      {!day && <SkeletonRingsRow size={68} />}
      {!!day?.children && <DayRings entries={day.entries} total={day.children} />}
      <ClockCard clock={clock} />
      <QuickActions
        // Until it is known, so that no tile moves away under the thumb.
        actions={actionsOf(t, moments.settings?.enabled !== false)}
        day={head}
        apart={50}
        onOpen={openScreen}
      />
      <Text accessibilityRole="header" style={F.sectionTitle}>
        {day && t('home.todayEntries', { count: countEntries(day) })}
      </Text>
    </HomeFrame>
  );
}
