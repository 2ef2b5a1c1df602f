/*
 * Builds the contents of the parent's menu drawer: the user's header, the shortcuts for one child
 * and the entries that concern the school. Nothing here navigates by itself; an entry's onPress
 * calls the open function handed in by the caller. Labels are translated while the lists are
 * built, so a change of language needs them built again.
 */
import type { Href } from 'expo-router';
import type { TFunction } from 'i18next';

import type { MessagingConfig } from '@/data/messages';
import { initialsOf, nameOf } from '@/i18n/names';
import type { Profile } from '@/session/useAuth';
import { T } from '@/theme/tokens';

import type { MenuEntry, ParentMenuDrawer } from './ParentMenuDrawer';

type MenuUser = React.ComponentProps<typeof ParentMenuDrawer>['user'];
type Child = { id: string; first_name: string; last_name: string };
type Open = (href: Href) => void;

export const menuUser = (profile: Profile | null): MenuUser => {
  // Without a profile the header still gets a complete value, with a question mark for initials.
  if (!profile) return { fullName: '', avatarUrl: null, initials: '?' };
  return {
    fullName: nameOf(profile),
    avatarUrl: profile.avatar_url,
    initials: initialsOf(profile),
  };
};

/** The screens of one child. */
export function shortcutsOf(
  child: Child | undefined,
  billingVisible: boolean,
  t: TFunction,
  open: Open,
): MenuEntry[] {
  if (!child) return [];
  const params = { studentId: child.id, studentName: nameOf(child) };
  // Each row holds key, icon, colour, label key and path, and the rows keep this order in the
  // menu. The const assertion preserves the literal types, without which the paths would widen to
  // plain strings.
  const entries = [
    ['ficheSante', 'medkit-outline', T.red, 'profil.ficheSante', '/parent-sante'],
    ['galerie', 'images-outline', T.purple, 'profil.galerie', '/parent-galerie'],
    ['mesFactures', 'receipt-outline', T.green, 'profil.mesFactures', '/parent-factures'],
    ['authorizePickup', 'qr-code-outline', T.indigo, 'pickup.authorizePickup', '/pickup-authorize'],
    ['cantine', 'restaurant-outline', T.orange, 'cantine.title', '/parent-menu'],
    ['garde', 'time-outline', T.teal, 'garde.title', '/parent-garde'],
    ['aApporter', 'cube-outline', T.pink, 'supply.title', '/parent-a-apporter'],
    ['presences', 'calendar-outline', T.blue, 'presence.title', '/presence'],
  ] as const;
  // Hiding money removes mesFactures alone, leaving seven of the eight shortcuts.
  return entries
    .filter(([key]) => billingVisible || key !== 'mesFactures')
    .map(([key, icon, color, label, pathname]) => ({
      key,
      icon,
      color,
      label: t(label),
      onPress: () => open({ pathname, params }),
    }));
}

export function schoolEntries(
  { parentToDirector, parentToTeacher }: MessagingConfig,
  t: TFunction,
  open: Open,
): MenuEntry[] {
  const entries: MenuEntry[] = [
    {
      key: 'inscrire',
      icon: 'person-add-outline',
      color: T.blue,
      label: t('home.inscrireEnfant'),
      onPress: () => open({ pathname: '/inscription', params: { mode: 'parent' } }),
    },
  ];
  // One open channel, to the director or to the teacher, is enough. With both closed the list
  // holds the enrolment entry alone.
  if (parentToDirector || parentToTeacher) {
    entries.push({
      key: 'contact',
      icon: 'chatbubble-outline',
      color: T.green,
      label: t('home.contacterEcole'),
      onPress: () => open('/(screens)/messagerie'),
    });
  }
  return entries;
}
