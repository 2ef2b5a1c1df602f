import { nativeApplicationVersion } from 'expo-application';
import Constants from 'expo-constants';
import { isEmbeddedLaunch, updateId } from 'expo-updates';

const config = Constants.expoConfig;

/** The installed version; in a browser the one that was built. */
export const appVersion = nativeApplicationVersion ?? config?.version ?? '';

/** A setting of the build (`extra` in app.config.ts). */
export const buildSetting = (name: string): string | undefined => config?.extra?.[name];

/** Built for the store, which is then where updates come from. */
export const isPlayBuild = buildSetting('updateChannel') === 'play';

/** Names the update that runs in place of the installed code. */
export const runningUpdate = isEmbeddedLaunch ? null : updateId;
