import './appModules.ts';

const { measureBackend } = await import('./backend.ts');
const { measureStart } = await import('./start.ts');

console.table(await measureBackend());
console.table(await measureStart());
