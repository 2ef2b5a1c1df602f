/*
 * Lets the staff choose the fees, the duration and the reductions for a child, with the totals
 * below. Fees are split by frequency into yearly and monthly cards, and the later sections appear
 * as choices make them relevant: the duration once a monthly fee is chosen, the reductions and
 * totals once any service is. The step holds no state of its own: every choice is read from the
 * form and goes back through change, and the next render derives the sections anew.
 */
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { mad } from '@/billing/amounts';
import { leftToRight } from '@/i18n/leftToRight';
import { ink, R, S, T } from '@/theme/tokens';
import { Icon } from '@/ui';

import { billedOf, type PricedFee, type StepProps } from '../enrolmentForm';
import { eligibleReductions, type Prices } from '../firstInvoice';

import { DurationPills } from './DurationPills';
import { FeeCards } from './FeeCards';
import { FeeTotals } from './FeeTotals';
import { Labelled } from './Labelled';
import { Section } from './Section';

/**
 * The level is passed beside the form because billedOf needs both to say what is billed, and it is
 * null as long as none is known.
 */
type Props = StepProps & { fees: readonly PricedFee[]; prices: Prices; levelId: string | null };

/** What a child enrolled by the staff is billed. */
export function BillingStep({ form, change, fees, prices, levelId }: Props) {
  const { t } = useTranslation();
  // Fees are sorted by frequency alone, so one that is neither yearly nor monthly gets no card and
  // is not handed to the totals either.
  const annual = fees.filter(({ frequency }) => frequency === 'annuel');
  const monthly = fees.filter(({ frequency }) => frequency === 'mensuel');
  // A fee counts as chosen when its id is in the form, so no flag has to be kept in step on the
  // fee itself. It decides whether the duration is asked for: with nothing but yearly fees chosen,
  // the pills stay away.
  const isChosen = ({ id }: PricedFee) => form.preferred_services.includes(id);
  // Looks at the form rather than at the cards, so a chosen id counts even when no card shows it.
  const anyChosen = form.preferred_services.length > 0;
  // Narrowed to what the chosen duration admits, so the list can change or vanish when the
  // duration does. The duration pills get the full list instead, since they deal with durations
  // other than the present one.
  const reductions = eligibleReductions(prices, form.preferred_duration);
  // The pair that the cards and the pills both need, spread into each.
  const step = { form, change };
  return (
    <>
      {annual.length > 0 && (
        <Section title={t('inscription.fraisAnnuels')}>
          <FeeCards {...step} fees={annual} locked={/inscri|assur/} color={T.blue} />
        </Section>
      )}
      {monthly.length > 0 && (
        <Section title={t('inscription.servicesMensuels')}>
          <FeeCards
            {...step}
            fees={monthly}
            locked={/scolarit/}
            color={T.green}
            per={t('home.mois', { count: 1 })}
          />
          {monthly.some(isChosen) && (
            <Labelled label={t('inscription.duree')}>
              <DurationPills {...step} reductions={prices.reductions} />
            </Labelled>
          )}
        </Section>
      )}
      {anyChosen && reductions.length > 0 && (
        <Section title={t('reductions.title')}>
          <View style={styles.card}>
            {reductions.map(({ id, name, type, value }, index) => {
              // A press sends a whole new array, without the id when it was ticked and with it at
              // the end when it was not; the array in the form is never changed in place. Ids that
              // are not listed at the moment stay in it.
              const ticked = form.selectedReductionIds.includes(id);
              return (
                <Pressable
                  key={id}
                  accessibilityRole="checkbox"
                  aria-checked={ticked}
                  onPress={() =>
                    change({
                      selectedReductionIds: ticked
                        ? form.selectedReductionIds.filter((other) => other !== id)
                        : [...form.selectedReductionIds, id],
                    })
                  }
                  style={({ pressed }) => [
                    styles.row,
                    index > 0 && styles.parted,
                    pressed && styles.pressed,
                  ]}
                >
                  <Icon
                    name={ticked ? 'checkbox' : 'square-outline'}
                    size={22}
                    color={ticked ? T.green : T.g3}
                  />
                  <Text style={styles.name}>{name}</Text>
                  <Text style={styles.value}>
                    {type === 'pourcentage' ? leftToRight(`-${value}%`) : mad(value, '-')}
                  </Text>
                </Pressable>
              );
            })}
          </View>
        </Section>
      )}
      {anyChosen && (
        <Section title={t('inscription.recapServices')}>
          <FeeTotals
            billed={billedOf(form, levelId)}
            prices={prices}
            fees={[...annual, ...monthly]}
          />
        </Section>
      )}
    </>
  );
}

/**
 * The card clips its content, so the rows keep within its rounded corners. The line between rows
 * is a top border that the first row goes without, which leaves none at the edges of the card.
 */
const styles = StyleSheet.create({
  card: { borderRadius: R.cell, overflow: 'hidden', backgroundColor: T.card },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 48,
    paddingHorizontal: 14,
    paddingVertical: 8,
  },
  parted: { borderTopWidth: S.separator, borderTopColor: T.separator },
  pressed: { opacity: 0.6 },
  name: { flex: 1, fontSize: 15, color: T.label },
  value: { fontSize: 15, fontWeight: '600', color: ink(T.red) },
});
