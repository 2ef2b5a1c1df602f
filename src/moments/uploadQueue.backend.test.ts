import { createClient } from '@supabase/supabase-js';

import type * as Queue from './uploadQueue';

/**
 * Taken from the queue's own signature. The import is of types alone, so it does not load the
 * module ahead of `startApp`.
 */
type Clips = Parameters<typeof Queue.enqueueMoments>[0]['clips'];

/** What this phone keeps; it outlives the app. */
const mockFiles = new Map<string, string>();
/**
 * Not emptied between tests, unlike the files. A test that ends with a job still waiting has to
 * discard it, or the next one would find it.
 */
const mockKept = new Map<string, string>();
/** What goes wrong, by the name of a step. Each step tells its name before it begins. */
let mockStep: (name: string) => void | Promise<void> = () => {};

/** What the person reads in passing. */
const mockTold: string[] = [];

// Jest lifts these calls above the imports and lets their factories use outer variables only if
// the names begin with "mock".
jest.mock('@/ui', () => ({ showToast: (text: string) => void mockTold.push(text) }));
jest.mock('@/device/storage', () => ({
  storage: {
    getItem: async (key: string) => mockKept.get(key) ?? null,
    async setItem(key: string, value: string) {
      // The backend has published, and the app may not live to note it down.
      if (value.includes('"sent"')) await mockStep('sent');
      // Comes after the step, so an app held at "sent" has published without having noted it.
      mockKept.set(key, value);
    },
    removeItem: async (key: string) => void mockKept.delete(key),
  },
}));
jest.mock('@/device/uploadNotice', () => ({
  startUploadNotice: async () => {},
  updateUploadNotice: async () => {},
  endUploadNotice: async () => {},
}));
jest.mock('@/device/videoTools', () => ({
  async compressVideo(uri: string, _to: unknown, onProgress: (part: number) => void) {
    await mockStep('compress');
    onProgress(0.5);
    // The small video is a new file; the source stays where it was.
    const made = `cache:${uri}.small`;
    mockFiles.set(made, `small ${mockFiles.get(uri)}`);
    return made;
  },
  async grabFrame(uri: string) {
    mockFiles.set(`${uri}.jpg`, 'picture');
    return { uri: `${uri}.jpg`, width: 405, height: 720 };
  },
  videoLength: async () => 5000,
}));
jest.mock('@/device/workFiles', () => ({
  // Moves the file rather than copying it: the old address is empty afterwards.
  async keepFile(uri: string, path: string) {
    mockFiles.set(path, mockFiles.get(uri)!);
    mockFiles.delete(uri);
    return path;
  },
  // A missing file has the size null. The contents are plain ASCII, so the length of the text is
  // also its size in bytes.
  fileSize: async (uri: string) => mockFiles.get(uri)?.length ?? null,
  removeFile: async (uri: string) => void mockFiles.delete(uri),
  async removeFolder(path: string) {
    for (const file of [...mockFiles.keys()]) {
      // The slash keeps a folder whose name merely begins the same from being emptied too.
      if (file.startsWith(`${path}/`)) mockFiles.delete(file);
    }
  },
}));
// Answers with the HTTP status, and with 0 when no answer came. An error thrown by `mockStep`
// lands in the same place, which is how a test plays an outage.
jest.mock('@/device/putFile', () => ({
  async putFile(url: string, uri: string, type: string) {
    try {
      await mockStep(`put ${type}`);
      const headers = { 'Content-Type': type };
      return (await fetch(url, { method: 'PUT', headers, body: mockFiles.get(uri) })).status;
    } catch {
      return 0;
    }
  },
}));

const realFetch = fetch;

/**
 * Does nothing until an app has been started, so the first start can call it like any other.
 */
let endApp = async () => {};

/** The app as it starts anew: what it held in memory is gone. */
async function startApp(email = 'enseignante@ecole.test') {
  await endApp();
  // Has to come before the modules are loaded below. They then share one new registry, so the
  // queue sees the session that is signed in here.
  jest.resetModules();
  const { supabase } = jest.requireActual<typeof import('@/data/client')>('@/data/client');
  endApp = () => supabase.auth.stopAutoRefresh();
  const session = jest.requireActual<typeof import('@/session/useAuth')>('@/session/useAuth');
  const queue = jest.requireActual<typeof Queue>('./uploadQueue');
  // The phone's own one came back with its modules.
  global.fetch = realFetch;
  await session.signIn(email, 'Ecole2027');
  return { ...queue, ...session, userId: session.getUserId() };
}
type App = Awaited<ReturnType<typeof startApp>>;

const LINA = '70000000-0000-4000-8000-000000000001';
/** In Lina's group. */
const MALAK = '70000000-0000-4000-8000-000000000019';
/**
 * Also puts the file in place, even if the clips returned are not used. A name beginning with
 * "cut" makes a trimmed clip.
 */
const film = (...names: string[]): Clips =>
  names.map((name) => {
    mockFiles.set(`picked:${name}`, `film ${name}`);
    return { key: name, uri: `picked:${name}`, durationMs: 5000, trimmed: name.startsWith('cut') };
  });
const publish = (
  { enqueueMoments, userId }: App,
  clips: Clips,
  caption = 'Test',
  studentIds = [LINA],
) => enqueueMoments({ userId, studentIds, caption, clips });

/**
 * A client apart from the app's, with a session that is not stored, so signing in here leaves the
 * app's user alone.
 */
async function signedIn(email: string) {
  const client = createClient(process.env.SUPABASE_URL!, process.env.SUPABASE_ANON_KEY!, {
    auth: { persistSession: false },
  });
  await client.auth.signInWithPassword({ email, password: 'Ecole2027' });
  return client;
}

/**
 * Counts what a parent is shown, so a clip published twice would be noticed.
 */
async function published(caption = 'Test') {
  const parent = await signedIn('parent@ecole.test');
  const { data } = await parent.rpc('rpc_moments_list', { p_student_id: LINA }).throwOnError();
  return data.filter((moment: { caption: string }) => moment.caption === caption).length;
}
const workFiles = () => [...mockFiles.keys()].filter((path) => path.startsWith('moments-queue/'));

/** Holds the work at a step, until it is told to go on. */
function holdAt(step: string) {
  // Replaced once the step is reached. The function returned below looks it up when called;
  // handing out this first one would release nothing.
  let goOn = () => {};
  const reached = new Promise<void>((arrived) => {
    mockStep = (name) => {
      if (name !== step) return;
      // Holds the first time only, so the next clip passes the same step freely.
      mockStep = () => {};
      arrived();
      return new Promise((resolve) => {
        goOn = resolve;
      });
    };
  });
  return { reached, goOn: () => goOn() };
}

beforeEach(() => {
  mockFiles.clear();
  mockStep = () => {};
});
afterEach(() => jest.restoreAllMocks());
afterAll(() => endApp());

test('clips become a Moment each, and only the files of their job go', async () => {
  const app = await startApp();
  const clips = film('a', 'gone', 'cut b');
  film('cut for later');
  mockFiles.delete('picked:gone');
  expect(await publish(app, clips)).toBe(true);
  // While a job is waiting or running, another is turned down.
  expect(await publish(app, film('c'))).toBe(false);
  const jobId = app.useMomentUpload.getState().job!.id;
  await app.runUploads();
  // The missing clip leaves an error but does not stop the other two from being published.
  expect(app.useMomentUpload.getState()).toMatchObject({
    job: null,
    running: false,
    fraction: 1,
    error: 'SOURCE_MISSING',
    finished: { jobId, count: 2, children: 1 },
  });
  expect(await published()).toBe(2);
  // "cut b" is gone, as a trimmed clip of this job; "a" was not trimmed and stays. The other
  // trimmed file belongs to no job and stays too.
  expect([...mockFiles.keys()]).toEqual(['picked:a', 'picked:cut for later', 'picked:c']);
});

test.each([
  ['compress', 0],
  ['put image/jpeg', 0],
  ['put video/mp4', 0],
  ['put video/mp4', 14],
  ['sent', 0],
  ['sent', 14],
])(
  'an upload that ends with the app at "%s" goes on %i minutes later, once',
  async (step, minutes) => {
    const caption = `${step} ${minutes}`;
    const first = await startApp();
    const { reached } = holdAt(step);
    await publish(first, film('a', 'b'), caption);
    await reached;

    // Another account on the same phone must not see the job that is kept there.
    const stranger = await startApp('educatrice@ecole.test');
    await stranger.resumeMomentUploads(stranger.userId);
    expect(stranger.useMomentUpload.getState().job).toBeNull();

    const now = Date.now() + minutes * 60_000;
    // From here on the clock stands still at that later time; timers go on as usual.
    jest.spyOn(Date, 'now').mockReturnValue(now);
    const next = await startApp();
    await next.resumeMomentUploads(next.userId);
    await next.runUploads();
    // Two, whichever step was cut off: what had been sent is not sent again.
    expect(next.useMomentUpload.getState()).toMatchObject({ error: null, finished: { count: 2 } });
    expect(await published(caption)).toBe(2);
    expect(workFiles()).toEqual([]);
  },
);

test('who signs out takes the upload along, and finds it again', async () => {
  const app = await startApp();
  const { reached, goOn } = holdAt('put video/mp4');
  await publish(app, film('a', 'b'), 'back again');
  await reached;
  await app.signOut();
  expect(app.useMomentUpload.getState()).toMatchObject({ job: null, running: false });

  await app.signIn('enseignante@ecole.test', 'Ecole2027');
  // Not awaited, because the first run is still held. Both calls have to be made before `goOn`, or
  // there would be no overlap to test.
  const resumed = app.resumeMomentUploads(app.userId);
  // Before the first run has ended: the earlier clips are not written over.
  const another = publish(app, film('c'), 'too early');
  goOn();
  expect(await another).toBe(false);
  await resumed;
  await app.runUploads();
  expect(await published('back again')).toBe(2);
});

test('without a network it waits and says so, then sends the file again', async () => {
  const app = await startApp();
  const states: boolean[] = [];
  // The offline state passes, so it is gathered on the way; at the end there would be nothing left
  // to see.
  app.useMomentUpload.subscribe(({ offline }) => states.push(offline));
  mockStep = (name) => {
    if (name !== 'put video/mp4') return;
    mockStep = () => {};
    throw new Error('Network request failed');
  };
  await publish(app, film('a'), 'outage');
  await app.runUploads();
  expect(states).toContain(true);
  expect(app.useMomentUpload.getState()).toMatchObject({ offline: false, error: null });
  expect(await published('outage')).toBe(1);
});

// With the clock unchanged the refusal is final. Three hours forward or back, the upload is tried
// again and the video is published once.
test.each([
  [0, 'UPLOAD_FAILED'],
  [3, null],
  [-3, null],
])(
  'a video that is refused when the clock went %i hours on since its address came ends with the error %s',
  async (hours, expected) => {
    const app = await startApp();
    // Kept before the spy is set, so that the altered request still goes out.
    const send = global.fetch;
    mockStep = (name) => {
      if (name !== 'put video/mp4') return;
      mockStep = () => {};
      // The clock jumps inside the step, when the address has already been handed out.
      jest.spyOn(Date, 'now').mockReturnValue(Date.now() + hours * 3_600_000);
      // Not its own token: answered like one that has run out.
      jest
        .spyOn(global, 'fetch')
        .mockImplementationOnce((address, options) => send(`${address}x`, options));
    };
    await publish(app, film('a'), `slept ${hours}`);
    await app.runUploads();
    expect(app.useMomentUpload.getState().error).toBe(expected);
    expect(await published(`slept ${hours}`)).toBe(expected ? 0 : 1);
    await app.discardMomentUploads();
  },
);

test('who changed group meanwhile is left out, and the others get their Moments', async () => {
  const app = await startApp();
  const direction = await signedIn('directrice@ecole.test');
  mockStep = async (name) => {
    if (name !== 'compress') return;
    // Runs for both clips, but writing the same group again changes nothing.
    const class_id = '30000000-0000-4000-8000-000000000004';
    await direction.from('students').update({ class_id }).eq('id', MALAK).throwOnError();
  };
  await publish(app, film('a', 'b'), 'moved', [LINA, MALAK]);
  await app.runUploads();
  expect(app.useMomentUpload.getState()).toMatchObject({
    error: null,
    finished: { count: 2, children: 1 },
  });
  expect(await published('moved')).toBe(2);
  // This list is not emptied between tests, so exactly one message may have been shown up to here.
  expect(mockTold).toEqual([expect.stringContaining('Malak')]);

  // Malak is still in the other group. With nobody left to receive it, the clip ends in an error
  // instead of a message.
  await publish(app, film('c'), 'moved', [MALAK]);
  await app.runUploads();
  expect(app.useMomentUpload.getState()).toMatchObject({ error: 'BAD_STUDENTS', finished: null });
  await app.discardMomentUploads();
});

test('a clip that cannot be read holds up no other, and stays to be tried again', async () => {
  const app = await startApp();
  mockStep = (name) => {
    if (name !== 'compress') return;
    mockStep = () => {};
    throw new Error('No decoder');
  };
  await publish(app, film('a', 'b'), 'unreadable');
  await app.runUploads();
  const { error, job } = app.useMomentUpload.getState();
  // The first clip goes back to waiting while the second is through.
  expect([error, job!.items.map(({ status }) => status)]).toEqual([
    'COMPRESS_FAILED',
    ['pending', 'sent'],
  ]);
  // The step no longer fails, so a plain second run completes the job without sending "b" again.
  await app.runUploads();
  expect(app.useMomentUpload.getState()).toMatchObject({ error: null, finished: { count: 2 } });
  expect(await published('unreadable')).toBe(2);
});

test('what the backend refuses stays until it is given up, without a trace but the clips', async () => {
  const app = await startApp();
  const clips = film('a');
  await publish(app, clips, 'x'.repeat(501));
  await app.runUploads();
  expect(app.useMomentUpload.getState()).toMatchObject({ error: 'CAPTION_TOO_LONG' });
  await app.discardMomentUploads();
  // The picked film belongs to the person and stays; the files made for the job are gone.
  expect([...mockFiles.keys()]).toEqual(['picked:a']);
  // A new start shows that the job has left the phone's storage too, not just memory.
  const next = await startApp();
  await next.resumeMomentUploads(next.userId);
  expect(next.useMomentUpload.getState().job).toBeNull();
});
