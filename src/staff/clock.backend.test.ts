/*
 * Takes one member through a whole clock-in against the backend: arrival, a refused second
 * arrival, then the undo. The steps build on each other and must stay in this order.
 */
import { cancelMyLastClock, clockStaff, fetchMyStaffToday } from '@/data/staffClock';
import { signIn, signOut } from '@/session/useAuth';

import { undoMinutes } from './clock';

afterEach(() => signOut());

test('a member clocks in once, and can take it back', async () => {
  await signIn('younes.kettani@ecole.test', 'Ecole2027');
  expect((await clockStaff('arrivee')).data).toEqual({ in_zone: null, distance_m: null });
  expect((await clockStaff('arrivee')).error).toMatch('déjà pointée');

  const { data } = await fetchMyStaffToday();
  expect(data).toMatchObject({ arrivee: { type: 'arrivee' }, depart: null });
  // Seconds after the arrival slightly under 15 minutes are left, which rounds up to 15.
  expect(undoMinutes(data!)).toBe(15);
  expect((await cancelMyLastClock()).data).toEqual({ type: 'arrivee' });
  expect((await fetchMyStaffToday()).data).toEqual({ arrivee: null, depart: null });
});
