/*
 * Checks private messages from sending to deletion, along with the notices, conversation lists,
 * attachments and live updates that follow from them. `send` inserts a row directly, so the
 * database decides whether it is accepted; `sayFor` takes the route by which the direction writes
 * in a colleague's name; `read` shows one message as a given person sees it. The tests share one
 * database and the school's message switches. The switch test therefore ends with both open, and
 * the test that closes accounts opens them again, because later tests send through them.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { id, refusal, school, startDemo, user } from './demo.ts';

const { backend, direction, office, educator, teacher, parent, otherParent } = await startDemo();

/**
 * `from` goes into the row whatever client is used, which makes it possible to try writing as
 * somebody else. `more` comes last and can replace each of the values. The foreign key is named in
 * the select because a message points to users twice, as sender and as recipient.
 */
const send = (client: typeof direction, from: number, to: number, more: object = {}) =>
  client
    .from('private_messages')
    .insert({
      school_id: school,
      sender_id: user(from),
      recipient_id: user(to),
      body: 'Bonjour',
      is_read: false,
      ...more,
    })
    .select('*, sender:users!private_messages_sender_id_fkey(first_name, roles(name))')
    .single();
const sayFor = (client: typeof direction, from: number, to: number, body: string) =>
  client.rpc('rpc_director_send_message', {
    p_sender_id: user(from),
    p_recipient_id: user(to),
    p_body: body,
  });
/**
 * Gives undefined when the message is hidden from this client, since a hidden row and an absent
 * one both come back as an empty list.
 */
const read = async (client: typeof direction, message: string) =>
  (await client.from('private_messages').select().eq('id', message).throwOnError()).data[0];

test('a message is read by its two sides and the direction alone', async () => {
  const { data: sent } = await send(parent, 101, 4).throwOnError();
  assert.deepEqual(sent.sender, { first_name: 'Salma', roles: { name: 'Parent' } });
  // Covers a colleague, the office, another parent, a director of another school and a client that
  // never signed in.
  const strangers = [
    educator,
    office,
    otherParent,
    await backend.signIn('directrice@autre.test'),
    backend.client(),
  ];
  for (const client of [parent, teacher, direction]) assert.ok(await read(client, sent.id));
  for (const client of strangers) {
    // Errors are not thrown here: being refused outright, with null data, and getting an empty
    // list both mean that nothing was seen.
    const { data } = await client.from('private_messages').select('id').eq('id', sent.id);
    assert.deepEqual(data ?? [], []);
  }

  const { data: notice } = await teacher
    .from('notifications')
    .select('details, action_url')
    .eq('entity_id', user(101))
    .single()
    .throwOnError();
  // The notice is tied to the sender and not to the message, and its link opens the chat with that
  // person, the name encoded for use in an address.
  assert.deepEqual(notice, {
    details: { name: 'Salma Bennani', text: 'Bonjour' },
    action_url: `/(screens)/messagerie-chat?recipientId=${user(101)}&recipientName=Salma%20Bennani`,
  });
});

test('the recipient marks it read, the sender deletes it, and nobody else touches it', async () => {
  const { data: sent } = await send(parent, 101, 5).throwOnError();
  const notices = async () =>
    (
      await educator
        .from('notifications')
        .select('is_read')
        .eq('entity_id', user(101))
        .eq('details->>text', 'Bonjour')
        .throwOnError()
    ).data.map((notice) => notice.is_read);
  assert.deepEqual(await notices(), [false]);
  // The sender makes the same call first and it must change nothing: a message becomes read only
  // through its recipient.
  await parent.rpc('rpc_mark_messages_read', { p_other_user_id: user(5) }).throwOnError();
  assert.equal((await read(parent, sent.id))!.is_read, false);
  await educator.rpc('rpc_mark_messages_read', { p_other_user_id: user(101) }).throwOnError();
  assert.ok((await read(parent, sent.id))!.read_at);
  assert.deepEqual(await notices(), [true], 'read in the chat is read on the bell');

  const remove = (client: typeof direction) =>
    client.rpc('rpc_delete_private_message', { p_message_id: sent.id });
  // Neither the recipient nor the direction may delete it, although both can read it.
  assert.equal(refusal(await remove(educator)), 'ACCESS_DENIED');
  assert.equal(refusal(await remove(direction)), 'ACCESS_DENIED');
  await remove(parent).throwOnError();
  // Deletion keeps the row and marks it with `deleted_at`, so the other side can still load it,
  // while the notice disappears.
  assert.ok((await read(educator, sent.id))!.deleted_at);
  assert.deepEqual(await notices(), [], 'nobody reads there what was deleted');
  // @ts-expect-error The compiler refuses it too.
  const change = await parent.from('private_messages').update({ body: 'Non' }).eq('id', sent.id);
  // Changing the text directly is refused even to the sender.
  assert.equal(change.error?.code, '42501');
});

test('a deleted message leaves the notice to the newest unread one', async () => {
  // Reduces a notice to its id, its text and whether it was read. The paper clip stands in for a
  // message without text, whose notice has none either.
  const notice = async () =>
    (
      await otherParent
        .from('notifications')
        .select('id, details->text, is_read')
        .eq('entity_id', user(5))
        .throwOnError()
    ).data.map(({ id: notice, text, is_read }) => [notice, text ?? '📎', is_read]);
  const write = async (body: string) =>
    (await send(educator, 5, 102, { body }).throwOnError()).data.id as string;
  const remove = (message: string) =>
    educator.rpc('rpc_delete_private_message', { p_message_id: message }).throwOnError();

  const fever = await write('Rayan a 38,5 de fièvre, venez le chercher');
  const photo = await write('');
  const ok = await write('ok ok');
  // Three messages from one sender share one notice. Its id is kept to prove that later changes
  // alter that notice instead of ringing with a new one.
  const [[bell]] = (await notice()) as [[string]];
  await remove(ok);
  // Deleting from the newest back, the notice falls to the message before each time: first the
  // photo, then the one about the fever, and with the last it is gone.
  assert.deepEqual(await notice(), [[bell, '📎', false]], 'changed, not rung again');
  await remove(photo);
  assert.deepEqual(await notice(), [[bell, 'Rayan a 38,5 de fièvre, venez le chercher', false]]);
  await remove(fever);
  assert.deepEqual(await notice(), []);

  const old = await write('Bonjour');
  await write('À demain');
  await otherParent.rpc('rpc_mark_messages_read', { p_other_user_id: user(5) }).throwOnError();
  await remove(old);
  // Both messages were read before the older one is deleted, so the notice keeps the newer text
  // and does not turn unread again.
  assert.deepEqual((await notice())[0]?.slice(1), ['À demain', true]);
});

test('the school’s switches decide who may write to whom', async () => {
  // The keys are user numbers, so a pair such as `[101, 4]` gives both the client to send with and
  // the sender's id.
  const clients = { 1: direction, 2: office, 4: teacher, 101: parent };
  const pairs: [from: keyof typeof clients, to: number][] = [
    [101, 1],
    [101, 2],
    [101, 4],
    [101, 102],
    [4, 101],
    [4, 1],
    [2, 101],
    [1, 101],
  ];
  // Sets both switches, tries every pair and returns those that went through. `Promise.all` keeps
  // the order of `pairs`, so the result is one comparable string.
  const open = async (toDirector: boolean, toTeacher: boolean) => {
    await direction
      .from('school_config')
      .update({ msg_parent_to_director: toDirector, msg_parent_to_teacher: toTeacher })
      .eq('school_id', school)
      .throwOnError();
    const tried = pairs.map(async ([from, to]) => {
      const { error } = await send(clients[from], from, to);
      // Only 42501 counts as a closed way. Another error fails the test at once, or a broken
      // insert would look like a switch at work.
      assert.ok(!error || error.code === '42501', error?.message);
      return error ? [] : [`${from}→${to}`];
    });
    return (await Promise.all(tried)).flat().join(' ');
  };
  assert.equal(await open(false, true), '101→2 101→4 4→101 4→1 2→101 1→101');
  // Closing the way to teachers also stops the teacher from writing to the parent, whereas the
  // direction can write to the parent even while its own switch is off. Parent to parent, 101→102,
  // goes through in none of the three settings.
  assert.equal(await open(true, false), '101→1 101→2 4→1 2→101 1→101');
  assert.equal(await open(true, true), '101→1 101→2 101→4 4→101 4→1 2→101 1→101');
});

test('a refused message says why', async () => {
  const tried = async (to: number) => refusal(await send(parent, 101, to));
  assert.equal(await tried(102), 'MESSAGES_OFF');
  // Changes the office account and the educator together, directly in the database.
  const set = (status: string) =>
    backend.db.query('update private.accounts set status = $1 where id = any ($2)', [
      status,
      [user(2), user(5)],
    ]);
  await set('inactif');
  assert.equal(await tried(5), 'ACCOUNT_CLOSED');
  // The same closed office account gives two answers: a parent is sent to the school, where others
  // can reply, while a colleague is told that the account is closed.
  assert.equal(await tried(2), 'WRITE_TO_SCHOOL', 'where somebody else reads it');
  assert.equal(refusal(await send(teacher, 4, 2)), 'ACCOUNT_CLOSED');
  // A closed account is refused on either side, first as the sender in whose name the direction
  // writes, then as the recipient.
  for (const [from, to] of [
    [5, 102],
    [1, 5],
  ] as const) {
    assert.equal(refusal(await sayFor(direction, from, to, 'Bonjour')), 'ACCOUNT_CLOSED');
  }
  await set('actif');
  // Both clients get a fresh session after the change of status, because tests below use them
  // again.
  await educator.auth.signInWithPassword({ email: 'educatrice@ecole.test', password: 'Ecole2027' });
  await office.auth.signInWithPassword({ email: 'secretaire@ecole.test', password: 'Ecole2027' });
});

test('to a parent the office writes as the school, in the notice too', async () => {
  // The message has neither text nor attachment, so its notice holds nothing but a name, and that
  // name is the school's instead of the office worker's.
  await send(office, 2, 102, { body: '', attachment_urls: null }).throwOnError();
  const { data: notice } = await otherParent
    .from('notifications')
    .select('details')
    .eq('entity_id', user(2))
    .single()
    .throwOnError();
  const { data: mine } = await otherParent.from('schools').select('name').single().throwOnError();
  assert.deepEqual(notice.details, { name: mine.name });
});

test('a list of conversations counts what is unread and shows the newest message', async () => {
  // This account has no number in the test, so its id is looked up. `from` then replaces the
  // sender, which is why the 0 passed to `send` has no effect.
  const { data: mother } = await backend.db
    .query<{ id: string }>(`select id from private.accounts where email = 'famille12@ecole.test'`)
    .then(({ rows }) => ({ data: rows[0]!.id }));
  const client = await backend.signIn('famille12@ecole.test');
  const from = { sender_id: mother };
  await send(client, 0, 5, from).throwOnError();
  await send(client, 0, 5, { ...from, body: 'Encore' }).throwOnError();
  const { data: last } = await send(client, 0, 5, { ...from, body: 'Non' }).throwOnError();
  await client.rpc('rpc_delete_private_message', { p_message_id: last.id }).throwOnError();

  const inbox = async (of: string) =>
    (await educator.rpc('get_inbox', { p_school_id: school, p_user_id: of }).throwOnError())
      .data as { user_id: string }[];
  const entries = await inbox(user(5));
  assert.equal(new Set(entries.map((entry) => entry.user_id)).size, entries.length);
  // Spreading the entry first limits the comparison to the keys listed after it. Three messages
  // were sent and the newest was deleted, so the preview is empty with kind `deleted`, and 2
  // remain unread.
  assert.deepEqual(entries[0], {
    ...entries[0]!,
    user_id: mother,
    role_name: 'Parent',
    last_message: '',
    last_message_kind: 'deleted',
    last_sender_id: mother,
    unread_count: 2,
  });
  // Asking for somebody else's inbox is not refused, but it holds at most the conversation with
  // the caller.
  const others = await inbox(user(101));
  assert.deepEqual(
    others.filter((entry) => entry.user_id !== user(5)),
    [],
    'only what the caller may read',
  );

  const pairs = async (caller: typeof direction) =>
    (await caller.rpc('get_school_conversations', { p_school_id: school }).throwOnError())
      .data as object[];
  const [pair] = await pairs(direction);
  // A pair's id joins both user ids in sorted order, so it is the same whoever wrote first.
  const [a, b] = [mother, user(5)].sort();
  // The total of 3 includes the deleted message, unlike the unread count of the inbox.
  assert.deepEqual(pair, {
    ...pair,
    pair_id: `${a}_${b}`,
    total_messages: 3,
    has_unread: true,
    last_message_kind: 'deleted',
  });
  assert.ok((await pairs(direction)).length > (await pairs(educator)).length);
});

test('an inbox is searched by the names that its reader sees, page after page', async () => {
  type Entry = { user_id: string; last_message_at: string; last_message: string };
  const ask = async (client: typeof parent, of: number, more: object = {}) =>
    (
      await client
        .rpc('get_inbox', { p_school_id: school, p_user_id: user(of), ...more })
        .throwOnError()
    ).data as Entry[];
  // Sent one after another, so that the newest is the one to user 4, then 2, then 1.
  for (const [to, body] of [
    [1, 'Un mot'],
    [2, 'Un autre mot'],
    [4, 'Été'],
  ] as const)
    await send(parent, 101, to, { body }).throwOnError();
  const all = await ask(parent, 101);
  const found = async (p_query: string) =>
    (await ask(parent, 101, { p_query })).map((entry) => entry.user_id);

  const { data: mine } = await parent.from('schools').select('name').single().throwOnError();
  // The parent sees office and direction under the school's name, so that name finds both, newest
  // first, and capitals make no difference.
  assert.deepEqual(await found(mine.name.toUpperCase()), [user(2), user(1)]);
  const { data: director } = await parent
    .from('users')
    .select('last_name')
    .eq('id', user(1))
    .single()
    .throwOnError();
  assert.deepEqual(await found(director.last_name!), [], 'the school writes, not a person');
  // The plain query must lead to the conversation whose newest message is `Été`, without its
  // capital or accents.
  assert.deepEqual(await found('ete'), [user(4)]);

  const last = all[0]!;
  // A page goes on from the time of the last entry seen, with the user id to separate equal times.
  // One entry behind the first must be exactly the second.
  const behind = { p_before: last.last_message_at, p_before_id: last.user_id };
  assert.deepEqual(await ask(parent, 101, { p_limit: 1, ...behind }), all.slice(1, 2));
});

test('the direction pages, searches and filters everybody’s conversations', async () => {
  type Pair = { pair_id: string; last_message_at: string; has_unread: boolean };
  const ask = async (more: object = {}) =>
    (
      await direction
        .rpc('get_school_conversations', { p_school_id: school, ...more })
        .throwOnError()
    ).data as Pair[];
  const all = await ask();
  const last = all[1]!;
  const behind = { p_before: last.last_message_at, p_before_id: last.pair_id };
  assert.deepEqual(await ask({ p_limit: 2 }), all.slice(0, 2));
  // The second page starts right behind the first: entries 0 and 1, then 2 and 3, with no gap and
  // no repeat.
  assert.deepEqual(await ask({ p_limit: 2, ...behind }), all.slice(2, 4));

  const unread = all.filter((pair) => pair.has_unread);
  assert.deepEqual(await ask({ p_unread: true }), unread);
  const { data: counts } = await direction
    .rpc('count_school_conversations', { p_school_id: school })
    .throwOnError();
  // The totals come from a separate procedure and must agree with the unlimited list.
  assert.deepEqual(counts, [{ total: all.length, unread: unread.length }]);

  const found = await ask({ p_query: 'salma bennani' });
  // The bounds on both sides matter: a search that ignored its query would return everything, and
  // `every` would pass on an empty result.
  assert.ok(found.length > 0 && found.length < all.length);
  assert.ok(found.every((pair) => pair.pair_id.includes(user(101))));
});

test('nobody writes in another’s name, to another school or as already read', async () => {
  // Each attempt breaks one rule: another's name, oneself as recipient, a recipient in another
  // school, another school's id, and a message marked as read from the start.
  const tries = [
    send(parent, 102, 4),
    send(parent, 101, 101),
    send(parent, 101, 201),
    send(parent, 101, 4, { school_id: id(1, 2) }),
    send(parent, 101, 4, { is_read: true }),
  ];
  // A refusal may come from missing rights, 42501, or from a foreign key, 23503; either will do as
  // long as nothing is stored.
  for (const { error } of await Promise.all(tries)) assert.match(error!.code, /42501|23503/);
});

test('a photo opens with its message, and only one’s own can be sent', async () => {
  const path = `${school}/photos/1_chat_1.jpg`;
  await parent.storage
    .from('gallery')
    .upload(path, Buffer.from('x'), { contentType: 'image/jpeg' });
  const { data: sent } = await send(parent, 101, 4, { attachment_urls: [path], body: '' });
  assert.ok(sent);
  // Signing an address is the test of access: it fails for a client that may not read the file.
  const opens = async (client: typeof direction) =>
    !(await client.storage.from('gallery').createSignedUrl(path, 60)).error;
  // The file follows the message: sender, recipient and direction can open it, others cannot.
  assert.deepEqual(
    await Promise.all([parent, teacher, direction, educator, otherParent].map(opens)),
    [true, true, true, false, false],
  );

  const portrait = `${school}/photos/portrait_g07.jpg`;
  // Attaching a file would open it to the recipient, so neither another parent's upload nor a
  // portrait of the school may be attached.
  for (const theirs of [path, portrait]) {
    const stolen = await send(otherParent, 102, 1, { attachment_urls: [theirs] });
    assert.equal(stolen.error?.code, '42501');
  }

  await parent.rpc('rpc_delete_private_message', { p_message_id: sent.id }).throwOnError();
  // With its message deleted, the photo closes to the recipient as well.
  assert.equal(await opens(teacher), false);
});

test('the direction answers for a colleague, never for a family', async () => {
  await sayFor(direction, 4, 102, ' La sortie est reportée ').throwOnError();
  const { data: received } = await otherParent
    .from('private_messages')
    .select('sender_id, body')
    .order('created_at', { ascending: false })
    .limit(1)
    .throwOnError();
  // The recipient sees the teacher as sender, and the spaces around the text are gone. That
  // trimming is also why a single space counts as empty below.
  assert.deepEqual(received, [{ sender_id: user(4), body: 'La sortie est reportée' }]);

  assert.equal(refusal(await sayFor(direction, 4, 102, ' ')), 'EMPTY_MESSAGE');
  // Refused in turn: a parent's name as sender, a recipient in another school, and a teacher
  // calling it even in her own name.
  assert.equal(refusal(await sayFor(direction, 101, 4, 'Non')), 'ACCESS_DENIED');
  assert.equal(refusal(await sayFor(direction, 1, 201, 'Non')), 'ACCESS_DENIED');
  assert.equal(refusal(await sayFor(teacher, 4, 102, 'Non')), 'ACCESS_DENIED');
});

test('a new message reaches the recipient’s phone at once, and no other', async () => {
  // Listens for messages to user 101 and returns an array that the callback goes on filling after
  // the function has ended. Both parents use the same channel and filter, so only their rights can
  // make the difference.
  const follow = async (client: typeof direction) => {
    const bodies: string[] = [];
    const channel = client.channel(`private_messages:recipient=${user(101)}`);
    channel.on(
      'postgres_changes',
      {
        event: 'INSERT',
        schema: 'public',
        table: 'private_messages',
        filter: `recipient_id=eq.${user(101)}`,
      },
      (change) => bodies.push((change.new as { body: string }).body),
    );
    // Waits for the subscription to be confirmed, because a message sent earlier would not be
    // announced and the test would wait in vain.
    await new Promise<void>((done, failed) => {
      channel.subscribe((status, error) => (status === 'SUBSCRIBED' ? done() : failed(error)));
    });
    return bodies;
  };
  const overheard = await follow(otherParent);
  const received = await follow(parent);
  await send(teacher, 4, 101, { body: 'Lina a bien dormi' }).throwOnError();
  const deadline = Date.now() + 60_000;
  // Looks every 20 milliseconds and gives up after a minute, so a lost message fails the
  // comparison instead of hanging the test.
  while (received.length === 0 && Date.now() < deadline) {
    await new Promise((done) => setTimeout(done, 20));
  }
  assert.deepEqual([received, overheard], [['Lina a bien dormi'], []]);
  // Open channels hold a connection that could keep the test process from ending.
  await Promise.all([parent, otherParent].map((client) => client.removeAllChannels()));
});
