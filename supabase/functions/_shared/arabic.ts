export const isArabic = (text: string) => /[\u0600-\u06ff]/.test(text);

/**
 * In a French line an Arabic name keeps its direction to itself: it would turn round the line and the
 * numbers beside it. The mark in front is for browsers, which look for a line's direction in there too.
 */
export const isolated = (text: string) => (isArabic(text) ? `\u200e\u2068${text}\u2069` : text);
