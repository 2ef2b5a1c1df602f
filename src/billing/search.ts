import { fold } from '@/i18n/fold';

/** Whether one of the texts holds what a person looks for. */
export const finds = (query: string, ...texts: (string | null | undefined)[]) =>
  texts.some((text) => fold(text).includes(fold(query.trim())));
