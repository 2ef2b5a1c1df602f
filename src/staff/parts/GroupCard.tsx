/*
 * Draws a group as a pressable card: name, level and number of children on top, a bar for how full
 * it is, and its teachers at the foot. Everything comes from props, and a press calls onPress
 * without arguments, so the caller binds the group. The icon tile is exported for the group's
 * sheet to use as well.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import type { Group } from '@/data/classes';
import { ink, R, T } from '@/theme/tokens';
import { AnimatedPress, Bar, groupNameOf, Icon, IconTile, nameOf, RowTexts } from '@/ui';

type Props = {
  group: Group;
  /** Those of its teachers who still work here. */
  teachers: Group['teachers'];
  color: string;
  onPress: () => void;
};

/** A group of children: how full it is, and who looks after it. */
export function GroupCard({ group, teachers, color, onPress }: Props) {
  const { t } = useTranslation();
  // A capacity of null or 0 means no limit to measure against, so the bar is left out. The double
  // negation matters there: a bare 0 would be rendered as text outside a Text, which React Native
  // rejects. With 20 places, 19 children keep the group's colour and 20 turn the bar red.
  const { level_name, student_count, capacity } = group;
  // Judged by the teachers prop and not by group.teachers, so a group whose teachers have all been
  // filtered out by the caller reads as having nobody, in grey italics.
  const guided = teachers.length > 0;
  return (
    <AnimatedPress accessibilityRole="button" onPress={onPress} style={styles.card}>
      <View style={styles.head}>
        <GroupIcon color={color} />
        <RowTexts title={groupNameOf(group)} detail={level_name} size={17} />
        <View style={styles.count}>
          <Text style={styles.number}>{student_count}</Text>
          <Text style={styles.unit}>{t('home.enfants').toLowerCase()}</Text>
        </View>
      </View>
      {!!capacity && (
        <Bar
          value={student_count}
          max={capacity}
          color={student_count < capacity ? color : T.red}
        />
      )}
      <View style={styles.foot}>
        <Icon name="person" size={14} color={guided ? T.blue : T.g3} />
        <Text numberOfLines={1} style={[styles.teachers, !guided && styles.nobody]}>
          {guided ? teachers.map(nameOf).join(t('journal.listSeparator')) : t('home.pasEducatrice')}
        </Text>
      </View>
    </AnimatedPress>
  );
}

/**
 * One size for the card and the sheet, so a change here shows in both.
 */
export const GroupIcon = ({ color }: { color: string }) => (
  <IconTile icon="people" color={color} size={44} />
);

const styles = StyleSheet.create({
  card: {
    gap: 12,
    marginHorizontal: 16,
    marginBottom: 10,
    padding: 14,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  count: { alignItems: 'center' },
  number: { fontSize: 24, lineHeight: 28, fontWeight: '700', color: T.label },
  unit: { fontSize: 12, color: ink(T.placeholder) },
  foot: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  teachers: { flex: 1, fontSize: 14, color: T.secondary },
  nobody: { fontStyle: 'italic', color: ink(T.placeholder) },
});
