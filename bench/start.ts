/*
 * Compares the start of the built web app with that of an almost empty page on the same framework,
 * so that the result depends less on the machine. A first signed-in visit collects the
 * localStorage of a phone that knows its user. The login screen, the signed-in home and the empty
 * page are then opened in turn over several rounds, each in a fresh context, and the fastest times
 * are divided.
 */
import { existsSync } from 'node:fs';
import { mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';

import { localFolder } from '../local/database.ts';
import { startBackend } from '../local/testing.ts';
import { serveApp } from '../local/web.ts';
import { run } from '../scripts/setup.mjs';
import { startBrowser, webBuild } from './browser.ts';

const ROUNDS = 7;

/** A page with one word, made with the app's own framework. */
async function emptyPage() {
  const folder = join(localFolder, 'bench', 'empty');
  const output = join(folder, 'dist');
  // The page is built once. A change to the files below takes effect only when this folder is
  // deleted.
  if (existsSync(join(output, 'index.html'))) return output;
  const files = {
    'package.json': JSON.stringify({ name: 'empty', private: true, main: 'expo-router/entry' }),
    'app.json': JSON.stringify({
      expo: {
        name: 'Empty',
        slug: 'empty',
        platforms: ['web'],
        web: { bundler: 'metro', output: 'single' },
        plugins: [['expo-router', { root: './routes', sitemap: false }]],
      },
    }),
    'metro.config.js': `
      const config = require('expo/metro-config').getDefaultConfig(__dirname);
      config.watchFolders = [require('node:path').join(__dirname, '../../../node_modules')];
      module.exports = config;`,
    'routes/index.tsx': `
      import { Text } from 'react-native';
      export default () => <Text>Empty</Text>;`,
  };
  await mkdir(join(folder, 'routes'), { recursive: true });
  for (const [name, text] of Object.entries(files)) await writeFile(join(folder, name), text);
  const { ok } = await run('npx', [
    'expo',
    'export',
    '--platform',
    'web',
    '--output-dir',
    output,
    folder,
  ]);
  if (!ok) throw new Error('The empty page could not be built');
  return output;
}

/** Time until a text stands in the page, each time on a phone that has not cached anything but its storage. */
export async function measureStart() {
  const backend = await startBackend();
  const app = await serveApp(webBuild, { backend: backend.url });
  const empty = await serveApp(await emptyPage());
  const browser = await startBrowser();

  const visit = async (url: string, text: string, storage?: Record<string, string>) => {
    const context = await browser.openPhone(url, storage);
    const page = await context.newPage();
    // Goes on as soon as the navigation is committed, so the wait for the text begins before the
    // page has loaded.
    await page.goto(url, { waitUntil: 'commit' });
    // Polls until the text is there and then answers the page's own clock, which counts from the
    // start of the navigation. The time to pass the result back to Node is not in it.
    const shown = await page.waitForFunction(
      (wanted) =>
        document.getElementById('root')?.textContent?.includes(wanted) && performance.now(),
      text,
    );
    const time = (await shown.jsonValue()) as number;
    // The caller closes the context, because the first visit still needs its page after the time
    // is taken.
    return { page, time, leave: () => context.close() };
  };

  const onboarded = { onboarding_done: 'true' };
  const client = await backend.signIn('enseignante@ecole.test');
  const { session } = (await client.auth.getSession()).data;
  const first = await visit(app.url, 'Salma', {
    ...onboarded,
    auth_session: JSON.stringify(session),
  });
  // By now the phone knows the person, as at every later start.
  await first.page.waitForFunction(() => localStorage.getItem('cached_profile'));
  // Each signed-in visit starts from this one copy, so no round profits from what another stored.
  const known = await first.page.evaluate(() => ({ ...localStorage }) as Record<string, string>);
  await first.leave();

  const pages = {
    'empty page': () => visit(empty.url, 'Empty'),
    'login screen': () => visit(app.url, 'Se connecter', onboarded),
    'signed-in home': () => visit(app.url, 'Salma', known),
  };
  const times = Object.fromEntries(Object.keys(pages).map((name) => [name, [] as number[]]));
  // Pages take turns within a round, so a slow spell of the machine does not fall on one of them
  // alone.
  for (let round = 0; round < ROUNDS; round++) {
    for (const [name, open] of Object.entries(pages)) {
      const { time, leave } = await open();
      await leave();
      times[name]!.push(time);
    }
  }
  await browser.close();
  await Promise.all([app.close(), empty.close(), backend.close()]);

  // A busy machine only ever adds: the fastest start tells most of the app itself.
  const fastest = (name: string) => Math.min(...times[name]!);
  // A fastest start of 600 ms against 200 ms for the empty page gives 3.00.
  return ['login screen', 'signed-in home'].map((start) => ({
    start,
    'to an empty page': (fastest(start) / fastest('empty page')).toFixed(2),
  }));
}
