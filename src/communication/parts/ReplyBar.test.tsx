/*
 * Checks the reply bar against a mocked sending function: one failed attempt, then a successful
 * one with the same text.
 */
import { render, screen, userEvent } from '@testing-library/react-native';

import '@/i18n';
import { createAnnouncementReply } from '@/data/announcements';
import { failed, ok } from '@/data/result';
import { useAuth } from '@/session/useAuth';

import { ReplyBar } from './ReplyBar';

jest.mock('@/data/announcements');
const create = jest.mocked(createAnnouncementReply);
const reload = jest.fn();

test('a reply stays in the box until it has been sent', async () => {
  // The bar sends nothing without a profile, and the school and user expected below come from this
  // one.
  useAuth.setState({ profile: { id: 'me', school_id: 's', first_name: 'A' } as never });
  const user = userEvent.setup();
  await render(<ReplyBar announcementId="a" focused={false} reload={reload} />);
  const send = () => user.press(screen.getByRole('button'));
  const box = () => screen.getByLabelText('Répondre...').props.value;

  await user.type(screen.getByLabelText('Répondre...'), ' Merci ');
  create.mockResolvedValue(failed('offline'));
  await send();
  // After the failure the text is still there, spaces included, and nothing was reloaded.
  expect([box(), reload.mock.calls.length]).toEqual([' Merci ', 0]);

  create.mockResolvedValue(ok({}) as never);
  await send();
  expect([box(), reload.mock.calls.length]).toEqual(['', 1]);
  // The spaces are gone from the body that is sent, and the id need only be some string.
  expect(create).toHaveBeenLastCalledWith({
    id: expect.any(String),
    announcement_id: 'a',
    school_id: 's',
    parent_user_id: 'me',
    body: 'Merci',
  });
});
