/*
 * Shows the signed-in person's card, the links that their role opens, and two actions at the foot:
 * resetting the password and signing out. The card and links need the profile from the auth store,
 * and a skeleton replaces them while it is absent. The two actions stay outside that condition, so
 * signing out can be asked for even without a profile. Each action only opens a sheet, which asks
 * before anything happens.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { isDirection, isOffice, isStaff } from '@/session/roles';
import { type Profile, useAuth } from '@/session/useAuth';
import { ink, R, T } from '@/theme/tokens';
import { Button, Cell, Icon, nameOf, Sec, Skeleton, SkeletonSec, useOpen } from '@/ui';

import { OwnPhoto } from './parts/OwnPhoto';
import { PasswordResetSheet } from './PasswordResetSheet';
import { roleLabel } from './roleLabel';
import { SettingsCells } from './SettingsCells';
import { SignOutSheet } from './SignOutSheet';

/** Who is signed in, what is theirs, and the way out. */
export function ProfilScreen() {
  const { t } = useTranslation();
  // There is no ScreenHeader on this screen, so the space for the status bar or notch is added by
  // hand.
  const { top } = useSafeAreaInsets();
  const profile = useAuth((state) => state.profile);
  // One value for both sheets: it names the one that is open, so they cannot be visible together,
  // and null closes either.
  const [asking, setAsking] = useState<'reset' | 'signOut' | null>(null);
  const stop = () => setAsking(null);

  return (
    <View style={[styles.screen, { paddingTop: top }]}>
      <ScrollView contentContainerStyle={styles.content}>
        <Text accessibilityRole="header" style={styles.title}>
          {t('profil.title')}
        </Text>
        {profile ? (
          <>
            <Card profile={profile} />
            <Links profile={profile} />
          </>
        ) : (
          <Skeleton>
            <SkeletonSec cells={4} />
          </Skeleton>
        )}
        <Sec>
          <Cell
            last
            icon="lock-closed-outline"
            iconColor={T.orange}
            title={t('profil.reinitialiserMdp')}
            onPress={() => setAsking('reset')}
          />
        </Sec>
        <Sec>
          <Cell
            last
            red
            chevron={false}
            icon="log-out-outline"
            iconColor={T.red}
            title={t('profil.deconnexion')}
            onPress={() => setAsking('signOut')}
          />
        </Sec>
      </ScrollView>
      <PasswordResetSheet visible={asking === 'reset'} onClose={stop} />
      <SignOutSheet visible={asking === 'signOut'} onClose={stop} />
    </View>
  );
}

/**
 * Shows the role and email only if there is a text for them. The `!!` matters: an empty string
 * would otherwise be left as a direct child of a View, where React Native expects no bare text,
 * while false is simply skipped. Unlike the settings screen, it gives OwnPhoto no onChanged, so no
 * message is asked for here after a new photo.
 */
function Card({ profile }: { profile: Profile }) {
  const { t } = useTranslation();
  const openScreen = useOpen();
  const role = roleLabel(profile, t);
  return (
    <View style={styles.card}>
      <OwnPhoto profile={profile} borderRadius={28} />
      <Text style={styles.name}>{nameOf(profile)}</Text>
      {!!role && (
        <View style={styles.role}>
          <Icon name="shield-checkmark" size={13} color={T.blue} />
          <Text style={styles.roleText}>{role}</Text>
        </View>
      )}
      {!!profile.email && <Text style={styles.email}>{profile.email}</Text>}
      <Button
        icon="pencil"
        label={t('profil.monProfil')}
        color={`${T.blue}12`}
        textColor={T.blue}
        onPress={() => openScreen('/parametres')}
        style={styles.edit}
      />
    </View>
  );
}

/**
 * Chooses the links by role. Each optional link has a Sec of its own, so leaving one out does not
 * disturb its neighbours, and as the single row it is marked `last`. The settings cells come at
 * the end for everyone.
 */
function Links({ profile: { id, role_name } }: { profile: Profile }) {
  const { t } = useTranslation();
  const openScreen = useOpen();
  const staff = isStaff(role_name);
  // Staff who are neither direction nor office. A staff member of the direction therefore sees the
  // link to their own attendance but not the one to groups, and someone who is not staff sees
  // neither.
  const hasGroups = staff && !isDirection(role_name) && !isOffice(role_name);
  // The attendance route is shared, so it is told both the mode and whose record to show: the id
  // is the signed-in person's own.
  return (
    <>
      {hasGroups && (
        <Sec>
          <Cell
            last
            icon="people-outline"
            iconColor={T.blue}
            title={t('profil.mesGroupes')}
            onPress={() => openScreen('/profils')}
          />
        </Sec>
      )}
      {staff && (
        <Sec>
          <Cell
            last
            icon="calendar-outline"
            iconColor={T.green}
            title={t('presence.mesPresences')}
            onPress={() => openScreen({ pathname: '/presence', params: { mode: 'staff', id } })}
          />
        </Sec>
      )}
      <Sec>
        <SettingsCells onOpen={openScreen} />
      </Sec>
    </>
  );
}

/**
 * The role's pill adds the opacity digits 12 to T.blue, about 7%, which again needs a six-digit
 * hex colour. flexShrink lets a long role wrap beside its icon instead of running out of the pill,
 * and alignSelf stretches the button although the card centres its children.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  content: { paddingTop: 8, paddingBottom: 24 },
  title: {
    marginBottom: 14,
    paddingHorizontal: 16,
    fontSize: 28,
    fontWeight: '800',
    letterSpacing: -0.4,
    color: T.label,
  },
  card: {
    alignItems: 'center',
    marginHorizontal: 16,
    marginBottom: 20,
    padding: 20,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  name: { marginTop: 14, fontSize: 22, fontWeight: '700', color: T.label, textAlign: 'center' },
  role: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    marginTop: 8,
    paddingHorizontal: 10,
    paddingVertical: 4,
    borderRadius: 12,
    backgroundColor: `${T.blue}12`,
  },
  roleText: { flexShrink: 1, fontSize: 13, fontWeight: '600', color: ink(T.blue) },
  email: { marginTop: 8, fontSize: 14, color: ink(T.placeholder), textAlign: 'center' },
  edit: { alignSelf: 'stretch', marginTop: 16 },
});
