/*
 * Finds a child by name while the user types. The first focus on the field loads the children,
 * typing only filters them on the device, and choosing a hit clears the field and hands the child
 * to the caller.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { ok } from '@/data/result';
import type { Student } from '@/data/students';
import { ink, R, S, T } from '@/theme/tokens';
import {
  Avatar,
  groupNameOf,
  Icon,
  initialsOf,
  LoadStates,
  nameOf,
  RowTexts,
  SearchField,
  SkeletonCell,
  useLoad,
} from '@/ui';

import { childrenNamed, fetchMyChildren } from '../journalDay';

/** Finds a child by name. */
export function ChildSearch({ onOpen }: { onOpen: (child: Student) => void }) {
  const { t } = useTranslation();
  const [query, setQuery] = useState('');
  // The names come while the first letter is being typed.
  const [used, setUsed] = useState(false);
  // Before the first focus this answers with an empty list and asks nothing of the backend. `used`
  // turns true once and is never reset, so later focuses do not change the dependency.
  const children = useLoad(async () => (used ? fetchMyChildren() : ok([])), [used]);
  // A blank query would match every name, since each string contains the empty one, so no list is
  // shown until something other than spaces is typed.
  const typed = query.trim() !== '';

  return (
    <>
      <SearchField
        placeholder={t('journal.rechercherEnfant')}
        value={query}
        onChangeText={setQuery}
        onFocus={() => setUsed(true)}
        boxStyle={styles.box}
      />
      {typed && (
        <View style={styles.hits}>
          <LoadStates load={children} skeleton={<SkeletonCell last hasAvatar />}>
            {(all) => {
              // The raw query will do: childrenNamed trims and lowers it itself, and returns eight
              // children at most. The list therefore needs no scrolling of its own.
              const hits = childrenNamed(all, query);
              // Reached only once the children have loaded, so "nobody" is not shown in place of
              // loading or an error.
              if (hits.length === 0) return <Text style={styles.nobody}>{t('common.empty')}</Text>;
              return hits.map((child, index) => (
                <Hit
                  key={child.id}
                  child={child}
                  first={index === 0}
                  onPress={() => {
                    // Emptying the query also takes the list away, so the field is blank when the
                    // user comes back to it.
                    setQuery('');
                    onOpen(child);
                  }}
                />
              ));
            }}
          </LoadStates>
        </View>
      )}
    </>
  );
}

type HitProps = { child: Student; first: boolean; onPress: () => void };

/**
 * The separator is drawn on top of each hit but the first, so no line touches the edge of the
 * card.
 */
const Hit = ({ child, first, onPress }: HitProps) => (
  <Pressable
    accessibilityRole="button"
    onPress={onPress}
    style={({ pressed }) => [styles.hit, !first && styles.parted, pressed && styles.pressed]}
  >
    <Avatar
      uri={child.photo_url}
      initials={initialsOf(child)}
      size={36}
      color={T.indigo}
      borderRadius={12}
    />
    <RowTexts
      oneLine
      title={nameOf(child)}
      detail={`${groupNameOf(child.class)} (${child.class.level.name})`}
    />
    <Icon name="chevron-forward" size={16} color={T.g3} />
  </Pressable>
);

/**
 * The card clips its content, since the square hits would otherwise stick out at its rounded
 * corners.
 */
const styles = StyleSheet.create({
  box: { marginHorizontal: 16, marginTop: 10 },
  hits: {
    marginHorizontal: 16,
    marginTop: 8,
    borderRadius: R.card,
    overflow: 'hidden',
    backgroundColor: T.card,
  },
  hit: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 60,
    paddingHorizontal: 14,
  },
  parted: { borderTopWidth: S.separator, borderTopColor: T.separator },
  pressed: { opacity: 0.5 },
  nobody: { padding: 18, fontSize: 15, textAlign: 'center', color: ink(T.placeholder) },
});
