/*
 * Checks that sending a reply, which loads the thread again, also marks the announcement as seen
 * again. The mocked backend first gives one thread and then another, as if someone else had
 * replied meanwhile.
 */
import { render, screen, userEvent } from '@testing-library/react-native';

import '@/i18n';
import * as announcements from '@/data/announcements';
import { ok } from '@/data/result';
import { useAuth } from '@/session/useAuth';

import { AnnonceDetailScreen } from './AnnonceDetailScreen';

// The route is fixed to the id 'outing' and has no `reply` parameter, so the reply bar is not told
// to take the focus.
jest.mock('expo-router', () => ({
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
  useLocalSearchParams: () => ({ id: 'outing' }),
  useRouter: () => ({}),
}));
jest.mock('@/data/announcements');

const backend = jest.mocked(announcements);
const user = userEvent.setup();

test('a reply that came while the announcement is open is read in the bell, too, once it is shown', async () => {
  useAuth.setState({ profile: { id: 'me', school_id: 's', role_name: 'parent' } as never });
  const created_at = '2027-01-04T08:00:00Z';
  // The body serves as the id, too, so replies with different texts count as different rows.
  const reply = (body: string) => ({ id: body, body, created_at });
  const outing = {
    id: 'outing',
    title: 'Sortie',
    body: 'Au parc',
    allow_comments: true,
    created_at,
  };
  backend.fetchAnnouncementById.mockResolvedValue(ok(outing) as never);
  backend.fetchAnnouncementRepliesWithAuthor.mockResolvedValue(ok([reply('Super')]) as never);
  backend.createAnnouncementReply.mockResolvedValue(ok(null) as never);
  // It has to give a promise, because the screen calls `catch` on the result; a bare mock would
  // return undefined and throw.
  backend.markAnnouncementsSeen.mockResolvedValue();
  await render(<AnnonceDetailScreen />);
  await screen.findByText('Super');
  // Forgets the marks made while opening, so that the final check counts only what follows the
  // sent reply.
  backend.markAnnouncementsSeen.mockClear();

  // Set before sending, so the reload after the reply finds the new thread.
  backend.fetchAnnouncementRepliesWithAuthor.mockResolvedValue(ok([reply('Départ à 9h')]) as never);
  await user.type(screen.getByLabelText('Répondre...'), 'Merci');
  await user.press(screen.getByRole('button', { name: 'Envoyer' }));
  await screen.findByText('Départ à 9h');
  // Exactly one call, whose one argument is the list ['outing']: the outer brackets are the calls,
  // then the arguments, then the ids.
  expect(backend.markAnnouncementsSeen.mock.calls).toEqual([[['outing']]]);
});
