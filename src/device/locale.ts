import { reloadAppAsync } from 'expo';
import { getLocales } from 'expo-localization';

/** The language code that the phone's owner prefers, such as "ar", whatever the region. */
export const preferredLanguage = () => getLocales()[0]?.languageCode ?? null;

/** Only a browser wants to know which language the app speaks. */
export const declareLanguage = (_language: string) => {};

const phoneLanguage = () => getLocales()[0]?.languageTag;
const atStart = phoneLanguage();

/**
 * When the phone's language changes, Android draws the app anew in the other direction, but its code goes
 * on with the texts and arrows of before: it begins anew, too.
 */
export function followLanguage() {
  if (phoneLanguage() !== atStart) void reloadAppAsync();
}
