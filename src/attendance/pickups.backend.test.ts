/*
 * Plays the pickup functions through against a running backend, signed in by turns as staff and as
 * a parent. The first test logs a parent's own pickup and reads the row back. The second follows
 * one authorisation from its creation through a hand-over whose answer is lost to the refusals
 * that come after. Its steps build on each other, so their order matters.
 */
import { supabase } from '@/data/client';
import { localDay } from '@/data/day';
import { getSchoolId, signIn, signOut, useAuth } from '@/session/useAuth';

import {
  createAuthorization,
  getActiveAuthorizations,
  getActiveAuthorizationsForSchool,
  getPickupHistoryForSchool,
  getTodayPresence,
  handOverChild,
  logDirectPickup,
  revokeAuthorization,
  uploadPickupPhoto,
  verifyToken,
} from './pickups';

afterEach(() => signOut());

// The door passes over a failed log, so nobody would miss it.
test('staff see who may collect a child, and log the parent who did', async () => {
  await signIn('educatrice@ecole.test', 'Ecole2027');
  const school = getSchoolId();
  const [authorisation] = (await getActiveAuthorizationsForSchool(school)).data!;
  expect(authorisation).toMatchObject({ status: 'active', student: { class: {} } });

  const child = authorisation!.student_id;
  const account = useAuth.getState().session!.user.id;
  expect(await logDirectPickup(school, child, 'papa', null, account, 'parent_direct')).toEqual({
    data: null,
    error: null,
  });
  // Newest first and one row only: the log may hold earlier pickups of this child by the same
  // account.
  const log = await supabase
    .from('pickup_log')
    .select('picked_up_by, is_authorized_parent')
    .eq('student_id', child)
    .eq('scanned_by', account)
    .order('picked_up_at', { ascending: false })
    .limit(1);
  expect(log.data).toEqual([{ picked_up_by: 'papa', is_authorized_parent: true }]);
});

test('a parent authorises somebody, who collects the child once', async () => {
  await signIn('parent2@ecole.test', 'Ecole2027');
  const school = getSchoolId();
  const { data: children } = await supabase.from('students').select('id').order('id');
  // The child must be checked in today and not yet out, or the next expectation stops the test.
  const child = children!.at(-1)!.id;
  expect((await getTodayPresence(school, child, localDay())).data!.status).toBe('present');
  // Nothing is left of either name once letters outside ASCII are dropped, so only the time tells
  // this file from others.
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
  const { id, token } = (await authorise('Karim Idrissi')).data!;
  // A second authorisation for the same child, never used itself, shows what a hand-over does to
  // the rest.
  const other = (await authorise('Sara Idrissi')).data!;
  await signOut();

  await signIn('enseignante@ecole.test', 'Ecole2027');
  expect((await verifyToken(`${token}X`)).data).toEqual({ valid: false, error: 'not_found' });
  expect((await verifyToken(token)).data).toMatchObject({
    valid: true,
    authorization: { id, photo_url: photo.data, creator: { first_name: expect.any(String) } },
  });
  // The first answer is lost on its way: the next try finds the child handed over.
  const { fetch } = globalThis;
  // The request still goes through and only then does the call throw, so the backend has acted
  // while the app sees a network failure.
  globalThis.fetch = async (...request) => {
    await fetch(...request);
    throw new TypeError('Network request failed');
  };
  const lost = await handOverChild(id);
  // Put back before the expectations, so that a failing one does not leave later requests without
  // answers.
  globalThis.fetch = fetch;
  expect(lost.error).toMatch('Network request failed');
  // The backend refuses this try, but the id was noted as unanswered and `scanned_by` is this
  // account, so the refusal counts as success.
  expect(await handOverChild(id)).toEqual({ data: null, error: null });

  // The retry took the id off the unanswered ones, so the same refusal now stands.
  expect((await handOverChild(id)).error).toMatch('PICKUP_NOT_ACTIVE');
  expect((await verifyToken(token)).data).toMatchObject({ valid: false, error: 'already_used' });
  expect((await verifyToken(other.token)).data).toEqual({ valid: false, error: 'expired' });
  expect((await getTodayPresence(school, child, localDay())).data!.status).toBe('left');
  const log = await getPickupHistoryForSchool(school, { studentId: child, dateFrom: localDay() });
  // One row for two tries: the retry logged nothing more.
  expect(log.data).toMatchObject([{ picked_up_by: 'Karim Idrissi', method: 'qr_scan' }]);
  await signOut();

  await signIn('parent2@ecole.test', 'Ecole2027');
  expect((await revokeAuthorization(id)).error).toMatch('PICKUP_NOT_ACTIVE');
  expect((await getActiveAuthorizations(child)).data).toEqual([]);
});
