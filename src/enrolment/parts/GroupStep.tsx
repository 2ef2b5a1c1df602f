/*
 * Lets the user pick a class from a grid of cards and shows the picked one in detail below. The
 * choice is held in form.class_id alone, and the group is looked up from it at each render, so no
 * detail appears when the id isn't among the groups. Cards and detail share the helpers for colour
 * and count, which keeps the two in step.
 */
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import type { Group } from '@/data/classes';
import { inLine, leftToRight } from '@/i18n/leftToRight';
import { ink, R, T } from '@/theme/tokens';
import { Avatar, Bar, EmptyState, Figure, groupNameOf, Icon, initialsOf, nameOf } from '@/ui';

import type { StepProps } from '../enrolmentForm';

import { Section } from './Section';

/**
 * The keys have to equal level_name to the letter, accent and capitals included.
 */
const LEVEL_COLORS: Record<string, string> = {
  Crèche: T.orange,
  PS: T.green,
  MS: T.blue,
  GS: T.purple,
};
/**
 * A level without an entry gets indigo. The colours need six hex digits, since GroupCard appends
 * two more for the opacity of the level's background.
 */
const colorOf = ({ level_name }: Group) => LEVEL_COLORS[level_name] ?? T.indigo;

/**
 * With 18 children and a capacity of 20 this gives 18/20; a capacity that is zero or absent counts
 * as unknown and gives just 18.
 */
const countOf = ({ student_count, capacity }: Group) =>
  capacity ? leftToRight(`${student_count}/${capacity}`) : String(student_count);

type Props = StepProps & { groups: readonly Group[] };

/** The class that the child joins. */
export function GroupStep({ form, change, groups }: Props) {
  const { t } = useTranslation();
  // find returns the very object from groups, so the cards can be compared with it by identity.
  // Before a choice it is undefined, which equals no group.
  const selected = groups.find(({ id }) => id === form.class_id);
  // A press sets class_id and none clears it, so the choice can be changed here but not taken
  // back. A full class can be picked as well: the count and the bar inform but disable nothing.
  return (
    <Section title={t('home.choisirGroupe')}>
      {groups.length === 0 && <EmptyState icon="people-outline" title={t('home.aucunGroupe')} />}
      <View style={styles.grid}>
        {groups.map((group) => (
          <GroupCard
            key={group.id}
            group={group}
            selected={group === selected}
            onPress={() => change({ class_id: group.id })}
          />
        ))}
      </View>
      {selected && <GroupDetail group={selected} />}
    </Section>
  );
}

type CardProps = { group: Group; selected: boolean; onPress: () => void };

/**
 * The bar turns red from nine tenths on: 18 of 20 is 0.9 and red, 17 of 20 is 0.85 and keeps the
 * level's colour. Testing capacity first also rules out a division by zero, and the double
 * negation turns a 0 into false, as React Native doesn't accept a bare number outside a Text.
 */
function GroupCard({ group, selected, onPress }: CardProps) {
  const { level_name, student_count, capacity } = group;
  const color = colorOf(group);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityState={{ selected }}
      onPress={onPress}
      style={({ pressed }) => [
        styles.card,
        selected && { borderColor: color },
        pressed && styles.pressed,
      ]}
    >
      <View style={styles.head}>
        <Icon name="school" size={22} color={color} />
        <Text style={[styles.level, { color: ink(color), backgroundColor: `${color}15` }]}>
          {level_name}
        </Text>
        <View style={styles.end}>
          {selected && <Icon name="checkmark-circle" size={20} color={color} />}
        </View>
      </View>
      <Text style={[styles.name, selected && { color: ink(color) }]}>{groupNameOf(group)}</Text>
      <Text style={styles.count}>{countOf(group)}</Text>
      {!!capacity && (
        <Bar
          value={student_count}
          max={capacity}
          color={student_count / capacity >= 0.9 ? T.red : color}
        />
      )}
    </Pressable>
  );
}

/**
 * Here the bar turns red when the class is full, not from nine tenths on, so with 19 of 20 the
 * card's bar is red and this one is not. Without a capacity the bar and its caption are left out,
 * and the figures below still give the number of children.
 */
function GroupDetail({ group }: { group: Group }) {
  const { t } = useTranslation();
  // teachers has to be an array even for a class that has none, because its length and map are
  // used directly.
  const { level_name, student_count, capacity, teachers } = group;
  const color = colorOf(group);
  return (
    <View style={styles.detail}>
      <Text style={styles.name}>{inLine(groupNameOf(group), level_name)}</Text>
      {!!capacity && (
        <>
          <Bar
            value={student_count}
            max={capacity}
            color={student_count >= capacity ? T.red : color}
          />
          <Text style={styles.count}>
            {countOf(group)} {t('home.enfants').toLowerCase()}
          </Text>
        </>
      )}
      <View style={styles.figures}>
        <Figure value={student_count} label={t('home.enfants')} color={color} />
        <Figure value={teachers.length} label={t('home.educatrices')} color={T.indigo} />
      </View>
      {teachers.map((teacher) => (
        <View key={teacher.id} style={styles.teacher}>
          <Avatar uri={teacher.avatar_url} initials={initialsOf(teacher)} size={36} color={color} />
          <Text style={styles.teacherName}>{nameOf(teacher)}</Text>
        </View>
      ))}
    </View>
  );
}

/**
 * As the unselected border has the card's own colour, selecting doesn't change a card's size. The
 * level hides its overflow because iOS otherwise doesn't clip a Text's background to its rounded
 * corners.
 */
const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', rowGap: 10 },
  card: {
    width: '48.5%',
    gap: 6,
    padding: 12,
    borderWidth: 1.5,
    borderColor: T.card,
    borderRadius: R.cell,
    backgroundColor: T.card,
  },
  pressed: { opacity: 0.6 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 24 },
  level: {
    flexShrink: 1,
    paddingHorizontal: 8,
    paddingVertical: 2,
    borderRadius: 8,
    overflow: 'hidden',
    fontSize: 12,
    fontWeight: '600',
  },
  end: { flex: 1, alignItems: 'flex-end' },
  name: { fontSize: 16, fontWeight: '600', color: T.label },
  count: { fontSize: 13, color: ink(T.placeholder) },
  detail: { gap: 10, padding: 14, borderRadius: R.cell, backgroundColor: T.card },
  figures: { flexDirection: 'row', gap: 10 },
  teacher: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  teacherName: { flex: 1, fontSize: 15, color: T.label },
});
