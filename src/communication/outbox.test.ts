/*
 * Tests the outbox through its store: what is shown at once, in which order messages leave, and
 * what a failure or a slow request holds up. Sending, uploading and compressing are mocked, so a
 * test can fail a request, leave it open or answer it later. Each test posts, lets the queues run,
 * and then reads the store.
 */
import { uploadPhotoToStorage } from '@/data/journal';
import { sendMessage } from '@/data/messages';
import { failed, ok } from '@/data/result';
import { compressImage } from '@/device/photos';
import { useAuth } from '@/session/useAuth';

import { post, postAgain, useOutbox } from './outbox';

jest.mock('@/data/journal');
jest.mock('@/data/gallery');
jest.mock('@/data/messages');
jest.mock('@/device/photos');
jest.mock('@/ui', () => ({ showToast: jest.fn() }));

const insert = jest.mocked(sendMessage);
const upload = jest.mocked(uploadPhotoToStorage);

/**
 * A timer fires only after the promise callbacks that are already chained, so the mocked requests
 * have gone through the queues by then.
 */
const settled = () => new Promise((done) => setTimeout(done));
/**
 * Writes each message as its body, with "…" while it is on its way and "!" once it has failed.
 */
const shown = () =>
  useOutbox
    .getState()
    .sent.map(({ body, _pending, _error }) => body + (_pending ? '…' : '') + (_error ? '!' : ''));

beforeEach(() => {
  jest.clearAllMocks();
  useOutbox.setState({ sent: [] });
  useAuth.setState({ profile: { id: 'me', school_id: 's' } as never });
  // Answers with the id and body that it was given, like a row that was stored.
  insert.mockImplementation(async ({ id, body }) => ok({ id, body } as never));
});

test('messages show at once and leave in their order; one that fails can be sent again', async () => {
  insert.mockResolvedValueOnce(failed('Network request failed'));
  post('anna', 'un');
  post('anna', 'deux');
  expect(shown()).toEqual(['un…', 'deux…']);
  await settled();
  // The failure of the first does not stop the queue: the second still goes out.
  expect(shown()).toEqual(['un!', 'deux']);

  const { id } = useOutbox.getState().sent[0]!;
  postAgain(id);
  // The first call has already cleared the error, so this one does nothing; otherwise there would
  // be four inserts below.
  postAgain(id);
  await settled();
  expect(shown()).toEqual(['un', 'deux']);
  expect(insert.mock.calls.map(([{ body }]) => body)).toEqual(['un', 'deux', 'un']);
  // The second try keeps the id, so it is still the same message.
  expect(insert.mock.calls[2]![0].id).toBe(id);
});

test('a slow message holds up none to anybody else', async () => {
  // This request never ends, so the second message to lea keeps waiting, while omar has a queue of
  // his own.
  insert.mockReturnValueOnce(new Promise(() => {}));
  post('lea', 'un');
  post('lea', 'deux');
  post('omar', 'trois');
  await settled();
  expect(shown()).toEqual(['un…', 'deux…', 'trois']);
});

test('a slow photo holds up no text', async () => {
  // Holds the function that ends the upload, so that the test decides when the photo is stored.
  let stored = (_path: ReturnType<typeof ok<string>>) => {};
  jest.mocked(compressImage).mockResolvedValue({ base64: 'x' } as never);
  upload.mockReturnValueOnce(new Promise((done) => (stored = done)));
  post('anna', 'photo', { uri: 'file' });
  post('anna', 'texte');
  await settled();
  // The text overtakes the photo, which joins the recipient's queue only once it is stored.
  expect(shown()).toEqual(['photo…', 'texte']);
  stored(ok('s/photos/1.jpg'));
  await settled();
  expect(shown()).toEqual(['photo', 'texte']);
});

test('a second try does not store the photo again', async () => {
  jest.mocked(compressImage).mockResolvedValue({ base64: 'x' } as never);
  upload.mockResolvedValue(ok('s/photos/1.jpg'));
  insert.mockResolvedValueOnce(failed('Network request failed'));
  post('anna', '', { uri: 'file' });
  await settled();
  // Only the insert failed. The photo's path is already in the message, so the retry goes straight
  // to sending.
  postAgain(useOutbox.getState().sent[0]!.id);
  await settled();
  expect(upload).toHaveBeenCalledTimes(1);
  expect(insert).toHaveBeenLastCalledWith(
    expect.objectContaining({ attachmentUrls: ['s/photos/1.jpg'] }),
  );
});
