import { callerOf, serviceClient } from '../_shared/caller.ts';
import {
  addressOf,
  addressRefusal,
  endpoint,
  forbidden,
  Refusal,
  text,
} from '../_shared/endpoint.ts';

/** The direction changes the sign-in address of a parent or of any other member of its school. */
export const handler = endpoint(async (body, request, env) => {
  const { client, isDirection } = await callerOf(request, env);
  if (!isDirection) throw forbidden();

  const member = await client
    .from('users')
    .select('auth_id')
    .eq('id', text(body.parent_user_id) ?? '')
    .maybeSingle<{ auth_id: string | null }>()
    .throwOnError();
  if (!member.data?.auth_id) throw new Refusal('ACCOUNT_NOT_FOUND: Compte introuvable', 404);

  const account = member.data.auth_id;
  const email = addressOf(body.new_email);
  // The database carries the new address over to the member's row.
  const { error } = await serviceClient(env).auth.admin.updateUserById(account, {
    email,
    email_confirm: true,
  });
  if (error) {
    // The service gives no reason when somebody else has the address.
    const taken = await client.rpc('check_email_exists', { p_email: email, p_id: account });
    throw addressRefusal(taken.data ? { code: 'email_exists' } : error);
  }
  return {};
});
