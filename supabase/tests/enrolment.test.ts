/*
 * Drives the enrolment, validation and withdrawal calls through clients signed in as different
 * people, and checks both what they answer and which rows remain. One backend is started for the
 * tests and they share its database, so rows written by one test are still there for the next. The
 * order therefore matters: the first validation test needs the second family to have a single
 * file, and the withdrawal test picks up the application that the test before it left awaiting
 * correction. Refusals are compared by the code at the head of the message, while steps that must
 * succeed use `throwOnError`, so that a failed preparation does not pass for a result.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import type { TablesUpdate } from '../../src/data/database.types.ts';
import { child, id, leaving, refusal, school, startDemo, user } from './demo.ts';

const { backend, direction, office, teacher, parent, otherParent } = await startDemo();
const fees = (await direction.from('fee_types').select('id, name').throwOnError()).data;

/**
 * The ids come from the list read at the start. A name that is not in it fails here with a
 * TypeError instead of sending an undefined id to the database.
 */
const fee = (name: string) => fees.find((one) => one.name === name)!.id;
/**
 * The totals used below follow from these lines: 1500 + 6600 − 600 = 7500. The 6600 is three
 * periods at 2200, before the reduction. A change of an amount here must be carried over to
 * `p_invoice_total` and `p_total_mad`.
 */
const lines = () => [
  { fee_type_id: fee('Inscription'), description: 'Inscription', amount_mad: 1500 },
  {
    fee_type_id: fee('Scolarité'),
    description: 'Scolarité × 3',
    amount_mad: 6600,
    reduction_id: null,
    reduction_amount: 600,
    covered_periods: ['2060-09', '2060-10', '2060-11'],
  },
];
/**
 * The defaults describe a child of a new family, without an invoice or a `p_id`. `more` is spread
 * last, so it can replace any default. The request is returned unawaited, which lets the caller
 * choose between reading the refusal and `throwOnError`.
 */
const enrol = (client: typeof direction, firstName: string, more: object = {}) =>
  client.rpc('create_student_enrollment', {
    p_school_id: school,
    p_use_existing: false,
    p_class_id: id(3, 1),
    p_first_name: firstName,
    p_last_name: 'Alaoui',
    p_father_name: 'Ali Alaoui',
    p_phone_primary: '0600000000',
    p_student_status: 'paiement_requis',
    ...more,
  });
/**
 * Returns every child of that first name, so that callers can also prove that there is no second
 * one. The services are sorted because `deepEqual` depends on the order of a list.
 */
const enrolled = async (firstName: string) =>
  (
    await direction
      .from('students')
      .select(
        'id, family_id, status, photo_url, pe_profile, student_services(service), health_records(allergies, has_pai), contracts(status), invoices(id)',
      )
      .eq('first_name', firstName)
      .order('service', { referencedTable: 'student_services' })
      .throwOnError()
  ).data;
/**
 * The `select` makes the update answer with the rows it changed. An update that reaches no row is
 * not an error but gives an empty list, which is how some of the tests below recognise a client
 * without the right to write.
 */
const change = (
  client: typeof direction,
  dossier: string,
  values: TablesUpdate<'enrollment_dossiers'>,
) => client.from('enrollment_dossiers').update(values).eq('id', dossier).select('status');
/**
 * Gives the kinds of the unread notices that this client can see about one row, so a notice sent
 * twice would show up as two entries.
 */
const noticesOf = async (client: typeof direction, entity: string) =>
  (
    await client
      .from('notifications')
      .select('kind')
      .eq('entity_id', entity)
      .eq('is_read', false)
      .throwOnError()
  ).data.map(({ kind }) => kind);

// `p_id` is what marks a request as a repeat: same id and same content give the first answer
// again, same id and other content are refused, and no id means a new child.
test('an enrolment sent again is the same one, but a namesake in the same group is another child', async () => {
  const form = {
    p_id: id(9, 1),
    p_invoice_lines: lines(),
    p_invoice_total: 7500,
    p_invoice_period: '2060-09',
    // The last one names no fee any more.
    p_services: [fee('Scolarité'), fee('Inscription'), id(1, 9)],
    p_health: { allergies: ['Kiwi'], has_pai: false },
    p_documents: { carnet_sante: 'https://x/carnet.jpg?token=a', autres: [] },
    p_emergency_contact: 'Hind',
    p_emergency_phone: '0611111111',
  };
  // These refusals must leave the id unused, since the office sends the very same form next and
  // succeeds.
  for (const client of [teacher, parent])
    assert.equal(refusal(await enrol(client, 'Naël', form)), 'ACCESS_DENIED');
  const { data: first } = await enrol(office, 'Naël', form).throwOnError();
  // Only the token of the signed address differs. Signing again gives a new token for the same
  // file, so this must not count as a correction.
  const signedAnew = { carnet_sante: 'https://x/carnet.jpg?token=b', autres: [] };
  const { data: second } = await enrol(office, 'Naël', {
    ...form,
    p_documents: signedAnew,
  }).throwOnError();
  assert.deepEqual(second, first);
  // Each case changes one field and keeps the `p_id`. Answering with the first result would hide
  // from the sender that the correction was not stored.
  for (const corrected of [
    { p_health: { allergies: ['Lait'] } },
    { p_health: null },
    { p_phone_primary: '0611111111' },
    { p_emergency_phone: '0622222222' },
    { p_pe_profile: { sieste: true } },
    { p_documents: { ...signedAnew, autres: ['https://x/autre.jpg'] } },
    { p_services: [fee('Scolarité')] },
  ]) {
    const answer = await enrol(office, 'Naël', { ...form, ...corrected });
    // The case is put on both sides so that a failure shows which correction was let through.
    assert.deepEqual([corrected, refusal(answer)], [corrected, 'ALREADY_SENT']);
  }
  // An empty `more` proves that neither the repeat nor the refused corrections made a second
  // child.
  const [naël, ...more] = await enrolled('Naël');
  assert.deepEqual(more, []);
  // Without a `p_id`, the same names in the same class do not make it a repeat: this child gets a
  // family of its own.
  const { data: namesake } = await enrol(office, 'Naël').throwOnError();
  assert.notEqual((namesake as typeof first & { family_id: string }).family_id, naël!.family_id);
  assert.deepEqual(first, { family_id: naël!.family_id, invoice_id: naël!.invoices[0]!.id });
  // The ids are blanked because they differ from run to run; the line above has already compared
  // them. Three services were sent but two are stored: the id that matches no fee is dropped
  // without failing the enrolment.
  assert.deepEqual(
    { ...naël, id: null, family_id: null, invoices: null },
    {
      id: null,
      family_id: null,
      status: 'paiement_requis',
      photo_url: null,
      pe_profile: {},
      student_services: [{ service: 'inscription' }, { service: 'scolarite' }],
      health_records: [{ allergies: ['Kiwi'], has_pai: false }],
      contracts: [{ status: 'genere' }],
      invoices: null,
    },
  );
});

test('an enrolment is whole or not at all, and joins a family without changing more than its contact', async () => {
  const existing = { p_use_existing: true, p_family_id: id(6, 3), p_emergency_contact: 'X' };
  // Each entry pairs the expected code with the values that cause it. The last one asks for a new
  // family under a father's name used nowhere else here, with a total of −1 against lines that
  // make 7500.
  const refused: [string, object][] = [
    ['CLASS_NOT_FOUND', { p_class_id: id(3, 201) }],
    ['FAMILY_NOT_FOUND', { ...existing, p_family_id: id(6, 201) }],
    [
      'BAD_INVOICE',
      { p_invoice_lines: lines(), p_invoice_total: -1, p_father_name: 'Omar Filali' },
    ],
  ];
  for (const [code, more] of refused)
    assert.equal(refusal(await enrol(direction, 'Ilham', more)), code);
  assert.deepEqual(await enrolled('Ilham'), []);
  // Looks for what a half-done enrolment would leave behind. Checking the children alone would
  // miss a family created before the invoice was refused. `head` asks for the count without the
  // rows.
  const { count } = await direction
    .from('families')
    .select('*', { count: 'exact', head: true })
    .eq('father_name', 'Omar Filali');
  assert.equal(count, 0);

  // Hides the imported `child` function within this test. The fixed `p_id` makes the calls below
  // repeats of this one.
  const child = { ...existing, p_id: id(9, 20) };
  const { data: result } = await enrol(direction, 'Ilham', child).throwOnError();
  // No invoice lines were sent, so the family is the existing one and there is no invoice to name.
  assert.deepEqual(result, { family_id: id(6, 3), invoice_id: null });
  // Sent again: another contact is told, none changes nothing.
  for (const [contact, code] of [['Y', 'ALREADY_SENT'], ['']]) {
    const again = { ...child, p_emergency_contact: contact };
    // The second pair has no code, so `refusal` must give undefined, which means that the repeat
    // was accepted.
    assert.equal(refusal(await enrol(direction, 'Ilham', again)), code);
  }
  // The first request said nothing about health, so adding it under the same id is a correction
  // too, not a detail to be merged in.
  const ill = { ...child, p_health: { allergies: ['Lait'] } };
  assert.equal(refusal(await enrol(direction, 'Ilham', ill)), 'ALREADY_SENT');
  // Without an invoice no payment would ever come to admit the child.
  assert.equal((await enrolled('Ilham'))[0]!.status, 'actif');
  const { data: family } = await direction
    .from('families')
    .select('father_name, emergency_contact')
    .eq('id', id(6, 3))
    .single()
    .throwOnError();
  // The form carried "Ali Alaoui" as the father, yet the family keeps its own name. The contact is
  // the "X" of the first request and not the refused "Y".
  assert.deepEqual(family, { father_name: 'Rachid Ouali', emergency_contact: 'X' });
});

test('a file is corrected, validated once, and closed for good', async () => {
  // `single` fails unless exactly one row comes back, so this must run before the tests below that
  // add more files for this family.
  const { data: dossier } = await otherParent
    .from('enrollment_dossiers')
    .select('id, correction_message')
    .single()
    .throwOnError();
  const photo = `${school}/photos/1_avatar_1.jpg`;
  await otherParent.storage
    .from('gallery')
    .upload(photo, Buffer.from('x'), { contentType: 'image/jpeg' });
  const stranger = `${school}/photos/portrait_g01.jpg`;
  // Writes the allergy together with the photo, so a refused path must also hold back the rest of
  // the update. The allergy reappears at the end, in the health record made by the validation.
  const setPhoto = (path: string) =>
    change(otherParent, dossier.id, { doc_photo_enfant: path, health_allergies: ['Kiwi'] });
  assert.equal(refusal(await setPhoto(stranger)), 'ACCESS_DENIED');
  await setPhoto(photo).throwOnError();
  const opened = await teacher.storage.from('gallery').createSignedUrl(photo, 60);
  assert.ok(opened.error, 'the school has not taken the child in yet');
  await change(otherParent, dossier.id, { status: 'soumis' }).throwOnError();
  assert.deepEqual(await noticesOf(direction, dossier.id), ['dossier']);

  // Without `more` the request has neither a `p_id` nor the `p_updated_at` that was read, so it
  // can be neither recognised as a repeat nor checked against a later change.
  const validate = (client: typeof direction, by: number, file = dossier.id, more: object = {}) =>
    client.rpc('rpc_validate_dossier_and_invoice', {
      p_dossier_id: file,
      p_class_id: id(3, 2),
      p_validated_by: user(by),
      p_services: [fee('Scolarité')],
      p_invoice_lines: lines(),
      p_total_mad: 7500,
      p_period: '2060-09',
      p_due_date: '2060-09-28',
      ...more,
    });
  assert.equal(refusal(await validate(office, 2)), 'ACCESS_DENIED');
  assert.equal(refusal(await validate(direction, 1, id(1, 9))), 'DOSSIER_NOT_FOUND');

  // Returns what a screen would hold after reading the file: its `updated_at` at that moment, with
  // one fixed request id.
  const asRead = async () => {
    const { data: read } = await direction
      .from('enrollment_dossiers')
      .select('updated_at')
      .eq('id', dossier.id)
      .single()
      .throwOnError();
    return { p_id: id(9, 2), p_updated_at: read.updated_at };
  };
  const before = await asRead();
  // The parent writes between the reading and the decision, so `before` is out of date. The
  // direction must not accept a version it has not seen.
  await change(otherParent, dossier.id, { preferred_services: [] }).throwOnError();
  assert.equal(refusal(await validate(direction, 1, dossier.id, before)), 'DOSSIER_CHANGED');
  // The same `p_id` is used again after the refusal and now succeeds: a refused validation does
  // not use up its id.
  const now = await asRead();
  const { data: result } = await validate(direction, 1, dossier.id, now).throwOnError();
  // The answer got lost.
  assert.deepEqual((await validate(direction, 1, dossier.id, now).throwOnError()).data, result);
  // With a known id the answer is `ALREADY_SENT`, although the file is closed by now. The repeat
  // is thus recognised before the state of the file is judged.
  for (const corrected of [
    { p_services: [fee('Scolarité'), fee('Cantine')] },
    { p_total_mad: 7000 },
    { p_class_id: id(3, 1) },
  ]) {
    const answer = await validate(direction, 1, dossier.id, { ...now, ...corrected });
    assert.deepEqual([corrected, refusal(answer)], [corrected, 'ALREADY_SENT']);
  }
  // No id this time, so it counts as a second validation and meets the closed file.
  assert.equal(refusal(await validate(direction, 1)), 'DOSSIER_CLOSED');
  for (const status of ['refuse', 'correction_demandee', 'soumis'])
    assert.equal(refusal(await change(direction, dossier.id, { status })), 'DOSSIER_CLOSED');
  assert.equal(
    refusal(await change(otherParent, dossier.id, { status: 'soumis' })),
    'DOSSIER_CLOSED',
  );
  // One notice only, although the validation was sent twice with success: the repeat must not tell
  // the parent again.
  assert.deepEqual(await noticesOf(otherParent, dossier.id), ['dossier_accepted']);

  const [inès, ...more] = await enrolled('Inès');
  assert.deepEqual(more, []);
  const invoice = inès!.invoices[0]!;
  assert.deepEqual(result, { invoice_id: invoice.id });
  // The child takes over the family, photo path and allergy of the file, and waits for payment
  // because this validation made an invoice.
  assert.deepEqual(
    [inès!.family_id, inès!.status, inès!.photo_url, inès!.health_records, inès!.pe_profile],
    [
      id(6, 2),
      'paiement_requis',
      photo,
      [{ allergies: ['Kiwi'], has_pai: false }],
      { alimentation: 'mixte', hygiene: 'couche', sieste: true },
    ],
  );
});

test('scans are our own files, which the office opens and a teacher does not', async () => {
  const scans = (client: typeof direction) => client.storage.from('documents');
  const path = `${school}/enrollment/k/1_cin.jpg`;
  // Answers whether the upload was accepted instead of throwing, because a refusal is an expected
  // outcome below. `upsert` allows the same path to be written again.
  const store = async (file = path) => {
    const options = { contentType: 'image/jpeg', upsert: true };
    return !(await scans(otherParent).upload(file, Buffer.from('x'), options)).error;
  };
  assert.ok(await store());
  const address = (await scans(otherParent).createSignedUrl(path, 60)).data!.signedUrl;
  // Left without `throwOnError`, so the same insert serves for the accepted address and for the
  // refused ones.
  const apply = (scan: string) =>
    otherParent
      .from('enrollment_dossiers')
      .insert({
        school_id: school,
        family_id: id(6, 2),
        submitted_by: user(102),
        status: 'soumis',
        child_first_name: 'Salma',
        child_last_name: 'Amrani',
        doc_carte_identite: scan,
      })
      .select('id')
      .single();
  const { data: dossier } = await apply(address).throwOnError();
  for (const strange of [
    address.replace(backend.url, 'https://stranger.example'),
    // The same file, which would not be known by this name.
    address.replace('cin', '%63in'),
  ]) {
    assert.equal(refusal(await apply(strange)), 'BAD_DOCUMENT');
    // One good address beside a bad one: the whole list must be refused, not just cut down to its
    // good entry.
    const more = { doc_autres: [address, strange] };
    assert.equal(refusal(await change(otherParent, dossier.id, more)), 'BAD_DOCUMENT');
  }
  assert.ok(await store(), 'photographed anew');

  await direction
    .rpc('validate_dossier', {
      p_dossier_id: dossier.id,
      p_class_id: id(3, 1),
      p_validated_by: user(1),
    })
    .throwOnError();
  // Once the file is validated, the parent can no longer replace the accepted scan, or it would
  // change after the decision. A new name, `2_cin.jpg`, can still be uploaded.
  assert.deepEqual([await store(), await store(path.replace('1_', '2_'))], [false, true]);
  const { data: salma } = await teacher
    .from('students')
    .select('documents')
    .eq('first_name', 'Salma')
    .eq('class_id', id(3, 1))
    .single()
    .throwOnError();
  const { carte_identite: kept } = salma.documents as { carte_identite: string };
  // Ending with the bare path shows that the token was cut off before the address was stored with
  // the child.
  assert.ok(kept.endsWith(path));
  // The signed address still opens while its 60 seconds last, but the stored one answers 400.
  // Reading the child's row is therefore not enough to open the scan.
  assert.deepEqual([(await fetch(address)).status, (await fetch(kept)).status], [200, 400]);
});

test('parents write their own files, and the direction alone decides on them', async () => {
  const apply = (client: typeof direction, family: number, by: number, status = 'soumis') =>
    client
      .from('enrollment_dossiers')
      .insert({
        school_id: school,
        family_id: id(6, family),
        submitted_by: user(by),
        status,
        submitted_at: new Date().toISOString(),
        child_first_name: 'Sara',
        child_last_name: 'El Idrissi',
      })
      .select('id')
      .single();
  // 42501 is PostgreSQL's code for insufficient privilege. It is read from `error.code` because
  // the database itself refuses the row here, without one of the application's own codes in the
  // message. The first case is another family, the second a file that its own parent declares
  // validated.
  assert.equal((await apply(parent, 2, 101)).error?.code, '42501');
  assert.equal((await apply(parent, 1, 101, 'valide')).error?.code, '42501');
  const { data: dossier } = await apply(parent, 1, 101).throwOnError();

  // Counts the rows found, so a file hidden from a client shows as 0 and not as an error.
  const sees = async (client: typeof direction) =>
    (await client.from('enrollment_dossiers').select('id').eq('id', dossier.id).throwOnError()).data
      .length;
  assert.deepEqual([await sees(parent), await sees(direction), await sees(office)], [1, 1, 1]);
  assert.deepEqual(
    [
      await sees(otherParent),
      await sees(teacher),
      await sees(await backend.signIn('directrice@autre.test')),
    ],
    [0, 0, 0],
  );

  // The message belongs to the decision as well: a parent may not write it even when the status
  // stays as it is.
  for (const values of [{ status: 'valide' }, { status: 'refuse' }, { correction_message: 'x' }])
    assert.equal(refusal(await change(parent, dossier.id, values)), 'ACCESS_DENIED');
  // The office can read the file, as seen above, but its update reaches no row. That gives an
  // empty list where the parent's attempt gives a refusal.
  for (const client of [office, otherParent])
    assert.deepEqual((await change(client, dossier.id, { status: 'refuse' })).data, []);
  // The direction cannot simply set `valide`, which would close the file without creating the
  // child; that goes through the validation calls. Nor may it rewrite what the parent declared.
  for (const values of [{ status: 'valide' }, { child_first_name: 'x' }])
    assert.equal(refusal(await change(direction, dossier.id, values)), 'ACCESS_DENIED');

  // A refused file is closed to the direction, but its parent may submit it again, which opens it
  // for a new decision. A validated file has no such way back.
  await change(direction, dossier.id, { status: 'refuse' }).throwOnError();
  const correction = { status: 'correction_demandee', correction_message: 'Photo floue' };
  assert.equal(refusal(await change(direction, dossier.id, correction)), 'DOSSIER_CLOSED');
  await change(parent, dossier.id, { status: 'soumis' }).throwOnError();
  await change(direction, dossier.id, correction).throwOnError();
  // Of the two decisions only the later one is unread, so nothing is left to tell the parent of a
  // refusal that no longer holds.
  assert.deepEqual(await noticesOf(parent, dossier.id), ['dossier_correction']);
});

test('a child who leaves takes its parent along only as the last one', async () => {
  const withdraw = (number: number, client = direction, by = 1, date = '2026-01-31') =>
    client.rpc('withdraw_student', { ...leaving(child(number), date), p_withdrawn_by: user(by) });
  // Tries a fresh sign-in on a new client, because the `parent` client already has its session and
  // would not show whether the account can still enter.
  const mayEnter = async () =>
    !(
      await backend.client().auth.signInWithPassword({
        email: 'parent@ecole.test',
        password: 'Ecole2027',
      })
    ).error;
  // Ordered by creation, so an index below means the order of leaving: 0 is Lina and 1 is Adam's
  // first withdrawal.
  const withdrawals = async () =>
    (
      await direction
        .from('student_withdrawals')
        .select('id, students(first_name)')
        .in('student_id', [child(1), child(2)])
        .order('created_at')
        .throwOnError()
    ).data;
  const cancel = (withdrawal: string) =>
    direction.rpc('cancel_withdrawal', { p_withdrawal_id: withdrawal });

  assert.equal(refusal(await withdraw(1, office, 2)), 'ACCESS_DENIED');
  assert.equal(refusal(await withdraw(201)), 'STUDENT_NOT_FOUND');
  assert.equal(refusal(await withdraw(1, direction, 1, '2999-01-01')), 'BAD_DATE');
  await withdraw(1).throwOnError();
  assert.equal(refusal(await withdraw(1)), 'ALREADY_ARCHIVED');
  // Adam is still at the school, so the parent keeps the account.
  assert.equal(await mayEnter(), true);
  const { data: lina } = await parent
    .from('students')
    .select('status, class_id, student_services(is_active), pickup_authorizations(status)')
    .eq('id', child(1))
    .single()
    .throwOnError();
  assert.deepEqual([lina.status, lina.class_id], ['inactif', id(3, 3)]);
  // The length is checked first because `every` is true for an empty list and would prove nothing.
  assert.ok(lina.student_services.length && lina.student_services.every((one) => !one.is_active));
  assert.ok(lina.pickup_authorizations.every((one) => one.status !== 'active'));

  // The family's third child is on its way.
  const { data: application } = await direction
    .from('enrollment_dossiers')
    .select('id')
    .match({ family_id: id(6, 1), status: 'correction_demandee' })
    .single()
    .throwOnError();
  // An open request for Adam, there to show that his leaving also cancels what was still being
  // asked for him.
  const { data: asked } = await direction
    .from('supply_requests')
    .insert({
      school_id: school,
      reported_by: user(1),
      student_id: child(2),
      item_label_snapshot: 'Couches',
      item_icon_snapshot: 'cube',
    })
    .select('id')
    .single()
    .throwOnError();
  // It waits for a signature.
  const contract = async () =>
    (
      await parent
        .from('contracts')
        .select('status, sent_at, content_snapshot')
        .eq('student_id', child(2))
        .single()
        .throwOnError()
    ).data;
  const { content_snapshot: before } = await contract();
  await withdraw(2).throwOnError();
  // Both children have left, but the application awaiting correction still needs the parent, so
  // the account stays open.
  assert.equal(await mayEnter(), true);
  assert.equal((await contract()).status, 'annule');
  const { data: request } = await direction
    .from('supply_requests')
    .select('status')
    .eq('id', asked.id)
    .single()
    .throwOnError();
  assert.equal(request.status, 'cancelled');
  // Takes away the last reason to keep the account. Adam is then brought back and withdrawn again,
  // so that this time nothing is pending when the last child leaves.
  await change(direction, application.id, { status: 'refuse' }).throwOnError();
  await cancel((await withdrawals())[1]!.id).throwOnError();
  // The contract comes back as newly generated and unsent, with its content written anew; the
  // cancelled one is not simply put back as it was.
  const { content_snapshot: after, ...renewed } = await contract();
  assert.deepEqual(renewed, { status: 'genere', sent_at: null });
  assert.notDeepEqual(after, before);
  await withdraw(2).throwOnError();
  assert.equal(await mayEnter(), false);
  // This client signed in long before the block, so its old session must no longer show the
  // children either.
  assert.deepEqual((await parent.from('students').select('id').throwOnError()).data, []);

  const left = await withdrawals();
  // Adam appears twice: cancelling his first withdrawal keeps its row in the history.
  assert.deepEqual(
    left.map((one) => one.students.first_name),
    ['Lina', 'Adam', 'Adam'],
  );
  assert.deepEqual((await office.from('student_withdrawals').select('id').throwOnError()).data, []);
  await cancel(left[0]!.id).throwOnError();
  assert.equal(refusal(await cancel(left[0]!.id)), 'WITHDRAWAL_NOT_FOUND');
  // Cancelling Lina's withdrawal gives the family a child again, and with it the parent can sign
  // in again.
  const back = await backend.signIn('parent@ecole.test');
  // Adam's contract waited for a signature.
  const { data: pending } = await back
    .from('contracts')
    .select('id')
    .in('status', ['genere', 'envoye', 'refuse'])
    .throwOnError();
  assert.deepEqual(pending, []);
  const { data: children } = await back
    .from('students')
    .select('status')
    .order('id')
    .throwOnError();
  // Bringing Lina back must not bring back her brother. The order by id puts her, child 1, first.
  assert.deepEqual(
    children.map((one) => one.status),
    ['actif', 'inactif'],
  );
});

test('a family that enrols again after its last child left signs in again, unless blocked since', async () => {
  const { data: children } = await direction
    .from('students')
    .select('id')
    .eq('family_id', id(6, 9))
    .throwOnError();
  for (const { id: student } of children) {
    await direction.rpc('withdraw_student', leaving(student, '2026-01-31')).throwOnError();
  }
  const account = () => direction.from('users').select('status').eq('id', user(109)).single();
  const back = { p_use_existing: true, p_family_id: id(6, 9) };
  // Withdrawing the children one after the other has blocked the account by itself.
  assert.equal((await account()).data?.status, 'bloque');
  await enrol(office, 'Nour', back).throwOnError();
  assert.equal((await account()).data?.status, 'actif');
  // The same status as before, but now set by the direction. Enrolling another child must lift
  // only the block that came from the leaving, so Jad's enrolment leaves this one in place.
  await direction.from('users').update({ status: 'bloque' }).eq('id', user(109)).throwOnError();
  await enrol(office, 'Jad', back).throwOnError();
  assert.equal((await account()).data?.status, 'bloque');
});

test('an accepted file tells whom to call only where its family names nobody', async () => {
  const family = id(6, 2);
  // Files an application that names Hind, sets the family's own contact to `named` with a blank
  // phone, and then accepts. The family must be written before the acceptance, since that is when
  // the two are compared.
  const accept = async (named: string | null) => {
    const { data: dossier } = await otherParent
      .from('enrollment_dossiers')
      .insert({
        school_id: school,
        family_id: family,
        submitted_by: user(102),
        status: 'soumis',
        child_first_name: named ?? 'Amine',
        child_last_name: 'Amrani',
        emergency_contact: 'Hind',
        emergency_phone: '0611111111',
      })
      .select('id')
      .single()
      .throwOnError();
    const contact = { emergency_contact: named, emergency_phone: ' ' };
    await otherParent.from('families').update(contact).eq('id', family).throwOnError();
    const decision = { p_dossier_id: dossier.id, p_class_id: id(3, 1), p_validated_by: user(1) };
    await direction.rpc('validate_dossier', decision).throwOnError();
    const { data: now } = await direction
      .from('families')
      .select('emergency_contact, emergency_phone')
      .eq('id', family)
      .single()
      .throwOnError();
    // The values come in the order of the selected columns: the contact, then the phone.
    return Object.values(now);
  };
  // Name and phone are taken as a pair. With Nadia named, her blank phone stays blank, since
  // Hind's number beside her name would reach the wrong person. With nobody named, both come from
  // the file.
  assert.deepEqual(await accept('Nadia'), ['Nadia', ' ']);
  assert.deepEqual(await accept(null), ['Hind', '0611111111']);
});
