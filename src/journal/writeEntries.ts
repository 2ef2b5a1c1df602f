import type { TablesInsert } from '@/data/database.types';
import { isAlreadySent, isOffline } from '@/data/errors';
import {
  createDailyRecord,
  type DailyRecord,
  fetchNapStatus,
  updateDailyRecord,
} from '@/data/journal';
import { failed, ok, type Result } from '@/data/result';
import { t } from '@/i18n';

type Row = TablesInsert<'pe_daily_records'>;
type Nap = NonNullable<Awaited<ReturnType<typeof fetchNapStatus>>['data']>[number];

const joined = (...notes: (string | null | undefined)[]) =>
  notes.filter(Boolean).join(' · ') || null;

/** What the end of a nap changes in the one that runs. */
const endOf = (nap: Nap, { nap_end, nap_quality, observation }: Row) => ({
  nap_end,
  nap_quality,
  observation: joined(nap.observation, observation),
});

/** The day's naps, when there is one to end. */
async function napsToEnd(rows: readonly Row[]): Promise<Result<Nap[]>> {
  const ending = rows.find((row) => row.nap_end);
  return ending ? fetchNapStatus(ending.school_id, ending.date) : ok([]);
}

/** Something else may stand from an earlier try, whose answer got lost. */
const ifStored = (stored: DailyRecord, sent: Partial<Row>): Result<null> =>
  Object.entries(sent).every(
    ([name, value]) => value === undefined || stored[name as keyof Row] === value,
  )
    ? ok(null)
    : failed('ALREADY_SENT: Déjà envoyé avec un autre contenu');

/**
 * The backend compares a row that comes again with the stored one, but for its times: a board sends those of the press.
 * Here they are typed: a nap from 13:30 on, sent again after one from 13:00 on, is not what is stored.
 */
async function create(row: Row): Promise<Result<unknown>> {
  const { time, nap_start, nap_end } = row;
  const stored = await createDailyRecord(row);
  return stored.error === null ? ifStored(stored.data, { time, nap_start, nap_end }) : stored;
}

/** The nap that each row was to end, as it stood before: sent again, the row has the same id. */
const napsEnded = new Map<string, Nap>();

async function write(row: Row, naps: readonly Nap[]): Promise<Result<unknown>> {
  if (!row.nap_end) return create(row);
  const own = naps.filter(
    ({ student_id, nap_start }) => student_id === row.student_id && nap_start,
  );
  const before = napsEnded.get(row.id!);
  const ended = own.find(({ id, nap_end }) => nap_end && id === before?.id);
  if (ended) return ifStored(ended, endOf(before!, row));
  // A colleague was as quick.
  if (own.some(({ nap_end }) => nap_end === row.nap_end)) return ok(null);
  const running = own.find(({ nap_end }) => !nap_end);
  if (!running) return create(row);
  napsEnded.set(row.id!, running);
  return updateDailyRecord(running.id, endOf(running, row));
}

export type Failure = { childId: string; error: string };

/**
 * Writes one row for each child, side by side, and answers those that failed. The end of a nap
 * completes the child's running nap of that day, if there is one.
 */
export async function writeEntries(rows: readonly Row[]): Promise<Failure[]> {
  const naps = await napsToEnd(rows);
  const answers = await Promise.all(
    rows.map((row) => (naps.error === null ? write(row, naps.data) : naps)),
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
  const telling =
    isOffline(first.error) ||
    isAlreadySent(first.error) ||
    first.error.includes('pe_daily_records_one_open_nap');
  return telling ? first.error : t('journal.erreurSauvegarde');
}
