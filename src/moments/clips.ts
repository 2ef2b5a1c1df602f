import type { MomentSettings } from '@/data/moments';

import type { MomentClip } from './waitingClips';

/** A video that waits to be published. */
export type Clip = MomentClip & {
  width: number;
  height: number;
  /** The address of a small picture, once there is one. */
  thumb: string | null;
};

const MOST = 10;
/** Cameras stop a little late. */
const GRACE_MS = 400;

export const clipLimit = ({ max_clips }: MomentSettings) => Math.min(MOST, Math.max(1, max_clips));

export const isTooLong = ({ durationMs }: Pick<Clip, 'durationMs'>, settings: MomentSettings) =>
  durationMs > settings.max_seconds * 1000 + GRACE_MS;
