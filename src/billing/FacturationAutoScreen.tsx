/*
 * Lets the direction pick a month, simulate its invoices or generate them, and look through past
 * runs. Both buttons call `generate`, which differs only by its `dryRun` flag; a real run has to
 * pass the confirmation first. A finished run and a past one opened from the list both land in
 * `result`, and `ResultSheet` shows whichever is there. The month, the open question and the
 * running action are tied together, so that the month asked about is the month invoiced.
 */
import { addMonths, format, parseISO } from 'date-fns';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import {
  autoGenerateInvoices,
  type AutoInvoiceResult,
  fetchAutoInvoiceRuns,
} from '@/data/autoInvoices';
import { thisMonth } from '@/data/day';
import { leftToRight } from '@/i18n/leftToRight';
import { getSchoolId, getUserId } from '@/session/useAuth';
import { ink, R, T } from '@/theme/tokens';
import {
  BottomSheet,
  Button,
  ConfirmSheet,
  EmptyState,
  LoadList,
  ScreenHeader,
  SkeletonBox,
  StepBar,
  useLoad,
  useOneAction,
  useShownDay,
} from '@/ui';

import { mad } from './amounts';
import { Fact } from './parts/Fact';
import { RunCard } from './parts/RunCard';
import { runErrorText } from './runError';

/**
 * A bare month parses as its first day, so no step can skip a short month: "2027-01" and -1 give
 * "2026-12".
 */
const stepMonth = (period: string, months: number) =>
  format(addMonths(parseISO(period), months), 'yyyy-MM');

/** The direction invoices a month for every child at once, or tries what that would make. */
export function FacturationAutoScreen() {
  const { t } = useTranslation();
  const { shown: period, show, follow } = useShownDay(thisMonth);
  const [asking, setAsking] = useState(false);
  // Null means that the result sheet is closed; there is no separate flag to keep in step.
  const [result, setResult] = useState<AutoInvoiceResult | null>(null);
  const runs = useLoad(async () => fetchAutoInvoiceRuns(getSchoolId()), []);
  // Also after an error: a run whose answer got lost has made its invoices.
  const { running, run } = useOneAction({ reload: runs.reload, reloadAlways: true });

  // Held back while the question is open or a run is going: the month must not move between what
  // was confirmed and what is sent.
  if (!asking && running === null) follow();

  // The name given to `run` comes back as `running`: it puts the spinner on the pressed button and
  // disables the other, so a simulation and a real run cannot be started side by side. `stores` is
  // false for a simulation, which only tries the figures.
  const generate = (dryRun: boolean) =>
    run(
      dryRun ? 'simulate' : 'generate',
      () => autoGenerateInvoices(getSchoolId(), period, dryRun, getUserId()),
      { done: setResult, stores: !dryRun },
    );

  // The label is the month the step leads to, not the one on show. Neither direction has a limit
  // here, so future months can be chosen too.
  const step = (months: 1 | -1) => {
    const month = stepMonth(period, months);
    return { label: month, onPress: () => show(month) };
  };

  // The buttons and the month are part of the list header and wait for `runs.data`: nothing can be
  // generated before the past runs have been read. They stay above the empty state, so the first
  // run can be started from there.
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('autoInvoice.title')} />
      <LoadList
        load={runs}
        data={runs.data}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => <RunCard run={item} onOpen={setResult} />}
        ListHeaderComponent={
          runs.data && (
            <View style={styles.head}>
              <View style={styles.actions}>
                <Button
                  icon="eye-outline"
                  color={T.card}
                  textColor={T.blue}
                  label={t('autoInvoice.simuler')}
                  loading={running === 'simulate'}
                  disabled={running === 'generate'}
                  onPress={() => generate(true)}
                  style={styles.simulate}
                />
                <Button
                  icon="flash"
                  color={T.green}
                  label={t('autoInvoice.genererMaintenant')}
                  loading={running === 'generate'}
                  disabled={running === 'simulate'}
                  onPress={() => setAsking(true)}
                  style={styles.generate}
                />
              </View>
              <View style={styles.period}>
                <StepBar back={step(-1)} forward={step(1)}>
                  <Text accessibilityLiveRegion="polite" style={styles.month}>
                    {leftToRight(period)}
                  </Text>
                </StepBar>
              </View>
            </View>
          )
        }
        skeleton={
          <View style={styles.bones}>
            <SkeletonBox height={60} />
            <SkeletonBox height={100} />
            <SkeletonBox height={100} />
          </View>
        }
        empty={
          <EmptyState
            icon="receipt-outline"
            title={t('autoInvoice.aucunRun')}
            subtitle={t('autoInvoice.aucunRunDesc')}
          />
        }
      />
      <ConfirmSheet
        visible={asking}
        onClose={() => setAsking(false)}
        title={t('autoInvoice.genererMaintenant')}
        message={t('autoInvoice.confirmGenerer', { period: leftToRight(period) })}
        confirmLabel={t('autoInvoice.genererMaintenant')}
        confirmColor={T.green}
        onConfirm={() => {
          // The question closes before the run starts, so it is out of the way when the result
          // sheet opens. The run's progress shows on the button behind it.
          setAsking(false);
          generate(false);
        }}
      />
      <ResultSheet result={result} onClose={() => setResult(null)} />
    </View>
  );
}

type ResultProps = { result: AutoInvoiceResult | null; onClose: () => void };

/**
 * Serves simulations and real runs alike; only the title tells them apart, by `dry_run`. With no
 * result the body is empty and the title falls back to that of a real run, which is harmless as
 * the sheet is then not visible.
 */
function ResultSheet({ result, onClose }: ResultProps) {
  const { t } = useTranslation();
  // Errors may come beside created invoices, so they are listed under the figures and do not
  // replace them. They carry no id; the index will do as key because the list of one result is not
  // reordered.
  return (
    <BottomSheet
      visible={result !== null}
      onClose={onClose}
      title={t(
        result?.dry_run ? 'autoInvoice.resultatSimulation' : 'autoInvoice.resultatGeneration',
      )}
    >
      {result && (
        <>
          <Fact
            label={t('autoInvoice.facturesCreees')}
            value={String(result.invoices_created)}
            color={T.green}
          />
          <Fact
            label={t('autoInvoice.facturesIgnorees')}
            value={String(result.invoices_skipped)}
            color={T.orange}
          />
          <Fact
            label={t('autoInvoice.montantTotal')}
            value={mad(result.total_amount)}
            color={T.blue}
          />
          {result.errors.length > 0 && (
            <Text style={styles.errors}>{`${t('autoInvoice.erreurs')} :`}</Text>
          )}
          {result.errors.map((error, index) => (
            <Text key={index} style={styles.error}>
              {runErrorText(error)}
            </Text>
          ))}
        </>
      )}
    </BottomSheet>
  );
}

/**
 * Spare width is shared one to two: of 90 extra points, `simulate` takes 30 and `generate` 60.
 * Only the latter may shrink when the labels are long.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  head: { gap: 12, marginHorizontal: 16, marginBottom: 16 },
  actions: { flexDirection: 'row', gap: 8 },
  simulate: { flexGrow: 1, paddingHorizontal: 8 },
  generate: { flexGrow: 2, flexShrink: 1 },
  period: { borderRadius: R.card, backgroundColor: T.card },
  month: { fontSize: 18, fontWeight: '700', fontVariant: ['tabular-nums'], color: T.label },
  bones: { gap: 12, marginHorizontal: 16 },
  errors: { marginTop: 14, marginBottom: 4, fontSize: 15, fontWeight: '700', color: ink(T.red) },
  error: { fontSize: 13, lineHeight: 19, color: ink(T.red) },
});
