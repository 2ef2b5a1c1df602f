// Draws the pictures that the phone asks for from the one vector drawing, assets/icon.svg.
import { readFileSync } from 'node:fs';
import { join } from 'node:path';

import { chromium } from 'playwright-core';

import { needChromium, root } from './setup.mjs';

const svg = readFileSync(join(root, 'assets/icon.svg'), 'utf8');

/** An adaptive icon is cut to the phone's own shape: only its middle is sure to be seen. */
const pictures = [
  ['icon', 1024, ''],
  ['icon-foreground', 1024, '#ground { display: none } #letter { transform: scale(.62) }'],
  ['icon-background', 1024, '#letter { display: none }'],
  ['splash', 512, '#ground { rx: 44px }'],
  ['notification', 96, '#ground { display: none }'],
  ['favicon', 64, '#ground { rx: 44px }'],
];

const browser = await chromium.launch({ executablePath: needChromium() });
for (const [name, size, style] of pictures) {
  const page = await browser.newPage({ viewport: { width: size, height: size } });
  await page.setContent(
    `<style>body { margin: 0 } svg { display: block } #letter { transform-origin: 100px 100px } ${style}</style>${svg}`,
  );
  await page.screenshot({ path: join(root, `assets/${name}.png`), omitBackground: true });
  await page.close();
}
await browser.close();
