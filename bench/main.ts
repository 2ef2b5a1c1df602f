import './appModules.ts';

import { openLargeSchools } from './largeSchool.ts';

const { measureBackend } = await import('./backend.ts');
const { measureRounds, measureScreens } = await import('./screens.ts');
const { measureStart } = await import('./start.ts');

const schools = await openLargeSchools();
console.table(await measureBackend(schools));
console.table(await measureScreens(schools));
console.table(await measureRounds());
console.table(await measureStart());
