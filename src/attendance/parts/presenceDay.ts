/*
 * Gives each listed presence status its label key and colour.
 */
import type { PresenceStatus } from '@/data/presenceDays';
import { T } from '@/theme/tokens';

/** The year's report lists no closed or coming days. */
type Listed = Exclude<PresenceStatus, 'closed' | 'future'>;

/**
 * A listed status without an entry fails to compile.
 */
const LOOKS = {
  present: { label: 'presence.present', color: T.green },
  late: { label: 'presence.retard', color: T.orange },
  absent_justified: { label: 'presence.absentJustifie', color: T.indigo },
  absent: { label: 'presence.absent', color: T.red },
  pending: { label: 'presence.pasPointe', color: T.blue },
} as const satisfies Record<Listed, object>;

/**
 * The cast only quiets the compiler: 'closed' or 'future' would give undefined, so callers must
 * not pass them.
 */
export const lookOf = (status: PresenceStatus) => LOOKS[status as Listed];
