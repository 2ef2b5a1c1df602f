/*
 * Lets the user pick months to invoice, by shortcut or one at a time in a grid. It keeps no state:
 * the choice comes in as a list of month keys, and each press hands the caller either a new list
 * or the number of months of a shortcut. A second set of keys marks months already invoiced, which
 * are locked unless they are also chosen. That overlap brings up the warning under the grid.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { ink, R, T } from '@/theme/tokens';
import { AnimatedPress, Icon, Pills } from '@/ui';

import { chunkRows, monthKey, type SchoolMonth } from '../invoiceMonths';
import type { Preset } from '../newInvoice';

import { monthName, shortName } from './MonthGrid';

type Props = {
  schoolMonths: readonly SchoolMonth[];
  /** Already invoiced for a chosen service. */
  taken: ReadonlySet<string>;
  /**
   * Keys as monthKey writes them, like those in taken. A pressed month is added at the end, so the
   * order is that of the presses and not of the calendar.
   */
  chosen: readonly string[];
  /**
   * How many months each shortcut stands for.
   */
  presets: Record<Preset, number>;
  onChange: (months: string[]) => void;
  /**
   * Gets a count only; which months it covers is for the caller to decide.
   */
  onPreset: (count: number) => void;
};

/**
 * Used both to cut the rows and to count the fillers, so the two cannot drift apart. A last row of
 * 2 months gets 2 fillers.
 */
const COLUMNS = 4;

/** The months that are invoiced. */
export function MonthChoice({ schoolMonths, taken, chosen, presets, onChange, onPreset }: Props) {
  const { t } = useTranslation();
  // The const assertion keeps the ids as literals, so they can index presets without a cast.
  const shortcuts = [
    { id: 'mensuel', label: `1 ${t('enfant.mois', { count: 1 })}` },
    { id: 'trimestriel', label: t('home.trimestriel') },
    { id: 'semestriel', label: t('facture.semestriel') },
    { id: 'annuel', label: t('home.annuel') },
  ] as const;

  // A shortcut is lit by count alone: if trimestriel is 3, any three chosen months light it, even
  // with gaps between them. Shortcuts with equal counts light up together.
  return (
    <View style={styles.column}>
      <Pills
        multi
        filled
        items={shortcuts}
        selected={shortcuts.flatMap(({ id }) => (presets[id] === chosen.length ? id : []))}
        onChange={(id) => onPreset(presets[id])}
      />
      <View style={styles.grid}>
        {chunkRows(schoolMonths, COLUMNS).map((row, index) => (
          <View key={index} style={styles.row}>
            {row.map((month) => {
              // The same key is looked up in chosen and in taken, so both must be written by the
              // same rule.
              const key = monthKey(month);
              // Decides what a press does: a chosen month is filtered out, another is appended.
              // Either way the caller gets a new array and the prop stays untouched.
              const on = chosen.includes(key);
              return (
                <Month
                  key={key}
                  month={month}
                  chosen={on}
                  taken={taken.has(key)}
                  onPress={() =>
                    onChange(on ? chosen.filter((other) => other !== key) : [...chosen, key])
                  }
                />
              );
            })}
            {/* Keep the last months as wide as those above. */}
            {Array.from({ length: COLUMNS - row.length }, (_, gap) => (
              <View key={gap} style={[styles.month, styles.none]} />
            ))}
          </View>
        ))}
      </View>
      {chosen.some((month) => taken.has(month)) && (
        <View accessibilityRole="alert" style={styles.warning}>
          <Icon name="warning-outline" size={18} color={T.red} />
          <Text style={styles.warningText}>{t('facture.monthConflict')}</Text>
        </View>
      )}
    </View>
  );
}

type MonthProps = { month: SchoolMonth; chosen: boolean; taken: boolean; onPress: () => void };

/**
 * Has four looks: plain, blue when chosen, tinted green with a check mark when invoiced, and red
 * when it is both chosen and taken.
 */
function Month({ month, chosen, taken, onPress }: MonthProps) {
  const { t } = useTranslation();
  // A month that is taken and chosen stays pressable, as that is how the user can take it off
  // again. Disabling on taken alone would leave the conflict stuck.
  const invoiced = taken && !chosen;
  return (
    <AnimatedPress
      accessibilityRole="checkbox"
      accessibilityLabel={[monthName(month, 'MMMM yyyy'), taken && t('home.facture')]
        .filter(Boolean)
        .join(t('journal.listSeparator'))}
      aria-checked={chosen}
      disabled={invoiced}
      onPress={onPress}
      style={[
        styles.month,
        chosen && { backgroundColor: taken ? T.red : T.blue },
        invoiced && styles.invoiced,
      ]}
    >
      <Text
        adjustsFontSizeToFit
        numberOfLines={1}
        style={[styles.name, chosen && styles.chosenName, invoiced && styles.faint]}
      >
        {shortName(month)}
      </Text>
      {invoiced && <Icon name="checkmark-circle" size={14} color={T.green} />}
    </AnimatedPress>
  );
}

/**
 * Months and fillers share the flex of the month style, which gives them equal widths. The fillers
 * are hidden by opacity, so they still take up their room.
 */
const styles = StyleSheet.create({
  column: { gap: 12 },
  grid: { gap: 8 },
  row: { flexDirection: 'row', gap: 8 },
  month: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 3,
    minHeight: 48,
    paddingHorizontal: 4,
    borderRadius: R.cell,
    backgroundColor: T.card,
  },
  none: { opacity: 0 },
  invoiced: { backgroundColor: `${T.green}15` },
  name: { flexShrink: 1, fontSize: 15, fontWeight: '600', color: T.label },
  chosenName: { color: T.card },
  faint: { color: ink(T.placeholder) },
  warning: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  warningText: { flex: 1, fontSize: 14, color: ink(T.red) },
});
