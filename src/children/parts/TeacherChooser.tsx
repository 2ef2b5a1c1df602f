/*
 * Offers a list of teachers in a bottom sheet and hands the pressed one to the caller. It keeps no
 * state of its own: the `teachers` prop both fills the sheet and decides whether it is open, so
 * the parent opens it with a list and closes it with null.
 */
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet } from 'react-native';

import type { ClassTeacher } from '@/data/classes';
import { T } from '@/theme/tokens';
import { Avatar, BottomSheet, Icon, initialsOf, nameOf, RowTexts } from '@/ui';

type Props = {
  /**
   * Null keeps the sheet closed. An empty list still opens it, with its title and no rows, since
   * only null is tested.
   */
  teachers: readonly ClassTeacher[] | null;
  /**
   * A press calls this alone and not `onClose`, so the parent must set `teachers` back to null for
   * the sheet to go.
   */
  onPick: (teacher: ClassTeacher) => void;
  onClose: () => void;
};

/** Asks which of a class's teachers to write to. */
export function TeacherChooser({ teachers, onPick, onClose }: Props) {
  const { t } = useTranslation();
  return (
    <BottomSheet visible={teachers !== null} onClose={onClose} title={t('messagerie.choisirProf')}>
      {teachers?.map((teacher) => (
        <Pressable
          key={teacher.id}
          accessibilityRole="button"
          onPress={() => onPick(teacher)}
          style={({ pressed }) => [styles.row, pressed && styles.pressed]}
        >
          <Avatar
            uri={teacher.avatar_url}
            initials={initialsOf(teacher).toUpperCase()}
            size={42}
            color={T.blue}
          />
          <RowTexts
            title={nameOf(teacher)}
            detail={t(teacher.is_main ? 'messagerie.profPrincipal' : 'messagerie.coProf')}
          />
          <Icon name="chevron-forward" size={16} color={T.g3} />
        </Pressable>
      ))}
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 64 },
  pressed: { opacity: 0.6 },
});
