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

/** The direction adds members of every role, the office parents alone. */
export const handler = endpoint(async (body, request, env) => {
  const { client, schoolId, isDirection, isOffice } = await callerOf(request, env);
  const isParent = body.role_name === 'Parent';
  if (!isDirection && !(isOffice && isParent)) throw forbidden();

  const role = await client
    .from('roles')
    .select('id')
    .eq('name', text(body.role_name) ?? '')
    .maybeSingle()
    .throwOnError();
  if (!role.data) throw new Refusal('Rôle introuvable');

  const familyId = isParent ? text(body.family_id) : null;
  if (familyId) {
    const family = await client
      .from('families')
      .select('parent_user_id')
      .eq('id', familyId)
      .maybeSingle()
      .throwOnError();
    if (!family.data) throw new Refusal('Famille introuvable');
    if (family.data.parent_user_id) throw new Refusal('Cette famille a déjà un compte');
  }

  const service = serviceClient(env);
  const email = addressOf(body.email);
  const password = temporaryPassword();
  const account = await service.auth.admin.createUser({ email, password, email_confirm: true });
  if (account.error) throw addressRefusal(account.error);

  const firstName = text(body.first_name);
  const member = await service.rpc('add_member', {
    p_family_id: familyId,
    p_member: {
      auth_id: account.data.user.id,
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
    await service.auth.admin.deleteUser(account.data.user.id);
    throw member.error;
  }
  return {
    user: { id: member.data },
    temp_password: password,
    ...(await sendCredentials(env, client, { email, password, firstName })),
  };
});
