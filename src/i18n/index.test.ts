/*
 * Tests how the app picks its starting language, counts in Arabic and writes Arabic dates. The
 * i18n module does its setup while loading, so `start` prepares the phone's languages and the
 * stored choice first and then loads a fresh copy.
 */
import AsyncStorage from '@react-native-async-storage/async-storage';
import { format, formatDistance, subDays } from 'date-fns';

/**
 * Jest lifts `jest.mock` above this line and lets its factory use outer variables whose names
 * begin with `mock`. The value is read when `getLocales` is called, so each test can set it.
 */
let mockLocales: { languageCode: string | null }[] = [];
jest.mock('expo-localization', () => ({ getLocales: () => mockLocales }));

const start = async (phone: string | null, stored?: string) => {
  // Arabic as the second language shows that the first one decides: a phone in English still
  // starts in French.
  mockLocales = phone ? [{ languageCode: phone }, { languageCode: 'ar' }] : [];
  await AsyncStorage.clear();
  if (stored) await AsyncStorage.setItem('app_lang', stored);
  // Without the reset, later calls would get the module already loaded, with the language of the
  // test before.
  jest.resetModules();
  const started = jest.requireActual<typeof import('.')>('.');
  // Loading starts an asynchronous language lookup; a timer turn lets its pending promises settle
  // before anything is asserted.
  await new Promise((done) => setTimeout(done));
  return started;
};

// A stored choice wins over the phone, but the unsupported "en" is passed over. With neither
// French nor Arabic found, French is used.
test.each([
  ['ar', undefined, 'ar'],
  ['en', undefined, 'fr'],
  [null, undefined, 'fr'],
  ['fr', 'ar', 'ar'],
  ['ar', 'fr', 'fr'],
  ['fr', 'en', 'fr'],
])('a phone in %s with the choice %s starts in %s', async (phone, stored, language) => {
  const { i18n, getDateLocale } = await start(phone, stored);
  expect(i18n.language).toBe(language);
  expect(getDateLocale().code).toBe(language === 'ar' ? 'ar-MA' : 'fr');
});

test('Arabic agrees with its numbers where the engine has no plural rules', async () => {
  const native = Intl.PluralRules;
  // Hides the engine's plural rules before loading, so that the module has to bring in its
  // replacement.
  Object.assign(Intl, { PluralRules: undefined });
  const { i18n, t, chooseLanguage } = await start('fr');
  expect(t('cantine.nbRepas', { count: 0 })).toBe('0 repas');

  await chooseLanguage('ar');
  // One number for each Arabic form, in order: zero, one, two, few, many, other.
  expect([0, 1, 2, 3, 11, 100].map((count) => t('cantine.nbRepas', { count }))).toEqual([
    '0 وجبة',
    'وجبة واحدة',
    'وجبتان',
    '3 وجبات',
    '11 وجبة',
    '100 وجبة',
  ]);
  // Names must come out without HTML escaping.
  expect(i18n.t('home.bonjour', { name: 'Léa & <Co>' })).toContain('Léa & <Co>');
  expect(await AsyncStorage.getItem('app_lang')).toBe('ar');
  Object.assign(Intl, { PluralRules: native });
});

test('Arabic dates stand in the order of the country, with whole names', async () => {
  const { getDateLocale } = await start('ar');
  // Months count from 0, so this is 6 July; day and month differ, and a swapped order would show.
  const day = new Date(2026, 6, 6, 8, 5);
  const locale = getDateLocale();
  expect(format(day, 'P', { locale })).toBe('06/07/2026');
  expect(format(day, 'Pp', { locale })).toBe('06/07/2026, 08:05');
  expect(format(day, 'EEE d MMM', { locale })).toBe('الاثنين 6 يوليوز');
  const ago = (days: number) =>
    formatDistance(subDays(day, days), day, { addSuffix: true, locale });
  // "3 days" has a plural noun and stays as it is; 15 days and 11 months (from 335 days) take the
  // accusative ending.
  expect([3, 15, 335].map(ago)).toEqual(['منذ 3 أيام', 'منذ 15 يومًا', 'منذ 11 شهرًا']);
});
