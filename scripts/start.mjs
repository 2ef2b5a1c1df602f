/*
 * Installs the packages, builds the web app, then runs the local server as a child process and
 * ends with its exit code.
 */
import { spawn } from 'node:child_process';

import { env, findChromium, install, root, run } from './setup.mjs';

install();
const fresh = process.argv.includes('--fresh');

console.log('Building the app for the browser …');
const build = await run('npm', ['run', '-s', 'build:web']);
if (!build.ok) process.exit(1);

const app = spawn('node', ['local/app.ts', ...(fresh ? ['--fresh'] : [])], {
  cwd: root,
  env: { ...env, CHROMIUM: findChromium() ?? '' },
  stdio: 'inherit',
  shell: process.platform === 'win32',
});
// Passed on rather than obeyed: this process stays until the server has ended.
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => app.kill(signal));
app.on('exit', (code) => process.exit(code ?? 0));
