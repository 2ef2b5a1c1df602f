import { localDay } from '@/data/day';
import {
  createEnrollmentDossier,
  createStudentEnrollment,
  fetchMyDossiers,
  submitDossier,
  updateEnrollmentDossier,
} from '@/data/enrolment';
import { errorText } from '@/data/errors';
import { createParentAccount, updateFamily } from '@/data/families';
import { failed, ok, type Result } from '@/data/result';
import { type AccountCredentials, checkEmailExists } from '@/data/users';
import { t } from '@/i18n';
import { getSchoolId, getUserId, useAuth } from '@/session/useAuth';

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

/** A staff member enrols the child at once. */
export async function enrolChild(
  form: EnrolmentForm,
  prices: Prices,
  levelId: string | null,
): Promise<Result<Enrolled>> {
  const email = form.useExistingFamily ? '' : form.email.trim();
  if (email && (await checkEmailExists(email))) return failed(t('home.emailDejaUtilise'));

  const invoice = firstInvoice(billedOf(form, levelId), prices, localDay());
  const count = monthsOf(form.preferred_duration, prices);
  const months = ` (${count} ${t('home.mois', { count })})`;
  const lines = invoice?.lines.map((line) => ({
    ...line,
    description: line.description.replace(/ × \d+$/, months),
  }));
  const { data, error } = await createStudentEnrollment(
    enrolmentRequest(form, invoice && { ...invoice, lines: lines! }, getSchoolId()),
  );
  if (error !== null) return failed(error);

  const enrolled = { invoiceId: data.invoice_id, account: null, problem: null };
  if (!email) return ok(enrolled);
  const account = await createParentAccount(
    data.family_id,
    email,
    form.father_name.trim(),
    form.mother_name.trim(),
  );
  return ok(
    account.error === null
      ? { ...enrolled, account: { ...account.data, email } }
      : { ...enrolled, problem: `${t('parents.noAccount')} : ${errorText(account.error)}` },
  );
}

type Application = {
  /** The file that is corrected; none for a new one. */
  dossierId: string | undefined;
  levelName: string | undefined;
  /** When this file was first sent. */
  submittedAt: string;
  again: boolean;
};

/** A parent applies, or sends a corrected file again. */
export async function submitApplication(
  form: EnrolmentForm,
  { dossierId, levelName, submittedAt, again }: Application,
): Promise<Result<unknown>> {
  const schoolId = getSchoolId();
  const familyId = useAuth.getState().profile?.family_id;
  if (!familyId) return failed(t('home.aucuneFamille'));

  const family = await updateFamily(familyId, familyFields(form));
  if (family.error !== null) return family;

  const fields = dossierFields(form, levelName);
  if (dossierId) {
    const saved = await updateEnrollmentDossier(dossierId, fields);
    return saved.error === null ? submitDossier(dossierId) : saved;
  }
  if (again) {
    // The backend may have taken the file although its answer never came.
    const files = await fetchMyDossiers(schoolId, familyId);
    if (files.error !== null) return files;
    const taken = files.data.find(
      ({ submitted_at }) => Date.parse(submitted_at ?? '') === Date.parse(submittedAt),
    );
    if (taken) return updateEnrollmentDossier(taken.id, fields);
  }
  return createEnrollmentDossier({
    ...fields,
    school_id: schoolId,
    family_id: familyId,
    submitted_by: getUserId(),
    status: 'soumis',
    submitted_at: submittedAt,
  });
}
