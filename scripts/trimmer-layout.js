const { mkdir, readFile, writeFile } = require('node:fs/promises');
const { dirname, join } = require('node:path');

const { withDangerousMod } = require('expo/config-plugins');

const LAYOUT = 'src/main/res/layout/video_trimmer_view.xml';

/**
 * A film runs from left to right in every language. On a phone set to Arabic the trimmer's layout turns round,
 * but not its pictures, and people keep the wrong part. The app's own layout wins over its package's.
 */
module.exports = (config) =>
  withDangerousMod(config, [
    'android',
    async (prebuild) => {
      const trimmer = dirname(require.resolve('react-native-video-trim/package.json'));
      const layout = await readFile(join(trimmer, 'android', LAYOUT), 'utf8');
      const own = join(prebuild.modRequest.platformProjectRoot, 'app', LAYOUT);
      await mkdir(dirname(own), { recursive: true });
      await writeFile(own, layout.replace('xmlns:android=', 'android:layoutDirection="ltr" $&'));
      return prebuild;
    },
  ]);
