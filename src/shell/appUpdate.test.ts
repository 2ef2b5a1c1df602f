/*
 * Checks the three decisions of the update logic: whether to ask for an update, how two versions
 * compare, and which link the button opens. The clock is a fixed number handed in, so a snooze can
 * be tried to the millisecond.
 */
import { compareVersions, decideUpdate, pickUpdateUrl } from './appUpdate';

const NOW = 1_000_000;
/**
 * Runs out one millisecond after NOW unless told otherwise. With until at NOW itself it is already
 * over, and the advice comes back.
 */
const snoozed = (version: string, until = NOW + 1) => ({ version, until });
const links = { store_url: 'https://store.test/app', apk_url: 'https://norvela.test/app.apk' };

test.each([
  ['1.2.3', { min: '1.3.0', latest: '1.4.0' }, snoozed('1.4.0'), 'required 1.4.0'],
  ['1.2.3', { min: '1.3.0', latest: null }, null, 'required 1.3.0'],
  ['1.2.3', { min: null, latest: '1.2.10' }, null, 'advised 1.2.10'],
  ['1.4.0', { min: '1.4.0', latest: '1.4.0' }, null, 'none'],
  ['1.5.0', { min: null, latest: '1.4.0' }, null, 'none'],
  ['1.2.3', { min: '1.3.0', latest: '1.4.0', enabled: false }, null, 'none'],
  [null, { min: '1.3.0', latest: '1.4.0' }, null, 'none'],
  ['1.2.3', { min: null, latest: '1.4.0' }, snoozed('1.4.0'), 'none'],
  ['1.2.3', { min: null, latest: '1.4.0' }, snoozed('1.4.0', NOW), 'advised 1.4.0'],
  ['1.2.3', { min: null, latest: '1.4.1' }, snoozed('1.4.0'), 'advised 1.4.1'],
])('%s under %j, snoozed %j: %s', (installed, policy, snooze, expected) => {
  // policy is spread last, so a row can switch off the enabled that is set here.
  const whole = { enabled: true, message_fr: null, message_ar: null, ...links, ...policy };
  const decision = decideUpdate(installed, whole, snooze, NOW);
  // Joins the values in the order of their keys, kind before latest: "advised 1.2.10", or just
  // "none".
  expect(Object.values(decision).join(' ')).toBe(expected);
});

test('versions are compared part by part', () => {
  expect(compareVersions('1.10.0', '1.9.9')).toBeGreaterThan(0);
  expect(compareVersions('1.2.03', '1.2.3')).toBe(0);
  expect(compareVersions('1.4.0-beta', '1.4.0')).toBeNull();
});

test.each([
  [true, links, links.store_url],
  [false, links, links.apk_url],
  [false, { ...links, apk_url: 'http://norvela.test/app.apk' }, links.store_url],
  [true, { store_url: 'javascript:alert(1)', apk_url: null }, null],
])('from the store: %s, with %j, the button opens %s', (isPlayBuild, policy, url) => {
  expect(pickUpdateUrl(isPlayBuild, policy)).toBe(url);
});
