import type { MomentReservation } from '@/data/moments';
import { storage } from '@/device/storage';

export type MomentClip = {
  /** Unique in its job; names the work files. */
  key: string;
  uri: string;
  durationMs: number;
  /** Cut by the app itself: the file goes with the job. */
  trimmed: boolean;
};

export type MomentUploadItem = Omit<MomentClip, 'uri'> & {
  sourceUri: string;
  status: 'pending' | 'compressed' | 'sent';
  compressedUri?: string;
  thumbUri?: string;
  outWidth?: number;
  outHeight?: number;
  outDurationMs?: number;
  /** From the moment it is obtained until the clip is sent, or the backend no longer takes it. */
  reservation?: MomentReservation;
};

/** The clips of one publication; each becomes a Moment of its own. */
export type MomentUploadJob = {
  id: string;
  userId: string;
  /** Who must be signed in for the job to go on. */
  authId?: string;
  studentIds: string[];
  caption: string | null;
  createdAt: string;
  items: MomentUploadItem[];
};

const STORED = 'moments_upload_job_';

export const storageKey = (userId: string) => STORED + userId;

/** The videos that an upload still needs, whoever of this phone's people began it. */
export async function waitingClips(): Promise<string[]> {
  const keys = (await storage.getAllKeys()).filter((key) => key.startsWith(STORED));
  const jobs = await Promise.all(
    keys.map(async (key): Promise<MomentUploadJob | null> =>
      JSON.parse((await storage.getItem(key)) ?? 'null'),
    ),
  );
  return jobs.flatMap((job) => job?.items.map(({ sourceUri }) => sourceUri) ?? []);
}
