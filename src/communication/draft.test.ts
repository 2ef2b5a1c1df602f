/*
 * Tests drafts without a backend: the announcement data module is mocked, so each test decides
 * which uploads fail and reads what would have been saved. The main case sends the same draft
 * twice, feeding the draft answered by the first try into the second. The rest covers sends that
 * must stop before saving, and the two pure helpers for completeness and class choice.
 */
import { t } from '@/i18n';
import {
  fetchAnnouncementById,
  saveAnnouncement,
  uploadAnnouncementFileFromUri,
} from '@/data/announcements';
import { failed, ok } from '@/data/result';
import { useAuth } from '@/session/useAuth';

import {
  type Draft,
  type DraftFile,
  isComplete,
  NEW_DRAFT,
  sendDraft,
  toggleClasses,
} from './draft';

jest.mock('@/data/announcements');

const upload = jest.mocked(uploadAnnouncementFileFromUri);
const save = jest.mocked(saveAnnouncement);
/**
 * Not stored yet, so sendDraft has to upload it.
 */
const file = (name: string): DraftFile => ({ name, uri: `file:///${name}`, stored: false });
const draft: Draft = {
  ...NEW_DRAFT,
  title: ' Fête ',
  body: 'Samedi',
  cover: file('cover.jpg'),
  attachments: [file('a.pdf'), file('b.pdf')],
};

/** These files cannot be sent. */
const refuse = (...names: string[]) =>
  upload.mockImplementation(async (_school, _uri, name) =>
    names.includes(name) ? failed('Upload failed (413)') : ok(`https://x/${name}`),
  );
/**
 * The names handed to the upload, in call order, failed ones included.
 */
const sent = () => upload.mock.calls.map(([, , name]) => name);

// Clearing forgets the calls but keeps implementations, so each test sets its own uploads through
// `refuse` or a rejection.
beforeEach(() => {
  jest.clearAllMocks();
  useAuth.setState({ profile: { id: 'me', school_id: 'school' } as never });
  save.mockResolvedValue(ok({ id: 'new' }) as never);
});

test('a file that fails is named, the announcement stands without it, and is completed later', async () => {
  refuse('b.pdf');
  // One of the two new attachments fails, so the announcement is still saved, with a.pdf alone.
  const first = await sendDraft(draft, 'new', t);
  expect(first).toMatchObject({ error: 'Erreur lors de la sauvegarde: b.pdf', saved: true });
  expect(save).toHaveBeenLastCalledWith(
    null,
    expect.objectContaining({
      title: 'Fête',
      cover_photo_url: 'https://x/cover.jpg',
      attachment_urls: ['https://x/a.pdf'],
    }),
    'new',
  );

  // Meanwhile the direction has put it off by a day.
  const row = { title: 'Fête', body: 'Dimanche', attachment_urls: ['https://x/a.pdf'] };
  // The stored body now differs from the one last saved, while the draft's own body is unchanged
  // since then. The second save must therefore carry "Dimanche" and not put "Samedi" back.
  jest.mocked(fetchAnnouncementById).mockResolvedValue(ok(row) as never);
  upload.mockClear();
  refuse();
  // The answered draft has its id by now, so "newer" goes unused and the save is expected with two
  // arguments.
  const second = await sendDraft(first.draft, 'newer', t);
  expect(second.error).toBeNull();
  // The cover and a.pdf were marked as stored by the first try, so only b.pdf goes out again.
  expect(sent()).toEqual(['b.pdf']);
  expect(save).toHaveBeenLastCalledWith(
    'new',
    expect.objectContaining({
      body: 'Dimanche',
      attachment_urls: ['https://x/a.pdf', 'https://x/b.pdf'],
    }),
  );
});

test('nothing is published without its cover or without any of its files', async () => {
  refuse('cover.jpg');
  expect((await sendDraft(draft, 'new', t)).error).toBe('Upload failed (413)');
  // Both new attachments fail, which stops the sending even though the cover was stored.
  refuse('a.pdf', 'b.pdf');
  expect((await sendDraft(draft, 'new', t)).error).toBe(
    'Erreur lors de la sauvegarde (a.pdf, b.pdf)',
  );
  // A rejected upload is turned into a failed result with the error's message. The cover is sent
  // first, so it is the one that stops here.
  upload.mockRejectedValue(new Error('unreadable'));
  expect((await sendDraft(draft, 'new', t)).error).toBe('unreadable');
  expect(save).not.toHaveBeenCalled();
});

test('what an announcement needs before it can be sent', () => {
  const ready = (change: Partial<Draft>) => isComplete({ ...draft, ...change });
  expect(ready({})).toBe(true);
  expect(ready({ body: ' \n ' })).toBe(false);
  // The type "classe" needs at least one class; the other types do not look at the list.
  expect(ready({ type: 'classe' })).toBe(false);
  expect(ready({ type: 'classe', classIds: ['a'] })).toBe(true);
});

test('a whole level is chosen, then taken out', () => {
  // Only b is chosen, so the level counts as incomplete and a is added at the end. Once both are
  // chosen, the same call takes both out and leaves x.
  expect(toggleClasses(['x', 'b'], ['a', 'b'])).toEqual(['x', 'b', 'a']);
  expect(toggleClasses(['x', 'b', 'a'], ['a', 'b'])).toEqual(['x']);
});
