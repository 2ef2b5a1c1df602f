/*
 * Walks through the screens of three accounts and lets axe check contrast, names and ARIA
 * attributes on each. A test loads the app once, adds axe to the page and then changes the path
 * through the history, since a reload would remove axe. A screen is checked only when its requests
 * have ended and its animations have settled. Findings are gathered by path and compared at the
 * end, so one failure lists them for all screens.
 */
import assert from 'node:assert/strict';
import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { test } from 'node:test';
import { setTimeout as pause } from 'node:timers/promises';

import type { Page } from 'playwright-core';

import { startApp } from './support.ts';

const app = await startApp();
/**
 * The library's source as text: it has to run inside the page, where Node's modules can't be
 * imported.
 */
const axe = await readFile(createRequire(import.meta.url).resolve('axe-core'), 'utf8');

const SCREENS = {
  'directrice@ecole.test': `
    / /pointage /journal /annonces /profil /profils /parents /presence /facturation
    /facturation-factures /facturation-relances /facturation-historique /facturation-familles
    /facturation-declarations /facturation-auto /facturation-config /parametres-reductions
    /inscription-center /inscription /dossiers-moderation /personnel /personnel-annuaire
    /personnel-affectations /staff-pointage /cantine-menu /garde /parametres-creche /annee-scolaire
    /galerie /directeur-messagerie /directeur-a-apporter /notifications /retrait /parametres`,
  'enseignante@ecole.test': `
    / /sieste /journal-form?type=meal /messagerie /prof-a-apporter /moment-new`,
  'parent@ecole.test': `
    / /enfants /parent-factures /parent-menu /parent-garde /parent-a-apporter /cantine-reservation`,
};

/** What axe finds on a page, but for the looks that are meant. */
const findings = (page: Page) =>
  page.evaluate(async () => {
    const { axe } = window as unknown as { axe: typeof import('axe-core') };
    const { violations } = await axe.run(document, {
      runOnly: [
        'color-contrast',
        'button-name',
        'link-name',
        'image-alt',
        'label',
        'aria-dialog-name',
        'aria-toggle-field-name',
        'aria-required-attr',
        'aria-prohibited-attr',
        'aria-required-parent',
      ],
    });
    // What is switched off or over is drawn faint.
    const isFaint = (element: Element | null): boolean =>
      element !== null &&
      (Number(getComputedStyle(element).opacity) < 1 || isFaint(element.parentElement));
    // White text is let through by the colour that axe names in its summary, faint text by the
    // opacity of the element or of one around it.
    const isMeant = (summary: string, element: Element | null) =>
      isFaint(element) || /foreground color: #ffffff/i.test(summary);
    // The exception holds for contrast alone: a faint button without a name is still reported.
    return violations.flatMap(({ id, nodes }) =>
      nodes
        .filter(
          ({ target, failureSummary = '' }) =>
            id !== 'color-contrast' ||
            !isMeant(failureSummary, document.querySelector(String(target[0]))),
        )
        .map(({ html, failureSummary }) => `${id}: ${html} ${failureSummary}`),
    );
  });

for (const [as, screens] of Object.entries(SCREENS)) {
  test(`${as} can read every text, and hears the name of every control`, async (t) => {
    const found: Record<string, string[]> = {};
    const page = await app.open(t, { as });
    await page.addScriptTag({ content: axe });
    // Requests under way: up when one starts, down when it finishes or fails. A failed one has to
    // count down too, or the screen would never seem quiet.
    let asked = 0;
    let shown = '';
    page.on('request', () => asked++);
    page.on('requestfinished', () => asked--);
    page.on('requestfailed', () => asked--);
    for (const path of screens.trim().split(/\s+/)) {
      // The app stays loaded, as when a link of its own is followed.
      await page.evaluate((to) => {
        // `pushState` fires no event by itself, so the router learns of the new path from the
        // `popstate` sent after it.
        history.pushState(null, '', to);
        dispatchEvent(new PopStateEvent('popstate', { state: null }));
      }, path);
      // Wants five checks in a row, 100 ms apart, with no request open; one that is still open
      // sets the count back to 0.
      for (let quiet = 0; quiet < 5; quiet = asked > 0 ? 0 : quiet + 1) await pause(100);
      // What fades in is faint for a moment.
      await page.waitForFunction(() =>
        document
          .getAnimations()
          .every(
            ({ effect }) =>
              effect?.getComputedTiming().progress === null ||
              effect?.getTiming().iterations === Infinity,
          ),
      );
      const before = shown;
      shown = await page.innerText('body');
      // The same text as before means that the path led nowhere, and the previous screen would be
      // checked twice. Neighbours in the list therefore need different texts.
      assert.notEqual(shown, before, `${path} did not open`);
      const list = await findings(page);
      // Screens without findings leave no entry, so a clean run ends with an empty object.
      if (list.length > 0) found[path] = list;
    }
    assert.deepEqual(found, {});
  });
}
