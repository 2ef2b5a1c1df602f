import { type Contract, fetchContractByStudent } from '@/data/contracts';
import { fetchStudentServices, type StudentService } from '@/data/fees';
import { type ActiveAuthorization, getActiveAuthorizations } from '@/data/pickups';
import { ok, type Result } from '@/data/result';
import { fetchSchoolYears } from '@/data/schoolYears';
import { t } from '@/i18n';
import { fold } from '@/i18n/fold';
import { getSchoolId } from '@/session/useAuth';
import { T } from '@/theme/tokens';

export type ChildInfos = {
  services: StudentService[];
  contract: Contract | null;
  authorizations: ActiveAuthorization[];
};

/** What the school year holds for a child, and who may collect it now. */
export async function fetchChildInfos(studentId: string): Promise<Result<ChildInfos>> {
  const [years, authorizations] = await Promise.all([
    fetchSchoolYears(getSchoolId()),
    getActiveAuthorizations(studentId),
  ]);
  if (years.error !== null) return years;
  const year = years.data.find(({ status }) => status === 'active');
  if (!year) return ok({ services: [], contract: null, authorizations });
  const [services, contract] = await Promise.all([
    fetchStudentServices(studentId, year.id),
    fetchContractByStudent(studentId, year.id),
  ]);
  if (services.error !== null) return services;
  if (contract.error !== null) return contract;
  return ok({
    services: services.data,
    contract: contract.data,
    authorizations,
  });
}

const SERVICES = {
  scolarite: { label: 'enfant.svc_scolarite', icon: 'school-outline', color: T.blue },
  cantine: { label: 'enfant.svc_cantine', icon: 'restaurant-outline', color: T.orange },
  garde: { label: 'enfant.svc_garde', icon: 'time-outline', color: T.teal },
  inscription: { label: 'enfant.svc_inscription', icon: 'document-text-outline', color: T.green },
  assurance: { label: 'enfant.svc_assurance', icon: 'shield-checkmark-outline', color: T.purple },
} as const;

/** A fee of the school's own is known by its name in small letters. */
export function serviceLook(service: string) {
  const known = SERVICES[service as keyof typeof SERVICES];
  if (known) return { ...known, label: t(known.label) };
  const label = service.charAt(0).toUpperCase() + service.slice(1);
  return { label, icon: 'ellipse-outline', color: T.secondary } as const;
}

/** The others are settled for the whole year. */
export const canSwitch = (service: string) => service === 'cantine' || service === 'garde';

const named = (text: string) => fold(text).replace(/\s+/g, ' ').trim();

/** To archive a child, one types its first name; accents, capitals and blanks don't matter. */
export const isNamedSo = (typed: string, firstName: string) =>
  named(typed) !== '' && named(typed) === named(firstName);
