/*
 * Follows a permit to pick up a child from the moment a parent grants it until it is used, revoked
 * or expired. Departures drive most of the changes: recording one expires the child's active
 * permits, and deleting it can bring them back. The tests share one database and leave permits
 * behind, so they keep to different children or names, or look a permit up by its id.
 */
import assert from 'node:assert/strict';
import { randomUUID } from 'node:crypto';
import { test } from 'node:test';

import { child, id, leaving, refusal, school, startDemo, user } from './demo.ts';

const { backend, today, direction, teacher, parent, otherParent } = await startDemo();

/**
 * Returns the request without throwing, so a caller can either insist on success or read the
 * error. A missing photo is undefined and drops out of the JSON that is sent.
 */
const authorise = (client: typeof teacher, number: number, name: string, photo?: string) =>
  client
    .from('pickup_authorizations')
    .insert({
      school_id: school,
      student_id: child(number),
      authorized_name: name,
      photo_url: photo,
    })
    .select()
    .single();
/**
 * The result is keyed by name, so two permits of one child under the same name would show as one.
 */
const statuses = async (number: number) => {
  const { data } = await teacher
    .from('pickup_authorizations')
    .select('authorized_name, status')
    .eq('student_id', child(number))
    .throwOnError();
  return Object.fromEntries(data.map((one) => [one.authorized_name, one.status]));
};

test('parents authorise for their own children, and take back only what is active', async () => {
  const { data: permit } = await authorise(parent, 2, 'Voisine').throwOnError();
  // Ten capitals and digits without I, O, 0 and 1, which are easily confused when read aloud or
  // copied.
  assert.match(permit.token, /^[A-HJ-NP-Z2-9]{10}$/);
  assert.equal((await authorise(otherParent, 2, 'Inconnu')).error?.code, '42501');
  assert.equal((await authorise(teacher, 2, 'Inconnu')).error?.code, '42501');

  const read = async (client: typeof teacher) =>
    (await client.from('pickup_authorizations').select('id').eq('token', permit.token)).data
      ?.length;
  assert.deepEqual([await read(teacher), await read(parent), await read(otherParent)], [1, 1, 0]);

  // Gives the error code or the number of rows changed. Another parent reaches no row (0), while
  // the child's own parent reaches it but may not set 'used' (42501).
  const set = async (client: typeof teacher, status: string) => {
    const { data, error } = await client
      .from('pickup_authorizations')
      .update({ status, revoked_at: new Date().toISOString() })
      .eq('id', permit.id)
      .select('id');
    return error?.code ?? data?.length;
  };
  assert.equal(await set(otherParent, 'revoked'), 0);
  assert.equal(await set(parent, 'used'), '42501');
  assert.equal(await set(parent, 'revoked'), 1);
  // Revoking again changes nothing, because the permit is no longer active.
  assert.equal(await set(parent, 'revoked'), 0);
});

test('the photo that the door opens is a file of ours', async () => {
  const photos = parent.storage.from('pickup-photos');
  const path = `${school}/pickup/Voisine_Adam_2026-12-01_16h30.jpg`;
  await photos.upload(path, Buffer.from('x'), { contentType: 'image/jpeg' });
  const address = (await photos.createSignedUrl(path, 60)).data!.signedUrl;
  // Path and signature stay the same and just the host differs, so the refusal can come from
  // nothing else.
  const strange = address.replace(backend.url, 'https://stranger.example');
  assert.equal((await authorise(parent, 2, 'Voisine', strange)).error?.code, '42501');
  await authorise(parent, 2, 'Voisine', address).throwOnError();
});

test('a hand-over is recorded whole or not at all', async () => {
  const { data: permit } = await authorise(parent, 1, 'Tante Hind').throwOnError();
  await authorise(parent, 1, 'Oncle Karim').throwOnError();
  // Fixed date and time, so that the departure written by the call can be compared exactly below.
  const handOver = (client: typeof teacher) =>
    client.rpc('rpc_hand_over_child', {
      p_authorization_id: permit.id,
      p_date: '2026-05-04',
      p_time: '16:45',
    });
  const logged = async (client: typeof teacher) =>
    (
      await client
        .from('pickup_log')
        .select('picked_up_by, method, scanned_by')
        .eq('authorization_id', permit.id)
        .throwOnError()
    ).data;

  assert.equal(refusal(await handOver(parent)), 'ACCESS_DENIED');

  // Makes the hand-over fail halfway, at the departure record. 'Not valid' spares the departures
  // already stored, which would otherwise stop the constraint from being added, but new rows are
  // still checked.
  await backend.db.exec(`alter table public.pe_daily_records
    add constraint no_departure check (record_type <> 'checkout') not valid`);
  assert.equal((await handOver(teacher)).error?.code, '23514');
  // The permit is active and the log is empty: the failed record undid the whole call.
  assert.equal((await statuses(1))['Tante Hind'], 'active');
  assert.deepEqual(await logged(teacher), []);
  // Has to go before the next step, as it would block every further departure in this file.
  await backend.db.exec('alter table public.pe_daily_records drop constraint no_departure');

  await handOver(teacher).throwOnError();
  const after = await statuses(1);
  // Using one permit ends the child's other one as well, for the child is gone.
  assert.deepEqual([after['Tante Hind'], after['Oncle Karim']], ['used', 'expired']);
  // The log names the sign-in id of the teacher, id(5, 4), while the departure below names the
  // member, user(4).
  assert.deepEqual(await logged(teacher), [
    { picked_up_by: 'Tante Hind', method: 'qr_scan', scanned_by: id(5, 4) },
  ]);
  // The parent cannot read the log, but does see the departure among the child's daily records.
  assert.deepEqual(await logged(parent), []);
  const { data: departure } = await parent
    .from('pe_daily_records')
    .select('observation, recorded_by, date, time')
    .eq('student_id', child(1))
    .eq('record_type', 'checkout')
    .order('created_at', { ascending: false })
    .limit(1)
    .throwOnError();
  assert.deepEqual(departure, [
    { observation: 'Tante Hind', recorded_by: user(4), date: '2026-05-04', time: '16:45' },
  ]);
  assert.equal(refusal(await handOver(teacher)), 'PICKUP_NOT_ACTIVE');
});

/**
 * Records a departure for today and returns a function that deletes that very row, so a test can
 * take back one of several.
 */
const leave = async (number: number) => {
  const { data } = await teacher
    .from('pe_daily_records')
    .insert({
      school_id: school,
      student_id: child(number),
      recorded_by: user(4),
      record_type: 'checkout',
      date: today,
      time: '16:30',
      observation: 'maman',
    })
    .select('id')
    .single()
    .throwOnError();
  return () => teacher.from('pe_daily_records').delete().eq('id', data.id).throwOnError();
};

test('a departure ends what was authorised for the child, until it is taken back', async () => {
  // The count makes sure that a permit was really revoked, since an update that finds none would
  // pass without an error.
  const revoke = async (name: string) => {
    const { data } = await otherParent
      .from('pickup_authorizations')
      .update({ status: 'revoked' })
      .match({ student_id: child(3), authorized_name: name })
      .select('id')
      .throwOnError();
    assert.equal(data.length, 1);
  };
  await authorise(otherParent, 3, 'Tante Hind').throwOnError();
  await revoke('Tante Hind');
  await authorise(otherParent, 3, 'Voisine').throwOnError();
  const before = await statuses(3);
  assert.equal(before['Hassan Chaoui'], 'active');

  // Two departures on one day, so that taking back the first still leaves the child gone.
  const stay = [await leave(3), await leave(3)];
  // Revoking works after the departure too, and it must last: once both departures are taken back,
  // this permit stays 'revoked' while Hassan Chaoui's returns from 'expired' to 'active'. The
  // expected state is adjusted by hand for that reason.
  await revoke('Voisine');
  before['Voisine'] = 'revoked';
  const after = { ...before, 'Hassan Chaoui': 'expired' };
  assert.deepEqual(await statuses(3), after);
  assert.equal(refusal(await authorise(otherParent, 3, 'Voisin')), 'ALREADY_LEFT');
  await stay[0]!();
  assert.deepEqual(await statuses(3), after);
  await stay[1]!();
  assert.deepEqual(await statuses(3), before);
  // The same request was refused with ALREADY_LEFT while a departure stood.
  await authorise(otherParent, 3, 'Voisin').throwOnError();
});

test('a second departure on one day is refused where it would be news, and a repeated one succeeds', async () => {
  const leave = (p_picked_up_by: string, more: { p_id?: string; p_first?: boolean }) =>
    teacher.rpc('rpc_hand_over_to_parent', {
      p_student_id: child(5),
      p_picked_up_by,
      p_date: '2026-05-04',
      p_time: '12:30',
      ...more,
    });
  // The flag p_first says that the sender knows of no earlier departure that day. Sent again under
  // the same id it succeeds, from 'maman' with the flag it is refused, and without the flag it is
  // stored as a second departure.
  const first = { p_id: randomUUID(), p_first: true };
  await leave('papa', first).throwOnError();
  await leave('papa', first).throwOnError();
  assert.equal(refusal(await leave('maman', { p_first: true })), 'ALREADY_LEFT');
  await leave('maman', {}).throwOnError();
  const { data } = await teacher
    .from('pe_daily_records')
    .select('observation')
    .match({ student_id: child(5), date: '2026-05-04', record_type: 'checkout' })
    .order('created_at')
    .throwOnError();
  // Four calls leave two rows: neither the repeat nor the refused one was stored.
  assert.deepEqual(
    data.map(({ observation }) => observation),
    ['papa', 'maman'],
  );
});

test('who is shut out hands no child over any more, nor does anybody a child who has left the school', async () => {
  const { data: kept } = await authorise(parent, 2, 'Voisine').throwOnError();
  // Goes by id, because earlier tests have left other permits named 'Voisine' for this child.
  const status = async () => {
    const { data } = await teacher
      .from('pickup_authorizations')
      .select('status')
      .eq('id', kept.id)
      .single()
      .throwOnError();
    return data.status;
  };
  const set = (state: string) =>
    direction.from('users').update({ status: state }).eq('id', user(102)).throwOnError();
  // In the first round the parent is shut out while the permit is active. In the second the child
  // has already left, and the departure is taken back while the parent is shut out. That must not
  // revive the permit, and neither must letting the parent in again.
  for (const name of ['Inconnu', 'Inconnue']) {
    await authorise(await backend.signIn('parent2@ecole.test'), 3, name).throwOnError();
    const stay = name === 'Inconnue' && (await leave(3));
    await set('inactif');
    if (stay) await stay();
    await set('actif');
    assert.equal((await statuses(3))[name], 'expired');
  }
  // The permit of the other child, granted by another parent, is untouched by all this.
  assert.equal(await status(), 'active');

  // The child is withdrawn between the departure and its undoing. Deleting a departure normally
  // makes the permit active again, but not for a child who has left the school.
  const stay = await leave(2);
  await direction.rpc('withdraw_student', leaving(child(2), today)).throwOnError();
  await stay();
  assert.equal(await status(), 'expired');
});
