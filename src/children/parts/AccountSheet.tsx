/*
 * Shows one family in a bottom sheet, with its contacts and the actions on its account. The outer
 * component opens while family is set and mounts the inner one only then, so the problem text and
 * the running action start afresh after a close. Calls and mails leave for other apps, while the
 * account actions go out through callbacks. Editing alone does work here first: it reads the full
 * row and then passes it on.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import type { Tables } from '@/data/database.types';
import { fetchFamilyById, type ParentAccount, phoneOf } from '@/data/families';
import { openExternalUrl } from '@/device/links';
import { callLink } from '@/device/phoneNumber';
import { leftToRight } from '@/i18n/leftToRight';
import { ink, R, T } from '@/theme/tokens';
import { Avatar, BottomSheet, Button, Icon, Problem, useOneAction } from '@/ui';

import { accountState, childrenOf, familyInitials, parentsOf } from '../parentAccounts';

import { Fact } from './Fact';

type Props = {
  /**
   * Null keeps the sheet closed; there is no separate flag for being open.
   */
  family: ParentAccount | null;
  onClose: () => void;
  /**
   * Receives the first child's id, even where the pressed row names several children.
   */
  onOpenChild: (id: string) => void;
  /**
   * Offered while the family has no parent_user_id; with one, onResetPassword takes its place.
   */
  onCreateAccount: () => void;
  onResetPassword: () => void;
  /**
   * Takes the families row that fetchFamilyById reads on the press, not the ParentAccount shown
   * here, which is a different type with fewer columns.
   */
  onEdit: (family: Tables<'families'>) => void;
  /** Blocks the account, or lets it in again. */
  onSwitch: () => void;
};

/** How to reach a family, and whether its parents can sign in. */
export const AccountSheet = ({ family, onClose, ...actions }: Props) => (
  <BottomSheet visible={family !== null} onClose={onClose} title={family ? parentsOf(family) : ''}>
    {family && <Family family={family} {...actions} />}
  </BottomSheet>
);

/**
 * Drops the two props that the sheet uses up itself and narrows family to non-null, so the body
 * needs no checks for it.
 */
type FamilyProps = Omit<Props, 'family' | 'onClose'> & { family: ParentAccount };

function Family({ family, onOpenChild, ...actions }: FamilyProps) {
  const { t } = useTranslation();
  // useOneAction writes here through tell; the text stands right above the buttons.
  const [problem, setProblem] = useState<string | null>(null);
  // The only key started here is 'read', which drives the spinner of the edit button. The other
  // buttons merely call out, so their progress does not show in this sheet.
  const { running, run } = useOneAction({ tell: setProblem });
  // parent_user_id decides three things together: the warning that there is no account, which main
  // button stands below, and whether the switch button is there at all.
  const { family_id, parent_user_id, user_status, children } = family;
  const phone = phoneOf(family);
  // The address of the account goes before the family's contact address. With user_email null and
  // email set, the contact address is shown and used for the mailto link.
  const email = family.user_email ?? family.email;
  const state = accountState(family);
  const comma = t('journal.listSeparator');
  // Undefined when the family has no children. The children row is then left out and the mail row
  // becomes the last one of the block, which is why last there depends on child.
  const [child] = children;
  // Any status other than 'actif', a missing one included, turns the lock button into the one that
  // lets the family in again.
  const mayEnter = user_status === 'actif';
  return (
    <>
      <View style={styles.head}>
        <Avatar initials={familyInitials(family)} color={state.color} size={48} />
        <View style={styles.texts}>
          <View style={styles.state}>
            <Icon name={state.icon} size={16} color={state.color} />
            <Text style={[styles.label, { color: ink(state.color) }]}>{t(state.label)}</Text>
          </View>
          <Text style={styles.small}>
            {children.map((one) => `${one.first_name} (${one.class_name})`).join(comma) ||
              t('home.aucunEnfant')}
          </Text>
        </View>
      </View>
      {!parent_user_id && <Text style={styles.warning}>{t('parents.noAccount')}</Text>}
      <View style={styles.contacts}>
        {!!phone && (
          <Fact
            icon="call-outline"
            color={T.green}
            title={leftToRight(phone)}
            onPress={() => openExternalUrl(callLink(phone))}
            last={false}
          />
        )}
        {!!email && (
          <Fact
            icon="mail-outline"
            color={T.blue}
            title={email}
            last={!child}
            onPress={() => openExternalUrl(`mailto:${email}`)}
          />
        )}
        {child && (
          <Fact
            icon="people-outline"
            color={T.orange}
            title={childrenOf(family, comma)}
            onPress={() => onOpenChild(child.id)}
          />
        )}
      </View>
      <Problem text={problem} />
      <View style={styles.buttons}>
        {parent_user_id ? (
          <Button
            icon="key-outline"
            label={t('profil.reinitialiserMdp')}
            onPress={actions.onResetPassword}
          />
        ) : (
          <Button
            icon="person-add"
            label={t('parents.createAccount')}
            onPress={actions.onCreateAccount}
          />
        )}
        <View style={styles.pair}>
          <Button
            icon="create-outline"
            label={t('common.edit')}
            color={`${T.blue}12`}
            textColor={T.blue}
            loading={running === 'read'}
            onPress={() =>
              // The list leaves out what the form would empty.
              run('read', () => fetchFamilyById(family_id), {
                done: actions.onEdit,
                stores: false,
              })
            }
            style={styles.half}
          />
          {parent_user_id && (
            <Button
              icon={mayEnter ? 'lock-closed-outline' : 'lock-open-outline'}
              label={t(mayEnter ? 'home.desactiver' : 'home.reactiver')}
              color={`${mayEnter ? T.red : T.green}12`}
              textColor={mayEnter ? T.red : T.green}
              onPress={actions.onSwitch}
              style={styles.half}
            />
          )}
        </View>
      </View>
    </>
  );
}

/**
 * contacts clips its rows to its own round corners. The halves of pair share the width equally,
 * and a lone edit button takes all of it.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1, gap: 3 },
  state: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  label: { fontSize: 15, fontWeight: '600' },
  small: { fontSize: 14, lineHeight: 20, color: ink(T.placeholder) },
  warning: {
    marginTop: 14,
    padding: 12,
    borderRadius: R.cell,
    overflow: 'hidden',
    fontSize: 14,
    color: ink(T.orange),
    backgroundColor: `${T.orange}15`,
  },
  contacts: { marginTop: 14, borderRadius: R.cell, overflow: 'hidden', backgroundColor: T.bg },
  buttons: { gap: 10, marginTop: 16 },
  pair: { flexDirection: 'row', gap: 10 },
  half: { flex: 1, paddingHorizontal: 10 },
});
