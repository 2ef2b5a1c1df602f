/*
 * Shows a member's role in its own icon and colour, followed by the classes if there are some, and
 * offers a separate badge for the account's status. The badge renders nothing for 'actif' and the
 * stored word, untranslated, for every other status.
 */
import { StyleSheet, Text, View } from 'react-native';

import { ink, T } from '@/theme/tokens';
import { Icon } from '@/ui';

import { classesOf, type Member, roleLook } from '../members';

/** A member's role, and the groups with it. */
export function RoleLine({ member }: { member: Member }) {
  const { name } = member.roles;
  const { icon, color } = roleLook(name);
  // Tested with `!!` below: a bare empty string inside a `View` is an error in React Native.
  const classes = classesOf(member);
  return (
    <View style={styles.line}>
      <Icon name={icon} size={14} color={color} />
      <Text style={[styles.role, { color: ink(color) }]}>{name}</Text>
      {!!classes && (
        <>
          <Text style={styles.classes}>·</Text>
          <Text style={[styles.classes, styles.wrapping]}>{classes}</Text>
        </>
      )}
    </View>
  );
}

/** Tells why somebody cannot sign in: the stored word. */
export const BlockedBadge = ({ status }: Pick<Member, 'status'>) =>
  status !== 'actif' && <Text style={styles.badge}>{status}</Text>;

/**
 * Role and classes may both shrink, so that a long name breaks inside the line instead of running
 * out of it.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 5 },
  role: { flexShrink: 1, fontSize: 13, lineHeight: 18, fontWeight: '600' },
  classes: { fontSize: 13, lineHeight: 18, color: ink(T.placeholder) },
  wrapping: { flexShrink: 1 },
  badge: {
    paddingHorizontal: 8,
    paddingVertical: 2,
    borderRadius: 8,
    overflow: 'hidden',
    fontSize: 11,
    fontWeight: '700',
    color: ink(T.red),
    backgroundColor: `${T.red}15`,
  },
});
