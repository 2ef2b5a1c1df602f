import { ar } from './ar/index.ts';

/** The installed app holds all its texts. */
export const fetchArabic = async () => ar;
