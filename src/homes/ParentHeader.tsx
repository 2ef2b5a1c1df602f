/*
 * Builds the top row of a parent's home, with menu button, logo, search and bell, and holds the
 * three overlays opened from it. A single state names the overlay in view, so two can't be open
 * together. The menu's entries are made by parentMenu from the selected child, msgConfig and the
 * visibility of billing.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { selectedKid, useParentKids } from '@/children/parentKids';
import { useAuth } from '@/session/useAuth';
import { T } from '@/theme/tokens';
import { AnimatedPress, Icon, NorvelaLogo, SearchButton, SearchPalette, useOpen } from '@/ui';

import { Bell } from './HomeFrame';
import { menuUser, schoolEntries, shortcutsOf } from './parentMenu';
import { ParentMenuDrawer } from './ParentMenuDrawer';
import { ParentSettingsSheet } from './ParentSettingsSheet';

/**
 * billingVisible goes to the search palette and to the menu's shortcuts, so that the two agree on
 * whether billing is shown.
 */
type Props = { unread: number; billingVisible: boolean };

/** The ways from a parent's home to everything else. */
export function ParentHeader({ unread, billingVisible }: Props) {
  const { t } = useTranslation();
  const openScreen = useOpen();
  const profile = useAuth((state) => state.profile);
  const msgConfig = useAuth((state) => state.msgConfig);
  const child = useParentKids(selectedKid);
  // Settings are reached from the menu: the drawer first calls close, which sets null, and runs
  // onOpenSettings only when it has slid out. In the opposite order the close would wipe out
  // 'settings' again.
  const [open, setOpen] = useState<'menu' | 'settings' | 'search' | null>(null);
  const close = () => setOpen(null);
  return (
    <View style={styles.row}>
      <AnimatedPress
        accessibilityRole="button"
        accessibilityLabel={t('parentMenu.menu')}
        hitSlop={4}
        scaleDown={0.9}
        onPress={() => setOpen('menu')}
        style={styles.menu}
      >
        <Icon name="menu-outline" size={26} color={T.label} />
      </AnimatedPress>
      <View style={styles.logo}>
        <NorvelaLogo size={28} />
      </View>
      <SearchButton onPress={() => setOpen('search')} />
      <Bell unread={unread} />
      <SearchPalette
        role="parent"
        billingVisible={billingVisible}
        visible={open === 'search'}
        onClose={close}
      />
      <ParentMenuDrawer
        visible={open === 'menu'}
        onClose={close}
        user={menuUser(profile)}
        onOpenProfile={() => openScreen('/parametres')}
        shortcuts={shortcutsOf(child, billingVisible, t, openScreen)}
        school={schoolEntries(msgConfig, t, openScreen)}
        onOpenSettings={() => setOpen('settings')}
      />
      <ParentSettingsSheet visible={open === 'settings'} onClose={close} />
    </View>
  );
}

/**
 * The logo's flex takes the free width and so pushes search and bell to the far end.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 14, paddingHorizontal: 16 },
  menu: {
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.card,
  },
  logo: { flex: 1, alignItems: 'flex-start' },
});
