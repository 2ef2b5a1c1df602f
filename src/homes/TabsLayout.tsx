/*
 * Sets up the tab bar for parents and staff alike: the routes are the same for both, and role,
 * switched-off modules and messaging rights decide which buttons show. The children's tab differs
 * from the others, as it can carry a child's name and picture and may open a picker instead of the
 * tab. Picker and tab share their state through the parentKids store, which also holds the
 * selected child. Beside the tabs, parents get that picker and staff the pill for video uploads.
 */
import { useRouter } from 'expo-router';
import { Tabs } from 'expo-router/js-tabs';
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { closePicker, openPicker, select, selectedKid, useParentKids } from '@/children/parentKids';
import { MomentUploadPill } from '@/moments/MomentUploadPill';
import { resumeMomentUploads } from '@/moments/uploadQueue';
import { useMomentCounts } from '@/moments/useMomentCounts';
import { useMomentsEnabled } from '@/moments/useMomentsEnabled';
import { isParent } from '@/session/roles';
import { useAuth } from '@/session/useAuth';
import { useAndroidBottomInset } from '@/theme/insets';
import { ink, S, T } from '@/theme/tokens';
import { Avatar, Icon, type IconName, initialsOf, KidsPickerSheet, screenLayout } from '@/ui';

/**
 * Without the inset at the bottom, which is added to the bar's height and again to the distance of
 * the upload pill, so that the pill floats 10 above the bar.
 */
const BAR_HEIGHT = 60;

/** The bottom bar. A route without a button stays; one that is not listed here could not be opened. */
export function TabsLayout() {
  const { t } = useTranslation();
  const parent = useAuth(({ profile }) => isParent(profile?.role_name ?? ''));
  const disabledModules = useAuth((state) => state.disabledModules);
  // One of the two directions is enough for the messages tab to show.
  const mayWrite = useAuth(
    ({ msgConfig }) => msgConfig.parentToDirector || msgConfig.parentToTeacher,
  );
  const inset = useAndroidBottomInset();

  // One module switches both the announcements and the messages; the latter also need a parent who
  // may write.
  const messaging = !disabledModules.includes('messagerie');
  const kids = useParentKids((state) => state.kids);
  const child = useParentKids(selectedKid);

  // Called as a function and not used as a component, because the navigator accepts only screens
  // as its direct children. A hidden tab loses just its button, so code can still navigate to its
  // route.
  const tab = (name: string, title: string, icon: IconName, shown: boolean) => (
    <Tabs.Screen
      name={name}
      options={{
        title,
        tabBarIcon: ({ focused }) => <TabIcon name={icon} focused={focused} />,
        tabBarItemStyle: shown ? undefined : styles.hidden,
      }}
    />
  );

  return (
    <>
      <Tabs
        screenLayout={screenLayout}
        screenOptions={{
          headerShown: false,
          tabBarActiveTintColor: ink(T.blue),
          tabBarInactiveTintColor: ink(T.g),
          tabBarIconStyle: styles.icon,
          // The bar keeps its height: larger letters would be cut.
          tabBarAllowFontScaling: false,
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
        <Tabs.Screen
          name="enfants"
          options={{
            title: kids.length === 1 ? kids[0]!.first_name : t('tabs.enfants'),
            // Shows the selected child's face, or a general icon while there is none. The title
            // goes by the number of children instead: with two it stays general even when one is
            // selected.
            tabBarIcon: ({ focused }) =>
              child ? (
                <View style={[styles.face, focused && styles.focused]}>
                  <Avatar
                    uri={child.photo_url}
                    initials={initialsOf(child)}
                    size={22}
                    borderRadius={11}
                    color={T.indigo}
                  />
                </View>
              ) : (
                <TabIcon name="people-outline" focused={focused} />
              ),
            tabBarItemStyle: parent ? undefined : styles.hidden,
          }}
          listeners={{
            // With one child or none the press opens the tab as usual. From two on it is held
            // back, and the picker goes to the tab itself after a choice; closing it without one
            // leaves the parent where they were.
            tabPress(event) {
              if (kids.length < 2) return;
              event.preventDefault();
              openPicker();
            },
          }}
        />
      </Tabs>
      {parent ? <ParentKidsPicker /> : <StaffUploads bottom={BAR_HEIGHT + inset + 10} />}
    </>
  );
}

type TabIconProps = { name: IconName; focused: boolean };

const TabIcon = ({ name, focused }: TabIconProps) => (
  <Icon name={name} size={22} color={focused ? T.blue : T.g} />
);

/** The videos that this phone still has to send go on, whichever tab is open. */
function StaffUploads({ bottom }: { bottom: number }) {
  const userId = useAuth(({ profile }) => profile?.id);
  // Waits for a user id, and runs again if another user signs in while the tabs are mounted.
  useEffect(() => {
    if (userId) resumeMomentUploads(userId);
  }, [userId]);
  return <MomentUploadPill bottom={bottom} />;
}

/** With several children, their tab first asks for one. */
function ParentKidsPicker() {
  const router = useRouter();
  const { kids, selectedId, todayStatus, pickerOpen } = useParentKids();
  const { enabled } = useMomentsEnabled();
  // Asks for counts only while the picker is open, so the closed sheet causes no requests.
  const { counts } = useMomentCounts(
    kids.map(({ id }) => id),
    enabled && pickerOpen,
  );
  return (
    <KidsPickerSheet
      visible={pickerOpen}
      onClose={closePicker}
      kids={kids}
      selectedId={selectedId}
      todayStatus={todayStatus}
      moments={counts}
      onPick={(id) => {
        // The child is selected before the tab opens, so the tab already finds the right one. The
        // navigation is needed because the press on the tab was held back.
        select(id);
        closePicker();
        router.navigate('/(tabs)/enfants');
      }}
    />
  );
}

/**
 * Of the bar's 60, 6 above and 10 below are padding, which leaves 44 less the border for an icon
 * of 19 and a label of 14. The face measures 22 and twice 2 of border, 26 in all, hence the radius
 * of 13. Its border is there but transparent when not focused, so the picture does not jump when
 * the tab is chosen.
 */
const styles = StyleSheet.create({
  bar: {
    // The root leaves the room at the sides, and the bar would leave it once more.
    paddingHorizontal: 0,
    paddingTop: 6,
    backgroundColor: T.card,
    borderTopWidth: S.separator,
    borderTopColor: T.separator,
  },
  // Lower than the picture in it, or the bar would cut the labels.
  icon: { height: 19 },
  face: { borderWidth: 2, borderRadius: 13, borderColor: 'transparent' },
  focused: { borderColor: T.blue },
  // Some letters reach beyond their line.
  label: { paddingHorizontal: 3, fontSize: 10, lineHeight: 14 },
  hidden: { display: 'none' },
});
