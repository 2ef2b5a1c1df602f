/** What every data function answers. `error` is the backend's message whole: `errorText` words it. */
export type Result<T, E = string> = { data: T; error: null } | { data: null; error: E };

/** The rows or the record that a data function answers when all goes well. */
export type Answered<F extends (...args: any[]) => Promise<Result<unknown>>> = NonNullable<
  Awaited<ReturnType<F>>['data']
>;

type Message = { message: string };
type Answer = PromiseLike<{ data: unknown; error: Message | null }>;
type DataOf<A extends Answer> = Extract<Awaited<A>, { error: null }>['data'];

export const ok = <T>(data: T): Result<T> => ({ data, error: null });
export const failed = (error: string): Result<never> => ({ data: null, error });

const DEADLOCK = '40P01';

/**
 * Two writes that wait for each other: the database gives one up, whole, so it can be sent again.
 * To wait for a request once more sends it once more.
 */
async function answerOf<T extends { error: (Message & { code?: string }) | null }>(
  request: PromiseLike<T>,
): Promise<T> {
  const answer = await request;
  return answer.error?.code === DEADLOCK ? request : answer;
}

export async function wrap<A extends Answer>(request: A): Promise<Result<DataOf<A>>> {
  const { data, error } = await answerOf(request);
  return error ? failed(error.message) : ok(data as DataOf<A>);
}

/** For writes and procedures whose answer is of no use. */
export async function done(request: PromiseLike<{ error: Message | null }>): Promise<Result<null>> {
  const { error } = await answerOf(request);
  return error ? failed(error.message) : ok(null);
}

/** For procedures that answer one record, whose fields the database does not tell. */
export const record = <T>(request: Answer) => wrap(request) as Promise<Result<T>>;

type Parameters<T> = { [K in keyof T & string as `p_${K}`]: Exclude<T[K], null> };

/** Procedures name their arguments like the fields, behind a "p_". */
export const parameters = <T extends object>(fields: T) =>
  Object.fromEntries(
    Object.entries(fields).map(([name, value]) => [`p_${name}`, value]),
  ) as Parameters<T>;

/** For functions that throw instead of answering a result. */
export async function orThrow<T>(request: Promise<Result<T>>): Promise<T> {
  const { data, error } = await request;
  if (error !== null) throw new Error(error);
  return data as T;
}

export const caught = <T>(request: Promise<T>): Promise<Result<T>> =>
  request.then(ok, (reason: Error) => failed(reason.message));

export async function mapped<T, U>(
  request: Promise<Result<T>>,
  map: (data: T) => U,
): Promise<Result<U>> {
  const result = await request;
  return result.error === null ? ok(map(result.data)) : result;
}

/**
 * A change that row rules filter out is no error to the backend: such a write asks for the row back
 * and fails when there is none.
 */
export async function changed<A extends Answer>(
  request: A,
): Promise<Result<DataOf<A> extends (infer Row)[] ? Row : never>> {
  const { data, error } = await answerOf(request);
  if (error) return failed(error.message);
  const [row] = data as never[];
  return row === undefined ? failed('NOT_CHANGED: Aucune modification enregistrée') : ok(row);
}

type Counted = PromiseLike<{ count: number | null; error: Message | null }>;

export async function counted(request: Counted): Promise<Result<number>> {
  const { count, error } = await request;
  return error ? failed(error.message || 'COUNT_FAILED: Lecture impossible') : ok(count ?? 0);
}

const PAGE = 1000;

type Page<T> = PromiseLike<{
  data: T[] | null;
  count: number | null;
  error: Message | null;
}>;

/**
 * The backend cuts every list at 1000 rows without a word. The first page tells how many there are
 * (`count: 'exact'`), the others go out side by side. The order must end in a unique column.
 */
export async function allPages<T>(
  page: (from: number, to: number) => Page<T>,
): Promise<Result<T[]>> {
  const first = await page(0, PAGE - 1);
  if (first.error) return failed(first.error.message);
  const starts = [];
  for (let from = PAGE; from < (first.count ?? 0); from += PAGE) starts.push(from);
  const rest = await Promise.all(starts.map((from) => page(from, from + PAGE - 1)));
  const broken = rest.find(({ error }) => error);
  if (broken?.error) return failed(broken.error.message);
  return ok([first, ...rest].flatMap(({ data }) => data ?? []));
}
