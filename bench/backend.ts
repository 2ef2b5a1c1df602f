import { config } from '../local/config.ts';
import type { Database } from '../local/database.ts';
import { restService } from '../local/rest/index.ts';
import type { LargeSchools } from './largeSchool.ts';
import { median } from './median.ts';
import { type Ask, dailyRequests, lookUp } from './requests.ts';

const ROUNDS = 30;
const WARM_UP = 3;

/** Sends what the app asks to one of the databases, with the caller's rights, and answers the time taken. */
function timerOf(db: Database) {
  const rest = restService(db, { maxRows: config.maxRows });
  return async ({ account, what, send }: Ask) => {
    globalThis.fetch = (input, init) =>
      rest(new Request(input, init), { role: 'authenticated', sub: account });
    const start = performance.now();
    const { error } = await send();
    if (error !== null) throw new Error(`${what}: ${error}`);
    return performance.now() - start;
  };
}

/** Each request on five years of rows, against one month of rows and against a look-up by key. */
export async function measureBackend({ long, short, last }: LargeSchools) {
  const network = globalThis.fetch;
  const onLong = timerOf(long);
  const onShort = timerOf(short);

  const rows = [];
  for (const ask of dailyRequests(last)) {
    const times: [long: number, short: number, key: number][] = [];
    for (let round = 0; round < WARM_UP + ROUNDS; round++) {
      times.push([await onLong(ask), await onShort(ask), await onLong(lookUp(ask.account))]);
    }
    const [years = 0, one = 0, key = 0] = [0, 1, 2].map((column) =>
      median(times.slice(WARM_UP).map((row) => row[column]!)),
    );
    rows.push({
      request: `${ask.who}: ${ask.what}`,
      'to one month': (years / one).toFixed(2),
      'to a look-up': (years / key).toFixed(2),
    });
  }
  globalThis.fetch = network;
  return rows;
}
