/*
 * Plays a refusal through the rendered list: open it, press "Refuser", answer "Non", then press
 * "Refuser" again and confirm. The data call must not happen before that last press.
 */
import { render, screen, userEvent } from '@testing-library/react-native';

import '@/i18n';
import { cancelMealReservation } from '@/data/canteen';
import { ok } from '@/data/result';
import { useAuth } from '@/session/useAuth';

import { MealRequests } from './MealRequests';

jest.mock('@/data/canteen');
jest.useFakeTimers();

test('a lunch is refused once that is confirmed', async () => {
  // The school id set here is the one expected in the call at the end.
  useAuth.setState({ profile: { id: 'director', school_id: 's' } as never });
  jest.mocked(cancelMealReservation).mockResolvedValue(ok(null) as never);
  const student = { first_name: 'Lina', last_name: 'El Idrissi' };
  const requests = [{ id: 'meal', weekId: null, days: ['2027-01-05'], student }];
  await render(<MealRequests requests={requests as never} onAnswered={async () => {}} />);

  const user = userEvent.setup();
  // Takes the last match, because the question is rendered after the rows. While it is closed that
  // is the row's button, and once it is open it is the confirming one.
  const refuse = async () => user.press(screen.getAllByRole('button', { name: 'Refuser' }).at(-1)!);
  await user.press(screen.getByText('1 demande de repas à confirmer'));
  await refuse();
  screen.getByText('Lina El Idrissi · mardi 5 janvier');
  await user.press(screen.getByText('Non'));
  await refuse();
  expect(cancelMealReservation).not.toHaveBeenCalled();
  await refuse();
  expect(cancelMealReservation).toHaveBeenCalledWith('meal', 's');
});
