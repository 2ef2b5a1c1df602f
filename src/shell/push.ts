import { type Href, router } from 'expo-router';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';

import { isAppScreen, markNotificationRead } from '@/data/notifications';
import * as notifications from '@/device/notifications';
import { storage } from '@/device/storage';
import { withSystemUi } from '@/session/appLock';
import { onSignOut, type Profile, registerPushToken, useAuth } from '@/session/useAuth';

import { installedAppVersion } from './appUpdate';
import { openedBefore } from './openedBefore';

/** Whom, and in which language. */
let registeredFor: string | null = null;

onSignOut(() => {
  registeredFor = null;
  // They name children.
  notifications.dismissAll().catch(() => {});
});

async function register({ id, school_id }: Profile) {
  await notifications.createChannel();
  const allowed =
    (await notifications.isAllowed()) || (await withSystemUi(notifications.askPermission));
  if (!allowed) return;
  const token = await notifications.pushToken();
  if (!token || useAuth.getState().profile?.id !== id) return;
  const version = installedAppVersion() ?? undefined;
  await registerPushToken(id, school_id, token, 'android', version);
  await storage.setItem('current_push_token', token);
}

/** Lets the backend reach this phone in its language, once for each person who signs in. */
export function usePushRegistration() {
  const profile = useAuth((state) => state.session && state.profile);
  const { language } = useTranslation().i18n;
  useEffect(() => {
    const target = profile && `${profile.id} ${language}`;
    if (!target || target === registeredFor) return;
    registeredFor = target;
    // Without it everything else works, and the next start tries again.
    register(profile).catch(() => {});
  }, [profile, language]);
}

const decode = (text: string) => {
  try {
    return decodeURIComponent(text);
  } catch {
    return '';
  }
};

/** The screen that a notification names; else the list of notifications. */
export function screenOf(actionUrl: unknown): { pathname: string; params: Record<string, string> } {
  const [pathname = '', query = ''] = typeof actionUrl === 'string' ? actionUrl.split('?') : [];
  if (!isAppScreen(pathname)) {
    return { pathname: '/(screens)/notifications', params: {} };
  }
  const params: Record<string, string> = {};
  for (const piece of query.split('&')) {
    const [key, value] = piece.split('=').map(decode);
    if (key && value !== undefined) params[key] = value;
  }
  return { pathname, params };
}

export const navigateFromActionUrl = (actionUrl: unknown) =>
  router.push(screenOf(actionUrl) as Href);

/** A phone reports the tap that opened the app again and again. */
const opened = new Set<string>();

/** Opens what a tapped notification is about, as soon as somebody is signed in. The bell has it read. */
export function useNotificationTaps(signedIn: boolean) {
  const [tap, setTap] = useState<notifications.Tap>();
  useEffect(() => notifications.onTap(setTap), []);
  useEffect(() => {
    if (!signedIn || !tap || opened.has(tap.id)) return;
    opened.add(tap.id);
    void openedBefore('notification', tap.id).then((before) => {
      if (before) return;
      if (typeof tap.notificationId === 'string') void markNotificationRead(tap.notificationId);
      navigateFromActionUrl(tap.actionUrl);
    });
  }, [signedIn, tap]);
}
