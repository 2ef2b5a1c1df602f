/*
 * Tests the popup through its host, with the router and the data modules mocked but the real card
 * drawn. Each test sets the answer of the fetch, renders with arrive and checks three results:
 * what is marked as seen, what the host reports as active, and when onSeen is called. The last
 * test checks the snooze times alone.
 */
import { render, screen, userEvent } from '@testing-library/react-native';

import '@/i18n';
import { fetchAnnouncementPopup, markAnnouncementsSeen } from '@/data/announcements';
import { ok } from '@/data/result';
import { fetchSchoolBrand } from '@/data/school';
import { storage } from '@/device/storage';
import { useAuth } from '@/session/useAuth';

import AnnouncementPopupHost from './AnnouncementPopupHost';
import { snoozeEnd } from './popup';

/**
 * The mock prefix lets the hoisted factory below refer to this variable.
 */
const mockPush = jest.fn();
jest.mock('expo-router', () => ({
  // Stands in for focus with a plain effect: mounted counts as focused, and unmounting runs the
  // cleanup.
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
  useRouter: () => ({ push: mockPush }),
}));
jest.mock('@/data/announcements');
jest.mock('@/data/school');
// Jest cannot load a part later on.
jest.mock('@/ui', () => ({
  ...jest.requireActual('@/ui'),
  // A getter, so the card is required on first use and not while the mocked module is being built.
  get AnnouncementPopup() {
    return jest.requireActual('./AnnouncementPopup').default;
  },
}));

const ask = jest.mocked(fetchAnnouncementPopup);
const seen = jest.mocked(markAnnouncementsSeen);
/**
 * The title serves as id too, which keeps the expected lists readable. Days are counted back from
 * now, at 86,400,000 ms each.
 */
const item = (title: string, days: number, read = false) => ({
  id: title,
  title,
  body: '',
  announcement_type: 'ecole' as const,
  class_names: [],
  author_first_name: 'Nadia',
  author_last_name: 'B',
  author_role: 'Directrice',
  created_at: new Date(Date.now() - days * 86_400_000).toISOString(),
  seen: read,
  cover_photo_url: null,
  attachment_urls: null,
});
const answer = (...items: ReturnType<typeof item>[]) =>
  ask.mockResolvedValue(ok({ snooze: '3h', items }));

const user = userEvent.setup();
const active = jest.fn();
const told = jest.fn();
const arrive = () => render(<AnnouncementPopupHost onActiveChange={active} onSeen={told} />);

// Clearing the mocks removes their calls but not their implementations, so the answers are set
// again here. The stored snooze would otherwise carry over from the test that puts the popup off.
beforeEach(async () => {
  jest.clearAllMocks();
  await storage.removeItem('announcement_popup_snooze_me');
  useAuth.setState({ profile: { id: 'me', school_id: 's', role_name: 'parent' } as never });
  jest.mocked(fetchSchoolBrand).mockResolvedValue({ name: 'Les Jasmins', logo_url: null });
  seen.mockResolvedValue();
});

// Both unseen ones count for the heading and are marked, but only the one of 29 days is fresh
// enough to come first.
test('opening one marks all that were shown as seen', async () => {
  answer(item('Lue', 1, true), item('Ancienne', 31), item('Récente', 29));
  await arrive();
  await screen.findByText('2 nouvelles annonces');
  screen.getByText(/^Les Jasmins · il y a/);
  expect(active.mock.calls).toEqual([[true]]);

  await user.press(screen.getByText("Lire l'annonce"));
  expect(mockPush).toHaveBeenCalledWith({ pathname: '/annonce-detail', params: { id: 'Récente' } });
  expect(seen).toHaveBeenCalledWith(['Ancienne', 'Récente']);
  expect(active).toHaveBeenLastCalledWith(false);
});

test('closed, it marks them too, and the bell is counted again after that', async () => {
  answer(item('Récente', 0));
  // Fails if onSeen was called before the marking began.
  seen.mockImplementation(async () => expect(told).not.toHaveBeenCalled());
  await arrive();
  await user.press((await screen.findAllByText('Fermer')).at(-1)!);
  expect(seen).toHaveBeenCalledWith(['Récente']);
  expect(told).toHaveBeenCalledTimes(1);
});

test('put off, it marks nothing and does not ask again until then', async () => {
  answer(item('Récente', 0));
  await arrive();
  await user.press(await screen.findByText('Me rappeler plus tard'));
  expect(seen).not.toHaveBeenCalled();
  // Forgets the first visit's call, so the check below concerns the second visit alone.
  ask.mockClear();
  await arrive();
  expect(ask).not.toHaveBeenCalled();
  expect(active).toHaveBeenLastCalledWith(false);
});

// By the time of the check the unseen one is just over 30 days old, and the recent one has been
// read, so neither starts the popup.
test('nothing fresh, or a failed check, shows nothing and holds nobody up', async () => {
  answer(item('Ancienne', 30), item('Lue', 1, true));
  await arrive();
  expect(screen.queryByText('Ancienne')).toBeNull();
  expect(active.mock.calls).toEqual([[true], [false]]);
  ask.mockRejectedValue(new Error('offline'));
  await arrive();
  expect(active).toHaveBeenLastCalledWith(false);
});

// From 23:50, tomorrow is ten minutes away, while three hours lead to 02:50 of the next day.
test('tomorrow begins at midnight', () => {
  const late = new Date(2027, 0, 4, 23, 50);
  expect(snoozeEnd('tomorrow', late)).toEqual(new Date(2027, 0, 5));
  expect(snoozeEnd('3h', late)).toEqual(new Date(2027, 0, 5, 2, 50));
});
