/*
 * Checks the rules for children's absences and arrivals, for staff clock-ins, and for the days on
 * which a person is expected. The calls are made as parents, staff and the direction in turn,
 * because the same request is taken from one and refused to another. The tests share one database
 * and run in order, so fixed dates keep some of them apart. Where time has to pass, stored moments
 * are shifted or the database's clock is set.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { child, leaving, plus, refusal, school, setClock, startDemo, user } from './demo.ts';

const { backend, today, direction, teacher, parent, otherParent } = await startDemo();

/** The code of the refusal, if there is one. */
const justify = async (date: string, reason = 'Maladie', client = parent) =>
  refusal(
    await client.rpc('rpc_justify_absence', {
      p_student_id: child(1),
      p_date: date,
      p_reason: reason,
    }),
  );

test('an absence once justified stays so when the child is marked absent again', async () => {
  const date = '2026-03-02';
  // The conflict on child and date turns a second marking into an update of the same row, and it
  // asks for justified: false. The database has to keep the justification against that.
  const markAbsent = (client: typeof direction) =>
    client
      .from('student_absences')
      .upsert(
        { school_id: school, student_id: child(1), date, source: 'manual', justified: false },
        { onConflict: 'student_id,date' },
      );
  const read = async (client: typeof direction) =>
    (
      await client
        .from('student_absences')
        .select('justified, reason')
        .eq('student_id', child(1))
        .eq('date', date)
        .throwOnError()
    ).data;

  assert.equal((await markAbsent(parent)).error?.code, '42501');
  await markAbsent(teacher).throwOnError();
  assert.deepEqual(await read(parent), [{ justified: false, reason: null }]);
  assert.equal(await justify(date, 'Maladie', otherParent), 'ACCESS_DENIED');
  // A reason of blanks alone counts as none; otherwise the blanks around it are cut off, as the
  // read below shows.
  assert.equal(await justify(date, '  '), 'REASON_REQUIRED');
  assert.equal(await justify(date, ' Maladie '), undefined);
  await markAbsent(teacher).throwOnError();
  // Still true after the second marking, which wrote false.
  assert.deepEqual(await read(parent), [{ justified: true, reason: 'Maladie' }]);
  assert.deepEqual(await read(otherParent), []);
});

test('a child who has come is not absent, whoever says so', async () => {
  // The three days stand for an arrival alone, no entry at all, and an absence followed by an
  // arrival.
  const [came, missed, mistaken] = ['2026-03-09', '2026-03-10', '2026-03-11'];
  // Gives the refusal's code, or undefined when the row was taken.
  const write = async (table: 'pe_daily_records' | 'student_absences', date: string, more = {}) =>
    refusal(
      await teacher.from(table).insert({ school_id: school, student_id: child(1), date, ...more }),
    );
  const arrive = (date: string) =>
    write('pe_daily_records', date, {
      recorded_by: user(4),
      record_type: 'checkin',
      time: '08:05',
    });

  await arrive(came);
  // Once the arrival is there, neither the teacher can mark the absence nor the parent justify
  // one.
  assert.equal(await write('student_absences', came), 'ALREADY_CHECKED_IN');
  assert.equal(await justify(came), 'ALREADY_CHECKED_IN');
  assert.equal(await justify(missed), undefined, 'nobody has marked it');
  // Both are seen until the direction settles it: a reason is still taken.
  await write('student_absences', mistaken);
  assert.equal(await arrive(mistaken), undefined);
  assert.equal(await justify(mistaken), undefined);
});

test('the direction takes a child’s day back, with what the parent was told', async () => {
  // Looks for the child's latest arrival instead of naming a date, so the test follows whatever
  // days the data holds.
  const { data: arrival } = await teacher
    .from('pe_daily_records')
    .select('date')
    .eq('student_id', child(1))
    .eq('record_type', 'checkin')
    .order('date', { ascending: false })
    .limit(1)
    .single()
    .throwOnError();
  const remove = (client: typeof direction) =>
    client.rpc('rpc_delete_child_day', { p_student_id: child(1), p_date: arrival.date });
  // Tells three things as the parent sees them: whether the arrival is there, whether the day has
  // more than one entry, and how many notices speak of it. Only the first and the last may change
  // when the day is taken back.
  const left = async () => {
    const { data: rows } = await parent
      .from('pe_daily_records')
      .select('record_type')
      .eq('student_id', child(1))
      .eq('date', arrival.date)
      .throwOnError();
    const { data: notices } = await parent
      .from('notifications')
      .select('id')
      .eq('notification_type', `attendance:${arrival.date}`)
      .eq('entity_id', child(1))
      .throwOnError();
    return [rows.some((one) => one.record_type === 'checkin'), rows.length > 1, notices.length];
  };

  assert.deepEqual(await left(), [true, true, 1]);
  assert.equal(refusal(await remove(teacher)), 'ACCESS_DENIED');
  await remove(direction).throwOnError();
  assert.deepEqual(await left(), [false, true, 0], 'the rest of the journal stays');
  // A repeat finds nothing left to remove and must not fail.
  await remove(direction).throwOnError();
});

test('a reason does not bring today’s absence back once the direction has taken it back', async () => {
  const takeBack = () =>
    direction.rpc('rpc_delete_child_day', { p_student_id: child(1), p_date: today }).throwOnError();
  // Clears the day first, since an arrival on it would make the insert below fail with
  // ALREADY_CHECKED_IN.
  await takeBack();
  await teacher
    .from('student_absences')
    .insert({ school_id: school, student_id: child(1), date: today })
    .throwOnError();
  assert.equal(await justify(today), undefined);
  await takeBack();
  // The direction's decision outlasts the absence it removed. For tomorrow, where nothing was
  // taken back, the parent may still give a reason.
  assert.equal(await justify(today), 'NOT_CHANGED');
  assert.equal(await justify(plus(today, 1)), undefined, 'who tells ahead is heard');
});

test('a parent learns the open days, which hang on children it cannot see', async () => {
  // The range runs from the first to the last entry of a child that is not the parent's, as the
  // direction reads them.
  const { data: days } = await direction
    .from('pe_daily_records')
    .select('date')
    .eq('student_id', child(3))
    .order('date')
    .throwOnError();
  const range = { p_from: days[0]!.date, p_to: days.at(-1)!.date };
  const openDays = (client: typeof direction) =>
    client.rpc('get_school_open_days', { p_school_id: school, ...range });
  const { data: seen } = await openDays(parent).throwOnError();
  // Without this, two empty lists would pass as equal.
  assert.ok(seen.length > 20);
  assert.deepEqual(seen, (await openDays(direction).throwOnError()).data);
  assert.equal(refusal(await openDays(await backend.signIn('parent@autre.test'))), 'ACCESS_DENIED');
});

test('staff clock in and out once a day and may take the last one back for a while', async () => {
  const clock = (client: typeof direction, type: string, place = {}) =>
    client.rpc('rpc_clock_staff', { p_type: type, ...place });
  assert.equal(refusal(await clock(parent, 'arrivee')), 'ACCESS_DENIED');
  assert.equal(refusal(await clock(teacher, 'depart')), 'NO_ARRIVAL');
  // No place was given, so the zone is unknown, which is null and not false.
  assert.deepEqual((await clock(teacher, 'arrivee').throwOnError()).data, {
    in_zone: null,
    distance_m: null,
  });
  assert.equal(refusal(await clock(teacher, 'arrivee')), 'ALREADY_CLOCKED');

  await direction
    .from('school_config')
    .update({ geo_pointage_enabled: true, school_lat: 33.5731, school_lng: -7.5898 })
    .eq('school_id', school)
    .throwOnError();
  // One thousandth of a degree of latitude is 111 m; two are beyond the 150 m of the school.
  const place = { p_lat: 33.5751, p_lng: -7.5898, p_accuracy: 10 };
  // Being outside the zone is recorded but does not prevent the clock-out.
  assert.deepEqual((await clock(teacher, 'depart', place).throwOnError()).data, {
    in_zone: false,
    distance_m: 222,
  });

  // From here on `today` is the day's pair of clock-ins and hides the date of the same name above.
  const { data: today } = await teacher.rpc('rpc_my_staff_today').throwOnError();
  const { arrivee, depart } = today as Record<string, { user_id: string; timestamp: string }>;
  assert.deepEqual([arrivee!.user_id, depart!.user_id], [user(4), user(4)]);
  // Naming the type protects the arrival: after the departure is gone, a second 'depart' finds
  // nothing of its kind instead of falling on the arrival. Without a type the last clock-in is
  // meant.
  const cancel = (p_type?: string) => teacher.rpc('rpc_cancel_my_last_clock', { p_type });
  // The second is a repeat: the arrival stays.
  for (const type of ['depart', 'depart'])
    assert.deepEqual((await cancel(type).throwOnError()).data, { type });
  // Shifts the stored arrival back by 17 minutes in place of waiting until it is too old to be
  // taken back.
  await backend.db.query(
    `update public.staff_attendance set "timestamp" = "timestamp" - interval '17 minutes'
     where user_id = $1 and "timestamp" = $2`,
    [user(4), arrivee!.timestamp],
  );
  // Just after midnight that moment was yesterday.
  assert.ok(['TOO_LATE', 'NOT_FOUND'].includes(refusal(await cancel())!));
});

test('members see their own clock-ins, the direction everybody’s and removes a day', async () => {
  // Counts the different people among the visible clock-ins and gives the earliest moment.
  const people = async (client: typeof direction) => {
    const { data } = await client
      .from('staff_attendance')
      .select('"timestamp", user:users(id)')
      .order('timestamp')
      .throwOnError();
    return { people: new Set(data.map((one) => one.user.id)).size, first: data[0]?.timestamp };
  };
  assert.equal((await people(teacher)).people, 1);
  assert.equal((await people(direction)).people, 10);
  assert.equal((await people(parent)).people, 0);

  const { first } = await people(teacher);
  const removeDay = (client: typeof direction) =>
    client.rpc('rpc_delete_staff_day', { p_user_id: user(4), p_date: first!.slice(0, 10) });
  assert.equal(refusal(await removeDay(teacher)), 'ACCESS_DENIED');
  await removeDay(direction).throwOnError();
  // With the earliest day removed, a later clock-in is now the teacher's first.
  assert.notEqual((await people(teacher)).first, first);
});

test('a member justifies the own absence, the direction anybody’s', async () => {
  // Hides the helper of the same name above, which is for children.
  const justify = async (client: typeof direction, number: number) =>
    refusal(
      await client.rpc('rpc_justify_staff_absence', {
        p_user_id: user(number),
        p_date: '2026-03-03',
        p_reason: 'Formation',
      }),
    );
  assert.equal(await justify(teacher, 4), undefined);
  assert.equal(await justify(teacher, 5), 'ACCESS_DENIED');
  assert.equal(await justify(direction, 5), undefined);
  // A parent is refused even for its own id: this is for staff only.
  assert.equal(await justify(parent, 101), 'ACCESS_DENIED');
});

test('nobody is expected before coming to the school, nor from leaving to coming back', async () => {
  const ago = (days: number) => plus(today, -days);
  const { db } = backend;
  /** The days ago on which the person was here. */
  const here = async (client: typeof direction, person: string) => {
    const range = { p_from: ago(45), p_to: today };
    const { data } = await client
      .rpc('expected_days', { p_people: [person], ...range })
      .throwOnError();
    // Turns each date into its distance from today, so 0 is today. The result is undefined when
    // the caller gets no row for that person.
    return data[0]?.days.map((day) => (Date.parse(today) - Date.parse(day)) / 86_400_000);
  };

  await db.query('update public.students set created_at = $2 where id = $1', [child(5), ago(40)]);
  const left = '90000000-0000-4000-8000-000000000051';
  await direction
    .rpc('withdraw_student', { ...leaving(child(5), ago(37)), p_id: left })
    .throwOnError();
  // Entered 40 days ago and withdrawn 37 days ago: the day of leaving is no longer expected.
  assert.deepEqual(await here(direction, child(5)), [40, 39, 38]);
  await direction.rpc('cancel_withdrawal', { p_withdrawal_id: left }).throwOnError();
  // Cancelling the withdrawal brings back today, but not the days in between.
  assert.deepEqual(await here(teacher, child(5)), [40, 39, 38, 0]);
  await db.query('update public.student_withdrawals set cancelled_at = $2 where id = $1', [
    left,
    `${ago(2)}T12:00Z`,
  ]);
  // With the cancellation moved to two days ago, yesterday and today are expected, not the day of
  // the cancellation itself.
  assert.deepEqual(await here(teacher, child(5)), [40, 39, 38, 1, 0]);
  assert.equal(await here(parent, child(5)), undefined);
  // 45 days back and today make 46.
  assert.equal((await here(parent, child(1)))?.length, 46);

  // The account is 40 days old, but the hire date 30 days ago is what opens the expected days.
  await db.query('update private.accounts set created_at = $2, hire_date = $3 where id = $1', [
    user(4),
    ago(40),
    ago(30),
  ]);
  // Sets the database's clock back before the change, so that the status is recorded as changed on
  // that day.
  const setStatus = async (days: number, status: string) => {
    await setClock(db, `local::date - ${days} + time '10:00'`);
    await direction.from('users').update({ status }).eq('id', user(4)).throwOnError();
  };
  await setStatus(28, 'inactif');
  await setStatus(20, 'bloque');
  await setStatus(3, 'actif');
  await setClock(db, "local::date + time '10:00'");
  // Inactive from day 28 and blocked from day 20 are one absence. Active again on day 3, the
  // member is expected from day 2 on.
  assert.deepEqual(await here(direction, user(4)), [30, 29, 2, 1, 0]);
  const back = await backend.signIn('enseignante@ecole.test');
  assert.deepEqual(await here(back, user(4)), [30, 29, 2, 1, 0]);
  assert.equal(await here(back, user(5)), undefined);
});
