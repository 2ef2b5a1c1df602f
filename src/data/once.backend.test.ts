/*
 * Sends writes to the backend as signed-in demo users and checks that a repeat after a lost answer
 * changes nothing twice and is told like the first. `unanswered` does the losing: it swaps the
 * global `fetch` so that requests reach the server and their replies are thrown away. The tests
 * build on each other and must run in order. The first stores the bill, announcement, album and
 * permit under ids made at load, later payments point to that bill, and the third test deletes the
 * announcement and the album.
 */
import { addDays, isWeekend, startOfISOWeek } from 'date-fns';

import { newId } from '@/device/newId';
import { signIn, signOut } from '@/session/useAuth';

import { createAlbum, deleteAlbum, uploadPhotoToAlbum } from './albums';
import { createAnnouncementReply, deleteAnnouncement, saveAnnouncement } from './announcements';
import { checkInStudent } from './attendance';
import {
  bookMealWeeks,
  cancelMealReservation,
  cancelMealWeek,
  requestMealReservation,
  validateMealReservation,
} from './canteen';
import {
  cancelGardeReservation,
  fetchGardeSlots,
  requestGardeReservation,
  validateGardeReservation,
} from './childcare';
import { deleteGroup, removeTeacherFromGroup } from './classes';
import { supabase } from './client';
import { localDay } from './day';
import {
  createEnrollmentDossier,
  createStudentEnrollment,
  rejectDossier,
  requestDossierCorrection,
  withdrawStudent,
} from './enrolment';
import { createFamily, createParentAccount } from './families';
import { createInvoice } from './invoices';
import { createDailyRecord, endNap, startNap } from './journal';
import { sendMessage } from './messages';
import {
  cancelPayment,
  confirmPayment,
  createPaymentRecord,
  declarePayment,
  rejectPayment,
} from './payments';
import { createAuthorization, handOverChild, handOverToParent } from './pickups';
import { caught, failed, type Result } from './result';
import { clockStaff } from './staffClock';
import { createSupplyRequest } from './supplies';

/** As the demo school numbers its rows. */
const of = (kind: number, number: number) =>
  `${kind}0000000-0000-4000-8000-${String(number).padStart(12, '0')}`;
/**
 * `of(1, 1)` gives 10000000-0000-4000-8000-000000000001. The kind must be a single digit, since
 * the seven zeros behind it fill the first group of the id.
 */
const school_id = of(1, 1);
/**
 * `map` answers a list of unknown length, so the cast to four strings spares a check for undefined
 * at each use.
 */
const [director, teacher, educator, parent] = [1, 4, 5, 101].map((number) => of(4, number)) as [
  string,
  string,
  string,
  string,
];
const family_id = of(6, 1);
const [lina, adam, rayan] = [of(7, 1), of(7, 2), of(7, 3)];

const today = localDay();
/**
 * Steps forward a day at a time until the date is no weekend, so a Saturday ends on the Monday
 * after it. This keeps the meal off weekends on whatever day the test runs.
 */
const weekday = (from: Date): string =>
  isWeekend(from) ? weekday(addDays(from, 1)) : localDay(from);
/**
 * Fixed for the whole run, because later writes refer to these rows. The other writes get a fresh
 * id from the test that calls them.
 */
const [bill, announcement, album, permit] = [newId(), newId(), newId(), newId()];
/**
 * Six payments are made from this in the whole run, 60 in all, which stays well below the 500 of
 * the bill.
 */
const payment = {
  family_id,
  school_id,
  invoice_id: bill,
  amount_mad: 10,
  method: 'especes',
} as const;
/**
 * `as const` makes the empty `class_ids` readonly, which is why the caller spreads this and puts a
 * fresh list in its place.
 */
const post = {
  title: 'Fête',
  body: 'Samedi',
  announcement_type: 'ecole',
  class_ids: [],
  cover_photo_url: null,
  attachment_urls: null,
  allow_comments: true,
  publish: true,
} as const;

/**
 * One table name stands for all, so that the client can work out its types. The cast changes
 * nothing at run time: the real name is what gets sent.
 */
type Table = 'students';
/**
 * Takes the id from the test, so that both tries carry the same one. Writes whose row is needed
 * later ignore it and use their fixed id, which is just as stable.
 */
type Write = (id: string) => Promise<Result<unknown>>;

/** Who writes what into which table. The rows build on each other. */
const WRITES: Record<string, [table: string, write: Write][]> = {
  directrice: [
    [
      'invoices',
      () =>
        createInvoice({
          id: bill,
          school_id,
          school_year_id: of(2, 1),
          family_id,
          student_id: lina,
          total_mad: 500,
          lines: [{ fee_type_id: null, description: 'Assurance', amount_mad: 500 }],
        }),
    ],
    ['payments', (id) => createPaymentRecord({ ...payment, id, received_by: director })],
    ['announcements', () => saveAnnouncement(null, { ...post, class_ids: [] }, announcement)],
    ['families', (id) => createFamily({ id, school_id, father_name: 'Ali' })],
    ['users', (id) => createParentAccount(of(6, 25), 'ali@ecole.test', 'Ali', null, id)],
    [
      'students',
      (id) =>
        createStudentEnrollment({
          id,
          school_id,
          use_existing: true,
          family_id,
          class_id: of(3, 3),
          first_name: 'Yanis',
          last_name: 'Tazi',
        }),
    ],
    [
      'student_withdrawals',
      (id) =>
        withdrawStudent({
          id,
          studentId: rayan,
          schoolId: school_id,
          reason: 'autre',
          effectiveDate: today,
          withdrawnBy: director,
        }),
    ],
  ],
  parent: [
    ['payments', (id) => declarePayment({ ...payment, id, declared_by: parent })],
    [
      'private_messages',
      (id) =>
        sendMessage({
          id,
          schoolId: school_id,
          senderId: parent,
          recipientId: teacher,
          body: 'Oui',
        }),
    ],
    [
      'announcement_replies',
      (id) =>
        createAnnouncementReply({
          id,
          school_id,
          announcement_id: announcement,
          parent_user_id: parent,
          body: 'Merci',
        }),
    ],
    [
      'enrollment_dossiers',
      (id) =>
        createEnrollmentDossier({
          id,
          school_id,
          family_id,
          submitted_by: parent,
          status: 'soumis',
          child_first_name: 'Sara',
          child_last_name: 'Tazi',
        }),
    ],
    [
      'pickup_authorizations',
      () =>
        caught(
          createAuthorization({ id: permit, school_id, student_id: lina, authorized_name: 'Hind' }),
        ),
    ],
    [
      'meal_reservations',
      (id) =>
        requestMealReservation(
          school_id,
          adam,
          family_id,
          weekday(addDays(new Date(), 20)),
          parent,
          id,
        ),
    ],
  ],
  educatrice: [
    [
      'supply_requests',
      (id) =>
        createSupplyRequest({
          id,
          school_id,
          reported_by: educator,
          item_label_snapshot: 'Couches',
          item_icon_snapshot: 'cube-outline',
          student_id: lina,
        }),
    ],
    [
      'pe_daily_records',
      (id) =>
        createDailyRecord({
          id,
          school_id,
          recorded_by: educator,
          student_id: lina,
          record_type: 'meal',
          date: today,
        }),
    ],
    ['pe_daily_records', (id) => checkInStudent(school_id, adam, '2020-03-02', educator, id)],
    ['pickup_log', (id) => caught(handOverChild(permit, undefined, id))],
    ['pickup_log', (id) => caught(handOverToParent(adam, 'papa', null, id))],
    [
      'albums',
      () =>
        createAlbum({
          id: album,
          school_id,
          title: 'Sortie',
          category: 'officiel',
          created_by: educator,
        }),
    ],
    ['photos', (id) => uploadPhotoToAlbum(album, school_id, educator, btoa('x'), 'a.jpg', '', id)],
  ],
  enseignante: [['staff_attendance', (id) => clockStaff('arrivee', null, id)]],
};

/**
 * `head` asks for the number without the rows. `throwOnError` stops the test when counting fails,
 * where a null count would otherwise slip into the sum.
 */
const count = async (table: string) =>
  (
    await supabase
      .from(table as Table)
      .select('id', { count: 'exact', head: true })
      .throwOnError()
  ).count!;

/** The backend does what it is asked for, and its answers get lost, or only those from one place. */
async function unanswered(write: () => Promise<Result<unknown>>, from = '') {
  // The replacement needs the real function in a local name: looked up on `globalThis`, it would
  // call itself without end.
  const { fetch } = globalThis;
  globalThis.fetch = async (address, options) => {
    // Waiting for the reply first lets the server finish its work. Throwing earlier would imitate
    // a request that never arrived, which is another case.
    const reply = await fetch(address, options);
    // Storage replies get through, so a photo upload reaches the point where its row is written.
    // `from` narrows the loss to addresses that contain it, which leaves a lookup sent afterwards
    // its answer.
    if (String(address).includes('/storage/') || !String(address).includes(from)) return reply;
    throw new TypeError('Network request failed');
  };
  // A write that rejects becomes a failed result like the others, and the real `fetch` is put back
  // after it too.
  const answer = await write().catch((reason: Error) => failed(reason.message));
  globalThis.fetch = fetch;
  return answer;
}

// One test for each role, whose name is also the first part of its address. The roles run in the
// order written: the parent pays the director's bill and answers her announcement, and the
// educator hands a child over on the parent's permit.
test.each(Object.entries(WRITES))('what %s sends again is taken once', async (who, writes) => {
  await signIn(`${who}@ecole.test`, 'Ecole2027');
  for (const [table, write] of writes) {
    // Counted anew before each write, since a table can come up twice for one role, as
    // `pickup_log` does for the educator.
    const before = await count(table);
    const id = newId();
    // Here every answer but those of storage is lost, even that of a lookup for the stored row, so
    // the caller can only be told of the failure.
    expect((await unanswered(() => write(id))).error).toMatch('Network request failed');
    // The table stands on both sides so that a failing comparison names it.
    expect([table, await write(id)]).toEqual([table, expect.objectContaining({ error: null })]);
    // Two tries, one more row: the first was stored although its caller saw an error.
    expect([table, await count(table)]).toEqual([table, before + 1]);
  }
  await signOut();
});

test('a booking whose answer got lost is found, and told like any other', async () => {
  await signIn('parent@ecole.test', 'Ecole2027');
  // Going back to Monday takes at most six days, so this lies 29 to 35 days ahead. The last test
  // starts from 42 and 49 days and therefore lands in other weeks.
  const monday = localDay(startOfISOWeek(addDays(new Date(), 35)));
  const slot = (await fetchGardeSlots(school_id)).data!.find(
    ({ name }) => name === 'Garde du soir',
  )!;
  const id = newId();
  const care = () =>
    requestGardeReservation(school_id, adam, family_id, slot.id, monday, parent, id);
  // Only the request loses its answer. The lookup behind it gets through and must bring back the
  // row with the very id that was sent.
  expect(await unanswered(care, 'rpc_request_garde')).toMatchObject({ data: { id } });

  // A new id is made at each call, so the second call is no repeat of the first but another
  // booking for a week that is already taken.
  const week = () => bookMealWeeks(adam, [monday], [newId()]);
  expect((await unanswered(week, 'rpc_book_meal_weeks')).data).toHaveProperty('status');
  // Not booked, it is told as it is.
  expect((await unanswered(week, 'rpc_book_meal_weeks')).error).toMatch('Network request failed');
  await signOut();
});

test('what is taken away counts as gone, although the answer got lost', async () => {
  await signIn('directrice@ecole.test', 'Ecole2027');
  const id = newId();
  expect((await createPaymentRecord({ ...payment, id, received_by: director })).error).toBeNull();
  // The lost answer leads `orGone` to look for a confirmed payment with this id. It finds none
  // while the school can still be read, and so reports success.
  expect((await unanswered(() => cancelPayment(id), 'rpc_cancel_payment')).error).toBeNull();
  expect((await cancelPayment(id)).error).toBeNull();
  await signOut();

  await signIn('enseignante@ecole.test', 'Ecole2027');
  // A teacher may do neither. The payment is gone by now, yet a refusal has to stay a refusal:
  // `orGone` passes a denied error on before it looks for the row.
  expect((await deleteAnnouncement(announcement)).error).toMatch('NOT_CHANGED');
  expect((await cancelPayment(id)).error).toMatch('ACCESS_DENIED');
  await signOut();

  await signIn('directrice@ecole.test', 'Ecole2027');
  const remove = [() => deleteAnnouncement(announcement), () => deleteAlbum(album)];
  // Both deletions run twice in turn: the first round removes, the second finds nothing left and
  // must still answer without an error.
  for (const again of [...remove, ...remove]) expect((await again()).error).toBeNull();

  // Whoever was signed out from elsewhere finds nothing, and that is not gone.
  const last = newId();
  // Stays confirmed, so there is something that a lookup without rights would wrongly miss.
  await createPaymentRecord({ ...payment, id: last, received_by: director });
  const { data } = await supabase.auth.getSession();
  // Ends the session on the server only. The client still holds its token and goes on sending
  // requests with it.
  await supabase.auth.admin.signOut(data.session!.access_token, 'local');
  expect((await cancelPayment(last)).error).toMatch('ACCESS_DENIED');
  // A class that was deleted and one that can no longer be read both give an empty lookup. The
  // answer must not take the second for the first.
  expect((await deleteGroup(of(3, 3))).error).toMatch('NOT_CHANGED');
  await signOut();
});

test('what stands as a press wanted it is told as done, what was answered otherwise is not', async () => {
  await signIn('parent@ecole.test', 'Ecole2027');
  const paid = newId();
  const refused = newId();
  const meal = newId();
  const care = newId();
  const week = newId();
  const file = newId();
  // Two separate weeks for the same child: the first is booked as a whole, the second gets the
  // single meal and the childcare.
  const [monday, later] = [42, 49].map((ahead) =>
    localDay(startOfISOWeek(addDays(new Date(), ahead))),
  ) as [string, string];
  const slot = (await fetchGardeSlots(school_id)).data![0]!.id;
  const child = { family_id, school_id, child_first_name: 'Ines', child_last_name: 'Tazi' };
  // None of these needs another's row, so they can go out together. All must be stored before the
  // director signs in to decide on them.
  const asked = await Promise.all([
    declarePayment({ ...payment, id: paid, declared_by: parent }),
    declarePayment({ ...payment, id: refused, declared_by: parent }),
    requestMealReservation(school_id, adam, family_id, later, parent, meal),
    requestGardeReservation(school_id, adam, family_id, slot, later, parent, care),
    bookMealWeeks(adam, [monday], [week]),
    createEnrollmentDossier({ ...child, id: file, submitted_by: parent, status: 'soumis' }),
  ]);
  expect(asked.map(({ error }) => error)).toEqual(asked.map(() => null));
  await signOut();

  await signIn('directrice@ecole.test', 'Ecole2027');
  const group = [school_id, of(3, 3), teacher] as const;
  const nap = newId();
  // The nap has to be running before the presses below can end it.
  await startNap(school_id, adam, localDay(), '12:30', director, nap);
  type Press = () => Promise<Result<unknown>>;
  // Each entry holds a press and, where there is one, a contrary press that must fail afterwards.
  // They run in the order written, which matters for the meal and the childcare: they are
  // confirmed first and cancelled next.
  const presses: Record<string, [press: Press, otherwise?: Press]> = {
    payment: [() => confirmPayment(paid), () => rejectPayment(paid)],
    'refused payment': [() => rejectPayment(refused), () => confirmPayment(refused)],
    'meal that is confirmed': [() => validateMealReservation(meal, director)],
    meal: [
      () => cancelMealReservation(meal, school_id),
      () => validateMealReservation(meal, director),
    ],
    'childcare that is confirmed': [() => validateGardeReservation(care, director)],
    childcare: [
      () => cancelGardeReservation(care, school_id),
      () => validateGardeReservation(care, director),
    ],
    week: [() => cancelMealWeek(week)],
    nap: [() => endNap(nap, '14:00', 'calme'), () => endNap(nap, '14:10', 'agite')],
    file: [() => rejectDossier(file), () => requestDossierCorrection(file, 'Photo')],
    teacher: [() => removeTeacherFromGroup(...group)],
  };
  for (const [what, [press, otherwise]] of Object.entries(presses)) {
    // Only answers of database functions are lost here. `rejectPayment` updates the table
    // directly, so its first press is answered as usual and the repeat below is what tests it.
    expect([what, (await unanswered(press, '/rpc/')).error]).toEqual([what, null]);
    expect([what, (await press()).error]).toEqual([what, null]);
    // After `confirmPayment(paid)`, `rejectPayment(paid)` finds no waiting row to update and no
    // cancelled one standing, so its error remains.
    if (otherwise) expect([what, (await otherwise()).error]).not.toEqual([what, null]);
  }
  await signOut();
});
