/** What the interface answers in place of data. */
export class Refusal extends Error {
  readonly status: number;
  readonly code: string;
  readonly details: unknown;
  readonly hint: string | null;

  constructor(
    status: number,
    code: string,
    message: string,
    details: unknown = null,
    hint: string | null = null,
  ) {
    super(message);
    this.status = status;
    this.code = code;
    this.details = details;
    this.hint = hint;
  }
}

const statuses: [state: RegExp, status: number][] = [
  [/^(23503|23505)$/, 409],
  [/^25006$/, 405],
  [/^(42883|42P01)$/, 404],
  [/^(08|53)/, 503],
  [/^(0L|0P|28)/, 403],
  [/^(42P17|09|25|2D|38|39|3B|40|54|55|57|58|F0|HV|P0(?!001)|XX)/, 500],
];

function statusOf(state: string, signedIn: boolean) {
  if (state === '42501') return signedIn ? 403 : 401;
  // A procedure chooses its own status by raising, for example, PT409.
  if (/^PT[45]\d\d$/.test(state)) return Number(state.slice(2));
  return statuses.find(([states]) => states.test(state))?.[1] ?? 400;
}

/** The published form of an error, whether ours or the database's; no other error shows its text. */
export function refusalOf(error: unknown, signedIn: boolean): Refusal {
  if (error instanceof Refusal) return error;
  const { code = '', message = '', detail, hint } = error as Record<string, string | undefined>;
  if (/^[0-9A-Z]{5}$/.test(code)) {
    return new Refusal(statusOf(code, signedIn), code, message, detail ?? null, hint ?? null);
  }
  console.error(error);
  return new Refusal(500, 'PGRSTX00', 'Internal error');
}
