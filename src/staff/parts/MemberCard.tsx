/*
 * Draws a staff member as a list card: avatar in the role's colour, name with a status badge, role
 * line and, if there are some, the specialties as small tags. A press hands the whole member back
 * through onOpen.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { T } from '@/theme/tokens';
import { Avatar, Icon, initialsOf, ListCard, nameOf } from '@/ui';

import { type Member, roleLook } from '../members';

import { RoleLine, BlockedBadge } from './RoleLine';

type Props = { member: Member; onOpen: (member: Member) => void };

/**
 * memo compares props by reference, so a card skips rendering only if the list passes the same
 * member object and the same onOpen. onOpen takes the member for that reason: one stable function
 * can serve all rows, where a closure per row would defeat the memo.
 */
export const MemberCard = memo(function MemberCard({ member, onOpen }: Props) {
  // The specialties have to be an array, as their length is read unchecked, and free of
  // duplicates, since the name is the React key.
  const { status, avatar_url, teaching_specialties } = member;
  return (
    <ListCard onPress={() => onOpen(member)}>
      <Avatar
        uri={avatar_url}
        initials={initialsOf(member)}
        size={46}
        color={roleLook(member.roles.name).color}
        borderRadius={15}
      />
      <View style={styles.texts}>
        <View style={styles.head}>
          <Text style={styles.name}>{nameOf(member)}</Text>
          <BlockedBadge status={status} />
        </View>
        <RoleLine member={member} />
        {teaching_specialties.length > 0 && (
          <View style={styles.specialties}>
            {teaching_specialties.map((name) => (
              <Text key={name} style={styles.specialty}>
                {name}
              </Text>
            ))}
          </View>
        )}
      </View>
      <Icon name="chevron-forward" size={16} color={T.g3} />
    </ListCard>
  );
});

/**
 * The tags are plain Text, and iOS clips a Text's background to its rounded corners only with
 * overflow hidden.
 */
const styles = StyleSheet.create({
  texts: { flex: 1, gap: 3 },
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  name: { flexShrink: 1, fontSize: 16, fontWeight: '600', color: T.label },
  specialties: { flexDirection: 'row', flexWrap: 'wrap', gap: 6, marginTop: 3 },
  specialty: {
    paddingHorizontal: 8,
    paddingVertical: 2,
    borderRadius: 9,
    overflow: 'hidden',
    fontSize: 12,
    color: T.secondary,
    backgroundColor: T.bg,
  },
});
