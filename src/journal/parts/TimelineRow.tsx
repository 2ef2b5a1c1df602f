import { type ComponentProps, memo } from 'react';
import { Pressable, StyleSheet } from 'react-native';

import { R } from '@/theme/tokens';
import { TL } from '@/ui';

type Props = ComponentProps<typeof TL> & {
  id: string;
  first: boolean;
  onOpen: (id: string) => void;
};

/** Takes texts, not the record: a reload then draws only the rows that read differently. */
export const TimelineRow = memo(function TimelineRow({ id, first, onOpen, ...line }: Props) {
  return (
    <Pressable
      accessibilityRole="button"
      onPress={() => onOpen(id)}
      style={({ pressed }) => [
        styles.row,
        first && styles.first,
        line.last && styles.last,
        pressed && styles.pressed,
      ]}
    >
      <TL {...line} />
    </Pressable>
  );
});

const styles = StyleSheet.create({
  row: { marginHorizontal: 16, overflow: 'hidden' },
  first: { borderTopStartRadius: R.card, borderTopEndRadius: R.card },
  last: { borderBottomStartRadius: R.card, borderBottomEndRadius: R.card },
  pressed: { opacity: 0.6 },
});
