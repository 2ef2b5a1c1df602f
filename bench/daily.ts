/*
 * Times one POST to the daily function on a database of many schools. SQL first sets the schools'
 * clock to ten o'clock on the newest recorded day, switches automatic invoicing on and gives
 * active pupils a fee to be billed; then a local backend on that database takes the call. These
 * changes stay in the database handed in, so a measurement that runs after this one sees them.
 */
import { startBackend } from '../local/testing.ts';
import type { ManySchools } from './manySchools.ts';

/** Ten o'clock of the schools' last day, on which each of them invoices its month. */
const dueDay = (day: string) => `
  create or replace function private.school_now(school uuid) returns timestamp
  language sql stable as $$ select timestamp '${day} 10:00' $$;
  update public.school_config set auto_invoice_enabled = true;
  insert into public.level_fees (school_id, level_id, fee_type_id, amount_mad)
  select school_id, l.id, t.id, 1800
  from public.levels l join public.fee_types t using (school_id) where t.name = 'Scolarité';
  insert into public.student_services (school_id, student_id, school_year_id, service, fee_type_id)
  select s.school_id, s.id, s.school_year_id, 'scolarite', t.id
  from public.students s join public.fee_types t using (school_id)
  where t.name = 'Scolarité' and s.status = 'actif';
  analyze`;

/** One call of the daily jobs for a hundred schools, when they have most to do. */
export async function measureDaily({ many, days }: ManySchools) {
  await many.exec(dueDay(days[0]!));
  const { url, close } = await startBackend({ db: many, secrets: { JOB_KEY: 'bench' } });
  const start = performance.now();
  const reply = await fetch(`${url}/functions/v1/daily`, {
    method: 'POST',
    headers: { 'x-job-key': 'bench' },
  });
  // Taken as soon as the reply's headers are in, so neither the query below nor the closing
  // counts.
  const seconds = (performance.now() - start) / 1000;
  const { rows } = await many.query<{ created: number }>(
    'select sum(invoices_created) as created from public.auto_invoice_runs',
  );
  await close();
  if (!reply.ok) throw new Error(await reply.text());
  return [
    { 'daily jobs of a hundred schools': `${seconds.toFixed(1)} s`, invoices: rows[0]!.created },
  ];
}
