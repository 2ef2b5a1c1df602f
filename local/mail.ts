import type { Service } from './caller.ts';

export type Mail = { to: string; subject: string; text: string };

/** So that the app's answers to a refusal can be tried: by the domain of the recipient. */
const refusals: Record<string, number> = { 'quota.test': 429, 'refused.test': 400 };

/** Stands in for the mail service that a school's project names in its secrets. */
export const mailService =
  (deliver: (mail: Mail) => void): Service =>
  async (request, claims) => {
    if (claims.role !== 'service_role') return new Response(null, { status: 401 });
    const { to, subject, text } = (await request.json()) as Mail;
    const refusal = refusals[to.split('@')[1] ?? ''];
    if (refusal) return new Response(null, { status: refusal });
    deliver({ to, subject, text });
    return new Response(null, { status: 202 });
  };
