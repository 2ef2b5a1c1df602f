/*
 * Draws fees as a grid of cards that act as checkboxes on form.preferred_services. A press sends a
 * new array through change, without the fee's id if it was there and with it at the end if not. A
 * fee whose name matches locked can't be pressed, and its lock doesn't select it: it looks
 * selected just when the form already holds its id.
 */
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { mad } from '@/billing/amounts';
import { beginning } from '@/i18n/leftToRight';
import { ink, R, T } from '@/theme/tokens';
import { Icon, type IconName } from '@/ui';

import type { PricedFee, StepProps } from '../enrolmentForm';

/**
 * Tried from the top, and the first match wins: "Assurance scolarité" meets the pattern for
 * "assur" before the one for "scolarit" and gets the shield. A name that fits none gets the price
 * tag. Accents are not removed before the test, which is why "scolarit" stops short of the last
 * letter.
 */
const ICONS: readonly [RegExp, IconName][] = [
  [/inscri/, 'document-text'],
  [/assur/, 'shield-checkmark'],
  [/scolarit/, 'school'],
  [/cantin|repas/, 'restaurant'],
  [/transport|bus/, 'bus'],
  [/garde/, 'time'],
];

type Props = StepProps & {
  fees: readonly PricedFee[];
  /** Names of fees that nobody chooses: every child is billed them. */
  locked: RegExp;
  /**
   * Has to be a hex colour of six digits, because the selected card appends two more for the
   * opacity of its background.
   */
  color: string;
  /** What the amount is for: "mois". */
  per?: string;
};

/** The fees among which services are chosen. */
export function FeeCards({ fees, locked, color, per, form, change }: Props) {
  const { t } = useTranslation();
  const { preferred_services: services } = form;
  return (
    <View style={styles.grid}>
      {fees.map(({ id, name, amount }) => {
        // Lower case serves the icons and locked alike, so the patterns, including the one passed
        // in, have to be written in lower case or ignore case.
        const folded = name.toLowerCase();
        const selected = services.includes(id);
        // The pattern must not carry the g or y flag: test would then remember its position from
        // one card to the next.
        const isLocked = locked.test(folded);
        // Both branches of the press build a new array, so the one in the form isn't altered in
        // place. In the styles the selected colour comes after the locked one and wins when a fee
        // is both.
        return (
          <Pressable
            key={id}
            accessibilityRole="checkbox"
            aria-checked={selected}
            disabled={isLocked}
            onPress={() =>
              change({
                preferred_services: selected
                  ? services.filter((other) => other !== id)
                  : [...services, id],
              })
            }
            style={({ pressed }) => [
              styles.card,
              isLocked && styles.locked,
              selected && { borderColor: color, backgroundColor: `${color}10` },
              pressed && styles.pressed,
            ]}
          >
            <View style={styles.head}>
              <Icon
                name={ICONS.find(([pattern]) => pattern.test(folded))?.[1] ?? 'pricetag'}
                size={22}
                color={selected ? color : T.placeholder}
              />
              <View style={styles.end}>
                {isLocked && <Text style={styles.badge}>{t('inscription.parentMandatory')}</Text>}
              </View>
              {selected && <Icon name="checkmark-circle" size={20} color={color} />}
            </View>
            <Text style={styles.name}>{name}</Text>
            {amount > 0 && (
              <Text style={styles.amount}>{beginning(mad(amount), per ? `/${per}` : '')}</Text>
            )}
          </Pressable>
        );
      })}
    </View>
  );
}

/**
 * Two cards of 48.5% fill a row and leave 3% between them. The border is there from the start in
 * the card's own colour, so selecting recolours it without moving the content.
 */
const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', rowGap: 10 },
  card: {
    width: '48.5%',
    gap: 4,
    padding: 12,
    borderWidth: 1.5,
    borderColor: T.card,
    borderRadius: R.cell,
    backgroundColor: T.card,
  },
  locked: { borderColor: T.teal },
  pressed: { opacity: 0.6 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 6, minHeight: 24 },
  end: { flex: 1, alignItems: 'flex-end' },
  badge: { fontSize: 11, fontWeight: '700', color: ink(T.placeholder) },
  name: { fontSize: 15, fontWeight: '600', color: T.label },
  amount: { fontSize: 13, color: ink(T.placeholder) },
});
