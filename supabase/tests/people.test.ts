/*
 * Checks who may read and change the people of a school: user cards, families, push tokens,
 * teacher assignments and the accounts behind them. Most tests send the same request as several
 * roles and compare the answers, which are an error code, a count of rows or the rows themselves.
 * A count of 0 means that the row was out of the client's reach, which is a different outcome from
 * a refusal. The tests share one demo database and its clients, so they use different families and
 * users where a change would disturb a later test.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { child, id, refusal, school, startDemo, user } from './demo.ts';

const { backend, direction, office, teacher, parent } = await startDemo();

const parentUser = user(101);
const parentFamily = id(6, 1);
const otherFamily = id(6, 2);

test('everybody has a face, but only the right people read the card behind it', async () => {
  // Counts the cards a client gets and, apart from that, how many of them have an address or a cin
  // filled in. This tells a hidden row from a visible row with hidden fields.
  const cards = async (client: typeof direction) => {
    const { data } = await client
      .from('users')
      .select('email, cin, role:roles(name)')
      .throwOnError();
    // A card whose role cannot be read counts as staff, since its role name is then not 'Parent'.
    const of = (isParent: boolean) =>
      data.filter(({ role }) => (role?.name === 'Parent') === isParent);
    return {
      staff: of(false).length,
      staffEmails: of(false).filter((card) => card.email).length,
      parents: of(true).length,
      parentEmails: of(true).filter((card) => card.email).length,
      cins: data.filter((card) => card.cin).length,
    };
  };
  const everybody = { staff: 11, parents: 24 };
  assert.deepEqual(await cards(direction), {
    ...everybody,
    staffEmails: 11,
    parentEmails: 24,
    cins: 11,
  });
  // The office gets all 35 cards and the 24 addresses of the parents, but one address and one cin
  // among the 11 members of staff.
  assert.deepEqual(await cards(office), {
    ...everybody,
    staffEmails: 1,
    parentEmails: 24,
    cins: 1,
  });
  assert.deepEqual(await cards(teacher), {
    ...everybody,
    staffEmails: 1,
    parentEmails: 0,
    cins: 1,
  });
  // A parent sees the whole staff without addresses, and one parent card out of 24.
  assert.deepEqual(await cards(parent), {
    staff: 11,
    staffEmails: 0,
    parents: 1,
    parentEmails: 1,
    cins: 0,
  });
});

test('members change their own card, the direction everybody else’s too', async () => {
  // Gives the refusal code if there is one, otherwise the number of changed rows. So
  // 'ACCESS_DENIED' means refused, 0 means that no such row was within reach, and 1 means done.
  const change = async (client: typeof direction, number: number, changes: object) => {
    const reply = await client.from('users').update(changes).eq('id', user(number)).select('id');
    return refusal(reply) ?? reply.data?.length;
  };
  assert.equal(await change(teacher, 4, { phone: '0600000000', civility: 'Mme' }), 1);
  // The same card accepted a phone number just before, so the refusal depends on the column and
  // not on the row.
  assert.equal(await change(teacher, 4, { access_scope: 'all' }), 'ACCESS_DENIED');
  const strange = { avatar_url: 'https://stranger.example/a.jpg' };
  assert.equal(await change(teacher, 4, strange), 'ACCESS_DENIED');
  assert.equal(await change(teacher, 5, { phone: '0600000000' }), 'ACCESS_DENIED');
  assert.equal(await change(direction, 5, { phone: '0600000000', access_scope: 'assigned' }), 1);
  assert.equal(await change(direction, 5, { email: 'x@ecole.test' }), 'ACCESS_DENIED');
  assert.equal(await change(direction, 1, { status: 'inactif' }), 'ACCESS_DENIED');
  // The update finds no row here and ends without an error, unlike the refusals above.
  assert.equal(await change(direction, 201, { phone: '0600000000' }), 0);

  // Reads the card back to show that the two accepted fields were stored, while the address is
  // still the one from before the refused change.
  const { data } = await direction.from('users').select().eq('id', user(5)).single().throwOnError();
  assert.deepEqual(
    [data.phone, data.access_scope, data.cin, data.email],
    ['0600000000', 'assigned', 'BE778451', 'educatrice@ecole.test'],
  );
});

test('a blocked parent loses the open session and the next sign-in, until unblocked', async () => {
  // This session is opened before the block and kept, because the test is about what happens to a
  // session already in use.
  const blocked = await backend.signIn('famille3@ecole.test');
  const families = async () =>
    (await blocked.from('families').select('id').throwOnError()).data.length;
  const setStatus = (status: string) =>
    direction
      .from('users')
      .update({ status })
      .eq('id', user(103))
      .select('id')
      .single()
      .throwOnError();
  // Without this count, the zeros further down could also come from a parent who never saw a
  // family.
  assert.equal(await families(), 1);

  const ban = { p_user_id: user(103), p_ban: true };
  assert.equal(refusal(await teacher.rpc('toggle_user_auth_ban', ban)), 'ACCESS_DENIED');
  // Blocking takes two steps, the status on the card and the ban on the sign-in. The checks that
  // follow are made after both.
  await setStatus('bloque');
  await direction.rpc('toggle_user_auth_ban', ban).throwOnError();
  // The old client still holds its token, but its queries now come back empty. The update below
  // likewise changes no row and raises no error.
  assert.equal(await families(), 0);
  const update = blocked.from('users').update({ phone: '1' }).eq('id', user(103)).select();
  assert.deepEqual((await update).data, []);
  await assert.rejects(backend.signIn('famille3@ecole.test'), { code: 'user_banned' });

  await setStatus('actif');
  await backend.signIn('famille3@ecole.test');
  // Unblocking opens the way for a new sign-in and nothing more: the earlier session reads nothing
  // and cannot be refreshed either.
  assert.equal(await families(), 0, 'the old session does not come back');
  assert.ok((await blocked.auth.refreshSession()).error);
});

test('a new password shuts out every phone but the one that chose it', async () => {
  const email = 'famille6@ecole.test';
  // Two separate sessions of one account stand for two phones.
  const [lost, own] = [await backend.signIn(email), await backend.signIn(email)];
  const register = (client: typeof direction, token: string) =>
    client
      .from('push_tokens')
      .upsert(
        { user_id: user(106), school_id: school, expo_token: token, platform: 'android' },
        { onConflict: 'user_id,expo_token' },
      )
      .throwOnError();
  // The order matters. The first phone registers two tokens, then the second registers one of them
  // again. That token now belongs to the later session, and 'lost' is still tied to the first.
  await register(lost, 'lost');
  await register(lost, 'signed in again');
  await register(own, 'signed in again');
  // Shows in one object which sessions can still read and which tokens would still get notices.
  // The tokens are read from the database directly, since a session that is shut out could not
  // list them.
  const reached = async () => {
    const { rows } = await backend.db.query<{ phone: string }>(
      'select expo_token as phone from public.push_tokens where user_id = $1',
      [user(106)],
    );
    const read = async (client: typeof direction) =>
      (await client.from('users').select('id').throwOnError()).data.length > 0;
    return { lost: await read(lost), own: await read(own), phones: rows.map(({ phone }) => phone) };
  };

  assert.equal((await own.auth.updateUser({ password: 'Nouveau2027' })).error, null);
  // The token 'signed in again' survives because the session that chose the password registered it
  // last. The one named 'lost' goes with its session.
  assert.deepEqual(await reached(), { lost: false, own: true, phones: ['signed in again'] });
  // The child is looked up through the session that still works, as the other one would get an
  // empty list.
  const { data: children } = await own.from('students').select('id').throwOnError();
  const permit = {
    school_id: school,
    student_id: children[0]!.id,
    authorized_name: 'Inconnu',
  };
  // Code 42501 is Postgres's insufficient privilege. An insert that row security forbids raises
  // it, where a select or an update would simply find no rows.
  assert.equal((await lost.from('pickup_authorizations').insert(permit)).error?.code, '42501');
  // A reset by the direction spares no session, so the phone that was kept above is signed out too
  // and its token goes. The function takes the sign-in id, id(5, 106), and not the member id,
  // user(106).
  await call(direction, 'reset-user-password', { auth_id: id(5, 106) });
  assert.deepEqual(await reached(), { lost: false, own: false, phones: [] });
});

test('a parent reads and changes the own family alone, and nobody but the school links accounts', async () => {
  const { data } = await parent.from('families').select('id').throwOnError();
  assert.deepEqual(data, [{ id: parentFamily }]);
  // Answers with the database's error code or, failing that, with the number of rows changed.
  const change = async (client: typeof direction, family: string, changes: object) => {
    const reply = await client.from('families').update(changes).eq('id', family).select('id');
    return reply.error?.code ?? reply.data?.length;
  };
  assert.equal(await change(parent, parentFamily, { city: 'Mohammedia' }), 1);
  // The other family is invisible to this parent, so the update matches nothing and reports 0.
  assert.equal(await change(parent, otherFamily, { city: 'Mohammedia' }), 0);
  assert.equal(await change(teacher, otherFamily, { city: 'Mohammedia' }), 1);
  // The link to an account is closed to direct updates even for the direction.
  for (const client of [parent, office, direction])
    assert.equal(await change(client, parentFamily, { parent_user_id: user(2) }), '42501');
  // The direction opens an account at this address, here for a family without one.
  const withoutAccount = id(6, 25);
  // A teacher could change the city of a family just above, but not its address for mail, whether
  // the family has an account or not. The office and the parent can.
  for (const [client, family, answer] of [
    [teacher, withoutAccount, '42501'],
    [teacher, parentFamily, '42501'],
    [office, withoutAccount, 1],
    [parent, parentFamily, 1],
  ] as const)
    assert.equal(await change(client, family, { email: 'nouvelle@ecole.test' }), answer);

  const family = { school_id: school, father_name: 'Ali Test' };
  const added = await office.from('families').insert(family).select('id').single().throwOnError();
  assert.equal((await teacher.from('families').insert(family)).error?.code, '42501');
  // A delete that may not touch the row answers with an empty list. The office's delete that
  // follows finds the family still there, which proves that nothing was removed.
  assert.equal(
    (await parent.from('families').delete().eq('id', added.data.id).select()).data?.length,
    0,
  );
  assert.equal(
    (await office.from('families').delete().eq('id', added.data.id).select()).data?.length,
    1,
  );
});

test('a new number of a parent is called in an emergency too', async () => {
  // The emergency number is the mother's own: '02' is both her phone_secondary and the
  // emergency_phone, and the contact bears her name.
  const family = {
    school_id: school,
    father_name: 'Karim Tazi',
    mother_name: 'Salma Berrada',
    phone_primary: '01',
    phone_secondary: '02',
    emergency_contact: 'Salma Berrada',
    emergency_phone: '02',
  };
  // Here the mother has no number, so the father's '01' serves for emergencies.
  const lone = { phone_secondary: null, emergency_phone: '01' };
  // Each case gives a label, what differs in the stored family, the update and the emergency
  // number expected after it. In 'hers, typed as his first' the father moves from '01' to '03'
  // while '01' becomes the mother's, so the emergency number stays '01'. A removed number leaves
  // '02' in place, a number given for emergencies wins with '04', and a contact who is not the
  // mother keeps '02' although her number changes.
  const cases = [
    ['her own', {}, { phone_secondary: '03' }, '03'],
    ['the one that both have', { phone_primary: '02' }, { phone_secondary: '03' }, '03'],
    ['his, for want of her own', lone, { phone_primary: '03' }, '03'],
    ['hers, typed as his first', lone, { phone_primary: '03', phone_secondary: '01' }, '01'],
    ['none any more', {}, { phone_secondary: null }, '02'],
    ['one for emergencies', {}, { phone_secondary: '03', emergency_phone: '04' }, '04'],
    ['not hers', { emergency_contact: 'Fatna Tazi' }, { phone_secondary: '03' }, '02'],
  ] as const;
  for (const [number, stored, changes, called] of cases) {
    const { data: row } = await direction
      .from('families')
      .insert({ ...family, ...stored })
      .select('id')
      .single()
      .throwOnError();
    const { data: changed } = await direction
      .from('families')
      .update(changes)
      .eq('id', row.id)
      .select('emergency_phone')
      .single()
      .throwOnError();
    // The label is passed as the message, so that a failure says which case it was.
    assert.equal(changed.emergency_phone, called, number);
  }
});

test('nothing is stored that no person writes and no screen can show', async () => {
  // A hundred thousand letters of two bytes each in UTF-8, far more than anybody types into a form
  // field.
  const text = 'é'.repeat(100_000);
  const applicant = await backend.signIn('parent2@ecole.test');
  const { data: bill } = await parent
    .from('invoices')
    .select('id')
    .neq('status', 'paye')
    .limit(1)
    .single()
    .throwOnError();
  // Each request comes from somebody who may write that row, so that the value is what gets
  // refused. Postgres itself accepts 'infinity' and the year 294000 as dates, but a JavaScript
  // Date ends in the year 275760. 'toString' is a name that plain JavaScript objects inherit, so
  // looking it up as a key would find something. The others are lists with a list or a null
  // inside, a regime that is no text, and values that are too long.
  const sent = [
    parent.rpc('rpc_declare_payment', {
      p_invoice_id: bill.id,
      p_family_id: parentFamily,
      p_school_id: school,
      p_amount_mad: 1,
      p_method: 'virement',
      p_declared_by: parentUser,
      p_payment_date: 'infinity',
    }),
    applicant
      .from('enrollment_dossiers')
      .update({ child_birth_date: '294000-01-01' })
      .eq('family_id', otherFamily),
    parent
      .from('health_records')
      .update({ allergies: [['Lait']] as never })
      .eq('student_id', child(1)),
    parent
      .from('health_records')
      .update({ allergies: ['Lait', null] as never })
      .eq('student_id', child(1)),
    applicant
      .from('enrollment_dossiers')
      .update({ preferred_duration: 'toString' })
      .eq('family_id', otherFamily),
    applicant
      .from('enrollment_dossiers')
      .update({ preferred_services: Array(2000).fill(otherFamily) })
      .eq('family_id', otherFamily),
    ...[7, { sans: 'sel' }].map((regime) =>
      parent.from('students').update({ pe_profile: { regime } }).eq('id', child(1)),
    ),
    parent.from('families').update({ address: text }).eq('id', parentFamily),
    parent.from('users').update({ first_name: text }).eq('id', user(101)),
    parent
      .from('students')
      .update({ pe_profile: { sieste: text } })
      .eq('id', child(1)),
    direction
      .from('school_config')
      .update({ staff_specialties: [text] })
      .eq('school_id', school),
    direction.rpc('rpc_update_contract_texts', {
      p_school_id: school,
      p_paiement: '',
      p_image: '',
      p_parents: '',
      p_reglement: text + text,
    }),
  ];
  // A request of this client is sent when it is awaited, so they all go out here and not while the
  // list is built.
  const answers = await Promise.all<{ error: { code?: string } | null }>(sent);
  // Code 23514 is a violated check. An access rule would answer 42501 or change no row, so this
  // also proves that the sender was allowed to write there.
  assert.deepEqual(
    answers.map(({ error }) => error?.code),
    sent.map(() => '23514'),
  );

  // Looks for columns of text, char or json types, arrays included, in the public tables and in
  // private.accounts that no check constraint measures with pg_column_size. Positive attribute
  // numbers leave out Postgres's system columns. A new text column without such a check appears in
  // the list and fails the test.
  const { rows: unbounded } = await backend.db.query<{ name: string }>(
    `select concat_ws('.', relname, attname) as name
     from pg_class c join pg_attribute a on attrelid = c.oid and attnum > 0 and not attisdropped
     where (relnamespace = 'public'::regnamespace or c.oid = 'private.accounts'::regclass) and relkind = 'r'
       and format_type(atttypid, null) ~ 'text|char|json'
       and not exists (select from pg_constraint where conrelid = c.oid and contype = 'c'
                       and strpos(pg_get_constraintdef(oid), format('pg_column_size(%I)', attname)) > 0)
     order by name`,
  );
  assert.deepEqual(
    unbounded.map(({ name }) => name),
    ['auto_invoice_runs.errors', 'contracts.content_snapshot'],
    'what people write has a bound, see the migration …_bounds.sql',
  );
});

test('a phone that changes hands sends its notices to the last owner', async () => {
  // The owner is given apart from the client, so that a client can also try to register a phone
  // for somebody else.
  const register = (client: typeof direction, owner: string) =>
    client
      .from('push_tokens')
      .upsert(
        { user_id: owner, school_id: school, expo_token: 'phone', platform: 'android' },
        { onConflict: 'user_id,expo_token' },
      );
  assert.equal((await register(teacher, user(4))).error, null);
  // The token is the same, but the row would belong to the teacher, and a parent may not write in
  // another member's name.
  assert.equal((await register(parent, user(4))).error?.code, '42501');
  assert.equal((await register(parent, parentUser)).error, null);
  // The same owner registering again meets the existing row, which the upsert updates without
  // raising an error.
  assert.equal((await register(parent, parentUser)).error, null);
  // The conflict key includes the user, so the upsert alone would leave one row for each owner.
  // The teacher's row is gone all the same, and the parent has a single one after two
  // registrations.
  assert.equal((await teacher.from('push_tokens').select()).data?.length, 0);
  assert.equal((await parent.from('push_tokens').select()).data?.length, 1);
});

test('the direction assigns the teachers, everybody reads who they are', async () => {
  // These are the columns that a new assignment needs besides its teacher, so the row read here
  // serves as the model for the one added below.
  const columns = 'class_id, school_id, school_year_id, subject_id';
  const { data: assignment } = await parent
    .from('teacher_assignments')
    .select(`${columns}, teacher:users(first_name), class:classes(name)`)
    .eq('teacher_id', user(4))
    .single()
    .throwOnError();
  // Takes out the joined teacher and class, which are not columns of the table. What remains in
  // keys can be inserted as it is.
  const { teacher: person, class: group, ...keys } = assignment;
  assert.deepEqual([person?.first_name, group.name], ['Salma', 'PS A']);

  const added = { ...keys, teacher_id: user(9) };
  assert.equal((await teacher.from('teacher_assignments').insert(added)).error?.code, '42501');
  assert.equal((await direction.from('teacher_assignments').insert(added)).error, null);
  // Code 23505 is a violated unique constraint: the same teacher cannot be assigned twice to the
  // same class, subject and year.
  assert.equal((await direction.from('teacher_assignments').insert(added)).error?.code, '23505');
  const remove = (client: typeof direction) =>
    client
      .from('teacher_assignments')
      .delete()
      .eq('teacher_id', user(9))
      .eq('class_id', keys.class_id)
      .select();
  // The teacher's attempt removes nothing and raises no error, so the assignment is still there
  // for the direction to remove.
  assert.equal((await remove(teacher)).data?.length, 0);
  assert.equal((await remove(direction)).data?.length, 1);
});

test('names are public within the school, and the direction can be found', async () => {
  const names = async (args: object) =>
    (await parent.rpc('rpc_users_public', args).throwOnError()).data.map((row) => row.first_name);
  // Two ids are asked for and one name comes back: an id that may not be seen is left out and does
  // not fail the call.
  assert.deepEqual(await names({ p_ids: [user(102), user(301)] }), ['Leïla']);
  assert.deepEqual(await names({ p_ids: null, p_direction: true }), ['Nadia']);
  // With neither ids nor the direction asked for, the answer is empty and not the list of all
  // members.
  assert.deepEqual(await names({}), []);
});

test('a specialty taken off the school’s list leaves its teachers too', async () => {
  const specialty = { p_specialty: 'Français' };
  assert.equal(refusal(await teacher.rpc('remove_staff_specialty', specialty)), 'ACCESS_DENIED');
  await direction.rpc('remove_staff_specialty', specialty).throwOnError();
  // Both places are read back: the school's list loses one entry and keeps its order, and the
  // member keeps the other specialty.
  const config = await direction.from('school_config').select('staff_specialties').single();
  assert.deepEqual(config.data?.staff_specialties, ['Arabe', 'Anglais']);
  const member = await direction
    .from('users')
    .select('teaching_specialties')
    .eq('id', user(8))
    .single();
  assert.deepEqual(member.data?.teaching_specialties, ['Anglais']);
});

test('an address in use is found in every school, by those who create accounts', async () => {
  const exists = (client: typeof direction, p_email: string, p_id?: string) =>
    client.rpc('check_email_exists', { p_email, p_id });
  // The stored address has neither the spaces nor the capitals, so the search has to ignore both.
  assert.equal((await exists(office, ' Parent@autre.TEST ')).data, true);
  assert.equal((await exists(office, 'libre@ecole.test')).data, false);
  // The optional id names the account being edited. Its own address does not count as taken, or
  // saving a card without changing the address would fail.
  assert.equal((await exists(office, 'famille4@ecole.test', id(5, 104))).data, false, 'its own');
  assert.equal(refusal(await exists(parent, 'parent@autre.test')), 'ACCESS_DENIED');
});

/** The answer of a server function, whether it worked or not. */
async function call(client: typeof direction, name: string, body: object) {
  // The client does not throw when a function answers with an error status. It hands over the
  // response as error.context, whose body holds the message, so callers of this helper get a body
  // in both cases and look for an error field.
  const { data, error } = await client.functions.invoke(name, { body });
  return error ? await error.context.json() : data;
}

test('the school opens a parent account that is linked, works, and asks for a new password', async () => {
  const family = id(6, 25);
  // The leading space and the capitals are deliberate: the sign-ins below use the trimmed address
  // in small letters.
  const newParent = {
    email: ' Amal.Touimi@ecole.test',
    first_name: 'Amal',
    last_name: 'Touimi',
    role_name: 'Parent',
    family_id: family,
    id: id(9, 1),
  };
  assert.deepEqual(await call(parent, 'create-user-account', newParent), {
    error: 'ACCESS_DENIED: Action non autorisée',
  });
  // The same request goes out twice, as it would if the first answer had got lost. The second
  // answer brings a new password, and the first password no longer opens the account.
  const { temp_password: lost } = await call(office, 'create-user-account', newParent);
  // Whatever is neither the user nor the password ends up in mail, which is compared as a whole
  // below. A further field in the answer would fail the test.
  const {
    user: created,
    temp_password: password,
    ...mail
  } = await call(office, 'create-user-account', newParent);
  await assert.rejects(backend.signIn('amal.touimi@ecole.test', lost));
  // The id is known by now, so the request must match the first one in content and in sender. The
  // first case has another name, the second another sender, and an authId added to the body does
  // not change the answer for that sender.
  for (const [client, changes] of [
    [office, { last_name: 'Tazi' }],
    [direction, {}],
    [direction, { authId: id(5, 2) }],
  ] as const) {
    const { error } = await call(client, 'create-user-account', { ...newParent, ...changes });
    assert.match(error, /^ALREADY_SENT/);
  }
  assert.deepEqual(mail, { email_sent: false, email_error: null });
  // Twelve letters and digits, with at least one small letter, one capital and one digit.
  assert.match(password, /^(?=.*[a-z])(?=.*[A-Z])(?=.*\d)[A-Za-z0-9]{12}$/);

  const client = await backend.signIn('amal.touimi@ecole.test', password);
  const own = await client.from('families').select('id, parent_user_id').throwOnError();
  // The new parent sees one family, and it carries the id of the new member: the account was
  // linked when it was created.
  assert.deepEqual(own.data, [{ id: family, parent_user_id: created.id }]);
  const card = await client
    .from('users')
    .select('must_change_password')
    .eq('id', created.id)
    .single();
  assert.equal(card.data?.must_change_password, true);

  // The first case repeats the request that was answered with a new password above, but the parent
  // has signed in since and it is refused. In the second, both the address and the family are
  // taken, and the family is reported. The third has a family without an account, so the address
  // is what remains to complain about. The last shows that the office may not create a teacher.
  for (const [changes, error] of [
    [{}, 'EMAIL_TAKEN: Cet email est déjà utilisé'],
    [{ id: id(9, 2) }, 'FAMILY_HAS_ACCOUNT: Cette famille a déjà un compte'],
    [{ id: id(9, 2), family_id: id(6, 26) }, 'EMAIL_TAKEN: Cet email est déjà utilisé'],
    [{ family_id: id(6, 201) }, 'FAMILY_NOT_FOUND: Famille introuvable'],
    [{ family_id: null, email: 'sans arobase' }, 'BAD_EMAIL: Adresse email invalide'],
    [{ family_id: null, role_name: 'Enseignant' }, 'ACCESS_DENIED: Action non autorisée'],
  ] as const) {
    assert.deepEqual(await call(office, 'create-user-account', { ...newParent, ...changes }), {
      error,
    });
  }
});

test('a request sent again gives no new password to somebody who has another role by now', async () => {
  const request = { id: id(9, 3), email: 'rim@ecole.test', first_name: 'Rim', role_name: 'Parent' };
  const create = () => call(office, 'create-user-account', request);
  await create();
  // The function had ended before the member was stored.
  await backend.db.query('delete from private.accounts where id = $1', [request.id]);
  // The repeat completes the creation, and its password is the one that must still work at the
  // end.
  const { temp_password: password } = await create();
  const { data: role } = await direction
    .from('roles')
    .select('id')
    .eq('name', 'Directrice')
    .single()
    .throwOnError();
  // The direction gives the new member another role, so that the same request now meets somebody
  // who is no longer a parent.
  await direction.from('users').update({ role_id: role.id }).eq('id', request.id).throwOnError();
  assert.match((await create()).error, /^ALREADY_SENT/);
  // The refused request left the password as it was.
  await backend.signIn(request.email, password);
});

test('a new teacher sees assigned classes only, and a failed creation leaves no account behind', async () => {
  const newTeacher = { email: 'nouvelle@ecole.test', first_name: 'Rim', role_name: 'Enseignant' };
  // The civility is what gets this request refused. The same address is used again further down
  // and accepted, which it would not be if an account had stayed behind.
  const failed = await call(direction, 'create-user-account', { ...newTeacher, civility: 'Dr' });
  assert.deepEqual(failed, { error: 'BAD_REQUEST: Demande incorrecte' });
  const unknown = await call(direction, 'create-user-account', {
    ...newTeacher,
    role_name: 'Chef',
  });
  assert.deepEqual(unknown, { error: 'ROLE_NOT_FOUND: Rôle introuvable' });

  const { user: created } = await call(direction, 'create-user-account', {
    ...newTeacher,
    teaching_specialties: ['Arabe'],
  });
  const { data } = await direction
    .from('users')
    .select()
    .eq('id', created.id)
    .single()
    .throwOnError();
  // The request did not mention access_scope: 'assigned' is what a new teacher gets.
  assert.deepEqual(
    [data.email, data.access_scope, data.teaching_specialties],
    ['nouvelle@ecole.test', 'assigned', ['Arabe']],
  );
});

test('the direction resets passwords and moves addresses within its own school', async () => {
  // Both requests concern the same person, but the reset takes the id of the sign-in and the move
  // takes the id of the member.
  const reset = { auth_id: id(5, 104) };
  const move = { parent_user_id: user(104), new_email: 'Meryem@ecole.test' };
  // Neither the office of the school nor the direction of another school may do this. The sign-in
  // after the loop shows that the refused resets left the old password working.
  for (const client of [office, await backend.signIn('directrice@autre.test')]) {
    assert.ok((await call(client, 'reset-user-password', reset)).error);
    assert.ok((await call(client, 'update-parent-email', move)).error);
  }
  await backend.signIn('famille4@ecole.test');

  const { temp_password: password } = await call(direction, 'reset-user-password', reset);
  await assert.rejects(backend.signIn('famille4@ecole.test'));
  // An address used in another school is taken here too, since accounts are shared by all schools.
  assert.deepEqual(
    await call(direction, 'update-parent-email', { ...move, new_email: 'parent@autre.test' }),
    {
      error: 'EMAIL_TAKEN: Cet email est déjà utilisé',
    },
  );
  assert.deepEqual(await call(direction, 'update-parent-email', move), {});
  // The password from the reset outlives the move to the new address, which is stored in small
  // letters. The member still has to choose another password.
  const client = await backend.signIn('meryem@ecole.test', password);
  const card = await client
    .from('users')
    .select('email, must_change_password')
    .eq('id', user(104))
    .single();
  assert.deepEqual(card.data, { email: 'meryem@ecole.test', must_change_password: true });
});

test('an address corrected in the SQL console leaves the wrong one free for its owner', async () => {
  // Writes to the sign-in table directly, past the server functions that normally change an
  // address.
  const { rows } = await backend.db.query<{ id: string }>(
    `update auth.users set email = 'juste@ecole.test' where email = 'famille7@ecole.test' returning id`,
  );
  // Looks for the account's identity and for anything left under the old address at once. The
  // single row expected proves both that the identity followed and that the old address is free.
  const identities = await backend.db.query(
    `select email from auth.identities where user_id = $1 or email = 'famille7@ecole.test'`,
    [rows[0]!.id],
  );
  assert.deepEqual(identities.rows, [{ email: 'juste@ecole.test' }]);
});

test('credentials are mailed when the school wants it, and the direction learns how it went', async () => {
  // Separates the password, which is new each time, from the report on the mail, which can be
  // compared exactly.
  const reset = async () => {
    const { temp_password: password, ...outcome } = await call(direction, 'reset-user-password', {
      auth_id: id(5, 105),
    });
    return { password, outcome };
  };
  // The school has not asked for mails, so none is sent and the error stays null: not sending is
  // no failure here.
  assert.deepEqual((await reset()).outcome, { email_sent: false, email_error: null });
  assert.equal(backend.mails.length, 0);

  await direction
    .from('school_config')
    .update({ auto_send_credentials: true })
    .eq('school_id', school)
    .throwOnError();
  // The mail is expected to contain the download address, so one is stored first.
  await backend.db.query(`update private.app_releases set apk_url = 'https://ecole.test/app.apk'`);
  const { password, outcome } = await reset();
  assert.deepEqual(outcome, { email_sent: true, email_error: null });
  const [mail] = backend.mails;
  assert.equal(mail?.to, 'famille5@ecole.test');
  // One mail holds the text in two languages with a line between them. Both halves must have the
  // password and the download address, for a reader who understands one of them.
  const languages = mail!.text.split('———');
  assert.equal(languages.length, 2);
  for (const text of languages) {
    assert.ok(text.includes(password));
    // The comma may be the Latin or the Arabic one, and in the next pattern the space before the
    // colon is optional, so the same checks fit both languages.
    assert.match(text, / Norvela[,،] /);
    assert.match(text, / Norvela ?:\nhttps:\/\/ecole\.test\/app\.apk/);
  }

  // The domain of the address decides how the sending fails in this setup: 'quota' is reported
  // under its own name, 'refused' as 'failed'. The reset itself still goes through and says that
  // no mail was sent.
  for (const [domain, error] of [
    ['quota', 'quota'],
    ['refused', 'failed'],
  ]) {
    const address = { parent_user_id: user(105), new_email: `famille5@${domain}.test` };
    await call(direction, 'update-parent-email', address);
    assert.deepEqual((await reset()).outcome, { email_sent: false, email_error: error });
  }
});

test('a server function says what is wrong with a request', async () => {
  const { data } = await direction.auth.getSession();
  const session = data.session!.access_token;
  const signIn = 'UNAUTHENTICATED: Session expirée, reconnectez-vous';
  // The anon key is no session, so it is turned away with 401 before the body matters. The others
  // have a valid session and a bad body: broken JSON, a list where an object is needed, a
  // family_id that is no id, and a number in place of a list of ids.
  const cases: [name: string, token: string, body: string, status: number, error: string][] = [
    ['create-user-account', backend.anonKey, '{}', 401, signIn],
    ['create-user-account', session, '{"email"', 400, 'BAD_REQUEST: Demande incorrecte'],
    ['create-user-account', session, '["email"]', 400, 'BAD_REQUEST: Demande incorrecte'],
    [
      'create-user-account',
      session,
      '{"role_name": "Parent", "family_id": "1"}',
      400,
      'BAD_REQUEST: Demande incorrecte',
    ],
    ['moments', session, '{"action": "urls", "ids": 1}', 400, 'BAD_REQUEST: Demande incorrecte'],
  ];
  for (const [name, token, body, status, error] of cases) {
    // The request is made by hand so that the body goes out exactly as written, and so that the
    // status can be compared along with the message.
    const reply = await fetch(`${backend.url}/functions/v1/${name}`, {
      method: 'POST',
      headers: { Authorization: `Bearer ${token}` },
      body,
    });
    assert.deepEqual([reply.status, await reply.json()], [status, { error }], body);
  }
});
