import { useRouter } from 'expo-router';
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { select, selectedKid, setKids, setTodayStatus, useParentKids } from '@/children/parentKids';
import type { ContractOfChild } from '@/data/contracts';
import { localDay } from '@/data/day';
import { inLine } from '@/i18n/leftToRight';
import { buildDaySummary } from '@/journal/daySummary';
import { useAuth } from '@/session/useAuth';
import { F, R, T } from '@/theme/tokens';
import {
  Button,
  EmptyState,
  LoadList,
  SkeletonBox,
  SkeletonRingsRow,
  SkeletonSec,
  useLoad,
  useNow,
  useSchoolBrand,
  useOpen,
  withRest,
} from '@/ui';

import { ChildrenToday } from './ChildrenToday';
import { InvoicesSheet } from './InvoicesSheet';
import { fetchParentDay, type ParentDay } from './parentDay';
import { feedCards } from './parentFeed';
import { ParentFeedCard } from './ParentFeedCard';
import { ParentHeader } from './ParentHeader';
import { type InvoiceList, invoicePage, toDoItems } from './parentToDo';
import { ParentPopups } from './ParentPopups';
import { ReminderTicker } from './ReminderTicker';
import { StoryRings } from './StoryRings';
import { useChildrenMoments } from './useChildrenMoments';
import { useContractPopup } from './useContractPopup';

/** The family's day. The parent's other screens learn from it who the children are. */
function useParentDay() {
  const { t } = useTranslation();
  const family = useAuth(({ profile }) => profile?.family_id ?? null);
  // Stands among the load's dependencies, so that a change of date leads to a new fetch.
  const today = useNow(localDay);
  // The day last shown, which fetchParentDay can ask for through a function and so reads as it is
  // at that moment. It is a ref because changing it must neither draw the page again nor start
  // another load.
  const shown = useRef<ParentDay>(undefined);
  const load = useLoad(() => fetchParentDay(family, today, () => shown.current), [family, today]);
  const { data } = load;
  // Written in an effect, since refs shouldn't be changed while React renders.
  useEffect(() => {
    shown.current = data;
  }, [data]);

  // Maps each child's id to the summary of that child's day. The memo also keeps the object the
  // same between renders; otherwise the effect below would write to the store after every one of
  // them.
  const summaries = useMemo(() => {
    if (!data) return {};
    const { children, records, attendance, absentIds } = data;
    return Object.fromEntries(
      children.map(({ id }) => [id, buildDaySummary(id, records, attendance, absentIds, t)]),
    );
  }, [data, t]);
  // Without data or a family the store is left as it stands. Only the status of each summary is
  // published, as { childId: status }. Children and statuses come from the same load, since
  // summaries is built from data.
  useEffect(() => {
    if (!data || !family) return;
    setKids(family, data.children);
    setTodayStatus(
      Object.fromEntries(Object.entries(summaries).map(([id, { status }]) => [id, status])),
    );
  }, [data, family, summaries]);
  return { load, summaries };
}

/** What a parent opens every day: how the children are, what is to be done, what has happened. */
export function ParentHome() {
  const { t } = useTranslation();
  const { top } = useSafeAreaInsets();
  const router = useRouter();
  const openScreen = useOpen();
  const { load, summaries } = useParentDay();
  const day = load.data;
  const moments = useChildrenMoments();
  const contract = useContractPopup(day?.contracts);
  const school = useSchoolBrand();
  const messaging = useAuth(({ disabledModules }) => !disabledModules.includes('messagerie'));
  // With messaging disabled the feed is built from the records alone. Before the first load day is
  // undefined, and so is cards.
  const cards = useMemo(
    () => day && feedCards(day.records, messaging ? day.announcements : []),
    [day, messaging],
  );

  // Kept stable because it is a prop of the memoised ParentFeedCard: a new function at each render
  // would make the cards draw again.
  const openRecord = useCallback(
    (id: string) => openScreen({ pathname: '/journal-detail', params: { id } }),
    [openScreen],
  );
  // A reply travels as the string '1' among the route's parameters and is left out altogether
  // otherwise.
  const openAnnouncement = useCallback(
    (id: string, reply = false) =>
      openScreen({ pathname: '/annonce-detail', params: reply ? { id, reply: '1' } : { id } }),
    [openScreen],
  );
  // The route carries no child, so the choice has to be put into the store before the tab is
  // opened.
  const openProfile = (childId: string) => {
    select(childId);
    router.navigate('/(tabs)/enfants');
  };
  // Leads straight to the invoice of the child's enrolment if there is one, the first if there are
  // several, and otherwise to the invoices page for that child.
  const openPendingInvoice = (studentId: string) => {
    const pending = day?.billing.enrolments.find(({ student_id }) => student_id === studentId);
    openScreen(
      pending
        ? invoicePage(pending.invoice_id)
        : { pathname: '/parent-factures', params: { studentId } },
    );
  };

  // The header is drawn even without a day, with 0 unread and billing taken as visible. In
  // renderItem, day! holds because cards is made only from a loaded day: without one there are no
  // items to draw.
  return (
    <View style={[styles.screen, { paddingTop: top }]}>
      <LoadList
        load={withRest(load, moments, moments.school)}
        data={cards}
        keyExtractor={({ id }) => id}
        contentContainerStyle={styles.content}
        ListHeaderComponent={
          <>
            <ParentHeader unread={day?.unread ?? 0} billingVisible={day?.billing.visible ?? true} />
            {day && (
              <>
                {day.children.length > 0 ? (
                  <>
                    <StoryRings kids={day.children} moments={moments} onOpenProfile={openProfile} />
                    <ChildrenToday
                      kids={day.children}
                      summaries={summaries}
                      moments={moments}
                      billingVisible={day.billing.visible}
                      onPay={openPendingInvoice}
                      onOpenRecord={openRecord}
                      onOpenProfile={openProfile}
                    />
                  </>
                ) : (
                  <Button
                    icon="person-add-outline"
                    label={t('home.inscrireEnfant')}
                    onPress={() =>
                      openScreen({ pathname: '/inscription', params: { mode: 'parent' } })
                    }
                    style={styles.enrol}
                  />
                )}
                <ToDo day={day} onShowContract={contract.show} />
                <Text accessibilityRole="header" style={F.sectionTitle}>
                  {inLine(
                    t('home.todayActivities', { count: day.records.length }),
                    messaging &&
                      day.announcements.length > 0 &&
                      t('home.nAnnonces', { count: day.announcements.length }),
                  )}
                </Text>
              </>
            )}
          </>
        }
        renderItem={({ item }) => (
          <ParentFeedCard
            card={item}
            kids={day!.children}
            school={school}
            onOpenRecord={openRecord}
            onOpenAnnouncement={openAnnouncement}
          />
        )}
        skeleton={
          <>
            <SkeletonRingsRow count={3} size={66} />
            <View style={styles.bones}>
              <SkeletonBox height={44} borderRadius={22} />
            </View>
            <SkeletonSec cells={4} />
          </>
        }
        empty={<NothingYet />}
      />
      <ParentPopups day={day} contract={contract} reload={load.reload} />
    </View>
  );
}

type ToDoProps = { day: ParentDay; onShowContract: (contract: ContractOfChild) => void };

/** What waits for the parent, and the invoices behind one line of it. */
function ToDo({ day, onShowContract }: ToDoProps) {
  const { t } = useTranslation();
  const openScreen = useOpen();
  const [invoices, setInvoices] = useState<InvoiceList | null>(null);
  const items = toDoItems(day, t, {
    open: openScreen,
    list: setInvoices,
    showContract: (index) => onShowContract(day.contracts[index]!),
  });
  return (
    <View style={styles.toDo}>
      <ReminderTicker items={items} />
      <InvoicesSheet
        list={invoices}
        billing={day.billing}
        onClose={() => setInvoices(null)}
        onOpen={(invoiceId) => openScreen(invoicePage(invoiceId))}
      />
    </View>
  );
}

/**
 * With several children the text speaks of the family. With one it ends in the child's first name,
 * and without a selected child there is no subtitle.
 */
function NothingYet() {
  const { t } = useTranslation();
  const several = useParentKids(({ kids }) => kids.length > 1);
  const child = useParentKids(selectedKid);
  return (
    <View style={styles.nothing}>
      <EmptyState
        icon="sunny-outline"
        iconColor={T.yellow}
        title={t('common.noData')}
        subtitle={
          several
            ? t('home.pasEncoreActivitesFamille')
            : child && `${t('home.pasEncoreActivites')} ${child.first_name}`
        }
      />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  content: { paddingTop: 8, paddingBottom: 40 },
  enrol: { marginHorizontal: 16, marginTop: 12 },
  toDo: { marginTop: 10 },
  bones: { gap: 8, marginHorizontal: 16, marginTop: 8, marginBottom: 24 },
  nothing: { marginHorizontal: 16, borderRadius: R.card, backgroundColor: T.card },
});
