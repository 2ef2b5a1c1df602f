/*
 * Checks billing from the single invoice to whole lists: how payments move an invoice's status,
 * how a parent's declaration waits for the direction, what an automatic run bills, and whether
 * lists and totals agree. The helpers fill in one family and one child, so a test states only
 * amounts and exceptions, and reads the status back instead of assuming it. The tests share one
 * database and depend on their order: those on the other school move its year, then switch off its
 * reductions, and at last replace its invoices.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { child, id, leaving, refusal, school, setClock, startDemo, user } from './demo.ts';

const { backend, direction, teacher, parent, otherParent } = await startDemo();

/**
 * The family of `parent`; that of `otherParent` is id(6, 2).
 */
const family = id(6, 1);
/**
 * The due date is long past, so an unpaid invoice made here is late from the start. Without a
 * period it bills no particular month, and `more` can replace any of the values.
 */
const invoice = (total: number, period?: string, more: object = {}) =>
  direction.rpc('rpc_create_invoice', {
    p_school_id: school,
    p_school_year_id: id(2, 1),
    p_family_id: family,
    p_student_id: child(1),
    p_total_mad: total,
    p_lines: [{ fee_type_id: null, description: 'Scolarité', amount_mad: total }],
    p_due_date: '2020-01-28',
    p_period: period,
    ...more,
  });
/**
 * Records money that the school has received: it counts at once, without a confirmation.
 */
const pay = (invoiceId: string, amount: number, client = direction) =>
  client.rpc('rpc_create_payment', {
    p_invoice_id: invoiceId,
    p_family_id: family,
    p_school_id: school,
    p_amount_mad: amount,
    p_method: 'especes',
    p_received_by: user(1),
    p_payment_date: '2020-01-10',
  });
/**
 * Records what a parent says it has paid, which changes nothing on the invoice until the direction
 * confirms it. The declaring user follows the client, so a refusal for otherParent concerns the
 * family and not a borrowed user id.
 */
const declare = (invoiceId: string, amount: number, receipt?: string, client = parent) =>
  client.rpc('rpc_declare_payment', {
    p_invoice_id: invoiceId,
    p_family_id: family,
    p_school_id: school,
    p_amount_mad: amount,
    p_method: 'virement',
    p_declared_by: client === parent ? user(101) : user(102),
    p_payment_date: '2020-01-10',
    p_receipt_url: receipt,
  });
const paymentOf = ({ data }: Awaited<ReturnType<typeof pay>>) =>
  (data as { payment_id: string }).payment_id;
const statusOf = async (invoiceId: string) =>
  (await direction.from('invoices').select('status').eq('id', invoiceId).single().throwOnError())
    .data.status;
/**
 * Returns the changed rows, so an update that reaches none shows as an empty list.
 */
const changeStatus = (invoiceId: string, status: string) =>
  direction.from('invoices').update({ status }).eq('id', invoiceId).select('id');

test('an invoice follows its payments, there and back', async () => {
  const { data: made } = await invoice(1000, '2020-01').throwOnError();
  assert.match(made.invoice_number, /^F\d{4}-\d{5}$/);
  assert.deepEqual(
    [made.status, made.billed_parent_name, made.billed_child_name],
    ['en_retard', 'Omar El Idrissi', 'Lina El Idrissi'],
  );
  // The same child already has an invoice for this month.
  assert.equal(refusal(await invoice(1000, '2020-01')), 'DUPLICATE_INVOICE');
  // Sent as a string, since JSON has no such number, while PostgreSQL's numeric type does accept
  // NaN. It has to be refused expressly.
  assert.equal(refusal(await invoice('NaN' as never)), 'BAD_INVOICE');

  const first = paymentOf(await pay(made.id, 400).throwOnError());
  assert.equal(await statusOf(made.id), 'partiel');
  // 1000 less 400 leaves 600, so 600.01 is one centime too much, while exactly 600 settles the
  // invoice.
  assert.equal(refusal(await pay(made.id, 600.01)), 'AMOUNT_EXCEEDS_REMAINING');
  assert.equal(refusal(await pay(made.id, 0)), 'BAD_AMOUNT');
  const second = paymentOf(await pay(made.id, 600).throwOnError());
  assert.equal(await statusOf(made.id), 'paye');
  assert.equal(refusal(await pay(made.id, 1)), 'INVOICE_ALREADY_PAID');
  // An invoice with confirmed payments cannot be cancelled; they have to be taken back first, as
  // below.
  assert.equal(refusal(await changeStatus(made.id, 'annule')), 'INVOICE_HAS_PAYMENTS');

  // The status goes back step by step: with 400 left it is partly paid, and with nothing left it
  // is late again because of its due date.
  await direction.rpc('rpc_cancel_payment', { p_payment_id: second }).throwOnError();
  assert.equal(await statusOf(made.id), 'partiel');
  await direction.rpc('rpc_cancel_payment', { p_payment_id: first }).throwOnError();
  assert.equal(await statusOf(made.id), 'en_retard');
  // Paid is a result of payments and cannot be set by hand, not even by the direction.
  assert.equal(refusal(await changeStatus(made.id, 'paye')), 'ACCESS_DENIED');

  await changeStatus(made.id, 'annule').throwOnError();
  // A cancelled invoice cannot be opened again.
  assert.equal(refusal(await changeStatus(made.id, 'en_attente')), 'ACCESS_DENIED');
  assert.equal(refusal(await pay(made.id, 1000)), 'INVOICE_CANCELLED');
  assert.equal(refusal(await pay(id(1, 9), 1000)), 'INVOICE_NOT_FOUND');
  // The cancelled invoice no longer occupies the month, which was refused as a duplicate above.
  await invoice(900, '2020-01').throwOnError();
});

test('a child who waits for its first payment is admitted by it', async () => {
  // The child's one invoice, still unpaid; its family is not the one that the helpers fill in,
  // hence a payment function of its own below.
  const { data: open } = await direction
    .from('invoices')
    .select('id, family_id, total_mad')
    .eq('student_id', child(36))
    .single()
    .throwOnError();
  const childStatus = async () =>
    (await direction.from('students').select('status').eq('id', child(36)).single().throwOnError())
      .data.status;
  const payPart = (amount: number) =>
    direction
      .rpc('rpc_create_payment', {
        p_invoice_id: open.id,
        p_family_id: open.family_id,
        p_school_id: school,
        p_amount_mad: amount,
        p_method: 'cheque',
        p_received_by: user(1),
        p_payment_date: '2020-01-10',
      })
      .throwOnError();
  await payPart(100);
  // A part of the sum does not admit the child; the rest does.
  assert.equal(await childStatus(), 'paiement_requis');
  await payPart(open.total_mad - 100);
  assert.equal(await childStatus(), 'actif');

  // A corrected invoice was paid, and the wrong one cancelled.
  const wait = () =>
    direction.from('students').update({ status: 'paiement_requis' }).eq('id', child(36));
  await wait().throwOnError();
  const { data: wrong } = await invoice(70, undefined, {
    p_family_id: open.family_id,
    p_student_id: child(36),
  }).throwOnError();
  // With 70 still owed on the new invoice the child keeps waiting.
  assert.equal(await childStatus(), 'paiement_requis');
  // Cancelling removes the last open sum, and the first invoice is paid, so the child is admitted
  // without another payment.
  await changeStatus(wrong.id, 'annule').throwOnError();
  assert.equal(await childStatus(), 'actif');

  // It was paid while the child was withdrawn.
  await wait().throwOnError();
  const left = id(1, 9);
  await direction
    .rpc('withdraw_student', { ...leaving(child(36), '2026-01-31'), p_id: left })
    .throwOnError();
  await direction.rpc('cancel_withdrawal', { p_withdrawal_id: left }).throwOnError();
  // Undoing the withdrawal does not restore the waiting status, because the first invoice has been
  // paid.
  assert.equal(await childStatus(), 'actif');
});

test('a parent declares what is left, and the direction decides once', async () => {
  const { data: made } = await invoice(1000.1, '2020-02').throwOnError();
  await pay(made.id, 300.2).throwOnError();
  const refuse = (paymentId: string) =>
    direction.from('payments').update({ status: 'annule' }).eq('id', paymentId).select('id');

  // 1000.1 less 300.2 leaves 699.9, so 700 is ten centimes too much.
  assert.equal(refusal(await declare(made.id, 700)), 'AMOUNT_EXCEEDS_REMAINING');
  assert.equal(refusal(await declare(made.id, 100, undefined, otherParent)), 'ACCESS_DENIED');
  // What a phone makes of 1000.1 - 300.2.
  const refused = paymentOf(await declare(made.id, 699.9000000000001).throwOnError());
  // The declaration leaves the status alone but takes up the rest: while it waits, not even 1 more
  // can be declared.
  assert.equal(await statusOf(made.id), 'partiel');
  assert.equal(refusal(await declare(made.id, 1)), 'AMOUNT_FULLY_COVERED');
  const { data: pending } = await direction
    .rpc('fetch_pending_payments_with_types', { p_school_id: school })
    .throwOnError();
  // The tiny remainder of the phone's arithmetic is gone: the amount is kept as 699.9.
  assert.deepEqual(
    pending.filter((one) => one.id === refused).map((one) => [one.amount_mad, one.father_name]),
    [[699.9, 'Omar El Idrissi']],
  );
  // Refusing the declaration frees its amount, so the same sum can be declared again below.
  assert.equal((await refuse(refused).throwOnError()).data.length, 1);

  const declared = paymentOf(await declare(made.id, 699.9).throwOnError());
  const confirm = (client: typeof direction) =>
    client.rpc('rpc_confirm_payment', { p_payment_id: declared });
  assert.equal(refusal(await confirm(parent)), 'ACCESS_DENIED');
  await confirm(direction).throwOnError();
  assert.equal(await statusOf(made.id), 'paye');
  // The decision is made once; a second confirmation must not count the money twice.
  assert.equal(refusal(await confirm(direction)), 'PAYMENT_NOT_PENDING');
  // From a list that still shows it.
  assert.equal((await refuse(declared).throwOnError()).data.length, 0);
  assert.equal(await statusOf(made.id), 'paye');
  const { data: notices } = await parent
    .from('notifications')
    .select('kind')
    .eq('entity_id', made.id)
    .order('created_at')
    .throwOnError();
  // One notice for each decision, in order. The cash payment and the late attempt to refuse left
  // none.
  assert.deepEqual(notices, [{ kind: 'payment_refused' }, { kind: 'payment_confirmed' }]);

  // The money arrives at the desk while the declaration for the same sum still waits, so
  // confirming it would exceed the invoice.
  const { data: paidTwice } = await invoice(300).throwOnError();
  const declaredAgain = paymentOf(await declare(paidTwice.id, 300).throwOnError());
  await pay(paidTwice.id, 300).throwOnError();
  assert.equal(
    refusal(await direction.rpc('rpc_confirm_payment', { p_payment_id: declaredAgain })),
    'INVOICE_ALREADY_PAID',
  );

  // A waiting declaration does not prevent the cancellation, unlike a confirmed payment.
  // Afterwards it can only be refused, not confirmed.
  const { data: late } = await invoice(500).throwOnError();
  const onCancelled = paymentOf(await declare(late.id, 500).throwOnError());
  await changeStatus(late.id, 'annule').throwOnError();
  assert.equal(
    refusal(await direction.rpc('rpc_confirm_payment', { p_payment_id: onCancelled })),
    'INVOICE_CANCELLED',
  );
  assert.equal((await refuse(onCancelled).throwOnError()).data.length, 1);

  const allow = (enabled: boolean) =>
    direction
      .from('school_config')
      .update({ parent_payment_declaration_enabled: enabled })
      .eq('school_id', school)
      .throwOnError();
  await allow(false);
  // The switch is checked before the amount, as this invoice is already paid in full.
  assert.equal(refusal(await declare(made.id, 1)), 'DECLARATION_DISABLED');
  // The tests below declare payments again.
  await allow(true);
});

test('a declaration that was confirmed by mistake waits again, and its family reads no more of it', async () => {
  const { data: made } = await invoice(1000).throwOnError();
  const payments: string[] = [];
  // 300 and 500 are declared and confirmed, and the 200 in cash complete the 1000.
  for (const amount of [300, 500]) {
    payments.push(paymentOf(await declare(made.id, amount).throwOnError()));
    await direction.rpc('rpc_confirm_payment', { p_payment_id: payments.at(-1)! }).throwOnError();
  }
  const cash = paymentOf(await pay(made.id, 200).throwOnError());
  const takeBack = (payment: string) =>
    direction.rpc('rpc_cancel_payment', { p_payment_id: payment });
  // The amounts that still wait for a decision on this invoice alone, as the school's list also
  // holds others.
  const waiting = async () =>
    (
      await direction
        .rpc('fetch_pending_payments_with_types', { p_school_id: school })
        .throwOnError()
    ).data.flatMap((one) => (one.invoice_id === made.id ? [one.amount_mad] : []));
  const told = async () =>
    (
      await parent
        .from('notifications')
        .select('kind, amount:details->amount')
        .eq('entity_id', made.id)
        .order('created_at')
        .throwOnError()
    ).data.map(({ kind, amount }) => `${kind} ${amount}`);

  // The cash payment brings no notice.
  assert.deepEqual(await told(), ['payment_confirmed 300', 'payment_confirmed 500']);
  await takeBack(payments[0]!).throwOnError();
  // Taken back, the declaration waits again and so is no longer confirmed; a second call has
  // nothing to undo.
  assert.equal(refusal(await takeBack(payments[0]!)), 'PAYMENT_NOT_CONFIRMED');
  await takeBack(cash).throwOnError();
  // Only the declared 300 waits again. The 200 in cash do not, since nobody declared them, and the
  // notice of the 300 has gone with its confirmation.
  assert.deepEqual([await waiting(), await told()], [[300], ['payment_confirmed 500']]);

  // The invoice was wrong: the money is recorded on another one, so nobody is told of a refusal.
  await takeBack(payments[1]!).throwOnError();
  // The cancellation has to come before the refusal of the payments: on an invoice that still
  // stands, a refusal sends the family a notice.
  await changeStatus(made.id, 'annule').throwOnError();
  await direction.from('payments').update({ status: 'annule' }).in('id', payments).throwOnError();
  assert.deepEqual([await waiting(), await told()], [[], []]);
});

test('a receipt is a file of this invoice in our own storage', async () => {
  const { data: made } = await invoice(1000).throwOnError();
  // The path names the school and the invoice; by it the storage tells whose receipt it is and who
  // may write or read it.
  const path = `payment-receipts/${school}/${made.id}_1700000000000.jpg`;
  const receipts = (client: typeof direction) => client.storage.from('payment-receipts');
  const send = (client: typeof direction) =>
    receipts(client).upload(path, Buffer.from('x'), { contentType: 'image/jpeg', upsert: true });
  assert.ok((await send(otherParent)).error);
  assert.equal((await send(parent)).error, null);
  assert.equal((await receipts(direction).createSignedUrl(path, 60)).error, null);
  assert.ok((await receipts(otherParent).createSignedUrl(path, 60)).error);

  // A declaration carries the signed address of the file, so the altered ones below start from a
  // real one.
  const { data } = await receipts(parent).createSignedUrl(path, 60);
  const address = data!.signedUrl;
  // Each keeps parts of the real address but changes what it leads to: another host, the real host
  // pushed into the path, the real address pushed into the query, another invoice, another bucket,
  // and a path that climbs out of its folder.
  const strange = [
    address.replace(backend.url, 'https://stranger.example'),
    address.replace('://', '://stranger.example/'),
    `https://stranger.example/?${address}`,
    address.replace(made.id, id(1, 9)),
    address.replace('sign/payment-receipts/', 'sign/gallery/'),
    address.replace('_1700000000000', '_/../../x'),
  ];
  // The amount is small enough to be accepted, so the address alone causes the refusal.
  for (const one of strange) assert.equal(refusal(await declare(made.id, 10, one)), 'BAD_RECEIPT');
  await declare(made.id, 10, address).throwOnError();
  await declare(made.id, 10, '').throwOnError();
});

test('parents read the bills of their family, staff all, and nobody writes them', async () => {
  // Counts lines and payments directly as well as through their invoices. If the direct count were
  // higher, a client could see parts of bills whose invoice is hidden from it.
  const seen = async (client: typeof direction) => {
    const { data } = await client
      .from('invoices')
      .select('family_id, invoice_lines(id), payments(id)')
      .throwOnError();
    // With `head` only the count comes back, without the rows.
    const { count: lines } = await client
      .from('invoice_lines')
      .select('*', { count: 'exact', head: true });
    const { count: payments } = await client
      .from('payments')
      .select('*', { count: 'exact', head: true });
    assert.deepEqual(
      [lines, payments],
      [data.flatMap((one) => one.invoice_lines).length, data.flatMap((one) => one.payments).length],
    );
    return new Set(data.map((one) => one.family_id));
  };
  assert.deepEqual(await seen(parent), new Set([family]));
  assert.deepEqual(await seen(otherParent), new Set([id(6, 2)]));
  assert.deepEqual(
    await seen(await backend.signIn('directrice@autre.test')),
    new Set([id(6, 201)]),
  );
  // The teacher sees the invoices of 34 families, not just those of the own class.
  assert.equal((await seen(teacher)).size, 34);

  for (const client of [parent, teacher]) {
    const { data: changed } = await client
      .from('invoices')
      .update({ status: 'annule' })
      .eq('family_id', family)
      .select('id')
      .throwOnError();
    // The update does not fail, it finds no row that this client may change.
    assert.deepEqual(changed, []);
    for (const name of [
      'fetch_pending_payments_with_types',
      'get_families_with_balance',
      'get_family_totals',
    ] as const)
      assert.equal(refusal(await client.rpc(name, { p_school_id: school })), 'ACCESS_DENIED');
  }
  // No such invoice exists, yet the answer is not INVOICE_NOT_FOUND: the right is checked first,
  // so a parent learns nothing about ids.
  assert.equal(refusal(await pay(id(1, 9), 1, parent)), 'ACCESS_DENIED');
});

test('a family finds its invoices by the months that they bill, and what it has paid', async () => {
  // `newest` limits how many of the latest invoices are listed, and without a child the whole
  // family is meant.
  const invoices = async (newest: number, child_id?: string, client = parent) =>
    (
      await client
        .rpc('list_family_invoices', {
          p_school_id: school,
          p_family_id: family,
          p_limit: newest,
          p_student_id: child_id,
        })
        .throwOnError()
    ).data;
  // `whose` names either a child or a family.
  const balance = async (whose: object, client = parent) =>
    (
      await client
        .rpc('get_billing_balance', { p_school_id: school, ...whose })
        .single()
        .throwOnError()
    ).data;

  const { data: year } = await direction
    .from('school_years')
    .select('start_date')
    .eq('status', 'active')
    .single()
    .throwOnError();
  // The month in which the active school year begins, such as 2025-09 for a start on 2025-09-01.
  const first = year.start_date.slice(0, 7);
  // Without arguments the line covers no month, and then the invoice's own period is what remains.
  const line = (...covered_periods: string[]) => ({
    p_lines: [{ description: 'Scolarité', amount_mad: 10, covered_periods }],
  });
  // Taken beforehand, because the child already has invoices and only the difference can be
  // foreseen.
  const before = await balance({ p_student_id: child(2) });
  const made = [];
  for (const [period, more] of [
    ['2019-05', line('2019-07', first, '2019-06')],
    ['2019-04', line()],
    [undefined, line()],
  ] as const) {
    const { data } = await invoice(10, period, { ...more, p_student_id: child(2) }).throwOnError();
    made.push(data.id);
  }
  await pay(made[1]!, 4).throwOnError();

  const all = await invoices(1000, child(2));
  // The newest come first. The months of the lines win over the period, for 2019-05 appears
  // nowhere, and they come out sorted though they were entered mixed. Without either the list is
  // empty.
  assert.deepEqual(
    all.slice(0, 3).map((one) => [one.id, one.months]),
    [
      [made[2], []],
      [made[1], ['2019-04']],
      [made[0], ['2019-06', '2019-07', first]],
    ],
  );
  // The newest, and beyond them whatever bills a month of this school year.
  const few = (await invoices(1, child(2))).map((one) => one.id);
  // A limit of 1 gives made[2], the newest. made[0] follows since it bills a month of the active
  // year, and made[1], which bills only 2019-04, is left out.
  assert.deepEqual([few.slice(0, 2), few.includes(made[1]!)], [[made[2], made[0]], false]);
  assert.deepEqual(await invoices(1000, undefined, otherParent), []);

  const after = await balance({ p_student_id: child(2) });
  // Compares in whole centimes: three invoices of 10 give 3000, the payment of 4 gives 400.
  const more = (key: 'total_invoiced' | 'total_paid') =>
    Math.round((after[key] - before[key]) * 100);
  assert.deepEqual([more('total_invoiced'), more('total_paid')], [3000, 400]);
  const { data: families } = await direction
    .rpc('get_families_with_balance', { p_school_id: school })
    .throwOnError();
  const { total_invoiced, total_paid } = families.find((one) => one.id === family)!;
  // The balance of one family and its row in the list of all families are worked out by different
  // functions and must agree.
  assert.deepEqual(await balance({ p_family_id: family }), {
    total_invoiced,
    total_paid,
    balance: Math.round((total_invoiced - total_paid) * 100) / 100,
  });
  // Another family's balance is zero and not a refusal.
  assert.equal((await balance({ p_family_id: family }, otherParent)).total_invoiced, 0);
});

test('the balances of the families add up to the key figures', async () => {
  const { data: families } = await direction
    .rpc('get_families_with_balance', { p_school_id: school })
    .throwOnError();
  // No attendance is expected on this date, which makes presence and incidents 0, while the sums
  // of money do not depend on it.
  const { data: figures } = await direction
    .rpc('get_director_kpis', { p_school_id: school, p_date: '2020-01-01' })
    .throwOnError();
  // Adds in whole centimes and divides once at the end, so that fractions such as 0.1 do not
  // drift. The factor does no harm to the count of children.
  const sum = (key: 'total_invoiced' | 'total_paid' | 'balance' | 'student_count') =>
    families.reduce((total, one) => total + Math.round(one[key] * 100), 0) / 100;
  // Sums of zero would agree as well and prove nothing.
  assert.ok(sum('balance') > 0);
  assert.deepEqual(figures, {
    totalStudents: sum('student_count'),
    presentToday: 0,
    presenceRate: 0,
    totalInvoiced: sum('total_invoiced'),
    totalPaid: sum('total_paid'),
    unpaid: sum('balance'),
    incidents: 0,
  });
});

test('an automatic run gives the reductions that apply by themselves, and makes nothing twice', async () => {
  const otherDirection = await backend.signIn('directrice@autre.test');
  const otherSchool = id(1, 2);
  // Moves the other school's year far ahead. Its last month is 2060-07, so a run for 2060-08 falls
  // outside.
  await otherDirection
    .from('school_years')
    .update({ start_date: '2059-09-01', end_date: '2060-07-15' })
    .eq('id', id(2, 2))
    .throwOnError();
  const { data: fees } = await otherDirection.from('fee_types').select('id, name').throwOnError();
  const fee = (name: string) => fees.find((one) => one.name === name)!.id;
  await otherDirection
    .from('level_fees')
    .update({ amount_mad: 500 })
    .eq('fee_type_id', fee('Cantine'))
    .throwOnError();
  // One month: 1500 - (150 + the larger of 112.5 and 75), 500 - (50 + 37.5), each reduction rounded.
  const common = {
    school_id: otherSchool,
    is_auto: true,
    min_children: 2,
    cumul_rule: 'cumul',
    applies_to: [] as string[],
    applies_to_duration: 'tous',
  };
  // Of the reductions with this rule only the largest counts on a line, while 'cumul' adds up. B's
  // fixed 150 is shared by price: 1500 of 2000 gives 112.5 on tuition, which beats C's 75, and 500
  // of 2000 gives 37.5 on meals.
  const best = { ...common, cumul_rule: 'meilleure_seule' };
  // Only A, B and C take effect. D wants three children where this family has two, E is for yearly
  // billing and F is not automatic; at 50 % each of these would show in the totals.
  const { data: reductions } = await otherDirection
    .from('reductions')
    .insert([
      { ...common, name: 'A', type: 'pourcentage', value: 10 },
      { ...best, name: 'B', type: 'fixe', value: 150, applies_to_duration: 'mensuel' },
      { ...best, name: 'C', type: 'pourcentage', value: 5, applies_to: [fee('Scolarité')] },
      { ...common, name: 'D', type: 'pourcentage', value: 50, min_children: 3 },
      { ...common, name: 'E', type: 'pourcentage', value: 50, applies_to_duration: 'annuel' },
      { ...common, name: 'F', type: 'pourcentage', value: 50, is_auto: false },
    ])
    .select('id, name')
    .throwOnError();

  const generate = (period: string, dryRun = false, client = otherDirection) =>
    client.rpc('auto_generate_invoices', {
      p_school_id: otherSchool,
      p_period: period,
      p_dry_run: dryRun,
      p_triggered_by: user(201),
    });
  const result = (created: number, skipped: number, total: number, dryRun = false) => ({
    dry_run: dryRun,
    invoices_created: created,
    invoices_skipped: skipped,
    total_amount: total,
    errors: [] as object[],
  });
  const run = async (period: string, dryRun?: boolean) =>
    (await generate(period, dryRun).throwOnError()).data;
  // The direction of one school cannot start a run for another.
  assert.equal(refusal(await generate('2060-01', false, direction)), 'ACCESS_DENIED');
  assert.equal(refusal(await generate('2060-08')), 'OUTSIDE_SCHOOL_YEAR');

  // The trial reports what a run would make but makes nothing, since the real run after it still
  // creates both invoices. 1500 - 263 and 500 - 88 make 1649, twice that is 3298.
  assert.deepEqual(await run('2060-01', true), result(2, 0, 3298, true));
  assert.deepEqual(await run('2060-01'), result(2, 0, 3298));
  // The repeat skips both children and bills nothing.
  assert.deepEqual(await run('2060-01'), result(0, 2, 0));
  const { data: made } = await otherDirection
    .from('invoices')
    .select(
      'id, student_id, total_mad, due_date, invoice_lines(description, amount_mad, reduction_amount, reduction_id, covered_periods)',
    )
    .eq('period', '2060-01')
    .order('student_id')
    .throwOnError();
  // A line has room for one reduction's id: it names A, although the amount includes B's share.
  const line = (description: string, amount_mad: number, reduction_amount: number) => ({
    description,
    amount_mad,
    reduction_amount,
    reduction_id: reductions.find((one) => one.name === 'A')!.id,
    covered_periods: ['2060-01'],
  });
  assert.deepEqual(
    { ...made[0], id: null },
    {
      id: null,
      student_id: child(201),
      total_mad: 1649,
      due_date: '2060-01-28',
      invoice_lines: [line('Cantine', 500, 88), line('Scolarité', 1500, 263)],
    },
  );
  // A is named on invoice lines, so the foreign key keeps it from being deleted.
  const { error } = await otherDirection
    .from('reductions')
    .delete()
    .eq('name', 'A')
    .eq('school_id', otherSchool);
  assert.match(error!.message, /invoice_lines_reduction_id_fkey/);

  // Cancelled for good by the direction.
  await otherDirection
    .from('invoices')
    .update({ status: 'annule', do_not_regenerate: true })
    .eq('id', made[0]!.id)
    .throwOnError();
  // The month stays empty for that child: a cancelled invoice marked this way is not made again.
  // The run counts it as skipped and adds one entry to `errors`, whose wording is left out of the
  // comparison.
  const { errors: named, ...again } = (await run('2060-01')) as ReturnType<typeof result>;
  assert.deepEqual([{ ...again, errors: [] }, named.length], [result(0, 2, 0), 1]);

  // Tuition paid ahead leaves the meals alone: 500 - 50 - 150, for B now falls on them whole. Not so where the tuition
  // had more than A's 10 %, which may have been B's.
  const ahead: [string[], number, number][] = [
    [['2060-02', '2060-03'], 0, 300],
    [['2060-05'], 150, 300],
    [['2060-06'], 263, 450],
  ];
  for (const [months, reduction, meals] of ahead) {
    await otherDirection
      .rpc('rpc_create_invoice', {
        p_school_id: otherSchool,
        p_school_year_id: id(2, 2),
        p_family_id: id(6, 201),
        p_student_id: child(202),
        p_total_mad: 1500 * months.length - reduction,
        p_period: months[0],
        p_lines: [
          {
            ...line('Scolarité', 1500 * months.length, reduction),
            fee_type_id: fee('Scolarité'),
            covered_periods: months,
          },
        ],
      })
      .throwOnError();
    // The run is for the last month paid ahead. In the first case that is March, which the invoice
    // names only in its line's covered months, its own period being February.
    const month = months.at(-1)!;
    // The other child is billed 1649 as usual, so the first case gives 1949 in all.
    assert.deepEqual(await run(month), result(2, 0, 1649 + meals), month);
  }

  // Free of charge is no invoice, also where the price has centimes.
  await otherDirection
    .from('level_fees')
    .update({ amount_mad: 500.5 })
    .eq('fee_type_id', fee('Cantine'))
    .throwOnError();
  // With 100 % off nothing remains to bill, and both children are skipped.
  await otherDirection
    .from('reductions')
    .insert({ ...common, name: 'G', type: 'pourcentage', value: 100 })
    .throwOnError();
  assert.deepEqual(await run('2060-04'), result(0, 2, 0));
  const { data: runs } = await otherDirection
    .from('auto_invoice_runs')
    .select('period, dry_run')
    .throwOnError();
  // The run for January was made four times, once as a trial, then come the three months paid
  // ahead and April. The two refused calls left no record.
  assert.equal(runs.length, 8);
});

test('a run by hand names whose fees it passes over, and bills nobody a month before it joined', async () => {
  const otherDirection = await backend.signIn('directrice@autre.test');
  const otherSchool = id(1, 2);
  // Gives the number of invoices made, followed by the messages, so [2] means two invoices and
  // nothing to report.
  const run = async (period: string) => {
    const { data } = await otherDirection
      .rpc('auto_generate_invoices', { p_school_id: otherSchool, p_period: period })
      .throwOnError();
    const { invoices_created, errors } = data as {
      invoices_created: number;
      errors: { error: string }[];
    };
    return [invoices_created, ...errors.map(({ error }) => error)];
  };
  const set = (changes: string, student: string) =>
    backend.db.exec(`update public.students set ${changes} where id = '${student}'`);
  // Without the reductions the amounts stay plain. The time zone lies far from UTC, which matters
  // for the joining dates at the end.
  await backend.db.exec(`
    update public.reductions set is_active = false where school_id = '${otherSchool}';
    update public.school_config set timezone = 'Asia/Tokyo' where school_id = '${otherSchool}'`);

  const canteenFor = (price: number) =>
    backend.db.exec(`
      update public.level_fees set amount_mad = ${price}
      where fee_type_id = (select id from public.fee_types where school_id = '${otherSchool}' and name = 'Cantine')`);
  const switchCanteen = (is_active: boolean) =>
    otherDirection
      .from('student_services')
      .update({ is_active })
      .match({ student_id: child(201), service: 'cantine' })
      .throwOnError();

  const unpaid = 'Première facture impayée, enfants non facturés';
  // Both children wait for their first payment, so the run bills neither and says how many it
  // passed over.
  for (const student of [child(201), child(202)]) await set(`status = 'paiement_requis'`, student);
  assert.deepEqual(await run('2059-09'), [0, `${unpaid} : 2`]);
  for (const student of [child(201), child(202)]) await set(`status = 'actif'`, student);

  // No later run names this month: the canteen was free in it.
  await canteenFor(0);
  // Both invoices are made, without the canteen, and the later change of its price must not make
  // this month look unfinished.
  assert.deepEqual(await run('2060-07'), [2]);
  await canteenFor(500);

  assert.deepEqual(await run('2059-10'), [2]);
  // One child's October invoice is cancelled for good, which the next run reports by name.
  const { data: wrong } = await otherDirection
    .from('invoices')
    .update({ status: 'annule', do_not_regenerate: true })
    .match({ student_id: child(201), period: '2059-10' })
    .select('*, invoice_lines(*)')
    .single()
    .throwOnError();
  assert.deepEqual(await run('2059-10'), [0, 'Rania Sbihi : facture annulée, non refaite']);
  // The same lines are billed again by hand. With the month covered, the message about the
  // cancelled invoice has to stop.
  await otherDirection
    .rpc('rpc_create_invoice', {
      p_school_id: otherSchool,
      p_school_year_id: wrong.school_year_id,
      p_family_id: wrong.family_id,
      p_student_id: child(201),
      p_total_mad: 1900,
      p_period: '2059-10',
      p_lines: wrong.invoice_lines,
    })
    .throwOnError();
  // This child waits, but October was already invoiced to it, so there is nothing to pass over.
  await set(`status = 'paiement_requis'`, child(202));
  assert.deepEqual(await run('2059-10'), [0], 'both months stand on an invoice');
  // With the canteen off, November bills the first child for tuition alone, while the second still
  // waits.
  await switchCanteen(false);
  assert.deepEqual(await run('2059-11'), [1, `${unpaid} : 1`]);
  const { rows } = await backend.db.query(
    `select errors from private.invoice_month($1, '2059-11')`,
    [otherSchool],
  );
  assert.deepEqual(rows, [{ errors: [] }], 'the automatic one tells nothing of who waits');
  // From now on November is incomplete twice: the first child lacks the canteen, the second the
  // whole month.
  await switchCanteen(true);
  await set(`status = 'actif'`, child(202));
  // Puts the present into November, so the gap in that month is not reported yet. September, from
  // which both children were passed over, is.
  await setClock(backend.db, `timestamp '2059-11-25 10:00'`);
  assert.deepEqual(
    await run('2059-12'),
    [2, 'Reste à facturer pour 2059-09 : 2'],
    'the present month is named once it is over',
  );
  // Sets the clock back to the real day, and November is now named with its two children.
  await setClock(backend.db, "local::date + time '10:00'");
  assert.deepEqual(await run('2059-12'), [0, 'Reste à facturer pour 2059-11 : 2']);
  // Fills both gaps, the missing canteen and the missing month, after which the run for December
  // has nothing more to say.
  assert.deepEqual(await run('2059-11'), [2]);
  assert.deepEqual(await run('2059-12'), [0]);

  const leftOut = 'Enfants inscrits après ce mois, non facturés : 1';
  // At midnight, where the school is.
  const october = `created_at = '2059-10-01T00:00+09:00'`;
  // In UTC that moment is still 30 September, 15:00. Only in the school's zone does the child join
  // in October, so September bills the other child alone and reports this one as left out.
  await set(october, child(202));
  assert.deepEqual(await run('2059-09'), [1, leftOut]);
  // The child now joined after October, but October has been invoiced to it already, so it does
  // not count as left out.
  await set(`created_at = '2059-11-02'`, child(202));
  assert.deepEqual(
    await run('2059-10'),
    [0],
    'what it was invoiced all the same leaves nobody out',
  );
  await set(october, child(201));
  assert.deepEqual(await run('2059-09'), [0, leftOut], 'the first child joined in October');
  // Now neither child joined before October, so joining then is not late compared with anybody.
  // September is billed after all to the one child that still lacked it.
  await set(october, child(202));
  assert.deepEqual(await run('2059-09'), [1], 'a school that enters its children late');
});

test('long lists are sorted, searched and summed whole, page after page', async () => {
  const ours = { p_school_id: id(1, 2) };
  const director = await backend.signIn('directrice@autre.test');
  // In replica mode PostgreSQL fires no ordinary triggers and checks no foreign keys, so statuses
  // and payments that do not follow from each other can be written; the mode is reset at the end.
  // created_at grows with n, which makes F-7 newer than F-3. F-8 is cancelled and must stay out of
  // the lists.
  await backend.db.exec(`
    set session_replication_role = replica;
    delete from public.payments where school_id = '${ours.p_school_id}';
    delete from public.invoices where school_id = '${ours.p_school_id}';
    insert into public.families (id, school_id, father_name, mother_name) values
      ('${id(6, 301)}', '${ours.p_school_id}', 'Hélène Alami', 'Nadia Idrissi');
    insert into public.invoices (id, school_id, school_year_id, family_id, invoice_number, status, total_mad,
                                 billed_child_name, created_at)
    select ('80000000-0000-4000-8000-00000000000' || n)::uuid, '${ours.p_school_id}', '${id(2, 2)}',
           case when n in (4, 7) then '${id(6, 301)}'::uuid else '${id(6, 201)}'::uuid end, 'F-' || n, status, total,
           child, date '2020-01-01' + n
    from (values (8, 'annule', 9000, ''), (7, 'paye', 500, 'Adam'), (6, 'en_attente', 1500.1, 'Lina'),
                 (5, 'en_retard', 500, 'Aya'), (4, 'partiel', 900.2, 'Sami'), (3, 'en_retard', 700, 'Zaid'))
         row (n, status, total, child);
    insert into public.payments (school_id, invoice_id, family_id, status, method, amount_mad, payment_date)
    select i.school_id, i.id, i.family_id, p.status, method, amount, day::date
    from (values (7, 'confirme', 'cheque', 0.1, '2020-03-31'), (7, 'confirme', 'especes', 0.2, '2020-03-01'),
                 (4, 'confirme', 'especes', 50, '2020-02-29'), (5, 'confirme', 'cheque', 7, '2020-02-01'),
                 (5, 'en_attente', 'cheque', 9, '2020-03-02'))
         p (n, status, method, amount, day)
    join public.invoices i on i.invoice_number = 'F-' || n and i.school_id = '${ours.p_school_id}';
    reset session_replication_role;`);

  /** Two rows a page. */
  const whole = async <Row extends { id: string }>(
    page: (place: { p_limit: number; p_after?: string }) => PromiseLike<{ data: Row[] }>,
  ) => {
    // Each call passes the id of the last row received, and the first call passes none. Joining
    // the pages shows whether a row is lost or repeated where two pages meet.
    const rows: Row[] = [];
    for (;;) {
      const { data } = await page({ p_limit: 2, p_after: rows.at(-1)?.id });
      rows.push(...data);
      // A short page is the last: five rows come as 2, 2 and 1. Two rows fill a page, so one more
      // call is needed, which returns nothing.
      if (data.length < 2) return rows;
    }
  };
  // Shortens the result to the digits of the invoice numbers in their order, so '76543' is F-7
  // down to F-3.
  const invoices = async (filter: object) =>
    (
      await whole((place) =>
        director.rpc('list_invoices', { ...ours, ...place, ...filter }).throwOnError(),
      )
    )
      .map((one) => one.invoice_number.slice(2))
      .join('');
  // Late invoices lead the 'overdue' order, and among equal amounts the newer one comes first: 7
  // and 5 are both 500. The words of a search may stand in any order and case and may match either
  // parent or the child. '%' is taken as a plain character and finds nothing.
  for (const [filter, numbers] of [
    [{}, '76543'],
    [{ p_sort: 'overdue' }, '53467'],
    [{ p_sort: 'amount' }, '64375'],
    [{ p_status: 'en_retard' }, '53'],
    [{ p_query: 'ALAMI nadia' }, '74'],
    [{ p_query: 'f-6' }, '6'],
    [{ p_query: 'sam' }, '4'],
    [{ p_query: 'alami', p_status: 'paye' }, '7'],
    [{ p_query: '%' }, ''],
  ] as const)
    assert.equal(await invoices(filter), numbers, JSON.stringify(filter));

  // Shows the day of each payment and the total of its month.
  const payments = async (filter: object) =>
    (
      await whole((place) =>
        director.rpc('list_payments', { ...ours, ...place, ...filter }).throwOnError(),
      )
    ).map((one) => `${one.payment_date.slice(5)} ${one.month_mad}`);
  // The month's total follows the filter: February is 50 + 7 = 57, but only 50 from 2 February on.
  // The waiting payment of 9 appears nowhere. 'helene' finds Hélène without the accents, while the
  // child's name Aya, which finds an invoice, finds no payment.
  for (const [filter, rows] of [
    [{}, ['03-31 0.3', '03-01 0.3', '02-29 57', '02-01 57']],
    [{ p_from: '2020-02-02', p_to: '2020-03-30' }, ['03-01 0.2', '02-29 50']],
    [{ p_method: 'cheque' }, ['03-31 0.1', '02-01 7']],
    [{ p_query: 'helene' }, ['03-31 0.3', '03-01 0.3', '02-29 50']],
    [{ p_query: 'f-5' }, ['02-01 7']],
    [{ p_query: 'Aya' }, []],
  ] as const)
    assert.deepEqual(await payments(filter), rows, JSON.stringify(filter));

  const { data: totals } = await director.rpc('get_invoice_totals', ours).throwOnError();
  // 500 and 700 make the 1200 that are late, and the cancelled 9000 have no row. The rows are
  // sorted here, so their order is not part of the check.
  assert.deepEqual(totals.map((one) => `${one.status} ${one.invoices} ${one.total_mad}`).sort(), [
    'en_attente 1 1500.1',
    'en_retard 2 1200',
    'partiel 1 900.2',
    'paye 1 500',
  ]);
  // Of two equally frequent methods the newest payment's comes first.
  const { data: received } = await director
    .rpc('get_payment_totals', { ...ours, p_from: '2020-02-01' })
    .throwOnError();
  // 0.1 + 7 and 0.2 + 50, again without the waiting 9. The cheque of 31 March is the newest
  // payment, which puts cheques first.
  assert.deepEqual(received, [
    { method: 'cheque', payments: 2, amount_mad: 7.1 },
    { method: 'especes', payments: 2, amount_mad: 50.2 },
  ]);

  // Nadia has paid too much, which pays for nobody else.
  await backend.db.exec(`
    set session_replication_role = replica;
    insert into public.families (id, school_id, father_name, mother_name) values
      ('${id(6, 302)}', '${ours.p_school_id}', null, 'Éva'), ('${id(6, 303)}', '${ours.p_school_id}', 'eric', 'Ada'),
      ('${id(6, 304)}', '${ours.p_school_id}', 'Nadia', null);
    insert into public.payments (school_id, invoice_id, family_id, status, method, amount_mad, payment_date)
    select school_id, id, '${id(6, 304)}', 'confirme', 'especes', 20, '2020-01-01' from public.invoices
    where invoice_number = 'F-8' and school_id = '${ours.p_school_id}';
    reset session_replication_role;`);
  // A family is shown by the father's name, or by the mother's where there is none, as with Éva.
  const families = async (filter: object) =>
    (
      await whole((place) =>
        director.rpc('list_families', { ...ours, ...place, ...filter }).throwOnError(),
      )
    ).map((one) => `${one.name} ${one.state} ${one.balance}`);
  const everybody = await families({});
  // 500 + 900.2 - 50.3 leaves 1349.9. The families with nothing to pay follow by name, regardless
  // of case and accents: eric, Éva, Nadia.
  assert.deepEqual(everybody.slice(1), [
    'Hélène Alami partiel 1349.9',
    'eric a_jour 0',
    'Éva a_jour 0',
    'Nadia a_jour -20',
  ]);
  // 1500.1 + 500 + 700 - 7 = 2693.1. Only the end is compared, as the name comes from the demo
  // data.
  assert.match(everybody[0]!, / partiel 2693.1$/);
  assert.deepEqual(await families({ p_state: 'a_jour', p_query: 'EV' }), ['Éva a_jour 0']);
  // Ada is the mother in the family shown as eric, and the search looks only at the name that is
  // shown.
  assert.deepEqual(await families({ p_query: 'ada' }), []);
  const { data: sums } = await director.rpc('get_family_totals', ours).throwOnError();
  // 2693.1 and 1349.9 make 4043. The 20 that Nadia paid too much leave the other group at 0, not
  // at -20.
  assert.deepEqual(
    sums.sort((a, b) => a.families - b.families),
    [
      { state: 'partiel', families: 2, total_invoiced: 4100.3, outstanding: 4043 },
      { state: 'a_jour', families: 3, total_invoiced: 0, outstanding: 0 },
    ],
  );

  // Somebody else's school stays empty, and a parent sees its own family's.
  assert.deepEqual((await direction.rpc('get_invoice_totals', ours)).data, []);
  const { data: own } = await parent
    .rpc('list_invoices', { p_school_id: school, p_limit: 1000 })
    .throwOnError();
  // Counts the same invoices directly in the table, under the parent's own rights. The cancelled
  // ones are taken out because the list does not show them.
  const { count } = await parent
    .from('invoices')
    .select('*', { count: 'exact', head: true })
    .neq('status', 'annule');
  assert.equal(own.length, count);
});
