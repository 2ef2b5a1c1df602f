/*
 * Signs and reads JSON web tokens with HMAC-SHA256. `sign` joins header, payload and signature
 * with dots; `read` computes the signature again and only then looks at the payload.
 */
import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';

export type Payload = Record<string, unknown> & { exp: number };

const encode = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url');
const signature = (text: string, key: string) => createHmac('sha256', key).update(text).digest();
const header = encode({ alg: 'HS256', typ: 'JWT' });

export const randomToken = () => randomBytes(24).toString('base64url');

/**
 * Whole seconds, the unit of `exp`.
 */
export const now = () => Math.floor(Date.now() / 1000);

export function sign(payload: Payload, key: string) {
  const text = `${header}.${encode(payload)}`;
  return `${text}.${signature(text, key).toString('base64url')}`;
}

/** What a token of this key says, or why it is refused. */
export function read(token: string, key: string): Payload | 'invalid' | 'expired' {
  const [head, body, mark] = token.split('.');
  const given = Buffer.from(mark ?? '', 'base64url');
  const right = signature(`${head}.${body}`, key);
  // The header must be the very one written here, so no other algorithm gets in. Lengths are
  // compared first because `timingSafeEqual` throws when they differ.
  if (head !== header || given.length !== right.length || !timingSafeEqual(given, right)) {
    return 'invalid';
  }
  const payload = JSON.parse(Buffer.from(body ?? '', 'base64url').toString()) as Payload;
  // A token whose `exp` equals the current second has already expired.
  return payload.exp > now() ? payload : 'expired';
}
