import assert from 'node:assert/strict';
import { after, type TestContext } from 'node:test';

import { chromium, type Page } from 'playwright-core';

import { hostedDatabase } from '../local/postgres/index.ts';
import { startBackend } from '../local/testing.ts';
import { serveApp } from '../local/web.ts';
import { needChromium } from '../scripts/setup.mjs';

const build = process.env.WEB_BUILD ?? 'dist/web';

type Visit = {
  /** E-mail of the person who is signed in already. */
  as?: string;
  path?: string;
  /** The phone's language. */
  locale?: 'fr-FR' | 'ar-MA';
  /** What the app has kept on the device. */
  storage?: Record<string, string>;
};

/** A strip of the page: the app draws each photo 1,600 pixels wide, and high ones take a second. */
export const smallPicture = (page: Page) =>
  page.screenshot({ clip: { x: 0, y: 0, width: 400, height: 40 } });

/** The built app on a backend of its own, for the tests of one file. */
export async function startApp() {
  const backend = await startBackend({ db: await hostedDatabase() });
  const app = await serveApp(build, { backend: backend.url });
  const browser = await chromium.launch({
    executablePath: needChromium(),
    args: [
      '--disable-gpu',
      // No page lives long enough for faster code to pay.
      '--js-flags=--no-opt --no-maglev',
      '--disable-background-networking',
      '--no-sandbox',
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
    ],
  });
  after(async () => {
    await browser.close();
    await app.close();
    await backend.close();
  });

  const { rows: schools } = await backend.db.query<{ timezone: string }>(
    'select timezone from public.school_config',
  );

  async function session(email: string) {
    const client = await backend.signIn(email);
    return JSON.stringify((await client.auth.getSession()).data.session);
  }

  return {
    backend,
    url: app.url,
    /** A phone of its own. The test fails when the page reports an error. */
    async open(t: TestContext, { as, path = '/', locale = 'fr-FR', storage = {} }: Visit = {}) {
      const kept = {
        onboarding_done: 'true',
        ...(as && { auth_session: await session(as) }),
        ...storage,
      };
      const localStorage = Object.entries(kept).map(([name, value]) => ({ name, value }));
      const context = await browser.newContext({
        viewport: { width: 412, height: 915 },
        locale,
        // The homes move without end, and each frame costs.
        reducedMotion: 'reduce',
        timezoneId: schools[0]!.timezone,
        storageState: { cookies: [], origins: [{ origin: app.url, localStorage }] },
      });
      // Screens behind the one that is shown stay in the page, and Playwright would find them too.
      await context.addInitScript(() => {
        addEventListener('DOMContentLoaded', () => {
          document.head.append(document.createElement('style'));
          document.head.lastElementChild!.textContent = '[inert] { visibility: hidden }';
        });
      });
      const page = await context.newPage();
      page.setDefaultTimeout(60_000);
      const errors: string[] = [];
      page.on('pageerror', (error) => errors.push(error.stack ?? error.message));
      page.on('console', (message) => {
        // Chromium reports every refused request, also those that a test is about.
        if (message.type() === 'error' && !message.text().startsWith('Failed to load resource')) {
          errors.push(message.text());
        }
      });
      t.after(async () => {
        await context.close();
        assert.deepEqual(errors, []);
      });
      await page.goto(app.url + path);
      return page;
    },
  };
}
