/** Keeps "45 min" or "13:05 → 14:10" in this order among Arabic words. */
export const leftToRight = (text: string) => `\u2066${text}\u2069`;
