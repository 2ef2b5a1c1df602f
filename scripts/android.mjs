// The parts of the phone build that need no Android SDK: the bundle with its bytecode, the native
// project, and what its manifest asks of the phone.
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

import { install, root, run } from './setup.mjs';

install();
/**
 * The second step builds the `android` folder anew, and the checks below read it, so they have to
 * come after.
 */
const steps = [
  ['expo', ['export', '--platform', 'android', '--output-dir', 'dist/android']],
  ['expo', ['prebuild', '--platform', 'android', '--no-install', '--clean']],
];
for (const [command, args] of steps) {
  // The output is kept back and shown only when a step fails, which also ends the script before
  // the next one.
  const { ok, output } = await run('npx', [command, ...args], { quiet: true, CI: '1' });
  if (!ok) {
    console.error(output);
    process.exit(1);
  }
}

/** No more and no less: the store and the people ask what each of them is for. */
const permissions = {
  ACCESS_COARSE_LOCATION: 'goes with the next one',
  ACCESS_FINE_LOCATION: 'staff clock in at the school; the direction notes where it is',
  ACCESS_NETWORK_STATE: 'pictures that failed load again once there is a network',
  CAMERA: 'photos, Moments, papers, pickup codes',
  FOREGROUND_SERVICE: 'a Moment is sent on while the app is closed',
  FOREGROUND_SERVICE_DATA_SYNC: 'the kind of that service',
  INTERNET: 'everything',
  POST_NOTIFICATIONS: 'notices; the progress of a Moment',
  RECEIVE_BOOT_COMPLETED:
    'the packages of notifications show again what was there before a restart',
  USE_BIOMETRIC: 'the app lock',
  USE_FINGERPRINT: 'the app lock before Android 9',
  VIBRATE: 'urgent notices',
  WAKE_LOCK: 'a notice reaches a sleeping phone',
  WRITE_EXTERNAL_STORAGE: 'photos and Moments are saved to the gallery, up to Android 10',
};
const manifestIn = (folder) => join(root, folder, 'src/main/AndroidManifest.xml');
const manifest = readFileSync(manifestIn('android/app'), 'utf8');
// Those of the packages are added when the app is compiled.
const { dependencies } = JSON.parse(readFileSync(join(root, 'package.json'), 'utf8'));
/**
 * Looks only at the direct dependencies, and drops those without an Android manifest at this path.
 */
const added = Object.keys(dependencies)
  .map((name) => manifestIn(`node_modules/${name}/android`))
  .filter(existsSync)
  .map((file) => readFileSync(file, 'utf8'));
/**
 * Takes each permission's short name and the rest of its tag. The rest tells whether the tag
 * removes the permission or asks for it, and `removing` picks which kind is returned.
 */
const named = (text, removing) =>
  [...text.matchAll(/<uses-permission\s+android:name="android\.permission\.(\w+)"([^>]*)/g)]
    .filter(([, , more]) => more.includes('tools:node="remove"') === removing)
    .map(([, name]) => name);
const removed = named(manifest, true);
/**
 * A removal in the app's manifest beats a request from a package: if a package asks for VIBRATE
 * and the app removes it, it is not in this list. The set keeps a permission that several packages
 * want from appearing twice.
 */
const asked = [...new Set(named([manifest, ...added].join(), false))]
  .filter((name) => !removed.includes(name))
  .sort();
/**
 * Compares both ways, so a new permission needs an entry with its reason above, and an entry that
 * nothing asks for any more has to go.
 */
const problems = [
  ...Object.keys(permissions)
    .filter((name) => !asked.includes(name))
    .map((name) => `${name} is missing`),
  ...asked.filter((name) => !(name in permissions)).map((name) => `${name} is one too many`),
];
if (!manifest.includes('android:scheme="norvela"')) problems.push('the link scheme is missing');
const trimmer = join(root, 'android/app/src/main/res/layout/video_trimmer_view.xml');
// With the `m` flag, `^` also matches after a first line such as the XML declaration. The
// attribute must come first in a tag that starts its line, which leaves out indented children.
if (!/^<\w+ android:layoutDirection="ltr"/m.test(readFileSync(trimmer, 'utf8'))) {
  problems.push('the trimmer turns round in Arabic');
}
// Printed before the verdict, so the full list is there to compare when the check fails.
console.log(`The Android project asks for: ${asked.join(', ')}`);
if (problems.length > 0) {
  console.error(`Wrong in the Android project: ${problems.join(', ')}`);
  process.exit(1);
}
