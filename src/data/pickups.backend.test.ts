/*
 * Plays the collection of a child through against the backend, as staff and as parent. The first
 * test hands a child to its own parent. The second takes three authorisations through their ends:
 * one is used, one is ended by the departure, one is revoked. The demo data must hold an active
 * authorisation and, for the second parent, a child who is present and has not left.
 */
import { getSchoolId, signIn, signOut } from '@/session/useAuth';

import { supabase } from './client';
import { localDay } from './day';
import {
  createAuthorization,
  getActiveAuthorizations,
  getActiveAuthorizationsForSchool,
  getPickupHistoryForSchool,
  getTodayPresence,
  handOverChild,
  handOverToParent,
  revokeAuthorization,
  uploadPickupPhoto,
  verifyToken,
} from './pickups';

// Runs after a failed test too, so the next one does not start with somebody else's session.
afterEach(() => signOut());

test('a child leaves with its own parent, and the log knows with whom', async () => {
  await signIn('educatrice@ecole.test', 'Ecole2027');
  const school = getSchoolId();
  const [authorisation] = await getActiveAuthorizationsForSchool(school);
  expect(authorisation).toMatchObject({ status: 'active', student: { class: {} } });

  const child = authorisation!.student_id;
  await handOverToParent(child, 'papa');
  expect((await getTodayPresence(school, child, localDay())).status).toBe('left');
  const [line] = await getPickupHistoryForSchool(school, { studentId: child });
  expect(line).toMatchObject({ picked_up_by: 'papa', method: 'parent_direct' });
});

test('a parent authorises somebody, who collects the child once', async () => {
  await signIn('parent2@ecole.test', 'Ecole2027');
  const school = getSchoolId();
  const { data: children } = await supabase.from('students').select('id').order('id');
  const child = children!.at(-1)!.id;
  expect((await getTodayPresence(school, child, localDay())).status).toBe('present');
  // Nothing of these names survives in the file name but the underscore between them, so the
  // upload depends on the time that follows.
  const photo = await uploadPickupPhoto(btoa('\xff\xd8\xff'), 'كريم', 'آدم', school);
  expect(photo.error).toBeNull();
  const authorise = (name: string) =>
    createAuthorization({
      school_id: school,
      student_id: child,
      authorized_name: name,
      authorized_relation: 'Oncle',
      method: 'qr',
      photo_url: photo.data,
    });
  const { id, token } = await authorise('Karim Idrissi');
  const other = await authorise('Sara Idrissi');
  const taken = await authorise('Omar Idrissi');
  await revokeAuthorization(taken.id);
  // Revoking again must not throw: the authorisation already stands as it was wanted.
  await revokeAuthorization(taken.id);
  await signOut();

  await signIn('enseignante@ecole.test', 'Ecole2027');
  // One letter too many matches no row, which is a wrong code and not an error.
  expect(await verifyToken(`${token}X`)).toEqual({ valid: false, error: 'not_found' });
  expect(await verifyToken(token)).toMatchObject({
    valid: true,
    authorization: { id, photo_url: photo.data, creator: { first_name: expect.any(String) } },
  });
  await handOverChild(id);
  // This second call carries no id that would mark it as a repeat, so it is a new hand-over on a
  // used authorisation.
  await expect(handOverChild(id)).rejects.toThrow('PICKUP_NOT_ACTIVE');
  expect(await verifyToken(token)).toMatchObject({ valid: false, error: 'already_used' });
  // Nobody used or revoked this one. The child's departure ended it, and any status besides
  // active, used and revoked is told as expired.
  expect(await verifyToken(other.token)).toEqual({ valid: false, error: 'expired' });
  expect(await verifyToken(taken.token)).toEqual({ valid: false, error: 'revoked' });
  expect((await getTodayPresence(school, child, localDay())).status).toBe('left');
  const log = await getPickupHistoryForSchool(school, { studentId: child, dateFrom: localDay() });
  // Comparing with a list also checks its length: the refused second hand-over left no line.
  expect(log).toMatchObject([{ picked_up_by: 'Karim Idrissi', method: 'qr_scan' }]);
  await signOut();

  await signIn('parent2@ecole.test', 'Ecole2027');
  await expect(revokeAuthorization(id)).rejects.toThrow('PICKUP_NOT_ACTIVE');
  // The refusal comes after the update: the row is set to revoked, and its departure date then
  // makes the call throw. That is why the code reads as revoked below, no longer as expired.
  await expect(revokeAuthorization(other.id)).rejects.toThrow('PICKUP_NOT_ACTIVE');
  expect(await verifyToken(other.token)).toEqual({ valid: false, error: 'revoked' });
  expect(await getActiveAuthorizations(child)).toEqual([]);
});
