/*
 * Drives the journal form through a real router, as a user would, with the data, camera and photo
 * modules mocked. Each test sets how writes are answered, opens the form by its address, presses
 * texts on screen, and then checks both what was shown and what was sent. The emphasis is on
 * second tries: what is sent again, what is not, and what the user is told. Children's ids are
 * their first names, so the lists of ids read as names.
 */
import { act, userEvent } from '@testing-library/react-native';
import { router, Stack } from 'expo-router';
import { renderRouter, screen } from 'expo-router/testing-library';

import '@/i18n';
import { fetchWhoIsThere } from '@/data/attendance';
import { fetchAccessibleClasses } from '@/data/classes';
import { createDailyRecord, uploadPhotoToStorage } from '@/data/journal';
import { failed, ok } from '@/data/result';
import { fetchClassOf, fetchStudentsByClass } from '@/data/students';
import { choosePhotos } from '@/device/camera';
import { compressImage } from '@/device/photos';
import { useAuth } from '@/session/useAuth';
import { Toasts } from '@/ui';

import { JournalFormScreen } from './JournalFormScreen';

// Only the request is replaced; the module's other exports stay real.
jest.mock('@/data/attendance', () => ({
  ...jest.requireActual('@/data/attendance'),
  fetchWhoIsThere: jest.fn(),
}));
jest.mock('@/data/classes');
jest.mock('@/data/students');
jest.mock('@/data/journal');
jest.mock('@/device/camera');
jest.mock('@/device/photos');
// Hands the address back as the content, so no file is needed.
jest.mock('@/device/fileTransfer', () => ({ readBase64: async (uri: string) => uri }));

const create = jest.mocked(createDailyRecord);
const upload = jest.mocked(uploadPhotoToStorage);

/** Refuses the children named. */
const refuse = (...names: string[]) =>
  create.mockImplementation(async (row) =>
    names.includes(row.student_id) ? failed('refused') : ok(row as never),
  );
/**
 * The children sent for, in order of the calls, refused ones included.
 */
const written = () => create.mock.calls.map(([row]) => row.student_id);

const user = userEvent.setup();
/**
 * Waits for the text to appear before pressing, so tests need no separate wait after a load.
 */
const press = async (name: string | RegExp) => user.press(await screen.findByText(name));

/**
 * The form is pushed on top of an index route, which gives it somewhere to go back to. That route
 * also holds the toasts, so messages can still be read after the form is left. The query follows
 * "type=", so "incident&studentId=Lina" sets a second parameter.
 */
async function open(query: string) {
  await renderRouter({
    _layout: () => <Stack />,
    index: () => <Toasts />,
    'journal-form': JournalFormScreen,
  });
  await act(async () => router.push(`/journal-form?type=${query}`));
}

beforeEach(() => {
  // Clears the recorded calls but not the implementations, so a test must call refuse or set its
  // own answer and not count on a fresh mock.
  jest.clearAllMocks();
  useAuth.setState({ profile: { id: 'teacher', school_id: 'school' } as never });
  jest
    .mocked(fetchWhoIsThere)
    .mockResolvedValue(ok({ arrivedIds: [], leftIds: [], absentIds: [] }));
  jest.mocked(fetchClassOf).mockResolvedValue(ok(null));
  const level = { name: 'PS', profile: 'PE' };
  jest
    .mocked(fetchAccessibleClasses)
    .mockResolvedValue(ok([{ id: 'a', name: 'Papillons', level_id: 'l', school_id: 's', level }]));
  // A group of three, which is where "Tous (3)" comes from.
  jest
    .mocked(fetchStudentsByClass)
    .mockResolvedValue(
      ok(
        ['Adam', 'Inès', 'Lina'].map((name) => ({ id: name, first_name: name, last_name: 'B' })),
      ) as never,
    );
});

test('only the children not yet written are tried again, and a saved form leaves by itself', async () => {
  refuse('Inès');
  await open('mood');
  await press('Tous (3)');
  await press('Enregistrer');
  await screen.findByText(/^2 enregistré\(s\), 1 en échec/);
  expect(written()).toEqual(['Adam', 'Inès', 'Lina']);

  // Forgets the first round, so that written() shows the second try alone. refuse() without names
  // then accepts everyone.
  create.mockClear();
  refuse();
  await press('Enregistrer');
  // Presses the button once it reads as saved; the next line proves that this sends nothing more.
  await press('Enregistré ✓');
  expect(written()).toEqual(['Inès']);
  // Moves the fake clock past the delay after which a saved form leaves; act lets the navigation
  // render before the path is checked.
  await act(async () => jest.advanceTimersByTime(1600));
  expect(screen).toHavePathname('/');
});

test('a child that has left the group is named, and holds nobody up', async () => {
  refuse('Inès', 'Lina');
  await open('mood');
  await press('Tous (3)');
  // Changed only after the three were ticked, so the form still holds Inès when the writes are
  // refused. Of the two refused, Lina counts as failed and Inès is named as gone: 1 saved, 1
  // failed.
  jest
    .mocked(fetchStudentsByClass)
    .mockResolvedValue(ok([{ id: 'Lina', first_name: 'Lina', last_name: 'B' }]) as never);
  await press('Enregistrer');
  await screen.findByText(/^1 enregistré\(s\), 1 en échec.* Plus dans ce groupe : Inès B$/);
  expect(screen.queryByText('Inès B')).toBeNull();

  create.mockClear();
  refuse();
  await press('Enregistrer');
  await screen.findByText('Enregistré ✓');
  expect(written()).toEqual(['Lina']);
});

test('photos are sent once, however often the entry is tried', async () => {
  jest.mocked(choosePhotos).mockResolvedValue([{ uri: '1' }, { uri: 'broken' }, { uri: '2' }]);
  // An empty base64 stands for a photo that cannot be read, so three are chosen and two can be
  // published.
  jest.mocked(compressImage).mockImplementation(async (uri) => ({
    ...{ uri, width: 0, height: 0 },
    base64: uri === 'broken' ? '' : uri,
  }));
  // Answers with the file name as the path, so the paths in the entry can be compared with the
  // names uploaded.
  upload.mockImplementation(async (_school, _base64, name) => ok(name));
  refuse('Lina');
  await open('photo');
  await press('Galerie');
  await screen.findByText("1 photo n'a pas pu être lue.");
  await press('Lina B');
  await press('Publier 2 photos');
  await screen.findByText('Erreur lors de la sauvegarde');

  refuse();
  await press('Publier 2 photos');
  await screen.findByText('Enregistré ✓');
  const paths = ['photo_Lina_1.jpg', 'photo_Lina_2.jpg'];
  // Two uploads over two tries: the paths of the first try were used again when only the entry had
  // failed.
  expect(upload.mock.calls.map(([, , name]) => name)).toEqual(paths);
  expect(create).toHaveBeenLastCalledWith(
    expect.objectContaining({ photo_url: paths[0], photo_urls: paths }),
  );
});

test('a form that was left open overnight tells of today', async () => {
  // Months count from zero, so this is 4 January. The form is opened at 17:50 and saved the next
  // morning at 08:30, and the entry must carry the later moment.
  jest.setSystemTime(new Date(2027, 0, 4, 17, 50));
  refuse();
  await open('mood');
  await press('Tous (3)');
  jest.setSystemTime(new Date(2027, 0, 5, 8, 30));
  await press('Enregistrer');
  await screen.findByText('Enregistré ✓');
  expect(create).toHaveBeenLastCalledWith(
    expect.objectContaining({ date: '2027-01-05', time: '08:30' }),
  );
});

test('who has left the form reads what was not saved, for whom and why', async () => {
  // Holds the answers back, so that the form can be left while the writes are still under way.
  const answers: (() => void)[] = [];
  create.mockImplementation(
    (row) =>
      new Promise((resolve) => {
        answers.push(() =>
          resolve(row.student_id === 'Adam' ? ok(row as never) : failed('Failed to fetch')),
        );
      }),
  );
  await open('mood');
  await press('Tous (3)');
  await press('Enregistrer');
  await act(async () => router.back());
  // Only now do the writes end, Adam's well and the others' with a network error. The toast must
  // name the entry, the two children and the reason.
  await act(async () => answers.forEach((answer) => answer()));
  screen.getByText('Humeur · Inès, Lina\nHors connexion');
});

test('opened for a child, the form stands on its class, with the child ticked', async () => {
  const classes = (await fetchAccessibleClasses('', '')).data!;
  // Puts another class first. Without a child the form could settle on that one, so the last check
  // wants a single request for children, and for class "a".
  jest
    .mocked(fetchAccessibleClasses)
    .mockResolvedValue(ok([{ ...classes[0]!, id: 'first', name: 'Lutins' }, ...classes]));
  jest.mocked(fetchClassOf).mockResolvedValue(ok('a'));
  await open('incident&studentId=Lina');
  expect(await screen.findByRole('radio', { name: 'Lina B' })).toBeChecked();
  expect(jest.mocked(fetchStudentsByClass).mock.calls).toEqual([['school', 'a']]);
});

test('an entry of an unknown type is not offered', async () => {
  await open('yoga');
  expect(screen.queryByText('Enregistrer')).toBeNull();
});
