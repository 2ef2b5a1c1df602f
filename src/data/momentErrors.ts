/*
 * Turns error texts into a closed set of codes, carries these in results, and makes the translated
 * text for a code. A message goes through `momentErrorCode` into `refused`, and later from the
 * result to `momentErrorText`.
 */
import { t } from '@/i18n';

import { isOffline } from './errors';
import type { Result } from './result';

/**
 * Searched in this order, so a message with two codes gets the earlier one. Each needs a
 * translation under `moments.err`.
 */
const CODES = [
  'ACCESS_DENIED',
  'MOMENTS_DISABLED',
  'BAD_STUDENTS',
  'TOO_LONG',
  'TOO_BIG',
  'BAD_VIDEO',
  'BAD_THUMB',
  'CAPTION_TOO_LONG',
  'RATE_LIMIT',
  'NOT_FOUND',
  'UPLOAD_INCOMPLETE',
  'UPLOAD_FAILED',
  'NETWORK',
  'SESSION_EXPIRED',
  'SERVER_ERROR',
] as const;
export type MomentErrorCode = (typeof CODES)[number];

export type MomentResult<T> = Result<T, MomentErrorCode>;

export const given = <T>(data: T): MomentResult<T> => ({ data, error: null });
export const refused = (error: MomentErrorCode): MomentResult<never> => ({ data: null, error });

export function momentErrorCode(message: string): MomentErrorCode {
  // Comes first: "UNAUTHENTICATED: RATE_LIMIT" means that the session is over.
  if (message.includes('UNAUTHENTICATED')) return 'SESSION_EXPIRED';
  if (isOffline(message)) return 'NETWORK';
  // Whole words: one code is the end of another.
  return CODES.find((code) => new RegExp(`\\b${code}\\b`).test(message)) ?? 'SERVER_ERROR';
}

type Limits = { max_seconds: number; max_mb: number };

/**
 * Without settings the limits are left blank in the text.
 */
export const momentErrorText = (code: MomentErrorCode, settings?: Limits | null) =>
  t(`moments.err.${code}`, { seconds: settings?.max_seconds ?? '', mb: settings?.max_mb ?? '' });
