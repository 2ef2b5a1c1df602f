import { getLocales } from 'expo-localization';

/** The language code that the phone's owner prefers, such as "ar", whatever the region. */
export const preferredLanguage = () => getLocales()[0]?.languageCode ?? null;
