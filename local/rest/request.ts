/*
 * Holds the shape of a request and its answer as they pass between the service and the operations,
 * and turns headers and bodies into those values. The header readers take null for a missing
 * header and fall back to defaults. Preferences and media types outside the known lists are
 * refused, while an unreadable range is ignored. The remaining helpers check results and JSON.
 */
import type { Transaction } from '../database.ts';
import { Refusal } from './refusal.ts';
import type { Schema } from './schema.ts';

/**
 * Serves both as the list checked at run time and as the source of the `Preferences` type, so the
 * two stay in step.
 */
const preferences = {
  return: ['minimal', 'headers-only', 'representation'],
  count: ['exact', 'planned', 'estimated'],
  resolution: ['merge-duplicates', 'ignore-duplicates'],
  missing: ['default', 'null'],
  handling: ['strict', 'lenient'],
} as const;
type Preferences = { [key in keyof typeof preferences]?: (typeof preferences)[key][number] } & {
  maxAffected?: number;
};

/** One request, read as far as its method allows, and the transaction that answers it. */
export type Ask = {
  method: string;
  parameters: [key: string, value: string][];
  body: string;
  prefer: Preferences;
  /** One object is wanted, not a list. */
  single: boolean;
  withoutNulls: boolean;
  schema: Schema;
  maxRows: number;
  tx: Transaction;
};

export type Answer = {
  status: number;
  /** JSON, or null for an answer without a body. */
  body: string | null;
  rows: number;
  /**
   * Left out when the answer is no page; the `content-range` header then shows `*`.
   */
  offset?: number;
  total?: number | null;
  location?: string;
};

export function readPreferences(header: string | null): Preferences {
  const read: Preferences = {};
  const unknown: string[] = [];
  const values = new Map<string, readonly string[]>(Object.entries(preferences));
  // A repeated preference overwrites the earlier one, and empty parts between commas are skipped.
  for (const preference of header?.split(',').map((part) => part.trim()) ?? []) {
    const [name = '', value = ''] = preference.split('=');
    // A known name with an unlisted value, such as `count=some`, is reported like an unknown name.
    if (values.get(name)?.includes(value)) Object.assign(read, { [name]: value });
    else if (name === 'max-affected' && /^\d+$/.test(value)) read.maxAffected = Number(value);
    else if (preference) unknown.push(preference);
  }
  if (unknown.length) {
    throw new Refusal(
      400,
      'PGRST122',
      'Invalid preferences given with handling=strict',
      `Invalid preferences: ${unknown.join(', ')}`,
    );
  }
  return read;
}

export function readAccept(header: string | null): Pick<Ask, 'single' | 'withoutNulls'> {
  const [type = '', ...options] = (header ?? '*/*').split(/[;,]/).map((part) => part.trim());
  const single =
    type === 'application/vnd.pgrst.object+json' || type === 'application/vnd.pgrst.object';
  const list = ['*/*', 'application/json', 'application/vnd.pgrst.array+json'];
  if (!single && !list.includes(type)) {
    throw new Refusal(406, 'PGRST107', `None of these media types are available: ${header}`);
  }
  return { single, withoutNulls: options.includes('nulls=stripped') };
}

export function checkSingle({ single }: Ask, rows: number) {
  // No rows are refused just as several are.
  if (!single || rows === 1) return;
  throw new Refusal(
    406,
    'PGRST116',
    'Cannot coerce the result to a single JSON object',
    `The result contains ${rows} rows`,
  );
}

/** A `Range: 0-9` header says the same as `offset` and `limit`, which go before it. */
export function rangeParameters(header: string | null, { searchParams }: URL): Ask['parameters'] {
  const [, first, last] = /^(?:items=)?(\d+)-(\d*)$/.exec(header ?? '') ?? [];
  if (first === undefined || searchParams.has('offset') || searchParams.has('limit')) return [];
  const offset: [string, string] = ['offset', first];
  // Both ends are included, so `0-9` becomes offset 0 and limit 10, and `10-` sets only an offset.
  // A backward range such as `9-5` gives limit -3, which `readQuery` refuses.
  return last ? [offset, ['limit', String(Number(last) - Number(first) + 1)]] : [offset];
}

export const invalidJson = () => new Refusal(400, 'PGRST102', 'Empty or invalid json');

export function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    throw invalidJson();
  }
}

/**
 * Arrays and null also have the type `object`, so both are ruled out by hand.
 */
export const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
