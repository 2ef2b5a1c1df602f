import { deleteAnnouncement, fetchAnnouncementById } from '@/data/announcements';
import { t } from '@/i18n';
import { signIn, signOut } from '@/session/useAuth';

import { draftOf, NEW_DRAFT, sendDraft } from './draft';

const enter = (who: string) => signIn(`${who}@ecole.test`, 'Ecole2027');
afterEach(() => signOut());

test('an announcement is written, changed by the direction, and gone once deleted', async () => {
  await enter('enseignante');
  const written = { ...NEW_DRAFT, title: 'Goûter', body: 'Vendredi' };
  const { draft, error } = await sendDraft(written, t);
  expect(error).toBeNull();
  const foreign = { ...draft, type: 'classe' as const, classIds: [crypto.randomUUID()] };
  expect((await sendDraft(foreign, t)).error).toBe('Vous ne pouvez cibler que vos classes.');

  await enter('educatrice');
  expect((await sendDraft(draft, t)).error).toMatch(/^Seul l'auteur/);

  await enter('directrice');
  const stored = draftOf((await fetchAnnouncementById(draft.id!)).data!);
  expect(stored).toEqual(draft);
  expect((await sendDraft({ ...stored, title: 'Goûter partagé' }, t)).error).toBeNull();
  expect((await deleteAnnouncement(draft.id!)).error).toBeNull();
  expect((await fetchAnnouncementById(draft.id!)).error).toBe('NOT_FOUND');
  expect((await sendDraft(stored, t)).error).toBe("Cette annonce n'existe plus.");
});
