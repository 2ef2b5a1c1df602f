/*
 * Puts together what a person sets for themselves: photo, profile fields, notifications, language
 * and security. The profile is read from the auth store at the top and passed down to the two
 * parts that show it, so a change in the store redraws them. Until there is a profile, a skeleton
 * stands in for all the sections. The notification switches and the lock are not part of the
 * profile: their sections read them after mounting and keep them in state of their own.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';

import { chooseLanguage, type Language } from '@/i18n';
import {
  authenticateBiometric,
  isBiometricAvailable,
  isBiometricLockEnabled,
  setBiometricLockEnabled,
} from '@/session/appLock';
import { type Profile, useAuth } from '@/session/useAuth';
import { ink, T } from '@/theme/tokens';
import {
  Cell,
  nameOf,
  ScreenHeader,
  Sec,
  SegCtrl,
  showToast,
  Skeleton,
  SkeletonSec,
  SwitchRow,
  useOneAction,
} from '@/ui';

import {
  ALL_ON,
  keepNotificationSwitches,
  type NotificationSwitches,
  readNotificationSwitches,
} from './notificationSwitches';
import { updateOwnProfile } from './ownProfile';
import { FieldRow } from './parts/FieldRow';
import { OwnPhoto } from './parts/OwnPhoto';
import { PasswordResetSheet } from './PasswordResetSheet';
import { roleLabel } from './roleLabel';

/** What everybody sets for themselves: their card, the language, the app's lock. */
export function ParametresScreen() {
  const { t } = useTranslation();
  const profile = useAuth((state) => state.profile);
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('profil.parametres')} />
      <ScrollView contentContainerStyle={styles.content}>
        {profile ? (
          <>
            <Identity profile={profile} />
            <OwnCard profile={profile} />
            <Notifications />
            <Preferences />
            <Security />
          </>
        ) : (
          <Skeleton>
            <SkeletonSec cells={5} />
            <SkeletonSec cells={3} />
          </Skeleton>
        )}
      </ScrollView>
    </View>
  );
}

function Identity({ profile }: { profile: Profile }) {
  const { t } = useTranslation();
  return (
    <View style={styles.identity}>
      <OwnPhoto
        profile={profile}
        borderRadius={40}
        onChanged={() => showToast(t('profil.photoMiseAJour'))}
      />
      <Text style={styles.name}>{nameOf(profile)}</Text>
      <Text style={styles.role}>{roleLabel(profile, t)}</Text>
    </View>
  );
}

function OwnCard({ profile }: { profile: Profile }) {
  const { t } = useTranslation();
  const { run } = useOneAction();
  // Anything but 'Mr', null included, is shown as madame. A person with no civility who presses
  // the row therefore sends 'Mr', and the next press sends 'Mme'.
  const isMr = profile.civility === 'Mr';

  // Saves on the press itself, with no sheet between, since there are only two values to go to and
  // fro.
  const changeCivility = () =>
    run('civility', () => updateOwnProfile('civility', isMr ? 'Mme' : 'Mr'), {
      success: t('profil.profilMisAJour'),
    });

  // The email is the one row without an action, hence without a chevron; an empty address shows a
  // dash.
  return (
    <Sec title={t('profil.monProfil')}>
      <Cell
        title={t('profil.civilite')}
        subtitle={t(isMr ? 'profil.monsieur' : 'profil.madame')}
        onPress={changeCivility}
      />
      <FieldRow field="first_name" title={t('profil.prenom')} value={profile.first_name} />
      <FieldRow field="last_name" title={t('profil.nom')} value={profile.last_name} />
      <FieldRow field="phone" title={t('profil.telephone')} value={profile.phone} />
      <Cell title={t('profil.email')} subtitle={profile.email || '—'} chevron={false} />
      <FieldRow last field="cin" title={t('profil.cin')} value={profile.cin} />
    </Sec>
  );
}

/**
 * `satisfies` makes the compiler reject an id that is not a notification switch, while `as const`
 * keeps the exact strings needed to index the switches. The order here is the order on screen.
 */
const NEWS = [
  { id: 'annonces', title: 'profil.notifAnnonces' },
  { id: 'reponses', title: 'profil.notifReponses' },
  { id: 'messages', title: 'profil.notifMessages' },
] as const satisfies { id: keyof NotificationSwitches; title: string }[];

function Notifications() {
  const { t } = useTranslation();
  // All switches show as on until the stored choices have been read.
  const [switches, setSwitches] = useState(ALL_ON);
  // `void` makes the effect return undefined: React would take a returned value for a cleanup
  // function, and a promise is not one.
  useEffect(() => void readNotificationSwitches().then(setSwitches), []);

  // Builds the whole set from the current one: with only annonces off, turning messages off gives
  // false, true, false. The state is set first, so the switch moves without waiting for storage.
  const change = (id: keyof NotificationSwitches, on: boolean) => {
    const next = { ...switches, [id]: on };
    setSwitches(next);
    void keepNotificationSwitches(next);
  };
  return (
    <Sec title={t('profil.notifications')}>
      {NEWS.map(({ id, title }, index) => (
        <SwitchRow
          key={id}
          title={t(title)}
          on={switches[id]}
          onChange={(on) => change(id, on)}
          last={index === NEWS.length - 1}
        />
      ))}
    </Sec>
  );
}

/**
 * The labels are not translated, so each language can be recognised whichever one is in use.
 */
const LANGUAGES = [
  { id: 'fr', label: 'FR' },
  { id: 'ar', label: 'AR' },
] as const;

function Preferences() {
  const { t, i18n } = useTranslation();
  // Keeps no state: the control takes its active item from i18n.language, and so follows the
  // language in force. The catch turns a failed change into a toast.
  const choose = (language: Language) =>
    void chooseLanguage(language).catch(() => showToast(t('common.offline'), 'error'));
  return (
    <Sec title={t('profil.preferences')}>
      <View style={styles.language}>
        <Text style={styles.label}>{t('profil.langue')}</Text>
        <View style={styles.languages}>
          <SegCtrl items={LANGUAGES} active={i18n.language as Language} onChange={choose} />
        </View>
      </View>
    </Sec>
  );
}

function Security() {
  const { t } = useTranslation();
  // Starts as false, so the lock's row appears only once the device has confirmed that it can be
  // used.
  const [available, setAvailable] = useState(false);
  const [locks, setLocks] = useState(false);
  const [resetting, setResetting] = useState(false);
  // The two reads are independent and may finish in either order, as each fills its own state.
  useEffect(() => {
    void isBiometricAvailable().then(setAvailable);
    void isBiometricLockEnabled().then(setLocks);
  }, []);

  // Turning the lock on first asks for the owner; without recognition it returns before anything
  // is written, and the switch keeps its old position. Turning it off goes straight to the write.
  const changeLock = async (on: boolean) => {
    if (on && !(await authenticateBiometric(t('profil.verrouConfirm')))) return;
    await setBiometricLockEnabled(on);
    // Reads the setting back instead of trusting `on`, so the switch shows what was really kept.
    setLocks(await isBiometricLockEnabled());
  };
  return (
    <Sec title={t('profil.securite')}>
      {available && (
        <SwitchRow
          title={t('profil.verrouBiometrique')}
          hint={t('profil.verrouBiometriqueHint')}
          on={locks}
          onChange={changeLock}
        />
      )}
      <Cell last title={t('profil.reinitialiserMdp')} onPress={() => setResetting(true)} />
      <PasswordResetSheet visible={resetting} onClose={() => setResetting(false)} />
    </Sec>
  );
}

/**
 * The language row has a minimum height, not a fixed one, so larger text can stretch it. The
 * control keeps 128 of the width and the label takes the rest.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  content: { paddingTop: 20, paddingBottom: 24 },
  identity: { alignItems: 'center', marginBottom: 24, paddingHorizontal: 16 },
  name: { marginTop: 12, fontSize: 20, fontWeight: '700', color: T.label, textAlign: 'center' },
  role: { marginTop: 2, fontSize: 14, color: ink(T.placeholder) },
  language: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 54,
    paddingHorizontal: 16,
    paddingVertical: 8,
  },
  label: { flex: 1, fontSize: 17, color: T.label },
  languages: { width: 128 },
});
