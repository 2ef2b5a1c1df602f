import { after } from 'node:test';

import type { Database } from '../../local/database.ts';
import { hostedDatabase } from '../../local/postgres/index.ts';
import { startBackend } from '../../local/testing.ts';
import { french } from '../functions/_shared/notices.ts';

/** The id that the seed gives a row, see the table at the head of `seed.sql`. */
export const id = (kind: number, number: number) =>
  `${kind}0000000-0000-4000-8000-${String(number).padStart(12, '0')}`;

export const school = id(1, 1);
export const user = (number: number) => id(4, number);
export const child = (number: number) => id(7, number);

export const plus = (day: string, count: number) =>
  new Date(Date.parse(day) + count * 86_400_000).toISOString().slice(0, 10);

/** What the direction tells of a child who leaves. */
export const leaving = (student: string, day: string) => ({
  p_student_id: student,
  p_school_id: school,
  p_reason: 'autre',
  p_reason_details: '',
  p_effective_date: day,
  p_withdrawn_by: user(1),
});

/** The code that a refusal begins with, else undefined. */
export const refusal = ({ error }: { error: { message: string } | null }) =>
  error?.message.split(':')[0];

/** Sets the clock of every school; `local` is the real moment there. */
export const setClock = (db: Pick<Database, 'exec'>, moment: string) =>
  db.exec(`
    create or replace function private.school_now(school uuid) returns timestamp
    language sql stable security definer set search_path = '' as $$
      select ${moment} from (select now() at time zone timezone as local
                             from public.school_config where school_id = school) clock
    $$`);

/** A backend on a real PostgreSQL, for this test file alone, with the demo school's people signed in at ten o'clock. */
export async function startDemo(options?: Parameters<typeof startBackend>[0]) {
  const backend = await startBackend({ ...options, db: await hostedDatabase() });
  after(() => backend.close());
  await setClock(backend.db, "local::date + time '10:00'");
  // The app has no words for any other, and would only say "Notification".
  await backend.db.exec(`
    alter table public.notifications add check (kind in ('${Object.keys(french).join("', '")}'))`);
  const { rows } = await backend.db.query<{ today: string }>(
    'select private.school_today($1)::text as today',
    [school],
  );
  return {
    backend,
    /** The school's. */
    today: rows[0]!.today,
    direction: await backend.signIn('directrice@ecole.test'),
    office: await backend.signIn('secretaire@ecole.test'),
    /** Of every class. */
    educator: await backend.signIn('educatrice@ecole.test'),
    /** Only of class 3, where Lina (child 1) is. */
    teacher: await backend.signIn('enseignante@ecole.test'),
    /** Of family 1: Lina and Adam (children 1 and 2), in classes 3 and 1. */
    parent: await backend.signIn('parent@ecole.test'),
    /** Of family 2: Rayan (child 3), in class 5. */
    otherParent: await backend.signIn('parent2@ecole.test'),
  };
}
