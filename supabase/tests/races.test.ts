/*
 * Lets several people write at the same moment, many times over, and checks that the database ends
 * in a state that some order of those writes would explain. Each entry of races holds one round,
 * which prepares its rows, starts the competing calls together with Promise.all and then checks
 * both the answers and what is left. The loop at the end turns every entry into a test and gathers
 * its faults over all rounds. The rounds share one demo school, so each takes a fresh month, day
 * or id, or clears and restores what it touched. The values that the first races compare with come
 * from a dry run made before any test starts.
 */
import assert from 'node:assert/strict';
import { randomUUID } from 'node:crypto';
import { test } from 'node:test';

import { child, id, leaving, plus, refusal, school, startDemo, user } from './demo.ts';

const { backend, today, direction, educator, office, teacher, parent, otherParent } =
  await startDemo();
const { db } = backend;
// The rounds book and invoice in months from 2078 to 2092 as well as today, so one school year has
// to span them all. The price of 30 is the amount that the rounds give for a meal.
await db.exec(
  `update public.school_years set start_date = '2000-01-01', end_date = '2100-12-31';
   update public.school_config set cantine_occasionnel_prix = 30`,
);

/**
 * Hands back the request itself, so a caller may await it for its answer, as the races do, or add
 * throwOnError where the withdrawal is only preparation.
 */
const leave = (student: string) =>
  direction.rpc('withdraw_student', leaving(student, '2026-01-31'));
/**
 * Undoes whatever withdrawals of these children still stand, one after the other. Without open
 * withdrawals it does nothing; a failing call throws and so counts as a fault of the round.
 */
const takeBack = async (...students: string[]) => {
  const { data } = await direction
    .from('student_withdrawals')
    .select('id')
    .is('cancelled_at', null)
    .in('student_id', students)
    .throwOnError();
  for (const { id: withdrawal } of data) {
    await direction.rpc('cancel_withdrawal', { p_withdrawal_id: withdrawal }).throwOnError();
  }
};

/** What two people who act at the same moment may find is told by each race; anything else is a fault. */
const races: Record<string, { rounds: number; round: (number: number) => Promise<unknown> }> = {
  'meals are booked while their month is invoiced': {
    rounds: 12,
    // Each round takes a month of its own, so nothing booked or invoiced earlier stands in the
    // way: round 4 gives 2080-05. The year would move on only from round 12.
    async round(number) {
      const month = `${2080 + Math.floor(number / 12)}-${String((number % 12) + 1).padStart(2, '0')}`;
      // The run races against one meal for each child in eaters, on days 10 to 19 of the month:
      // place 3 books the 13th, and place 13 does so again for another child. eaters, invoiced and
      // named are declared further down, which works because a round runs only after the whole
      // module has been evaluated.
      const [run, ...meals] = await Promise.all([
        direction.rpc('auto_generate_invoices', { p_school_id: school, p_period: month }),
        ...eaters.map(([student, family], place) =>
          teacher.rpc('create_occasional_meal_and_bill', {
            p_school_id: school,
            p_student_id: student,
            p_family_id: family,
            p_school_year_id: id(2, 1),
            p_date: `${month}-${10 + (place % 10)}`,
            p_reserved_by: user(4),
            p_amount: 30,
          }),
        ),
      ]);
      // The run must create as many invoices and name the same errors as the dry run did with
      // nobody else writing, so a collision may neither lose an invoice nor add an error.
      const { invoices_created: created, errors } = run.data as Record<string, unknown>;
      assert.deepEqual([created, errors], [invoiced, named]);
      // No meal may be refused either: both sides have to get through, whichever comes first.
      assert.deepEqual(
        meals.map(refusal),
        eaters.map(() => undefined),
      );
    },
  },
  'a month is invoiced by itself while the office invoices it': {
    rounds: 12,
    async round(number) {
      const month = `2078-${String(number + 1).padStart(2, '0')}`;
      const tuition = { fee_type_id: fee, description: 'Scolarité', covered_periods: [month] };
      // Both calls want to invoice the tuition of child 1 for the same month, and either may win.
      const [run, made] = await Promise.all([
        direction.rpc('auto_generate_invoices', { p_school_id: school, p_period: month }),
        direction.rpc('rpc_create_invoice', {
          p_school_id: school,
          p_school_year_id: id(2, 1),
          p_family_id: id(6, 1),
          p_student_id: child(1),
          p_total_mad: 1900,
          p_period: month,
          p_lines: [{ ...tuition, amount_mad: 1900 }],
        }),
      ]);
      // Losing to the office is no error of the run: it names just what the dry run named.
      assert.deepEqual((run.data as Record<string, unknown>).errors, named);
      // The office may be told that the invoice exists already. Any other refusal fails, and is
      // shown as the message.
      assert.ok([undefined, 'DUPLICATE_INVOICE'].includes(refusal(made)), refusal(made));
      // The inner join serves only to filter the lines by the child of their invoice; its empty
      // brackets ask for no column of it. Whoever won, exactly one line may charge this fee for
      // this month.
      const { data: lines } = await direction
        .from('invoice_lines')
        .select('id, invoices!inner()')
        .eq('invoices.student_id', child(1))
        .eq('fee_type_id', fee)
        .contains('covered_periods', [month])
        .throwOnError();
      assert.equal(lines.length, 1);
    },
  },
  'a meal is booked while its month is billed whole': {
    rounds: 30,
    async round(number) {
      // Date.UTC carries months beyond December into the next year, so the number can simply count
      // on: round 13 gives 2086-02, and the last, round 29, gives 2087-06.
      const month = new Date(Date.UTC(2085, number)).toISOString().slice(0, 7);
      const [whole, meal] = await Promise.all([
        direction.rpc('rpc_create_invoice', {
          p_school_id: school,
          p_school_year_id: id(2, 1),
          p_family_id: id(6, 1),
          p_student_id: child(2),
          p_total_mad: 550,
          p_period: month,
          p_lines: [{ fee_type_id: canteen, amount_mad: 550, covered_periods: [month] }],
        }),
        teacher.rpc('create_occasional_meal_and_bill', {
          p_school_id: school,
          p_student_id: child(2),
          p_family_id: id(6, 1),
          p_school_year_id: id(2, 1),
          p_date: `${month}-10`,
          p_reserved_by: user(4),
          p_amount: 30,
        }),
      ]);
      // The bill for the whole month always goes through. The meal may come first and be accepted,
      // or come second and be refused because the child is subscribed by then.
      assert.equal(refusal(whole), undefined);
      assert.ok([undefined, 'SUBSCRIBED'].includes(refusal(meal)), refusal(meal));
      // Even where the meal was accepted first, no invoice for that month's bookings may still
      // stand beside the bill for the whole month. A cancelled one may remain.
      const { data: charged } = await direction
        .from('invoices')
        .select('total_mad')
        .eq('student_id', child(2))
        .eq('bookings_month', month)
        .neq('status', 'annule')
        .throwOnError();
      assert.deepEqual(charged, []);
    },
  },
  'two colleagues hand over one child': {
    rounds: 30,
    async round() {
      // Each colleague gets a permit of their own, so the two calls do not compete for one row:
      // what must stop the second is that the child has already been handed over.
      const { rows: permits } = await db.query<{ id: string }>(
        `insert into public.pickup_authorizations (school_id, student_id, authorized_name, created_by)
         select $1, $2, name, $3 from unnest(array['Tante', 'Oncle']) name returning id`,
        [school, child(1), id(5, 101)],
      );
      const answers = await Promise.all(
        [teacher, office].map((client, place) =>
          client.rpc('rpc_hand_over_child', {
            p_authorization_id: permits[place]!.id,
            // On the day of a departure nobody could be authorised any more.
            p_date: plus(today, 1),
            p_time: '16:30',
          }),
        ),
      );
      // Sorting puts undefined last whatever its place was, so the check holds whichever colleague
      // came first. The same trick serves the other races in which one of two calls must lose.
      assert.deepEqual(answers.map(refusal).sort(), ['PICKUP_NOT_ACTIVE', undefined]);
    },
  },
  'a parent authorises somebody while the child leaves': {
    rounds: 30,
    async round() {
      const day = { p_student_id: child(3), p_date: today };
      // The permit may be accepted or refused, so its answer is not looked at. The departure must
      // succeed, or the round would prove nothing.
      await Promise.all([
        otherParent
          .from('pickup_authorizations')
          .insert({ school_id: school, student_id: child(3), authorized_name: 'Tante' }),
        teacher
          .rpc('rpc_hand_over_to_parent', { ...day, p_picked_up_by: 'maman', p_time: '16:30' })
          .throwOnError(),
      ]);
      // A permit written just before the departure has to be closed by it, and one that comes
      // after has to be refused; in both orders no active one remains.
      const { data } = await otherParent
        .from('pickup_authorizations')
        .select('id')
        .eq('status', 'active')
        .throwOnError();
      // The departure is deleted before the check, since a failing check would otherwise leave the
      // child gone for the rounds that follow.
      await direction.rpc('rpc_delete_child_day', day).throwOnError();
      assert.deepEqual(data, []);
    },
  },
  'a parent authorises somebody while the school shuts the parent out': {
    rounds: 30,
    async round() {
      const status = (value: string) =>
        direction.from('users').update({ status: value }).eq('id', user(103)).throwOnError();
      // Signs in anew in each round, because the round before blocked this account and then opened
      // it again.
      const shutOut = await backend.signIn('famille3@ecole.test');
      const { data: own } = await shutOut.from('students').select('id').limit(1).throwOnError();
      const permit = { school_id: school, student_id: own[0]!.id };
      // Two permits are sent so that the block has more chances to fall between them. Their
      // answers do not matter; only what is left afterwards does.
      await Promise.all([
        ...['Tante', 'Oncle'].map((name) =>
          shutOut.from('pickup_authorizations').insert({ ...permit, authorized_name: name }),
        ),
        status('bloque'),
      ]);
      // The direction reads the result, as the parent's own client may see nothing once it is
      // blocked, and an empty list would then prove nothing.
      const { data } = await direction
        .from('pickup_authorizations')
        .select('id')
        .match({ ...permit, status: 'active' })
        .throwOnError();
      // Reopened before the check, so that a fault here does not keep the next round from signing
      // in.
      await status('actif');
      assert.deepEqual(data, []);
    },
  },
  'a child arrives while it is said to be absent': {
    rounds: 30,
    async round(number) {
      // Removes the arrival and the absences that the last round left for this child. Both
      // deletions run as one statement, the first inside the with clause.
      await db.query(
        `with day as (delete from public.pe_daily_records where student_id = $1 and record_type = 'checkin')
         delete from public.student_absences where student_id = $1`,
        [child(1)],
      );
      // The check below expects the complete list of the parent's notifications, so those of
      // earlier rounds must go.
      await db.exec('delete from public.notifications');
      // Beside today's absence the office notes one for a later day, 100 days ahead in round 0 and
      // 101 in round 1. It has nothing to do with the arrival and must never be refused because of
      // it.
      const answers = await Promise.all([
        educator.from('pe_daily_records').insert({
          school_id: school,
          student_id: child(1),
          recorded_by: user(5),
          record_type: 'checkin',
          date: today,
          time: '08:05',
        }),
        ...[today, plus(today, 100 + number)].map((date) =>
          office.from('student_absences').insert({ school_id: school, student_id: child(1), date }),
        ),
      ]);
      const [arrival, absence, later] = answers.map(refusal);
      assert.deepEqual([arrival, later], [undefined, undefined]);
      // If the arrival comes first, today's absence is refused; if the absence comes first, both
      // are accepted.
      assert.ok([undefined, 'ALREADY_CHECKED_IN'].includes(absence), absence);
      // In either order the parent is left with the arrival alone: no notice of an absence,
      // neither today's nor the later one, may stand beside it.
      const { data } = await parent.from('notifications').select('kind').throwOnError();
      assert.deepEqual(data, [{ kind: 'arrival' }], 'the family hears that the child has come');
    },
  },
  'two colleagues note one departure': {
    rounds: 30,
    async round(number) {
      // Each round has its own day, 1 January 2091 for round 0 and the 30th for round 29. Both
      // calls carry p_first, and exactly one of them may note the departure.
      const answers = await Promise.all(
        [teacher, office].map((client) =>
          client.rpc('rpc_hand_over_to_parent', {
            p_student_id: child(1),
            p_picked_up_by: 'maman',
            p_date: new Date(Date.UTC(2091, 0, number + 1)).toISOString().slice(0, 10),
            p_time: '16:30',
            p_first: true,
          }),
        ),
      );
      assert.deepEqual(answers.map(refusal).sort(), ['ALREADY_LEFT', undefined]);
    },
  },
  'a payment is declared while the family takes the booking back, then confirmed twice': {
    rounds: 30,
    async round(number) {
      // The 15th of a new month in each round: round 12 falls on 2091-01-15.
      const day = new Date(Date.UTC(2090, number, 15)).toISOString().slice(0, 10);
      const { data: meal } = await teacher
        .rpc('create_occasional_meal_and_bill', {
          p_school_id: school,
          p_student_id: child(2),
          p_family_id: id(6, 1),
          p_school_year_id: id(2, 1),
          p_date: day,
          p_reserved_by: user(4),
          p_amount: 30,
        })
        .throwOnError();
      // The id is chosen here, so the payment can be confirmed later without reading it from the
      // answer to the declaration.
      const payment = randomUUID();
      // A function, because the booking is taken back twice: once against the declaration and once
      // against the confirmations.
      const cancel = () =>
        parent.rpc('rpc_delete_meal_reservation', {
          p_reservation_id: meal.id,
          p_school_id: school,
        });
      const first = await Promise.all([
        parent.rpc('rpc_declare_payment', {
          p_id: payment,
          p_invoice_id: meal.invoice_id!,
          p_family_id: id(6, 1),
          p_school_id: school,
          p_amount_mad: 30,
          p_method: 'virement',
          p_declared_by: user(101),
          p_payment_date: today,
        }),
        cancel(),
      ]);
      // join writes an accepted call as an empty string, so 'INVOICE_CANCELLED,' means that the
      // family took the booking back first, and ',BOOKING_PAID' that the payment came first. Two
      // accepted calls would give ',' and fail.
      const outcome = first.map(refusal).join();
      // The booking is gone and no payment was declared, so there is nothing to confirm and the
      // round ends well.
      if (outcome === 'INVOICE_CANCELLED,') return;
      assert.equal(outcome, ',BOOKING_PAID');
      const confirm = () => direction.rpc('rpc_confirm_payment', { p_payment_id: payment });
      // One confirmation wins, the other finds the payment no longer pending, and the booking
      // still cannot be taken back.
      const answers = await Promise.all([confirm(), confirm(), cancel()]);
      assert.deepEqual(answers.map(refusal).sort(), [
        'BOOKING_PAID',
        'PAYMENT_NOT_PENDING',
        undefined,
      ]);
    },
  },
  'a family is told the same thing three times': {
    rounds: 30,
    async round() {
      const entity = randomUUID();
      // All three calls report success, yet only one row may exist for the entity: a repetition is
      // swallowed, not refused. The entity is new in each round, so earlier notices do not count.
      const told = await Promise.all(
        [1, 2, 3].map(() =>
          direction.rpc('create_notification', {
            p_school_id: school,
            p_user_id: user(101),
            p_title: 'Rappel de paiement',
            p_body: 'Facture',
            p_module: 'facturation',
            p_entity_type: 'invoice',
            p_entity_id: entity,
            p_notification_type: 'payment_reminder',
            p_action_url: '/(screens)/facturation-detail',
            p_is_urgent: true,
          }),
        ),
      );
      assert.deepEqual(told.map(refusal), [undefined, undefined, undefined]);
      const { data } = await parent.from('notifications').select('id').eq('entity_id', entity);
      assert.equal(data?.length, 1);
    },
  },
  'two siblings leave, and their parent with them': {
    rounds: 15,
    async round() {
      // Each withdrawal alone leaves a sibling at the school. Were both to look before the other
      // is written, neither would block the parent's account.
      const left = await Promise.all(siblings.map(leave));
      assert.deepEqual(left.map(refusal), [undefined, undefined]);
      // The status is read while both children are away but compared only after they are taken
      // back, so a wrong status does not spoil the next round.
      const account = await direction.from('users').select('status').eq('id', user(114)).single();
      await takeBack(...siblings);
      assert.equal(account.data?.status, 'bloque');
    },
  },
  'a child leaves while an invoice brings its contract': {
    rounds: 20,
    async round() {
      // Without a contract the invoice has to create one, and that is the write which may cross
      // the withdrawal.
      await db.query('delete from public.contracts where student_id = $1', [child(16)]);
      const bill = {
        p_school_id: school,
        p_school_year_id: id(2, 1),
        p_total_mad: 10,
        p_lines: [],
      };
      const [left, billed] = await Promise.all([
        leave(child(16)),
        direction.rpc('rpc_create_invoice', {
          ...bill,
          p_student_id: child(16),
          p_family_id: family,
        }),
      ]);
      assert.deepEqual([left, billed].map(refusal), [undefined, undefined]);
      // Both calls succeed, but a child who has left may keep no contract other than a cancelled
      // one, in whichever order they came.
      const contracts = await direction
        .from('contracts')
        .select('status')
        .eq('student_id', child(16))
        .neq('status', 'annule')
        .throwOnError();
      await takeBack(child(16));
      assert.deepEqual(contracts.data, []);
    },
  },
  'a child is taken back while its month is invoiced': {
    rounds: 12,
    async round() {
      const month = today.slice(0, 7);
      // The argument is a piece of SQL, not a value: it is either null or a subquery, and
      // therefore goes into the text instead of the parameters.
      const invoice = (children: string) =>
        db.query(`select private.invoice_month($1, $2, p_children => ${children})`, [
          school,
          month,
        ]);
      // This race uses the current month in every round, so the record of the last run and the
      // month's unpaid invoices have to go first; otherwise an old invoice would satisfy the
      // check.
      await db.exec(
        `delete from public.auto_invoice_runs;
         delete from public.invoices i
         where period = '${month}' and not exists (select from public.payments where invoice_id = i.id)`,
      );
      await leave(child(16)).throwOnError();
      // The first run may pass while the child is still away. The second takes the children that
      // the first recorded as open and must catch up on this one without invoicing it twice.
      await Promise.all([invoice('null'), takeBack(child(16))]);
      await invoice('(select open_children from public.auto_invoice_runs)');
      const { data: billed } = await direction
        .from('invoices')
        .select('id')
        .match({ student_id: child(16), period: month })
        .throwOnError();
      assert.equal(billed.length, 1);
    },
  },
  'a photo comes while its album is deleted': {
    rounds: 30,
    async round() {
      const album = { id: randomUUID(), title: 'Sortie', category: 'officiel' };
      // The address is the album's id, so the path that the deletion returns can be compared with
      // a known value.
      const row = { school_id: school, album_id: album.id, uploaded_by: user(4), url: album.id };
      await educator
        .from('albums')
        .insert({ ...album, school_id: school, created_by: user(5) })
        .throwOnError();
      const [photo, removal] = await Promise.all([
        teacher.from('photos').insert(row),
        educator.rpc('rpc_delete_album', { p_id: album.id }),
      ]);
      // A photo that got in before the deletion must be among the returned paths; one that was
      // refused must not be. A photo accepted but missing from the list would leave its file
      // without anybody who knows of it.
      assert.deepEqual(removal.data, { paths: photo.error ? [] : [album.id] });
    },
  },
  'an arrival is taken back while its departure comes': {
    rounds: 30,
    async round() {
      // Starts from a day on which only the arrival is clocked, whatever the last round left.
      await db.query('delete from public.staff_attendance where user_id = $1', [user(4)]);
      await teacher.rpc('rpc_clock_staff', { p_type: 'arrivee' }).throwOnError();
      await Promise.all([
        teacher.rpc('rpc_cancel_my_last_clock'),
        teacher.rpc('rpc_clock_staff', { p_type: 'depart' }),
      ]);
      const { data } = await teacher.rpc('rpc_my_staff_today').throwOnError();
      const { arrivee, depart } = data as Record<string, unknown>;
      // Both times, the arrival alone or neither are fine. Only a departure whose arrival was
      // taken back is a fault.
      assert.ok(arrivee || !depart, 'a departure without an arrival');
    },
  },
  // The last one: it leaves a single director.
  'two directors shut each other out': {
    rounds: 20,
    async round() {
      // Makes both users active directors again, as the round before left one of them blocked.
      // User 5 is an educator elsewhere in this file and is given the role here.
      await db.exec(
        `update private.accounts a set status = 'actif', role_id = r.id from public.roles r
         where r.school_id = a.school_id and r.name = 'Directeur' and a.id in ('${user(1)}', '${user(5)}')`,
      );
      const block = (client: typeof direction, number: number) =>
        client.from('users').update({ status: 'bloque' }).eq('id', user(number)).select('id');
      await Promise.all([block(direction, 5), block(educator, 1)]);
      const { rows } = await db.query(
        `select status from private.accounts where id in ('${user(1)}', '${user(5)}') order by status`,
      );
      // Sorted by status, so it does not matter who won. Two blocked accounts would leave the
      // school without a director, and two active ones would mean that neither block took effect.
      assert.deepEqual(rows, [{ status: 'actif' }, { status: 'bloque' }]);
    },
  },
};

/** Everybody who pays for each meal, how many children a month's run invoices, and whom it names. */
const { rows } = await db.query<{ id: string; family_id: string }>(
  `select id, family_id from public.students s
   where school_id = $1 and status = 'actif' and not exists (
     select from public.student_services where student_id = s.id and service = 'cantine' and is_active)`,
  [school],
);
/**
 * The order by name matters: the next line takes the first id for 'Cantine' and the second for
 * 'Scolarité'.
 */
const { data: fees } = await direction
  .from('fee_types')
  .select('id')
  .in('name', ['Cantine', 'Scolarité'])
  .order('name');
const [canteen, fee] = fees!.map((one) => one.id) as [string, string];
const siblings = [child(17), child(18)];
/**
 * Child 16 must be among the rows above, active and without a canteen subscription, or the module
 * fails here before any test is registered.
 */
const family = rows.find((row) => row.id === child(16))!.family_id;
const eaters = rows.map((row) => [row.id, row.family_id] as const);
/**
 * A dry run in a month that no race uses tells what an undisturbed run would do: how many invoices
 * it makes and which errors it names.
 */
const dry = await direction
  .rpc('auto_generate_invoices', { p_school_id: school, p_period: '2079-01', p_dry_run: true })
  .throwOnError();
const { invoices_created: invoiced, errors: named } = dry.data as Record<string, unknown>;

test('an invoice that gave way to another write is made all the same', async () => {
  // The first insert of an invoice fails like a deadlock. A sequence counts the tries because
  // nextval is not undone by a rollback: the repeated insert draws 2 and passes, whereas a counter
  // in a table would fall back and fail again. The trigger stays for the races but lets everything
  // through from then on.
  await db.exec(`
    create sequence public.tries;
    grant usage on public.tries to public;
    create function public.give_way() returns trigger language plpgsql as $$
    begin
      if nextval('public.tries') = 1 then raise exception 'deadlock detected' using errcode = '40P01'; end if;
      return new;
    end $$;
    create trigger invoices_give_way before insert on public.invoices
      for each row execute function public.give_way()`);
  const { data } = await direction
    .rpc('auto_generate_invoices', { p_school_id: school, p_period: '2079-02' })
    .throwOnError();
  // The result equals the dry run's, so the invoice that failed once was tried again and not
  // reported as an error.
  const { invoices_created: created, errors } = data as Record<string, unknown>;
  assert.deepEqual([created, errors], [invoiced, named]);
});

for (const [name, { rounds, round }] of Object.entries(races)) {
  test(name, async (t) => {
    // A fault does not end the test: all rounds run, the diagnostic tells how often the race went
    // wrong, and the final check shows the messages. Failed checks and calls that threw are
    // gathered alike.
    const faults: unknown[] = [];
    for (let number = 0; number < rounds; number++) {
      await round(number).catch((error: Error) => faults.push(error.message));
    }
    t.diagnostic(`${rounds} rounds, ${faults.length} faults`);
    assert.deepEqual(faults, []);
  });
}
