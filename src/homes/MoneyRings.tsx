/*
 * Shows the amounts invoiced, paid and unpaid as three rings inside a single button. The first
 * ring is always full and the other two fill by their share of the invoiced total. Screen readers
 * get the labels and values joined into one phrase.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet } from 'react-native';

import type { DirectorKpis } from '@/data/balances';
import { R, T } from '@/theme/tokens';
import { AnimatedPress, ProgressRing } from '@/ui';

type Props = {
  figures: Pick<DirectorKpis, 'totalInvoiced' | 'totalPaid' | 'unpaid'>;
  onPress: () => void;
};

/**
 * Rounds to whole thousands: 12600 gives 13k, and 400 gives 0k.
 */
const thousands = (amount: number) => `${Math.round(amount / 1000)}k`;

/** What the school has invoiced, what of it was paid and what is still owed. */
export function MoneyRings({ figures: { totalInvoiced, totalPaid, unpaid }, onPress }: Props) {
  const { t } = useTranslation();
  // With nothing invoiced the share is 0, which avoids dividing by zero and a label of NaN%. 30000
  // paid of 40000 gives 0.75, shown as 75%.
  const part = (amount: number) => (totalInvoiced > 0 ? amount / totalInvoiced : 0);
  // The const assertion keeps the icon names as literal types instead of widening them to string.
  // The icons differ, so they also serve as keys.
  const rings = [
    {
      label: t('profil.facturation'),
      value: thousands(totalInvoiced),
      progress: 1,
      icon: 'receipt-outline',
      color: T.blue,
    },
    {
      label: t('home.payees'),
      value: `${Math.round(part(totalPaid) * 100)}%`,
      progress: part(totalPaid),
      icon: 'checkmark-circle-outline',
      color: T.green,
    },
    {
      label: t('home.impayes'),
      value: thousands(unpaid),
      progress: part(unpaid),
      icon: 'alert-circle-outline',
      color: unpaid > 0 ? T.red : T.green,
    },
  ] as const;
  return (
    <AnimatedPress
      accessibilityRole="button"
      accessibilityLabel={rings.map(({ label, value }) => `${label} ${value}`).join(' · ')}
      onPress={onPress}
      style={styles.card}
    >
      {rings.map((ring) => (
        <ProgressRing key={ring.icon} {...ring} size={72} />
      ))}
    </AnimatedPress>
  );
}

const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    justifyContent: 'space-evenly',
    marginHorizontal: 16,
    marginTop: 12,
    padding: 14,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
});
