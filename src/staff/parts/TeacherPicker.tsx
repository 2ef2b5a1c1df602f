/*
 * Lists the teachers in a bottom sheet and ticks those who belong to one group. The ticks are read
 * from `group` and not kept here, so after `onToggle` a row changes only when the parent passes an
 * updated group. The parent also reports the progress and the error of that change through `busy`
 * and `problem`.
 */
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import type { Group } from '@/data/classes';
import { ink, R, T } from '@/theme/tokens';
import {
  Avatar,
  BottomSheet,
  EmptyState,
  groupNameOf,
  Icon,
  initialsOf,
  nameOf,
  Problem,
} from '@/ui';

import type { Member } from '../members';

type Props = {
  visible: boolean;
  onClose: () => void;
  group: Group;
  /**
   * Searched for the other group a teacher belongs to; `group` itself may be among them.
   */
  groups: readonly Group[];
  teachers: readonly Member[];
  /**
   * Blocks every row, not only the one pressed, until the change is through.
   */
  busy: boolean;
  problem: string | null;
  /**
   * The same call adds and removes; the parent has to tell which from the group.
   */
  onToggle: (teacherId: string) => void;
};

const has = ({ teachers }: Group, id: string) => teachers.some((teacher) => teacher.id === id);

/** Stays open, so that several can come and go in a row. */
export function TeacherPicker({
  visible,
  onClose,
  group,
  groups,
  teachers,
  busy,
  problem,
  onToggle,
}: Props) {
  const { t } = useTranslation();
  return (
    <BottomSheet visible={visible} onClose={onClose} title={t('home.choisirEducatrice')}>
      {teachers.map((teacher) => {
        const chosen = has(group, teacher.id);
        // Looked up only for teachers not in this group, so a match is always another one. Only
        // the first is named: somebody in the second and third groups is shown with the second.
        const other = chosen ? undefined : groups.find((one) => has(one, teacher.id));
        return (
          <Pressable
            key={teacher.id}
            accessibilityRole="checkbox"
            aria-checked={chosen}
            disabled={busy}
            onPress={() => onToggle(teacher.id)}
            style={({ pressed }) => [
              styles.option,
              chosen && styles.chosen,
              pressed && styles.pressed,
            ]}
          >
            <Avatar uri={teacher.avatar_url} initials={initialsOf(teacher)} />
            <View style={styles.texts}>
              <Text style={styles.name}>{nameOf(teacher)}</Text>
              {other && <Text style={styles.elsewhere}>{groupNameOf(other)}</Text>}
            </View>
            {chosen && <Icon name="checkmark-circle" size={24} color={T.blue} />}
          </Pressable>
        );
      })}
      {teachers.length === 0 && <EmptyState icon="people-outline" title={t('common.noData')} />}
      <Problem text={problem} />
    </BottomSheet>
  );
}

/**
 * The border is there from the start in the background's colour, so choosing a row recolours it
 * without shifting its content.
 */
const styles = StyleSheet.create({
  option: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 60,
    marginBottom: 8,
    paddingHorizontal: 12,
    paddingVertical: 8,
    borderWidth: 1.5,
    borderColor: T.bg,
    borderRadius: R.cell,
    backgroundColor: T.bg,
  },
  chosen: { borderColor: T.blue, backgroundColor: `${T.blue}08` },
  pressed: { opacity: 0.6 },
  texts: { flex: 1, gap: 1 },
  name: { fontSize: 16, color: T.label },
  elsewhere: { fontSize: 12, color: ink(T.placeholder) },
});
