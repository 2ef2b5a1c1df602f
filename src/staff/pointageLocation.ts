import type { Position } from '@/data/staffClock';
import * as position from '@/device/position';
import { withSystemUi } from '@/session/appLock';

export type PointageLocationResult =
  { status: 'ok'; coords: Position } | { status: 'services_off' | 'denied' | 'error' };

/** Where the phone is now, however roughly. Never fails: the reason is part of the answer. */
export async function acquirePointageLocation(): Promise<PointageLocationResult> {
  try {
    if (!(await position.isSwitchedOn())) return { status: 'services_off' };
    if (!(await withSystemUi(position.askPermission))) return { status: 'denied' };
    return { status: 'ok', coords: await position.currentPosition() };
  } catch {
    return { status: 'error' };
  }
}
