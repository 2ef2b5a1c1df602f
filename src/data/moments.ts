/*
 * Reads, publishes, marks and deletes short videos, called Moments. Plain data comes from database
 * procedures through `asked`; signed addresses, publishing and deletion go through `call` to a
 * server function. Both turn errors into the codes of `momentErrors`. Publishing takes three steps
 * in this order: `reserveMoment` gives an id and two upload addresses, the caller sends the files
 * there, and `finalizeMoment` makes the Moment public. Settings and links are kept in a shared
 * `cache`, which must be reset when another person takes over.
 */
import { HIDDEN_STUDENT_STATUSES } from './classes';
import { renewing, supabase, supabaseAnonKey, supabaseUrl } from './client';
import { given, momentErrorCode, type MomentResult, refused } from './momentErrors';

/** A short video for the parents of some children. */
export type Moment = {
  id: string;
  /** All in one format, so that they sort as texts; also where the next page begins. */
  ready_at: string;
  expires_at: string;
  duration_ms: number;
  width: number;
  height: number;
  caption: string | null;
  seen: boolean;
  saved: boolean;
  author_name: string | null;
  /** Null for those who may not know. */
  children_count: number | null;
  children_names: string[] | null;
  can_delete: boolean;
};

/**
 * Five percent of margin, so nearly square videos do not count: 1040 by 1000 is no landscape, 1060
 * by 1000 is.
 */
export const isLandscape = ({ width, height }: Moment) => width > height * 1.05;

export type MomentSettings = {
  enabled: boolean;
  max_seconds: number;
  max_clips: number;
  retention_days: number;
  max_mb: number;
};

type MomentCount = {
  unseen: number;
  total: number;
  latestAt: string | null;
  latestUnseenAt: string | null;
};
/** By child. */
export type MomentCounts = Readonly<Record<string, MomentCount>>;

export type MomentLinks = { videoUrl: string | null; thumbUrl: string | null };
export type MomentViewers = { count: number; names: string[] };

export const MAX_MOMENT_CHILDREN = 100;

type Answer = PromiseLike<{ data: unknown; error: { message: string } | null }>;

/**
 * `T` is a cast and not a check. A procedure may answer null, so callers that have to deal with it
 * say so in `T`.
 */
async function asked<T>(request: Answer): Promise<MomentResult<T>> {
  const { data, error } = await request;
  return error ? refused(momentErrorCode(error.message)) : given(data as T);
}

/**
 * The usual limit of `call`; reserving and finalizing get the longer one below.
 */
const ANSWER_MS = 15_000;
const PUBLISH_MS = 60_000;

/** The server function, for as long as a slow connection needs. */
async function call<T>(
  action: 'urls' | 'delete' | 'create' | 'finalize',
  fields: object,
  limit = ANSWER_MS,
): Promise<MomentResult<T>> {
  const controller = new AbortController();
  // Runs from before the session is read, so that time counts too. If it ends early, the request
  // starts with an aborted signal and fails at once.
  const timer = setTimeout(() => controller.abort(), limit);
  try {
    const { data } = await supabase.auth.getSession();
    // Without a session nothing is sent.
    if (!data.session) return refused('SESSION_EXPIRED');
    const reply = await renewing(fetch)(`${supabaseUrl}/functions/v1/moments`, {
      method: 'POST',
      headers: {
        'Content-Type': 'application/json',
        Authorization: `Bearer ${data.session.access_token}`,
        apikey: supabaseAnonKey,
      },
      body: JSON.stringify({ action, ...fields }),
      signal: controller.signal,
    });
    // A body that is not JSON, such as a gateway's error page, becomes null instead of throwing.
    const answer = await reply.json().catch(() => null);
    if (reply.ok) return given(answer);
    // A failure without an `error` in its body did not come from the function in its usual form
    // and counts as a network problem.
    return refused(answer?.error ? momentErrorCode(answer.error) : 'NETWORK');
  } catch {
    // No connection and a limit that ran out both end here, as `fetch` rejects in either case.
    return refused('NETWORK');
  } finally {
    // Also runs after the early returns; otherwise the timer would stay behind until its time is
    // up.
    clearTimeout(timer);
  }
}

/**
 * Five minutes.
 */
const SETTINGS_MS = 300_000;
/**
 * Fifty minutes. It must stay below the lifetime of the signed addresses, or the cache would hand
 * out dead ones.
 */
const LINKS_MS = 3_000_000;

/**
 * `at` is when the request began, not when its answer came, so the time on the way counts towards
 * the age.
 */
type Cached<T> = { at: number; value: T };
/**
 * The settings are kept as a promise, so calls that come while a request is under way share its
 * answer.
 */
const emptyCache = () => ({
  settings: null as Cached<Promise<MomentResult<MomentSettings>>> | null,
  links: new Map<string, Cached<MomentLinks>>(),
});

/**
 * Replaced as a whole and never emptied: a function that waits keeps its own reference to the
 * cache it began with.
 */
let cache = emptyCache();

/** Answers that are still under way end up in the cache that they left with. */
export const resetMomentsCache = () => {
  cache = emptyCache();
};

/**
 * Stand in for fields that the answer lacks. The answer is spread after them, so its own values
 * win.
 */
const DEFAULTS = { max_seconds: 30, max_clips: 5, retention_days: 30 };

async function readSettings(): Promise<MomentResult<MomentSettings>> {
  const answer = await asked<MomentSettings | null>(supabase.rpc('rpc_moment_settings'));
  if (answer.error !== null) return answer;
  // Success with no settings in it is treated as a failure, since there is nothing to show.
  return answer.data ? given({ ...DEFAULTS, ...answer.data }) : refused('SERVER_ERROR');
}

export async function fetchMomentSettings(force = false): Promise<MomentResult<MomentSettings>> {
  // Held across the wait below, so a reset in between does not let this call touch the new cache.
  const mine = cache;
  if (force || !mine.settings || Date.now() - mine.settings.at >= SETTINGS_MS) {
    // Stored before the wait: a second call a moment later finds this entry and sends nothing.
    mine.settings = { at: Date.now(), value: readSettings() };
  }
  const latest = mine.settings;
  const answer = await latest.value;
  // A failure is not kept for five minutes; the next call tries again. The comparison protects a
  // newer request that a forced call put here meanwhile.
  if (answer.error !== null && mine.settings === latest) mine.settings = null;
  return answer;
}

/** Of the given children, or of all that the person sees. */
export async function fetchMomentCounts(
  studentIds: readonly string[] = [],
): Promise<MomentResult<MomentCounts>> {
  type Row = {
    student_id: string;
    unseen: number;
    total: number;
    latest_at?: string | null;
    latest_unseen_at?: string | null;
  };
  // An empty list leaves the argument out, which asks for all children and not for none.
  const whose = studentIds.length > 0 ? { p_student_ids: [...studentIds] } : {};
  let rows = await asked<Row[] | null>(supabase.rpc('rpc_moments_counts_v2', whose));
  // Tried after any failure of the first procedure, and its own error is then the one told. Rows
  // without the two dates get null for them.
  if (rows.error !== null) rows = await asked(supabase.rpc('rpc_moments_counts', whose));
  if (rows.error !== null) return rows;
  return given(
    Object.fromEntries(
      (rows.data ?? []).map(({ student_id, unseen, total, latest_at, latest_unseen_at }) => [
        student_id,
        { unseen, total, latestAt: latest_at ?? null, latestUnseenAt: latest_unseen_at ?? null },
      ]),
    ),
  );
}

/**
 * A null list becomes an empty one, so callers need not tell the two apart.
 */
const listed = async (request: Answer): Promise<MomentResult<Moment[]>> => {
  const answer = await asked<Moment[] | null>(request);
  return answer.error === null ? given(answer.data ?? []) : answer;
};

/** The newest first, those before `before` alone. */
export const fetchMoments = (studentId: string, before?: string, limit = 60) =>
  listed(
    supabase.rpc('rpc_moments_list', {
      p_student_id: studentId,
      p_before: before,
      p_limit: limit,
    }),
  );

export const fetchMomentsSince = (since: string, limit = 100) =>
  listed(supabase.rpc('rpc_moments_since', { p_since: since, p_limit: limit }));

const LINKS_AT_ONCE = 100;

/** Signed addresses by Moment, asked for together; the backend leaves out what it does not know. */
export async function fetchMomentLinks(
  ids: readonly string[],
  kind: 'thumb' | 'video' | 'both' = 'both',
): Promise<MomentResult<Readonly<Record<string, MomentLinks>>>> {
  // Taken before the first wait, like `mine` above: late answers go to the cache that was current
  // at the start.
  const { links } = cache;
  // Read once, so all batches of one call get the same age, even if the last arrives much later.
  const now = Date.now();
  const fresh = (id: string) => {
    const entry = links.get(id);
    // At exactly fifty minutes an entry is already old.
    return entry && now - entry.at < LINKS_MS ? entry : undefined;
  };
  // A picture alone is enough for 'thumb', but neither for 'video' nor for 'both'; those ask
  // again.
  const enough = (found: MomentLinks) =>
    (kind === 'thumb' || found.videoUrl !== null) && (kind === 'video' || found.thumbUrl !== null);

  const found: Record<string, MomentLinks> = {};
  const missing: string[] = [];
  for (const id of ids) {
    const entry = fresh(id);
    if (entry && enough(entry.value)) found[id] = entry.value;
    else missing.push(id);
  }
  // One batch after the other: 250 missing ids make requests of 100, 100 and 50.
  for (let from = 0; from < missing.length; from += LINKS_AT_ONCE) {
    const answer = await call<{ items: ({ id: string } & Partial<MomentLinks>)[] }>('urls', {
      ids: missing.slice(from, from + LINKS_AT_ONCE),
      kind,
    });
    // The call fails as a whole, but batches that arrived before are in the cache, so a repeat
    // asks for the rest alone.
    if (answer.error !== null) return answer;
    for (const { id, videoUrl, thumbUrl } of answer.data.items) {
      // Looked up again, since another call may have filled the entry during the wait.
      const known = fresh(id);
      // What this answer lacks is taken from the cache, so asking for a video does not lose the
      // picture already known.
      const value = {
        videoUrl: videoUrl ?? known?.value.videoUrl ?? null,
        thumbUrl: thumbUrl ?? known?.value.thumbUrl ?? null,
      };
      // A merged entry keeps the older time, because its older address runs out first. A picture
      // from minute 0 and a video from minute 40 are both asked for again from minute 50.
      links.set(id, { at: known?.at ?? now, value });
      found[id] = value;
    }
  }
  // An id that the backend did not answer has no key here, so callers must expect gaps.
  return given(found);
}

/** A failure is not told: the Moment stays new. */
export async function markMomentsViewed(ids: readonly string[]): Promise<void> {
  // The `await` is what sends the request: an unawaited builder does nothing. An empty list sends
  // none.
  if (ids.length > 0) await supabase.rpc('rpc_moment_mark_viewed', { p_ids: [...ids] });
}

/** Answers how many were marked. */
export async function setMomentsSaved(
  ids: readonly string[],
  saved: boolean,
): Promise<MomentResult<number>> {
  const answer = await asked(
    supabase.rpc('rpc_moment_set_saved', { p_ids: [...ids], p_saved: saved }),
  );
  // A null answer counts as none marked.
  return answer.error === null ? given(Number(answer.data ?? 0)) : answer;
}

export const fetchMomentViewers = (id: string) =>
  asked<MomentViewers>(supabase.rpc('rpc_moment_viewers', { p_id: id }));

export async function deleteMoment(id: string): Promise<MomentResult<true>> {
  const { links } = cache;
  const answer = await call('delete', { id });
  // Gone already, it counts as deleted: an answer got lost, or the direction was faster.
  if (answer.error !== null && answer.error !== 'NOT_FOUND') return answer;
  // Otherwise the cache would go on handing out the addresses of a deleted Moment until they grow
  // old. After another failure the Moment may still exist, and its links stay.
  links.delete(id);
  return given(true);
}

/** Whether the backend answers at all, whatever it says. */
export async function serverReachable(): Promise<boolean> {
  const controller = new AbortController();
  const timer = setTimeout(() => controller.abort(), ANSWER_MS);
  try {
    const headers = { apikey: supabaseAnonKey };
    // The status is not looked at: `fetch` also resolves for a 500, and rejects when no reply
    // comes or the limit runs out. No session is needed.
    await fetch(`${supabaseUrl}/auth/v1/health`, { headers, signal: controller.signal });
    return true;
  } catch {
    return false;
  } finally {
    clearTimeout(timer);
  }
}

export type MomentReservation = {
  id: string;
  /**
   * Unlike the field of this name in `MomentLinks`, this address takes the file and does not play
   * it.
   */
  videoUrl: string;
  thumbUrl: string;
  /** By the phone's clock. */
  reservedAt: number;
};

/** Those of the children who are no longer among the person's own. */
export async function fetchMovedChildren(
  ids: readonly string[],
): Promise<MomentResult<{ id: string; first_name: string; last_name: string }[]>> {
  // A child whose status is a hidden one is not found here either, and so counts as moved.
  const own = await asked<{ id: string }[]>(
    supabase
      .rpc('students_for_me')
      .select('id')
      .in('id', [...ids])
      .not('status', 'in', HIDDEN_STUDENT_STATUSES),
  );
  if (own.error !== null) return own;
  // Of a, b and c, if a and c are found, b has moved.
  const moved = ids.filter((id) => own.data.every((child) => child.id !== id));
  // Names come from the table, because the procedure above did not list these children.
  return asked(supabase.from('students').select('id, first_name, last_name').in('id', moved));
}

type NewMoment = {
  studentIds: readonly string[];
  caption: string | null;
  /**
   * May be a fraction, like width and height; `reserveMoment` rounds all three before sending.
   */
  durationMs: number;
  width: number;
  height: number;
  videoBytes: number;
  thumbBytes: number;
};

/** Asks for a new Moment and for the addresses that take its two files. */
export async function reserveMoment({
  durationMs,
  width,
  height,
  ...moment
}: NewMoment): Promise<MomentResult<MomentReservation>> {
  type Reserved = { id: string; video: { url: string }; thumb: { url: string } };
  // `moment` holds the remaining fields, sent as given. A length of 12345.6 ms goes out as 12346.
  const answer = await call<Reserved>(
    'create',
    {
      ...moment,
      durationMs: Math.round(durationMs),
      width: Math.round(width),
      height: Math.round(height),
    },
    PUBLISH_MS,
  );
  if (answer.error !== null) return answer;
  const { id, video, thumb } = answer.data;
  // The time is taken once the answer is here, so it lies a little after the backend made the
  // reservation.
  return given({ id, videoUrl: video.url, thumbUrl: thumb.url, reservedAt: Date.now() });
}

/** Publishes a Moment whose files have arrived, as often as it is repeated. */
export const finalizeMoment = (id: string) => call('finalize', { id }, PUBLISH_MS);
