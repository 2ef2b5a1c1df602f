/*
 * Measures what screens of the built web app ask of a local backend. Requests to the backend are
 * caught and held until no new one has come for a while; then all are answered together, which is
 * one round. A request that needs an earlier answer therefore falls into a later round, and the
 * number of rounds shows how long the chain is. Each screen is visited twice with the same
 * localStorage, and only the second visit counts.
 */
import type { Route } from 'playwright-core';

import type { Database } from '../local/database.ts';
import { startBackend } from '../local/testing.ts';
import { serveApp } from '../local/web.ts';
import { startBrowser, webBuild } from './browser.ts';

type Backend = Awaited<ReturnType<typeof startBackend>>;

/** Nothing more is asked after this time without a request. */
const QUIET_MS = 700;

const pause = (time: number) => new Promise((done) => setTimeout(done, time));

/** Opens screens on a backend as people who use the app daily, today or on a given day, and holds every answer back. */
async function startPhones(backend: Backend, day?: string) {
  const app = await serveApp(webBuild, { backend: backend.url });
  const browser = await startBrowser();
  // What each person's last visit left in localStorage, by email. It is shared by all screens, so
  // a later path also starts with what earlier ones stored.
  const known = new Map<string, Record<string, string>>();

  // Signs in outside the page and hands over the session, so that the first visit already opens
  // signed in.
  async function storageOf(email: string) {
    const client = await backend.signIn(email);
    const { session } = (await client.auth.getSession()).data;
    return { onboarding_done: 'true', auth_session: JSON.stringify(session) };
  }

  async function visit(email: string, path: string) {
    const context = await browser.openPhone(app.url, known.get(email) ?? (await storageOf(email)));
    // Set before the page exists, so that its first script already reads the given day. Without a
    // day the real clock runs.
    if (day) await context.clock.install({ time: `${day}T15:00` });
    const page = await context.newPage();
    // `rounds` and `pictures` hold the last round that brought data or a file, 0 if none did. With
    // data in rounds 1 and 2 and files in 3 they are 2 and 3.
    const cost = { requests: 0, bytes: 0, rounds: 0, pictures: 0 };
    let waiting: Route[] = [];
    let latest = Date.now();
    // The handler only notes the route; the page's request stays open until it is fulfilled below.
    await page.route(`${backend.url}/**`, (route) => {
      latest = Date.now();
      waiting.push(route);
    });
    await page.goto(app.url + path);
    // Until the app has started, silence does not mean that it is done. The path has to ask the
    // backend for something, or the wait goes on.
    while (waiting.length === 0) await pause(50);

    for (let round = 1; ; round++) {
      while (Date.now() - latest < QUIET_MS) {
        await pause(50);
        // A busy machine draws late.
        await page.evaluate(
          () => new Promise((done) => requestIdleCallback(done, { timeout: 200 })),
        );
      }
      // Quiet with nothing held back: the last answers led to no further request.
      if (waiting.length === 0) break;
      // The list is swapped before the fetches, so what the page asks meanwhile belongs to the
      // next round.
      const asked = waiting;
      waiting = [];
      const answers = await Promise.all(
        asked.map(async (route) => ({ route, answer: await route.fetch() })),
      );
      for (const { route, answer } of answers) {
        const isFile = route.request().method() === 'GET' && answer.url().includes('/storage/');
        if (isFile) cost.pictures = round;
        else {
          cost.requests += 1;
          cost.bytes += (await answer.body()).length;
          cost.rounds = round;
        }
      }
      // The quiet time starts anew with the answers, however long the backend took, so the page
      // has time to ask what follows from them.
      latest = Date.now();
      await Promise.all(answers.map(({ route, answer }) => route.fulfill({ response: answer })));
    }
    // Read before the context closes, as its storage goes with it.
    known.set(email, await page.evaluate(() => ({ ...localStorage }) as Record<string, string>));
    await context.close();
    return cost;
  }

  return {
    /** What a screen costs on a phone that has opened it before. */
    async measure(email: string, path: string) {
      // This visit fills the device's storage; its cost is dropped.
      await visit(email, path);
      return visit(email, path);
    },
    async close() {
      await browser.close();
      await app.close();
      await backend.close();
    },
  };
}

const DIRECTION = '1@grande.test';
const TEACHER = '11@grande.test';
const PARENT = '1102@grande.test';
const CHILDS_TEACHER = '40000000-0000-4000-8000-000000000015';

const LONG_LISTS = [
  ['direction', DIRECTION, '/'],
  ['direction', DIRECTION, '/journal'],
  ['direction', DIRECTION, '/facturation'],
  ['direction', DIRECTION, '/facturation-factures'],
  ['direction', DIRECTION, '/facturation-historique'],
  ['direction', DIRECTION, '/facturation-relances'],
  ['direction', DIRECTION, '/facturation-familles'],
  ['direction', DIRECTION, '/directeur-messagerie'],
  ['direction', DIRECTION, '/annonces'],
  ['direction', DIRECTION, '/profils'],
  ['direction', DIRECTION, '/parents'],
  ['teacher', TEACHER, '/'],
  ['teacher', TEACHER, '/pointage'],
  ['teacher', TEACHER, '/journal'],
  ['teacher', TEACHER, '/messagerie'],
  ['parent', PARENT, '/'],
  ['parent', PARENT, '/messagerie'],
  ['parent', PARENT, `/messagerie-chat?recipientId=${CHILDS_TEACHER}`],
  ['parent', PARENT, '/parent-factures'],
] as const;

/** What screens ask on a school day after five years, against the same after one month; files are left out. */
export async function measureScreens(schools: { last: string; long: Database; short: Database }) {
  const long = await startPhones(await startBackend({ db: schools.long }), schools.last);
  const short = await startPhones(await startBackend({ db: schools.short }), schools.last);
  const rows = [];
  for (const [who, email, path] of LONG_LISTS) {
    const years = await long.measure(email, path);
    const month = await short.measure(email, path);
    // 30720 bytes after five years against 20480 after one month give 30 KB and 1.50. A ratio near
    // 1.00 means that the screen does not grow with the years.
    rows.push({
      screen: `${who}: ${path}`,
      KB: Math.round(years.bytes / 1024),
      'bytes to one month': (years.bytes / month.bytes).toFixed(2),
      requests: years.requests,
      'after one month': month.requests,
    });
  }
  await long.close();
  await short.close();
  return rows;
}

const DAILY = [
  ['enseignante@ecole.test', '/'],
  ['enseignante@ecole.test', '/pointage'],
  ['enseignante@ecole.test', '/sieste'],
  ['enseignante@ecole.test', '/journal'],
  ['parent@ecole.test', '/'],
  ['directrice@ecole.test', '/'],
] as const;

/** How many answers, one after the other, the daily screens of the demo school wait for. */
export async function measureRounds() {
  // Neither a database nor a day is given, so the backend brings its own data and the pages run on
  // today's clock.
  const phones = await startPhones(await startBackend());
  const rows = [];
  for (const [email, path] of DAILY) {
    const { rounds, pictures, requests } = await phones.measure(email, path);
    rows.push({ screen: `${email.split('@')[0]}: ${path}`, rounds, pictures, requests });
  }
  await phones.close();
  return rows;
}
