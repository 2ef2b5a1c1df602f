import { Tabs } from 'expo-router/js-tabs';
import { useTranslation } from 'react-i18next';
import { StyleSheet } from 'react-native';

import { isParent } from '@/session/roles';
import { useAuth } from '@/session/useAuth';
import { useAndroidBottomInset } from '@/theme/insets';
import { S, T } from '@/theme/tokens';
import { Icon, type IconName } from '@/ui';

const BAR_HEIGHT = 60;

/** The bottom bar. A route without a button stays; one that is not listed here could not be opened. */
export function TabsLayout() {
  const { t } = useTranslation();
  const parent = useAuth(({ profile }) => isParent(profile?.role_name ?? ''));
  const disabledModules = useAuth((state) => state.disabledModules);
  const mayWrite = useAuth(
    ({ msgConfig }) => msgConfig.parentToDirector || msgConfig.parentToTeacher,
  );
  const inset = useAndroidBottomInset();

  const messaging = !disabledModules.includes('messagerie');

  const tab = (name: string, title: string, icon: IconName, shown: boolean) => (
    <Tabs.Screen
      name={name}
      options={{
        title,
        tabBarIcon: ({ color }) => <Icon name={icon} size={22} color={color} />,
        tabBarItemStyle: shown ? undefined : styles.hidden,
      }}
    />
  );

  return (
    <Tabs
      screenOptions={{
        headerShown: false,
        tabBarActiveTintColor: T.blue,
        tabBarInactiveTintColor: T.g,
        tabBarIconStyle: styles.icon,
        tabBarLabelStyle: styles.label,
        tabBarStyle: [styles.bar, { height: BAR_HEIGHT + inset, paddingBottom: 10 + inset }],
      }}
    >
      {tab('index', t('tabs.home'), 'home-outline', true)}
      {tab(
        'pointage',
        t('tabs.pointage'),
        'checkmark-circle-outline',
        !parent && !disabledModules.includes('presences'),
      )}
      {tab('journal', t('tabs.journal'), 'book-outline', !parent)}
      {tab('annonces', t('tabs.annonces'), 'megaphone-outline', messaging)}
      {tab(
        'messagerie',
        t('messagerie.title'),
        'chatbubble-outline',
        parent && messaging && mayWrite,
      )}
      {tab('profil', t('tabs.profil'), 'person-outline', !parent)}
      {tab('enfants', t('tabs.enfants'), 'people-outline', parent)}
    </Tabs>
  );
}

const styles = StyleSheet.create({
  bar: {
    paddingTop: 6,
    backgroundColor: T.card,
    borderTopWidth: S.separator,
    borderTopColor: T.separator,
  },
  icon: { height: 22 },
  label: { fontSize: 10 },
  hidden: { display: 'none' },
});
