import { act, fireEvent, render, screen } from '@testing-library/react-native';
import type { ComponentProps } from 'react';

import type { Moment } from '@/data/moments';
import type { VideoClip } from '@/device/VideoClip';

import MomentViewer from './MomentViewer';

/**
 * Jest lifts jest.mock above the imports and lets its factories use outer variables only if their
 * names begin with "mock", so the prefix has to stay.
 */
const mockMarked: string[] = [];
let mockDeletion: { data: true | null; error: string | null } = { data: true, error: null };
/** The video that plays, as its player would report on it. */
let mockClip: ComponentProps<typeof VideoClip>;
const mockPlayed = new Set<string>();
/** Where the videos lie at present: their addresses run out. */
let mockPlace = '';

jest.mock('@/data/moments', () => ({
  ...jest.requireActual('@/data/moments'),
  // mockPlace is read at each call, so a test can move the videos between two requests.
  fetchMomentLinks: async (ids: string[]) => ({
    data: Object.fromEntries(
      ids.map((id) => [id, { videoUrl: `${mockPlace}${id}.mp4`, thumbUrl: null }]),
    ),
    error: null,
  }),
  markMomentsViewed: async ([id]: string[]) => void mockMarked.push(id!),
  deleteMoment: async () => mockDeletion,
}));
jest.mock('@/device/VideoClip', () => ({
  // Every address rendered is kept, not just the last, to reveal one that was played for a moment
  // only.
  VideoClip(props: typeof mockClip) {
    mockClip = props;
    mockPlayed.add(props.uri);
    return null;
  },
}));

/**
 * The caption holds the id, since that is the text by which a test knows which Moment is in sight.
 * The day decides which ones belong together.
 */
const moment = (id: string, day: number, more: Partial<Moment> = {}): Moment => ({
  id,
  ready_at: new Date(2027, 0, day, 10).toISOString(),
  expires_at: new Date(2027, 1, day, 10).toISOString(),
  duration_ms: 6000,
  width: 720,
  height: 1280,
  caption: `Film ${id}`,
  seen: false,
  saved: false,
  author_name: null,
  children_count: null,
  children_names: null,
  can_delete: true,
  ...more,
});

const onClose = jest.fn();
const onSeen = jest.fn();
const watch = (mode: 'unseen' | 'browse', items: Moment[]) =>
  render(
    <MomentViewer
      visible
      items={items}
      mode={mode}
      childName="Lina"
      childInitials="L"
      onClose={onClose}
      onSeen={onSeen}
    />,
  );
const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));
/**
 * Waits for the caption first: the address arrives later than the first render, and mockClip would
 * still hold the props of the one before.
 */
const playing = async (uri: string) => {
  await screen.findByText(`Film ${uri}`);
  expect(mockClip.uri).toBe(`${uri}.mp4`);
};

beforeEach(() => {
  // Clears the calls of onClose and onSeen; the plain array below is unknown to Jest and must be
  // emptied by hand.
  jest.clearAllMocks();
  mockMarked.length = 0;
});

test('what is new plays to its end, and each counts as seen once it runs', async () => {
  await watch('unseen', [moment('a', 4), moment('b', 4, { seen: true }), moment('c', 5)]);
  await playing('a');
  // Reported twice on purpose: "a" may be marked only once.
  await act(() => mockClip.onReady!());
  await act(() => mockClip.onReady!());
  // Some phones report an end in the middle.
  await act(() => mockClip.onEnd!(5, 6));
  await playing('a');
  // 5.8 of 6 is near enough to the end to move on, while 5 of 6 above was not.
  await act(() => mockClip.onEnd!(5.8, 6));
  await playing('b');
  await act(() => mockClip.onReady!());
  // Skipped before it runs.
  await press('Jour suivant');
  await playing('c');
  await press('Moment suivant');
  await screen.findByText('Vous avez tout vu');
  // Only "a" is reported: "b" ran but was seen already, and "c" was left before it was ready.
  expect([mockMarked, onSeen.mock.calls]).toEqual([['a'], [['a']]]);
  expect(onClose).not.toHaveBeenCalled();
});

test('another try plays the new address alone', async () => {
  await watch('browse', [moment('a', 4)]);
  await playing('a');
  await act(() => mockClip.onFail!());
  // Emptied after the failure, so that the old address would show up below if it were rendered
  // even once during the new request.
  mockPlayed.clear();
  mockPlace = 'new/';
  await press('Réessayer');
  mockPlace = '';
  expect([...mockPlayed]).toEqual(['new/a.mp4']);
});

test('a deleted Moment makes room for the next, a refused one stays', async () => {
  await watch('browse', [moment('a', 4), moment('b', 4)]);
  await playing('a');
  // The first press opens the question, which must pause the video. After that two buttons may
  // bear the name, and the last one is the confirmation.
  const remove = async () => {
    await press('Supprimer');
    expect(mockClip.playing).toBe(false);
    await fireEvent.press(screen.getAllByRole('button', { name: 'Supprimer' }).at(-1)!);
  };
  // A refusal must close the question and leave "a" in place, or the next call of remove could not
  // find its single button.
  mockDeletion = { data: null, error: 'ACCESS_DENIED' };
  await remove();
  await screen.findByText("Vous n'avez pas accès à ce Moment.");
  await playing('a');
  mockDeletion = { data: true, error: null };
  await remove();
  await playing('b');
  // "b" was the last one, so the emptied story closes by itself.
  await remove();
  expect(onClose).toHaveBeenCalled();
});
