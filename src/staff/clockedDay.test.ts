/*
 * Checks how raw clock-ins become a day per person, and how that day is then filtered, searched
 * and split into sections. The tests go through dayOf, which builds people and clock-ins in the
 * shape staffOfDay expects.
 */
import { filterStaff, findStaff, sectionsOf, staffOfDay } from './clockedDay';

const OPEN = { open: true, from: '08:00', to: '18:00' };
/**
 * Keys are ISO weekdays: Monday has hours, Tuesday is open without any, Saturday is closed.
 */
const SETTINGS = { schedule: { 1: OPEN, 2: { open: true }, 6: { open: false } }, lateGrace: 15 };
const MONDAY = '2027-01-04';
const TUESDAY = '2027-01-05';
const SATURDAY = '2027-01-09';

type Moment = [who: string, type: 'arrivee' | 'depart', time: string];

/**
 * The timestamps carry no zone and are read as local time, so the expected "HH:mm" values hold in
 * whatever zone the tests run. The moments must be given oldest first.
 */
function dayOf(date: string, moments: Moment[], people = ['Amal', 'Badr']) {
  return staffOfDay(
    people.map((first_name) => ({
      id: first_name,
      first_name,
      last_name: 'Alami',
      avatar_url: null,
      civility: null,
      role_name: first_name === 'Amal' ? 'Educatrice' : 'Comptable',
      expected: true,
    })),
    moments.map(([user_id, type, time]) => ({
      user_id,
      type,
      timestamp: new Date(`${date}T${time}`).toISOString(),
      in_zone: null,
      distance_m: null,
      user: {
        first_name: user_id,
        last_name: 'Alami',
        avatar_url: null,
        civility: null,
        role: { name: 'Enseignant' },
      },
    })),
    date,
    SETTINGS,
  );
}

// The limit itself is still in time, and seconds are dropped: 08:15:59 reads as 08:15. Tuesday
// without hours has its limit at 08:45, and a closed Saturday has none, so nobody is late.
test.each([
  [MONDAY, '08:15:59', 'present'],
  [MONDAY, '08:16', 'late'],
  [TUESDAY, '08:45', 'present'],
  [TUESDAY, '08:46', 'late'],
  [SATURDAY, '11:00', 'present'],
])('on %s who comes at %s is %s', (date, time, status) =>
  expect(dayOf(date, [['Amal', 'arrivee', time]])[0]!.status).toBe(status),
);

test('a day runs from the first arrival to the first departure', () => {
  const [amal, badr] = dayOf(MONDAY, [
    ['Amal', 'arrivee', '07:55'],
    ['Amal', 'arrivee', '08:40'],
    ['Amal', 'depart', '12:00'],
    ['Badr', 'depart', '12:10'],
    ['Amal', 'depart', '17:30'],
  ]);
  // From 07:55 to 12:00 is 245 minutes; the later arrival and departure change nothing.
  expect(amal).toMatchObject({ status: 'present', arr: '07:55', dep: '12:00', dur: 245 });
  // A departure without an arrival neither makes somebody present nor gives a duration.
  expect(badr).toMatchObject({ status: 'absent', arr: null, dur: null });
});

test('who has left since still stands on the days that she worked', () => {
  const days = dayOf(MONDAY, [
    ['Asma', 'arrivee', '08:00'],
    ['Asma', 'depart', '12:00'],
  ]);
  expect(days.map(({ first_name, status }) => [first_name, status])).toEqual([
    ['Amal', 'absent'],
    ['Asma', 'present'],
    ['Badr', 'absent'],
  ]);
  // Asma is not in the staff list, so her name and role come from the user attached to the
  // clock-in.
  expect(days[1]).toMatchObject({ id: 'Asma', role_name: 'Enseignant', dur: 240 });
});

test('who came late has come; on a closed day nobody is missing', () => {
  const staff = dayOf(
    MONDAY,
    [
      ['Amal', 'arrivee', '08:00'],
      ['Badr', 'arrivee', '09:00'],
    ],
    ['Amal', 'Badr', 'Chama'],
  );
  const names = (list: typeof staff) => list.map(({ first_name }) => first_name);
  expect(names(filterStaff(staff, 'present'))).toEqual(['Amal', 'Badr']);
  // The query is trimmed and matches the role "Educatrice", not a name.
  expect(names(findStaff(staff, ' educ'))).toEqual(['Amal']);
  const sections = (open: boolean) =>
    sectionsOf(staff, open).map(({ status, data }) => [status, ...names(data)]);
  expect(sections(true)).toEqual([
    ['late', 'Badr'],
    ['present', 'Amal'],
    ['absent', 'Chama'],
  ]);
  // With the day closed the absent section goes, although Chama still has that status.
  expect(sections(false)).toHaveLength(2);
});
