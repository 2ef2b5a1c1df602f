/*
 * Tests the push function end to end against a demo backend, and the wording of notices by itself.
 * The replaced fetch plays the sign-in and sending services, noting what it receives in signIns
 * and sent, and passes other addresses on to the real fetch, so calls to the backend still get
 * through. The first test reads both lists once its calls are done, so the order of those calls
 * decides what it finds there. The second test calls wordNotice directly, without the backend.
 */
import assert from 'node:assert/strict';
import { createVerify, generateKeyPairSync } from 'node:crypto';
import { after, test } from 'node:test';

import { wordNotice } from '../functions/_shared/notices.ts';

import { school, startDemo, user } from './demo.ts';

/**
 * The private half goes into the function's secret; the public half stays here to check the
 * signature made with it.
 */
const { privateKey, publicKey } = generateKeyPairSync('rsa', { modulusLength: 2048 });
const account = {
  project_id: 'demo',
  client_email: 'push@demo.test',
  private_key: privateKey.export({ type: 'pkcs8', format: 'pem' }),
  token_uri: 'https://sign-in.test/token',
};
const { backend, parent } = await startDemo({
  secrets: { JOB_KEY: 'job', PUSH_SERVICE_ACCOUNT: JSON.stringify(account) },
});
const realFetch = globalThis.fetch;
after(() => {
  globalThis.fetch = realFetch;
});

/** Stands in for the phone platform's sign-in and push services; one phone has removed the app. */
const signIns: URLSearchParams[] = [];
const sent: { token: string }[] = [];
globalThis.fetch = async (input, init) => {
  const address = String(input instanceof Request ? input.url : input);
  if (address === account.token_uri) {
    signIns.push(init!.body as URLSearchParams);
    return Response.json({ access_token: 'pass', expires_in: 3600 });
  }
  if (address === 'https://fcm.googleapis.com/v1/projects/demo/messages:send') {
    assert.equal(new Headers(init!.headers).get('Authorization'), 'Bearer pass');
    const { message } = JSON.parse(init!.body as string);
    sent.push(message);
    // The 404 applies to one token alone, so a single call meets both a phone that answers and one
    // that is gone.
    return Response.json({}, { status: message.token === 'gone' ? 404 : 200 });
  }
  return realFetch(input, init);
};

test('a notification reaches every phone of its user in its language, and forgets those that are gone', async () => {
  const phones = ['here', 'gone'].map((token) => ({
    school_id: school,
    user_id: user(101),
    expo_token: token,
    platform: 'android',
    language: token === 'here' ? 'ar' : 'fr',
  }));
  await parent.from('push_tokens').insert(phones).throwOnError();
  const { rows } = await backend.db.query<{ id: string }>(
    `insert into public.notifications (school_id, user_id, kind, details, module, action_url)
     values ($1, $2, 'departure', '{"name": "Lina", "time": "16:52"}', 'sortie', '/(tabs)') returning id`,
    [school, user(101)],
  );
  const push = async (key: string) =>
    (
      await fetch(`${backend.url}/functions/v1/push`, {
        method: 'POST',
        headers: { 'x-job-key': key },
        body: JSON.stringify({ notification_id: rows[0]!.id }),
      })
    ).json();

  assert.deepEqual(await push('guess'), { error: 'ACCESS_DENIED: Action non autorisée' });
  assert.deepEqual(await push('job'), { sent: 1 });
  assert.deepEqual(await push('job'), { sent: 1 });
  // The first call tried both phones but counted only 'here'; the 404 removed 'gone', so the
  // second call tried 'here' alone. Sorted, as the order of the sends within one call is not what
  // is tested.
  assert.deepEqual(sent.map(({ token }) => token).sort(), ['gone', 'here', 'here']);
  // The last message belongs to the second call. That phone reads Arabic, so title and body stand
  // in right-to-left isolates, with the name and the time isolated again inside the body.
  assert.deepEqual(sent.at(-1), {
    token: 'here',
    notification: {
      title: '\u2067مغادرة\u2069',
      body: '\u2067مغادرة \u2068Lina\u2069 على الساعة \u206816:52\u2069\u2069',
    },
    data: { notification_id: rows[0]!.id, action_url: '/(tabs)' },
    android: { priority: 'HIGH', notification: { channel_id: 'default' } },
  });

  // Two accepted calls made one sign-in, so the access token must outlast a call.
  assert.equal(signIns.length, 1);
  // The assertion is a JWT: the signature covers the first two parts, joined by their dot, exactly
  // as sent.
  const [head, claims, signature] = signIns[0]!.get('assertion')!.split('.');
  const verify = createVerify('RSA-SHA256').update(`${head}.${claims}`);
  assert.ok(verify.verify(publicKey, signature!, 'base64url'));
  assert.equal(JSON.parse(atob(claims!)).iss, 'push@demo.test');
});

test('a notice says what happened, with sums as everywhere, or what a person wrote', () => {
  const bill = { invoice: 'F2027-00012', amount: 500.5, period: '2027-01' };
  const written = { kind: null, details: null, title: 'Rappel', body: 'Merci de passer' };
  // The Arabic name is isolated within the French sentence, while 'Lina' stays bare; a message
  // that brings only a name is worded as a photo.
  const cases: [kind: string, details: object, title: string, body: string][] = [
    ['invoice', bill, 'Nouvelle facture', 'Facture F2027-00012 — 500,5\u00a0MAD (01/2027)'],
    ['payment_declared', bill, 'Paiement déclaré', 'Famille : 500,5\u00a0MAD, facture F2027-00012'],
    ['message', { name: 'Salma' }, 'Nouveau message', 'Salma : 📎 Photo'],
    [
      'absence',
      { name: 'Lina', date: '2027-03-09' },
      'Absence',
      'Lina est absent(e) le 09/03/2027',
    ],
    [
      'arrival',
      { name: 'ليلى', time: '08:20' },
      'Arrivée',
      '\u200e\u2068ليلى\u2069 est arrivé(e) à 08:20',
    ],
    [
      'supply',
      { name: 'Lina', item: 'Couches', quantity: '2', due: '2027-03-09' },
      'À apporter',
      'Lina : Couches × 2 pour le 09/03',
    ],
  ];
  for (const [kind, details, title, body] of cases) {
    const notice = { kind, details, title: null, body: null };
    assert.deepEqual(wordNotice(notice, 'fr', 'fr'), { title, body });
  }
  // Without a kind, the title and body pass through unchanged, even for a reader of Arabic.
  assert.deepEqual(wordNotice(written, 'ar'), { title: 'Rappel', body: 'Merci de passer' });
});
