import type { LocalizeFnOptions } from 'date-fns/locale';
import { arMA } from 'date-fns/locale/ar-MA';
import { fr as frDates } from 'date-fns/locale/fr';
import i18n from 'i18next';
import { initReactI18next } from 'react-i18next';

import { isolated } from '../../supabase/functions/_shared/arabic.ts';
import { declareLanguage, preferredLanguage } from '../device/locale';
import { storage } from '../device/storage.ts';

import { fetchArabic } from './arabic';
import { fr } from './fr/index.ts';

declare module 'i18next' {
  interface CustomTypeOptions {
    resources: { translation: typeof fr };
  }
}

export type Language = 'fr' | 'ar';

const STORED_LANGUAGE = 'app_lang';

// Hermes on Android has no Intl.PluralRules, and without it Arabic loses its plural forms.
// eslint-disable-next-line @typescript-eslint/no-require-imports
if (!Intl.PluralRules) require('intl-pluralrules');

i18n.on('languageChanged', declareLanguage);
i18n.use(initReactI18next).init({
  resources: { fr: { translation: fr } },
  lng: 'fr',
  fallbackLng: 'fr',
  interpolation: { escape: (value) => (i18n.language === 'ar' ? value : isolated(value)) },
});

export async function speak(language: Language) {
  if (language === 'ar' && !i18n.hasResourceBundle('ar', 'translation')) {
    i18n.addResourceBundle('ar', 'translation', await fetchArabic());
  }
  await i18n.changeLanguage(language);
}

async function speakAsBefore() {
  const chosen = await storage.getItem(STORED_LANGUAGE).catch(() => null);
  const isOurs = (language: string | null): language is Language =>
    language === 'fr' || language === 'ar';
  await speak([chosen, preferredLanguage()].find(isOurs) ?? 'fr');
}

/** From then on texts are in the person's language; in French when the Arabic ones cannot be had. */
export const languageKnown = speakAsBefore().catch(() => {});

/** Switches at once and remembers the choice for the next start. */
export async function chooseLanguage(language: Language) {
  await speak(language);
  // Not kept on the device, the choice still holds until the app is closed.
  await storage.setItem(STORED_LANGUAGE, language).catch(() => {});
}

const inFull = (options?: LocalizeFnOptions): LocalizeFnOptions => ({
  ...options,
  width: options?.width === 'abbreviated' ? 'wide' : options?.width,
});

/** As it comes, 4 March reads "03/04" and short names break off in the middle ("خميـ 31 دجنـ"). */
const arDates: typeof arMA = {
  ...arMA,
  formatLong: frDates.formatLong,
  // From 11 on, what is counted stands in the accusative.
  formatDistance: (...distance) =>
    arMA.formatDistance(...distance).replace(/\d (?:يوم|شهر|عام)/, '$&ًا'),
  localize: {
    ...arMA.localize,
    month: (month, options) => arMA.localize.month(month, inFull(options)),
    day: (day, options) => arMA.localize.day(day, inFull(options)).replace('الإثنين', 'الاثنين'),
  },
};

/** For date-fns. Ask at every call: it follows the language. */
export const getDateLocale = () => (i18n.language === 'ar' ? arDates : frDates);

export const { t } = i18n;
export { i18n };
export default i18n;
