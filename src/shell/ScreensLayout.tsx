import { Stack, usePathname, useRouter } from 'expo-router';
import { useEffect } from 'react';
import { StyleSheet } from 'react-native';

import { useAuth } from '@/session/useAuth';
import { useAndroidBottomInset } from '@/theme/insets';
import { T } from '@/theme/tokens';

import { mayOpen } from './access';

/** These leave the room below by themselves. */
const TO_THE_EDGE = ['album-new', 'cantine-menu', 'parametres-cantine', 'parent-garde'];

/** The screens that open above the tabs. */
export function ScreensLayout() {
  const role = useAuth(({ profile }) => profile?.role_name ?? '');
  const screen = usePathname().split('/').at(-1) ?? '';
  const paddingBottom = useAndroidBottomInset();

  const router = useRouter();
  const closed = !mayOpen(role, screen);

  useEffect(() => {
    if (closed) router.dismissTo('/(tabs)');
  }, [closed, router]);

  if (closed) return null;
  return (
    <Stack
      screenOptions={({ route }) => ({
        headerShown: false,
        contentStyle: [styles.screen, !TO_THE_EDGE.includes(route.name) && { paddingBottom }],
      })}
    />
  );
}

const styles = StyleSheet.create({ screen: { backgroundColor: T.bg } });
