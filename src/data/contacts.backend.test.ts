/*
 * Signs in to a backend as a parent, a teacher and a director in turn, and compares the contact
 * cards that each of them gets. It needs the seeded accounts, since people are found by their full
 * names.
 */
import { signIn, signOut, useAuth } from '@/session/useAuth';

import { fetchContactCard, fetchMessagingContacts } from './contacts';

const everybody = { parentToDirector: true, parentToTeacher: true };

/** The children on the card of each person whom the account may write to. */
async function cardsFor(email: string, ...wanted: string[]) {
  // The session is shared by the whole app, so each account signs in, reads its cards and signs
  // out before the next one.
  await signIn(email, 'Ecole2027');
  const reader = useAuth.getState().profile!;
  const groups = await fetchMessagingContacts(
    reader.school_id,
    reader.id,
    reader.role_name,
    everybody,
  );
  const people = groups.data!.flatMap(({ contacts }) => contacts);
  const cards = wanted.map(async (name) => {
    // A person missing from the contacts makes this throw, so the test also proves that the
    // account may write to them.
    const { id } = people.find(
      ({ first_name, last_name }) => `${first_name} ${last_name}` === name,
    )!;
    const { data } = await fetchContactCard(id, reader);
    return [name, data!.classes.join(), data!.children.map((child) => child.first_name).join()];
  });
  // The cards must all be read before signing out, because they are fetched under this session.
  const shown = await Promise.all(cards);
  await signOut();
  return shown;
}

test('a card shows the children whom the two have in common', async () => {
  expect(await cardsFor('parent@ecole.test', 'Salma Berrada', 'Hajar Lahlou')).toEqual([
    ['Salma Berrada', 'PS A', 'Lina'],
    ['Hajar Lahlou', '', 'Adam,Lina'],
  ]);
  // The same parent has two children, but the teacher sees just the one in her class; the
  // director, who teaches none, sees both.
  expect(await cardsFor('enseignante@ecole.test', 'Salma Bennani')).toEqual([
    ['Salma Bennani', '', 'Lina'],
  ]);
  expect(await cardsFor('directrice@ecole.test', 'Salma Bennani')).toEqual([
    ['Salma Bennani', '', 'Adam,Lina'],
  ]);
});
