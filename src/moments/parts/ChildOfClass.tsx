/*
 * Lets the user pick a child by searching the names of one class. The choice itself belongs to the
 * parent: `chosen` decides between a chip with a clear button and the search field with its list,
 * and `onChoose` reports a child or null. The class is loaded once per `classId`, and typing
 * filters that loaded list without asking the server again.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { fetchStudentsByClass, type Student } from '@/data/students';
import { getSchoolId } from '@/session/useAuth';
import { ink, R, S, T } from '@/theme/tokens';
import {
  Avatar,
  IconButton,
  initialsOf,
  LoadStates,
  nameOf,
  SearchField,
  SkeletonCell,
  useLoad,
} from '@/ui';

type Props = { classId: string; chosen: Student | null; onChoose: (child: Student | null) => void };

/**
 * In a class of 30 with nothing typed, the first six appear; the others are reached by typing more
 * of a name.
 */
const MOST_SHOWN = 6;

/** Picks one child of a class. */
export function ChildOfClass({ classId, chosen, onChoose }: Props) {
  const { t } = useTranslation();
  const [query, setQuery] = useState('');
  const children = useLoad(() => fetchStudentsByClass(getSchoolId(), classId), [classId]);
  // Blank text becomes an empty string, which is part of every name, so the whole class passes the
  // filter.
  const wanted = query.trim().toLowerCase();

  // This return must stay below the hooks above, which have to run in the same order on every
  // render. The query and the loaded class therefore outlast the time the chip is shown.
  if (chosen) {
    return (
      <View style={styles.chip}>
        <Text numberOfLines={1} style={styles.chosen}>
          {nameOf(chosen)}
        </Text>
        <IconButton
          icon="close-circle"
          label={t('search.clear')}
          size={20}
          color={T.red}
          onPress={() => onChoose(null)}
        />
      </View>
    );
  }
  return (
    <>
      <SearchField
        placeholder={t('enfant.rechercherEleve')}
        value={query}
        onChangeText={setQuery}
      />
      <View style={styles.card}>
        <LoadStates
          load={children}
          skeleton={<SkeletonCell last hasAvatar />}
          empty={<Text style={styles.nobody}>{t('journal.aucunEnfant')}</Text>}
        >
          {(all) => {
            // Matches anywhere in the name and ignores case: "ali" finds "Khalil".
            const found = all.filter((child) => nameOf(child).toLowerCase().includes(wanted));
            // A search without a match has its own text, apart from the one for a class that has
            // no children at all.
            if (found.length === 0) return <Text style={styles.nobody}>{t('common.empty')}</Text>;
            return found.slice(0, MOST_SHOWN).map((child, index) => (
              <Pressable
                key={child.id}
                accessibilityRole="button"
                onPress={() => {
                  // The component stays mounted while the chip is shown, so without this the old
                  // search would still narrow the list once the choice is cleared.
                  setQuery('');
                  onChoose(child);
                }}
                style={({ pressed }) => [
                  styles.row,
                  index > 0 && styles.parted,
                  pressed && styles.pressed,
                ]}
              >
                <Avatar
                  uri={child.photo_url}
                  initials={initialsOf(child)}
                  size={40}
                  color={T.blue}
                />
                <Text style={styles.name}>{nameOf(child)}</Text>
              </Pressable>
            ));
          }}
        </LoadStates>
      </View>
    </>
  );
}

/**
 * `parted` is put on rows from the second on, which draws lines between the rows and none above
 * the first. `overflow: 'hidden'` on the card clips the pressed rows to its round corners.
 */
const styles = StyleSheet.create({
  chip: {
    flexDirection: 'row',
    alignSelf: 'flex-start',
    alignItems: 'center',
    gap: 10,
    minHeight: 44,
    paddingHorizontal: 14,
    borderRadius: 22,
    backgroundColor: `${T.orange}18`,
  },
  chosen: { flexShrink: 1, fontSize: 16, fontWeight: '600', color: T.label },
  card: { marginTop: 8, borderRadius: R.card, overflow: 'hidden', backgroundColor: T.card },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 56,
    paddingHorizontal: 14,
  },
  parted: { borderTopWidth: S.separator, borderTopColor: T.separator },
  pressed: { opacity: 0.5 },
  name: { flex: 1, fontSize: 16, color: T.label },
  nobody: { padding: 18, fontSize: 15, textAlign: 'center', color: ink(T.placeholder) },
});
