/*
 * Shows an account's address and password in a sheet, each in a row that copies it when pressed,
 * with one more button that copies both. A single `copied` state says which of the three controls
 * shows the checkmark, so two cannot be marked at once. The credentials come in as props and go
 * out through the clipboard helper; a note below them tells how the email went, when that is
 * known.
 */
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { copyText } from '@/device/clipboard';
import { ink, R, S, T } from '@/theme/tokens';

import { BottomSheet } from './BottomSheet';
import { Button } from './Button';
import { Icon } from './Icon';
import { SuccessHead } from './SuccessSheet';

/**
 * The codes acted on are `quota` and `failed`; another error text gets no note of its own.
 */
export type CredentialsEmailStatus = { sent: boolean; error?: string | null };

type Props = {
  visible: boolean;
  onClose: () => void;
  name: string;
  subtitle?: string;
  email: string;
  password: string;
  emailStatus?: CredentialsEmailStatus;
};

/**
 * Names the control that made the last copy, not the text that was copied.
 */
type Item = 'email' | 'password' | 'all';

/**
 * Turns the status into a translation key and a colour, or null when there is nothing to tell.
 * Errors are tested before `sent`, so a status with `sent` true and error `quota` gives the orange
 * quota note, not the green one.
 */
function emailNote(status: CredentialsEmailStatus | undefined) {
  if (status?.error === 'quota') return { key: 'home.credEmailQuota', color: T.orange } as const;
  if (status?.error === 'failed') return { key: 'home.credEmailFailed', color: T.orange } as const;
  if (status?.sent) return { key: 'home.credEmailSent', color: T.green } as const;
  return null;
}

/** Hands over a new account's address and temporary password. */
export function CredentialsSheet({
  visible,
  onClose,
  name,
  subtitle,
  email,
  password,
  emailStatus,
}: Props) {
  const { t } = useTranslation();
  // Null when no checkmark is to be shown.
  const [copied, setCopied] = useState<Item | null>(null);

  const copy = async (item: Item, text: string) => {
    // Waiting here means the checkmark appears after the copy is done; if the copy throws, the
    // line that sets it is not reached.
    await copyText(text);
    setCopied(item);
    setTimeout(() => setCopied(null), 2000);
  };

  const note = emailNote(emailStatus);
  // The button for both joins them with a line break: the address on the first line, the password
  // on the second. The note uses its colour twice, through `ink` for the text and at about 7%
  // opacity (`12` is 18 of 255) for the background.
  return (
    <BottomSheet visible={visible} onClose={onClose} title={t('home.compteCreeTitre')}>
      <SuccessHead name={name} subtitle={subtitle} />
      <View style={styles.card}>
        <CopyRow
          label={t('profil.email')}
          copied={copied === 'email'}
          onPress={() => copy('email', email)}
        >
          <Text numberOfLines={1} style={styles.email}>
            {email}
          </Text>
        </CopyRow>
        <View style={styles.divider} />
        <CopyRow
          label={t('home.motDePasseTemp')}
          copied={copied === 'password'}
          onPress={() => copy('password', password)}
        >
          <Text style={styles.password}>{password}</Text>
        </CopyRow>
      </View>
      <Text style={styles.hint}>{t('home.communiquerMdp')}</Text>
      {note && (
        <Text style={[styles.note, { color: ink(note.color), backgroundColor: `${note.color}12` }]}>
          {t(note.key)}
        </Text>
      )}
      <View style={styles.buttons}>
        <Button
          icon={copied === 'all' ? 'checkmark' : 'copy-outline'}
          label={t(copied === 'all' ? 'home.copie' : 'home.copier')}
          color={`${T.blue}15`}
          textColor={T.blue}
          onPress={() => copy('all', `${email}\n${password}`)}
          style={styles.button}
        />
        <Button label={t('common.ok')} color={T.green} onPress={onClose} style={styles.button} />
      </View>
    </BottomSheet>
  );
}

/**
 * The caller brings the value as `children` and styles it: the address is cut to one line, the
 * password may wrap so that it can be read in full.
 */
type CopyRowProps = {
  label: string;
  copied: boolean;
  onPress: () => void;
  children: ReactNode;
};

/**
 * The whole row is the button, not just its icon. It keeps no state, so a copy made elsewhere in
 * the sheet takes the checkmark away from it.
 */
const CopyRow = ({ label, copied, onPress, children }: CopyRowProps) => (
  <Pressable
    accessibilityRole="button"
    onPress={onPress}
    style={({ pressed }) => [styles.row, pressed && styles.pressed]}
  >
    <View style={styles.texts}>
      <Text style={styles.label}>{label}</Text>
      {children}
    </View>
    <Icon
      name={copied ? 'checkmark' : 'copy-outline'}
      size={20}
      color={copied ? T.green : T.blue}
    />
  </Pressable>
);

/**
 * `texts` takes the width the icon leaves, so a long address is shortened instead of pushing the
 * icon out of the row.
 */
const styles = StyleSheet.create({
  card: { marginTop: 18, borderRadius: R.card, backgroundColor: T.bg },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
    paddingVertical: 12,
  },
  pressed: { opacity: 0.6 },
  texts: { flex: 1, gap: 3 },
  label: { fontSize: 12, textTransform: 'uppercase', color: ink(T.placeholder) },
  email: { fontSize: 16, lineHeight: 22, color: T.label },
  password: { fontSize: 22, fontWeight: '800', letterSpacing: 1.5, color: T.label },
  divider: { height: S.separator, marginHorizontal: 16, backgroundColor: T.separator },
  hint: {
    marginTop: 14,
    fontSize: 13,
    lineHeight: 18,
    color: ink(T.placeholder),
    textAlign: 'center',
  },
  note: {
    marginTop: 12,
    padding: 12,
    borderRadius: R.cell,
    overflow: 'hidden',
    fontSize: 13,
    lineHeight: 18,
  },
  buttons: { flexDirection: 'row', gap: 10, marginTop: 20 },
  button: { flex: 1 },
});
