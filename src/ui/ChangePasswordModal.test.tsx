/*
 * Follows one person through the whole dialogue: two entries that do not match, a lock in between,
 * a refusal and at last success. The text typed at the start has to last through all of it, as the
 * first field is filled in just once.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';

import '@/i18n';
import { useBioLockStore } from '@/session/appLock';

import { ChangePasswordModal } from './ChangePasswordModal';
import { ByItself } from './layers';

jest.mock(
  'react-native-safe-area-context',
  () => jest.requireActual('react-native-safe-area-context/jest/mock').default,
);

const lock = (locked: boolean) => act(async () => useBioLockStore.setState({ locked }));

test('what was typed outlives the app lock and a refusal, and is sent once it is confirmed', async () => {
  // Refuses the first time, with an empty message, and accepts the second time.
  const change = jest.fn().mockResolvedValueOnce({ error: '' }).mockResolvedValueOnce({});
  const done = jest.fn();
  await render(
    <ByItself layer="password" due>
      {(visible) => (
        <ChangePasswordModal visible={visible} onChangePassword={change} onDone={done} />
      )}
    </ByItself>,
  );
  // Looks the button up at each press, because the lock takes the earlier one down.
  const confirm = () => fireEvent.press(screen.getByText('Confirmer'));

  await fireEvent.changeText(screen.getByPlaceholderText('Nouveau mot de passe'), 'Abcdefg1');
  await confirm();
  await fireEvent.changeText(screen.getByPlaceholderText('Confirmer le mot de passe'), 'Abcdefg');
  expect(screen.getByText('Les mots de passe ne correspondent pas')).toBeTruthy();
  await confirm();
  // Covers both presses so far: one with the second field empty, one with "Abcdefg" against
  // "Abcdefg1".
  expect(change).not.toHaveBeenCalled();

  await fireEvent.changeText(screen.getByPlaceholderText('Confirmer le mot de passe'), 'Abcdefg1');
  await lock(true);
  expect(screen.queryByText('Confirmer')).toBeNull();
  await lock(false);

  await confirm();
  // An empty message still counts as a refusal, and is told in general words.
  expect(screen.getByText('Erreur lors de la sauvegarde')).toBeTruthy();
  expect(done).not.toHaveBeenCalled();
  await confirm();
  expect(change).toHaveBeenLastCalledWith('Abcdefg1');
  expect(done).toHaveBeenCalledTimes(1);
});
