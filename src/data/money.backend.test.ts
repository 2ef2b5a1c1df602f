/*
 * Plays the billing, meal, childcare and enrolment calls through signed-in accounts, checking the
 * stored rows as well as the answers. A test usually acts as one account, switches with enter and
 * looks at the same data as another, so the order of the sign-ins is part of the scenario. The
 * helper read unwraps a result that must succeed, while refusal turns a failed one into the text a
 * user sees. The cleanup after a test is only a sign-out, so scenarios use distant months, find
 * their own rows by id or undo what they changed.
 */
import { addDays, parseISO } from 'date-fns';

import { firstChoice, invoiceOf, settled } from '@/billing/newInvoice';
import { getSchoolId, getUserId, signIn, signOut, useAuth } from '@/session/useAuth';

import { autoGenerateInvoices } from './autoInvoices';
import { fetchFamilyBalance } from './balances';
import {
  cancelMealReservation,
  createOccasionalMealAndBill,
  fetchCantineBookingContext,
  fetchStudentMealReservations,
  fetchWaitingMeals,
  requestMealReservation,
} from './canteen';
import {
  cancelGardeReservation,
  fetchGardeCapacity,
  fetchGardeSlots,
  fetchMyGardeReservations,
  requestGardeReservation,
} from './childcare';
import { fetchActiveSchoolYear, fetchPEClasses } from './classes';
import { supabase } from './client';
import { localDay } from './day';
import {
  createEnrollmentDossier,
  createStudentEnrollment,
  rejectDossier,
  requestDossierCorrection,
  submitDossier,
  uploadDossierDocument,
  validateDossierAndInvoice,
  withdrawStudent,
} from './enrolment';
import { errorText } from './errors';
import {
  createReduction,
  deleteReduction,
  fetchFeeTypes,
  fetchLevelFees,
  fetchReductions,
  reductionUsageCount,
  updateLevelFee,
} from './fees';
import { fetchPeriodLengths } from './invoiceComputation';
import { cancelInvoice, createInvoice, fetchInvoiceById, fetchInvoicesByFamily } from './invoices';
import { fetchNotifications } from './notifications';
import {
  cancelPayment,
  confirmPayment,
  createPaymentRecord,
  declarePayment,
  fetchPendingPayments,
  rejectPayment,
  uploadPaymentReceipt,
} from './payments';
import { sendManualReminder } from './reminders';
import type { Result } from './result';
import { updateSchoolYear } from './schoolYears';
import { signedAfresh } from './signedFiles';
import { fetchStudentDetail, fetchStudents, fetchStudentsByFamily } from './students';

// Jest runs this mock before the imports, so the upload code gets it too. The path handed to it is
// never opened: the content is always the eight characters %PDF-1.7, which the receipt test
// compares after downloading.
jest.mock('@/device/fileTransfer', () => ({ readBase64: async () => btoa('%PDF-1.7') }));

const enter = (who: string) => signIn(`${who}.test`, 'Ecole2027');

/**
 * Comparing the error with null makes a failure print the error itself, not a later crash on
 * missing data. NonNullable is only a cast: null data without an error would still pass through.
 */
async function read<T>(request: Promise<Result<T>>) {
  const { data, error } = await request;
  expect(error).toBeNull();
  return data as NonNullable<T>;
}

/**
 * A request that succeeds against expectation has a null error. It then yields the text for "no
 * error", which fails the comparison with the awaited message.
 */
const refusal = async (request: Promise<Result<unknown>>) =>
  errorText((await request).error ?? 'no error');

afterEach(() => signOut());

/** The small school's family with a child, for whom nothing is invoiced in this month. */
async function smallSchool() {
  // The parent comes first because these ids are read from the session and must be copied before
  // the next sign-in replaces it. The caller is left signed in as the director, whose id is read
  // in the returned object.
  await enter('parent@autre');
  const parent = getUserId();
  const school = getSchoolId();
  const family = useAuth.getState().profile!.family_id!;
  await enter('directrice@autre');
  return {
    school,
    family,
    parent,
    director: getUserId(),
    child: (await read(fetchStudentsByFamily(school, family)))[0]!,
    year: await read(fetchActiveSchoolYear(school)),
    fees: await read(fetchFeeTypes(school)),
  };
}

// The 1000 is followed all the way: 400 and 600 are declared, the 600 is rejected and the 400
// confirmed (partiel), another 600 is received at the office (paye), then both payments are
// cancelled and finally the invoice.
test('an invoice is declared, confirmed, paid, taken back and cancelled', async () => {
  const { school, family, child, year, fees, director, parent } = await smallSchool();
  // Sent twice on purpose. The second call must be refused because this child already has an
  // invoice for the period.
  const request = {
    school_id: school,
    school_year_id: year.id,
    family_id: family,
    student_id: child.id,
    total_mad: 1000,
    period: '2031-03',
    lines: [{ fee_type_id: fees[0]!.id, description: 'Essai', amount_mad: 1000 }],
  };
  const invoice = await read(createInvoice(request));
  // Reads the invoice again at each call, since its status changes as a consequence of payments
  // and not through a call made on the invoice.
  const state = async () => (await read(fetchInvoiceById(invoice.id))).status;
  expect(invoice).toMatchObject({ status: 'en_attente', invoice_number: expect.any(String) });
  expect(await refusal(createInvoice(request))).toBe(
    'Une facture existe déjà pour cet enfant cette période',
  );

  await enter('parent@autre');
  // The upload has to come before the declaration, which carries the value it returns.
  const receipt = await read(
    uploadPaymentReceipt(school, `${invoice.id}_1`, 'file:///cache/recu', 'application/pdf'),
  );
  const declaration = {
    invoice_id: invoice.id,
    family_id: family,
    school_id: school,
    method: 'virement' as const,
    declared_by: parent,
    receipt_url: receipt,
  };
  // 400 and 600 cover the total of 1000 while neither is confirmed yet. Waiting amounts count as
  // well, so even 1 more is refused below.
  const declared = await read(declarePayment({ ...declaration, amount_mad: 400 }));
  // The stored receipt value is exchanged for a link that can be fetched; comparing the text
  // proves that the uploaded bytes arrived.
  expect(await (await fetch(await signedAfresh(declared.receipt_url!))).text()).toBe('%PDF-1.7');
  const second = await read(declarePayment({ ...declaration, amount_mad: 600 }));
  expect(declared).toMatchObject({ status: 'en_attente', payment_date: localDay() });
  expect(await refusal(declarePayment({ ...declaration, amount_mad: 1 }))).toBe(
    'Montant total déjà couvert (confirmé + en attente)',
  );
  const total_mad = 1000;
  // Still the parent's session. The total given is the right one, so a changed total cannot be the
  // reason for this refusal.
  expect(await refusal(cancelInvoice(invoice.id, { total_mad }))).toBe(
    'Aucune modification enregistrée',
  );

  await enter('directrice@autre');
  // The list covers the whole school, so the declaration is picked by its id and not by its
  // position.
  const waiting = (await read(fetchPendingPayments(school))).find(({ id }) => id === declared.id)!;
  const shown = await signedAfresh(waiting.receipt_url);
  // The director opens a file that the parent uploaded, through a link that differs from the
  // stored value.
  expect(shown).not.toBe(receipt);
  expect(await (await fetch(shown)).text()).toBe('%PDF-1.7');

  // Rejecting the 600 releases that amount, and confirming the 400 leaves the invoice partly paid.
  // Once confirmed, a payment can no longer be rejected.
  await read(rejectPayment(second.id));
  expect((await confirmPayment(declared.id)).error).toBeNull();
  expect(await refusal(rejectPayment(declared.id))).toBe('Aucune modification enregistrée');
  expect(await state()).toBe('partiel');

  // A payment taken at the office names who received it and has neither declarer nor receipt. The
  // destructuring removes both keys altogether, so neither is sent.
  const received = { ...declaration, received_by: director, declared_by: undefined };
  const { receipt_url: _receipt, declared_by: _declarer, ...payment } = received;
  // With 400 confirmed, 600 is left to pay: 700 is refused, and exactly 600 settles the invoice.
  expect(await refusal(createPaymentRecord({ ...payment, amount_mad: 700 }))).toBe(
    'Le montant dépasse le reste à payer',
  );
  const rest = await read(createPaymentRecord({ ...payment, amount_mad: 600 }));
  expect(await state()).toBe('paye');
  expect(await refusal(cancelInvoice(invoice.id, { total_mad }))).toBe(
    "Impossible d'annuler une facture avec des paiements confirmés",
  );
  // Cancelled one after the other. Only when no confirmed payment is left can the invoice itself
  // be cancelled.
  for (const { id } of [rest, declared]) expect((await cancelPayment(id)).error).toBeNull();

  // Taken after the payments are undone, so that the difference measured below comes from the
  // invoice alone.
  const before = await read(fetchFamilyBalance(school, family));
  // The caller passes the total it was shown. 940 no longer matches the stored 1000, so nothing is
  // cancelled on the strength of an outdated screen.
  expect(await refusal(cancelInvoice(invoice.id, { total_mad: 940 }))).toMatch(/total .* a changé/);
  await read(cancelInvoice(invoice.id, { total_mad }));
  // Repeating the cancellation succeeds and changes nothing: the family's invoiced total drops by
  // 1000 once, not by 2000.
  await read(cancelInvoice(invoice.id, { total_mad }));
  const after = await read(fetchFamilyBalance(school, family));
  expect(before.total_invoiced - after.total_invoiced).toBe(1000);
});

test('a reminder counts when the parent got it', async () => {
  const { school, family, director, parent } = await smallSchool();
  const [invoice] = await read(fetchInvoicesByFamily(school, family));
  const gone = '00000000-0000-4000-8000-000000000000';
  // Two ids go in, but one matches no invoice, so the answer is 1. The message of two spaces
  // counts as none, which is why the notice below has the standard body with invoice number and
  // total.
  expect(await read(sendManualReminder(school, family, [invoice!.id, gone], director, '  '))).toBe(
    1,
  );
  await enter('parent@autre');
  const notices = await read(fetchNotifications(parent));
  expect(notices.find(({ entity_id }) => entity_id === invoice!.id)).toMatchObject({
    title: 'Rappel de paiement',
    body: `Facture ${invoice!.invoice_number} — ${invoice!.total_mad} MAD`,
    is_urgent: true,
  });
});

test('a reduction is born for everybody, and stays once an invoice uses it', async () => {
  await enter('directrice@ecole');
  const school = getSchoolId();
  // This reduction is already used by invoices, so deleting it is refused with the advice to
  // deactivate it instead.
  const used = (await read(fetchReductions(school))).find(({ name }) => name === 'Fratrie')!;
  expect(await read(reductionUsageCount(school, used.id))).toBeGreaterThan(0);
  expect(await refusal(deleteReduction(used.id))).toContain('désactivez-la');

  const fresh = await read(
    createReduction({ school_id: school, name: 'Essai', type: 'fixe', value: 10 }),
  );
  // Only school, name, type and value were sent; the remaining fields are defaults. The empty
  // applies_to means no restriction to certain fee types.
  expect(fresh).toMatchObject({
    applies_to: [],
    applies_to_duration: 'tous',
    cumul_rule: 'cumul',
    min_children: 1,
    is_active: true,
    is_auto: false,
  });
  // No invoice uses this one, so it can be deleted, and the school's list is as it was before.
  await read(deleteReduction(fresh.id));
});

// Prices the same children along two paths, the automatic run and the functions behind the invoice
// form, and demands equal invoices.
test('an automatic run prices each child like the invoice form', async () => {
  await enter('directrice@ecole');
  const school = getSchoolId();
  const meals = (await read(fetchLevelFees(school))).filter(
    (fee) => fee.fee_types.name === 'Cantine',
  );
  // Amounts with a half, here and in the reduction of 99.5, make a difference in rounding between
  // the two paths visible.
  for (const { id } of meals) await read(updateLevelFee(id, 450.5));
  const rule = { school_id: school, is_auto: true };
  // Both are automatic. The first takes 100 percent off the canteen fee, so 450.5 is reduced by
  // 450.5; the second takes 99.5 off for the monthly duration.
  for (const fields of [
    { name: 'Repas offerts', type: 'pourcentage', value: 100, applies_to: [meals[0]!.fee_type_id] },
    { name: 'Offre du mois', type: 'fixe', value: 99.5, applies_to_duration: 'mensuel' },
  ])
    await read(createReduction({ ...rule, ...fields }));

  // The last month of the school year, cut from its end date: 2031-06-30 would give 2031-06.
  const month = (await read(fetchActiveSchoolYear(school))).end_date.slice(0, 7);
  await read(autoGenerateInvoices(school, month));
  // Queried directly to get exactly the columns that invoiceOf returns, plus student_id. The
  // comparison covers the whole object, so a field added to invoiceOf has to be selected here too.
  const { data: invoices } = await supabase
    .from('invoices')
    .select(
      'student_id, period, due_date, total_mad, lines:invoice_lines(fee_type_id, description, amount_mad, covered_periods, reduction_amount, reduction_id)',
    )
    .eq('period', month)
    .throwOnError();

  const children = await read(fetchStudents(school));
  // Loaded after the fees and reductions were changed, so the form sees the same prices as the
  // run. The list of invoiced months is empty because the run has just billed this month, and the
  // form must price it as still open.
  const prices = {
    feeTypes: await read(fetchFeeTypes(school)),
    levelFees: await read(fetchLevelFees(school)),
    reductions: await read(fetchReductions(school)),
    lengths: await read(fetchPeriodLengths(school)),
    months: ['2020-01', '2020-02', month],
    invoiced: {},
  };
  for (const { student_id, ...invoice } of invoices) {
    const child = children.find(({ id }) => id === student_id)!;
    // The count includes the child itself when it is active, so an only child gives 1.
    const siblings = children.filter(
      ({ family_id, status }) => family_id === child.family_id && status === 'actif',
    );
    const basis = { ...prices, child };
    // The services are taken from the invoice being checked. The comparison therefore covers how
    // they are priced, not which ones the run picked.
    const services = invoice.lines.map(({ fee_type_id }) => fee_type_id!);
    const choice = firstChoice(basis, { services, reductions: [] }, siblings.length);
    expect(invoice).toEqual(
      invoiceOf(basis, settled(basis, { ...choice, months: [month] }), localDay()),
    );
  }
  const lines = invoices.flatMap((invoice) => invoice.lines);
  // The loop above would also pass without a single invoice. These two checks prove that the run
  // produced lines, among them a meal fully reduced and a half-day tuition.
  expect(lines).toContainEqual(
    expect.objectContaining({ amount_mad: 450.5, reduction_amount: 450.5 }),
  );
  expect(lines).toContainEqual(
    expect.objectContaining({ description: 'Scolarité (demi-journée)', amount_mad: 1300 }),
  );
});

test("a parent books a meal at the school's price and gives it back", async () => {
  await enter('parent@ecole');
  const school = getSchoolId();
  const family = useAuth.getState().profile!.family_id!;
  const child = (await read(fetchStudentsByFamily(school, family))).find(
    ({ first_name }) => first_name === 'Adam',
  )!;
  const context = await read(fetchCantineBookingContext(child.id));
  const year = await read(fetchActiveSchoolYear(school));
  const taken = (await read(fetchStudentMealReservations(child.id))).map(({ date }) => date);
  // Fourteen days from the first date a parent may book, kept if the canteen opens on that weekday
  // (0 is Sunday) and no meal is booked yet. With open days 1 to 5, ten remain before the booked
  // ones are removed.
  const days = Array.from({ length: 14 }, (_, i) => addDays(parseISO(context.min_parent_date), i))
    .filter((day) => context.open_days.includes(day.getDay()))
    .map((day) => localDay(day))
    .filter((day) => !taken.includes(day));
  const free = days[0]!;
  const book = (price: number, day = free) =>
    createOccasionalMealAndBill(school, child.id, family, year.id, day, getUserId(), price, '');

  // The price sent is the one the parent was shown. A wrong one books nothing, so the same day is
  // still free for the next call.
  expect(await refusal(book(1))).toBe('Le prix a changé, vérifiez-le');
  const meal = await read(book(context.day_price));
  expect(meal).toMatchObject({ status: 'confirmee', billed: true });
  expect((await book(context.day_price)).error).toMatch(/^DAY_TAKEN/);
  expect((await cancelMealReservation(meal.id, school)).error).toBeNull();
  // A cancelled meal disappears from the child's list, and its day can be asked for again below.
  expect(await read(fetchStudentMealReservations(child.id, free, free))).toEqual([]);

  // The school answers what was asked for in this school year.
  const asked = await read(requestMealReservation(school, child.id, family, free, getUserId()));
  const isWaiting = async () =>
    (await read(fetchWaitingMeals(school))).some(({ id }) => id === asked.id);
  await enter('directrice@ecole');
  expect(await isWaiting()).toBe(true);
  // The year now starts one day after the requested meal: for a meal on 10 March, on 11 March. The
  // request falls outside the year and leaves the waiting list.
  await read(updateSchoolYear(year.id, { start_date: localDay(addDays(parseISO(free), 1)) }));
  expect(await isWaiting()).toBe(false);
  // Put back at once, because the bookings below belong to the same school year.
  await read(updateSchoolYear(year.id, { start_date: year.start_date }));
  await cancelMealReservation(asked.id, school);
  await enter('parent@ecole');

  // Two days of a month, the later one first.
  const later = days.findIndex((day, i) => days[i - 1]?.slice(0, 7) === day.slice(0, 7));
  // The index is that of the first day whose predecessor in the list shares its month, so it is at
  // least 1. With 31 March, 1 April and 2 April it is 2: 2 April is booked first, then 1 April.
  const { invoice_id } = await read(book(context.day_price, days[later]));
  await read(book(context.day_price, days[later - 1]));
  const { invoice_lines } = await read(fetchInvoiceById(invoice_id!));
  const billed = invoice_lines.map(({ booking_day }) => booking_day);
  expect(billed).toEqual(expect.arrayContaining([days[later - 1], days[later]]));
  // Both days are on one invoice and must come back in date order, not in booking order. The copy
  // matters because sort works in place and would otherwise compare the list with itself.
  expect(billed).toEqual([...billed].sort());
});

test('a childcare place asked for is gone for everybody until it is given back', async () => {
  const { school, family, child } = await smallSchool();
  const slot = (await read(fetchGardeSlots(school)))[0]!;
  const monday = '2031-03-03';
  // Counted afresh for whoever is signed in: the director sees 0 before the request, the parent 1
  // after it and 0 once it is cancelled.
  const used = async () => (await read(fetchGardeCapacity(slot.id, monday))).used;

  expect(await used()).toBe(0);
  await read(requestGardeReservation(school, child.id, family, slot.id, monday, getUserId()));
  await enter('parent@autre');
  expect(await used()).toBe(1);
  const [booking] = await read(fetchMyGardeReservations(child.id));
  expect((await cancelGardeReservation(booking!.id, school)).error).toBeNull();
  expect(await used()).toBe(0);
});

test('a file is corrected, validated and closed; the child waits for its payment and leaves', async () => {
  const { school, family, fees, director, parent } = await smallSchool();
  const classId = (await read(fetchPEClasses(school)))[0]!.id;

  await enter('parent@autre');
  // The upload precedes the dossier, which stores the value returned. The name has an accent, a
  // space and a capitalised extension, which the upload must cope with.
  const scan = await read(uploadDossierDocument(school, 'temp', btoa('scan'), 'Carnet été.JPG'));
  const dossier = await read(
    createEnrollmentDossier({
      school_id: school,
      family_id: family,
      submitted_by: parent,
      status: 'soumis',
      child_first_name: 'Lina',
      child_last_name: 'Essai',
      doc_carnet_sante: scan,
    }),
  );
  await enter('directrice@autre');
  expect(await (await fetch(await signedAfresh(scan))).text()).toBe('scan');
  await read(requestDossierCorrection(dossier.id, 'Carnet illisible'));
  await enter('parent@autre');
  // The date of this resubmission is handed to the validation, so it has to be read after the
  // correction and not from the dossier as first created.
  const { updated_at } = await read(submitDossier(dossier.id));
  await enter('directrice@autre');
  // One call creates the child and the invoice. Only the invoice id is used here, and the child is
  // found through it.
  const { invoice_id } = await read(
    validateDossierAndInvoice({
      dossierId: dossier.id,
      classId,
      validatedBy: director,
      services: [fees[0]!.id],
      invoiceLines: [{ fee_type_id: fees[0]!.id, description: 'Essai', amount_mad: 500 }],
      totalMad: 500,
      period: '2031-04',
      dueDate: '2031-04-28',
      updatedAt: updated_at,
    }),
  );
  // A validated dossier is decided: it can no longer be rejected.
  expect(await refusal(rejectDossier(dossier.id))).toBe("Ce dossier n'attend plus de décision");

  const studentId = (await read(fetchInvoiceById(invoice_id!))).student_id!;
  // The invoice of 500 is unpaid, so the child is not active yet.
  expect((await read(fetchStudentDetail(studentId))).status).toBe('paiement_requis');
  const withdrawal = {
    studentId,
    schoolId: school,
    reason: 'demenagement',
    effectiveDate: localDay(),
    withdrawnBy: director,
  };
  expect((await withdrawStudent(withdrawal)).error).toBeNull();
  // The same withdrawal sent again is refused with a code at the start of the raw error, as the
  // child has already left.
  expect((await withdrawStudent(withdrawal)).error).toMatch(/^ALREADY_ARCHIVED/);
});

test('the office enrols a child with nothing but its names', async () => {
  const { school, family, director } = await smallSchool();
  const enrolled = await read(
    createStudentEnrollment({
      school_id: school,
      use_existing: true,
      family_id: family,
      class_id: (await read(fetchPEClasses(school)))[0]!.id,
      first_name: 'Sami',
      last_name: 'Essai',
      phone_secondary: null,
    }),
  );
  // The existing family is reused, and without any service there is nothing to invoice.
  expect(enrolled).toEqual({ family_id: family, invoice_id: null });
  const child = (await read(fetchStudentsByFamily(school, family))).find(
    ({ first_name }) => first_name === 'Sami',
  )!;
  // Active immediately, unlike the child of the dossier above, who has an invoice to pay first.
  expect(child.status).toBe('actif');
  // The family is shared with other tests, so the additional child is not left active in it.
  await withdrawStudent({
    studentId: child.id,
    schoolId: school,
    reason: 'autre',
    effectiveDate: localDay(),
    withdrawnBy: director,
  });
});
