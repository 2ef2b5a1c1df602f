// The app as a website. Without a hosted project named, the address of the backend is a place-holder
// that the local server replaces by its own.
import { install, run } from './setup.mjs';

install();
const local = { SUPABASE_URL: 'http://backend.invalid', SUPABASE_ANON_KEY: 'norvela-local' };
const build = await run(
  'npx',
  ['expo', 'export', '--platform', 'web', '--output-dir', 'dist/web'],
  { quiet: true, ...(!process.env.SUPABASE_URL && local) },
);
console.log(build.ok ? 'Built dist/web' : build.output);
process.exitCode = build.ok ? 0 : 1;
