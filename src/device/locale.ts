import { getLocales } from 'expo-localization';

/** The language code that the phone's owner prefers, such as "ar", whatever the region. */
export const preferredLanguage = () => getLocales()[0]?.languageCode ?? null;

/** Only a browser wants to know which language the app speaks. */
export const declareLanguage = (_language: string) => {};
