/*
 * Checks who can read which office data, how presence is derived from clock-ins, and whom each
 * role may write to. The accounts, school, family and children are fixed rows addressed by built
 * ids. The access test gathers its sample ids as the director and then repeats the reads as the
 * account in question. The presence tests delete or change something and compare the views that
 * should reflect it.
 */
import { getUserId, signIn, signOut, useAuth } from '@/session/useAuth';

import { deleteChildDay, fetchMonthlyAbsenceCounts } from './attendance';
import { fetchAutoInvoiceConfig, fetchAutoInvoiceRuns } from './autoInvoices';
import {
  fetchDirectorKPIs,
  fetchFamiliesWithBalance,
  fetchFamilyBalance,
  fetchStudentBalance,
} from './balances';
import {
  fetchCantineBookingContext,
  fetchCantineConfig,
  fetchMealReservationsByDate,
  fetchMenuImage,
  fetchMenusByWeek,
  fetchStudentMealReservations,
} from './canteen';
import {
  fetchGardeCapacity,
  fetchGardeConfig,
  fetchGardeReservationsByDate,
  fetchGardeSlots,
  fetchMyGardeReservations,
} from './childcare';
import { localDay } from './day';
import {
  cancelWithdrawal,
  fetchAllDossiers,
  fetchDossierById,
  fetchMyDossiers,
  fetchPendingDossiers,
  fetchPendingDossiersCount,
  fetchRecentDossiers,
  withdrawStudent,
} from './enrolment';
import { fetchFeeTypes, fetchLevelFees, fetchReductions, fetchStudentServices } from './fees';
import { fetchPeriodLengths } from './invoiceComputation';
import {
  fetchFamilyBilling,
  fetchInvoiceById,
  fetchInvoicedPeriods,
  fetchInvoicedPeriodsByFeeType,
  fetchInvoicedStudentIds,
  fetchInvoices,
  fetchInvoicesByFamily,
  fetchOverdueInvoices,
  fetchParentOverdueInvoices,
  fetchSchoolUnpaidInvoicesCount,
  fetchTotalUnpaidAmount,
  fetchUnpaidInvoicesCount,
} from './invoices';
import { fetchMessagingContacts } from './contacts';
import {
  fetchBankInfo,
  fetchPayments,
  fetchPendingPayments,
  fetchPendingPaymentsCount,
} from './payments';
import {
  fetchChildPresence,
  fetchStaffMonth,
  fetchStaffPresence,
  justifyStaffAbsence,
} from './presence';
import { fetchReminderConfig, fetchReminderHistory } from './reminders';
import { mapped, type Result } from './result';
import { updateConfig } from './schoolConfig';
import { fetchAllStaff, updateStaffMember } from './staff';
import { deleteStaffDay } from './staffClock';

/**
 * Builds the ids of the prepared rows: one digit for the kind, then the number padded to twelve
 * places. id(7, 3) gives 70000000-0000-4000-8000-000000000003. A kind of two digits would no
 * longer give a valid id.
 */
const id = (kind: number, number: number) =>
  `${kind}0000000-0000-4000-8000-${String(number).padStart(12, '0')}`;
const SCHOOL = id(1, 1);
/** The second family, parent2@ecole.test's, and its child. */
const FAMILY = id(6, 2);
const CHILD = id(7, 3);

const enter = (who: string) => signIn(`${who}.test`, 'Ecole2027');

/**
 * An error stops the test where it occurs and is printed. The access table does not use this for
 * the reads it judges, since there a refusal can be the right outcome.
 */
async function read<T>(request: Promise<Result<T>>) {
  const { data, error } = await request;
  expect(error).toBeNull();
  return data as NonNullable<T>;
}

afterEach(() => signOut());

/** Zeros and nothing at all are what somebody without the right is shown. */
const isFound = (value: unknown): boolean =>
  typeof value === 'object' && value
    ? Object.values(value).some(isFound)
    : value === false || Boolean(value);

// Each row lists the groups in which the account must find something; in the groups left out it
// must find nothing. So parent@ecole, of another family, sees only what is for everybody, and the
// director of the other school sees none of it.
test.each([
  ['directrice@ecole', ['everybody', 'family', 'files', 'direction']],
  ['secretaire@ecole', ['everybody', 'family', 'files']],
  ['comptable@ecole', ['everybody', 'family', 'files']],
  ['enseignante@ecole', ['everybody', 'family']],
  ['educatrice@ecole', ['everybody', 'family']],
  ['parent2@ecole', ['everybody', 'family', 'files']],
  ['parent@ecole', ['everybody']],
  ['directrice@autre', []],
])('%s reads what is for %j', async (who, mine) => {
  // The sample ids are collected as the director, because the account under test may not be able
  // to find them. The range of a hundred years simply catches the first menu there is.
  await enter('directrice@ecole');
  const invoice = (await read(fetchInvoicesByFamily(SCHOOL, FAMILY))).find((i) => i.period)!;
  const meal = (await read(fetchStudentMealReservations(CHILD)))[0]!;
  const garde = (await read(fetchMyGardeReservations(CHILD)))[0]!;
  const monday = (await read(fetchMenusByWeek(SCHOOL, '2000-01-01', '2100-01-01')))[0]!.date;
  const dossier = (await read(fetchMyDossiers(SCHOOL, FAMILY)))[0]!;

  // After the 28th everybody has late ones.
  const ofFamily = (late: Promise<Result<{ family_id: string }[]>>) =>
    mapped(late, (rows) => rows.filter(({ family_id }) => family_id === FAMILY));

  // Functions and not running requests: nothing may be sent before the account under test has
  // signed in, or the director's rights would answer.
  const reads: Record<string, (() => Promise<Result<unknown>>)[]> = {
    everybody: [
      () => fetchFeeTypes(SCHOOL),
      () => fetchLevelFees(SCHOOL),
      () => fetchReductions(SCHOOL),
      () => fetchPeriodLengths(SCHOOL),
      () => fetchReminderConfig(SCHOOL),
      () => fetchAutoInvoiceConfig(SCHOOL),
      () => fetchBankInfo(SCHOOL),
      () => fetchCantineConfig(SCHOOL),
      () => fetchMenusByWeek(SCHOOL, monday, monday),
      () => fetchMenuImage(SCHOOL, monday),
      () => fetchGardeConfig(SCHOOL),
      () => fetchGardeSlots(SCHOOL),
      () => fetchGardeCapacity(garde.garde_slot_id!, garde.date),
      () => fetchInvoices(SCHOOL),
      () => fetchPayments(SCHOOL),
      () => fetchInvoicedStudentIds(SCHOOL, invoice.period!),
      () => fetchSchoolUnpaidInvoicesCount(SCHOOL),
      () => fetchTotalUnpaidAmount(SCHOOL),
    ],
    family: [
      () => fetchStudentServices(CHILD),
      () => ofFamily(fetchInvoices(SCHOOL, 'en_retard', null, 'paye')),
      () => fetchInvoiceById(invoice.id),
      () => fetchInvoicesByFamily(SCHOOL, FAMILY),
      () => fetchFamilyBilling(SCHOOL, FAMILY),
      () => fetchInvoicedPeriods(SCHOOL, CHILD),
      () => fetchInvoicedPeriodsByFeeType(SCHOOL, CHILD),
      () => fetchUnpaidInvoicesCount(FAMILY),
      () => ofFamily(fetchOverdueInvoices(SCHOOL)),
      () => fetchParentOverdueInvoices(FAMILY),
      () => fetchFamilyBalance(SCHOOL, FAMILY),
      () => fetchStudentBalance(SCHOOL, CHILD),
      () => fetchPendingPaymentsCount(SCHOOL),
      () => fetchCantineBookingContext(CHILD),
      () => fetchStudentMealReservations(CHILD, meal.date, meal.date),
      () => fetchMealReservationsByDate(SCHOOL, meal.date),
      () => fetchMyGardeReservations(CHILD),
      () => fetchGardeReservationsByDate(SCHOOL, garde.date),
      () => fetchChildPresence(SCHOOL, CHILD),
    ],
    files: [
      () => fetchAllDossiers(SCHOOL),
      () => fetchRecentDossiers(SCHOOL),
      () => fetchPendingDossiers(SCHOOL),
      () => fetchPendingDossiersCount(SCHOOL),
      () => fetchMyDossiers(SCHOOL, FAMILY),
      () => fetchDossierById(dossier.id),
    ],
    direction: [
      () => fetchReminderHistory(SCHOOL),
      () => fetchAutoInvoiceRuns(SCHOOL),
      () => fetchFamiliesWithBalance(SCHOOL),
      () => fetchDirectorKPIs(SCHOOL, localDay()),
      () => fetchPendingPayments(SCHOOL),
    ],
  };

  await enter(who);
  // A read that matches its group gives an empty string, any other its own source text, such as ()
  // => fetchReminderHistory(SCHOOL). The failure thus lists all wrong reads at once. Only the data
  // counts, so an error with null data is the same as finding nothing.
  const wrong = Object.entries(reads).flatMap(([group, list]) =>
    list.map(async (fetchRows) =>
      isFound((await fetchRows()).data) === mine.includes(group) ? '' : String(fetchRows),
    ),
  );
  expect((await Promise.all(wrong)).filter(Boolean)).toEqual([]);
});

test('a day whose clock-ins are cancelled is an absence, until the direction justifies it', async () => {
  await enter('directrice@ecole');
  const member = id(4, 4);
  const year = await read(fetchStaffPresence(SCHOOL, member));
  expect(year.member).toEqual({ id: member, name: 'Mme Salma Berrada', role_name: 'Enseignant' });
  // Makes sure that there is a present day to take below.
  expect(year.kpis.present).toBeGreaterThan(5);

  const { date } = year.days.filter(({ status }) => status === 'present').at(-1)!;
  // Looks the day up again in the view of its month: 2027-03-09 is split into 2027 and 3, and the
  // day number is ignored.
  const dayOfMonth = async () => {
    const [wanted, month] = date.split('-').map(Number);
    const { days } = await read(fetchStaffMonth(SCHOOL, member, wanted!, month!));
    return days.find((day) => day.date === date);
  };
  // Without clock-ins the day stays in the month, now as an absence with no arrival time. The
  // justification then changes its status and adds the reason.
  await read(deleteStaffDay(member, date));
  expect(await dayOfMonth()).toMatchObject({ status: 'absent', check_in: null });
  expect((await justifyStaffAbsence(member, date, 'Formation')).error).toBeNull();
  expect(await dayOfMonth()).toMatchObject({ status: 'absent_justified', reason: 'Formation' });
});

test('a child has missed no day of the weeks away, and a member none before being hired', async () => {
  await enter('directrice@ecole');
  // Takes the third present day in the list, leaving out today. Dates written year first compare
  // correctly as text.
  const latest = (days: { date: string; status: string }[]) =>
    days.filter(({ status, date }) => status === 'present' && date < localDay())[2]!.date;

  const child = id(7, 5);
  const year = async () => (await read(fetchChildPresence(SCHOOL, child))).days;
  const day = latest(await year());
  // Two separate answers about the same day: its status in the child's year, and the child's
  // number of absences in that month. They have to move together.
  const missed = async () => [
    (await year()).find(({ date }) => date === day)?.status,
    (await read(fetchMonthlyAbsenceCounts(SCHOOL, day.slice(0, 7))))[child],
  ];
  const [, before] = await missed();
  await deleteChildDay(child, day);
  // Deleting the attendance turns the day into an absence and raises the month's count by one,
  // from 3 to 4 for example.
  expect(await missed()).toEqual(['absent', Number(before) + 1]);
  // The test chooses the withdrawal's id itself, so that it can cancel that same withdrawal two
  // lines further on.
  const away = { id: id(9, 1), studentId: child, schoolId: SCHOOL, reason: 'autre' };
  await withdrawStudent({ ...away, effectiveDate: day, withdrawnBy: getUserId() });
  await cancelWithdrawal(away.id);
  // The withdrawal took effect on that day, so after the return it lies in the time away. It is
  // gone from the year, and the count is back to what it was.
  expect(await missed()).toEqual([undefined, before]);

  const member = id(4, 8);
  const clocked = latest((await read(fetchStaffPresence(SCHOOL, member))).days);
  await deleteStaffDay(member, clocked);
  // Collects the day's status from the month view, then from the year view, and last whether the
  // staff list expected the member. A view that does not contain the day adds no entry.
  const seen = async () => {
    const [number, month] = clocked.split('-').map(Number);
    const days = [
      ...(await read(fetchStaffMonth(SCHOOL, member, number!, month!))).days,
      ...(await read(fetchStaffPresence(SCHOOL, member))).days,
    ];
    const people = await read(fetchAllStaff(SCHOOL, clocked));
    return [
      ...days.flatMap(({ date, status }) => (date === clocked ? status : [])),
      people.find((one) => one.id === member)!.expected,
    ];
  };
  // Both views and the staff list agree that the member should have been there.
  expect(await seen()).toEqual(['absent', 'absent', true]);
  await updateStaffMember(member, { hire_date: localDay() });
  // Hired today, the member was not yet employed on that day. The month shows it as closed and the
  // year leaves it out, which is why two entries remain instead of three.
  expect(await seen()).toEqual(['closed', false]);
});

test('the months of a member add up to the year, wherever the school’s midnight lies', async () => {
  await enter('directrice@ecole');
  const member = id(4, 5);
  // Here a morning still belongs to the day before, and the first of a month to the last month.
  await read(updateConfig(SCHOOL, { timezone: 'Etc/GMT+12' }));
  // Read after the change of time zone. In zone names of this kind the sign is reversed: GMT+12 is
  // twelve hours behind UTC, so 08:00 UTC is still 20:00 of the day before.
  const { days, kpis } = await read(fetchStaffPresence(SCHOOL, member));
  // Each month that occurs in the year's days, once.
  const months = [...new Set(days.map(({ date }) => date.slice(0, 7)))];
  const worked = await Promise.all(
    months.map(async (month) => {
      const [year, number] = month.split('-').map(Number);
      return (await read(fetchStaffMonth(SCHOOL, member, year!, number!))).kpis.present;
    }),
  );
  // A day counted in two months, or in none because its month was cut at another midnight, would
  // make the sum differ from the year.
  expect(worked.reduce((sum, present) => sum + present, 0)).toBe(kpis.present);
});

/** 24 families have an account; 7 of them have children in the one class of "enseignante". */
test.each([
  ['parent', true, true, ['director 1', 'teacher 4']],
  ['parent', true, false, ['director 1']],
  ['parent', false, true, ['teacher 4']],
  ['parent', false, false, []],
  ['enseignante', true, true, ['director 1', 'parent 7']],
  ['enseignante', false, false, ['director 1']],
  ['educatrice', false, true, ['director 1', 'parent 24']],
  ['secretaire', false, true, ['director 1', 'parent 24']],
  ['comptable', true, false, ['director 1']],
  ['directrice', true, true, ['parent 24']],
  ['directrice', false, false, ['parent 24']],
])(
  '%s writes to whom the switches allow (direction %s, teachers %s)',
  async (who, parentToDirector, parentToTeacher, contacts) => {
    // The rows above show that the teacher switch works in both directions: turned off, a parent
    // loses the 4 teachers and the enseignante her 7 parents. The director keeps the 24 parents
    // with both switches off, and the other staff keep the director.
    await enter(`${who}@ecole`);
    const role = useAuth.getState().profile!.role_name;
    const sections = await read(
      fetchMessagingContacts(SCHOOL, getUserId(), role, { parentToDirector, parentToTeacher }),
    );
    // Key and number are joined into one text, such as teacher 4, so the comparison covers which
    // sections appear, their order and their size.
    expect(sections.map((section) => `${section.key} ${section.contacts.length}`)).toEqual(
      contacts,
    );
  },
);
