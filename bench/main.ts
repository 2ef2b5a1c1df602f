/*
 * Runs the measurements in turn and prints a table for each. The benches are imported dynamically
 * because static imports would be resolved before the hooks of `appModules.ts` are registered, and
 * "@/" would then lead nowhere.
 */
import './appModules.ts';

import { isInstalled } from '../local/postgres/server.ts';
import { openLargeSchools } from './largeSchool.ts';
import { openManySchools } from './manySchools.ts';

const { measureBackend, measureNeighbours } = await import('./backend.ts');
const { measureDaily } = await import('./daily.ts');
const { measureRounds, measureScreens } = await import('./screens.ts');
const { measureStart } = await import('./start.ts');

const schools = await openLargeSchools();
console.table(await measureBackend(schools));
if (isInstalled()) {
  const manySchools = await openManySchools();
  console.table(await measureNeighbours(manySchools));
  // Comes after the neighbours, as it changes the rows they are measured on.
  console.table(await measureDaily(manySchools));
}
console.table(await measureScreens(schools));
console.table(await measureRounds());
console.table(await measureStart());
