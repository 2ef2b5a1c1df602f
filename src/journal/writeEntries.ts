import type { TablesInsert } from '@/data/database.types';
import { isOffline } from '@/data/errors';
import { createDailyRecord, fetchNapStatus, updateDailyRecord } from '@/data/journal';
import { failed, ok, type Result } from '@/data/result';
import { t } from '@/i18n';

type Row = TablesInsert<'pe_daily_records'>;
type Nap = NonNullable<Awaited<ReturnType<typeof fetchNapStatus>>['data']>[number];

const joined = (...notes: (string | null | undefined)[]) =>
  notes.filter(Boolean).join(' · ') || null;

const complete = (nap: Nap, { nap_end, nap_quality, observation }: Row) =>
  updateDailyRecord(nap.id, {
    nap_end,
    nap_quality,
    observation: joined(nap.observation, observation),
  });

/** The naps that run, when there is one to end. */
async function runningNaps(rows: readonly Row[]): Promise<Result<Nap[]>> {
  const ending = rows.find((row) => row.nap_end);
  if (!ending) return ok([]);
  const { data, error } = await fetchNapStatus(ending.school_id, ending.date);
  return error === null ? ok(data.filter((nap) => nap.nap_start && !nap.nap_end)) : failed(error);
}

export type Failure = { childId: string; error: string };

/**
 * Writes one row for each child, side by side, and answers those that failed. The end of a nap
 * completes the child's running nap of that day, if there is one.
 */
export async function writeEntries(rows: readonly Row[]): Promise<Failure[]> {
  const naps = await runningNaps(rows);
  const answers = await Promise.all(
    rows.map((row) => {
      if (naps.error !== null) return naps;
      const nap = row.nap_end && naps.data.find(({ student_id }) => student_id === row.student_id);
      return nap ? complete(nap, row) : createDailyRecord(row);
    }),
  );
  return answers.flatMap(({ error }, index) =>
    error === null ? [] : [{ childId: rows[index]!.student_id, error }],
  );
}

/** What went wrong among `total` children, for `errorText` to word. */
export function problemOf(failures: readonly Failure[], total: number): string | null {
  const [first] = failures;
  if (!first) return null;
  if (failures.length < total) {
    return t('journal.partiellementEnregistre', {
      ok: total - failures.length,
      ko: failures.length,
    });
  }
  const telling = isOffline(first.error) || first.error.includes('pe_daily_records_one_open_nap');
  return telling ? first.error : t('journal.erreurSauvegarde');
}
