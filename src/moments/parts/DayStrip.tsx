/*
 * Draws one cell for each of the last 14 days and marks those that have Moments. A first pass
 * gathers the Moments into a map by day, then each cell looks up its own day there to decide its
 * dot, its fading and whether it can be pressed. The chosen day belongs to the caller: a press
 * only reports the day's key through `onChoose`.
 */
import { subDays } from 'date-fns';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import type { Moment } from '@/data/moments';
import { inWords } from '@/i18n/dates';
import { ink, R, T } from '@/theme/tokens';

import { dayKey, dayLabel } from '../momentTimes';

/**
 * Today is included, so the last cell is 13 days ago. Moments from before that enter the map but
 * have no cell.
 */
const DAYS = 14;

type Props = {
  moments: readonly Moment[];
  /**
   * Compared with the result of `dayKey`, so it must have that same format. Null leaves all cells
   * unmarked.
   */
  chosen: string | null;
  onChoose: (day: string) => void;
};

/** The last two weeks, today first: a press goes to the day. */
export function DayStrip({ moments, chosen, onChoose }: Props) {
  // Read once per render, so that all cells count back from the same instant.
  const today = new Date();
  // Three answers per day: no entry means no Moments, false means all seen, true means at least
  // one unseen.
  const withMoments = new Map<string, boolean>();
  for (const { ready_at, seen } of moments) {
    const day = dayKey(ready_at);
    // One unseen Moment marks the day, in whatever order they come. Unseen then seen gives true,
    // then `false || true`, which is still true; a plain `set` of `!seen` would lose the mark.
    withMoments.set(day, !seen || !!withMoments.get(day));
  }
  return (
    <View style={styles.strip}>
      {Array.from({ length: DAYS }, (_, ago) => subDays(today, ago)).map((date) => {
        const day = dayKey(date);
        // Test this against undefined, not for being falsy: false is a day whose Moments have all
        // been seen, and it must stay open to a press.
        const unseen = withMoments.get(day);
        const isChosen = day === chosen;
        return (
          <Pressable
            key={day}
            accessibilityRole="button"
            accessibilityLabel={dayLabel(date)}
            accessibilityState={{ selected: isChosen }}
            disabled={unseen === undefined}
            onPress={() => onChoose(day)}
            style={[styles.day, unseen === undefined && styles.empty, isChosen && styles.chosen]}
          >
            <Text maxFontSizeMultiplier={1.3} style={styles.letter}>
              {inWords(date, 'EEEEE').toUpperCase()}
            </Text>
            <Text
              maxFontSizeMultiplier={1.2}
              style={[styles.number, isChosen && styles.chosenNumber]}
            >
              {date.getDate()}
            </Text>
            <View
              style={[
                styles.dot,
                unseen !== undefined && { backgroundColor: unseen ? T.pink : T.g3 },
              ]}
            />
          </Pressable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  strip: { flexDirection: 'row', paddingHorizontal: 10 },
  day: { flex: 1, alignItems: 'center', gap: 3, paddingVertical: 8, borderRadius: R.icon },
  empty: { opacity: 0.3 },
  chosen: { backgroundColor: `${T.pink}12` },
  letter: { fontSize: 10, color: ink(T.placeholder) },
  number: { fontSize: 14, fontWeight: '600', fontVariant: ['tabular-nums'], color: T.label },
  chosenNumber: { color: ink(T.pink) },
  dot: { width: 5, height: 5, borderRadius: 3 },
});
