import { supabase } from '@/data/client';
import { getSchoolId, signIn, signOut, useAuth } from '@/session/useAuth';

import { getActiveAuthorizationsForSchool, logDirectPickup } from './pickups';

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
  const log = await supabase
    .from('pickup_log')
    .select('picked_up_by, is_authorized_parent')
    .eq('student_id', child)
    .eq('scanned_by', account)
    .order('picked_up_at', { ascending: false })
    .limit(1);
  expect(log.data).toEqual([{ picked_up_by: 'papa', is_authorized_parent: true }]);
});
