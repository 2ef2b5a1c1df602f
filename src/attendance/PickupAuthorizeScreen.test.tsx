/*
 * Plays a first attempt that was saved although its answer never came. The second attempt, with
 * the name corrected, is refused as already sent, and the screen must say so and show the saved
 * row.
 */
import { userEvent } from '@testing-library/react-native';
import { renderRouter, screen } from 'expo-router/testing-library';

import '@/i18n';
import * as pickups from '@/data/pickups';
import { useAuth } from '@/session/useAuth';

import { PickupAuthorizeScreen } from './PickupAuthorizeScreen';

test('a misspelt authorisation whose answer got lost is shown once it stands in the way', async () => {
  useAuth.setState({ profile: { id: 'u', school_id: 'school' } as never });
  jest
    .spyOn(pickups, 'getTodayPresence')
    .mockResolvedValue({ status: 'present', checkoutTime: null });
  // Empty at the first load, so the saved name can come into view only through a reload.
  const active = jest.spyOn(pickups, 'getActiveAuthorizations').mockResolvedValue([]);
  await renderRouter({ index: PickupAuthorizeScreen }, { initialUrl: '/?studentId=adam' });
  const user = userEvent.setup();
  await user.type(await screen.findByLabelText('Nom de la personne'), 'Karim Alami');

  const first = { id: 'a', authorized_name: 'Karim Alamo', created_at: '2027-01-04T08:00:00Z' };
  active.mockResolvedValue([first] as never);
  jest.spyOn(pickups, 'createAuthorization').mockRejectedValue(new Error('ALREADY_SENT: …'));
  await user.press(screen.getByText('Générer le QR'));
  await screen.findByText(/^Une première version est déjà enregistrée/);
  // The stored spelling, not the typed one.
  await screen.findByText('Karim Alamo');
});
