/*
 * Prints both dictionaries to standard output as one JSON object of flattened keys.
 */
import { ar } from './ar/index.ts';
import { flatten } from './flatten.ts';
import { fr } from './fr/index.ts';

console.log(JSON.stringify({ fr: flatten(fr), ar: flatten(ar) }, null, 2));
