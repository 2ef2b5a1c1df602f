/*
 * Shows a list of supply requests under three tabs and lets the viewer move a request on. The
 * loaded list is split into open requests and a map by day; tab, search, urgency and day then
 * decide which of them the list gets. Marking as seen takes effect at once, while marking as
 * brought first puts the request into state, which opens a confirm sheet. Both end in the move
 * function from useSupplyMoves.
 */
import { useCallback, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { localDay } from '@/data/day';
import type { SupplyRequest } from '@/data/supplies';
import { T } from '@/theme/tokens';
import {
  AnimatedPress,
  ConfirmSheet,
  EmptyState,
  Icon,
  type Load,
  LoadList,
  ScreenHeader,
  SearchField,
  SkeletonSec,
  shieldFinger,
  useNow,
  useShownDay,
} from '@/ui';

import { byDay, isOpen, matches } from '../supplyRequest';
import { useSupplyMoves } from '../useSupplyMoves';

import { SupplyCalendar } from './SupplyCalendar';
import { SupplyRow, type SupplyViewer } from './SupplyRow';
import { type SupplyTab, SupplyTabs, UrgencyChips } from './SupplyTabs';

type Props = {
  title: string;
  viewer: SupplyViewer;
  load: Load<SupplyRequest[]>;
  onOpenChild?: (childId: string) => void;
  /**
   * Without it there is no round button, nor the 96 of padding below the list. The button takes 20
   * + 60 = 80 from the bottom edge, so the last row can be scrolled 16 clear of it.
   */
  onAdd?: () => void;
};

/**
 * Parents get the entry of the current tab; for the other viewers the cube stands on all tabs.
 */
const NOTHING = {
  actives: { icon: 'checkmark-circle-outline', iconColor: T.green },
  historique: { icon: 'time-outline' },
  calendrier: { icon: 'cube-outline' },
} as const;

/**
 * One shared array, so a day without requests gives the list the same reference each time. It must
 * not be changed in place.
 */
const NONE: SupplyRequest[] = [];

/** The requests for things to bring: the open ones, the closed ones, and those of a day. */
export function SupplyBoard({ title, viewer, load, onOpenChild, onAdd }: Props) {
  const { t } = useTranslation();
  const today = useNow(localDay);
  const [tab, setTab] = useState<SupplyTab>('actives');
  const [urgentOnly, setUrgentOnly] = useState(false);
  const [search, setSearch] = useState('');
  const { shown: day, show, follow } = useShownDay(localDay);
  // The request waiting in the confirm sheet; null means that the sheet is closed.
  const [bringing, setBringing] = useState<SupplyRequest | null>(null);
  // Runs during render, and is left out as long as a request waits for its confirmation.
  if (!bringing) follow();
  const move = useSupplyMoves(load);
  // Decides more than the rows: a parent's tab count follows the search, while the others see the
  // number of all open requests along with the urgency chips.
  const toParent = viewer === 'parent';

  const requests = load.data;
  const open = useMemo(() => (requests ?? NONE).filter(isOpen), [requests]);
  // Counted before search and chips apply, so the number on the chips stays the same while
  // filtering.
  const urgent = open.filter(({ is_urgent }) => is_urgent).length;
  const days = useMemo(() => byDay(requests ?? NONE), [requests]);
  // A chosen day shows open and closed requests alike, without search or urgency. Of three open
  // requests with one urgent, the first tab shows one with urgentOnly set and three without, less
  // those the search leaves out.
  const shown = useMemo(() => {
    if (tab === 'calendrier') return days.get(day) ?? NONE;
    const list =
      tab === 'actives'
        ? open.filter(({ is_urgent }) => is_urgent || !urgentOnly)
        : (requests ?? NONE).filter((request) => !isOpen(request));
    return list.filter((request) => matches(request, search));
  }, [tab, requests, open, days, day, urgentOnly, search]);

  // The calendar tab has no search field, so a text left over could not be seen there. The day
  // must go back to today as well, because the calendar takes its month from it when the new tab
  // mounts it.
  const showTab = (next: SupplyTab) => {
    setTab(next);
    setSearch('');
    show(today);
  };
  // Kept stable as long as move is, or all the memoised rows would render again with the board.
  const markSeen = useCallback(
    (request: SupplyRequest) => {
      // The other button takes this one's place.
      shieldFinger();
      move(request, 'acknowledged');
    },
    [move],
  );
  // The request is still at hand after setBringing(null), since the variable belongs to the render
  // that made this function.
  const bring = () => {
    // Below lie the buttons of other requests.
    shieldFinger();
    setBringing(null);
    if (bringing) move(bringing, 'resolved');
  };

  return (
    <View style={styles.screen}>
      <ScreenHeader title={title} />
      <SupplyTabs
        tab={tab}
        onChange={showTab}
        count={toParent ? open.filter((request) => matches(request, search)).length : open.length}
        urgent={!toParent && urgent > 0}
      />
      {tab !== 'calendrier' && (
        <SearchField
          placeholder={t('common.search')}
          value={search}
          onChangeText={setSearch}
          boxStyle={styles.search}
        />
      )}
      {tab === 'actives' && !toParent && (
        <UrgencyChips urgentOnly={urgentOnly} onChange={setUrgentOnly} count={urgent} />
      )}
      <LoadList
        key={tab}
        load={load}
        data={shown}
        keyExtractor={({ id }) => id}
        ListHeaderComponent={
          tab === 'calendrier' && requests ? (
            <SupplyCalendar days={days} day={day} onDay={show} />
          ) : undefined
        }
        renderItem={({ item, index }) => (
          <SupplyRow
            request={item}
            viewer={viewer}
            today={today}
            first={index === 0}
            last={index === shown.length - 1}
            onOpenChild={onOpenChild}
            onSeen={markSeen}
            onBrought={setBringing}
          />
        )}
        skeleton={<SkeletonSec cells={5} />}
        empty={
          <EmptyState
            {...NOTHING[toParent ? tab : 'calendrier']}
            title={t('supply.aucuneDemande')}
          />
        }
        contentContainerStyle={[styles.list, onAdd && styles.belowAdd]}
      />
      {onAdd && (
        <AnimatedPress
          accessibilityRole="button"
          accessibilityLabel={t('supply.nouvelleSignaler')}
          scaleDown={0.92}
          onPress={onAdd}
          style={styles.add}
        >
          <Icon name="add" size={30} color={T.card} />
        </AnimatedPress>
      )}
      <ConfirmSheet
        visible={bringing !== null}
        onClose={() => setBringing(null)}
        title={t('supply.marquerApporte')}
        message={bringing?.item_label_snapshot ?? ''}
        confirmLabel={t('supply.marquerApporte')}
        confirmColor={T.green}
        onConfirm={bring}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  search: { marginHorizontal: 16, marginTop: 10 },
  list: { paddingTop: 12 },
  belowAdd: { paddingBottom: 96 },
  add: {
    position: 'absolute',
    bottom: 20,
    end: 20,
    width: 60,
    height: 60,
    borderRadius: 30,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.blue,
    boxShadow: '0 4px 12px rgba(0,0,0,0.2)',
  },
});
