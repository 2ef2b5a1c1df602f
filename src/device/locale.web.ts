/** The language code that the browser's owner prefers, such as "ar", whatever the region. */
export const preferredLanguage = () => navigator.language.split('-')[0] ?? null;

/** Tells the browser, whose screen reader and translator go by it. */
export const declareLanguage = (language: string) => {
  document.documentElement.lang = language;
};

/** A browser's page turns round with the app's own language. */
export const followLanguage = () => {};
