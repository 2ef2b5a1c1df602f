/*
 * Checks that saving a health record or a vaccination survives lost answers and changes by other
 * people. The data layer is mocked: fetchHealthRecord gives what is stored at that moment, and the
 * tests look at what reaches the write calls, or at the list these leave behind. Some cases save
 * twice, as a person does who tries again after no answer came.
 */
import {
  addVaccination,
  deleteVaccination,
  fetchHealthRecord,
  updateVaccination,
  upsertHealthRecord,
  type Vaccination,
} from '@/data/health';
import { failed, ok } from '@/data/result';
import { useAuth } from '@/session/useAuth';

import {
  healthForm,
  type HealthRecord,
  openedHealth,
  saveHealth,
  writeVaccination,
} from './health';

jest.mock('@/data/health');

// The calls expected below carry this school as their first argument.
beforeEach(() => useAuth.setState({ profile: { id: 'u', school_id: 'school' } as never }));

/**
 * The form shows the allergies as "Lait, œufs, Kiwi". Cutting that at its commas would give three
 * items, so an untouched list must come back as the two stored ones.
 */
const stored = {
  allergies: ['Lait, œufs', 'Kiwi'],
  chronic_conditions: null,
  doctor_name: 'Dr Alami',
  has_pai: true,
  pai_details: 'Trousse rouge',
  wears_glasses: null,
} as HealthRecord;

test.each([
  ['nothing, also of an allergy with a comma', {}, {}],
  ['a list', { allergies: ' Lait ,, Noix,' }, { allergies: ['Lait', 'Noix'] }],
  ['the Arabic comma', { chronic_conditions: 'ربو، سكري' }, { chronic_conditions: ['ربو، سكري'] }],
  ['an emptied list', { allergies: ' , ' }, { allergies: null }],
  ['an emptied text', { doctor_name: '  ' }, { doctor_name: null }],
  ['the end of a care plan', { has_pai: false }, { has_pai: false, pai_details: null }],
])('only what was typed changes: %s', async (_, typed, changed) => {
  jest.mocked(fetchHealthRecord).mockResolvedValue(ok(stored) as never);
  jest.mocked(upsertHealthRecord).mockResolvedValue(ok(stored) as never);
  await saveHealth('adam', openedHealth({}, stored), { ...healthForm(stored), ...typed });
  // The third argument is the row to write. The last call is taken because the cases share one
  // mock.
  const sent = jest.mocked(upsertHealthRecord).mock.lastCall![2];
  // A switch has no null in the form, so the unknown wears_glasses is sent as false.
  expect(sent).toMatchObject({ ...stored, wears_glasses: false, ...changed });
});

test('a first record holds what its form shows, also when the answer got lost and the form is opened again', async () => {
  // The form is opened anew on each call, with no record. What ties two tries together is the
  // `child` object, which openedHealth then passes on as the row.
  const save = async (child: object, typed: object, answer: unknown) => {
    jest.mocked(upsertHealthRecord).mockResolvedValue(answer as never);
    await saveHealth('adam', openedHealth(child, null), { ...healthForm(null), ...typed });
    return jest.mocked(upsertHealthRecord).mock.lastCall![2];
  };
  const [adam, lina] = [{}, {}];
  jest.mocked(fetchHealthRecord).mockResolvedValue(ok(null));
  const sent = await save(adam, { doctor_name: 'Dr Alami' }, failed('NO_ANSWER'));

  jest.mocked(fetchHealthRecord).mockResolvedValue(ok(sent) as never);
  const others = await save(lina, { notes: 'Doudou' }, ok(null));
  // Lina's form never held a doctor, so the stored one is kept as somebody else's entry.
  expect(others).toMatchObject({ doctor_name: 'Dr Alami', notes: 'Doudou' });
  // Adam's own first try wrote the doctor, and the reopened form no longer shows one: the
  // correction has to clear it.
  const corrected = await save(adam, { notes: 'Doudou' }, ok(null));
  expect(corrected).toMatchObject({ doctor_name: null, notes: 'Doudou' });
});

test('a vaccination is found again when another person has shifted the list', async () => {
  // Both have the same date and status, so the name alone tells them apart.
  const [bcg, ror] = (['BCG', 'ROR'] as const).map((name) => ({
    name,
    date: '2026-01-05',
    status: 'a_faire' as const,
  }));
  jest.mocked(fetchHealthRecord).mockResolvedValue(ok({ vaccinations: [bcg, ror] }) as never);
  const done = { ...ror!, status: 'fait' as const };

  await writeVaccination('adam', ror!, done);
  expect(updateVaccination).toHaveBeenCalledWith('school', 'adam', 1, done);
  await writeVaccination('adam', bcg!, null);
  expect(deleteVaccination).toHaveBeenCalledWith('school', 'adam', 0);

  // The date differs from the stored one, so nothing matches. As a ROR is still in the list, the
  // deletion can't count as done either.
  const { error } = await writeVaccination('adam', { ...ror!, date: '2026-02-02' }, null);
  expect(error).toContain('VACCINATION_NOT_FOUND');
  // Done by an earlier try, whose answer got lost.
  for (const next of [ror!, null]) {
    // No DTP is stored. With `ror` as the next value the change is already there, and with null
    // the name is already gone, so both succeed without a write.
    expect((await writeVaccination('adam', { ...ror!, name: 'DTP' }, next)).error).toBeNull();
  }
  expect(deleteVaccination).toHaveBeenCalledTimes(1);
});

test.each([
  ['a vaccination that was there', true],
  ['a new vaccination', false],
])('%s stands once and as it was corrected after a save without an answer', async (_, old) => {
  const [bcg, ror, sent, corrected] = ['BCG', 'ROR', 'ROR 3', 'ROR 2'].map((name): Vaccination => ({
    name,
    date: '2026-01-05',
    status: 'fait',
  })) as [Vaccination, Vaccination, Vaccination, Vaccination];
  // The mocks read and replace this one list, and so act as a small backend that knows
  // vaccinations by their place.
  let list: Vaccination[] = [];
  const answer = () => ok({ vaccinations: list } as never);
  jest.mocked(fetchHealthRecord).mockImplementation(async () => answer());
  jest.mocked(addVaccination).mockImplementation(async (_school, _child, one) => {
    list = [...list, one];
    return answer();
  });
  jest.mocked(updateVaccination).mockImplementation(async (_school, _child, index, one) => {
    list = list.with(index, one);
    return answer();
  });
  const shown = old ? ror : null;
  // The first try either reached the backend before its answer got lost, or never arrived.
  for (const arrived of [true, false]) {
    list = old ? [bcg, ror] : [bcg];
    if (arrived) await writeVaccination('adam', shown, sent);
    // If the first try arrived, 'ROR 3' is found through the tried ones and replaced. If not, the
    // old 'ROR' is found as shown, or a new entry is added.
    await writeVaccination('adam', shown, corrected, [sent]);
    expect(list).toEqual([bcg, corrected]);
  }
});
