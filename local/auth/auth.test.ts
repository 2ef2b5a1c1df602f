/*
 * Runs the auth service through the real client against one backend that all the tests here share.
 * The tests run in file order and leave their changes behind: signed-in sessions, a new password
 * for one account and a growing list of mails. A new test that sends mail or changes a demo
 * account can therefore upset a later one. Server state that the client cannot reach is altered
 * directly through the database.
 */
import assert from 'node:assert/strict';
import { after, test } from 'node:test';

import { startBackend } from '../testing.ts';

const backend = await startBackend();
after(() => backend.close());

test('a session is renewed, survives a lost answer, and ends for a stolen token', async () => {
  const client = await backend.signIn('parent@ecole.test');
  const first = (await client.auth.getSession()).data.session!;
  const { data: profile } = await client
    .from('users')
    .select('auth_id')
    .eq('auth_id', first.user.id);
  assert.equal(profile?.length, 1);

  // Each renewal uses a new client, so the refresh token passed in is the only thing that links it
  // to the session.
  const renew = (token: string) => backend.client().auth.refreshSession({ refresh_token: token });
  const second = (await renew(first.refresh_token)).data.session!;
  assert.notEqual(second.refresh_token, first.refresh_token);
  // The first token is already used here, but its child, the second, is still unused, so the
  // server hands out the second again instead of making another.
  assert.equal(
    (await renew(first.refresh_token)).data.session?.refresh_token,
    second.refresh_token,
  );

  const third = (await renew(second.refresh_token)).data.session!;
  // Moves the time of use of all tokens a minute back, out of the reuse interval. Without this the
  // first token would still count as just used and would be answered with the third.
  await backend.db.exec(`update auth.refresh_tokens set updated_at = now() - interval '1 minute'`);
  assert.equal((await renew(first.refresh_token)).error?.code, 'refresh_token_already_used');
  // The third token was never used. It is refused because the replay of the first one revoked the
  // whole session.
  assert.equal((await renew(third.refresh_token)).error?.code, 'refresh_token_already_used');
});

test('signing out everywhere ends the other devices too', async () => {
  const [phone, tablet] = [
    await backend.signIn('parent@ecole.test'),
    await backend.signIn('parent@ecole.test'),
  ];
  // The local scope deletes the phone's session row only, so the tablet's access token still finds
  // its own.
  await phone.auth.signOut({ scope: 'local' });
  assert.equal((await tablet.auth.getUser()).error, null);
  // Without a scope the sign-out is global, so a third device ends the tablet's session although
  // the tablet's access token has not expired.
  await (await backend.signIn('parent@ecole.test')).auth.signOut();
  assert.ok((await tablet.auth.getUser()).error);
});

test('wrong passwords, unknown addresses and strangers are refused', async () => {
  const client = backend.client();
  // A wrong password and an unknown address must give the same code, so that the answer does not
  // tell which addresses have accounts.
  for (const email of ['parent@ecole.test', 'nobody@ecole.test']) {
    const { error } = await client.auth.signInWithPassword({ email, password: 'Ecole2028' });
    assert.equal(error?.code, 'invalid_credentials');
  }
  const created = await client.auth.signUp({ email: 'new@ecole.test', password: 'Ecole2027' });
  assert.equal(created.error?.code, 'signup_disabled');
  assert.equal((await client.auth.admin.listUsers()).error?.code, 'not_admin');
});

test('a forgotten password is replaced through the link of the mail', async () => {
  const email = 'parent2@ecole.test';
  const client = backend.client();
  assert.equal((await client.auth.resetPasswordForEmail('nobody@ecole.test')).error, null);
  // The answer above shows no error either way, so the empty list is what proves that nothing was
  // sent. This holds only while no earlier test causes a mail.
  assert.equal(backend.mails.length, 0);
  // The redirect is read, not followed, because its location carries the tokens, the code or the
  // error.
  const follow = async () =>
    (await fetch(backend.mails.at(-1)!.text, { redirect: 'manual' })).headers.get('location') ?? '';
  let target = '';
  // None of these may receive a session, so each falls back to the site's own address. The last
  // one starts like localhost but is another host, which a comparison by prefix would miss. Each
  // round needs a new mail, since following a link uses it up.
  for (const redirectTo of [
    'https://elsewhere.test/',
    // Its host is what follows the @.
    'http://localhost:80@0xc0000202:9339/take',
    'http://localhost.elsewhere.test/',
  ]) {
    await client.auth.resetPasswordForEmail(email, { redirectTo });
    target = await follow();
    assert.match(target, /^norvela:\/\/reset-password#/, redirectTo);
  }
  const tokens = new URLSearchParams(target.split('#')[1]);
  // The same link a second time: its token was cleared by the first visit, while the session
  // opened then stays usable.
  assert.match(await follow(), /error_code=otp_expired/);

  await client.auth.setSession({
    access_token: tokens.get('access_token')!,
    refresh_token: tokens.get('refresh_token')!,
  });
  // An undefined code means that the change succeeds. That entry has to be last, because after it
  // 'Ecole2027' would no longer be the current password.
  for (const [password, code] of [
    ['Court1', 'weak_password'],
    ['sansmajuscule1', 'weak_password'],
    ['Ecole2027', 'same_password'],
    ['Nouveau2027', undefined],
  ]) {
    assert.equal((await client.auth.updateUser({ password })).error?.code, code, password);
  }
  await assert.rejects(backend.signIn(email), { code: 'invalid_credentials' });
  await backend.signIn(email, 'Nouveau2027');
});

test('a link asked for with a challenge gives a code that only the asking device can use', async () => {
  const kept = new Map<string, string>();
  // The client stores its verifier here when it asks for the mail and reads it back for the
  // exchange, so both steps need the same storage.
  const storage = {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, value: string) => void kept.set(key, value),
    removeItem: (key: string) => void kept.delete(key),
  };
  const client = backend.client({ flowType: 'pkce', storage, persistSession: true });
  await client.auth.resetPasswordForEmail('parent@ecole.test', {
    redirectTo: 'http://localhost:8081/',
  });
  const answer = await fetch(backend.mails.at(-1)!.text, { redirect: 'manual' });
  const target = new URL(answer.headers.get('location')!);
  assert.equal(target.origin, 'http://localhost:8081');
  const { data } = await client.auth.exchangeCodeForSession(target.searchParams.get('code')!);
  assert.equal(data.user?.email, 'parent@ecole.test');
});

test('the service key makes, changes, bans and deletes accounts', async () => {
  const { admin } = backend.service().auth;
  const email = 'nouveau@ecole.test';
  const { data } = await admin.createUser({ email, password: 'Ecole2027', email_confirm: true });
  const id = data.user!.id;
  const again = await admin.createUser({ email, password: 'Ecole2027' });
  assert.equal(again.error?.code, 'email_exists');

  // Signed in before the ban, so that there is a live refresh token for the ban to stop.
  const session = (await (await backend.signIn(email)).auth.getSession()).data.session!;
  await admin.updateUserById(id, { ban_duration: '24h' });
  await assert.rejects(backend.signIn(email), { code: 'user_banned' });
  const renewed = await backend.client().auth.refreshSession(session);
  assert.equal(renewed.error?.code, 'user_banned');

  await admin.updateUserById(id, { ban_duration: 'none', email: 'autre@ecole.test' });
  await backend.signIn('autre@ecole.test');
  await admin.deleteUser(id);
  assert.equal((await admin.getUserById(id)).error?.code, 'user_not_found');
});
