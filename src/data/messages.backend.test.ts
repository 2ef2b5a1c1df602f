/*
 * Runs the message functions against a running backend that must already know both accounts. The
 * app's own client is signed in as one person, and a second client acts as the other. What one
 * writes reaches the other through Realtime with a delay, so each test waits until its channels
 * are joined before it changes anything, and then until the change is heard.
 */
import { createClient } from '@supabase/supabase-js';

import { getSchoolId, getUserId, signIn, signOut } from '@/session/useAuth';

import { supabase } from './client';
import type { Database } from './database.types';
import {
  fetchConversation,
  fetchInbox,
  fetchMessagePage,
  markRead,
  type PrivateMessage,
  sendMessage,
  subscribeToConversationUpdates,
  subscribeToIncomingMessages,
} from './messages';

/**
 * Repeats the check every 30 ms, for about 30 seconds with 1000 pauses. At the end it throws the
 * check's own failure, which tells more than a timeout would.
 */
const soon = async (check: () => void) => {
  for (let tries = 1000; ; tries -= 1) {
    try {
      return check();
    } catch (reason) {
      if (tries === 0) throw reason;
      await new Promise((done) => setTimeout(done, 30));
    }
  }
};

/** From then on every change is heard. */
const joined = (channels: number) =>
  soon(() =>
    expect(supabase.getChannels().map(({ state }) => state)).toEqual(
      Array(channels).fill('joined'),
    ),
  );

/**
 * The session stays in memory under its own storage key, so it does not mix with that of the app's
 * client in the same process.
 */
async function colleague(email: string) {
  const client = createClient<Database>(process.env.SUPABASE_URL!, process.env.SUPABASE_ANON_KEY!, {
    auth: { persistSession: false, autoRefreshToken: false, storageKey: email },
  });
  await client.auth.signInWithPassword({ email, password: 'Ecole2027' });
  const { data } = await client
    .from('users')
    .select('id')
    .eq('email', email)
    .single()
    .throwOnError();
  return { client, id: data.id! };
}

afterEach(() => signOut());
// Else it looks for the backend when that is gone.
afterAll(() => supabase.realtime.disconnect());

test('screens that stand above each other hear every message, until each of them goes', async () => {
  const teacher = await colleague('enseignante@ecole.test');
  await signIn('directrice@ecole.test', 'Ecole2027');
  const me = getUserId();
  // `throwOnError` makes a refused insert fail at once, instead of as a long wait for a message
  // that cannot come.
  const tell = (body: string) =>
    teacher.client
      .from('private_messages')
      .insert({ school_id: getSchoolId(), sender_id: teacher.id, recipient_id: me, body })
      .throwOnError();
  const heard = { inbox: [] as string[], chat: [] as string[], again: [] as string[] };
  const listen = (screen: keyof typeof heard) =>
    subscribeToIncomingMessages(me, ({ body }) => heard[screen].push(body));

  const inbox = listen('inbox');
  const chat = listen('chat');
  // Two listeners for the same person, yet one channel: they share it.
  await joined(1);
  await tell('un');
  await soon(() => expect(heard).toMatchObject({ inbox: ['un'], chat: ['un'] }));
  // The channel must outlive this listener, as the inbox still needs it.
  chat.unsubscribe();
  await tell('deux');
  await soon(() => expect(heard.inbox).toEqual(['un', 'deux']));

  inbox.unsubscribe();
  // Follows directly on the last goodbye: the new listener must get a channel that works, not the
  // one being closed.
  const again = listen('again');
  await joined(1);
  await tell('trois');
  await soon(() => expect(heard.again).toEqual(['trois']));
  // Neither of the two that left heard "trois".
  expect(heard).toMatchObject({ inbox: ['un', 'deux'], chat: ['un'] });
  again.unsubscribe();
});

test('a message is sent, found in the thread and seen to be read', async () => {
  const teacher = await colleague('enseignante@ecole.test');
  await signIn('directrice@ecole.test', 'Ecole2027');
  const [school, me] = [getSchoolId(), getUserId()];
  const updates: PrivateMessage[] = [];
  const following = subscribeToConversationUpdates(me, teacher.id, (row) => updates.push(row));
  // One channel for what the person sent and one for what they received.
  await joined(2);

  const sent = await sendMessage({
    schoolId: school,
    senderId: me,
    recipientId: teacher.id,
    body: 'Réunion à 17 h',
  });
  const thread = (await fetchConversation(school, me, teacher.id)).data!;
  expect(thread.at(-1)).toEqual(sent.data);
  const [last] = (await fetchMessagePage(school, [me, teacher.id], 1)).data!;
  // The pair is given the other way round, which must make no difference. One newest message and
  // up to 1000 before it, turned round, must equal the thread, without a gap or a double.
  const before = (await fetchMessagePage(school, [teacher.id, me], 1000, last)).data!;
  expect([last, ...before].reverse()).toEqual(thread);
  expect((await fetchInbox(school, me)).data![0]).toMatchObject({
    user_id: teacher.id,
    role_name: 'Enseignant',
    last_message: 'Réunion à 17 h',
    last_sender_id: me,
  });
  // The other person reads it, so the sender's side of the subscription hears the update.
  await teacher.client.rpc('rpc_mark_messages_read', { p_other_user_id: me }).throwOnError();
  await soon(() =>
    expect(updates).toContainEqual(expect.objectContaining({ id: sent.data!.id, is_read: true })),
  );
  following.unsubscribe();

  await markRead(teacher.id);
  expect((await fetchInbox(school, me)).data![0]!.unread_count).toBe(0);
});
