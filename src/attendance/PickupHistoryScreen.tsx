/*
 * Lists the school's hand-overs since the start of a chosen period, for looking up who collected
 * whom. The selected pill is the only input: changing it runs the load again with a new start
 * date, and the list draws its rows, skeleton or empty state from that load. Each row takes its
 * label, colour and icon from the method by which the person was checked.
 */
import { format, parseISO } from 'date-fns';
import { memo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { getPickupHistoryForSchool } from '@/data/pickups';
import { caught } from '@/data/result';
import { inWords } from '@/i18n/dates';
import { journalLabel } from '@/journal/vocabulary';
import { getSchoolId } from '@/session/useAuth';
import { ink, R, T } from '@/theme/tokens';
import {
  EmptyState,
  IconTile,
  LoadList,
  nameOf,
  Pills,
  ScreenHeader,
  SkeletonCell,
  useLoad,
} from '@/ui';

import { METHODS, type Period, PERIODS, periodStart } from './pickupHistory';

/**
 * Taken from what the query returns, so a change to its columns shows up as a type error in the
 * row.
 */
type HandOver = Awaited<ReturnType<typeof getPickupHistoryForSchool>>[number];

/** Who collected which child, and how that was checked. */
export function PickupHistoryScreen() {
  const { t } = useTranslation();
  const [period, setPeriod] = useState<Period>('today');
  // `periodStart` is called inside the load, not while rendering, so each reload works out the
  // start date afresh. The period must stay in the dependencies, or the pills would change
  // nothing.
  const load = useLoad(
    async () => caught(getPickupHistoryForSchool(getSchoolId(), { dateFrom: periodStart(period) })),
    [period],
  );
  // The pills follow the order of the entries in `PERIODS`. `Object.entries` widens their keys to
  // plain strings, which is why the id is cast back to `Period`.
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('pickup.historyTitle')} />
      <View style={styles.periods}>
        <Pills
          scrollable
          filled
          items={Object.entries(PERIODS).map(([id, { label }]) => ({
            id: id as Period,
            label: t(label),
          }))}
          selected={period}
          onChange={setPeriod}
        />
      </View>
      <LoadList
        load={load}
        data={load.data}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => <HandOverRow handOver={item} />}
        skeleton={[0, 1, 2, 3, 4].map((index) => (
          <SkeletonCell key={index} hasAvatar last={index === 4} />
        ))}
        empty={<EmptyState icon="time-outline" title={t('pickup.noHistory')} />}
        contentContainerStyle={styles.list}
      />
    </View>
  );
}

/**
 * With `memo`, a row whose `handOver` is still the same object is not drawn again when the screen
 * renders.
 */
const HandOverRow = memo(function HandOverRow({ handOver }: { handOver: HandOver }) {
  const { t } = useTranslation();
  const { student, picked_up_by, relation, method, picked_up_at } = handOver;
  // The cast silences the type check, so every stored method needs an entry in `METHODS`; taking
  // fields from a missing one would throw.
  const { label, color, icon } = METHODS[method as keyof typeof METHODS];
  // For `parent_direct` the column holds a word of the journal's vocabulary, which needs
  // translating; otherwise it is a name, shown as it stands. A relation follows in brackets, as in
  // 'Karim Idrissi (oncle)'.
  const person = method === 'parent_direct' ? journalLabel.pickupBy(picked_up_by, t) : picked_up_by;
  // Shown in the device's time zone: '2027-01-04T08:00:00Z' reads 09:00 on a phone one hour ahead
  // of UTC.
  const date = parseISO(picked_up_at);
  return (
    <View style={styles.row}>
      <IconTile icon={icon} color={color} size={44} round />
      <View style={styles.texts}>
        <Text style={styles.name}>{nameOf(student)}</Text>
        <Text style={styles.person}>{relation ? `${person} (${relation})` : person}</Text>
        <Text style={[styles.method, { color: ink(color) }]}>{t(label)}</Text>
      </View>
      <View style={styles.when}>
        <Text style={styles.time}>{format(date, 'HH:mm')}</Text>
        <Text style={styles.day}>{inWords(date, 'dd MMM')}</Text>
      </View>
    </View>
  );
});

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  periods: { paddingTop: 16 },
  list: { paddingHorizontal: 16 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 76,
    marginBottom: 8,
    padding: 12,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  texts: { flex: 1, gap: 2 },
  name: { fontSize: 16, fontWeight: '600', color: T.label },
  person: { fontSize: 14, color: T.secondary },
  method: { fontSize: 12, fontWeight: '600' },
  when: { alignItems: 'flex-end', gap: 2 },
  time: { fontSize: 16, fontWeight: '600', fontVariant: ['tabular-nums'], color: T.label },
  day: { fontSize: 13, color: ink(T.placeholder) },
});
