/*
 * Brings one stored notification to the phones of its recipient through FCM. The id in the request
 * body leads to the row, the row to the user, and the user to the phones' tokens. Each phone then
 * gets the text in its own language. The answer is the number of accepted messages, which is 0
 * when no service account is configured, the row is gone or the user has no phone.
 */
import { mustBeJob, serviceClient } from '../_shared/caller.ts';
import { endpoint } from '../_shared/endpoint.ts';
import { type Language, type Notice, wordNotice } from '../_shared/notices.ts';

import { accessToken, type ServiceAccount } from './accessToken.ts';

type Row = Notice & { id: string; user_id: string; action_url: string | null };
type Phone = { expo_token: string; language: Language };

/** Called by the database for each new notification: brings it to the recipient's phones. */
export const handler = endpoint(async (body, request, env) => {
  mustBeJob(request, env);
  if (!env.PUSH_SERVICE_ACCOUNT) return { sent: 0 };
  const account = JSON.parse(env.PUSH_SERVICE_ACCOUNT) as ServiceAccount;
  const service = serviceClient(env);
  const notice = await service
    .from('notifications')
    .select('id, user_id, kind, details, title, body, action_url')
    .eq('id', body.notification_id)
    .maybeSingle<Row>()
    .throwOnError();
  // A newer notice may have taken its place meanwhile.
  if (!notice.data) return { sent: 0 };
  // What stays in `told` is kind, details, title and body, from which wordNotice makes the text;
  // the other three steer the delivery.
  const { id, user_id: user, action_url: address, ...told } = notice.data;
  const phones = await service
    .from('push_tokens')
    .select('expo_token, language')
    .eq('user_id', user)
    .returns<Phone[]>()
    .throwOnError();
  if (phones.data.length === 0) return { sent: 0 };

  // Asked for only after the early returns, and once for all the phones.
  const bearer = await accessToken(account);
  const send = async ({ expo_token: token, language }: Phone) => {
    const reply = await fetch(
      `https://fcm.googleapis.com/v1/projects/${account.project_id}/messages:send`,
      {
        method: 'POST',
        headers: { Authorization: `Bearer ${bearer}`, 'Content-Type': 'application/json' },
        body: JSON.stringify({
          message: {
            token,
            notification: wordNotice(told, language, 'fr'),
            data: { notification_id: id, ...(address && { action_url: address }) },
            android: { priority: 'HIGH', notification: { channel_id: 'default' } },
          },
        }),
      },
    );
    // The app was removed from that phone, or the phone has a new token.
    if (reply.status === 404) await service.from('push_tokens').delete().eq('expo_token', token);
    else if (!reply.ok) console.error(`push: ${reply.status} ${await reply.text()}`);
    // A refusal becomes false instead of an exception, so one dead token does not stop the others:
    // three phones with one 404 give sent: 2.
    return reply.ok;
  };
  const sent = await Promise.all(phones.data.map(send));
  return { sent: sent.filter(Boolean).length };
});
