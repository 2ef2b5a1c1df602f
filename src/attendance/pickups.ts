import { format } from 'date-fns';

import { supabase } from '@/data/client';
import type { Tables, TablesInsert } from '@/data/database.types';
import { isOffline } from '@/data/errors';
import { type Answered, done, failed, mapped, ok, type Result, wrap } from '@/data/result';
import { uploadSigned } from '@/data/signedFiles';
import { useAuth } from '@/session/useAuth';

export type PickupAuthorization = Tables<'pickup_authorizations'>;
export type PickupLogMethod = 'qr_scan' | 'manual' | 'parent_direct';

const WITH_CHILD = '*, student:students(first_name, last_name, photo_url, class:classes(name))';

export const createAuthorization = (authorization: TablesInsert<'pickup_authorizations'>) =>
  wrap(supabase.from('pickup_authorizations').insert(authorization).select().single());

/** Storage refuses letters outside ASCII. */
const sanitizeName = (name: string) =>
  name
    .trim()
    .replace(/\s+/g, '_')
    .replace(/[^A-Za-z0-9_]/g, '');

/** Stores the picture of a person, or of the card they showed, and answers its signed address. */
export function uploadPickupPhoto(
  base64: string,
  personName: string,
  childName: string,
  schoolId: string,
) {
  const now = new Date();
  const names = `${sanitizeName(personName)}_${sanitizeName(childName)}`;
  // The seconds keep two pictures apart whose names are in Arabic, of which nothing is left.
  const file = `${names}_${format(now, "yyyy-MM-dd_HH'h'mm_ssSSS")}.jpg`;
  return uploadSigned('pickup-photos', `${schoolId}/pickup/${file}`, base64, 'image/jpeg');
}

export type Presence = {
  status: 'left' | 'present' | 'not_arrived';
  checkoutTime: string | null;
};

export const getTodayPresence = (
  schoolId: string,
  studentId: string,
  day: string,
): Promise<Result<Presence>> =>
  mapped(
    wrap(
      supabase
        .from('pe_daily_records')
        .select('record_type, time')
        .eq('school_id', schoolId)
        .eq('student_id', studentId)
        .eq('date', day)
        .in('record_type', ['checkin', 'checkout']),
    ),
    (rows) => {
      const departure = rows.find(({ record_type }) => record_type === 'checkout');
      if (departure) return { status: 'left', checkoutTime: departure.time };
      return { status: rows.length > 0 ? 'present' : 'not_arrived', checkoutTime: null };
    },
  );

/** Who may still collect a child, the newest first. */
export const getActiveAuthorizations = (studentId: string) =>
  wrap(
    supabase
      .from('pickup_authorizations')
      .select(WITH_CHILD)
      .eq('student_id', studentId)
      .eq('status', 'active')
      .order('created_at', { ascending: false }),
  );

/** Whom parents have named to collect a child and who has not come yet, the newest first. */
export const getActiveAuthorizationsForSchool = (schoolId: string) =>
  wrap(
    supabase
      .from('pickup_authorizations')
      .select(WITH_CHILD)
      .eq('school_id', schoolId)
      .eq('status', 'active')
      .order('created_at', { ascending: false }),
  );

export type ActiveAuthorization = Answered<typeof getActiveAuthorizationsForSchool>[number];

const NOT_ACTIVE = 'PICKUP_NOT_ACTIVE';

/** Refused like a hand-over when the authorisation has ended: the child may have been collected. */
export async function revokeAuthorization(authorizationId: string): Promise<Result<null>> {
  const { data, error } = await wrap(
    supabase
      .from('pickup_authorizations')
      .update({ status: 'revoked', revoked_at: new Date().toISOString() })
      .eq('id', authorizationId)
      .eq('status', 'active')
      .select('id'),
  );
  if (error !== null) return failed(error);
  return data.length > 0 ? ok(null) : failed(NOT_ACTIVE);
}

const readToken = (token: string) =>
  wrap(supabase.from('pickup_authorizations').select(WITH_CHILD).eq('token', token).maybeSingle());

export type VerifiedAuthorization = ActiveAuthorization & {
  creator: { first_name: string | null; last_name: string | null } | null;
};
export type TokenCheck =
  | { valid: true; authorization: VerifiedAuthorization }
  | { valid: false; error: 'already_used'; used_at: string | null }
  | { valid: false; error: 'not_found' | 'revoked' | 'expired' };

/** A code that could not be checked is an error, not a wrong code. */
export async function verifyToken(token: string): Promise<Result<TokenCheck>> {
  const { data: authorization, error } = await readToken(token);
  if (error !== null) return failed(error);
  if (!authorization) return ok({ valid: false, error: 'not_found' });
  const { status, scanned_at, created_by } = authorization;
  if (status === 'used') return ok({ valid: false, error: 'already_used', used_at: scanned_at });
  if (status === 'revoked') return ok({ valid: false, error: 'revoked' });
  if (status !== 'active') return ok({ valid: false, error: 'expired' });

  const { data: creator } = await supabase
    .from('users')
    .select('first_name, last_name')
    .eq('auth_id', created_by)
    .maybeSingle();
  return ok({ valid: true, authorization: { ...authorization, creator } });
}

export const isNoLongerActive = (error: string | null) => !!error?.includes(NOT_ACTIVE);

/** Hand-overs that got no answer. */
const unanswered = new Set<string>();

/** Uses the authorisation, logs the hand-over and records the child's departure, all or nothing. */
export async function handOverChild(
  authorizationId: string,
  proofPhotoUrl?: string,
): Promise<Result<null>> {
  const isRetry = unanswered.delete(authorizationId);
  const answer = await done(
    supabase.rpc('rpc_hand_over_child', {
      p_authorization_id: authorizationId,
      p_proof_photo_url: proofPhotoUrl,
    }),
  );
  if (answer.error !== null && isOffline(answer.error)) unanswered.add(authorizationId);
  if (!isRetry || !isNoLongerActive(answer.error)) return answer;

  // The earlier try may have reached the backend, and only its answer was lost.
  const { data, error } = await wrap(
    supabase
      .from('pickup_authorizations')
      .select('scanned_by')
      .eq('id', authorizationId)
      .maybeSingle(),
  );
  if (error !== null) {
    unanswered.add(authorizationId);
    return failed(error);
  }
  const account = useAuth.getState().session?.user.id;
  return account && data?.scanned_by === account ? ok(null) : answer;
}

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

type HistoryFilters = { studentId?: string; dateFrom?: string; dateTo?: string };

/** The latest hundred hand-overs. */
export function getPickupHistoryForSchool(
  schoolId: string,
  { studentId, dateFrom, dateTo }: HistoryFilters = {},
) {
  let rows = supabase
    .from('pickup_log')
    .select('*, student:students(first_name, last_name, class:classes(name))')
    .eq('school_id', schoolId);
  if (studentId) rows = rows.eq('student_id', studentId);
  if (dateFrom) rows = rows.gte('picked_up_at', dateFrom);
  if (dateTo) rows = rows.lte('picked_up_at', dateTo);
  return wrap(rows.order('picked_up_at', { ascending: false }).limit(100));
}
