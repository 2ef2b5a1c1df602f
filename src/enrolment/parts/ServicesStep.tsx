/*
 * Lets a parent choose a level, then services and a duration, and shows an estimate of the cost.
 * Until a level is chosen, the rest stays hidden. The fees are split by frequency into two groups
 * of cards, and the choices in the form are gathered into `billed`, from which both the test for a
 * total and the total itself are worked out. `billed` is built anew on each render and is not
 * written to the form.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';

import { ink, T } from '@/theme/tokens';
import { Pills } from '@/ui';

import { type PricedFee, type StepProps, withMandatory } from '../enrolmentForm';
import { computed, type Prices } from '../firstInvoice';

import { DurationPills } from './DurationPills';
import { FeeCards } from './FeeCards';
import { FeeTotals } from './FeeTotals';
import { Hint } from './Hint';
import { Section } from './Section';

type Props = StepProps & {
  /**
   * The cards and totals are drawn from these, whereas the mandatory services are taken from
   * `prices.feeTypes`.
   */
  fees: readonly PricedFee[];
  prices: Prices;
  levels: readonly { id: string; label: string }[];
  /** Of the family, already at the school. */
  activeChildren: number;
};

/** What a parent wishes for the child. */
export function ServicesStep({ form, change, fees, prices, levels, activeChildren }: Props) {
  const { t } = useTranslation();
  const step = { form, change };
  // A fee with neither of these two frequencies gets no card and is not handed to `FeeTotals`.
  const annual = fees.filter(({ frequency }) => frequency === 'annuel');
  const monthly = fees.filter(({ frequency }) => frequency === 'mensuel');
  // Only automatic reductions count here, and a missing `min_children` is read as 1. With one
  // active child, a minimum of 2 is left out and a missing one applies; with none, both are left
  // out. A minimum of 0 stays 0, because `??` replaces only null and undefined.
  const billed = {
    services: form.preferred_services,
    levelId: form.preferred_level_id,
    duration: form.preferred_duration,
    reductions: prices.reductions
      .filter(({ is_auto, min_children }) => is_auto && (min_children ?? 1) <= activeChildren)
      .map(({ id }) => id),
  };
  // The level and its mandatory services are set in one `change`, so the form does not hold the
  // new level without them. The pattern /scolarit/ stops before the last letter and so fits the
  // word with or without its accent. The estimate is tested before reductions: one that brings the
  // price down to nothing still leaves the section in view.
  return (
    <>
      <Hint text={t('inscription.parentServicesHint')} />
      <Section title={t('inscription.parentChooseLevel')}>
        <Pills
          items={levels.map((level) => ({ ...level, color: T.teal }))}
          selected={form.preferred_level_id}
          onChange={(preferred_level_id) =>
            change({
              preferred_level_id,
              preferred_services: withMandatory(form.preferred_services, prices.feeTypes),
            })
          }
        />
      </Section>
      {form.preferred_level_id !== '' && (
        <>
          {monthly.length > 0 ? (
            <Section title={t('inscription.parentChooseServices')}>
              <FeeCards
                {...step}
                fees={monthly}
                locked={/scolarit/}
                color={T.teal}
                per={t('home.mois', { count: 1 })}
              />
            </Section>
          ) : (
            <Hint text={t('inscription.parentNoServicesForLevel')} />
          )}
          {annual.length > 0 && (
            <Section title={t('inscription.parentAnnualFees')}>
              <FeeCards
                {...step}
                fees={annual}
                locked={/inscription|assurance/}
                color={T.teal}
                per={t('home.annee')}
              />
            </Section>
          )}
          {form.preferred_services.length > 0 && (
            <Section title={t('inscription.parentChooseDuration')}>
              <DurationPills {...step} reductions={prices.reductions} />
            </Section>
          )}
          {computed(billed, prices).totalBeforeReduction > 0 && (
            <Section title={t('inscription.parentEstimatedTotal')}>
              <FeeTotals billed={billed} prices={prices} fees={[...monthly, ...annual]} estimate />
              <Text style={styles.note}>{t('inscription.parentTotalEstimateNote')}</Text>
            </Section>
          )}
        </>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  note: { fontSize: 13, lineHeight: 18, color: ink(T.placeholder) },
});
