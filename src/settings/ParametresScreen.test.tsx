/*
 * Drives the personal settings screen through the texts and switches a person would use, with the
 * user calls mocked and biometrics and the secure store replaced by small fakes. Before each test
 * a parent's profile goes into the auth store and one notification choice into storage; then the
 * screen is rendered beside Toasts, so that messages can be found as text. Results are checked on
 * screen, in the mocks' calls and in what was stored.
 */
import { act, userEvent } from '@testing-library/react-native';
import { renderRouter, screen } from 'expo-router/testing-library';

import { failed, ok } from '@/data/result';
import { resetPassword, updateUserProfile } from '@/data/users';
import { storage } from '@/device/storage';
import { i18n } from '@/i18n';
import { useAuth } from '@/session/useAuth';
import { Toasts } from '@/ui';

import { ParametresScreen } from './ParametresScreen';

jest.mock('@/data/users');
// The answer is looked up when `authenticate` is called, so a test can change it halfway. Jest
// lifts these factories above the imports and lets them use outer variables only if their names
// begin with "mock".
jest.mock('@/device/biometrics', () => ({
  isEnrolled: async () => true,
  authenticate: async () => mockRecognised,
}));
const mockSecrets = new Map<string, string>();
jest.mock('@/device/secureStore', () => ({
  secureStore: {
    getItem: async (key: string) => mockSecrets.get(key) ?? null,
    setItem: async (key: string, value: string) => void mockSecrets.set(key, value),
  },
}));

let mockRecognised = false;
const update = jest.mocked(updateUserProfile);
const user = userEvent.setup();
/**
 * Waits for the text to appear, so it can follow directly on a render or on the opening of a
 * sheet.
 */
const press = async (name: string | RegExp) => user.press(await screen.findByText(name));
const isOn = (name: string) =>
  screen.getByRole('switch', { name }).props.accessibilityState.checked;

// Clearing the mocks forgets their calls but not answers still queued with mockResolvedValueOnce,
// so each test has to use up what it queues.
beforeEach(async () => {
  jest.clearAllMocks();
  mockSecrets.clear();
  const profile = { id: 'me', school_id: 'school', role_name: 'parent', email: 'a@b.test' };
  const names = { first_name: 'Salma', last_name: 'Idrissi', phone: '0612345678', civility: null };
  useAuth.setState({ profile: { ...profile, ...names, cin: null } as never });
  // Only one of the three choices is stored; the switch test relies on the other two counting as
  // on.
  await storage.setItem('notif_prefs', '{"annonces":false}');
  await renderRouter({
    index: () => (
      <>
        <ParametresScreen />
        <Toasts />
      </>
    ),
  });
});

test('a refused change keeps its sheet and says why; blanks empty the field', async () => {
  // One answer for each save, in order: no connection, a refusal, then success.
  update
    .mockResolvedValueOnce(failed('Failed to fetch'))
    .mockResolvedValueOnce(failed('Refusé'))
    .mockResolvedValueOnce(ok({} as never));
  await press('Téléphone');
  const field = screen.getByDisplayValue('0612345678');
  await user.clear(field);
  await user.type(field, '  ');
  await press('Enregistrer');
  await screen.findByText('Hors connexion');

  // It may have arrived: what is put back is sent, too.
  await user.clear(field);
  await user.type(field, '0612345678');
  await press('Enregistrer');
  await screen.findByText('Refusé');
  expect(update).toHaveBeenLastCalledWith('me', { phone: '0612345678' });
  await user.clear(field);
  await user.type(field, '  ');
  // Two failed saves have left the store alone; it changes only once the update succeeds.
  expect(useAuth.getState().profile?.phone).toBe('0612345678');

  await press('Enregistrer');
  await screen.findByText('Profil mis à jour ✓');
  // Two blanks are trimmed to nothing and sent as null, not as an empty text.
  expect(update).toHaveBeenLastCalledWith('me', { phone: null });
  expect(useAuth.getState().profile?.phone).toBeNull();
  expect(screen.queryByText('Enregistrer')).toBeNull();
});

test('a field left as its sheet was opened is not sent, but for what was sent before without an answer', async () => {
  await press('Téléphone');
  // The direction corrects it meanwhile.
  await act(async () =>
    useAuth.setState(({ profile }) => ({ profile: { ...profile!, phone: '0699999999' } })),
  );
  // The open field still holds 0612345678 while the store has 0699999999. Sending the untouched
  // field would undo the correction.
  await press('Enregistrer');
  expect(update).not.toHaveBeenCalled();

  update.mockResolvedValueOnce(failed('Failed to fetch')).mockResolvedValueOnce(ok({} as never));
  await press('Téléphone');
  // Typing appends, so eleven digits are sent and the answer is lost. When the sheet is reopened
  // the field matches the store again, yet it must be sent, because the longer number may have
  // reached the server.
  await user.type(screen.getByDisplayValue('0699999999'), '0');
  await press('Enregistrer');
  await screen.findByText('Hors connexion');
  await user.press(screen.getAllByLabelText('Fermer')[0]!);
  await press('Téléphone');
  await press('Enregistrer');
  expect(update).toHaveBeenLastCalledWith('me', { phone: '0699999999' });
});

test('the mail for a new password is only announced when it was sent', async () => {
  jest.mocked(resetPassword).mockResolvedValueOnce(failed('Trop de demandes'));
  await press('Réinitialiser le mot de passe');
  await press('Confirmer');
  await screen.findByText('Trop de demandes');
  expect(resetPassword).toHaveBeenCalledWith('a@b.test');
  expect(screen.queryByText('Email de réinitialisation envoyé')).toBeNull();
});

// Starts from annonces off alone; pressing one switch writes all three, with the earlier choice
// kept.
test('switches keep what was chosen before, and the lock wants its owner', async () => {
  await user.press(screen.getByRole('switch', { name: 'Messages privés' }));
  expect(await storage.getItem('notif_prefs')).toBe(
    '{"annonces":false,"reponses":true,"messages":false}',
  );

  const lock = 'Verrouillage biométrique';
  await press(lock);
  // The owner was not recognised, so the switch stays off; the second press, with recognition,
  // turns it on and stores the text 'true'.
  expect(isOn(lock)).toBe(false);
  mockRecognised = true;
  await press(lock);
  expect(isOn(lock)).toBe(true);
  expect(mockSecrets.get('biometric_lock_enabled')).toBe('true');
});

test('another language is spoken at once and at the next start', async () => {
  await press('AR');
  await screen.findByText('الإعدادات');
  expect(await storage.getItem('app_lang')).toBe('ar');
  // The i18n instance outlives the rendered screen, so the language is put back by hand.
  await act(() => i18n.changeLanguage('fr'));
});
