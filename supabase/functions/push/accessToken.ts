/** The key file of the phone platform's push service, as its console gives it. */
export type ServiceAccount = {
  project_id: string;
  client_email: string;
  private_key: string;
  token_uri: string;
};

/**
 * The base64 that a JWT uses: two signs are swapped and the padding is dropped.
 */
const base64url = (bytes: Uint8Array) =>
  btoa(String.fromCharCode(...bytes))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replace(/=+$/, '');
const encoded = (value: object) => base64url(new TextEncoder().encode(JSON.stringify(value)));

async function signedRequest(account: ServiceAccount) {
  const now = Math.floor(Date.now() / 1000);
  const claims = {
    iss: account.client_email,
    scope: 'https://www.googleapis.com/auth/firebase.messaging',
    aud: account.token_uri,
    iat: now,
    exp: now + 3600,
  };
  // The signature covers header and claims exactly as encoded here, so this same string has to be
  // sent.
  const content = `${encoded({ alg: 'RS256', typ: 'JWT' })}.${encoded(claims)}`;
  // Removes the BEGIN and END lines and all line breaks; `atob` then gives one character for each
  // byte.
  const der = atob(account.private_key.replace(/-----[A-Z ]+-----|\s/g, ''));
  const key = await crypto.subtle.importKey(
    'pkcs8',
    Uint8Array.from(der, (sign) => sign.charCodeAt(0)),
    { name: 'RSASSA-PKCS1-v1_5', hash: 'SHA-256' },
    false,
    ['sign'],
  );
  const signature = await crypto.subtle.sign(
    'RSASSA-PKCS1-v1_5',
    key,
    new TextEncoder().encode(content),
  );
  return `${content}.${base64url(new Uint8Array(signature))}`;
}

/**
 * Shared by all calls in a running instance and not tied to an account, so they have to bring the
 * same one.
 */
let current = { token: '', until: 0 };

/** Signs the server in; one sign-in serves the hundreds of notices of an announcement. */
export async function accessToken(account: ServiceAccount): Promise<string> {
  if (Date.now() < current.until) return current.token;
  const reply = await fetch(account.token_uri, {
    method: 'POST',
    body: new URLSearchParams({
      grant_type: 'urn:ietf:params:oauth:grant-type:jwt-bearer',
      assertion: await signedRequest(account),
    }),
  });
  if (!reply.ok) throw new Error(`push sign-in: ${reply.status}`);
  const { access_token: token, expires_in: seconds } = (await reply.json()) as {
    access_token: string;
    expires_in: number;
  };
  // Stops a minute early, so that no token is handed out just before it expires: 3600 seconds are
  // used for 3540. A refused sign-in throws before this and stores nothing.
  current = { token, until: Date.now() + (seconds - 60) * 1000 };
  return token;
}
