/*
 * Opens a stack without headers above the tabs and judges the last part of the path by the role in
 * the profile. Where mayOpen refuses, nothing is drawn and an effect leads back to the tabs.
 */
import { Stack, usePathname, useRouter } from 'expo-router';
import { useEffect } from 'react';
import { StyleSheet } from 'react-native';

import { useAuth } from '@/session/useAuth';
import { useAndroidBottomInset } from '@/theme/insets';
import { T } from '@/theme/tokens';
import { screenLayout } from '@/ui';

import { mayOpen } from './access';

/** The screens that open above the tabs. */
export function ScreensLayout() {
  // Without a profile the role is empty, and mayOpen lets that through: nobody is sent away before
  // the profile is there.
  const role = useAuth(({ profile }) => profile?.role_name ?? '');
  const screen = usePathname().split('/').at(-1) ?? '';
  const paddingBottom = useAndroidBottomInset();

  const router = useRouter();
  const closed = !mayOpen(role, screen);

  // Navigation changes state outside this component, so it waits until the render is over.
  useEffect(() => {
    if (closed) router.dismissTo('/(tabs)');
  }, [closed, router]);

  if (closed) return null;
  return (
    <Stack
      screenLayout={screenLayout}
      screenOptions={{ headerShown: false, contentStyle: [styles.screen, { paddingBottom }] }}
    />
  );
}

const styles = StyleSheet.create({ screen: { backgroundColor: T.bg } });
