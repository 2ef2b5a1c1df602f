/*
 * Heads the list of Moments with one child's ring, name and count, and with a row of initials for
 * changing to another child. Nothing is kept here: the ring's state is worked out from the Moments
 * at each render, and the choice of child lives with the parent, which hears of it through
 * `onSelect`.
 */
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import type { Moment } from '@/data/moments';
import type { Student } from '@/data/students';
import { ink, T } from '@/theme/tokens';
import { Avatar, initialsOf } from '@/ui';

import { MomentRing } from '../MomentRing';

/**
 * Just what the avatar, its initials and the name need, so a whole Student fits as well.
 */
type Child = Pick<Student, 'first_name' | 'last_name' | 'photo_url'>;

type Props = {
  child: Child;
  moments: readonly Moment[];
  /** How long a Moment is kept. */
  days: number;
  onPlay: () => void;
  /** To change to; with one alone there is nothing to choose. */
  kids: readonly Student[];
  /**
   * Compared with the id of each kid; undefined leaves them all faded.
   */
  selectedId: string | undefined;
  onSelect: (childId: string) => void;
};

export function WhoseMoments({ child, moments, days, onPlay, kids, selectedId, onSelect }: Props) {
  const { t } = useTranslation();
  const count = moments.length;
  // One unseen Moment is enough. For an empty list this is false, which is why the ring asks for
  // the count first: otherwise a child without Moments would look like one whose Moments have all
  // been seen.
  const unseen = moments.some(({ seen }) => !seen);
  return (
    <View style={styles.row}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('moments.playUnseen')}
        disabled={count === 0}
        onPress={onPlay}
      >
        <MomentRing state={count === 0 ? 'none' : unseen ? 'unseen' : 'seen'} size={60}>
          <Avatar
            uri={child.photo_url}
            initials={initialsOf(child)}
            size={49}
            borderRadius={25}
            color={T.pink}
          />
        </MomentRing>
      </Pressable>
      <View style={styles.texts}>
        <Text accessibilityRole="header" numberOfLines={1} style={styles.name}>
          {child.first_name}
        </Text>
        <Text style={styles.text}>{t('moments.countLine', { count, days })}</Text>
      </View>
      {kids.length > 1 &&
        kids.map((kid) => {
          // Serves twice: for the screen reader as state, and for the eye as full or faded colour.
          const selected = kid.id === selectedId;
          // An empty first name gives an empty `charAt(0)`, and the question mark takes its place.
          return (
            <Pressable
              key={kid.id}
              accessibilityRole="button"
              accessibilityLabel={kid.first_name}
              accessibilityState={{ selected }}
              hitSlop={6}
              onPress={() => onSelect(kid.id)}
              style={[styles.kid, !selected && styles.other]}
            >
              <Text style={styles.letter}>{kid.first_name.charAt(0) || '?'}</Text>
            </Pressable>
          );
        })}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 16 },
  texts: { flex: 1, gap: 2 },
  name: { fontSize: 20, fontWeight: '700', color: T.label },
  text: { fontSize: 13, color: ink(T.placeholder) },
  kid: {
    width: 34,
    height: 34,
    borderRadius: 17,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.pink,
  },
  other: { opacity: 0.4 },
  letter: { fontSize: 15, fontWeight: '700', color: T.card },
});
