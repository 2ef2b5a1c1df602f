/*
 * Renders the field with a mock `onChange` that feeds nothing back, so `values` stays as first
 * given while the submit key and unmounting are tried.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';

import '@/i18n';

import { TagField } from './TagField';

test('the submit key adds the first proposal, and nothing while the field is blank', async () => {
  const change = jest.fn();
  await render(
    <TagField label="Allergies" values={[]} suggestions={['Arachides', 'Blé']} onChange={change} />,
  );
  const field = screen.getByLabelText('Allergies');
  await fireEvent(field, 'submitEditing');
  expect(change).not.toHaveBeenCalled();
  // Case and accent differ from the suggestion, so the expected call shows that its own spelling
  // is reported, not the typed one.
  await fireEvent.changeText(field, 'BLE');
  await fireEvent(field, 'submitEditing');
  expect(change).toHaveBeenCalledWith(['Blé']);
});

test('a text that was typed but not added is kept when the field goes', async () => {
  const change = jest.fn();
  const { unmount } = await render(
    <TagField label="Allergies" values={['Blé']} suggestions={[]} onChange={change} />,
  );
  await fireEvent.changeText(screen.getByLabelText('Allergies'), 'Kiwi jaune');
  // Nothing was submitted before this, so the report can only come from the cleanup that runs on
  // unmounting.
  await unmount();
  expect(change).toHaveBeenCalledWith(['Blé', 'Kiwi jaune']);
});
