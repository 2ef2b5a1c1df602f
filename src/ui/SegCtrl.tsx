/*
 * Shows choices side by side in a track and raises the active one. It keeps no selection of its
 * own: a press reports the id, and the look changes once the caller passes it back as `active`.
 * Pressing the segment that is already active reports it again.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { ink, R, T } from '@/theme/tokens';

import type { Choice } from './choice';

type Props<Id extends string> = {
  /**
   * Ids serve as React keys and decide which segment is raised, so they must differ from one
   * another.
   */
  items: readonly Choice<Id>[];
  /**
   * With null no segment is raised.
   */
  active: Id | null;
  onChange: (id: Id) => void;
};

/** A segmented control. */
export const SegCtrl = <Id extends string>({ items, active, onChange }: Props<Id>) => (
  <View style={styles.track}>
    {items.map(({ id, label }) => (
      <Pressable
        key={id}
        accessibilityRole="button"
        accessibilityState={{ selected: id === active }}
        hitSlop={{ top: 6, bottom: 6 }}
        onPress={() => onChange(id)}
        style={({ pressed }) => [
          styles.segment,
          id === active && styles.raised,
          pressed && styles.pressed,
        ]}
      >
        <Text style={[styles.label, id === active && styles.activeLabel]}>{label}</Text>
      </Pressable>
    ))}
  </View>
);

/**
 * A segment is at least 32 points high, and the hit slop of 6 above and below brings its touch
 * area to 44.
 */
const styles = StyleSheet.create({
  track: {
    flexDirection: 'row',
    padding: 2,
    borderRadius: R.segCtrl,
    backgroundColor: 'rgba(118,118,128,0.12)',
  },
  segment: {
    flex: 1,
    minHeight: 32,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 6,
    paddingVertical: 6,
    borderRadius: R.segItem,
  },
  raised: { backgroundColor: T.card, boxShadow: '0 1px 4px rgba(0,0,0,0.12)' },
  pressed: { opacity: 0.7 },
  label: { fontSize: 13, fontWeight: '600', textAlign: 'center', color: ink(T.placeholder) },
  activeLabel: { color: T.label },
});
