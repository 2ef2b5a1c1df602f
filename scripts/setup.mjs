// Runs on any Node from 20 on and before anything is installed: no packages, no TypeScript here.
import { execFileSync, spawn, spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { isDeepStrictEqual } from 'node:util';

export const root = join(import.meta.dirname, '..');
const bin = join(root, 'node_modules', '.bin');
const windows = process.platform === 'win32';

/** The project's own tools first, its Node among them. */
export const env = {
  ...process.env,
  PATH: bin + delimiter + process.env.PATH,
  EXPO_OFFLINE: '1',
  EXPO_NO_TELEMETRY: '1',
  // A hundred short processes start on the same modules.
  NODE_COMPILE_CACHE: join(root, 'node_modules', '.cache', 'node'),
};

/** What a lock file names, by folder; the project itself, which stands there too, is no package. */
function packagesIn(...file) {
  const path = join(root, ...file);
  if (!existsSync(path)) return {};
  const { '': project, ...packages } = JSON.parse(readFileSync(path, 'utf8')).packages;
  return packages;
}

/** npm notes what it installed: all that was asked for, but for optional packages of other systems. */
function isInstalled() {
  const asked = packagesIn('package-lock.json');
  const installed = packagesIn('node_modules', '.package-lock.json');
  return (
    Object.keys(installed).every((name) => name in asked) &&
    Object.entries(asked).every(([name, entry]) =>
      name in installed
        ? isDeepStrictEqual(installed[name], entry)
        : entry.optional || entry.devOptional,
    )
  );
}

export function install() {
  if (!isInstalled()) {
    console.log('Installing packages (about a minute, only the first time) …');
    execFileSync('npm', ['ci', '--loglevel=error', '--no-audit', '--no-fund'], {
      cwd: root,
      stdio: ['ignore', 'ignore', 'inherit'],
      shell: windows,
    });
  }
  const version = execFileSync('node', ['--version'], { env, shell: windows }).toString().trim();
  if (Number(version.slice(1).split('.')[0]) < 24) {
    throw new Error(
      `Node 24 is needed and did not come with the packages (found ${version}). Install Node 24 and try again.`,
    );
  }
}

const onPath = (name) => {
  const found = spawnSync(windows ? 'where' : 'which', [name], { encoding: 'utf8' });
  return found.status === 0 ? found.stdout.split(/\r?\n/)[0] : undefined;
};

const usualPlaces = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
  'C:\\Program Files (x86)\\Microsoft\\Edge\\Application\\msedge.exe',
];

const firstOnPath = (names) => names.map(onPath).find(Boolean);

export const findChromium = () =>
  process.env.CHROMIUM ||
  firstOnPath([
    'chromium',
    'chromium-browser',
    'google-chrome',
    'google-chrome-stable',
    'microsoft-edge',
  ]) ||
  usualPlaces.find((place) => existsSync(place));

const shellPackage = 'chromium-headless-shell';
/** The browser without windows does with a third of the work. */
const findShell = () =>
  process.env.CHROMIUM || firstOnPath([shellPackage, 'chrome-headless-shell']);

/** Not every system has it. */
const isOffered = () => spawnSync('apt-cache', ['show', shellPackage]).status === 0;

/** Finds a Chromium for tests, or installs it where that is possible. */
export function needChromium() {
  const found = findShell();
  if (found) return found;
  if (process.getuid?.() === 0 && onPath('apt-get') && (isOffered() || !findChromium())) {
    console.log('Installing Chromium …');
    const apt = (...wish) =>
      spawnSync('apt-get', ['-qq', ...wish], { stdio: ['ignore', 'ignore', 'inherit'] });
    apt('update');
    apt('install', '-y', isOffered() ? shellPackage : 'chromium', 'fonts-noto-core');
  }
  const installed = findShell() ?? findChromium();
  if (!installed) {
    throw new Error(
      'Chromium is needed and cannot be installed from here. Install Chromium or Chrome, or set CHROMIUM to its full path, and try again.',
    );
  }
  return installed;
}

/** Runs a tool of the project and answers what it printed; `quiet` leaves showing that to the caller. */
export function run(command, args, { quiet = false, ...extra } = {}) {
  const child = spawn(command, args, {
    cwd: root,
    env: { ...env, ...extra },
    stdio: ['ignore', 'pipe', 'pipe'],
    shell: windows,
  });
  let output = '';
  const keep = (stream) => (part) => {
    output += part;
    if (!quiet) stream.write(part);
  };
  child.stdout.on('data', keep(process.stdout));
  child.stderr.on('data', keep(process.stderr));
  return new Promise((resolve) => {
    child.on('error', (error) => resolve({ ok: false, output: String(error) }));
    child.on('close', (code) => resolve({ ok: code === 0, output }));
  });
}
