/*
 * Exercises the announcement flow against a signed-in backend, with nothing mocked. Drafts go out
 * through sendDraft, come back through fetchAnnouncementById and draftOf, and are compared with
 * what was sent. Which account is signed in decides what is refused, so the order of the sign-ins
 * inside a test matters. The last test skips drafts and checks how an uploaded file's name
 * survives in its address.
 */
import {
  deleteAnnouncement,
  fetchAnnouncementById,
  uploadAnnouncementFile,
} from '@/data/announcements';
import { fetchGroups } from '@/data/classes';
import { newId } from '@/device/newId';
import { t } from '@/i18n';
import { getSchoolId, signIn, signOut } from '@/session/useAuth';

import { attachmentName } from './announcement';
import { type Draft, draftOf, NEW_DRAFT, sendDraft } from './draft';

const enter = (who: string) => signIn(`${who}@ecole.test`, 'Ecole2027');
/**
 * A fresh id goes with every call, but sendDraft uses it only for a draft that has no id yet.
 */
const send = (draft: Draft) => sendDraft(draft, newId(), t);
afterEach(() => signOut());

test('an announcement is written, changed by the direction, and gone once deleted', async () => {
  await enter('enseignante');
  const written = { ...NEW_DRAFT, title: 'Goûter', body: 'Vendredi' };
  const { draft, error } = await send(written);
  expect(error).toBeNull();
  // A random UUID names no class of the school, so the refusal concerns the class and not the
  // writer's right to this announcement.
  const foreign = { ...draft, type: 'classe' as const, classIds: [crypto.randomUUID()] };
  expect((await send(foreign)).error).toMatch('CLASS_NOT_ALLOWED');

  await enter('educatrice');
  expect((await send(draft)).error).toMatch('NOT_ALLOWED');

  await enter('directrice');
  const stored = draftOf((await fetchAnnouncementById(draft.id!)).data!);
  // The comparison includes `opened`, so what was read back must also normalise to the content
  // that was sent.
  expect(stored).toEqual(draft);
  expect((await send({ ...stored, title: 'Goûter partagé' })).error).toBeNull();
  expect((await deleteAnnouncement(draft.id!)).error).toBeNull();
  expect((await fetchAnnouncementById(draft.id!)).error).toBe('NOT_FOUND');
  // The draft still has its id and `opened`, so sendDraft takes the path of an existing
  // announcement and fails instead of creating it anew.
  expect((await send(stored)).error).toMatch('NOT_FOUND');
});

test('who changes the classes of an announcement means its type too, and the classes count singly', async () => {
  await enter('directrice');
  // The test needs at least three classes in the school.
  const [a, b, c] = (await fetchGroups(getSchoolId())).data!.map(({ id }) => id);
  const written = { ...NEW_DRAFT, title: 'Sortie', body: 'Lundi', type: 'classe' as const };
  const { draft } = await send({ ...written, classIds: [a!] });
  const stored = async () => draftOf((await fetchAnnouncementById(draft.id!)).data!);
  // All three copies are read before the first write, so the second and third are out of date when
  // they are sent.
  const [first, second, third] = [await stored(), await stored(), await stored()];

  await send({ ...first, type: 'ecole' });
  await send({ ...second, classIds: [a!, b!] });
  await send({ ...third, classIds: [a!, c!] });
  // The type went to "ecole" and came back with the second send, since type and classes travel
  // together. The classes merge one by one: from [a], one copy adds b and the other adds c, which
  // leaves a, b and c.
  const { type, classIds } = await stored();
  expect([type, new Set(classIds)]).toEqual(['classe', new Set([a, b, c])]);
});

test('a file keeps the name that it had on the phone, a very long one its beginning', async () => {
  await enter('directrice');
  const long = 'قائمة الأدوات '.repeat(20);
  // A row with one entry expects its name back unchanged; the long one keeps 40 characters and its
  // extension.
  for (const [name, shown = name] of [
    ['قائمة الأدوات.pdf'],
    ['Été = 100 % ?~1, n°3 & #4.PDF'],
    [`${long}.pdf`, `${long.slice(0, 40)}.pdf`],
  ]) {
    const { data: address } = await uploadAnnouncementFile(getSchoolId(), btoa('x'), name!);
    expect(await (await fetch(address!)).text()).toBe('x');
    // The stored name starts with digits and an underscore, which are taken off before comparing.
    expect(attachmentName(address!).replace(/^\d+_/, '')).toBe(shown);
  }
});
