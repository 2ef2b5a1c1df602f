/*
 * Words the app's version, with the first eight characters of the running update's id if there is
 * one.
 */
import type { TFunction } from 'i18next';

import { appVersion, runningUpdate } from '@/device/appInfo';

export function versionText(t: TFunction): string {
  const version = appVersion || '1.0.0';
  return runningUpdate
    ? t('profil.versionUpdate', { version, id: runningUpdate.slice(0, 8) })
    : t('profil.version', { version });
}
