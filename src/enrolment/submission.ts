import type { Tables } from '@/data/database.types';
import { localDay } from '@/data/day';
import {
  createEnrollmentDossier,
  createStudentEnrollment,
  type EnrollmentDossier,
  fetchDossierById,
  submitDossier,
  updateEnrollmentDossier,
} from '@/data/enrolment';
import { errorText, isAlreadySent, isOffline } from '@/data/errors';
import {
  createParentAccount,
  EMERGENCY_CONTACT,
  fetchFamilyById,
  updateFamily,
} from '@/data/families';
import { failed, ok, type Result } from '@/data/result';
import { saveTyped, type Together } from '@/data/saveTyped';
import { type AccountCredentials, checkEmailExists } from '@/data/users';
import { t } from '@/i18n';
import { getSchoolId, getUserId } from '@/session/useAuth';

import {
  billedOf,
  dossierFields,
  type EnrolmentForm,
  enrolmentRequest,
  familyFields,
} from './enrolmentForm';
import { firstInvoice, monthsOf, type Prices } from './firstInvoice';

export type Enrolled = {
  invoiceId: string | null;
  account: (AccountCredentials & { email: string }) | null;
  /** The child is enrolled, but its parent has no account. */
  problem: string | null;
};

/** A staff member enrols the child at once. `ids` are those of the rows to come. */
export async function enrolChild(
  form: EnrolmentForm,
  prices: Prices,
  levelId: string | null,
  ids: { child: string; account: string },
): Promise<Result<Enrolled>> {
  const email = form.useExistingFamily ? '' : form.email.trim();
  if (email && (await checkEmailExists(email, ids.account)))
    return failed(t('home.emailDejaUtilise'));

  const invoice = firstInvoice(billedOf(form, levelId), prices, localDay());
  const count = monthsOf(form.preferred_duration, prices);
  const months = ` (${count} ${t('home.mois', { count })})`;
  const lines = invoice?.lines.map((line) => ({
    ...line,
    description: line.description.replace(/ × \d+$/, months),
  }));
  const { data, error } = await createStudentEnrollment({
    ...enrolmentRequest(form, invoice && { ...invoice, lines: lines! }, getSchoolId()),
    id: ids.child,
  });
  if (error !== null) return failed(error);

  const enrolled = { invoiceId: data.invoice_id, account: null, problem: null };
  if (!email) return ok(enrolled);
  const open = () =>
    createParentAccount(
      data.family_id,
      email,
      form.father_name.trim(),
      form.mother_name.trim(),
      ids.account,
    );
  let account = await open();
  // The account may stand, and its password got lost with the answer: asked again, it gets another.
  if (account.error !== null && isOffline(account.error)) account = await open();
  return ok(
    account.error === null
      ? { ...enrolled, account: { ...account.data, email } }
      : { ...enrolled, problem: `${t('parents.noAccount')} : ${errorText(account.error)}` },
  );
}

type Application = {
  /** The file that is corrected, from which the form was filled; none for a new one. */
  dossier: EnrollmentDossier | null;
  levelName: string | undefined;
  /** The parent's own, from which the form was filled too. */
  family: Tables<'families'> | null;
};

type DossierFields = Pick<EnrollmentDossier, keyof ReturnType<typeof dossierFields>>;

const TOGETHER: Together<DossierFields> = [
  EMERGENCY_CONTACT,
  ['health_doctor_name', 'health_doctor_phone'],
  ['health_insurance_company', 'health_insurance_number'],
  ['health_has_pai', 'health_pai_details'],
  ['preferred_level_id', 'preferred_group_note'],
];

/** A parent applies, or sends a corrected file again. */
export async function submitApplication(
  form: EnrolmentForm,
  { dossier, levelName, family }: Application,
  newId: string,
): Promise<Result<unknown>> {
  if (!family) return failed(t('home.aucuneFamille'));
  const reachable = await saveTyped({
    opened: family,
    typed: familyFields(form),
    together: [EMERGENCY_CONTACT],
    stored: fetchFamilyById(family.id),
    write: (latest) => updateFamily(family.id, latest),
  });
  if (reachable.error !== null) return reachable;

  const fields: DossierFields = dossierFields(form, levelName);
  if (dossier) {
    const saved = await saveTyped({
      opened: dossier,
      typed: fields,
      together: TOGETHER,
      stored: fetchDossierById(dossier.id),
      write: (latest) => updateEnrollmentDossier(dossier.id, latest),
    });
    return saved.error === null ? submitDossier(dossier.id) : saved;
  }
  const file = await createEnrollmentDossier({
    ...fields,
    id: newId,
    school_id: getSchoolId(),
    family_id: family.id,
    submitted_by: getUserId(),
    status: 'soumis',
    submitted_at: new Date().toISOString(),
  });
  // The parent has changed the form since the file was taken without an answer.
  return file.error !== null && isAlreadySent(file.error)
    ? updateEnrollmentDossier(newId, fields)
    : file;
}
