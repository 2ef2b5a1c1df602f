import { attendanceEntries, fetchTodayAbsenceIds } from '@/data/attendance';
import { fetchAnnouncementsSince } from '@/data/announcements';
import { type ContractOfChild, fetchPendingContractsForParent } from '@/data/contracts';
import { type EnrollmentDossier, fetchMyDossiers } from '@/data/enrolment';
import { recordPhotoPaths, signGalleryUrls } from '@/data/gallery';
import { fetchUnpaidInvoices } from '@/data/invoices';
import { fetchDailyRecords, type RecordWithStudent } from '@/data/journal';
import { countUnreadNotifications } from '@/data/notifications';
import { fetchReminderConfig, type ReminderConfig } from '@/data/reminders';
import { type Answered, ok, type Result } from '@/data/result';
import { fetchStudentsByFamily, type Student } from '@/data/students';
import { type FamilySupplyRequest, fetchSupplyRequestsForFamily } from '@/data/supplies';
import { getSchoolId, getUserId } from '@/session/useAuth';

import { type ParentBilling, parentBilling } from './parentBilling';

export type Announcement = Answered<typeof fetchAnnouncementsSince>[number];
export type OverdueInvoice = Answered<typeof fetchUnpaidInvoices>['late'][number];

/** What a parent's home tells. */
export type ParentDay = {
  children: Student[];
  /** The latest first. */
  records: RecordWithStudent[];
  attendance: ReturnType<typeof attendanceEntries>;
  absentIds: ReadonlySet<string>;
  announcements: Announcement[];
  unread: number;
  billing: ParentBilling;
  /** Null when it could not be read. */
  overdue: OverdueInvoice[] | null;
  reminders: ReminderConfig | null;
  /** To be signed, or refused; the latest first. */
  contracts: ContractOfChild[];
  /** The enrolment that is still in progress. */
  dossier: EnrollmentDossier | null;
  supplies: FamilySupplyRequest[];
};

const NO_FAMILY: ParentDay = {
  children: [],
  records: [],
  attendance: [],
  absentIds: new Set(),
  announcements: [],
  unread: 0,
  billing: parentBilling([], [], [], null),
  overdue: null,
  reminders: null,
  contracts: [],
  dossier: null,
  supplies: [],
};

const IN_PROGRESS = ['brouillon', 'soumis', 'en_verification', 'correction_demandee'];
const MOVEMENTS = ['checkin', 'checkout'];

/**
 * Without the children or their day there is nothing to show. Any other part that cannot be read stays
 * as it is shown, or is missing at first.
 */
export async function fetchParentDay(
  family: string | null,
  day: string,
  shownNow: () => ParentDay | undefined = () => undefined,
): Promise<Result<ParentDay>> {
  if (!family) return ok(NO_FAMILY);
  const [school, me] = [getSchoolId(), getUserId()];
  const settings = fetchReminderConfig(school);
  const allUnread = countUnreadNotifications(me);
  const [children, records, absences, ...others] = await Promise.all([
    fetchStudentsByFamily(school, family),
    // Parents read their own children's entries alone, and of these what is meant for them.
    fetchDailyRecords(school, day),
    fetchTodayAbsenceIds(school, day),
    fetchAnnouncementsSince(school, new Date(`${day}T00:00`).toISOString()),
    settings,
    settings.then(({ data }) =>
      data?.parent_billing_visible === false ? countUnreadNotifications(me, true) : allUnread,
    ),
    fetchUnpaidInvoices(family),
    fetchPendingContractsForParent(family),
    fetchMyDossiers(school, family),
    fetchSupplyRequestsForFamily(family),
  ]);
  if (children.error !== null) return children;
  if (records.error !== null) return records;
  if (absences.error !== null) return absences;

  // The rights also let parents read the day of a child who has left.
  const kids = new Set(children.data.map(({ id }) => id));
  const entries = records.data.filter(({ student_id }) => kids.has(student_id));

  // All pictures in one request, before any of them is drawn.
  await signGalleryUrls([
    ...children.data.map(({ photo_url }) => photo_url),
    ...entries.flatMap(recordPhotoPaths),
  ]).catch(() => {});

  const [announcements, settingsRead, unread, unpaid, contracts, dossiers, supplies] = others;
  const shown = shownNow();
  const reminders = settingsRead.data ?? shown?.reminders ?? null;
  return ok({
    children: children.data,
    records: entries,
    attendance: attendanceEntries(
      entries.filter(({ record_type }) => MOVEMENTS.includes(record_type)).reverse(),
      ({ student_id }) => student_id,
      ({ student }) => student.first_name,
    ),
    absentIds: new Set(absences.data),
    announcements: announcements.data ?? shown?.announcements ?? [],
    unread: unread.data ?? shown?.unread ?? 0,
    billing:
      shown && unpaid.error !== null
        ? shown.billing
        : parentBilling(
            children.data,
            unpaid.data?.invoices ?? [],
            unpaid.data?.late ?? [],
            reminders,
          ),
    overdue: unpaid.data?.late ?? null,
    reminders,
    contracts: contracts.data ?? shown?.contracts ?? [],
    dossier:
      dossiers.error === null
        ? (dossiers.data.find(({ status }) => IN_PROGRESS.includes(status)) ?? null)
        : (shown?.dossier ?? null),
    supplies: supplies.data ?? shown?.supplies ?? [],
  });
}
