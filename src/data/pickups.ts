import { format } from 'date-fns';

import { supabase } from './client';
import type { Tables, TablesInsert } from './database.types';
import { localDay, localTime } from './day';
import { insertOnce } from './once';
import { changed, done, orThrow, wrap } from './result';
import { uploadSigned } from './signedFiles';

// All but `uploadPickupPhoto` throw the backend's refusal.

export type PickupAuthorization = Tables<'pickup_authorizations'>;

const WITH_CHILD = '*, student:students(first_name, last_name, photo_url, class:classes(name))';

export const createAuthorization = (authorization: TablesInsert<'pickup_authorizations'>) =>
  orThrow(insertOnce('pickup_authorizations', authorization));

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

export async function getTodayPresence(
  schoolId: string,
  studentId: string,
  day: string,
): Promise<Presence> {
  const rows = await orThrow(
    wrap(
      supabase
        .from('pe_daily_records')
        .select('record_type, time')
        .eq('school_id', schoolId)
        .eq('student_id', studentId)
        .eq('date', day)
        .in('record_type', ['checkin', 'checkout']),
    ),
  );
  const departure = rows.find(({ record_type }) => record_type === 'checkout');
  if (departure) return { status: 'left', checkoutTime: departure.time };
  return { status: rows.length > 0 ? 'present' : 'not_arrived', checkoutTime: null };
}

/** Who may still collect a child, the newest first. */
export const getActiveAuthorizations = (studentId: string) =>
  orThrow(
    wrap(
      supabase
        .from('pickup_authorizations')
        .select(WITH_CHILD)
        .eq('student_id', studentId)
        .eq('status', 'active')
        .order('created_at', { ascending: false }),
    ),
  );

/** Whom parents have named to collect a child and who has not come yet, the newest first. */
export const getActiveAuthorizationsForSchool = (schoolId: string) =>
  orThrow(
    wrap(
      supabase
        .from('pickup_authorizations')
        .select(WITH_CHILD)
        .eq('school_id', schoolId)
        .eq('status', 'active')
        .order('created_at', { ascending: false }),
    ),
  );

export type ActiveAuthorization = Awaited<
  ReturnType<typeof getActiveAuthorizationsForSchool>
>[number];

const NOT_ACTIVE = 'PICKUP_NOT_ACTIVE';
export const isNoLongerActive = (error: string | null) => !!error?.includes(NOT_ACTIVE);

/**
 * Refused like a hand-over when the authorisation has ended: the child may have been collected. One that a
 * departure has ended does not come back with it.
 */
export async function revokeAuthorization(authorizationId: string): Promise<void> {
  const permits = () => supabase.from('pickup_authorizations');
  const { data: revoked, error } = await changed(
    permits()
      .update({ status: 'revoked', revoked_at: new Date().toISOString() })
      .eq('id', authorizationId)
      .select('departure_date'),
  );
  if (revoked?.departure_date) throw new Error(NOT_ACTIVE);
  if (error === null) return;
  const { data: permit } = await permits().select('status').eq('id', authorizationId).maybeSingle();
  // Its answer got lost, or the other parent was faster.
  if (permit?.status === 'revoked') return;
  throw new Error(permit && permit.status !== 'active' ? NOT_ACTIVE : error);
}

export type VerifiedAuthorization = ActiveAuthorization & {
  creator: { first_name: string | null; last_name: string | null } | null;
};
export type TokenCheck =
  | { valid: true; authorization: VerifiedAuthorization }
  | { valid: false; error: 'already_used'; used_at: string | null }
  | { valid: false; error: 'not_found' | 'revoked' | 'expired' };

/** A code that could not be checked is an error, not a wrong code. */
export async function verifyToken(token: string): Promise<TokenCheck> {
  const authorization = await orThrow(
    wrap(
      supabase.from('pickup_authorizations').select(WITH_CHILD).eq('token', token).maybeSingle(),
    ),
  );
  if (!authorization) return { valid: false, error: 'not_found' };
  const { status, scanned_at, created_by } = authorization;
  if (status === 'used') return { valid: false, error: 'already_used', used_at: scanned_at };
  if (status === 'revoked') return { valid: false, error: 'revoked' };
  if (status !== 'active') return { valid: false, error: 'expired' };

  const { data: creator } = await supabase
    .from('users')
    .select('first_name, last_name')
    .eq('auth_id', created_by)
    .maybeSingle();
  return { valid: true, authorization: { ...authorization, creator } };
}

/** Uses the authorisation, logs the hand-over and records the child's departure, all or nothing. */
export const handOverChild = (authorizationId: string, proofPhotoUrl?: string, id?: string) =>
  orThrow(
    done(
      supabase.rpc('rpc_hand_over_child', {
        p_authorization_id: authorizationId,
        p_date: localDay(),
        p_time: localTime(),
        p_proof_photo_url: proofPhotoUrl,
        p_id: id,
      }),
    ),
  );

export const hasAlreadyLeft = (error: string | null) => !!error?.includes('ALREADY_LEFT');

/**
 * The same for one of the child's own parents, who needs no authorisation. Refused when a colleague has
 * noted the child's departure already.
 */
export const handOverToParent = (
  studentId: string,
  pickedUpBy: string,
  relation?: string | null,
  id?: string,
  first = true,
) =>
  orThrow(
    done(
      supabase.rpc('rpc_hand_over_to_parent', {
        p_student_id: studentId,
        p_picked_up_by: pickedUpBy,
        p_date: localDay(),
        p_time: localTime(),
        p_relation: relation ?? undefined,
        p_id: id,
        p_first: first,
      }),
    ),
  );
export const logDirectPickup = (
  _schoolId: string,
  studentId: string,
  pickedUpBy: string,
  relation?: string | null,
) => handOverToParent(studentId, pickedUpBy, relation, undefined, false);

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
  return orThrow(wrap(rows.order('picked_up_at', { ascending: false }).limit(100)));
}
