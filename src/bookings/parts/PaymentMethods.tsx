/*
 * Offers the ways to pay as a column of buttons and reports the pressed one through onChoose.
 * There is no separate confirming step and no selected state here: a press is the final choice.
 */
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';

import { R, T } from '@/theme/tokens';
import { AnimatedPress, Icon } from '@/ui';

/**
 * Each id is both the value reported and the end of a "facturation." translation key, so a new
 * method needs its label there too. "as const" keeps the ids as literals, from which Method is
 * built.
 */
const METHODS = [
  { id: 'especes', icon: 'cash-outline', color: T.green },
  { id: 'cheque', icon: 'document-text-outline', color: T.blue },
  { id: 'virement', icon: 'swap-horizontal-outline', color: T.purple },
] as const;

/**
 * Follows the list above: "especes", "cheque" or "virement".
 */
export type Method = (typeof METHODS)[number]['id'];

/** How a parent means to pay what is booked; the choice books. */
export function PaymentMethods({
  busy,
  onChoose,
}: {
  /**
   * Holds for the whole column. While true, each row is disabled and spins, because the component
   * does not know which one was pressed; this also stops a second choice.
   */
  busy: boolean;
  onChoose: (id: Method) => void;
}) {
  const { t } = useTranslation();
  return (
    <View style={styles.column}>
      {METHODS.map(({ id, icon, color }) => (
        <AnimatedPress
          key={id}
          accessibilityRole="button"
          accessibilityLabel={t(`facturation.${id}`)}
          accessibilityState={{ disabled: busy }}
          disabled={busy}
          onPress={() => onChoose(id)}
          style={styles.method}
        >
          <View style={[styles.tile, { backgroundColor: `${color}18` }]}>
            <Icon name={icon} size={20} color={color} />
          </View>
          <Text style={styles.label}>{t(`facturation.${id}`)}</Text>
          {busy ? (
            <ActivityIndicator color={color} />
          ) : (
            <Icon name="chevron-forward" size={16} color={T.g3} />
          )}
        </AnimatedPress>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  column: { gap: 8 },
  method: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 60,
    paddingHorizontal: 12,
    borderRadius: R.cell,
    backgroundColor: T.bg,
  },
  tile: {
    width: 38,
    height: 38,
    borderRadius: R.iconLg,
    alignItems: 'center',
    justifyContent: 'center',
  },
  label: { flex: 1, fontSize: 16, fontWeight: '600', color: T.label },
});
