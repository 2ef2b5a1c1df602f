/*
 * Lists reductions as checkboxes and lets any number of them be ticked. The ticks are held by the
 * parent: a press works out the next list of ids and hands it over, and the row changes once that
 * list comes back as a prop. The sibling notice is mere information and cannot be ticked.
 */
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import type { Reduction } from '@/data/fees';
import { ink, R, S, T } from '@/theme/tokens';
import { Field, Icon } from '@/ui';

import { reductionText } from '../amounts';

type Props = {
  reductions: readonly Reduction[];
  /** The family gets one for its number of children. */
  siblings: boolean;
  /**
   * The ids of the ticked reductions.
   */
  chosen: readonly string[];
  /**
   * Gets the complete new list, not the one id that was pressed.
   */
  onChange: (chosen: string[]) => void;
};

/** The reductions that fit what is invoiced. */
export function ReductionChoice({ reductions, siblings, chosen, onChange }: Props) {
  const { t } = useTranslation();
  // Stands after the hook, since React needs the same hooks on every render. With no reductions
  // the whole field is left out, the sibling notice included.
  if (reductions.length === 0) return null;
  return (
    <Field title={t('reductions.applicable')}>
      <View style={styles.card}>
        {siblings && (
          <View style={styles.notice}>
            <Icon name="people" size={18} color={T.green} />
            <Text style={styles.noticeText}>{t('reductions.remiseFratrie')}</Text>
          </View>
        )}
        {reductions.map((reduction, index) => {
          const { id, name } = reduction;
          const on = chosen.includes(id);
          // With a and b ticked, a press on a gives [b] and a press on c gives [a, b, c]. Both
          // build a new array, which leaves the readonly prop untouched and lets React notice the
          // change. The first row gets no separator, so lines appear just between rows.
          return (
            <Pressable
              key={id}
              accessibilityRole="checkbox"
              aria-checked={on}
              onPress={() =>
                onChange(on ? chosen.filter((other) => other !== id) : [...chosen, id])
              }
              style={({ pressed }) => [
                styles.row,
                index > 0 && styles.parted,
                pressed && styles.pressed,
              ]}
            >
              <Icon
                name={on ? 'checkmark-circle' : 'ellipse-outline'}
                size={24}
                color={on ? T.blue : T.g3}
              />
              <Text style={styles.name}>{name}</Text>
              <Text style={[styles.value, on && styles.red]}>{reductionText(reduction)}</Text>
            </Pressable>
          );
        })}
      </View>
    </Field>
  );
}

/**
 * The hidden overflow clips the tinted notice to the rounded corners of the card.
 */
const styles = StyleSheet.create({
  card: { borderRadius: R.card, overflow: 'hidden', backgroundColor: T.card },
  notice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 14,
    paddingVertical: 10,
    backgroundColor: `${T.green}15`,
  },
  noticeText: { flex: 1, fontSize: 14, fontWeight: '600', color: T.label },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 52,
    paddingHorizontal: 14,
    paddingVertical: 8,
  },
  parted: { borderTopWidth: S.separator, borderTopColor: T.separator },
  pressed: { opacity: 0.6 },
  name: { flex: 1, fontSize: 16, color: T.label },
  value: { fontSize: 15, fontWeight: '600', color: ink(T.placeholder) },
  red: { color: ink(T.red) },
});
