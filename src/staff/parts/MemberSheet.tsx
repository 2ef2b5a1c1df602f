/*
 * A bottom sheet with a staff member's details and the actions on the account: reset the password,
 * edit, and switch access off or on. The member prop is both the content and the open state, so
 * the caller opens the sheet by setting it and closes it by setting null. Card draws the facts
 * that are filled in, through Fact, and its buttons just call the handlers passed down.
 */
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { openExternalUrl } from '@/device/links';
import { callLink } from '@/device/phoneNumber';
import { leftToRight } from '@/i18n/leftToRight';
import { S, T } from '@/theme/tokens';
import {
  Avatar,
  BottomSheet,
  Button,
  Icon,
  type IconName,
  IconTile,
  initialsOf,
  nameOf,
} from '@/ui';

import { type Member, roleLook } from '../members';

import { RoleLine, BlockedBadge } from './RoleLine';

type Props = {
  /**
   * Null closes the sheet and takes Card away in the same render, so Card never has to deal with a
   * missing member.
   */
  member: Member | null;
  onClose: () => void;
  /** Is a new password being made? */
  resetting: boolean;
  onReset: () => void;
  onEdit: () => void;
  /** Nobody shuts out themselves. */
  onToggle: (() => void) | null;
};

/** What the direction knows of a member, and what it can do. */
export const MemberSheet = ({ member, onClose, ...actions }: Props) => (
  <BottomSheet
    visible={member !== null}
    onClose={onClose}
    title={member ? nameOf(member) : undefined}
  >
    {member && <Card member={member} {...actions} />}
  </BottomSheet>
);

/**
 * Swaps the nullable member for a certain one; the check in MemberSheet is what makes that hold.
 */
type CardProps = Omit<Props, 'member' | 'onClose'> & { member: Member };

function Card({ member, resetting, onReset, onEdit, onToggle }: CardProps) {
  const { t } = useTranslation();
  // A fact that is null or an empty string gets no row at all. The phone is passed through
  // leftToRight for display alone; the link is built from the stored number.
  const { phone, email, cin, hire_date, contract_type, status } = member;
  // Exactly 'actif' counts as active. Any other status turns the toggle into a green reactivation
  // button, where an active member gets a red one to deactivate.
  const active = status === 'actif';
  // A null onToggle removes the toggle button and edit grows to fill the row. The tinted buttons
  // append the alpha digits 12 to a hex token, about 7% opaque, and so need a textColor of their
  // own to stay readable.
  return (
    <>
      <View style={styles.head}>
        <Avatar
          uri={member.avatar_url}
          initials={initialsOf(member)}
          size={64}
          color={roleLook(member.roles.name).color}
          borderRadius={20}
        />
        <View style={styles.texts}>
          <RoleLine member={member} />
          <BlockedBadge status={status} />
        </View>
      </View>
      {!!phone && (
        <Fact
          icon="call-outline"
          color={T.green}
          text={leftToRight(phone)}
          link={callLink(phone)}
        />
      )}
      {!!email && <Fact icon="mail-outline" color={T.blue} text={email} link={`mailto:${email}`} />}
      {!!cin && <Fact icon="card-outline" color={T.teal} text={`${t('profil.cin')}: ${cin}`} />}
      {!!hire_date && <Fact icon="calendar-outline" color={T.orange} text={hire_date} />}
      {!!contract_type && <Fact icon="document-outline" color={T.indigo} text={contract_type} />}
      <Button
        icon="key-outline"
        label={t('profil.reinitialiserMdp')}
        color={T.green}
        loading={resetting}
        onPress={onReset}
        style={styles.reset}
      />
      <View style={styles.buttons}>
        <Button
          icon="create-outline"
          label={t('enfant.modifier')}
          color={`${T.blue}12`}
          textColor={T.blue}
          onPress={onEdit}
          style={styles.button}
        />
        {onToggle && (
          <Button
            icon={active ? 'close-circle-outline' : 'checkmark-circle-outline'}
            label={t(active ? 'home.desactiver' : 'home.reactiver')}
            color={`${active ? T.red : T.green}12`}
            textColor={active ? T.red : T.green}
            onPress={onToggle}
            style={styles.button}
          />
        )}
      </View>
    </>
  );
}

/**
 * The link decides how the row behaves: with one it is a pressable link with a second, round icon,
 * without one it is plain text.
 */
type FactProps = { icon: IconName; color: string; text: string; link?: string };

/**
 * Without a link the Pressable is disabled and has no role, so a screen reader does not announce
 * something to open and openExternalUrl is not reached with undefined. Using one component for
 * both cases keeps the row's layout the same.
 */
const Fact = ({ icon, color, text, link }: FactProps) => (
  <Pressable
    accessibilityRole={link ? 'link' : undefined}
    disabled={!link}
    onPress={() => openExternalUrl(link)}
    style={({ pressed }) => [styles.fact, pressed && styles.pressed]}
  >
    <Icon name={icon} size={18} color={color} />
    <Text style={styles.factText}>{text}</Text>
    {link && <IconTile icon={icon} color={color} round />}
  </Pressable>
);

/**
 * flex-start keeps the role line and the badge at their own width instead of stretching them
 * across the column.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: 14, marginBottom: 10 },
  texts: { flex: 1, alignItems: 'flex-start', gap: 6 },
  fact: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 50,
    borderBottomWidth: S.separator,
    borderBottomColor: T.separator,
  },
  pressed: { opacity: 0.6 },
  factText: { flex: 1, fontSize: 16, color: T.label },
  reset: { marginTop: 18 },
  buttons: { flexDirection: 'row', gap: 10, marginTop: 10 },
  button: { flex: 1 },
});
