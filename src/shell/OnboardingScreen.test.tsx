/*
 * Checks that skipping the slides reaches the login even when the flag cannot be written.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';

import { storage } from '@/device/storage';
import '@/i18n';

import { OnboardingScreen } from './OnboardingScreen';

const mockRouter = { replace: jest.fn() };
// The factory is hoisted above the imports, where Jest accepts outer variables only if their names
// begin with "mock".
jest.mock('expo-router', () => ({ useRouter: () => mockRouter }));

test('leads to the login screen also on a phone that keeps nothing', async () => {
  const write = jest.spyOn(storage, 'setItem').mockRejectedValue(new Error('disk full'));
  await render(<OnboardingScreen />);
  await fireEvent.press(screen.getByText('Passer'));
  expect(write).toHaveBeenCalledWith('onboarding_done', 'true');
  expect(mockRouter.replace).toHaveBeenCalledWith('/login');
});
