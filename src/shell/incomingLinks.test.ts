/*
 * Runs redirectSystemPath over three links, each once as the link that starts the app (initial
 * true) and once as a later one.
 */
import { redirectSystemPath } from './incomingLinks';

test.each([
  ['norvela://reset-password#access_token=a&refresh_token=b&type=recovery', '/', null],
  ['norvela://', '/', null],
  ['norvela:///enfant?id=7', 'norvela:///enfant?id=7', 'norvela:///enfant?id=7'],
])('%s opens %s at the start and %s later', (path, first, later) => {
  expect(redirectSystemPath({ path, initial: true })).toBe(first);
  expect(redirectSystemPath({ path, initial: false })).toBe(later);
});
