import assert from 'node:assert/strict';
import { test } from 'node:test';

import { asCaller } from '../../local/caller.ts';
import { hostedDatabase } from '../../local/postgres/index.ts';
import { id, school } from './demo.ts';

/**
 * Who reaches the rows of the demo school: the direction, the secretary, the accountant, an educator of every class, a
 * teacher of one class, parents. A capital means every row, a small letter some of them; what may become of a row is
 * the other tests' business.
 */
const meant = `
                       select  insert  update  delete
albums                 DSAEtp  DSAEt   DSAEt   DSAEt
announcement_classes   DSAETP  -       -       -
announcement_replies   DSAETp  DSAETp  -       -
announcement_views     -       -       -       -
announcements          DSAETp  -       -       Dset
auto_invoice_runs      D       -       -       -
cantine_menu_images    DSAETP  D       D       D
classes                DSAETP  D       D       D
contracts              DSAETp  -       DSAETp  -
enrollment_dossiers    DSAp    p       dp      -
families               DSAETp  DSA     DSAETp  DSA
family_members         p       -       -       -
fee_types              DSAETP  -       -       -
garde_reservations     DSAETp  -       -       -
garde_slots            DSAETP  D       D       D
health_records         DSAEtp  DSAEtp  DSAEtp  -
invoice_lines          DSAETp  -       -       -
invoices               DSAETp  -       D       -
level_fees             DSAETP  D       D       D
levels                 DSAETP  -       -       -
meal_reservations      DSAETp  -       -       -
meal_week_bookings     -       -       -       -
menus                  DSAETP  D       D       D
notifications          dsaetp  -       -       dsaetp
payments               DSAETp  -       d       -
pe_daily_records       DSAEtp  DSAEt   DSAEt   Det
photos                 DSAEtp  DSAEt   -       DSAEt
pickup_authorizations  DSAETp  p       p       -
pickup_log             DSAET   -       -       -
private_messages       Dsetp   dsaetp  -       -
push_tokens            dsaetp  dsaetp  dsaetp  dsaetp
reductions             DSAETP  D       D       D
reminder_messages      D       D       -       -
roles                  DSAETP  -       -       -
school_config          DSAETP  -       D       -
school_years           DSAETP  D       D       -
schools                DSAETP  -       D       -
staff_absences         Dsaet   -       -       -
staff_attendance       Dsaet   -       -       -
student_absences       DSAETp  DSAET   DSAET   -
student_services       DSAETp  DSA     DSA     -
student_withdrawals    D       -       -       -
students               DSAETp  D       DSAEtp  -
subjects               D       D       -       -
supply_item_types      DSAET   D       D       -
supply_request_marks   p       -       -       -
supply_requests        DSAETp  DSAET   -       -
teacher_assignments    DSAETP  D       D       D
users                  DSAETp  -       Dsaetp  -`;

/** The users behind each letter. */
const people = {
  D: [1],
  S: [2],
  A: [3],
  E: [5],
  T: [4],
  P: [101, 102],
  // Of the other school: what they reach here is a leak.
  X: [201, 301],
};

/** Where only one change is allowed at all. */
const updates: Record<string, string> = {
  payments: `status = 'annule'`,
  pickup_authorizations: `status = 'revoked'`,
};

/** New rows have a new id, and name who writes them. */
const writer = `'id', gen_random_uuid(), 'recorded_by', private.me(), 'uploaded_by', private.me(),
  'created_by', private.me(), 'sender_id', private.me(), 'sent_by', private.me(), 'reported_by', private.me(),
  'submitted_by', private.me(), 'parent_user_id', private.me(), 'scanned_by', auth.uid()`;
const inserts: Record<string, string> = {
  // The demo's scans lie on an address of their own.
  enrollment_dossiers: `, 'status', 'soumis', 'doc_carnet_sante', null, 'doc_carte_identite', null,
    'doc_certificat_naissance', null, 'doc_autres', null`,
  pickup_authorizations: `, 'created_by', auth.uid()`,
};

const setup = `
  -- What the demo leaves out.
  insert into public.family_members (school_id, family_id, user_id)
  select school_id, id, parent_user_id from public.families where parent_user_id is not null;
  insert into public.push_tokens (school_id, user_id, expo_token, platform)
  select school_id, id, id, 'android' from private.accounts;
  insert into public.student_withdrawals (school_id, student_id, reason, effective_date, withdrawn_by, previous_status)
  select school_id, id, 'autre', current_date, '${id(4, 1)}', 'actif' from public.students where id = '${id(7, 1)}';
  insert into public.staff_absences (school_id, user_id, date, reason)
  select school_id, id, '2020-01-06', 'Grippe' from private.accounts where access_scope is not null;
  insert into public.supply_request_marks (request_id, family_id, status)
  select id, '${id(6, 1)}', 'resolved' from public.supply_requests limit 1 on conflict do nothing;
  -- Of the journal only naps that run are changed.
  update public.pe_daily_records set record_type = 'nap', nap_start = null, nap_end = null;

  create schema attempt;
  grant usage on schema attempt to authenticated;
  create table attempt.rows (name text, id uuid primary key, content jsonb);
  create table attempt.statements (name text, command text, statement text);
  grant select on attempt.rows, attempt.statements to authenticated;

  -- The number of these rows that the statement reaches; it is undone. One that fails as a whole is tried row by row.
  create function attempt.reached(statement text, ids uuid[]) returns integer
  language plpgsql strict as $$
  declare
    reached integer;
  begin
    execute statement using ids;
    get diagnostics reached = row_count;
    raise exception using errcode = 'UNDO0';
  exception
    when sqlstate 'UNDO0' then
      return reached;
    when others then
      if sqlerrm like 'permission denied for %' then
        return 0;
      elsif cardinality(ids) > 1 then
        return (select sum(attempt.reached(statement, array[id])) from unnest(ids) id);
      end if;
      -- A row that is there already, or still in use, is not refused for want of a right. A new one that points into
      -- another school is.
      return case when sqlstate = '42501' or sqlstate = '23503' and statement like 'insert%' then 0 else 1 end;
  end $$;
  grant execute on function attempt.reached to authenticated;
`;

test('every table is open to those who are meant, and to nobody else', async (t) => {
  const db = await hostedDatabase();
  t.after(() => db.close());
  await db.exec(setup);
  const { rows: tables } = await db.query<{ name: string; insert: string[]; update: string[] }>(
    `select c.relname as name,
            array_agg(attname::text) filter (where has_column_privilege('authenticated', c.oid, attnum, 'insert')) as insert,
            array_agg(attname::text) filter (where has_column_privilege('authenticated', c.oid, attnum, 'update')) as update
     from pg_class c join pg_attribute on attrelid = c.oid and attnum > 0 and not attisdropped
     where relnamespace = 'public'::regnamespace and relkind in ('r', 'v')
     group by c.oid order by c.relname`,
  );
  for (const { name, insert, update } of tables) {
    // One row a child is enough, and a dozen children.
    await db.exec(
      `insert into attempt.rows
       select distinct on (coalesce(content ->> 'student_id', content ->> 'id')) '${name}', id, content
       from ${name === 'users' ? 'private.accounts' : `public.${name}`} r, to_jsonb(r) content
       where '${school}' = coalesce(
         content ->> 'school_id',
         (select school_id::text from public.announcements where id::text = content ->> 'announcement_id'),
         (select school_id::text from public.supply_requests where id::text = content ->> 'request_id'),
         content ->> 'id')
         and coalesce(content ->> 'student_id', '') <= '${id(7, 12)}'
       order by coalesce(content ->> 'student_id', content ->> 'id'), content ->> 'record_type', content ->> 'status',
                r.created_at`,
    );
    const statements = {
      select: `select from public.${name} where id = any ($1)`,
      insert:
        insert &&
        `insert into public.${name} (${insert}) select ${insert.map((column) => `made.${column}`)}
         from attempt.rows r,
              jsonb_populate_record(null::public.${name},
                                    r.content || jsonb_build_object(${writer}${inserts[name] ?? ''})) made
         where r.id = any ($1)`,
      update:
        update &&
        `update public.${name} set ${updates[name] ?? `${update[0]} = ${update[0]}`} where id = any ($1)`,
      delete: `delete from public.${name} where id = any ($1)`,
    };
    for (const [command, statement] of Object.entries(statements)) {
      await db.query('insert into attempt.statements values ($1, $2, $3)', [
        name,
        command,
        statement,
      ]);
    }
  }

  const { rows: unjudged } = await db.query(
    'select distinct name from attempt.statements where name not in (select name from attempt.rows)',
  );
  assert.deepEqual(
    unjudged,
    [],
    'a table without a row says nothing: add one to the demo or above',
  );

  const found = new Map<string, string>();
  for (const [letter, numbers] of Object.entries(people)) {
    const reaches = new Map<string, { reached: number; rows: number }[]>();
    for (const number of numbers) {
      const { rows } = await asCaller(db, { role: 'authenticated', sub: id(5, number) }, (tx) =>
        tx.query<{ key: string; reached: number; rows: number }>(
          `select name || ' ' || command as key, cardinality(ids) as rows,
                  coalesce(attempt.reached(statement, ids), 0) as reached
           from attempt.statements
           join (select name, array_agg(id) as ids from attempt.rows group by name) r using (name)`,
        ),
      );
      for (const { key, ...reach } of rows) reaches.set(key, [...(reaches.get(key) ?? []), reach]);
    }
    for (const [key, each] of reaches) {
      const all = each.every(({ reached, rows }) => reached === rows);
      const some = each.some(({ reached }) => reached > 0);
      found.set(key, (found.get(key) ?? '') + (all ? letter : some ? letter.toLowerCase() : ''));
    }
  }
  const line = (name: string, reach: (command: string) => string) =>
    [name.padEnd(22), ...['select', 'insert', 'update', 'delete'].map((c) => reach(c).padEnd(7))]
      .join(' ')
      .trimEnd();
  const actual = [
    line('', (command) => command),
    ...tables.map(({ name }) => line(name, (command) => found.get(`${name} ${command}`) || '-')),
  ];
  assert.equal(actual.join('\n'), meant.slice(1));
});
