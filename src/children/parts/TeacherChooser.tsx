import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import type { ClassTeacher } from '@/data/classes';
import { ink, T } from '@/theme/tokens';
import { Avatar, BottomSheet, Icon, initialsOf, nameOf } from '@/ui';

type Props = {
  teachers: readonly ClassTeacher[] | null;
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
          <View style={styles.texts}>
            <Text style={styles.name}>{nameOf(teacher)}</Text>
            <Text style={styles.part}>
              {t(teacher.is_main ? 'messagerie.profPrincipal' : 'messagerie.coProf')}
            </Text>
          </View>
          <Icon name="chevron-forward" size={16} color={T.g3} />
        </Pressable>
      ))}
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 64 },
  pressed: { opacity: 0.6 },
  texts: { flex: 1, gap: 2 },
  name: { fontSize: 16, fontWeight: '600', color: T.label },
  part: { fontSize: 13, color: ink(T.placeholder) },
});
