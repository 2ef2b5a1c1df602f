import { callerOf, serviceClient } from '../_shared/caller.ts';
import { sendCredentials, temporaryPassword } from '../_shared/credentials.ts';
import { endpoint, forbidden, Refusal, text } from '../_shared/endpoint.ts';

/** The direction gives a member of its school a temporary password. */
export const handler = endpoint(async (body, request, env) => {
  const { client, isDirection } = await callerOf(request, env);
  if (!isDirection) throw forbidden();

  // First, so that nobody keeps a password that somebody else has read.
  const member = await client
    .from('users')
    .update({ must_change_password: true })
    .eq('auth_id', text(body.auth_id) ?? '')
    .select('auth_id, email, first_name')
    .maybeSingle<{ auth_id: string; email: string; first_name: string | null }>()
    .throwOnError();
  if (!member.data) throw new Refusal('ACCOUNT_NOT_FOUND: Compte introuvable', 404);

  const { auth_id: authId, email, first_name: firstName } = member.data;
  const password = temporaryPassword();
  const { error } = await serviceClient(env).auth.admin.updateUserById(authId, { password });
  if (error) throw error;
  return {
    temp_password: password,
    ...(await sendCredentials(env, client, { email, password, firstName })),
  };
});
