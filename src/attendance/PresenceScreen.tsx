/*
 * Shows a school year of one child or staff member as key figures, an overview and a list of days,
 * and takes the reason for an absence. The route decides whose year it is, and `fetchPresence`
 * brings both kinds to one shape, so that the rest of the screen rarely asks which it has.
 * Pressing an absent day puts it into `asked`, which opens the `ReasonSheet`; saving goes through
 * `justify`, which writes and then reloads the list and the figures together.
 */
import { useLocalSearchParams } from 'expo-router';
import { memo, useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { justifyAbsence } from '@/data/attendance';
import { fetchChildPresence, fetchStaffPresence, justifyStaffAbsence } from '@/data/presence';
import type { PresenceDay, PresenceKpis } from '@/data/presenceDays';
import { mapped } from '@/data/result';
import { inHours, inWordsFirst } from '@/i18n/dates';
import { leftToRight } from '@/i18n/leftToRight';
import { getSchoolId } from '@/session/useAuth';
import { F, ink, R, T } from '@/theme/tokens';
import {
  CardRow,
  EmptyState,
  Figure,
  Icon,
  LoadList,
  ScreenHeader,
  showToast,
  SkeletonBox,
  SkeletonSec,
  useLoad,
} from '@/ui';

import { lookOf } from './parts/presenceDay';
import { ReasonSheet } from './parts/ReasonSheet';
import { YearOverview } from './parts/YearOverview';

const DAY = 'EEE d MMM';

/**
 * The two sources name the person differently, as `member` or `student`. Each is replaced by a
 * plain `name`, and the remaining fields pass through unchanged.
 */
const fetchPresence = (ofStaff: boolean, id: string) =>
  ofStaff
    ? mapped(fetchStaffPresence(getSchoolId(), id), ({ member, ...year }) => ({
        ...year,
        name: member.name,
      }))
    : mapped(fetchChildPresence(getSchoolId(), id), ({ student, ...year }) => ({
        ...year,
        name: student.name,
      }));

/** A child's school year day by day, or a member's own: who came when, and why not. */
export function PresenceScreen() {
  const { t } = useTranslation();
  const { mode, id, studentId } =
    useLocalSearchParams<Record<'mode' | 'id' | 'studentId', string>>();
  const ofStaff = mode === 'staff';
  // Routes may name the person by either parameter; `id` wins when both are given, and with
  // neither the person is an empty string.
  const person = id ?? studentId ?? '';
  // Both values are dependencies, since the same id could stand for a child or a member of staff.
  const load = useLoad(async () => fetchPresence(ofStaff, person), [ofStaff, person]);
  const { data } = load;

  // The day stays here after closing, with just `open` set to false, so the sheet keeps its
  // content while it goes away. Undefined means that nothing has been asked yet.
  const [asked, setAsked] = useState<{ day: PresenceDay; turn: number; open: boolean }>();
  // `turn` grows with each question and serves as the sheet's key: asking about 4 January twice
  // gives turns 1 and 2, hence a new sheet that starts from the stored reason instead of the text
  // left in the former one. The updater form needs no dependencies, so the callback keeps its
  // identity and the memoised rows are spared.
  const ask = useCallback(
    (day: PresenceDay) =>
      setAsked((before) => ({ day, turn: (before?.turn ?? 0) + 1, open: true })),
    [],
  );
  const close = () => setAsked((now) => now && { ...now, open: false });

  // The answer goes back to the sheet, which stays open after a failure so that the reason can be
  // sent again. Closing and the toast are kept for success.
  async function justify(date: string, reason: string) {
    // Both functions take the same arguments in the same order, so just the function is chosen
    // here.
    const answer = await (ofStaff ? justifyStaffAbsence : justifyAbsence)(person, date, reason);
    if (answer.error === null) {
      close();
      showToast(t('journal.enregistre'));
    }
    // Also after a refusal: the child has come since.
    load.reload();
    return answer;
  }

  return (
    <View style={styles.screen}>
      <ScreenHeader title={data?.name || t('presence.title')} />
      <LoadList
        load={load}
        data={data?.days}
        keyExtractor={({ date }) => date}
        renderItem={({ item, index }) => (
          <DayRow
            day={item}
            first={index === 0}
            last={index === data!.days.length - 1}
            onAsk={ask}
          />
        )}
        skeleton={
          <>
            <SkeletonBox width="auto" height={158} borderRadius={R.card} style={styles.bone} />
            <SkeletonSec cells={6} />
          </>
        }
        empty={<EmptyState icon="calendar-outline" title={t('presence.aucunJour')} />}
        // A failed load leaves the page to its error.
        ListHeaderComponent={
          load.error === null ? (
            <>
              <KeyFigures figures={data?.kpis} ofStaff={ofStaff} />
              {!!data?.days.length && (
                <>
                  <Text accessibilityRole="header" style={F.sectionTitle}>
                    {t('presence.apercuAnnee')}
                  </Text>
                  <View style={styles.year}>
                    <YearOverview days={data.days} />
                  </View>
                  <Text accessibilityRole="header" style={F.sectionTitle}>
                    {t('presence.title')}
                  </Text>
                </>
              )}
            </>
          ) : undefined
        }
      />
      {asked && (
        <ReasonSheet
          key={asked.turn}
          visible={asked.open}
          onClose={close}
          day={inWordsFirst(asked.day.date, DAY)}
          stored={asked.day.reason}
          onSave={(reason) => justify(asked.day.date, reason)}
        />
      )}
    </View>
  );
}

type KeyFiguresProps = { figures: PresenceKpis | undefined; ofStaff: boolean };

/**
 * Renders in all phases of a load: `figures` is undefined until there is data, and that undefined
 * is passed on to `Figure`, apart from the dash for a value that is known to be missing. The last
 * box of the middle row depends on the person: late days for staff, the average duration for a
 * child.
 */
function KeyFigures({ figures, ofStaff }: KeyFiguresProps) {
  const { t } = useTranslation();
  // Without figures the result is undefined; with figures, null becomes a dash and "08:10" stays
  // as it is.
  const orNone = (value: string | null | undefined) => figures && (value ?? '—');
  // Compared with null further down and not tested for truth, so an average of 0 minutes would
  // still be written as a duration.
  const length = figures?.avgDurationMin ?? null;
  return (
    <View style={styles.figures}>
      <View style={styles.pair}>
        <Figure
          value={figures && `${figures.rate}%`}
          label={t('presence.tauxPresence')}
          color={T.green}
        />
        <Figure value={figures?.present} label={t('presence.joursPresents')} color={T.blue} />
      </View>
      <View style={styles.pair}>
        <Figure
          value={
            <>
              {figures?.absent}
              {!!figures?.justified && (
                <Text style={styles.justified}>
                  {`  ·  ${t('presence.justifieesCount', { count: figures.justified })}`}
                </Text>
              )}
            </>
          }
          label={t('presence.absences')}
          color={T.red}
        />
        {ofStaff ? (
          <Figure value={figures?.late} label={t('presence.retards')} color={T.orange} />
        ) : (
          <Figure
            value={orNone(length === null ? null : inHours(length))}
            label={t('presence.dureeMoyenne')}
            color={T.purple}
          />
        )}
      </View>
      <View style={styles.pair}>
        <Figure
          value={orNone(figures?.avgArrival)}
          label={t('presence.arriveeMoyenne')}
          color={T.teal}
        />
        <Figure
          value={orNone(figures?.avgDeparture)}
          label={t('presence.departMoyen')}
          color={T.orange}
        />
      </View>
    </View>
  );
}

/**
 * `first` and `last` tell the row its place in the card; a list with one day has both set.
 */
type RowProps = {
  day: PresenceDay;
  first: boolean;
  last: boolean;
  onAsk: (day: PresenceDay) => void;
};

/**
 * The memo pays off because `onAsk` is stable and the day objects stay the same between loads:
 * opening or closing the sheet renders the screen again, but need not render the rows.
 */
const DayRow = memo(function DayRow({ day, first, last, onAsk }: RowProps) {
  const { t } = useTranslation();
  const { date, status, reason, check_in, check_out } = day;
  // The plain colour fills the dot, while the label uses its `ink` variant.
  const { label, color } = lookOf(status);
  // Both kinds of absence can be pressed, so a reason already given can be changed too. For other
  // states `onPress` is undefined and the pencil is left out, which keeps the reason sheet out of
  // reach for a child who came.
  const away = status === 'absent' || status === 'absent_justified';
  return (
    <CardRow first={first} last={last} onPress={away ? () => onAsk(day) : undefined}>
      <View style={[styles.dot, { backgroundColor: color }]} />
      <View style={styles.texts}>
        <Text style={styles.date}>{inWordsFirst(date, DAY)}</Text>
        <Text style={styles.reason}>
          <Text style={{ color: ink(color) }}>{t(label)}</Text>
          {reason && ` · ${reason}`}
        </Text>
      </View>
      {(check_in || check_out) && (
        <Text style={styles.times}>{leftToRight(`${check_in ?? '—'} → ${check_out ?? '—'}`)}</Text>
      )}
      {away && <Icon name="pencil-outline" size={18} color={T.blue} />}
    </CardRow>
  );
});

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  figures: { gap: 8, marginHorizontal: 16 },
  pair: { flexDirection: 'row', gap: 8 },
  justified: { fontSize: 12, fontWeight: '500', color: ink(T.placeholder) },
  bone: { margin: 16 },
  year: {
    marginHorizontal: 16,
    borderRadius: R.card,
    overflow: 'hidden',
    backgroundColor: T.card,
  },
  dot: { width: 10, height: 10, borderRadius: 5 },
  texts: { flex: 1, gap: 2 },
  date: { fontSize: 16, color: T.label },
  reason: { fontSize: 13, color: ink(T.placeholder) },
  times: { fontSize: 14, fontVariant: ['tabular-nums'], color: T.secondary },
});
