/*
 * Shows one member's clock-ins for one month and lets the direction justify an absence or cancel a
 * day. The route brings the member's id, name, avatar and role; the id and the chosen month drive
 * the load, whose days feed both the calendar grid and the list below it. A row's button puts its
 * day into state, which opens the matching sheet, and setting it back to null closes it. Both
 * actions are set up to reload the month, since the rate and figures depend on the days they
 * change.
 */
import { useLocalSearchParams } from 'expo-router';
import { useCallback, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { thisMonth } from '@/data/day';
import { justifyStaffAbsence } from '@/data/presence';
import type { StaffMonthDay } from '@/data/presenceDays';
import { deleteStaffDay } from '@/data/staffClock';
import { inWords } from '@/i18n/dates';
import { getSchoolId } from '@/session/useAuth';
import { F, R, T } from '@/theme/tokens';
import {
  Avatar,
  ConfirmSheet,
  EmptyState,
  FormSheet,
  Icon,
  LoadList,
  ProgressRing,
  RowTexts,
  ScreenHeader,
  SkeletonSec,
  StepBar,
  TextField,
  useLoad,
  useNow,
  useOneAction,
  useShownDay,
} from '@/ui';

import { fetchMonth, listedDays, rateColor, shiftMonth } from './clockedMonth';
import { MonthDayRow } from './parts/MonthDayRow';
import { MonthFigures } from './parts/MonthFigures';
import { MonthGrid } from './parts/MonthGrid';
import { MonthPicker } from './parts/MonthPicker';

/**
 * Each one is optional because a route can be opened without it, hence the defaults where they are
 * read.
 */
type Params = Partial<Record<'userId' | 'name' | 'avatar' | 'role', string>>;

/** A member's clock-ins of one month, and what the direction says about them. */
export function StaffPointageDetailScreen() {
  const { t } = useTranslation();
  // Without a name the header falls back to the general title, the hero shows a dash and the
  // avatar shows "?". The member is looked up by userId alone; the rest is only displayed.
  const { userId = '', name = '', avatar = '', role = '' } = useLocalSearchParams<Params>();
  // The present month, kept apart from the month on show: it is the upper limit for the forward
  // arrow and for the picker.
  const latest = useNow(thisMonth);
  const { shown: month, show, follow } = useShownDay(thisMonth);
  const [choosing, setChoosing] = useState(false);
  // A change of month or member loads anew; the actions below ask for the same load again through
  // load.reload.
  const load = useLoad(() => fetchMonth(getSchoolId(), userId, month), [userId, month]);
  const { data } = load;
  // Stays undefined until the month is loaded, so that a month still on its way is not taken for
  // one without clock-ins.
  const days = useMemo(() => data && listedDays(data.days), [data]);

  const [justified, setJustified] = useState<StaffMonthDay | null>(null);
  const [reason, setReason] = useState('');
  const [problem, setProblem] = useState<string | null>(null);
  // Refusals go to the problem state and are shown inside the sheet, where the typed reason is
  // still at hand for another try.
  const justification = useOneAction({ reload: load.reload, tell: setProblem });
  // Clears the last refusal and starts from the stored reason, so an existing justification is
  // edited rather than retyped. It uses only state setters, which React keeps stable, so the empty
  // dependency list is correct.
  const ask = useCallback((day: StaffMonthDay) => {
    setProblem(null);
    setReason(day.reason ?? '');
    setJustified(day);
  }, []);
  const closeReason = () => setJustified(null);
  // The text is compared as typed but sent trimmed, so "Maladie" with a space added counts as a
  // change. A day without a stored reason never matches, because the field holds a string even
  // when it is blank.
  const justify = (day: StaffMonthDay) =>
    justification.run('justify', () => justifyStaffAbsence(userId, day.date, reason.trim()), {
      unchanged: reason === day.reason && closeReason,
      success: t('pointageStaff.absenceJustifiee'),
      done: closeReason,
    });

  const [cancelled, setCancelled] = useState<StaffMonthDay | null>(null);
  // Skipped while the picker or a sheet is open. Otherwise the turn of a month could change the
  // days on show under a question about one of them.
  if (!choosing && !justified && !cancelled) follow();
  const cancellation = useOneAction({ reload: load.reload, reloadAlways: true });
  const cancel = ({ date }: StaffMonthDay) =>
    cancellation.run(
      'cancel',
      async () => {
        const answer = await deleteStaffDay(userId, date);
        // Closed before the answer is passed on, whether the deletion worked or not. A
        // justification differs: its sheet closes only on success.
        setCancelled(null);
        return answer;
      },
      { success: t('pointageStaff.pointageAnnule') },
    );

  // Label and target come from the same shifted month, so an arrow cannot announce one month and
  // open another. From March, step(-1) reads and opens February.
  const step = (by: 1 | -1) => {
    const target = shiftMonth(month, by);
    return { label: inWords(target, 'MMMM yyyy'), onPress: () => show(target) };
  };
  // The sheets are rendered even when no day is chosen, so null has to give an empty text.
  const longDay = (day: StaffMonthDay | null) => (day ? inWords(day.date, 'EEEE d MMMM') : '');
  // A rate of 87 fills the ring to 0.87 and reads "87%"; until the data is there the ring is empty
  // and grey, without a figure. The forward arrow is at its end once the month on show reaches the
  // present one. Rows may rely on days being set, since they are drawn from it.
  return (
    <View style={styles.screen}>
      <ScreenHeader title={name || t('pointageStaff.detailTitre')} />
      <LoadList
        load={load}
        data={days}
        keyExtractor={({ date }) => date}
        renderItem={({ item, index }) => (
          <MonthDayRow
            day={item}
            first={index === 0}
            last={index === days!.length - 1}
            onJustify={ask}
            onCancel={setCancelled}
          />
        )}
        skeleton={<SkeletonSec cells={6} />}
        empty={<EmptyState icon="calendar-outline" title={t('pointageStaff.aucunPointage')} />}
        // A failed load leaves the page to its error.
        ListHeaderComponent={
          load.error === null ? (
            <>
              <View style={styles.hero}>
                <Avatar
                  uri={avatar}
                  initials={initialsIn(name)}
                  size={56}
                  color={T.indigo}
                  borderRadius={18}
                />
                <RowTexts title={name || '—'} detail={role} size={18} />
                <ProgressRing
                  size={64}
                  strokeWidth={6}
                  icon="checkmark"
                  color={data ? rateColor(data.kpis.rate) : T.placeholder}
                  progress={data ? data.kpis.rate / 100 : 0}
                  value={data ? `${data.kpis.rate}%` : ''}
                  label={t('pointageStaff.presence')}
                />
              </View>
              <View style={styles.months}>
                <StepBar back={step(-1)} forward={step(1)} atEnd={month >= latest}>
                  <Pressable
                    accessibilityRole="button"
                    accessibilityHint={t('pointageStaff.choisirMois')}
                    hitSlop={12}
                    onPress={() => setChoosing(true)}
                    style={({ pressed }) => [styles.month, pressed && styles.pressed]}
                  >
                    <Text style={styles.monthName}>{inWords(month, 'MMMM yyyy')}</Text>
                    <Icon name="chevron-down" size={16} color={T.blue} />
                  </Pressable>
                </StepBar>
              </View>
              <MonthFigures figures={data?.kpis} />
              {data && (
                <>
                  <Text accessibilityRole="header" style={F.sectionTitle}>
                    {t('pointageStaff.calendrier')}
                  </Text>
                  <MonthGrid days={data.days} />
                  <Text accessibilityRole="header" style={F.sectionTitle}>
                    {t('pointageStaff.detailJours')}
                  </Text>
                </>
              )}
            </>
          ) : undefined
        }
      />
      <MonthPicker
        visible={choosing}
        onClose={() => setChoosing(false)}
        month={month}
        latest={latest}
        onMonth={(target) => {
          show(target);
          setChoosing(false);
        }}
      />
      <FormSheet
        visible={justified !== null}
        onClose={closeReason}
        title={t('pointageStaff.justifierTitre')}
        running={justification.running !== null}
        problem={problem}
        action={{
          label: t('common.save'),
          disabled: !reason.trim(),
          // Saving is disabled while the reason is blank or only spaces, which trimming would send
          // as an empty text. The check on the day is for the closed sheet, when there is none.
          onPress: () => justified && justify(justified),
        }}
      >
        <Text style={styles.day}>{longDay(justified)}</Text>
        <TextField
          title={t('pointageStaff.motifAbsence')}
          placeholder={t('pointageStaff.motifAbsence')}
          multiline
          value={reason}
          onChangeText={setReason}
        />
      </FormSheet>
      <ConfirmSheet
        visible={cancelled !== null}
        onClose={() => setCancelled(null)}
        title={t('pointageStaff.annulerTitre')}
        message={`${t('pointageStaff.annulerMsg')}\n${longDay(cancelled)}`}
        confirmLabel={t('pointageStaff.annulerConfirm')}
        loading={cancellation.running !== null}
        onConfirm={() => cancelled && cancel(cancelled)}
      />
    </View>
  );
}

/** "Mme Salma Berrada" → "SB". */
const initialsIn = (name: string) =>
  name
    .replace(/^(Mr|Mme) /, '')
    .split(/\s+/)
    .slice(0, 2)
    .map((word) => word.charAt(0).toUpperCase())
    .join('') || '?';

/**
 * The capitalize transform raises the first letter of every word, so "lundi 3 mars" is shown as
 * "Lundi 3 Mars" without touching the text itself.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  hero: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    marginHorizontal: 16,
    padding: 14,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  months: { marginHorizontal: 16, marginVertical: 8 },
  month: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  pressed: { opacity: 0.5 },
  monthName: { fontSize: 17, fontWeight: '600', textTransform: 'capitalize', color: T.label },
  day: { fontSize: 16, textTransform: 'capitalize', color: T.secondary },
});
