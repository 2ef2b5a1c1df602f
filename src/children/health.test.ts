import { deleteVaccination, fetchHealthRecord, updateVaccination } from '@/data/health';
import { ok } from '@/data/result';
import { useAuth } from '@/session/useAuth';

import { healthChanges, healthForm, type HealthRecord, writeVaccination } from './health';

jest.mock('@/data/health');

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
])('only what was changed is sent: %s', (_, typed, sent) => {
  const opened = healthForm(stored);
  expect(healthChanges(opened, { ...opened, ...typed })).toEqual(sent);
});

test('a vaccination is found again when another person has shifted the list', async () => {
  useAuth.setState({ profile: { id: 'u', school_id: 'school' } as never });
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

  const { error } = await writeVaccination('adam', { ...ror!, name: 'DTP' }, null);
  expect(error).toContain('VACCINATION_NOT_FOUND');
  expect(deleteVaccination).toHaveBeenCalledTimes(1);
});
