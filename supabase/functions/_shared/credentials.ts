/*
 * Makes a first password for a new account and mails it in one letter, in French and then in
 * Arabic. Sending does not throw: its answer tells apart a mail that went out, one that was not
 * wanted and one that failed, so the caller can go on and show the password itself.
 */
import type { SupabaseClient } from '@supabase/supabase-js';

import type { Env } from './env.ts';

// Read out and typed by hand: without the characters that look alike.
const characters = 'ABCDEFGHJKLMNPQRSTUVWXYZabcdefghijkmnopqrstuvwxyz23456789';

/**
 * Each character is a random number's remainder by the 57 there are: 60 gives index 3, a D. A draw
 * without a capital, a small letter or a digit is dropped whole and made again, so no position is
 * bound to a kind.
 */
export function temporaryPassword(): string {
  const numbers = crypto.getRandomValues(new Uint32Array(12));
  const password = Array.from(numbers, (number) => characters[number % characters.length]).join('');
  return [/[A-Z]/, /[a-z]/, /\d/].every((kind) => kind.test(password))
    ? password
    : temporaryPassword();
}

type Credentials = { email: string; password: string; firstName?: string | null };

/** Nobody knows yet in which language the person reads. `places` is where the app is found, if anywhere. */
const letter = ({ email, password, firstName }: Credentials, school: string, places: string) =>
  [
    firstName ? `Bonjour ${firstName},` : 'Bonjour,',
    `Voici votre accès à Norvela, l'application de ${school}.`,
    `Email : ${email}\nMot de passe temporaire : ${password}`,
    'Vous choisirez le vôtre à la première connexion.',
    places && `Pour installer l'application Norvela :\n${places}`,
    '———',
    firstName ? `مرحبًا ${firstName}،` : 'مرحبًا،',
    `هذه معلومات الدخول إلى Norvela، تطبيق ${school}.`,
    `البريد الإلكتروني: ${email}\nكلمة المرور المؤقتة: ${password}`,
    'سيتم اختيار كلمة مرور جديدة عند أول دخول.',
    places && `لتثبيت تطبيق Norvela:\n${places}`,
  ]
    .filter(Boolean)
    .join('\n\n');

/** Mails the credentials when the school wants it and a mail service is set. */
export async function sendCredentials(
  env: Env,
  client: SupabaseClient,
  credentials: Credentials,
): Promise<{ email_sent: boolean; email_error: 'quota' | 'failed' | null }> {
  // Without a mail service nothing was tried, so there is no error to report.
  if (!env.MAIL_URL) return { email_sent: false, email_error: null };
  try {
    // `single` fails unless exactly one row comes back, so the client must see the settings of one
    // school alone.
    const { data } = await client
      .from('school_config')
      .select('auto_send_credentials, school:schools(name)')
      .single<{ auto_send_credentials: boolean; school: { name: string } }>()
      .throwOnError();
    if (!data.auto_send_credentials) return { email_sent: false, email_error: null };
    const { data: release } = await client
      .rpc('get_app_update_policy', { p_platform: 'android' })
      .throwOnError();
    // With neither address this is an empty string, and the letter leaves out that paragraph in
    // both languages.
    const places = [release.store_url, release.apk_url].filter(Boolean).join('\n');
    const reply = await fetch(env.MAIL_URL, {
      method: 'POST',
      headers: { Authorization: `Bearer ${env.MAIL_KEY}`, 'Content-Type': 'application/json' },
      body: JSON.stringify({
        from: env.MAIL_FROM,
        to: credentials.email,
        subject: `Votre accès à ${data.school.name} · معلومات الدخول`,
        text: letter(credentials, data.school.name, places),
      }),
      // The phone waits 15 seconds for the whole answer.
      signal: AbortSignal.timeout(5000),
    });
    if (reply.ok) return { email_sent: true, email_error: null };
    return { email_sent: false, email_error: reply.status === 429 ? 'quota' : 'failed' };
  } catch {
    // A refused query, a dropped connection and the five seconds running out all end here.
    return { email_sent: false, email_error: 'failed' };
  }
}
