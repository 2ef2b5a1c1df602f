import { create } from 'zustand';

import { putFile } from '@/device/putFile';
import { storage } from '@/device/storage';
import { endUploadNotice, startUploadNotice, updateUploadNotice } from '@/device/uploadNotice';
import { compressVideo, grabFrame, videoLength } from '@/device/videoTools';
import { fileSize, keepFile, removeFile, removeFolder } from '@/device/workFiles';
import { t } from '@/i18n';
import { nameOf } from '@/i18n/names';
import { onSignOut, useAuth } from '@/session/useAuth';
import { T } from '@/theme/tokens';
import { showToast } from '@/ui';

import type { MomentErrorCode, MomentResult } from '@/data/momentErrors';
import {
  fetchMovedChildren,
  finalizeMoment,
  type MomentReservation,
  reserveMoment,
  serverReachable,
} from '@/data/moments';

import {
  type MomentClip,
  type MomentUploadItem,
  type MomentUploadJob,
  storageKey,
} from './waitingClips';

export type UploadErrorCode = MomentErrorCode | 'SOURCE_MISSING' | 'COMPRESS_FAILED' | 'OFFLINE';
type Phase = 'compress' | 'upload' | 'finalize';

type UploadState = {
  job: MomentUploadJob | null;
  running: boolean;
  phase: Phase | null;
  /** Of the clip that is worked on, from 0. */
  index: number;
  total: number;
  /** Of the whole job, from 0 to 1. */
  fraction: number;
  /** Waits for the network. */
  offline: boolean;
  /** Why the last run stopped; also after an end at which some clips had gone. */
  error: UploadErrorCode | null;
  finished: { jobId: string; count: number; children: number } | null;
};

const IDLE: UploadState = {
  job: null,
  running: false,
  phase: null,
  index: 0,
  total: 0,
  fraction: 0,
  offline: false,
  error: null,
  finished: null,
};

/** What the app shows of the upload. It works on behind the screens, and outlives the app. */
export const useMomentUpload = create<UploadState>(() => IDLE);

const COMPRESSION = { shortSide: 720, bitsPerSecond: 1_800_000 };
const PAUSE_MS = 3000;
const MAX_WAIT_MS = 600_000;
const RESERVATION_MS = 780_000;
const ATTEMPTS = 3;

class StopError extends Error {
  constructor(readonly code: UploadErrorCode | 'SIGNED_OUT') {
    super(code);
  }
}

/** A run ends by itself at its next check once its person has signed out. */
type Run = { job: MomentUploadJob; detached: boolean; done: Promise<void> };
let current: Run | null = null;

/** Also known without a network. */
const currentAuthId = () => useAuth.getState().session?.user.id;

const workFolder = (job: MomentUploadJob) => `moments-queue/${job.id}`;
const quietly = (work: Promise<unknown>) => work.catch(() => {});
const pause = () => new Promise((resolve) => setTimeout(resolve, PAUSE_MS));

const show = (run: Run, state: Partial<UploadState>) => {
  if (!run.detached) useMomentUpload.setState(state);
};

const write = (job: MomentUploadJob) =>
  quietly(storage.setItem(storageKey(job.userId), JSON.stringify(job)));
const forget = (job: MomentUploadJob) => quietly(storage.removeItem(storageKey(job.userId)));

/** On the phone's storage too. */
async function changeJob(run: Run, changes: Partial<MomentUploadJob>) {
  run.job = { ...run.job, ...changes };
  show(run, { job: run.job });
  await write(run.job);
}

async function change(run: Run, index: number, changes: Partial<MomentUploadItem>) {
  const items = run.job.items.map((item, at) => (at === index ? { ...item, ...changes } : item));
  await changeJob(run, { items });
  return items[index]!;
}

/**
 * Starts to publish clips, one Moment each. Answers false when an earlier job is still to be sent or
 * to be given up.
 */
export async function enqueueMoments(publication: {
  userId: string;
  studentIds: readonly string[];
  caption: string | null;
  clips: readonly MomentClip[];
}): Promise<boolean> {
  const { userId, studentIds, caption, clips } = publication;
  // One that this phone still holds would be written over.
  await resumeMomentUploads(userId);
  if (useMomentUpload.getState().job) return false;
  const job: MomentUploadJob = {
    id: `job-${Date.now()}`,
    userId,
    authId: currentAuthId(),
    studentIds: [...studentIds],
    caption,
    createdAt: new Date().toISOString(),
    items: clips.map(({ uri, ...clip }) => ({ ...clip, sourceUri: uri, status: 'pending' })),
  };
  useMomentUpload.setState({ job });
  await write(job);
  void runUploads();
  return true;
}

/** Works on the job that is shown. Resolves when the run has ended; one at a time, whoever asks. */
export async function runUploads(): Promise<void> {
  while (current) {
    if (!current.detached) return current.done;
    await current.done;
  }
  const { job } = useMomentUpload.getState();
  if (!job) return;
  const run: Run = { job, detached: false, done: Promise.resolve() };
  current = run;
  run.done = work(run);
  return run.done;
}

async function work(run: Run) {
  const { length } = run.job.items;
  show(run, { running: true, error: null, offline: false, finished: null, total: length });
  await quietly(startUploadNotice(notice(t('moments.upload.notifPreparing'))));
  try {
    await sendAll(run);
  } catch (reason) {
    const code = reason instanceof StopError ? reason.code : 'SERVER_ERROR';
    show(run, { error: code === 'SIGNED_OUT' ? 'SESSION_EXPIRED' : code });
  }
  await quietly(endUploadNotice());
  show(run, { running: false, phase: null, offline: false });
  current = null;
}

const notice = (text: string, part?: number) => ({
  title: t('moments.upload.notifTitle'),
  text,
  color: T.pink,
  part,
});

/** These concern one clip alone, like whatever the phone's tools may throw over it. */
const OF_ONE_CLIP = new Set<StopError['code']>([
  'COMPRESS_FAILED',
  'TOO_LONG',
  'TOO_BIG',
  'BAD_VIDEO',
  'BAD_THUMB',
]);

async function sendAll(run: Run) {
  let missing = 0;
  let problem: unknown;
  for (let index = 0; index < run.job.items.length; index++) {
    if (run.job.items[index]!.status === 'sent') continue;
    checkOwner(run);
    try {
      if (run.job.items[index]!.status === 'pending') await compress(run, index);
      await send(run, index);
    } catch (reason) {
      // The others go on.
      const code = reason instanceof StopError ? reason.code : null;
      if (code === 'SOURCE_MISSING') {
        missing += 1;
        const items = run.job.items.filter((_, at) => at !== index);
        index -= 1;
        await changeJob(run, { items });
      } else if (code === null || OF_ONE_CLIP.has(code)) problem ??= reason;
      else throw reason;
    }
  }
  if (problem) throw problem;
  const { job } = run;
  const count = job.items.length;
  show(run, {
    job: null,
    fraction: count > 0 ? 1 : 0,
    error: missing > 0 ? 'SOURCE_MISSING' : null,
    finished: count > 0 ? { jobId: job.id, count, children: job.studentIds.length } : null,
  });
  await clear(job);
}

/** What a job leaves on the phone once all of it was sent. */
async function clear(job: MomentUploadJob) {
  await forget(job);
  const trimmed = job.items.filter((item) => item.trimmed);
  for (const { sourceUri } of trimmed) void quietly(removeFile(sourceUri));
  void quietly(removeFolder(workFolder(job)));
}

function checkOwner({ detached, job }: Run) {
  if (detached || (job.authId && job.authId !== currentAuthId())) throw new StopError('SIGNED_OUT');
}

async function compress(run: Run, index: number) {
  const { key, sourceUri, durationMs } = run.job.items[index]!;
  if ((await fileSize(sourceUri)) === null) throw new StopError('SOURCE_MISSING');
  report(run, index, 'compress', 0);
  const video = await compressVideo(sourceUri, COMPRESSION, (part) =>
    report(run, index, 'compress', Math.min(1, part)),
  ).catch(() => {
    throw new StopError('COMPRESS_FAILED');
  });
  report(run, index, 'compress', 1);

  const thumb = await grabFrame(video, {
    atMs: Math.max(0, Math.min(800, durationMs / 2)),
    maxWidth: 720,
    quality: 80,
  });
  const scale = COMPRESSION.shortSide / Math.min(thumb.width, thumb.height);
  const length = await videoLength(video);
  await change(run, index, {
    compressedUri: await keepFile(video, `${workFolder(run.job)}/${key}.mp4`),
    thumbUri: await keepFile(thumb.uri, `${workFolder(run.job)}/${key}.jpg`),
    outWidth: Math.round(thumb.width * scale),
    outHeight: Math.round(thumb.height * scale),
    outDurationMs: length || durationMs,
    status: 'compressed',
  });
}

/** Either way: the phone's clock may have been set right since. */
const isOld = ({ reservedAt }: MomentReservation) =>
  Math.abs(Date.now() - reservedAt) > RESERVATION_MS;

async function send(run: Run, index: number) {
  const item = run.job.items[index]!;
  const [videoBytes, thumbBytes] = await Promise.all([
    fileSize(item.compressedUri!),
    fileSize(item.thumbUri!),
  ]);
  if (!videoBytes || !thumbBytes) throw new StopError('SOURCE_MISSING');
  const all = videoBytes + thumbBytes;

  let { reservation } = item;
  for (let attempt = 1; attempt <= ATTEMPTS; attempt++) {
    if (reservation && isOld(reservation)) {
      if (await wasPublished(run, reservation)) return markSent(run, index);
      reservation = undefined;
    }
    if (!reservation) {
      report(run, index, 'upload', 0);
      reservation = await reserve(run, item, { videoBytes, thumbBytes });
      await change(run, index, { reservation });
    }

    const put = (url: string, uri: string, type: string, before: number) =>
      putMomentFile(run, url, uri, type, (sent) =>
        report(run, index, 'upload', Math.min(1, (before + sent) / all)),
      );
    let status = await put(reservation.thumbUrl, item.thumbUri!, 'image/jpeg', 0);
    if (isTaken(status)) {
      status = await put(reservation.videoUrl, item.compressedUri!, 'video/mp4', thumbBytes);
    }
    if (!isTaken(status)) {
      if (await wasPublished(run, reservation)) return markSent(run, index);
      // Only an address that has run out is worth another try.
      if (status !== 403 && !isOld(reservation)) throw new StopError('UPLOAD_FAILED');
      reservation = undefined;
      continue;
    }

    report(run, index, 'finalize', 1);
    checkOwner(run);
    const { id } = reservation;
    const { error } = await throughOutages(run, () => finalizeMoment(id), noNetwork);
    if (error === null) return markSent(run, index);
    if (error !== 'UPLOAD_INCOMPLETE') throw new StopError(error);
    reservation = undefined;
  }
  throw new StopError('UPLOAD_FAILED');
}

/** The answer to an earlier publication may have been lost: sending again would double the Moment. */
async function wasPublished(run: Run, { id }: MomentReservation) {
  checkOwner(run);
  const { error } = await throughOutages(run, () => finalizeMoment(id), noNetwork);
  return error === null;
}

async function reserve(
  run: Run,
  item: MomentUploadItem,
  sizes: { videoBytes: number; thumbBytes: number },
): Promise<MomentReservation> {
  checkOwner(run);
  const { durationMs, outDurationMs, outWidth, outHeight } = item;
  const { studentIds, caption } = run.job;
  const moment = {
    studentIds,
    caption,
    durationMs: outDurationMs ?? durationMs,
    width: outWidth ?? COMPRESSION.shortSide,
    height: outHeight ?? COMPRESSION.shortSide,
    ...sizes,
  };
  const answer = await throughOutages(run, () => reserveMoment(moment), noNetwork);
  if (answer.error === null) return answer.data;
  if (answer.error !== 'BAD_STUDENTS' || !(await leaveOutMoved(run))) {
    throw new StopError(answer.error);
  }
  return reserve(run, item, sizes);
}

/**
 * Children can have changed group since the clips were filmed: the others still get theirs. Answers
 * whether that helps.
 */
async function leaveOutMoved(run: Run): Promise<boolean> {
  const { studentIds } = run.job;
  const moved = await throughOutages(run, () => fetchMovedChildren(studentIds), noNetwork);
  const ids = moved.data?.map(({ id }) => id) ?? [];
  if (ids.length === 0 || ids.length === studentIds.length) return false;
  checkOwner(run);
  await changeJob(run, { studentIds: studentIds.filter((id) => !ids.includes(id)) });
  const names = moved.data!.map(nameOf).join(t('journal.listSeparator'));
  showToast(t('moments.upload.childrenMoved', { names }), 'error');
  return true;
}

/** Answers the status. */
const putMomentFile = (
  run: Run,
  url: string,
  uri: string,
  type: string,
  onProgress: (bytesSent: number) => void,
) =>
  throughOutages(
    run,
    () => putFile(url, uri, type, onProgress),
    (answer) => answer === 0 || answer >= 500,
  );

const isTaken = (status: number) => status >= 200 && status <= 299;

async function markSent(run: Run, index: number) {
  const { compressedUri, thumbUri } = await change(run, index, {
    status: 'sent',
    reservation: undefined,
  });
  for (const uri of [compressedUri!, thumbUri!]) void quietly(removeFile(uri));
}

const noNetwork = ({ error }: MomentResult<unknown>) => error === 'NETWORK';

/** Repeats an operation until the network lets it through, for ten minutes from its first failure. */
async function throughOutages<T>(
  run: Run,
  operation: () => Promise<T>,
  failed: (answer: T) => boolean,
): Promise<T> {
  let deadline = 0;
  while (!run.detached) {
    const answer = await operation();
    if (!failed(answer)) {
      show(run, { offline: false });
      return answer;
    }
    deadline ||= Date.now() + MAX_WAIT_MS;
    await waitForNetwork(run, deadline);
    await pause();
  }
  throw new StopError('SIGNED_OUT');
}

async function waitForNetwork(run: Run, deadline: number) {
  show(run, { offline: true });
  while (Date.now() < deadline) {
    if (run.detached) throw new StopError('SIGNED_OUT');
    if (await serverReachable()) return show(run, { offline: false });
    await pause();
  }
  throw new StopError('OFFLINE');
}

const SHARES: Record<Phase, (part: number) => number> = {
  compress: (part) => 0.55 * part,
  upload: (part) => 0.55 + 0.43 * part,
  finalize: () => 0.99,
};

function report(run: Run, index: number, phase: Phase, part: number) {
  if (run.detached) return;
  const now = useMomentUpload.getState();
  const total = run.job.items.length;
  const fraction = Math.min(1, (index + SHARES[phase](part)) / total);
  // A file that is sent again begins anew; what is shown does not go back.
  if (now.index === index && now.phase === phase && fraction < now.fraction) return;
  useMomentUpload.setState({ phase, index, total, fraction });
  const percent = Math.round(fraction * 100);
  if (percent === Math.round(now.fraction * 100)) return;
  const text = t('moments.new.sendingOf', { index: index + 1, total });
  void quietly(updateUploadNotice(notice(`${text} · ${percent} %`, fraction)));
}

/** Takes up what this person's phone still has to send. Never rejects. */
export async function resumeMomentUploads(userId: string): Promise<void> {
  while (current?.detached) await current.done;
  if (current || useMomentUpload.getState().job) return;
  try {
    const stored = await storage.getItem(storageKey(userId));
    if (!stored) return;
    const job: MomentUploadJob = JSON.parse(stored);
    if (job.userId !== userId) return await storage.removeItem(storageKey(userId));
    if (job.items.every(({ status }) => status === 'sent')) return await clear(job);
    // Another call may have taken it up meanwhile.
    if (current || useMomentUpload.getState().job) return;
    useMomentUpload.setState({ job, error: null, finished: null });
    void runUploads();
  } catch {
    // The record stays for the next start.
  }
}

/** Gives up what a stopped run has left. The clips themselves stay where they were. */
export async function discardMomentUploads(): Promise<void> {
  const { job, running } = useMomentUpload.getState();
  if (!job || running) return;
  useMomentUpload.setState({ job: null, error: null, offline: false, fraction: 0 });
  void quietly(removeFolder(workFolder(job)));
  await forget(job);
}

/** The job stays on the phone for this person's next session; nobody else sees it. */
export function detachMomentUploads() {
  if (current) current.detached = true;
  useMomentUpload.setState(IDLE);
}
onSignOut(detachMomentUploads);

/** How many clips a job has still to send. */
export const unsentOf = (job: MomentUploadJob | null) =>
  job?.items.filter(({ status }) => status !== 'sent').length ?? 0;
