/*
 * Takes contracts through generation, sending, refusal, signature, cancellation and rebuilding,
 * and checks which client may take which step. Small helpers build the requests; the tests then
 * look at the refusal code or read the row again as direction. All tests share one database, so
 * their order counts. The first leaves child 2's contract reopened for the second, and the last
 * adds a contract that would upset the counts in the test before it.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import type { TablesUpdate } from '../../src/data/database.types.ts';
import { child, id, refusal, school, startDemo, user } from './demo.ts';

const { backend, direction, teacher, parent, otherParent } = await startDemo();

/**
 * single() fails unless exactly one row matches, so this works only while the child has one
 * contract.
 */
const contractOf = async (number: number) =>
  (
    await direction
      .from('contracts')
      .select()
      .eq('student_id', child(number))
      .single()
      .throwOnError()
  ).data;
/**
 * Selecting the id shows whether a row was reached: an update that matches nothing gives an empty
 * list, not an error.
 */
const change = (client: typeof direction, contract: string, values: TablesUpdate<'contracts'>) =>
  client.from('contracts').update(values).eq('id', contract).select('id');
/**
 * The signer is passed apart from the client, so a test can name somebody other than the caller.
 * An undefined readVersion is left out of the JSON body, and the call then goes without
 * p_generated_at.
 */
const sign = (
  client: typeof direction,
  contract: string,
  by: number,
  method = 'session_active',
  readVersion?: string,
) =>
  client.rpc('rpc_sign_contract', {
    p_contract_id: contract,
    p_signed_by: user(by),
    p_auth_method: method,
    p_image_consent: 'refuse',
    p_generated_at: readVersion,
  });
/**
 * Gives the kinds of the unread notices this client can see about the contract.
 */
const noticesOf = async (client: typeof direction, contract: string) =>
  (
    await client
      .from('notifications')
      .select('kind')
      .eq('entity_id', contract)
      .eq('is_read', false)
      .throwOnError()
  ).data.map(({ kind }) => kind);
const now = () => new Date().toISOString();
/**
 * Clears the traces of signature, refusal and sending together with the status, in a single
 * update.
 */
const reopened = {
  status: 'genere',
  signed_at: null,
  signed_by: null,
  signature_code: null,
  signed_pdf_url: null,
  signature_auth_method: null,
  refused_at: null,
  refusal_reason: null,
  sent_at: null,
};

test('a signature stands, whatever others decide on what they read before', async () => {
  const { id: contract } = await contractOf(2);
  assert.match((await sign(otherParent, contract, 102)).error!.message, /signataire non autorisé/i);
  // Naming the right parent is not enough when the call comes from another account.
  assert.match((await sign(direction, contract, 101)).error!.message, /signataire non autorisé/i);
  assert.equal(refusal(await sign(parent, contract, 101, 'password_onsite')), 'BAD_SIGNER');
  const { data: signature } = await sign(parent, contract, 101).throwOnError();

  // Each of these updates could come from a page loaded before the signature. Even the full reset
  // is refused while the contract is signed.
  const stale: [typeof direction, TablesUpdate<'contracts'>][] = [
    [direction, { status: 'envoye', sent_at: now() }],
    [direction, { reminder_count: 1, last_reminder_at: now() }],
    [direction, { content_snapshot: {} }],
    [direction, reopened],
    [direction, { signature_code: null }],
    [parent, { status: 'refuse', refused_at: now() }],
  ];
  for (const [client, values] of stale)
    assert.equal(refusal(await change(client, contract, values)), 'CONTRACT_STATE');
  // Signing again returns the first signature instead of an error or a new code, so a repeated
  // request does no harm.
  assert.deepEqual(
    (await sign(parent, contract, 101).throwOnError()).data,
    signature,
    'sent twice',
  );
  const scan = await direction.rpc('rpc_upload_signed_contract', {
    p_contract_id: contract,
    p_signed_pdf_url: `${school}/${child(2)}/contrat_signe_papier_1.pdf`,
    p_uploaded_by_staff: user(1),
  });
  assert.equal(refusal(scan), 'BAD_STATE');

  const signed = await contractOf(2);
  // The code is twelve uppercase hexadecimal digits. The row must hold the same code and time that
  // the signer was given.
  assert.match(signed.signature_code!, /^[0-9A-F]{12}$/);
  assert.deepEqual(
    { signature_code: signed.signature_code, signed_at: signed.signed_at },
    signature,
  );
  assert.deepEqual(
    [signed.status, signed.signed_by, (signed.content_snapshot as any).image_consent],
    ['signe', user(101), 'refuse'],
  );

  // Only a contract cancelled on purpose can be signed anew.
  await change(direction, contract, { status: 'annule' }).throwOnError();
  // The same reset was refused above; it passes now because the status went to "annule" first.
  await change(direction, contract, reopened).throwOnError();
  assert.equal((await contractOf(2)).signature_code, null);
});

test('a contract is sent, refused, reopened and rebuilt, and each side hears of it', async () => {
  const { id: contract } = await contractOf(2);
  const refuse = { status: 'refuse', refused_at: now() };
  await change(direction, contract, { status: 'envoye', sent_at: now() }).throwOnError();
  assert.deepEqual(await noticesOf(parent, contract), ['contract']);
  await change(teacher, contract, { reminder_count: 1, last_reminder_at: now() }).throwOnError();
  // The list holds the reminder alone, so the earlier "contract" notice no longer counts as
  // unread.
  assert.deepEqual(await noticesOf(parent, contract), ['contract_reminder']);
  // Another family's refusal matches no row and gives an empty list, while direction reaches the
  // row and gets a code: refusing is left to the child's own parents.
  assert.deepEqual((await change(otherParent, contract, refuse).throwOnError()).data, []);
  assert.equal(refusal(await change(direction, contract, refuse)), 'CONTRACT_STATE');
  assert.equal(refusal(await change(parent, contract, { status: 'signe' })), 'CONTRACT_STATE');

  await change(parent, contract, refuse).throwOnError();
  assert.deepEqual(await noticesOf(direction, contract), ['contract_refused']);
  await change(parent, contract, { last_popup_shown_at: now() }).throwOnError();
  assert.match((await sign(parent, contract, 101)).error!.message, /non signable/);

  // Keeps the version the parent has read before the texts change; it is used below to sign an
  // outdated contract.
  const { generated_at: readVersion } = (await contractOf(2)).content_snapshot as any;
  const file = `${school}/${child(2)}/contrat_PS_1.pdf`;
  await parent
    .rpc('rpc_set_contract_pdf_url', { p_contract_id: contract, p_pdf_url: file, p_signed: false })
    .throwOnError();
  const texts = { p_paiement: 'Le 5', p_image: '', p_parents: '', p_reglement: '' };
  await direction
    .rpc('rpc_update_contract_texts', { p_school_id: school, ...texts })
    .throwOnError();
  // The snapshot sent here is not stored. Writing the column makes the database build a new one
  // from current data, with the texts saved just above, and clears pdf_url, since that file shows
  // the old wording.
  await change(direction, contract, { content_snapshot: { forged: true } }).throwOnError();
  const { content_snapshot: rebuilt, pdf_url } = await contractOf(2);
  assert.equal(pdf_url, null);
  assert.deepEqual((rebuilt as any).contract_texts, {
    paiement: 'Le 5',
    image: '',
    parents: '',
    reglement: '',
    version: 2,
  });
  assert.equal((rebuilt as any).class.level_name, 'Crèche');
  await change(direction, contract, reopened).throwOnError();
  // Passing undefined for the method falls back to the default "session_active".
  const signRead = (version: string) => sign(parent, contract, 101, undefined, version);
  // The old version is rejected although the status allows signing again. Reopening kept the
  // rebuilt snapshot, so its generated_at is the one accepted.
  assert.equal(refusal(await signRead(readVersion)), 'CONTRACT_CHANGED');
  await signRead((rebuilt as any).generated_at).throwOnError();
});

test('a contract names files of its own child only, and parents leave a paper scan alone', async () => {
  const { id: contract } = await contractOf(27);
  const family = await backend.signIn('famille22@ecole.test');
  const path = (name: string) => `${school}/${child(27)}/${name}.pdf`;
  const setFile = (client: typeof direction, file: string, signed = false) =>
    client.rpc('rpc_set_contract_pdf_url', {
      p_contract_id: contract,
      p_pdf_url: file,
      p_signed: signed,
    });
  await setFile(family, path('contrat_PS_1')).throwOnError();
  assert.equal(refusal(await setFile(parent, path('contrat_PS_2'))), 'ACCESS_DENIED');
  // Both clients may work with this contract, but a signed file is refused until there is a
  // signature or a scan.
  for (const client of [family, teacher]) {
    const early = await setFile(client, path('contrat_signe_PS_2'), true);
    assert.equal(refusal(early), 'ACCESS_DENIED', 'nothing is signed yet');
  }
  // These are another child's folder, a path that climbs out of a subfolder, and a name that lacks
  // the expected form. Even direction is refused.
  for (const strange of [
    `${school}/${child(1)}/contrat_PS_1.pdf`,
    path('x/../contrat_1'),
    path('x'),
  ])
    assert.equal(refusal(await setFile(direction, strange)), 'BAD_FILE');

  const scan = (client: typeof direction, by: number) =>
    client.rpc('rpc_upload_signed_contract', {
      p_contract_id: contract,
      p_signed_pdf_url: path('contrat_signe_papier_1'),
      p_uploaded_by_staff: user(by),
    });
  assert.equal(refusal(await scan(family, 122)), 'ACCESS_DENIED');
  await scan(teacher, 4).throwOnError();
  // The call succeeds but changes nothing: the read below still finds the scan as the signed file,
  // and the unsigned PDF is kept beside it.
  await setFile(family, path('contrat_signe_PS_3'), true).throwOnError();
  const { status, pdf_url, signed_pdf_url } = await contractOf(27);
  assert.deepEqual(
    [status, pdf_url, signed_pdf_url],
    ['signe_papier', path('contrat_PS_1'), path('contrat_signe_papier_1')],
  );
});

test('the first PDF of a signed contract stays, whatever anybody sends later', async () => {
  const { id: contract } = await contractOf(3);
  const path = (number: number) => `${school}/${child(3)}/contrat_signe_MS_${number}.pdf`;
  const setFile = (client: typeof direction, number: number) =>
    client.rpc('rpc_set_contract_pdf_url', {
      p_contract_id: contract,
      p_pdf_url: path(number),
      p_signed: true,
    });
  const contentType = 'application/pdf';
  const files = otherParent.storage.from('contracts');
  // Tells whether the upload went through. With upsert on, an existing file would be replaced, so
  // a false result means that the storage rules stopped it.
  const upload = async (number: number, text: string) => {
    const options = { contentType, upsert: true };
    return !(await files.upload(path(number), Buffer.from(text), options)).error;
  };
  // Until the contract names the file, it can still be overwritten: "signed" replaces "draft".
  assert.deepEqual([await upload(1, 'draft'), await upload(1, 'signed')], [true, true]);
  // The upload address has to be created before the file is recorded, to show that a token issued
  // earlier cannot replace the file later.
  const { data: address } = await files.createSignedUploadUrl(path(1), { upsert: true });
  await setFile(otherParent, 1).throwOnError();

  // Path 1 is now fixed, while path 2 is free because no contract points to it.
  assert.deepEqual([await upload(1, 'forged'), await upload(2, 'forged')], [false, true]);
  const late = await files.uploadToSignedUrl(path(1), address!.token, Buffer.from('forged'), {
    contentType,
  });
  assert.ok(late.error);
  const rename = 'update storage.objects set name = $1 where name = $2';
  // Even a rename by direct SQL is refused; otherwise the contract would point to a missing name
  // that could be filled again.
  await assert.rejects(backend.db.query(rename, [path(9), path(1)]), { code: '42501' });
  // Recording a second file raises no error but has no effect, so the address and the content must
  // both still be those of the first.
  for (const client of [otherParent, teacher]) await setFile(client, 2).throwOnError();
  assert.equal((await contractOf(3)).signed_pdf_url, path(1));
  const { data: file } = await direction.storage.from('contracts').download(path(1));
  assert.equal(await file!.text(), 'signed');
});

test('contracts are read by the staff and the family', async () => {
  // Gives the number of visible contracts and of distinct families behind them: 40 contracts from
  // 34 families for the teacher, since brothers and sisters share a family.
  const seen = async (client: typeof direction) => {
    const { data } = await client
      .from('contracts')
      .select('family_id, students(first_name)')
      .throwOnError();
    return [data.length, new Set(data.map((one) => one.family_id)).size];
  };
  assert.deepEqual(await seen(parent), [2, 1]);
  assert.deepEqual(await seen(teacher), [40, 34]);
  assert.deepEqual(await seen(await backend.signIn('directrice@autre.test')), [2, 1]);
  const build = (client: typeof direction) =>
    client.rpc('build_contract_snapshot', { p_student_id: child(1) });
  // Being able to read a contract does not allow building its snapshot: the child's own parent is
  // refused, and so is the head of another school.
  assert.equal(refusal(await build(parent)), 'ACCESS_DENIED');
  assert.equal(
    refusal(await build(await backend.signIn('directrice@autre.test'))),
    'ACCESS_DENIED',
  );
});

test('a new school year brings one new contract with its first invoice', async () => {
  // The running year is closed before another one is inserted as active.
  await direction
    .from('school_years')
    .update({ status: 'closed' })
    .eq('id', id(2, 1))
    .throwOnError();
  const { data: year } = await direction
    .from('school_years')
    .insert({
      school_id: school,
      name: '2060-2061',
      start_date: '2060-09-01',
      end_date: '2061-07-15',
      status: 'active',
    })
    .select('id')
    .single()
    .throwOnError();
  // Two months are invoiced for the same child and year. The first invoice creates the contract,
  // and the second must not add another, so the parent finds exactly one.
  for (const period of ['2060-09', '2060-10']) {
    await direction
      .rpc('rpc_create_invoice', {
        p_school_id: school,
        p_school_year_id: year.id,
        p_family_id: id(6, 1),
        p_student_id: child(1),
        p_total_mad: 100,
        p_lines: [{ description: 'Scolarité', amount_mad: 100 }],
        p_period: period,
      })
      .throwOnError();
  }
  const { data: contracts } = await parent
    .from('contracts')
    .select('status')
    .eq('student_id', child(1))
    .eq('school_year_id', year.id)
    .throwOnError();
  assert.deepEqual(contracts, [{ status: 'genere' }]);
});
