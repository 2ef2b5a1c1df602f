// The parts of the phone build that need no Android SDK: the bundle with its bytecode, the native
// project, and what its manifest asks of the phone.
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

import { install, root, run } from './setup.mjs';

install();
const steps = [
  ['expo', ['export', '--platform', 'android', '--output-dir', 'dist/android']],
  ['expo', ['prebuild', '--platform', 'android', '--no-install', '--clean']],
];
for (const [command, args] of steps) {
  if (!(await run('npx', [command, ...args], { quiet: true, CI: '1' })).ok) process.exit(1);
}

/** No more and no less: the store and the people ask what each of them is for. */
const permissions = [
  'ACCESS_COARSE_LOCATION',
  'ACCESS_FINE_LOCATION',
  'ACCESS_NETWORK_STATE',
  'ACCESS_WIFI_STATE',
  'CAMERA',
  'FOREGROUND_SERVICE',
  'FOREGROUND_SERVICE_DATA_SYNC',
  'INTERNET',
  'POST_NOTIFICATIONS',
  'RECEIVE_BOOT_COMPLETED',
  'USE_BIOMETRIC',
  'USE_FINGERPRINT',
  'VIBRATE',
  'WAKE_LOCK',
  // Asked up to Android 10 only, to add to the gallery.
  'WRITE_EXTERNAL_STORAGE',
];
const manifestIn = (folder) => join(root, folder, 'src/main/AndroidManifest.xml');
const manifest = readFileSync(manifestIn('android/app'), 'utf8');
// Those of the packages are added when the app is compiled.
const { dependencies } = JSON.parse(readFileSync(join(root, 'package.json'), 'utf8'));
const added = Object.keys(dependencies)
  .map((name) => manifestIn(`node_modules/${name}/android`))
  .filter(existsSync)
  .map((file) => readFileSync(file, 'utf8'));
const named = (text, removing) =>
  [...text.matchAll(/<uses-permission\s+android:name="android\.permission\.(\w+)"([^>]*)/g)]
    .filter(([, , more]) => more.includes('tools:node="remove"') === removing)
    .map(([, name]) => name);
const removed = named(manifest, true);
const asked = [...new Set(named([manifest, ...added].join(), false))]
  .filter((name) => !removed.includes(name))
  .sort();
const problems = [
  ...permissions.filter((name) => !asked.includes(name)).map((name) => `${name} is missing`),
  ...asked.filter((name) => !permissions.includes(name)).map((name) => `${name} is one too many`),
];
if (!manifest.includes('android:scheme="norvela"')) problems.push('the link scheme is missing');
console.log(`The Android project asks for: ${asked.join(', ')}`);
if (problems.length > 0) {
  console.error(`Wrong in the Android manifest: ${problems.join(', ')}`);
  process.exit(1);
}
