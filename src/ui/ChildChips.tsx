/*
 * Draws children side by side and reports a new choice at each press. It keeps no choice of its
 * own: the caller has to pass the reported ids back as selected, or nothing changes on screen.
 */
import { FlatList, Pressable, StyleSheet, Text } from 'react-native';

import type { Student } from '@/data/students';
import { calledAmong, initialsOf, nameOf } from '@/i18n/names';
import { ink, R, T } from '@/theme/tokens';

import { Avatar } from './Avatar';

type Props = {
  children: readonly Pick<Student, 'id' | 'first_name' | 'last_name' | 'photo_url'>[];
  selected: readonly string[];
  /**
   * Gets the whole choice after the press, not just the child that was pressed.
   */
  onChange: (ids: string[]) => void;
  multi?: boolean;
};

/** A row of children's pictures of which one or several are chosen. */
export function ChildChips({ children, selected, onChange, multi = false }: Props) {
  // Alone, a pressed child replaces the choice, and pressing it again keeps it chosen. With
  // several allowed a press switches: from a and b, pressing b leaves a, and pressing c gives a, b
  // and c. A new array is made each time, so the caller's stays untouched.
  const after = (id: string) => {
    if (!multi) return [id];
    return selected.includes(id) ? selected.filter((other) => other !== id) : [...selected, id];
  };
  // Made from the whole row, since what one child is called may depend on the others.
  const called = calledAmong(children);
  // The list skips drawing when its props are the same, and a new choice leaves the children as
  // they were. Passing the choice as extraData makes the chips follow it.
  return (
    <FlatList
      horizontal
      data={children}
      extraData={selected}
      keyExtractor={({ id }) => id}
      keyboardShouldPersistTaps="handled"
      showsHorizontalScrollIndicator={false}
      style={styles.scroll}
      contentContainerStyle={styles.row}
      renderItem={({ item: child }) => {
        const chosen = selected.includes(child.id);
        return (
          <Pressable
            accessibilityRole={multi ? 'checkbox' : 'radio'}
            accessibilityLabel={nameOf(child)}
            aria-checked={chosen}
            onPress={() => onChange(after(child.id))}
            style={({ pressed }) => [
              styles.chip,
              chosen && styles.chosen,
              pressed && styles.pressed,
            ]}
          >
            <Avatar
              uri={child.photo_url}
              initials={initialsOf(child)}
              size={40}
              borderRadius={14}
              color={chosen ? T.blue : T.placeholder}
            />
            <Text
              maxFontSizeMultiplier={1.1}
              numberOfLines={2}
              style={[styles.name, chosen && styles.chosenName]}
            >
              {called(child)}
            </Text>
          </Pressable>
        );
      }}
    />
  );
}

const styles = StyleSheet.create({
  scroll: { flexGrow: 0 },
  row: { gap: 4, paddingHorizontal: 16 },
  chip: {
    alignItems: 'center',
    gap: 4,
    minWidth: 60,
    maxWidth: 104,
    padding: 8,
    borderRadius: R.card,
  },
  chosen: { backgroundColor: `${T.blue}12` },
  pressed: { opacity: 0.7 },
  name: { fontSize: 11, lineHeight: 17, textAlign: 'center', color: T.secondary },
  chosenName: { fontWeight: '600', color: ink(T.blue) },
});
