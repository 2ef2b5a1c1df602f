/*
 * Takes the parents' health screen through one long session on its real route, with the data
 * modules mocked: failed load, retry, edit, refused save, accepted save. The steps build on one
 * another, so their order matters.
 */
import { fireEvent, userEvent } from '@testing-library/react-native';
import { renderRouter, screen } from 'expo-router/testing-library';

import '@/i18n';
import { fetchHealthRecord, upsertHealthRecord } from '@/data/health';
import { failed, ok } from '@/data/result';
import { fetchStudentDetail } from '@/data/students';
import { useAuth } from '@/session/useAuth';

import { ParentSanteScreen } from './ParentSanteScreen';

jest.mock('@/data/health');
jest.mock('@/data/students');

const user = userEvent.setup();
const press = async (name: string) => user.press(await screen.findByText(name));

test('what is stored outlives a failed load and a failed save', async () => {
  useAuth.setState({ profile: { id: 'u', school_id: 'school' } as never });
  jest
    .mocked(fetchStudentDetail)
    .mockResolvedValue(ok({ id: 'adam', first_name: 'Adam', last_name: 'Alami' }) as never);
  // Queued for one call only, so the retry gets the record that is set up further down.
  jest.mocked(fetchHealthRecord).mockResolvedValueOnce(failed('down'));
  await renderRouter(
    { 'parent-sante': ParentSanteScreen },
    { initialUrl: '/parent-sante?studentId=adam' },
  );
  await screen.findByText('Réessayer');
  // A failed load must not look like an empty file: no way to edit it, and no claim that there are
  // no allergies.
  expect(screen.queryByText('Modifier')).toBeNull();
  expect(screen.queryByText('Aucune allergie')).toBeNull();

  const record = { allergies: ['Arachides'], doctor_name: 'Dr Alami', vaccinations: [] };
  jest.mocked(fetchHealthRecord).mockResolvedValue(ok(record) as never);
  await press('Réessayer');
  await press('Modifier');
  await user.type(screen.getByLabelText('Notes'), 'Dort peu');
  // Four lines, one of them blank, with a trailing space and a trailing comma; the last assertion
  // expects three tidy entries from them.
  await fireEvent.changeText(
    screen.getByLabelText(/^Allergies/),
    'Arachides \n\nLait,\nPénicilline',
  );
  jest.mocked(upsertHealthRecord).mockResolvedValueOnce(failed('refused'));
  await press('Enregistrer');
  await screen.findByText('refused');
  // The refused save leaves the form open with what was typed.
  expect(screen.getByLabelText('Notes').props.value).toBe('Dort peu');

  jest.mocked(upsertHealthRecord).mockResolvedValue(ok({ id: 'h' }));
  await press('Enregistrer');
  await screen.findByText('Modifier');
  // The doctor's name was never touched in the form, so finding it here shows that stored values
  // are sent along with edited ones.
  expect(jest.mocked(upsertHealthRecord)).toHaveBeenLastCalledWith(
    'school',
    'adam',
    expect.objectContaining({
      allergies: ['Arachides', 'Lait', 'Pénicilline'],
      doctor_name: 'Dr Alami',
      notes: 'Dort peu',
    }),
  );
});
