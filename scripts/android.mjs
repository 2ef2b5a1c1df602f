// The parts of the phone build that need no Android SDK: the bundle with its bytecode, the native
// project, and what its manifest asks of the phone.
import { readFileSync } from 'node:fs';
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
  'CAMERA',
  'FOREGROUND_SERVICE',
  'FOREGROUND_SERVICE_DATA_SYNC',
  'INTERNET',
  'USE_BIOMETRIC',
  'USE_FINGERPRINT',
  'VIBRATE',
  // Asked up to Android 10 only, to add to the gallery.
  'WRITE_EXTERNAL_STORAGE',
];
const manifest = readFileSync(join(root, 'android/app/src/main/AndroidManifest.xml'), 'utf8');
const asked = [
  ...manifest.matchAll(
    /<uses-permission android:name="android\.permission\.(\w+)"(?![^>]*tools:node="remove")/g,
  ),
].map((match) => match[1]);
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
