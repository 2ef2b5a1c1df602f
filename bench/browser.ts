/*
 * Launches one Chromium and hands out contexts of a phone's size, each apart from the others,
 * whose localStorage for the given address is filled before a page opens. The caller closes its
 * contexts; `close` ends the browser with those left.
 */
import { chromium } from 'playwright-core';

import { needChromium } from '../scripts/setup.mjs';

export const webBuild = process.env.WEB_BUILD ?? 'dist/web';

/** Opens phones that have nothing but what an app kept on the device. */
export async function startBrowser() {
  const browser = await chromium.launch({
    executablePath: needChromium(),
    args: ['--disable-gpu', '--disable-background-networking', '--no-sandbox'],
  });
  return {
    close: () => browser.close(),
    openPhone(url: string, storage: Record<string, string> = {}) {
      const localStorage = Object.entries(storage).map(([name, value]) => ({ name, value }));
      return browser.newContext({
        viewport: { width: 412, height: 915 },
        locale: 'fr-FR',
        storageState: { cookies: [], origins: [{ origin: url, localStorage }] },
      });
    },
  };
}
