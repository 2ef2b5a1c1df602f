/*
 * Draws one row of a list of parent accounts: the parents' names, their children, and whether the
 * account works. It keeps no state: all of it is derived from the one family passed in, through
 * the helpers of parentAccounts. A press hands that whole family back, so the receiver needs no
 * second lookup.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import type { ParentAccount } from '@/data/families';
import { ink, T } from '@/theme/tokens';
import { Avatar, Icon, ListCard } from '@/ui';

import { accountState, childrenOf, familyInitials, parentsOf } from '../parentAccounts';

type Props = { family: ParentAccount; onOpen: (family: ParentAccount) => void };

/**
 * memo skips a render while family and onOpen stay the same references. A caller that passes a new
 * closure each time loses that gain.
 */
export const AccountCard = memo(function AccountCard({ family, onOpen }: Props) {
  const { t } = useTranslation();
  // Avatar, icon and label share this one result, so colour and wording cannot disagree.
  const state = accountState(family);
  return (
    <ListCard onPress={() => onOpen(family)}>
      <Avatar initials={familyInitials(family)} color={state.color} size={44} />
      <View style={styles.texts}>
        <Text numberOfLines={1} style={styles.name}>
          {parentsOf(family)}
        </Text>
        <View style={styles.line}>
          <Icon name="people-outline" size={14} color={T.placeholder} />
          <Text numberOfLines={1} style={styles.small}>
            {childrenOf(family, t('journal.listSeparator')) || t('home.aucunEnfant')}
          </Text>
        </View>
        <View style={styles.line}>
          <Icon name={state.icon} size={14} color={state.color} />
          <Text style={[styles.small, { color: ink(state.color) }]}>{t(state.label)}</Text>
        </View>
      </View>
      <Icon name="chevron-forward" size={18} color={T.g3} />
    </ListCard>
  );
});

const styles = StyleSheet.create({
  texts: { flex: 1, gap: 3 },
  name: { fontSize: 16, fontWeight: '600', color: T.label },
  line: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  small: { flexShrink: 1, fontSize: 13, color: ink(T.placeholder) },
});
