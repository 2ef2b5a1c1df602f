/*
 * Exercises the booking rules for school meals, meal weeks and childcare against one demo backend
 * that the tests share. Most steps call a database function as a parent, teacher or director,
 * compare the refusal code or the returned row, then read back the invoice, notices or
 * reservations it led to. Bookings stay in the database from one test to the next, so tests keep
 * apart by taking different months, Mondays or children; a new test needs days of its own.
 * Settings are reset before each test, but school year dates, the clock and a child's status must
 * be put back by the test that changes them.
 */
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';

import { wordNotice } from '../functions/_shared/notices.ts';

import { child, id, leaving, plus, refusal, school, setClock, startDemo, user } from './demo.ts';

const { backend, today, direction, teacher, parent, otherParent } = await startDemo();
/**
 * A date without a time is parsed as UTC midnight, so the UTC getter gives the same weekday
 * whatever the machine's time zone. Sunday is 0 and Saturday 6, which is why the filters use % 6 >
 * 0 for Monday to Friday.
 */
const weekdayOf = (day: string) => new Date(day).getUTCDay();
/** A month ahead in which nobody has booked anything yet. */
const weekdaysOfMonth = (ahead: number) => {
  const first = new Date(today);
  // Month and day are set in one call. Setting the month alone on the 31st would overflow into the
  // following month whenever the target month is shorter.
  first.setUTCMonth(first.getUTCMonth() + ahead, 1);
  // 28 days exist in any month and hold four of each weekday, so the result has 20 weekdays and,
  // for example, four Mondays. Days 29 to 31 are left out.
  return Array.from({ length: 28 }, (_, count) =>
    plus(first.toISOString().slice(0, 10), count),
  ).filter((day) => weekdayOf(day) % 6 > 0);
};
/** Of this week. */
const monday = plus(today, -((weekdayOf(today) + 6) % 7));
/** Weekdays, three weeks ahead and later, when nobody has booked anything yet. */
const coming = Array.from({ length: 60 }, (_, count) => plus(today, 21 + count));
/**
 * The 60 days run from today + 21 to today + 80. A month taken four ahead starts at least 89 days
 * from today, so these days don't collide with those of weekdaysOfMonth(4) and later.
 */
const days = coming.filter((day) => weekdayOf(day) % 6 > 0);
/**
 * 60 days are eight weeks and four days, so there are at least eight Mondays and the indexes up to
 * 6 used below exist.
 */
const mondays = coming.filter((day) => weekdayOf(day) === 1);
/**
 * Moves the start of the school years and puts their end 300 days ahead of the database's current
 * date. Tests that move the start past a booking must call it again with today - 200, or later
 * bookings meet the wrong year.
 */
const beginYear = (day: string) =>
  backend.db.exec(
    `update public.school_years set start_date = '${day}', end_date = current_date + 300`,
  );
await beginYear(plus(today, -200));

/**
 * The text goes into the SQL as it stands, so one call can set several columns, and strings inside
 * it would need their own quotes.
 */
const settings = (changes: string) =>
  backend.db.exec(`update public.school_config set ${changes} where school_id = '${school}'`);
// The prices here have to agree with the defaults and totals below: eat offers 30 unless told
// otherwise, and a week is expected to cost 130. Bookings and invoices are not reset.
beforeEach(() =>
  settings(`cantine_occasionnel_prix = 30, cantine_auto_confirm = true, cantine_occasional_enabled = true,
            cantine_week_enabled = true, cantine_week_price = 130, garde_auto_confirm = true`),
);

/**
 * Looks the client up by object identity to find the user id it books under. A client signed in
 * inside a test is not in the map and gets user(201), as the director of the other school does.
 */
const idOf = (client: typeof direction) =>
  new Map([
    [direction, user(1)],
    [teacher, user(4)],
    [parent, user(101)],
    [otherParent, user(102)],
  ]).get(client) ?? user(201);

type Choice = { number?: number; family?: number; amount?: number };

/**
 * The amount is what the family was shown, and a parent's booking is refused with PRICE_CHANGED
 * when it differs from the school's price. Called without choices, it books child 2 of family 1 at
 * 30.
 */
const eat = (
  client: typeof direction,
  date: string,
  { number = 2, family = 1, amount = 30 }: Choice = {},
) =>
  client.rpc('create_occasional_meal_and_bill', {
    p_school_id: school,
    p_student_id: child(number),
    p_family_id: id(6, family),
    p_school_year_id: id(2, 1),
    p_date: date,
    p_reserved_by: idOf(client),
    p_amount: amount,
    p_method: '',
  });
/**
 * The default of 40 matches the slot that the childcare test creates. Bookings in the evening slot
 * must pass that slot's own price instead. The cheque method shows up later in the text of the
 * invoice line.
 */
const stay = (
  client: typeof direction,
  slot: string,
  date: string,
  { number = 2, family = 1, amount = 40 }: Choice = {},
) =>
  client.rpc('create_occasional_garde_and_bill', {
    p_school_id: school,
    p_student_id: child(number),
    p_family_id: id(6, family),
    p_school_year_id: id(2, 1),
    p_garde_slot_id: slot,
    p_date: date,
    p_reserved_by: idOf(client),
    p_amount: amount,
    p_method: 'cheque',
  });
const eveningSlot = async () => {
  const { data } = await parent
    .from('garde_slots')
    .select('id, price')
    .eq('name', 'Garde du soir')
    .single()
    .throwOnError();
  return data;
};
/**
 * Serves both sides: a parent gets out of a booking with it, and the school refuses a request that
 * is still waiting with the same call.
 */
const notEat = (client: typeof direction, reservation: string) =>
  client.rpc('rpc_delete_meal_reservation', {
    p_reservation_id: reservation,
    p_school_id: school,
  });
const bookWeeks = (client: typeof direction, weeks: string[], number = 2) =>
  client.rpc('rpc_book_meal_weeks', { p_student_id: child(number), p_week_starts: weeks });
const cancelWeek = (client: typeof direction, booking: string) =>
  client.rpc('rpc_cancel_meal_week', { p_booking_id: booking });

/**
 * This shape is asserted by a cast on the answer of get_cantine_booking_context, not checked at
 * run time, so a renamed field would surface as undefined in an assertion.
 */
type WeekBooking = {
  id: string;
  week_start: string;
  status: string;
  days: string[];
  price: number;
  invoice_id: string | null;
  invoice_status: string | null;
};
const contextOf = async (client: typeof direction, number = 2) =>
  (await client.rpc('get_cantine_booking_context', { p_student_id: child(number) }).throwOnError())
    .data as Record<string, unknown> & { week_bookings: WeekBooking[] };
/**
 * Dates written as year-month-day sort as text in calendar order, so a string comparison is
 * enough. The lower bound keeps out weeks that begin before the ones a test is about.
 */
const weeksFrom = async (start: string) =>
  (await contextOf(parent)).week_bookings.filter((week) => week.week_start >= start);

/**
 * Lines come back in the order they were created, so the deepEqual checks on several lines don't
 * depend on how the database happens to return them. The exclamation mark only quiets the type
 * checker; a null id is not handled.
 */
const invoiceOf = async (invoice: string | null) =>
  (
    await parent
      .from('invoices')
      .select('status, total_mad, invoice_lines(description, amount_mad)')
      .eq('id', invoice!)
      .order('created_at', { referencedTable: 'invoice_lines' })
      .single()
      .throwOnError()
  ).data;
/**
 * Money the school has received, recorded by the direction. It lowers what is left to pay at once:
 * 10 on an invoice of 30 makes it partiel.
 */
const pay = (invoice: string | null, amount: number) =>
  direction
    .rpc('rpc_create_payment', {
      p_invoice_id: invoice!,
      p_family_id: id(6, 1),
      p_school_id: school,
      p_amount_mad: amount,
      p_method: 'especes',
      p_received_by: user(1),
      p_payment_date: today,
    })
    .throwOnError();
/**
 * Money the parent says is on its way. The tests below expect it to block cancelling just as
 * received money does, until the payment is set to annule.
 */
const declare = (invoice: string | null, amount: number) =>
  parent
    .rpc('rpc_declare_payment', {
      p_invoice_id: invoice!,
      p_family_id: id(6, 1),
      p_school_id: school,
      p_amount_mad: amount,
      p_method: 'virement',
      p_declared_by: user(101),
      p_payment_date: today,
    })
    .throwOnError();
const notices = async (client: typeof direction, kind: string) =>
  (await client.from('notifications').select('details, action_url').eq('kind', kind).throwOnError())
    .data;

test('a meal is booked in time when noon is far enough away on the school’s own clock', async () => {
  // Lagos is an hour ahead of UTC all year, Tokyo nine.
  const cases = [
    ['24h', 'Africa/Lagos', '2027-06-07T10:59Z', '2027-06-08'],
    ['24h', 'Africa/Lagos', '2027-06-07T11:00Z', '2027-06-08'],
    ['24h', 'Africa/Lagos', '2027-06-07T11:01Z', '2027-06-09'],
    ['48h', 'Africa/Lagos', '2027-06-07T11:01Z', '2027-06-10'],
    ['12h', 'Africa/Lagos', '2027-06-06T23:00Z', '2027-06-07'],
    ['12h', 'Africa/Lagos', '2027-06-06T23:01Z', '2027-06-08'],
    ['24h', 'Asia/Tokyo', '2027-06-07T10:59Z', '2027-06-09'],
  ];
  // Noon in Lagos is 11:00 UTC. At 11:00 exactly, noon the next day is 24 hours off and still
  // counts; at 11:01 it is 23 hours 59 minutes off, so the first day moves to the 9th. In Tokyo
  // 10:59 UTC is already 19:59, only 16 hours and a minute before the next noon, so the 8th is out
  // there too.
  for (const [deadline, timezone, moment, first] of cases) {
    // The deadline and time zone are laid over a config row inside the query, so nothing is
    // stored, and the moment is passed in, so the clock need not be moved.
    const { rows } = await backend.db.query<{ day: string }>(
      `select private.first_meal_day(jsonb_populate_record(c, $1), $2)::text as day
       from public.school_config c limit 1`,
      [{ cantine_reservation_deadline: deadline, timezone }, moment],
    );
    assert.equal(rows[0]!.day, first, `${deadline} ${timezone} ${moment}`);
  }
});

/**
 * Turns 2027-06-08 into 08/06/2027, the form used in invoice lines and notices.
 */
const french = (day: string) => day.split('-').reverse().join('/');

test('a parent books a day once, at the school’s price, and gets out of it unpaid', async () => {
  const [day] = weekdaysOfMonth(4) as [string];
  assert.equal(refusal(await eat(parent, day, { amount: 1 })), 'PRICE_CHANGED');
  // The three requests are sent without waiting for one another, so this also covers bookings that
  // race for the same day. Which one wins is not fixed.
  const answers = await Promise.all([eat(parent, day), eat(parent, day), eat(teacher, day)]);
  // Sorting puts undefined, the answer without a refusal, last whichever request won.
  assert.deepEqual(answers.map(refusal).sort(), ['DAY_TAKEN', 'DAY_TAKEN', undefined]);
  const meal = answers.find(({ data }) => data)!.data!;
  assert.deepEqual([meal.status, meal.billed], ['confirmee', true]);
  assert.deepEqual(await invoiceOf(meal.invoice_id), {
    status: 'en_attente',
    total_mad: 30,
    invoice_lines: [{ description: `Repas du ${french(day)}`, amount_mad: 30 }],
  });

  assert.equal(refusal(await notEat(otherParent, meal.id)), 'ACCESS_DENIED');
  await notEat(parent, meal.id).throwOnError();
  // Cancelling a second time is accepted without an error, unlike cancelling a week twice, which
  // gives WEEK_NOT_FOUND.
  await notEat(parent, meal.id).throwOnError();
  assert.equal((await invoiceOf(meal.invoice_id)).status, 'annule');

  const { data: again } = await eat(parent, day).throwOnError();
  // A cancelled meal frees its day, so the same day could be booked again above. With 10 of its 30
  // paid, the parent and the direction are both refused, each with a code of its own.
  await pay(again.invoice_id, 10);
  assert.equal(refusal(await notEat(parent, again.id)), 'BOOKING_PAID');
  assert.equal(refusal(await notEat(direction, again.id)), 'PAYMENT_FIRST');
  assert.equal((await invoiceOf(again.invoice_id)).status, 'partiel');
});

test('the days of a month collect on one invoice until money is on its way for it', async () => {
  const [one, two, three, four] = weekdaysOfMonth(5) as [string, string, string, string];
  const book = async (day: string, changes?: Choice) =>
    (await eat(parent, day, changes).throwOnError()).data;
  const first = await book(one);
  const second = await book(two);
  const evening = await eveningSlot();
  const { data: care } = await stay(direction, evening.id, two, {
    amount: evening.price,
  }).throwOnError();
  // A meal booked by the parent and childcare booked by the direction land on the same invoice, as
  // they are for the same child and month: 30 + 30 + 50 makes 110.
  assert.deepEqual([second.invoice_id, care.invoice_id], [first.invoice_id, first.invoice_id]);
  assert.deepEqual(await invoiceOf(first.invoice_id), {
    status: 'en_attente',
    total_mad: 110,
    invoice_lines: [
      { description: `Repas du ${french(one)}`, amount_mad: 30 },
      { description: `Repas du ${french(two)}`, amount_mad: 30 },
      { description: `Garde du ${french(two)}, 16:30 - 18:30 (par chèque)`, amount_mad: 50 },
    ],
  });
  assert.notEqual((await book(weekdaysOfMonth(6)[0]!)).invoice_id, first.invoice_id);

  // What has come pays for the rest, so one lunch can still go, and the second no more.
  await pay(first.invoice_id, 79.5);
  assert.notEqual((await book(three)).invoice_id, first.invoice_id);
  // 79.50 has been paid. Without the first lunch the invoice is 110 - 30 = 80, which still covers
  // that; without the second as well it would be 50, less than what was paid, so that one is
  // refused.
  await notEat(parent, first.id).throwOnError();
  assert.equal(refusal(await notEat(parent, second.id)), 'BOOKING_PAID');
  const { status, total_mad, invoice_lines } = await invoiceOf(first.invoice_id);
  assert.deepEqual([status, total_mad, invoice_lines.length], ['partiel', 80, 2]);

  const next = await book(four);
  await declare(next.invoice_id, 30);
  // The first day is free again since its lunch was cancelled above. The declared 30 is enough to
  // close the invoice of the day before it to new bookings.
  const later = await book(one);
  assert.notEqual(later.invoice_id, next.invoice_id);
  // An invoice whose due date has passed takes no further days either, so the date is moved to
  // yesterday directly in the database. Index 6 below is a day this test has not used yet.
  await backend.db.query('update public.invoices set due_date = $1 where id = $2', [
    plus(today, -1),
    later.invoice_id,
  ]);
  assert.notEqual((await book(weekdaysOfMonth(5)[6]!)).invoice_id, later.invoice_id);
});

test('what keeps a parent from a meal, and the school from some of it only', async () => {
  // Five days after a Monday. It is refused to the parent in the cases below and then booked by
  // the teacher, so opening days bind the family but not the staff.
  const saturday = plus(mondays[0]!, 5);
  const cases: [string, typeof direction, string, Choice?][] = [
    ['ACCESS_DENIED', otherParent, days[1]!],
    ['ACCESS_DENIED', await backend.signIn('directrice@autre.test'), days[1]!],
    ['NO_FAMILY', parent, days[1]!, { family: 2 }],
    ['SUBSCRIBED', parent, days[1]!, { number: 1 }],
    ['NO_SCHOOL_YEAR', parent, plus(today, 400)],
    ['NO_OPEN_DAY', parent, saturday],
    ['DEADLINE', parent, monday],
  ];
  // These run one after the other and are all refused, so days[1] is still free when the teacher
  // books it further down.
  for (const [code, client, day, choice] of cases) {
    assert.equal(refusal(await eat(client, day, choice)), code);
  }
  await eat(teacher, saturday).throwOnError();
  const { lunch_subscriber, subscriptions } = await contextOf(parent, 1);
  assert.equal(lunch_subscriber, true);
  assert.deepEqual(subscriptions, [
    { kind: 'lunch', subscribed: true },
    { kind: 'breakfast', subscribed: false },
    { kind: 'snack', subscribed: false },
  ]);

  // The switch stops single bookings by parents; the teacher can still make one.
  await settings('cantine_occasional_enabled = false');
  assert.equal(refusal(await eat(parent, days[1]!)), 'DAY_DISABLED');
  await eat(teacher, days[1]!).throwOnError();

  const status = (value: string) =>
    backend.db.query('update public.students set status = $1 where id = $2', [value, child(2)]);
  await status('paiement_requis');
  assert.equal(refusal(await eat(parent, days[2]!)), 'STUDENT_INACTIVE');
  assert.equal((await contextOf(parent)).student_active, false);
  // Child 2 is the default child of the booking helpers, so later tests would be refused with
  // STUDENT_INACTIVE if the status were left as it is.
  await status('actif');
});

test('a school that answers itself is asked, and bills when it says yes', async () => {
  await settings('cantine_auto_confirm = false');
  const [day, refused] = weekdaysOfMonth(7) as [string, string];
  const { data: asked } = await eat(parent, day).throwOnError();
  // A request has no invoice until the school accepts it.
  assert.deepEqual([asked.status, asked.billed, asked.invoice_id], ['en_attente', false, null]);
  assert.deepEqual((await notices(direction, 'meal_request'))[0]!.details, {
    name: 'Adam El Idrissi',
  });
  // The family pays what it was shown.
  await settings('cantine_occasionnel_prix = 45');

  const validate = (client: typeof direction) =>
    client.rpc('rpc_validate_meal_reservation', {
      p_reservation_id: asked.id,
      p_validated_by: idOf(client),
    });
  assert.equal(refusal(await validate(parent)), 'ACCESS_DENIED');
  // Asked for in the school year before.
  await beginYear(plus(day, 1));
  assert.equal(refusal(await validate(direction)), 'NO_SCHOOL_YEAR');
  await beginYear(plus(today, -200));
  await validate(direction).throwOnError();
  assert.equal(refusal(await validate(direction)), 'BOOKING_CLOSED');
  assert.equal((await notices(parent, 'meal_confirmed')).length, 1);
  const { data: meal } = await parent
    .from('meal_reservations')
    .select('status, invoice_id')
    .eq('id', asked.id)
    .single()
    .throwOnError();
  assert.equal(meal.status, 'confirmee');
  // The meal was asked for at 30 and the price is 45 by now, so the total shows that the amount is
  // kept with the request. The second request below is made at 45.
  assert.equal((await invoiceOf(meal.invoice_id)).total_mad, 30);

  const { data: second } = await eat(parent, refused, { amount: 45 }).throwOnError();
  // Removing a request that was not yet accepted sends the family a refusal notice and leaves the
  // invoice of the accepted meal at 30.
  await notEat(direction, second.id).throwOnError();
  assert.deepEqual((await notices(parent, 'meal_refused'))[0]!.details, {
    name: 'Adam',
    date: refused,
  });
  assert.equal((await invoiceOf(meal.invoice_id)).total_mad, 30);
});

test('weeks are booked all or none, and cancelled whole', async () => {
  // Skips the first three Mondays. The third week gets a single lunch on its Wednesday, which is
  // what makes it fail with DAY_TAKEN below.
  const [, , , first, second, third] = mondays as [string, string, string, string, string, string];
  await eat(parent, plus(third, 2)).throwOnError();
  const cases: [string, string[]][] = [
    ['NO_WEEK', []],
    ['BAD_WEEK', [first, plus(second, 1)]],
    ['NO_OPEN_DAY', [first, plus(monday, 700)]],
    ['WEEK_STARTED', [first, monday]],
    ['WEEK_TAKEN', [first, first]],
    ['DAY_TAKEN', [first, third]],
  ];
  // Apart from the empty list, each list starts with a week that could be booked alone. If a
  // refused call kept the good part, the check for no weeks further down would find it.
  for (const [code, weeks] of cases) assert.equal(refusal(await bookWeeks(parent, weeks)), code);
  assert.equal(refusal(await bookWeeks(parent, [first], 1)), 'SUBSCRIBED');
  assert.equal(refusal(await bookWeeks(otherParent, [first])), 'ACCESS_DENIED');
  await settings('cantine_week_price = null');
  assert.equal(refusal(await bookWeeks(parent, [first])), 'WEEK_PRICE_MISSING');
  await settings('cantine_week_enabled = false');
  // The week price is still null here, so this also shows that the switch is looked at before the
  // price.
  assert.equal(refusal(await bookWeeks(parent, [first])), 'WEEK_DISABLED');
  assert.deepEqual(await weeksFrom(first), []);

  await settings('cantine_week_enabled = true, cantine_week_price = 130');
  const { data: booked } = await bookWeeks(parent, [first, second]).throwOnError();
  assert.deepEqual(booked, { status: 'confirmee' });
  const [one, two] = (await weeksFrom(first)) as [WeekBooking, WeekBooking];
  assert.deepEqual(
    one.days,
    [0, 1, 2, 3, 4].map((count) => plus(first, count)),
  );
  assert.deepEqual([one.price, one.invoice_status], [130, 'en_attente']);
  // Each week has an invoice of its own, unlike single days, which collect by month. This is what
  // lets one week be paid while the other is cancelled.
  assert.notEqual(one.invoice_id, two.invoice_id);

  const { data: meals } = await parent
    .from('meal_reservations')
    .select('id, date')
    .in('date', one.days)
    .throwOnError();
  assert.equal(meals.length, 5);
  assert.equal(refusal(await eat(parent, one.days[2]!)), 'DAY_TAKEN');
  // A day that belongs to a week cannot be given back alone; the week has to be cancelled as a
  // whole.
  assert.equal(refusal(await notEat(parent, meals[0]!.id)), 'WEEK_DAY');

  // Money under way counts as paid, until the school has refused it.
  await declare(two.invoice_id, 130);
  assert.equal(refusal(await cancelWeek(parent, two.id)), 'WEEK_PAID');
  assert.equal(refusal(await cancelWeek(direction, two.id)), 'PAYMENT_FIRST');
  await direction
    .from('payments')
    .update({ status: 'annule' })
    .eq('invoice_id', two.invoice_id!)
    .throwOnError();
  await cancelWeek(direction, two.id).throwOnError();
  assert.equal(refusal(await cancelWeek(otherParent, one.id)), 'ACCESS_DENIED');
  await cancelWeek(parent, one.id).throwOnError();
  assert.equal(refusal(await cancelWeek(parent, one.id)), 'WEEK_NOT_FOUND');
  assert.equal((await invoiceOf(one.invoice_id)).status, 'annule');
  // Cancelling the week frees its days, so the Wednesday that was DAY_TAKEN before can now be
  // booked singly.
  await eat(parent, one.days[2]!).throwOnError();
});

test('one yes confirms the whole week, which then has its deadline', async () => {
  await settings('cantine_auto_confirm = false');
  const start = mondays[6]!;
  assert.deepEqual((await bookWeeks(parent, [start]).throwOnError()).data, {
    status: 'en_attente',
  });
  const { data: days } = await parent
    .from('meal_reservations')
    .select('id, status')
    .gte('date', start)
    .throwOnError();
  const validate = () =>
    direction.rpc('rpc_validate_meal_reservation', {
      p_reservation_id: days[3]!.id,
      p_validated_by: user(1),
    });
  await beginYear(plus(start, 1));
  assert.equal(refusal(await validate()), 'NO_SCHOOL_YEAR');
  await beginYear(plus(today, -200));
  await validate().throwOnError();
  const [week] = await weeksFrom(start);
  assert.equal(week!.status, 'confirmee');
  assert.equal((await invoiceOf(week!.invoice_id)).total_mad, 130);

  // PostgreSQL arrays count from 1, so this replaces the first day of the week. With today in it
  // the parent is past the deadline without the clock being moved, while the direction can still
  // cancel.
  await backend.db.query('update public.meal_week_bookings set days[1] = $1 where id = $2', [
    today,
    week!.id,
  ]);
  assert.equal(refusal(await cancelWeek(parent, week!.id)), 'DEADLINE');
  await cancelWeek(direction, week!.id).throwOnError();
  const [notice] = await notices(parent, 'meal_week_confirmed');
  // The link has to carry the Monday of the week and the child. The question mark is escaped
  // because it would otherwise make the letter before it optional.
  assert.match(
    notice!.action_url!,
    new RegExp(`/parent-menu\\?date=${start}&studentId=${child(2)}&`),
  );
});

test('a month invoiced with canteen and childcare has them in it, also after the child unsubscribed', async () => {
  const [day] = weekdaysOfMonth(9) as [string];
  // The first Monday falls on the 7th at the latest, so its five days stay inside the month that
  // is invoiced below.
  const start = weekdaysOfMonth(9).find((one) => weekdayOf(one) === 1)!;
  const { data: fees } = await direction
    .from('fee_types')
    .select('id')
    .in('name', ['Cantine', 'Garde'])
    .throwOnError();
  const { data: invoice } = await direction
    .rpc('rpc_create_invoice', {
      p_school_id: school,
      p_school_year_id: id(2, 1),
      p_family_id: id(6, 1),
      p_student_id: child(2),
      p_total_mad: 1000,
      p_lines: fees.map((fee) => ({
        fee_type_id: fee.id,
        amount_mad: 500,
        covered_periods: [day.slice(0, 7)],
      })),
    })
    .throwOnError();
  // Child 2 has no canteen subscription; the invoice covering the month is enough to count as one.
  // The amounts are 500 for each of the two fees.
  assert.equal(refusal(await eat(parent, day)), 'SUBSCRIBED');
  assert.equal(refusal(await bookWeeks(parent, [start])), 'SUBSCRIBED');
  const evening = await eveningSlot();
  const { data: care } = await stay(direction, evening.id, day, {
    amount: evening.price,
  }).throwOnError();
  // Childcare is not refused in a month that includes it: the place is confirmed and there is
  // nothing to invoice.
  assert.deepEqual([care.status, care.invoice_id], ['confirmee', null]);
  // The invoice covers one month, so a day in the month before is still booked as usual. Once the
  // invoice is cancelled, the covered month opens up again too.
  await eat(parent, weekdaysOfMonth(8).at(-1)!).throwOnError();
  await direction.from('invoices').update({ status: 'annule' }).eq('id', invoice.id).throwOnError();
  await bookWeeks(parent, [start]).throwOnError();
});

test('a single booking is paid once, alone or with what includes it', async () => {
  const lina = { number: 1 };
  const subscribe = (is_active: boolean) =>
    direction
      .from('student_services')
      .update({ is_active })
      .match({ student_id: child(1), service: 'cantine' })
      .throwOnError();
  // Child 1 starts out subscribed and would be refused single meals and weeks until this is
  // switched off.
  await subscribe(false);
  const [first, second] = weekdaysOfMonth(6).filter((day) => weekdayOf(day) === 1) as [
    string,
    string,
  ];
  const { data: meal } = await eat(parent, second, lina).throwOnError();
  await bookWeeks(parent, [first], 1).throwOnError();
  // Gives the amounts still billed singly for the week of the first Monday and the lunch of the
  // second, in that order. The inner join is needed so that lines on cancelled invoices or those
  // of another child drop out of the result.
  const alone = async () =>
    (
      await parent
        .from('invoice_lines')
        .select('amount_mad, invoices!inner()')
        .in('booking_day', [first, second])
        .eq('invoices.student_id', child(1))
        .neq('invoices.status', 'annule')
        .order('booking_day')
        .throwOnError()
    ).data.map(({ amount_mad }) => amount_mad);
  assert.deepEqual(await alone(), [130, 30]);

  const { data: canteen } = await direction
    .from('fee_types')
    .select('id')
    .eq('name', 'Cantine')
    .single()
    .throwOnError();
  const billMonth = async () => {
    const covered_periods = [first.slice(0, 7)];
    const { data } = await direction
      .rpc('rpc_create_invoice', {
        p_school_id: school,
        p_school_year_id: id(2, 1),
        p_family_id: id(6, 1),
        p_student_id: child(1),
        p_total_mad: 550,
        p_lines: [{ fee_type_id: canteen.id, amount_mad: 550, covered_periods }],
      })
      .throwOnError();
    return data.id;
  };
  const cancel = (table: 'invoices' | 'payments', row: string) =>
    direction.from(table).update({ status: 'annule' }).eq('id', row).throwOnError();
  const { data: declared } = await declare(meal.invoice_id, 30);
  // The month's invoice includes both bookings, so the week's 130 goes. The lunch's 30 stays while
  // its payment is under way and goes once that payment is cancelled; cancelling the month's
  // invoice brings both back.
  const month = await billMonth();
  assert.deepEqual(await alone(), [30], 'its payment is on the way');
  await cancel('payments', (declared as { payment_id: string }).payment_id);
  assert.deepEqual(await alone(), []);
  await cancel('invoices', month);
  assert.deepEqual(await alone(), [130, 30]);

  await subscribe(true);
  assert.deepEqual(await alone(), [], 'the coming month will be billed whole');
  // Billing the month and cancelling it again changes nothing while the child is subscribed,
  // because the month is still to come.
  await cancel('invoices', await billMonth());
  assert.deepEqual(await alone(), []);
  await subscribe(false);
  assert.deepEqual(await alone(), [130, 30]);
  // Moves the clock into the month of the bookings, where subscribing no longer takes them off.
  // The subscription is ended before the clock goes back, since in a coming month it would take
  // them off.
  await setClock(backend.db, `timestamp '${first} 10:00'`);
  await subscribe(true);
  assert.deepEqual(await alone(), [130, 30], 'nobody bills the present month whole any more');
  await subscribe(false);
  await setClock(backend.db, "local::date + time '10:00'");

  const invoiceAll = () =>
    direction
      .rpc('auto_generate_invoices', { p_school_id: school, p_period: first.slice(0, 7) })
      .throwOnError();
  // The first run happens while the child is unsubscribed, so a subscription afterwards does not
  // cover the bookings by itself. The second run bills the canteen, and only then do they go.
  await invoiceAll();
  await subscribe(true);
  assert.deepEqual(await alone(), [130, 30], 'the coming month was invoiced without the canteen');
  await invoiceAll();
  assert.deepEqual(await alone(), []);

  // As if it had been invoiced by hand, ahead of the run.
  await backend.db.exec('delete from public.auto_invoice_runs');
  // With the run's record gone, the month could look like one still to be billed. The
  // do_not_regenerate mark rules that out, so the single bookings have to be paid again although
  // the child is subscribed.
  await direction
    .from('invoices')
    .update({ status: 'annule', do_not_regenerate: true })
    .match({ student_id: child(1), period: first.slice(0, 7) })
    .throwOnError();
  assert.deepEqual(await alone(), [130, 30], 'no run bills that month whole any more');
});

test('the last childcare place goes to one family, and the direction may add to it', async () => {
  const day = mondays[0]!;
  const { data: slot } = await direction
    .from('garde_slots')
    .insert({ school_id: school, start_time: '16:30', end_time: '18:00', capacity: 1, price: 40 })
    .select()
    .single()
    .throwOnError();
  const book = (client: typeof direction, choice: Choice = {}, date = day) =>
    stay(client, slot.id, date, choice);
  // Asked as the other parent, so the number includes places taken by a family that is not theirs.
  const used = async () =>
    (
      await otherParent
        .rpc('rpc_garde_slot_used', { p_garde_slot_id: slot.id, p_date: day })
        .throwOnError()
    ).data;
  const leave = (client: typeof direction, reservation: string) =>
    client.rpc('rpc_delete_garde_reservation', {
      p_reservation_id: reservation,
      p_school_id: school,
    });
  const rayan = { number: 3, family: 2 };

  assert.equal(refusal(await book(parent, { amount: 0 })), 'PRICE_CHANGED');
  assert.equal(refusal(await book(parent, rayan)), 'ACCESS_DENIED');
  assert.equal(refusal(await book(teacher)), 'ACCESS_DENIED');
  // Today and the Saturday of that week.
  for (const closed of [today, plus(day, 5)]) {
    assert.equal(refusal(await book(parent, {}, closed)), 'SLOT_CLOSED');
  }
  // The first weekday eleven months ahead is at least 304 days away, past the end of the school
  // year at 300. The parent is stopped there and the direction is not.
  const afterTheYear = weekdaysOfMonth(11)[0]!;
  assert.equal(refusal(await book(parent, {}, afterTheYear)), 'SLOT_CLOSED');
  await book(direction, {}, afterTheYear).throwOnError();
  const { data: taken } = await book(parent).throwOnError();
  // The invoice may hold another day of the demo's too.
  const line = (invoice: Awaited<ReturnType<typeof invoiceOf>>) =>
    invoice.invoice_lines.filter(({ description }) =>
      description.startsWith(`Garde du ${french(day)},`),
    );
  assert.deepEqual(line(await invoiceOf(taken.invoice_id)), [
    { description: `Garde du ${french(day)}, 16:30 - 18:00 (par chèque)`, amount_mad: 40 },
  ]);
  // The only place is taken by this same child, so the double booking is reported ahead of the
  // full slot.
  assert.equal(refusal(await book(parent)), 'ALREADY_BOOKED');
  assert.equal(await used(), 1);
  assert.equal(refusal(await book(otherParent, rayan)), 'SLOT_FULL');
  // Family 4's Ilyas (5) is subscribed to the childcare: nothing more to pay.
  const { data: added } = await book(direction, { number: 5, family: 4 }).throwOnError();
  assert.deepEqual([added.status, added.invoice_id, await used()], ['confirmee', null, 2]);

  await leave(direction, added.id).throwOnError();
  assert.equal(refusal(await leave(otherParent, taken.id)), 'ACCESS_DENIED');
  await leave(parent, taken.id).throwOnError();

  await settings('garde_auto_confirm = false');
  const { data: asked } = await book(otherParent, rayan).throwOnError();
  // A request that still waits for an answer already holds its place, so the count is 1.
  assert.deepEqual([asked.status, asked.billed, await used()], ['en_attente', false, 1]);
  assert.deepEqual(await notices(direction, 'childcare_request'), [
    { details: { date: day }, action_url: `/(screens)/garde?date=${day}` },
  ]);
  const validate = () =>
    direction.rpc('rpc_validate_garde_reservation', {
      p_reservation_id: asked.id,
      p_validated_by: user(1),
    });
  await validate().throwOnError();
  assert.equal(refusal(await validate()), 'BOOKING_CLOSED');
  // What the school books by itself is no news, but where its last word was that the day is cancelled.
  const confirmed = async () => (await notices(otherParent, 'childcare_confirmed')).length;
  // Booked for the next day by the direction, with no notice to the family: the count stays at the
  // one from the validation. After the cancellation below, the same kind of booking does send one,
  // which makes 2.
  await book(direction, rayan, plus(day, 1)).throwOnError();
  assert.equal(await confirmed(), 1);
  await leave(direction, asked.id).throwOnError();
  const kind = 'childcare_cancelled';
  const [cancelled] = await notices(otherParent, kind);
  // The child may stay in another slot of that day.
  const { body } = wordNotice({ ...cancelled!, kind, title: null, body: null }, 'fr');
  assert.equal(body, `Rayan : ${french(day)} · 16:30`);
  const { data: renewed } = await book(direction, rayan).throwOnError();
  assert.equal(await confirmed(), 2);

  // The bookings outlive their slot, and keep its times.
  await direction.from('garde_slots').delete().eq('id', slot.id).throwOnError();
  const { data: kept } = await otherParent
    .from('garde_reservations')
    .select('status, start_time, end_time, slot:garde_slots(start_time)')
    .eq('id', renewed.id)
    .throwOnError();
  assert.deepEqual(kept, [
    { status: 'confirmee', start_time: '16:30', end_time: '18:00', slot: null },
  ]);
});

test('a menu is written once a day and read when it is published', async () => {
  const date = days[0]!;
  const write = (main_course: string, client = direction) =>
    client
      .from('menus')
      .upsert({ school_id: school, date, main_course }, { onConflict: 'school_id,date' })
      .select('main_course, is_published');
  await write('Couscous').throwOnError();
  // The second write replaces the first dish instead of adding a row, because the conflict is on
  // school and date. The menu stays unpublished.
  assert.deepEqual((await write('Tajine').throwOnError()).data, [
    { main_course: 'Tajine', is_published: false },
  ]);
  // 42501 is PostgreSQL's code for insufficient privilege.
  assert.equal((await write('Frites', parent)).error?.code, '42501');
  const read = async () =>
    (await parent.from('menus').select('main_course').eq('date', date).throwOnError()).data.length;
  assert.equal(await read(), 0);
  await direction.from('menus').update({ is_published: true }).eq('date', date).throwOnError();
  assert.equal(await read(), 1);
});

// This has to stay behind the tests that book for child 2, the default child of the helpers, since
// the child has left the school afterwards.
test('a child who leaves gives up what is booked and not paid', async () => {
  const [one, two, three] = weekdaysOfMonth(8) as [string, string, string];
  for (const day of [one, two, three]) await eat(parent, day).throwOnError();
  const { data: meal } = await parent
    .from('meal_reservations')
    .select('invoice_id')
    .eq('date', one)
    .single()
    .throwOnError();
  await pay(meal.invoice_id, 20);
  await declare(meal.invoice_id, 25);
  await direction.rpc('withdraw_student', leaving(child(2), today)).throwOnError();
  const { data: meals } = await parent
    .from('meal_reservations')
    .select('status')
    .in('date', [one, two, three])
    .eq('student_id', child(2))
    .order('date')
    .throwOnError();
  // 20 received and 25 declared make 45, more than one meal at 30, so two are kept and the later
  // day is given up. The invoice then stands at 2 x 30 = 60.
  assert.deepEqual(
    meals.map(({ status }) => status),
    ['confirmee', 'confirmee', 'annulee'],
  );
  assert.equal((await invoiceOf(meal.invoice_id)).total_mad, 60);
  // The window stops short of today + 21, where the childcare bookings of these tests begin, so it
  // looks at places the demo itself may have given the child. Today is left out.
  const { rows } = await backend.db.query(
    `select from public.garde_reservations
     where student_id = $1 and date > $2 and date < $3 and status in ('en_attente', 'confirmee')`,
    [child(2), today, plus(today, 21)],
  );
  assert.equal(rows.length, 0);
});
