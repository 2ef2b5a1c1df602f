import { config } from '../local/config.ts';
import type { Database } from '../local/database.ts';
import { restService } from '../local/rest/index.ts';
import { storageService } from '../local/storage/index.ts';
import type { ManySchools } from './manySchools.ts';
import type { LargeSchools } from './largeSchool.ts';
import { median } from './median.ts';
import { type Ask, dailyRequests, filesOf, lookUp } from './requests.ts';

const ROUNDS = 30;
const WARM_UP = 3;

/** Sends what the app asks to one of the databases, with the caller's rights, and answers the time taken. */
function timerOf(db: Database) {
  const rest = restService(db, { maxRows: config.maxRows });
  // Addresses are signed without the files.
  const storage = storageService(db, { key: 'bench', files: '' });
  return async ({ account, what, send }: Ask) => {
    globalThis.fetch = (input, init) => {
      const request = new Request(input, init);
      const service = request.url.includes('/storage/') ? storage : rest;
      return service(request, { role: 'authenticated', sub: account, session_id: account });
    };
    const start = performance.now();
    const { error } = await send();
    if (error !== null) throw new Error(`${what}: ${error}`);
    return performance.now() - start;
  };
}

/** Median times of several requests that are sent in turn. */
async function medians(...sends: (() => Promise<number>)[]) {
  const network = globalThis.fetch;
  const times = sends.map(() => [] as number[]);
  for (let round = 0; round < WARM_UP + ROUNDS; round++) {
    for (const [place, send] of sends.entries()) times[place]!.push(await send());
  }
  globalThis.fetch = network;
  return times.map((taken) => median(taken.slice(WARM_UP)));
}

/** Each request on five years of rows, against one month of rows and against a look-up by key. */
export async function measureBackend({ long, short, last }: LargeSchools) {
  const onLong = timerOf(long);
  const onShort = timerOf(short);
  const rows = [];
  for (const ask of dailyRequests(last)) {
    const [years = 0, one = 0, key = 0] = await medians(
      () => onLong(ask),
      () => onShort(ask),
      () => onLong(lookUp(ask.account)),
    );
    rows.push({
      request: `${ask.who}: ${ask.what}`,
      'to one month': (years / one).toFixed(2),
      'to a look-up': (years / key).toFixed(2),
    });
  }
  return rows;
}

/** Each request of one school among a hundred, against the same school alone. */
export async function measureNeighbours({ many, one, days }: ManySchools) {
  const amongMany = timerOf(many);
  const alone = timerOf(one);
  const rows = [];
  for (const ask of [...dailyRequests(days[0]!), ...filesOf(days)]) {
    const [hundred = 0, single = 0] = await medians(
      () => amongMany(ask),
      () => alone(ask),
    );
    rows.push({
      request: `${ask.who}: ${ask.what}`,
      'among a hundred schools': (hundred / single).toFixed(2),
    });
  }
  await one.close();
  return rows;
}
