import type { AccessibleClass } from '@/data/classes';
import { localDay } from '@/data/day';
import { fetchDossierById, validateDossier, validateDossierAndInvoice } from '@/data/enrolment';
import type { Reduction } from '@/data/fees';
import { orStored } from '@/data/once';
import { failed, mapped, type Result } from '@/data/result';
import { t } from '@/i18n';
import { getUserId } from '@/session/useAuth';

import type { Dossier } from './dossier';
import { type Duration, firstInvoice, type Prices } from './firstInvoice';

export type Classes = readonly AccessibleClass[];

/** With what a family's file is accepted. */
export type Decision = {
  classId: string | null;
  /** Fee types, in the order in which they were chosen. */
  services: string[];
  duration: Duration;
  reductions: string[];
};

/** The school grants these by itself to whoever pays for so many months at once. */
export const inDuration = (duration: Duration, reductions: readonly Reduction[]) => ({
  duration,
  reductions: reductions
    .filter((one) => one.is_auto && one.applies_to_duration === duration)
    .map(({ id }) => id),
});

/** What the parents asked for. */
export const wishedDecision = (
  dossier: Pick<Dossier, 'preferred_level_id' | 'preferred_services' | 'preferred_duration'>,
  classes: Classes,
  reductions: readonly Reduction[],
): Decision => ({
  classId: classes.find(({ level_id }) => level_id === dossier.preferred_level_id)?.id ?? null,
  services: dossier.preferred_services ?? [],
  ...inDuration((dossier.preferred_duration as Duration | null) ?? 'mensuel', reductions),
});

/**
 * Makes the file's child, under the id given, with its services and, when they cost something, its
 * first invoice.
 */
export async function accept(
  { id: dossierId, updated_at: updatedAt }: Pick<Dossier, 'id' | 'updated_at'>,
  { classId, ...decision }: Decision,
  classes: Classes,
  prices: Prices,
  childId?: string,
): Promise<Result<{ invoice_id: string | null }>> {
  const { services } = decision;
  const levelId = classes.find(({ id }) => id === classId)?.level_id;
  if (!classId || !levelId) return failed(t('apiError.CLASS_NOT_FOUND'));
  if (services.length === 0) return failed(t('inscription.auMoinsUnFrais'));
  if (!prices.year) return failed(t('apiError.noActiveSchoolYear'));
  const invoice = firstInvoice({ ...decision, levelId }, prices, localDay());
  const accepted = invoice
    ? validateDossierAndInvoice({
        id: childId,
        dossierId,
        classId,
        validatedBy: getUserId(),
        services,
        invoiceLines: invoice.lines,
        totalMad: invoice.total,
        period: invoice.period,
        dueDate: invoice.dueDate,
        updatedAt,
      })
    : validateDossier(dossierId, classId, getUserId(), services, childId, updatedAt);
  return orStored(accepted, () =>
    mapped(fetchDossierById(dossierId), (stored) =>
      stored.student_id === childId ? stored : null,
    ),
  );
}
