/*
 * Finds one of the school's active children by name and class and lets the user choose or unchoose
 * them. The search is held by the caller: typing, a class pill or a touched row sends a whole new
 * Search through onSearch, and the list is filtered again from what comes back. The filter and the
 * list are drawn inside LoadStates, which hands over the loaded people.
 */
import { useTranslation } from 'react-i18next';
import { Pressable, ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';

import type { fetchPEClasses } from '@/data/classes';
import type { Answered } from '@/data/result';
import type { Student } from '@/data/students';
import { ink, S, T } from '@/theme/tokens';
import {
  Avatar,
  EmptyState,
  groupNameOf,
  Icon,
  initialsOf,
  type Load,
  LoadStates,
  nameOf,
  Pills,
  SearchField,
  SkeletonSec,
} from '@/ui';

export type People = {
  students: Student[];
  classes: Answered<typeof fetchPEClasses>;
  yearId: string | null;
};

/** `classId` is empty for all classes. */
export type Search = { query: string; classId: string; child: Student | null };
/**
 * With an empty query and class neither filter excludes anyone, so the list starts with all active
 * children.
 */
export const NO_SEARCH: Search = { query: '', classId: '', child: null };

type Props = {
  people: Load<People>;
  search: Search;
  /**
   * The caller must store this value and pass it back as search; otherwise the field, the pills
   * and the choice do not change.
   */
  onSearch: (search: Search) => void;
};

/** Picks one of the school's children. */
export function ChildSearch({ people, search, onSearch }: Props) {
  const { t } = useTranslation();
  const { height } = useWindowDimensions();
  const { query, classId, child } = search;
  // Only the comparison uses the trimmed, lower-case text; the field keeps what was typed. ' MA '
  // becomes 'ma' and finds Emma.
  const wanted = query.trim().toLowerCase();
  return (
    <LoadStates load={people} skeleton={<SkeletonSec cells={4} />}>
      {({ students, classes }) => {
        // All three conditions must hold. An empty classId skips the class test, and an empty
        // query is contained in every name.
        const found = students.filter(
          (student) =>
            student.status === 'actif' &&
            (!classId || student.class_id === classId) &&
            nameOf(student).toLowerCase().includes(wanted),
        );
        // Touching the selected class again goes back to all classes. The list scrolls by itself
        // within 40 % of the window height, 320 of 800 for example. With 'handled', a touch on a
        // row chooses the child even while the keyboard is open.
        return (
          <View style={styles.column}>
            <SearchField
              placeholder={t('garde.rechercherEnfant')}
              value={query}
              onChangeText={(text) => onSearch({ ...search, query: text })}
              autoCapitalize="none"
              autoCorrect={false}
              boxStyle={styles.search}
            />
            <View style={styles.classes}>
              <Pills
                scrollable
                filled
                items={[
                  { id: '', label: t('garde.toutesClasses') },
                  ...classes.map((group) => ({ id: group.id, label: groupNameOf(group) })),
                ]}
                selected={classId}
                onChange={(id) => onSearch({ ...search, classId: id === classId ? '' : id })}
              />
            </View>
            {found.length === 0 && (
              <EmptyState icon="person-outline" title={t('garde.aucunResultat')} />
            )}
            <ScrollView
              nestedScrollEnabled
              keyboardShouldPersistTaps="handled"
              style={{ maxHeight: height * 0.4 }}
            >
              {found.map((student) => {
                // The chosen child is kept apart from the filters, so it stays chosen when a new
                // query or class hides its row.
                const chosen = student.id === child?.id;
                // A second touch on the chosen row clears the choice, while the query and the
                // class stay as they are.
                return (
                  <Pressable
                    key={student.id}
                    accessibilityRole="radio"
                    aria-checked={chosen}
                    onPress={() => onSearch({ ...search, child: chosen ? null : student })}
                    style={({ pressed }) => [styles.child, pressed && styles.pressed]}
                  >
                    <Avatar uri={student.photo_url} initials={initialsOf(student)} size={40} />
                    <View style={styles.texts}>
                      <Text style={styles.name}>{nameOf(student)}</Text>
                      <Text style={styles.group}>{groupNameOf(student.class)}</Text>
                    </View>
                    {chosen && <Icon name="checkmark-circle" size={24} color={T.blue} />}
                  </Pressable>
                );
              })}
            </ScrollView>
          </View>
        );
      }}
    </LoadStates>
  );
}

const styles = StyleSheet.create({
  column: { gap: 12 },
  // The chips run to the edges of the sheet.
  classes: { marginHorizontal: -20 },
  search: { backgroundColor: T.bg },
  child: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 58,
    borderBottomWidth: S.separator,
    borderBottomColor: T.separator,
  },
  pressed: { opacity: 0.6 },
  texts: { flex: 1, gap: 1 },
  name: { fontSize: 16, color: T.label },
  group: { fontSize: 13, color: ink(T.placeholder) },
});
