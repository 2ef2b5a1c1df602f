import { type AddressedMessage, inboxOf, pairsOf, sidesOf } from './conversations';

const people = {
  me: { first_name: 'Salma', last_name: 'B', avatar_url: null, roles: { name: 'Parent' } },
  anna: { first_name: 'Anna', last_name: 'C', avatar_url: 'a.jpg', roles: { name: 'Enseignante' } },
  zoe: null,
};
type Who = keyof typeof people;

const sent = (from: Who, to: Who, fields: Partial<AddressedMessage> = {}): AddressedMessage => ({
  sender_id: from,
  recipient_id: to,
  sender: people[from],
  recipient: people[to],
  body: 'Bonjour',
  attachment_urls: null,
  is_read: false,
  deleted_at: null,
  created_at: '2027-01-04T10:00:00Z',
  ...fields,
});

const messages = [
  sent('me', 'anna', { body: '', attachment_urls: ['p.jpg'] }),
  sent('zoe', 'me', { deleted_at: '2027-01-04T10:00:00Z' }),
  sent('anna', 'me'),
  sent('anna', 'me', { is_read: true }),
  sent('zoe', 'me'),
];

test('an inbox has one entry a person, with the newest message and what is still unread', () => {
  const inbox = inboxOf(messages, 'me');
  expect(inbox).toMatchObject([
    {
      user_id: 'anna',
      first_name: 'Anna',
      role_name: 'Enseignante',
      last_message: '',
      last_message_kind: 'attachment',
      last_sender_id: 'me',
      unread_count: 1,
    },
    {
      user_id: 'zoe',
      first_name: '',
      role_name: null,
      last_message_kind: 'deleted',
      unread_count: 1,
    },
  ]);
});

test('a pair counts both directions, whoever wrote first, and names the parent first', () => {
  const [pair, other] = pairsOf(messages);
  expect(pair).toMatchObject({ pair_id: 'anna_me', total_messages: 3, has_unread: true });
  expect(sidesOf(pair!)).toMatchObject({ parent: { id: 'me' }, other: { id: 'anna' } });
  expect(other).toMatchObject({ pair_id: 'me_zoe', total_messages: 2 });
  const [colleagues] = pairsOf([sent('anna', 'zoe')]);
  expect(sidesOf(colleagues!).parent.id).toBe('zoe');
  expect(sidesOf(colleagues!, 'zoe').parent.id).toBe('anna');
  expect(pairsOf([sent('anna', 'me', { is_read: true })])[0]!.has_unread).toBe(false);
});
