/*
 * Tests the link cache, deletion and the error codes, with the client and `fetch` replaced. Each
 * request body is recorded in `asked`, so the tests judge the cache by what is requested, not by
 * looking inside it. Cache, record and answers are reset before each test, and a fake clock lets
 * entries age at once.
 */
import { momentErrorCode } from './momentErrors';
import { deleteMoment, fetchMomentLinks, resetMomentsCache } from './moments';

/**
 * Jest moves `jest.mock` above the imports, and its factory may only use outer names that begin
 * with `mock`.
 */
const mockSession = { data: { session: { access_token: 'token' } }, error: null };
jest.mock('./client', () => ({
  supabaseUrl: 'http://backend',
  supabaseAnonKey: 'key',
  // Hands the request function back unchanged, so the replaced `fetch` is what gets called.
  renewing: (request: typeof fetch) => request,
  supabase: { auth: { getSession: async () => mockSession } },
}));

type Body = { action: string; ids: string[]; kind: string };
/** The requests as they arrived; an answer that is no success ends the list. */
const asked: Body[] = [];
let refuse: (body: Body) => boolean;

beforeEach(() => {
  resetMomentsCache();
  asked.length = 0;
  refuse = () => false;
  jest.useFakeTimers();
  global.fetch = jest.fn(async (_url, options) => {
    const body: Body = JSON.parse(String(options?.body));
    asked.push(body);
    if (refuse(body)) return Response.json({ error: 'NOT_FOUND: gone' }, { status: 404 });
    // A picture request brings no video address, so asking for the video later needs a new
    // request.
    const video = body.kind === 'thumb' ? null : 'video';
    return Response.json({
      items: body.ids?.map((id) => ({ id, thumbUrl: 'thumb', videoUrl: video })),
    });
  });
});
afterEach(() => jest.useRealTimers());

const ids = (count: number) => Array.from({ length: count }, (_, index) => `m${index}`);
const sizes = () => asked.map((body) => body.ids.length);

test('addresses are asked for a hundred at a time, and not again for fifty minutes', async () => {
  expect(Object.keys((await fetchMomentLinks(ids(250), 'thumb')).data!)).toHaveLength(250);
  expect(sizes()).toEqual([100, 100, 50]);
  await fetchMomentLinks(ids(250), 'thumb');
  expect(asked).toHaveLength(3);

  // A video asked for later joins the picture, and both age together.
  jest.advanceTimersByTime(40 * 60_000);
  // The fourth request: the cached picture is still fresh, but it has no video beside it.
  expect((await fetchMomentLinks(['m0'], 'video')).data).toEqual({
    m0: { videoUrl: 'video', thumbUrl: 'thumb' },
  });
  // Fifty minutes after the first request. Had the video restarted the age, the entry would be ten
  // minutes old and no fifth request would follow.
  jest.advanceTimersByTime(10 * 60_000);
  await fetchMomentLinks(['m0'], 'video');
  expect(asked).toHaveLength(5);
});

test('what arrived before a failure is kept, what is deleted or another person’s is not', async () => {
  refuse = (body) => body.ids?.includes('m100');
  // The first hundred, m0 to m99, had arrived; the second batch holds m100 and is refused, so the
  // call as a whole fails.
  expect(await fetchMomentLinks(ids(150))).toEqual({ data: null, error: 'NOT_FOUND' });
  refuse = () => false;
  await fetchMomentLinks(ids(150));
  // The repeat asks for the fifty that failed and takes the hundred from the cache.
  expect(sizes()).toEqual([100, 50, 50]);

  await deleteMoment('m0');
  await fetchMomentLinks(['m0', 'm1']);
  // m1 is still cached; m0 was forgotten when it was deleted.
  expect(asked.at(-1)!.ids).toEqual(['m0']);

  const underWay = fetchMomentLinks(['late']);
  // The reset happens while the answer is on its way. It must not land in the new cache, so the
  // second call has to ask again.
  resetMomentsCache();
  await underWay;
  await fetchMomentLinks(['late']);
  expect(asked.filter((body) => body.ids?.includes('late'))).toHaveLength(2);
});

test.each([
  ['UNAUTHENTICATED: RATE_LIMIT', 'SESSION_EXPIRED'],
  ['RATE_LIMIT: Trop de Moments', 'RATE_LIMIT'],
  ['CAPTION_TOO_LONG: La légende est trop longue', 'CAPTION_TOO_LONG'],
  ['Network request failed', 'NETWORK'],
  ['', 'SERVER_ERROR'],
])('"%s" is %s', (message, code) => {
  expect(momentErrorCode(message)).toBe(code);
});
