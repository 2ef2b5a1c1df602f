/*
 * Plays one school year against a demo backend, day by day from 1 September 2026 to 24 August
 * 2027. For each day the loop sets the clock and runs the daily jobs, notes who was subscribed
 * when a month was invoiced, then performs the event that `days` holds for that date. The small
 * helpers act as the office or as a parent, while plain SQL does the set-up. The database is
 * shared and is not reset between days, so a later event counts on what earlier dates left behind.
 * At the end the months billed, the monthly runs and three separate figures for the unpaid rest
 * are compared.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { child, id, leaving, plus, refusal, setClock, startDemo, user } from './demo.ts';

const { backend } = await startDemo();
const { db } = backend;
/**
 * The office session, which invoices, enrols and records payments. The parent session below
 * declares payments and reads the notifications.
 */
const direction = await backend.signIn('directrice@autre.test');
const parent = await backend.signIn('parent@autre.test');

const school = id(1, 2);
const year = id(2, 2);
const family = id(6, 201);
const [rania, wassim, nour] = [child(201), child(202), child(203)];
/**
 * Ilyas, like Nour, is an id chosen beforehand: the child itself is enrolled during the year.
 * Yasmine is enrolled just before the first day, through `p_use_existing`.
 */
const [yasmine, ilyas] = [child(204), child(205)];

const { data: types } = await direction.from('fee_types').select('id, name').throwOnError();
/**
 * A fee name that the school does not have makes this throw, so a typing error in a name cannot
 * pass as an empty id.
 */
const fee = (name: string) => types.find((one) => one.name === name)!.id;
/**
 * `more` is spread last and adds columns to the line, such as the reduction on Rania's term.
 */
const line = (name: string, amount_mad: number, covered_periods: string[], more: object = {}) => ({
  fee_type_id: fee(name),
  description: name,
  amount_mad,
  covered_periods,
  ...more,
});
/**
 * The call is handed back without `throwOnError`, because some callers expect a refusal and read
 * its code, while the others add `throwOnError` themselves. The 28th is a due date that exists in
 * February too.
 */
const invoice = (student: string, period: string, total: number, lines: object[]) =>
  direction.rpc('rpc_create_invoice', {
    p_school_id: school,
    p_school_year_id: year,
    p_family_id: family,
    p_student_id: student,
    p_total_mad: total,
    p_period: period,
    p_due_date: `${period}-28`,
    p_lines: lines as never,
  });
/**
 * The arguments that recording and declaring a payment share. The payment date stays the same
 * whatever day the clock shows.
 */
const payment = (of: Invoice, amount: number) => ({
  p_invoice_id: of.id,
  p_family_id: of.family_id,
  p_school_id: school,
  p_amount_mad: amount,
  p_method: 'especes',
  p_payment_date: '2026-09-01',
});
const pay = (of: Invoice, amount: number) =>
  direction
    .rpc('rpc_create_payment', { ...payment(of, amount), p_received_by: user(201) })
    .throwOnError();
/**
 * Gives back the arguments that `rpc_confirm_payment` takes, so that the declared payment can be
 * confirmed or cancelled later.
 */
const declare = async (of: Invoice, amount: number) => {
  const { data } = await parent
    .rpc('rpc_declare_payment', { ...payment(of, amount), p_declared_by: user(301) })
    .throwOnError();
  return { p_payment_id: (data as { payment_id: string }).payment_id };
};

/**
 * Cancelled invoices are left out and the oldest comes first. Callers that destructure the result
 * rely on this order. Without a period it also returns invoices that have none, such as those for
 * single meals.
 */
const invoicesOf = async (student: string, period?: string) => {
  const rows = direction
    .from('invoices')
    .select('id, family_id, total_mad, status, is_auto, payments(amount_mad, status)')
    .eq('student_id', student)
    .neq('status', 'annule')
    .order('created_at');
  return (await (period ? rows.eq('period', period) : rows).throwOnError()).data;
};
/**
 * Just the two fields that a payment needs, so that `pay` also accepts an object put together from
 * a booking's `invoice_id`.
 */
type Invoice = Pick<Awaited<ReturnType<typeof invoicesOf>>[number], 'id' | 'family_id'>;
/**
 * Pays the full total of what is not yet paid, without deducting earlier part payments. It is
 * therefore meant for invoices on which no money has been confirmed.
 */
const settle = async (student: string, period?: string) => {
  for (const open of await invoicesOf(student, period)) {
    if (open.status !== 'paye') await pay(open, open.total_mad);
  }
};
const statusOf = async (student: string) =>
  (await direction.from('students').select('status').eq('id', student).single().throwOnError()).data
    .status;
const setting = (changes: object) =>
  direction.from('school_config').update(changes).eq('school_id', school).throwOnError();
/**
 * Returns one amount per notification, so a comparison with a list checks the sum and also that
 * the family was told exactly once, or not at all.
 */
const toldOf = async (of: Invoice, kind: string) =>
  (
    await parent
      .from('notifications')
      .select('amount:details->amount')
      .eq('entity_id', of.id)
      .eq('kind', kind)
      .throwOnError()
  ).data.map(({ amount }) => amount);

/**
 * `more` comes last in the arguments so that it can override the defaults: Yasmine's enrolment
 * turns `p_use_existing` to true this way.
 */
const enrol = (student: string, name: string, services: string[], more: object) =>
  direction
    .rpc('create_student_enrollment', {
      p_id: student,
      p_school_id: school,
      p_use_existing: false,
      p_class_id: id(3, 201),
      p_first_name: name,
      p_last_name: 'Alaoui',
      p_services: services.map(fee),
      ...more,
    })
    .throwOnError();
/** With a first invoice to pay. */
const enrolToPay = (student: string, name: string, month: string, prices: Record<string, number>) =>
  enrol(student, name, Object.keys(prices), {
    p_student_status: 'paiement_requis',
    p_invoice_period: month,
    p_invoice_total: Object.values(prices).reduce((sum, price) => sum + price),
    p_invoice_lines: Object.entries(prices).map(([name, price]) => line(name, price, [month])),
  });

/**
 * This is a plain update: for a child without a canteen row it changes nothing and raises no
 * error.
 */
const switchCanteen = (student: string, is_active: boolean) =>
  direction
    .from('student_services')
    .update({ is_active })
    .match({ student_id: student, service: 'cantine' })
    .throwOnError();
/**
 * Returns how many invoices the run made or, in a dry run, how many it would make. These runs
 * carry a `triggered_by`, which keeps them apart from the daily ones in the queries below.
 */
const runByHand = async (month: string, p_dry_run = false) => {
  const { data } = await direction
    .rpc('auto_generate_invoices', { p_school_id: school, p_period: month, p_dry_run })
    .throwOnError();
  return (data as { invoices_created: number }).invoices_created;
};

const lunch = (date: string) => ({
  p_school_id: school,
  p_student_id: yasmine,
  p_family_id: family,
  p_date: date,
  p_reserved_by: user(201),
});
/**
 * Books and bills one meal at 30. Two such bookings for April end up on a single invoice of 60.
 */
const bookLunch = async (date: string) =>
  (
    await direction
      .rpc('create_occasional_meal_and_bill', {
        ...lunch(date),
        p_school_year_id: year,
        p_amount: 30,
      })
      .throwOnError()
  ).data;
/**
 * Chosen beforehand because the request is made on 15 March and answered on 2 April, by two
 * separate events.
 */
const askedLunch = id(8, 1);
/** What Yasmine's single meals are billed. */
const mealInvoices = async () =>
  (
    await direction
      .from('invoices')
      .select('total_mad, status, due_date')
      .eq('student_id', yasmine)
      .is('period', null)
      .order('created_at')
      .throwOnError()
  ).data.map((one) => Object.values(one));

/** What happens on a day, after the morning's work. */
const days: Record<string, () => PromiseLike<unknown>> = {
  // A new child: its first invoice is paid two months later.
  '2026-09-10': () => enrolToPay(nour, 'Nour', '2026-09', { Scolarité: 1500, Cantine: 450 }),
  // Meanwhile its canteen is off by mistake on the day of October's invoices, and for a week in which the office runs
  // October once more: it owes the month all the same.
  '2026-10-01': () => switchCanteen(nour, false),
  '2026-10-02': () => switchCanteen(nour, true),
  '2026-10-10': () => switchCanteen(nour, false),
  '2026-10-12': () => runByHand('2026-10'),
  '2026-10-17': () => switchCanteen(nour, true),
  '2026-11-03': async () => {
    // October and November have been invoiced by now, and October once more by hand, yet Nour has
    // only the first invoice: the others wait until it is paid. The next day there are three, for
    // September, October and November.
    assert.equal((await invoicesOf(nour)).length, 1);
    await settle(nour);
    assert.equal(await statusOf(nour), 'actif');
  },
  '2026-11-04': async () => assert.equal((await invoicesOf(nour)).length, 3),

  // A term of tuition, cancelled because the family pays by the month after all. The meals are billed meanwhile.
  '2026-09-25': () =>
    invoice(wassim, '2026-10', 4500, [
      line('Scolarité', 4500, ['2026-10', '2026-11', '2026-12']),
    ]).throwOnError(),
  '2026-11-05': async () => {
    // The term was entered on 25 September, before October's meals were invoiced, so it is the
    // first of that month's invoices.
    const [term] = await invoicesOf(wassim, '2026-10');
    const anew = (month: string, name = 'Scolarité') =>
      invoice(wassim, month, 1500, [line(name, 1500, [month])]);
    // November has no tuition invoice of its own yet. It is refused because the term entered under
    // October covers it.
    assert.equal(refusal(await anew('2026-11')), 'DUPLICATE_INVOICE');
    await direction
      .from('invoices')
      .update({ status: 'annule', do_not_regenerate: true })
      .eq('id', term!.id)
      .throwOnError();
    // Once the term is cancelled, both months can be billed by hand although their meals are
    // already invoiced. After that a second invoice is refused whatever its fee: even childcare,
    // which stands on no invoice of Wassim's for these months.
    for (const month of ['2026-10', '2026-11']) {
      await anew(month).throwOnError();
      for (const again of ['Scolarité', 'Cantine', 'Garde']) {
        assert.equal(refusal(await anew(month, again)), 'DUPLICATE_INVOICE', again);
      }
    }
  },

  // A term of tuition paid ahead, with the month's fixed reduction. The meals are billed month by month.
  '2026-11-20': async () => {
    // Three months at 100 each give the reduction of 300, so the term comes to 4500 - 300 = 4200.
    const reduced = { reduction_amount: 300, reduction_id: id(9, 1) };
    const term = ['2026-12', '2027-01', '2027-02'];
    const tuition = [line('Scolarité', 4500, term, reduced)];
    await invoice(rania, '2026-12', 4200, tuition).throwOnError();
    await settle(rania, '2026-12');
    // From a phone that still shows the months as free.
    const again = [line('Scolarité', 3000, ['2026-10', '2026-12'])];
    // Nothing else is billed under August. The refusal comes from the months on the line, October
    // and December, for which tuition is already invoiced.
    assert.equal(refusal(await invoice(rania, '2026-08', 3000, again)), 'DUPLICATE_INVOICE');
  },
  '2026-12-01': async () => {
    // The term was entered on 20 November and comes first, so the second invoice is the automatic
    // one. It holds the meals alone, 450, and the reduction is not deducted again. A further
    // invoice for the month is refused even without lines.
    const [, meals] = await invoicesOf(rania, '2026-12');
    assert.deepEqual([meals!.total_mad, meals!.is_auto], [450, true]);
    assert.equal(refusal(await invoice(rania, '2026-12', 10, [])), 'DUPLICATE_INVOICE');
  },

  // Away while a month is invoiced.
  '2026-11-25': () =>
    direction
      .rpc('withdraw_student', {
        ...leaving(yasmine, '2026-11-25'),
        p_school_id: school,
        p_id: id(8, 2),
        p_withdrawn_by: user(201),
      })
      .throwOnError(),
  '2026-12-10': () =>
    direction.rpc('cancel_withdrawal', { p_withdrawal_id: id(8, 2) }).throwOnError(),

  // Childcare by hand, for one month.
  '2027-01-15': () =>
    invoice(wassim, '2027-02', 400, [line('Garde', 400, ['2027-02'])]).throwOnError(),
  // Cancelled for good: only what stood on it.
  '2027-01-20': async () => {
    // The cancelled invoice held childcare alone. The assertion of 1 February shows that the
    // month's other fees are still billed, in one invoice of 1850 without the 400.
    const [childcare] = await invoicesOf(wassim, '2027-02');
    await direction
      .from('invoices')
      .update({ status: 'annule', do_not_regenerate: true })
      .eq('id', childcare!.id)
      .throwOnError();
  },
  '2027-02-01': async () =>
    assert.deepEqual(
      (await invoicesOf(wassim, '2027-02')).map((one) => one.total_mad),
      [1850],
    ),
  // The office runs the month once more.
  '2027-02-05': async () => assert.equal(await runByHand('2027-02'), 0),

  // Invoiced on the last day of the month, which fails for one child.
  '2027-02-28': () => setting({ auto_invoice_day: 31 }),
  '2027-03-30': () =>
    db.exec(`
      create function public.fail() returns trigger language plpgsql as $$
      begin raise exception 'BAD: Panne'; end $$;
      create trigger invoices_fail before insert on public.invoices
        for each row when (new.student_id = '${wassim}') execute function public.fail()`),
  '2027-03-31': async () => {
    // The trigger made Wassim's insert fail this morning, while Rania's invoice went through: one
    // child's failure does not undo the others.
    assert.deepEqual(
      [(await invoicesOf(wassim, '2027-03')).length, (await invoicesOf(rania, '2027-03')).length],
      [0, 1],
    );
    // With the trigger gone and the invoice day back at 1, the next morning has to make up
    // Wassim's March and bill April as well. Both must happen before this evening's changes are
    // forgotten, hence the check on 1 April.
    await db.exec('drop trigger invoices_fail on public.invoices');
    await setting({ auto_invoice_day: 1 });
  },
  '2027-04-01': async () =>
    assert.deepEqual(
      [(await invoicesOf(wassim, '2027-03')).length, (await invoicesOf(wassim, '2027-04')).length],
      [1, 1],
    ),

  // Meals booked singly for a month that is billed whole in the end. One is paid, and one is answered late.
  '2027-03-15': async () => {
    await setting({ cantine_week_enabled: true, cantine_week_price: 130 });
    await direction
      .rpc('rpc_book_meal_weeks', {
        p_student_id: yasmine,
        p_week_starts: ['2027-04-05', '2027-04-12'],
      })
      .throwOnError();
    // The two weeks cost 130 each and get an invoice each. The meals of the 20th and 21st share
    // one of 60, on which 30 is then paid. The meal of the 22nd is only requested and is not
    // billed.
    await bookLunch('2027-04-20');
    const { invoice_id } = await bookLunch('2027-04-21');
    await pay({ id: invoice_id!, family_id: family }, 30);
    await direction
      .rpc('rpc_request_meal_reservation', { ...lunch('2027-04-22'), p_id: askedLunch })
      .throwOnError();
    assert.deepEqual(await mealInvoices(), [
      [130, 'en_attente', '2027-04-28'],
      [130, 'en_attente', '2027-04-28'],
      [60, 'partiel', '2027-04-28'],
    ]);
  },
  '2027-03-20': async () => {
    // Yasmine was enrolled for tuition alone, and the switch only updates an existing row, so the
    // services are offered first. March is invoiced on the 31st this year, which is why her
    // canteen counts from March.
    await db.exec(`select private.offer_services('directrice@autre.test')`);
    await switchCanteen(yasmine, true);
  },
  '2027-04-02': async () => {
    // April was billed whole the day before. Accepting the request now must not add a charge, so
    // the unpaid week invoices stay cancelled and the shared one is down to the 30 that were paid.
    await direction
      .rpc('rpc_validate_meal_reservation', {
        p_reservation_id: askedLunch,
        p_validated_by: user(201),
      })
      .throwOnError();
    assert.deepEqual(await mealInvoices(), [
      [130, 'annule', '2027-04-28'],
      [130, 'annule', '2027-04-28'],
      [30, 'paye', '2027-04-28'],
    ]);
    const { data: meals } = await direction
      .from('meal_reservations')
      .select('date, invoice_id')
      .eq('student_id', yasmine)
      .eq('status', 'confirmee')
      .throwOnError();
    // Five meals in each of the two weeks, plus those of the 20th, 21st and 22nd. The bookings all
    // stand, but only one meal still hangs on an invoice, since the 30 paid covers one.
    assert.equal(meals.length, 13);
    assert.deepEqual(
      meals.filter(({ invoice_id }) => invoice_id).map(({ date }) => date),
      ['2027-04-20'],
    );
  },

  // Money that comes in part, is declared, and is recorded by the office too.
  '2027-04-10': async () => {
    // The invoice is 1850. After 850 the family declares the remaining 1000, which does not
    // reserve it: the office records 500 and 500 is left, so confirming 1000 exceeds the rest.
    // Another 500 settles the invoice, and confirming is refused for that reason instead.
    const [april] = await invoicesOf(wassim, '2027-04');
    await pay(april!, 850);
    const declared = await declare(april!, 1000);
    await pay(april!, 500);
    const confirm = () => direction.rpc('rpc_confirm_payment', declared);
    assert.equal(refusal(await confirm()), 'AMOUNT_EXCEEDS_REMAINING');
    await pay(april!, 500);
    assert.equal(refusal(await confirm()), 'INVOICE_ALREADY_PAID');
    await direction
      .from('payments')
      .update({ status: 'annule' })
      .eq('id', declared.p_payment_id)
      .throwOnError();
    // The office withdraws a declaration that its own entries have overtaken, and the family must
    // not be told that a payment was refused.
    assert.deepEqual(await toldOf(april!, 'payment_refused'), []);
  },
  // Rania moves up to a level that has no price for the canteen.
  '2027-04-20': () =>
    db.exec(`
      insert into public.classes (id, school_id, school_year_id, level_id, name, capacity)
      select '${id(3, 202)}', school_id, '${year}', id, 'Les Lunes', 12 from public.levels
      where school_id = '${school}' and name = 'MS';
      delete from public.level_fees f using public.levels l
      where l.id = f.level_id and l.school_id = '${school}' and l.name = 'MS'
        and f.fee_type_id = '${fee('Cantine')}';
      update public.students set class_id = '${id(3, 202)}' where id = '${rania}'`),

  // Yasmine eats at home from the days before May's invoices on, and is back on the last day of June: only on that day is
  // June billed to her.
  '2027-04-25': () => setting({ auto_invoice_day: 3 }),
  '2027-05-02': () => switchCanteen(yasmine, false),
  '2027-06-30': async () => {
    await switchCanteen(yasmine, true);
    // May stays unbilled because her canteen was off when it was invoiced. June would give one
    // invoice today, but this is a dry run and stores nothing. On 2 July the same month gives 0,
    // and June is absent from her canteen months at the end.
    assert.deepEqual([await runByHand('2027-05'), await runByHand('2027-06', true)], [0, 1]);
  },
  '2027-07-02': async () => assert.equal(await runByHand('2027-06'), 0),

  // Of May's invoices one is paid in part and one is declared in full.
  '2027-05-10': async () => {
    const [[part], [whole]] = [
      await invoicesOf(rania, '2027-05'),
      await invoicesOf(wassim, '2027-05'),
    ];
    // Recorded by the office, so it lowers the rest at once. The other invoice is merely declared
    // by the parent and not confirmed.
    await pay(part!, 300);
    await declare(whole!, whole!.total_mad);
  },
  '2027-06-02': async () => {
    const [[part], [whole]] = [
      await invoicesOf(rania, '2027-05'),
      await invoicesOf(wassim, '2027-05'),
    ];
    // The jobs did not run from 29 May to 1 June, so the reminder is sent late, but still once and
    // for the rest after the 300. A family that has declared the full amount gets none.
    assert.deepEqual(await toldOf(part!, 'payment_reminder'), [part!.total_mad - 300]);
    assert.deepEqual(await toldOf(whole!, 'payment_reminder'), []);
  },

  // A first invoice that is paid when the child has moved up into the next school year, which costs less.
  '2027-05-12': () => enrolToPay(ilyas, 'Ilyas', '2027-05', { Scolarité: 1500 }),
  '2027-08-18': () =>
    db.exec(`
      insert into public.school_years (id, school_id, name, start_date, end_date, status)
      values ('${id(2, 202)}', '${school}', '2027-2028', '2027-09-01', '2028-07-15', 'draft');
      insert into public.classes (id, school_id, school_year_id, level_id, name, capacity)
      select '${id(3, 203)}', school_id, '${id(2, 202)}', id, 'Les Soleils', 12 from public.levels
      where school_id = '${school}' and name = 'MS';
      select private.begin_school_year('directrice@autre.test', '2027-2028');
      select private.promote_children('directrice@autre.test')`),
  '2027-08-20': () => settle(ilyas),
  '2027-08-21': async () => {
    // May's first invoice of 1500, then June and July at 1400 each. They belong to the year that
    // has ended, although the child is already in a class of the next one.
    assert.deepEqual(
      (await invoicesOf(ilyas)).map((one) => one.total_mad),
      [1500, 1400, 1400],
    );
    // By hand, a month of the ended year can no longer be invoiced, even though Ilyas has just
    // been billed for June.
    const june = { p_school_id: school, p_period: '2027-06' };
    assert.equal(
      refusal(await direction.rpc('auto_generate_invoices', june)),
      'OUTSIDE_SCHOOL_YEAR',
    );
  },
};

/** The fees to which somebody was subscribed when their month was invoiced. */
const noteSubscriptions = () =>
  db.exec(`
    create table if not exists public.due (month text, student uuid, fee uuid);
    insert into public.due
    select r.period, s.id, v.fee_type_id
    from public.auto_invoice_runs r
    join public.students s on s.school_id = r.school_id and s.status = 'actif'
    join public.classes c on c.id = s.class_id
    join public.student_services v on v.student_id = s.id and v.school_year_id = s.school_year_id and v.is_active
    join public.fee_types t on t.id = v.fee_type_id and t.frequency = 'mensuel'
    join public.level_fees f on f.fee_type_id = t.id and f.level_id = c.level_id
    where r.school_id = '${school}' and r.triggered_by is null and r.period not in (select month from public.due)`);
/** Those that do not stand on one invoice, and single meals that are charged on top. */
const wrongs = async () =>
  (
    await db.query(`
      select d.month, s.first_name, t.name, count(i.id)
      from public.due d
      join public.students s on s.id = d.student
      join public.fee_types t on t.id = d.fee
      left join public.invoice_lines l on l.fee_type_id = d.fee and d.month = any (l.covered_periods)
      left join public.invoices i on i.id = l.invoice_id and i.student_id = d.student and i.status <> 'annule'
      group by 1, 2, 3, d.student having count(i.id) <> 1
      union all
      select to_char(single.booking_day, 'YYYY-MM'), single.description, 'Twice', 1
      from public.invoice_lines single
      join public.invoices i on i.id = single.invoice_id and i.status <> 'annule'
      where i.school_id = '${school}' and single.booking_id is not null and not private.is_paid_for(single.booking_id)
        and private.is_billed(i.student_id, single.fee_type_id, array[to_char(single.booking_day, 'YYYY-MM')])`)
  ).rows;

/** The day after the invoices are due, and some more. */
const ASLEEP = ['2027-05-29', '2027-05-30', '2027-05-31', '2027-06-01'];

test('a school year bills each fee of each month once, and every screen asks for the same rest', async () => {
  // The year runs from September to mid-July, which gives eleven months to bill. The trigger
  // stamps each run with the school's own time. Of the two reductions only the first is automatic,
  // and the second must not turn up in any total.
  await db.exec(`
    update public.school_years set name = '2026-2027', start_date = '2026-09-01', end_date = '2027-07-15'
    where id = '${year}';
    -- The year is another than the real one, in which the rows are written.
    alter table public.students alter created_at set default '2026-09-01';
    update public.students set created_at = default where school_id = '${school}';
    create function public.date_run() returns trigger language plpgsql as $$
    begin new.started_at := private.school_now(new.school_id); return new; end $$;
    create trigger runs_date before insert on public.auto_invoice_runs
      for each row execute function public.date_run();
    insert into public.reductions (id, school_id, name, type, value, is_auto) values
      ('${id(9, 1)}', '${school}', 'Remise', 'fixe', 100, true),
      ('${id(9, 2)}', '${school}', 'Sur demande', 'fixe', 50, false)`);
  await setting({ auto_invoice_enabled: true });
  // Enrolled before the first morning, so that September's run already bills her.
  await enrol(yasmine, 'Yasmine', ['Scolarité'], { p_use_existing: true, p_family_id: family });
  // Dates in this form sort as text, so the comparison works on strings. The last day played is 24
  // August.
  for (let day = '2026-09-01'; day < '2027-08-25'; day = plus(day, 1)) {
    // The jobs run twice a day, and the second run must not bill anything again. On the days in
    // `ASLEEP` neither the clock nor the jobs move, but the steps after this loop still take
    // place.
    for (const time of ASLEEP.includes(day) ? [] : ['00:05', '07:05']) {
      await setClock(db, `timestamp '${day} ${time}'`);
      await db.query('select public.run_daily_jobs($1)', [school]);
    }
    // Must come after the jobs and before the day's event. Otherwise a canteen switched off on the
    // day of invoicing would be missing from what the month owes. A month already noted is not
    // noted again.
    await noteSubscriptions();
    // Most dates have no event. The await is also what sends a request that an event merely
    // returns.
    await days[day]?.();
    // `wrongs` counts the valid invoices for each noted fee and month, so it reports 0 as well as
    // 2. By the 12th the month's corrections have been made.
    if (day.endsWith('-12')) assert.deepEqual(await wrongs(), [], day);
    // Forty days before the 20th falls in the previous month: from 20 October it is 10 September,
    // so September is paid. Months without an open invoice are skipped.
    if (day.endsWith('-20')) await settle(wassim, plus(day, -40).slice(0, 7));
  }

  // Unfolds the covered months of every valid invoice line. A month billed twice would appear
  // twice, and a forgotten one would leave a gap. Sorting uses the full month, so 09 to 12 of 2026
  // come before 01 of 2027, although only the last two digits are shown.
  const { rows: billed } = await db.query<{ name: string; fee: string; months: string }>(`
    select s.first_name as name, t.name as fee, string_agg(substr(month, 6), ' ' order by month) as months
    from public.invoices i
    join public.invoice_lines l on l.invoice_id = i.id
    join public.fee_types t on t.id = l.fee_type_id
    join public.students s on s.id = i.student_id, unnest(l.covered_periods) month
    where i.school_id = '${school}' and i.status <> 'annule'
    group by 1, 2 order by 1, 2`);
  const whole = '09 10 11 12 01 02 03 04 05 06 07';
  assert.deepEqual(
    billed.map((one) => [one.name, one.fee, one.months]),
    [
      ['Ilyas', 'Scolarité', '05 06 07'],
      ['Nour', 'Cantine', whole],
      ['Nour', 'Scolarité', whole],
      ['Rania', 'Cantine', '09 10 11 12 01 02 03 04'],
      ['Rania', 'Scolarité', whole],
      ['Wassim', 'Cantine', whole],
      ['Wassim', 'Scolarité', whole],
      ['Yasmine', 'Cantine', '03 04 07'],
      ['Yasmine', 'Scolarité', whole],
    ],
  );

  // One run a month, which tells what it could not bill.
  const { data: runs } = await direction
    .from('auto_invoice_runs')
    .select('period, status, invoices_created, invoices_skipped, errors, open_children')
    .is('triggered_by', null)
    .order('period')
    .throwOnError();
  const unpriced = [
    {
      child: rania,
      name: 'Rania Sbihi',
      kind: 'unpriced',
      service: 'Cantine',
      error: 'Rania Sbihi : Cantine sans tarif pour son niveau',
    },
  ];
  // September has 3 invoices: Rania, Wassim and Yasmine. Nour makes 4 from October and Ilyas 5
  // from June. Invoices made up later count in their own month's run, such as Wassim's for March,
  // whose error is gone too. From May on, Rania's canteen has no price and is reported each month.
  assert.deepEqual(
    runs.map((run) => Object.values(run)),
    whole
      .split(' ')
      .map((month, place) => [
        `${place < 4 ? 2026 : 2027}-${month}`,
        'completed',
        3 + Number(place > 0) + Number(place > 8),
        0,
        place < 8 ? [] : unpriced,
        [],
      ]),
  );

  const open = (
    await Promise.all([rania, wassim, nour, yasmine, ilyas].map((student) => invoicesOf(student)))
  ).flat();
  // Adds up the totals and takes off confirmed payments only, so money that is declared or
  // cancelled still counts as unpaid.
  const rest = open.reduce(
    (sum, { total_mad, payments }) =>
      payments.reduce((left, one) => left - (one.status === 'confirme' ? one.amount_mad : 0), sum) +
      total_mad,
    0,
  );
  const { data: figures } = await direction
    .rpc('get_director_kpis', { p_school_id: school, p_date: '2027-08-01' })
    .throwOnError();
  const { data: families } = await direction
    .rpc('get_families_with_balance', { p_school_id: school })
    .throwOnError();
  const { rows: asked } = await db.query<{ rest: number }>(
    `select sum(rest)::float as rest from public.invoices i, private.invoice_sums(i.id)
     where school_id = $1 and status not in ('annule', 'paye')`,
    [school],
  );
  // Without this, three figures of zero would agree and prove nothing.
  assert.ok(rest > 0);
  assert.deepEqual(
    [
      (figures as { unpaid: number }).unpaid,
      families.reduce((sum, one) => sum + one.balance, 0),
      asked[0]!.rest,
    ],
    [rest, rest, rest],
  );
});
