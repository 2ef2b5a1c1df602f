/*
 * Shows the invoices to remind about and takes a reminder from selection to sending. One load
 * feeds the summary, the filtered list and the selection. A reminder starts either from a single
 * invoice's sheet or from the selection by way of the channel sheet; both end in `write`, which
 * fills `reminder` and thereby hands the composer its channel, invoices and text. After sending,
 * the sheets close and the list loads again.
 */
import { useCallback, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { fetchInvoicesToRemind, type OverdueInvoice } from '@/data/invoices';
import { getSchoolId } from '@/session/useAuth';
import { ink, R, T } from '@/theme/tokens';
import {
  BottomSheet,
  Button,
  Cell,
  EmptyState,
  Figure,
  LoadList,
  Pills,
  ScreenHeader,
  SearchField,
  SkeletonKpiRow,
  SkeletonSec,
  useLoad,
  useOpen,
} from '@/ui';

import { formatAmount } from './amounts';
import {
  type Delay,
  DELAYS,
  familiesOf,
  filterOverdue,
  overdueColor,
  readersOf,
  reminderText,
  totalDue,
} from './overdue';
import { OverdueCard } from './parts/OverdueCard';
import { OverdueSheet } from './parts/OverdueSheet';
import { type Reminder, ReminderComposer } from './parts/ReminderComposer';
import type { WrittenChannel } from './sendReminders';

/** Invoices past their day, and reminders to their families. */
export function FacturationRelancesScreen() {
  const { t } = useTranslation();
  const openScreen = useOpen();
  const [query, setQuery] = useState('');
  // Null means no limit on the delay and is shown as the 'all' pill.
  const [delay, setDelay] = useState<Delay | null>(null);
  // Holds ids rather than invoices, so a reload can replace the invoices without losing the
  // selection.
  const [selected, setSelected] = useState<ReadonlySet<string>>(new Set());
  const [opened, setOpened] = useState<OverdueInvoice | null>(null);
  const [choosing, setChoosing] = useState(false);
  // Null while nothing is being written. The invoices and the text are fixed when the reminder
  // starts, so a reload meanwhile leaves them alone; a text change after closing stays null
  // instead of bringing back half a reminder.
  const [reminder, setReminder] = useState<Reminder | null>(null);
  const load = useLoad(async () => fetchInvoicesToRemind(getSchoolId()), []);

  // Without the memo the fallback would be a new array on each render before data arrives, and the
  // filter below would run again each time.
  const all = useMemo(() => load.data ?? [], [load.data]);
  // Search and delay narrow the visible rows alone. Summary, selection and the bulk reminder work
  // on `all`, so a selected invoice stays selected, and is written to, while a filter hides it.
  const shown = useMemo(() => filterOverdue(all, delay, query), [all, delay, query]);
  // Paid meanwhile, an invoice is no longer in the list.
  const chosen = all.filter(({ id }) => selected.has(id));

  // The updater form needs no outside state, so the callback keeps its identity and the cards get
  // the same function on each render.
  const toggle = useCallback(
    (id: string) =>
      setSelected((now) => {
        // React compares by reference, so changing the old set in place would not render anew.
        // `delete` returns false for an absent id, which makes one call both the test and the
        // removal: toggling 'a' turns {a, b} into {b}, and toggling it again adds it back.
        const next = new Set(now);
        if (!next.delete(id)) next.add(id);
        return next;
      }),
    [],
  );
  const pay = useCallback(
    (invoiceId: string) => openScreen({ pathname: '/facturation-paiement', params: { invoiceId } }),
    [openScreen],
  );
  // Starts a reminder for one invoice or many; the first text is made for the readers the channel
  // reaches. It leaves the channel sheet open, so closing the composer unsent returns to the
  // choice of channel.
  const write = (channel: WrittenChannel, invoices: OverdueInvoice[]) =>
    setReminder({ channel, invoices, text: reminderText(readersOf(channel, invoices), t) });

  // `load.data && shown` keeps missing data missing, where `shown` alone would pass for an empty
  // list. `extraData` makes the rows render when nothing but the selection changed. The header
  // depends on `all`, so the search field stays in reach when a filter leaves no row. Its first
  // button selects everything unless everything is selected already: with 3 of 5 chosen a press
  // gives 5, and the next one none.
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('home.relances')} />
      <LoadList
        load={load}
        data={load.data && shown}
        extraData={selected}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => (
          <OverdueCard
            invoice={item}
            selected={selected.has(item.id)}
            onToggle={toggle}
            onOpen={setOpened}
            onPay={pay}
          />
        )}
        ListHeaderComponent={
          all.length > 0 ? (
            <View style={styles.head}>
              <SearchField
                placeholder={t('common.search')}
                value={query}
                onChangeText={setQuery}
                boxStyle={styles.inset}
              />
              <Summary invoices={all} />
              <Delays chosen={delay} onChoose={setDelay} />
              <View style={[styles.inset, styles.selection]}>
                <Button
                  icon={chosen.length === all.length ? 'checkbox' : 'square-outline'}
                  color={T.card}
                  textColor={T.blue}
                  label={
                    chosen.length > 0
                      ? t('reminders.selected', { count: chosen.length })
                      : t('common.all')
                  }
                  onPress={() =>
                    setSelected(
                      new Set(chosen.length === all.length ? [] : all.map(({ id }) => id)),
                    )
                  }
                  style={styles.half}
                />
                <Button
                  icon="send"
                  label={t('home.relancerTous')}
                  disabled={chosen.length === 0}
                  onPress={() => setChoosing(true)}
                  style={styles.half}
                />
              </View>
            </View>
          ) : undefined
        }
        skeleton={
          <>
            <SkeletonKpiRow />
            <SkeletonSec cells={4} />
          </>
        }
        empty={
          all.length === 0 ? (
            <EmptyState
              icon="checkmark-circle-outline"
              iconColor={T.green}
              title={t('home.aucuneRelance')}
              subtitle={t('home.toutAJour')}
            />
          ) : (
            <EmptyState icon="search-outline" title={t('common.empty')} />
          )
        }
      />
      <OverdueSheet invoice={opened} onClose={() => setOpened(null)} onWrite={write} />
      <BottomSheet
        visible={choosing}
        onClose={() => setChoosing(false)}
        title={`${t('home.relancerTous')} (${chosen.length})`}
      >
        <ChannelChoice onChoose={(channel) => write(channel, chosen)} />
      </BottomSheet>
      <ReminderComposer
        reminder={reminder}
        onText={(text) => setReminder((now) => now && { ...now, text })}
        onClose={() => setReminder(null)}
        onSent={(reminded) => {
          // The next press goes on with the next family.
          if (reminder?.channel === 'whatsapp') {
            // With a, b and c selected and a reminded, b and c remain. For the other channels the
            // selection is left as it was.
            setSelected((now) => new Set([...now].filter((id) => !reminded.includes(id))));
          }
          setReminder(null);
          setChoosing(false);
          load.reload();
        }}
      />
    </View>
  );
}

/**
 * Counts over the invoices it is given, which are the unfiltered ones. Families are counted
 * through familiesOf, not taken from the number of invoices.
 */
function Summary({ invoices }: { invoices: readonly OverdueInvoice[] }) {
  const { t } = useTranslation();
  return (
    <View style={[styles.inset, styles.summary]}>
      <View style={styles.figures}>
        <Figure value={invoices.length} label={t('home.facturesEnRetard')} color={T.orange} />
        <Figure
          value={formatAmount(totalDue(invoices))}
          label={`${t('home.totalImpayes')} (MAD)`}
          color={T.red}
        />
      </View>
      <Text style={styles.families}>
        {t('home.famillesConcernees', { count: familiesOf(invoices).size })}
      </Text>
    </View>
  );
}

type DelaysProps = { chosen: Delay | null; onChoose: (delay: Delay | null) => void };

/**
 * Adds an 'all' pill to those made from DELAYS and translates it to null on the way out. Pressing
 * the pill that is already chosen also gives null, so a second press lifts the filter.
 * Object.entries types its keys as plain strings, hence the cast back to Delay.
 */
function Delays({ chosen, onChoose }: DelaysProps) {
  const { t } = useTranslation();
  return (
    <Pills
      scrollable
      filled
      items={[
        { id: 'all' as const, label: t('common.all') },
        ...Object.entries(DELAYS).map(([id, { label, from }]) => ({
          id: id as Delay,
          label: t(label),
          color: overdueColor(from),
        })),
      ]}
      selected={chosen ?? 'all'}
      onChange={(id) => onChoose(id === 'all' || id === chosen ? null : id)}
    />
  );
}

/**
 * Reports the channel and nothing more; closing the sheet is left to the screen.
 */
function ChannelChoice({ onChoose }: { onChoose: (channel: WrittenChannel) => void }) {
  const { t } = useTranslation();
  return (
    <>
      <Text style={styles.hint}>{t('reminders.bulkHint')}</Text>
      <Cell
        icon="logo-whatsapp"
        iconColor={T.green}
        title="WhatsApp"
        subtitle={t('reminders.waBulkHint')}
        onPress={() => onChoose('whatsapp')}
      />
      <Cell
        icon="chatbubble-outline"
        iconColor={T.blue}
        title="SMS"
        subtitle={t('reminders.smsBulkHint')}
        onPress={() => onChoose('sms')}
      />
      <Cell
        last
        icon="notifications-outline"
        iconColor={T.purple}
        title={t('relances.notificationInApp')}
        subtitle={t('reminders.pushBulkHint')}
        onPress={() => onChoose('push')}
      />
    </>
  );
}

/**
 * `inset` sits on the single parts of the header instead of on `head`, so the scrolling pills can
 * run across the full width.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  head: { gap: 12, marginBottom: 16 },
  inset: { marginHorizontal: 16 },
  summary: { gap: 10, padding: 12, borderRadius: R.card, backgroundColor: T.card },
  figures: { flexDirection: 'row', gap: 8 },
  families: { fontSize: 13, textAlign: 'center', color: ink(T.placeholder) },
  selection: { flexDirection: 'row', gap: 8 },
  half: { flex: 1 },
  hint: { marginBottom: 8, fontSize: 14, lineHeight: 20, color: ink(T.placeholder) },
});
