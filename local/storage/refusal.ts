export class Refusal extends Error {
  /** Told in the answer's body; the answer itself is always a 400. */
  readonly status: string;
  readonly code: string;
  readonly title: string;

  constructor(status: string, code: string, title: string, message: string) {
    super(message);
    this.status = status;
    this.code = code;
    this.title = title;
  }
}

export const noObject = () => new Refusal('404', 'NoSuchKey', 'not_found', 'Object not found');
export const noBucket = () =>
  new Refusal('404', 'NoSuchBucket', 'Bucket not found', 'Bucket not found');

/** What a failure says to the client; nothing for one that is the platform's own. */
export function refusalOf(error: unknown) {
  if (error instanceof Refusal) return error;
  const { code, message } = error as { code?: string; message: string };
  if (code === '42501') return new Refusal('403', 'AccessDenied', 'Unauthorized', message);
  if (code === '23505') {
    return new Refusal('409', 'ResourceAlreadyExists', 'Duplicate', 'The resource already exists');
  }
  return undefined;
}
