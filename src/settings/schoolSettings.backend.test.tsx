/*
 * Drives the rendered settings screens with a signed-in account and reads the outcome back through
 * the data functions. Only navigation and the phone's position are mocked; requests go through
 * `global.fetch`, which some tests replace to make chosen ones fail. Several expectations rest on
 * rows already in the backend, and nothing here resets what an earlier test has stored.
 */
import {
  configure,
  fireEvent,
  render,
  screen,
  userEvent,
  waitFor,
} from '@testing-library/react-native';

import { ParametresCantineScreen } from '@/bookings/ParametresCantineScreen';
import { fetchCantineConfig, updateCantineConfig } from '@/data/canteen';
import { fetchBankInfo } from '@/data/payments';
import { fetchReminderConfig } from '@/data/reminders';
import { fetchContractTexts, updateContractTexts } from '@/data/school';
import { fetchGeoPointageConfig } from '@/data/staffClock';
import { getSchoolId, signIn, useAuth } from '@/session/useAuth';
import { acquirePointageLocation } from '@/staff/pointageLocation';
import { Toasts } from '@/ui';

import { ParametresAnneeScolaireScreen } from './ParametresAnneeScolaireScreen';
import { ParametresCrecheScreen } from './ParametresCrecheScreen';

// Without a navigator, focus is treated as mounting. The factory fetches React through
// `requireActual` because Jest hoists mocks above the imports. The empty router and navigation
// suffice only while no test navigates.
jest.mock('expo-router', () => ({
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
  useRouter: () => ({}),
  useNavigation: () => ({}),
}));
jest.mock('@/staff/pointageLocation', () => ({ acquirePointageLocation: jest.fn() }));
// Steps wait for requests, which can outlast the library's default of one second.
configure({ asyncUtilTimeout: 10_000 });

const user = userEvent.setup();
const press = async (name: string) => user.press(await screen.findByText(name));
/**
 * Replaces the whole text in one event, so nothing has to be erased first.
 */
const type = async (field: string, text: string) =>
  fireEvent.changeText(await screen.findByLabelText(field), text);
const save = () => press('Enregistrer');
/**
 * Pressing save does not wait for the write. The button's disappearance marks its end, and reading
 * the backend earlier could find old values.
 */
const closed = () => waitFor(() => expect(screen.queryByLabelText('Enregistrer')).toBeNull());

/**
 * Taken before any test replaces it, so that `cut` can pass other requests on and `afterEach` can
 * restore it even after a failed test.
 */
const network = global.fetch;
/** No request for this column is answered. */
const cut = (column: string) => {
  global.fetch = (address, options) =>
    String(address).includes(column)
      ? Promise.reject(new TypeError('Network request failed'))
      : network(address, options);
};

beforeEach(async () => {
  await signIn('directrice@ecole.test', 'Ecole2027');
});
afterEach(() => {
  global.fetch = network;
});

const open = (settings = <ParametresCrecheScreen />) =>
  render(
    <>
      {settings}
      <Toasts />
    </>,
  );

test('settings that could not be read are read again before they can be changed', async () => {
  // The column name occurs in the address of the canteen read, so that group stays unknown while
  // the others load.
  cut('cantine_occasionnel_prix');
  await open();
  await press('Cantine');
  await screen.findByText('Hors connexion');
  expect(screen.getByRole('button', { name: 'Enregistrer' })).toBeDisabled();

  global.fetch = network;
  await press('Réessayer');
  // Arabic digits and decimal sign are understood, and the fraction is dropped: 45.5 becomes 45,
  // which the hint announces before saving.
  await type('Prix repas occasionnel', '٤٥٫٥');
  await screen.findByText(/^Sera enregistré : 45\sMAD$/);
  await press('48h');
  // This time the form is already known. The failed save must keep what was typed, since the
  // second one follows without retyping.
  cut('school_config');
  await save();
  await screen.findByText('Erreur lors de la sauvegarde');
  global.fetch = network;
  await save();
  await closed();
  await screen.findByText('45 MAD · 48h');
  expect((await fetchCantineConfig(getSchoolId())).data).toMatchObject({
    cantine_occasionnel_prix: 45,
    cantine_reservation_deadline: '48h',
    cantine_menu_mode: 'tableau',
  });
});

test('what a colleague has stored meanwhile stays', async () => {
  const school = getSchoolId();
  const { rerender } = await open();
  await press('Contrat');
  // Written behind the open sheet, to a column not typed in here. Storing the group as it was
  // opened would undo it.
  await updateContractTexts(school, { contract_image_text: 'No photos.' });
  await type('4. Règlement intérieur', 'Be kind.');
  await save();
  await closed();
  expect((await fetchContractTexts(school)).data).toMatchObject({
    contract_image_text: 'No photos.',
    reglement_interieur_text: 'Be kind.',
  });

  await rerender(
    <>
      <ParametresCantineScreen />
      <Toasts />
    </>,
  );
  // Waiting for the field first makes sure the form was read before the colleague's write;
  // otherwise there would be no outdated deadline to test.
  const price = await screen.findByLabelText('Prix repas occasionnel');
  await updateCantineConfig(school, { cantine_reservation_deadline: '12h' });
  await fireEvent.changeText(price, '55');
  await save();
  await closed();
  expect((await fetchCantineConfig(school)).data).toMatchObject({
    cantine_occasionnel_prix: 55,
    cantine_reservation_deadline: '12h',
  });

  // A price that arrived without an answer is taken back.
  global.fetch = async (address, options) => {
    // The request goes through before its answer is thrown away, so 70 is stored although the
    // screen reports a failure.
    const answer = await network(address, options);
    return options?.method === 'GET'
      ? answer
      : Promise.reject(new TypeError('Network request failed'));
  };
  await fireEvent.changeText(price, '70');
  await save();
  await screen.findByText('Hors connexion');
  global.fetch = network;
  // 55 is also what the last successful save stored. Comparing with that alone would find nothing
  // to write and leave 70 in place.
  await fireEvent.changeText(price, '55');
  await save();
  await closed();
  expect((await fetchCantineConfig(school)).data?.cantine_occasionnel_prix).toBe(55);
});

test('an account number is stored without its blanks, with a word about its length', async () => {
  await open();
  // 23 digits are stored with a warning, letters keep the inner blanks, 24 digits pass without a
  // warning, and blanks alone are stored as null.
  for (const [typed, stored, told] of [
    ['011 780 0000 1234 5678 9012 3', '01178000001234567890123', /\(23 chiffres\)/],
    [' MA64 0117 8000 ', 'MA64 0117 8000', 'Profil mis à jour ✓'],
    ['0117 8000 0012 3456 7890 1234', '011780000012345678901234', 'Profil mis à jour ✓'],
    ['  ', null, 'Profil mis à jour ✓'],
  ] as const) {
    await press('Coordonnées bancaires');
    await type('RIB', typed);
    await save();
    await screen.findByText(told);
    await closed();
    expect((await fetchBankInfo(getSchoolId())).data?.bank_rib).toBe(stored);
  }
  await screen.findByText('À configurer');
});

test('reminders keep within their bounds, and messaging follows at once on this phone', async () => {
  await open();
  await press('Relances paiement');
  // 200 is brought down to the upper bound of 90, while 'x' holds no number and ends as 24.
  await type('Seuil de retard', '200');
  await type('Délai entre deux popups', 'x');
  await press('Popup parent au lancement');
  await save();
  await closed();
  expect((await fetchReminderConfig(getSchoolId())).data).toMatchObject({
    reminder_popup_enabled: false,
    reminder_popup_threshold_days: 90,
    reminder_popup_snooze_hours: 24,
  });

  await press('Messagerie');
  await press('Parents ↔ Enseignants');
  await save();
  await closed();
  // Read from the session, not the backend: the save has to reach it without a new sign-in.
  expect(useAuth.getState().msgConfig).toEqual({ parentToDirector: true, parentToTeacher: false });
  await screen.findByText('1 canaux actifs');
});

test('clocking in is checked only around a position that is known', async () => {
  // The answers are used up in order: the first press on the position button is denied, the second
  // gets coordinates.
  jest
    .mocked(acquirePointageLocation)
    .mockResolvedValueOnce({ status: 'denied' })
    .mockResolvedValueOnce({ status: 'ok', coords: { lat: 33.12345678, lng: -7.5, accuracy: 9 } });
  await open();
  await press('Localisation du pointage');
  await press('Activer la vérification GPS');
  await type("Rayon « dans l'école »", '9');
  await save();
  const refused = await screen.findByText('Rayon invalide (10 à 5000 m)');

  // 9 was below the least radius of 10. Typing alone clears that message, and '80 m' is stored as
  // 80.
  await type("Rayon « dans l'école »", '80 m');
  expect(refused).not.toBeOnTheScreen();
  await press('Utiliser ma position actuelle');
  await screen.findByText(/Autorise l'accès à la localisation/);
  await press('Utiliser ma position actuelle');
  await screen.findByText(/33\.123457, -7\.5/);
  await save();
  await closed();
  // `toEqual` also proves that the accuracy is not stored; the latitude is rounded to six
  // decimals.
  expect((await fetchGeoPointageConfig(getSchoolId())).data).toEqual({
    enabled: true,
    lat: 33.123457,
    lng: -7.5,
    radius_m: 80,
  });
});

test('a new year is a draft, and does not end before it begins', async () => {
  await open(<ParametresAnneeScolaireScreen />);
  // The sheet's title and its button share a text, on which `press` would fail for finding several
  // matches. The last match is the button.
  const last = async (text: string) => user.press((await screen.findAllByText(text)).at(-1)!);
  const pick = async (field: string, day: number) => {
    await last(field);
    // The label has one word before the day, and the blanks around the number keep 2 from matching
    // 20.
    await user.press(await screen.findByLabelText(new RegExp(`^\\S+ ${day} `)));
  };
  await press('Nouvelle année');
  await type("Nom de l'année", ' Été ');
  await pick('Date de début', 20);
  await pick('Date de fin', 10);
  await last('Nouvelle année');
  const refused = await screen.findByText('La date de fin doit venir après la date de début');

  // The end date now shows its value instead of the placeholder, so it is reopened by the text
  // beginning with 10.
  await user.press(screen.getByText(/^10 /));
  await user.press(await screen.findByLabelText(/^\S+ 25 /));
  expect(refused).not.toBeOnTheScreen();
  await last('Nouvelle année');
  await screen.findByText('Année créée ✓');
  await screen.findByText('Été');
  // One draft was there before; the new year is the second.
  expect(screen.getAllByText('Brouillon')).toHaveLength(2);
});
