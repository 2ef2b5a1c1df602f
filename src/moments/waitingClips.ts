import { storage } from '@/device/storage';

import type { MomentUploadJob } from './uploadQueue';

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
