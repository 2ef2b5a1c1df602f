/*
 * Draws the progress through the form as a row of dots joined by lines, with a heading below for
 * the current step. How each dot looks follows from comparing its index with `current`: lower is
 * done, equal is current, higher is still to come. The component keeps no state, so moving on
 * means passing another `current`.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { ink, R, T } from '@/theme/tokens';
import { Icon } from '@/ui';

import type { Step } from '../steps';

/**
 * `current` counts from 0 and must be an index of `steps`: the lookup below would otherwise give
 * undefined, and taking it apart would throw.
 */
type Props = { steps: readonly Step[]; current: number };

/** Where the person stands on the way through the form. */
export function StepIndicator({ steps, current }: Props) {
  const { t } = useTranslation();
  const { icon, color, label } = steps[current]!;
  // With `current` 2 of six steps, dots 0 and 1 are filled and ticked, dot 2 is outlined with a
  // larger icon, dots 3 to 5 stay grey, and the heading reads 3/6. The row is hidden from screen
  // readers by one prop for iOS and one for Android, as the heading already tells the position.
  // Each column but the first draws the line that leads to it.
  return (
    <>
      <View
        accessibilityElementsHidden
        importantForAccessibility="no-hide-descendants"
        style={styles.row}
      >
        {steps.map((step, index) => (
          <View key={step.label} style={styles.column}>
            {index > 0 && (
              <View
                style={[
                  styles.line,
                  index < current && { backgroundColor: step.color },
                  index === current && { backgroundColor: `${step.color}40` },
                ]}
              />
            )}
            <View
              style={[
                styles.dot,
                index < current && { borderColor: step.color, backgroundColor: step.color },
                index === current && [styles.currentDot, { borderColor: step.color }],
              ]}
            >
              <Icon
                name={index < current ? 'checkmark' : step.icon}
                size={index === current ? 16 : 13}
                color={index < current ? T.card : index === current ? step.color : T.g3}
              />
            </View>
            <Text
              numberOfLines={1}
              maxFontSizeMultiplier={1}
              style={[
                styles.label,
                index <= current && { color: ink(step.color) },
                index === current && styles.currentLabel,
              ]}
            >
              {t(step.label)}
            </Text>
          </View>
        ))}
      </View>
      <View style={styles.head}>
        <View style={[styles.tile, { backgroundColor: `${color}18` }]}>
          <Icon name={icon} size={22} color={color} />
        </View>
        <View style={styles.texts}>
          <Text style={styles.count}>
            {t('inscription.etape')} {current + 1}/{steps.length}
          </Text>
          <Text accessibilityRole="header" style={[styles.title, { color: ink(color) }]}>
            {t(label)}
          </Text>
        </View>
      </View>
    </>
  );
}

/**
 * A line runs from the centre of the previous column to the centre of its own, which needs columns
 * of equal width. The margin of 16 is the radius of a dot: in columns 60 wide, the line spans 60 -
 * 2 × 16 = 28. Its top of 15 and height of 2 put its middle at 16, half the height of a dot.
 * Change these sizes together.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', marginHorizontal: -8, paddingTop: 14 },
  column: { flex: 1, alignItems: 'center', gap: 4 },
  line: {
    position: 'absolute',
    top: 15,
    start: '-50%',
    end: '50%',
    height: 2,
    // Between the two dots.
    marginHorizontal: 16,
    backgroundColor: T.g5,
  },
  dot: {
    width: 32,
    height: 32,
    borderRadius: 16,
    borderWidth: 1.5,
    borderColor: T.g5,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.card,
  },
  currentDot: { borderWidth: 2.5 },
  // On a narrow phone the longest one needs the room beside its column.
  label: { marginHorizontal: -6, fontSize: 10, color: ink(T.placeholder) },
  currentLabel: { fontWeight: '600' },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12, marginTop: 18 },
  tile: {
    width: 44,
    height: 44,
    borderRadius: R.cell,
    alignItems: 'center',
    justifyContent: 'center',
  },
  texts: { flex: 1 },
  count: { fontSize: 13, color: ink(T.placeholder) },
  title: { fontSize: 20, fontWeight: '700' },
});
