/** In a browser the Arabic texts come when they are first wanted. */
export const fetchArabic = async () => (await import('./ar/index.ts')).ar;
