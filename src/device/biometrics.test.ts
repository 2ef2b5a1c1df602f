/*
 * Checks which answers of the phone's prompt open the app: a success does, a cancelled prompt does
 * not, and a phone with nothing enrolled does.
 */
import { authenticateAsync } from 'expo-local-authentication';

import { authenticate } from './biometrics';

jest.mock('expo-local-authentication', () => ({
  AuthenticationType: {},
  authenticateAsync: jest.fn(),
}));

test.each([
  ['a finger that is known', { success: true }, true],
  ['another one', { success: false, error: 'user_cancel' }, false],
  ['a phone whose screen lock was removed', { success: false, error: 'not_enrolled' }, true],
])('%s', async (_, answer, opens) => {
  jest.mocked(authenticateAsync).mockResolvedValue(answer as never);
  expect(await authenticate('Norvela')).toBe(opens);
});
