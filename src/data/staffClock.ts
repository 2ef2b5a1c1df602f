/*
 * Records and reads the arrivals and departures of staff. Clocking, cancelling and deleting go
 * through database functions, while the lists are direct reads of `staff_attendance`, narrowed by
 * person, school or time. The zone's settings live in the school's configuration and are
 * translated here to and from a smaller type.
 */
import { subDays } from 'date-fns';

import { supabase } from './client';
import type { Tables } from './database.types';
import { done, mapped, record, type Result, wrap } from './result';
import { readConfig, updateConfig } from './schoolConfig';

export type StaffClockRecord = Tables<'staff_attendance'>;
export type ClockType = 'arrivee' | 'depart';
export type Position = { lat: number; lng: number; accuracy: number | null };

/**
 * Keys that are undefined are left out of the JSON, so without a position no coordinate is sent; a
 * null accuracy is turned into undefined for the same reason.
 */
export const clockStaff = (type: ClockType, position?: Position | null, id?: string) =>
  record<{ in_zone: boolean | null; distance_m: number | null }>(
    supabase.rpc('rpc_clock_staff', {
      p_id: id,
      p_type: type,
      p_lat: position?.lat,
      p_lng: position?.lng,
      p_accuracy: position?.accuracy ?? undefined,
    }),
  );

export const fetchMyStaffToday = () =>
  record<{ arrivee: StaffClockRecord | null; depart: StaffClockRecord | null }>(
    supabase.rpc('rpc_my_staff_today'),
  );

export const cancelMyLastClock = (type?: ClockType) =>
  record<{ type: ClockType }>(supabase.rpc('rpc_cancel_my_last_clock', { p_type: type }));

/** The day as this phone's clock bounds it. */
export const fetchStaffAttendanceByDate = (schoolId: string, date: string) =>
  wrap(
    supabase
      .from('staff_attendance')
      .select('*, user:users(first_name, last_name, avatar_url, civility, role:roles(name))')
      .eq('school_id', schoolId)
      .gte('timestamp', new Date(`${date}T00:00:00`).toISOString())
      .lte('timestamp', new Date(`${date}T23:59:59.999`).toISOString())
      .order('timestamp'),
  );

/**
 * Newest first, which the limit of one in `fetchMyLastClockToday` relies on.
 */
const latest = (userId: string) =>
  supabase
    .from('staff_attendance')
    .select()
    .eq('user_id', userId)
    .order('timestamp', { ascending: false });

/**
 * With `maybeSingle`, a day without a clocking gives null, not an error.
 */
export const fetchMyLastClockToday = (userId: string, date: string) =>
  wrap(
    latest(userId)
      .gte('timestamp', `${date}T00:00:00`)
      .lte('timestamp', `${date}T23:59:59`)
      .limit(1)
      .maybeSingle(),
  );

/**
 * Counts back from this moment, not from midnight: at 10:00 with 30 days, the list begins at 10:00
 * thirty days earlier.
 */
export const fetchStaffAttendanceHistory = (schoolId: string, userId: string, days = 30) =>
  wrap(
    latest(userId)
      .eq('school_id', schoolId)
      .gte('timestamp', subDays(new Date(), days).toISOString()),
  );

export const deleteStaffDay = (userId: string, date: string) =>
  wrap(supabase.rpc('rpc_delete_staff_day', { p_user_id: userId, p_date: date }));

export const deleteStaffAttendance = (id: string) =>
  mapped(done(supabase.rpc('rpc_delete_staff_attendance', { p_id: id })), () => true as const);

export type GeoPointageConfig = {
  enabled: boolean;
  lat: number | null;
  lng: number | null;
  radius_m: number;
};

/**
 * `??` replaces only null and undefined, so a stored coordinate or radius of 0 is kept; a missing
 * radius becomes 150.
 */
export const fetchGeoPointageConfig = (schoolId: string): Promise<Result<GeoPointageConfig>> =>
  mapped(
    readConfig(schoolId, ['geo_pointage_enabled', 'school_lat', 'school_lng', 'geo_radius_m']),
    (config) => ({
      enabled: config?.geo_pointage_enabled ?? false,
      lat: config?.school_lat ?? null,
      lng: config?.school_lng ?? null,
      radius_m: config?.geo_radius_m ?? 150,
    }),
  );

/**
 * Writes all four values together: a null `lat` or `lng` is passed on as null, so a caller
 * changing one setting has to supply the others as they stand.
 */
export const updateGeoPointageConfig = (schoolId: string, config: GeoPointageConfig) =>
  updateConfig(schoolId, {
    geo_pointage_enabled: config.enabled,
    school_lat: config.lat,
    school_lng: config.lng,
    geo_radius_m: config.radius_m,
  });
