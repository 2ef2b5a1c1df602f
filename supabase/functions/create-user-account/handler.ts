import { callerOf, serviceClient } from '../_shared/caller.ts';
import { sendCredentials, temporaryPassword } from '../_shared/credentials.ts';
import {
  addressOf,
  addressRefusal,
  endpoint,
  forbidden,
  Refusal,
  text,
} from '../_shared/endpoint.ts';

/** Marks an account with the request that made it, so that the same one is known again. */
async function digestOf(request: object) {
  const bytes = new TextEncoder().encode(JSON.stringify(request));
  const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', bytes));
  return Array.from(digest, (byte) => byte.toString(16).padStart(2, '0')).join('');
}

/**
 * The direction adds members of every role, the office parents alone. The phone names the new member
 * (`id`): sent again because the answer got lost, and the password with it, the same request gives
 * the same account a new password, as long as nobody has signed in to it or given it another role.
 */
export const handler = endpoint(async (body, request, env) => {
  const { client, authId, schoolId, isDirection, isOffice } = await callerOf(request, env);
  const isParent = body.role_name === 'Parent';
  if (!isDirection && !(isOffice && isParent)) throw forbidden();
  const id = text(body.id) ?? crypto.randomUUID();

  const role = await client
    .from('roles')
    .select('id')
    .eq('name', text(body.role_name) ?? '')
    .maybeSingle()
    .throwOnError();
  if (!role.data) throw new Refusal('ROLE_NOT_FOUND: Rôle introuvable');

  const familyId = isParent ? text(body.family_id) : null;
  if (familyId) {
    const family = await client
      .from('families')
      .select('parent_user_id')
      .eq('id', familyId)
      .maybeSingle()
      .throwOnError();
    if (!family.data) throw new Refusal('FAMILY_NOT_FOUND: Famille introuvable');
    if (![null, id].includes(family.data.parent_user_id)) {
      throw new Refusal('FAMILY_HAS_ACCOUNT: Cette famille a déjà un compte');
    }
  }

  const { admin } = serviceClient(env).auth;
  const email = addressOf(body.email);
  const password = temporaryPassword();
  const mark = await digestOf({ ...body, authId });
  const made = await admin.createUser({
    id,
    email,
    password,
    email_confirm: true,
    app_metadata: { request: mark },
  });
  if (made.error) {
    const { user } = (await admin.getUserById(id)).data;
    if (!user || user.last_sign_in_at) throw addressRefusal(made.error);
    const stored = await client
      .from('users')
      .select('role_id')
      .eq('id', id)
      .maybeSingle()
      .throwOnError();
    if (
      user.app_metadata.request !== mark ||
      (stored.data && stored.data.role_id !== role.data.id)
    ) {
      throw new Refusal('ALREADY_SENT: Déjà envoyé avec un autre contenu');
    }
    const { error } = await admin.updateUserById(id, { password });
    if (error) throw error;
  }

  const firstName = text(body.first_name);
  const member = await serviceClient(env).rpc('add_member', {
    p_family_id: familyId,
    p_member: {
      id,
      auth_id: id,
      school_id: schoolId,
      role_id: role.data.id,
      first_name: firstName,
      last_name: text(body.last_name),
      email,
      phone: text(body.phone),
      cin: text(body.cin),
      contract_type: text(body.contract_type),
      hire_date: text(body.hire_date),
      civility: text(body.civility),
      access_scope: text(body.access_scope),
      teaching_specialties: body.teaching_specialties,
    },
  });
  if (member.error) {
    await admin.deleteUser(id);
    throw member.error;
  }
  return {
    user: { id },
    temp_password: password,
    ...(await sendCredentials(env, client, { email, password, firstName })),
  };
});
