/**
 * Prices are whole dirhams and places whole children: what is typed counts up to its first other
 * character, and nothing counts as left empty.
 */
export const wholeNumber = (text: string, whenEmpty: number) =>
  Number(/^\s*(\d+)/.exec(text)?.[1]) || whenEmpty;

/** For fields whose number is never below nothing: a sign is not even typed. */
export const withoutSign = (text: string) => text.replace(/[-+−]/g, '');
