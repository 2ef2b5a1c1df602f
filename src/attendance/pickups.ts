import { supabase } from '@/data/client';
import { done, wrap } from '@/data/result';

export type PickupLogMethod = 'qr_scan' | 'manual' | 'parent_direct';

/** Whom parents have named to collect a child and who has not come yet, the newest first. */
export const getActiveAuthorizationsForSchool = (schoolId: string) =>
  wrap(
    supabase
      .from('pickup_authorizations')
      .select('*, student:students(first_name, last_name, class:classes(name))')
      .eq('school_id', schoolId)
      .eq('status', 'active')
      .order('created_at', { ascending: false }),
  );

/** `scannedBy` is the id of the account, not of the `users` row. */
export const logDirectPickup = (
  schoolId: string,
  studentId: string,
  pickedUpBy: string,
  relation: string | null,
  scannedBy: string,
  method: PickupLogMethod,
) =>
  done(
    supabase.from('pickup_log').insert({
      school_id: schoolId,
      student_id: studentId,
      picked_up_by: pickedUpBy,
      relation,
      is_authorized_parent: method === 'parent_direct',
      scanned_by: scannedBy,
      method,
      picked_up_at: new Date().toISOString(),
    }),
  );
