/*
 * Starts the demo school on this machine: a backend, the built web app, and a browser window where
 * one can be shown. With SUPABASE_URL set, no backend is started and the app is served without the
 * address of one. The backend has to come first because the app is given its address, and at the
 * end they close the other way round.
 */
import { spawn } from 'node:child_process';
import { mkdtemp } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

import { startBackend } from './backend.ts';
import { endWith } from './end.ts';
import { serveApp } from './web.ts';

const accounts = [
  ['directrice@ecole.test', 'direction'],
  ['secretaire@ecole.test', 'office'],
  ['enseignante@ecole.test', 'teacher of one group'],
  ['educatrice@ecole.test', 'teacher of every group'],
  ['parent@ecole.test', 'parent of two children'],
];

/** Address and port, the next free one when another program has it. */
async function onFreePort<T>(first: number, start: (port: number) => Promise<T>): Promise<T> {
  // From 8081 it tries up to 8102 before the error is passed on. An error other than a taken port
  // ends the search at once.
  for (let port = first; ; port++) {
    try {
      // Without this await a failed start would reject outside the try, and no next port would be
      // tried.
      return await start(port);
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE' || port > first + 20) throw error;
    }
  }
}

/** A window of a phone's size, where there is a screen to show it on. */
async function openWindow(url: string) {
  const browser = process.env.CHROMIUM;
  const hasScreen =
    process.platform !== 'linux' || process.env.DISPLAY || process.env.WAYLAND_DISPLAY;
  if (!browser || !hasScreen) return;
  // A new profile for each start keeps the window apart from the user's own browser and from what
  // an earlier start has stored.
  const profile = await mkdtemp(join(tmpdir(), 'norvela-browser-'));
  spawn(
    browser,
    [`--app=${url}`, '--window-size=412,915', `--user-data-dir=${profile}`, '--no-first-run'],
    { stdio: 'ignore' },
  ).on('error', () => {});
}

const backend = process.env.SUPABASE_URL
  ? undefined
  : await onFreePort(54321, (port) =>
      startBackend({
        port,
        keep: true,
        fresh: process.argv.includes('--fresh'),
        onMail: ({ to, subject, text }) => console.log(`\nMail to ${to}: ${subject}\n${text}`),
      }),
    );
const app = await onFreePort(8081, (port) => serveApp('dist/web', { port, backend: backend?.url }));

console.log(`\nNorvela: ${app.url}`);
if (backend) {
  console.log('\nThe demo school, password "Ecole2027":');
  for (const [email, who] of accounts) console.log(`  ${email!.padEnd(24)} ${who}`);
}
console.log('\nCtrl+C ends it. `npm start -- --fresh` begins again with a clean school.');
await openWindow(app.url);

endWith(async () => {
  await app.close();
  await backend?.close();
});
