/*
 * Lets a person tick services on tiles. It keeps no state of its own: the ticked ids come in from
 * the caller, and a press hands back a whole new list, which shows once the caller passes it in
 * again. The tile knows nothing of that list; it gets a flag and a press handler.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { ink, R, T } from '@/theme/tokens';
import { AnimatedPress, Icon } from '@/ui';

import { mad } from '../amounts';
import { feeLook, frequencyLabel } from '../feeLook';
import { chunkRows } from '../invoiceMonths';
import type { ServiceOption } from '../newInvoice';

type Props = {
  options: readonly ServiceOption[];
  /**
   * Ids in the order of the presses, not of the grid: with a and c chosen, a press on b gives a,
   * c, b.
   */
  chosen: readonly string[];
  onChange: (chosen: string[]) => void;
};

/** The services that a child can be invoiced for, two a row. */
export const ServiceChoice = ({ options, chosen, onChange }: Props) => (
  <View style={styles.rows}>
    {chunkRows(options, 2).map((row) => (
      <View key={row[0]!.id} style={styles.row}>
        {row.map((option) => (
          <Service
            key={option.id}
            option={option}
            chosen={chosen.includes(option.id)}
            onPress={() =>
              onChange(
                chosen.includes(option.id)
                  ? chosen.filter((id) => id !== option.id)
                  : [...chosen, option.id],
              )
            }
          />
        ))}
        {row.length === 1 && <View style={[styles.service, styles.none]} />}
      </View>
    ))}
  </View>
);

type ServiceProps = { option: ServiceOption; chosen: boolean; onPress: () => void };

/**
 * A paid service is disabled, so a press cannot change it. It reads "home.paye" in place of its
 * frequency and has a green check, which turns blue if its id is chosen as well.
 */
function Service({ option, chosen, onPress }: ServiceProps) {
  const { t } = useTranslation();
  const { name, amount, alreadyPaid, frequency } = option;
  const tone = chosen ? T.blue : T.label;
  return (
    <AnimatedPress
      accessibilityRole="checkbox"
      aria-checked={chosen}
      disabled={alreadyPaid}
      onPress={onPress}
      style={[styles.service, chosen && styles.chosen, alreadyPaid && styles.paid]}
    >
      <View style={styles.head}>
        <Icon name={feeLook(name).icon} size={22} color={chosen ? T.blue : T.placeholder} />
        {(chosen || alreadyPaid) && (
          <Icon name="checkmark-circle" size={20} color={chosen ? T.blue : T.green} />
        )}
      </View>
      <Text style={[styles.name, { color: ink(tone) }]}>{name}</Text>
      <Text style={styles.frequency}>
        {t(alreadyPaid ? 'home.paye' : frequencyLabel(frequency))}
      </Text>
      <Text adjustsFontSizeToFit numberOfLines={1} style={[styles.price, { color: ink(tone) }]}>
        {mad(amount)}
      </Text>
    </AnimatedPress>
  );
}

/**
 * The border is there from the start in the card's own colour, so ticking a tile recolours it
 * without moving the layout. An odd number of options ends in a row of one; the invisible "none"
 * tile takes the other half, or the last service would stretch over the full width.
 */
const styles = StyleSheet.create({
  rows: { gap: 10 },
  row: { flexDirection: 'row', gap: 10 },
  none: { opacity: 0 },
  service: {
    flex: 1,
    gap: 3,
    padding: 14,
    borderWidth: 1.5,
    borderColor: T.card,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  chosen: { borderColor: T.blue },
  paid: { opacity: 0.4 },
  head: { flexDirection: 'row', justifyContent: 'space-between', minHeight: 26 },
  name: { fontSize: 16, fontWeight: '600' },
  frequency: { fontSize: 13, color: ink(T.placeholder) },
  price: { marginTop: 4, fontSize: 16, fontWeight: '700' },
});
