/*
 * Edits a decision on an enrolment: the class, the services, the duration and the reductions. It
 * keeps no state: each field shows its part of the decision and hands back just the part that
 * changes. The duration also governs which reductions are offered, so the last field comes and
 * goes with it.
 */
import { useTranslation } from 'react-i18next';

import { reductionText } from '@/billing/amounts';
import { beginning } from '@/i18n/leftToRight';
import { T } from '@/theme/tokens';
import { Field, LevelClassPicker, Pills } from '@/ui';

import { type Classes, type Decision, inDuration } from '../decision';
import { type Duration, DURATIONS, eligibleReductions, type Prices } from '../firstInvoice';

type Props = {
  decision: Decision;
  /**
   * Gets the changed keys alone; the owner has to merge them into the rest.
   */
  onChange: (part: Partial<Decision>) => void;
  classes: Classes;
  prices: Prices;
};

/**
 * Gives a new array and leaves the old one untouched. An added id goes to the end, so the order of
 * choosing is kept: from a, b, pressing a gives b, and pressing it again gives b, a.
 */
const toggled = (ids: readonly string[], id: string) =>
  ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id];

/** Where the child goes and what its family is billed. */
export function DecisionFields({ decision, onChange, classes, prices }: Props) {
  const { t } = useTranslation();
  const { classId, services, duration, reductions } = decision;
  // Just the offer is narrowed here. A change of duration goes through inDuration with the full
  // list of reductions, because the new duration may admit others than these; pressing the present
  // duration again does nothing.
  const eligible = eligibleReductions(prices, duration);
  return (
    <>
      <Field title={t('inscription.attribuerClasse')}>
        <LevelClassPicker
          classes={classes}
          selectedClassId={classId}
          onSelect={(id) => onChange({ classId: id })}
        />
      </Field>
      <Field title={t('inscription.services')}>
        <Pills
          multi
          filled
          items={prices.feeTypes.map(({ id, name }) => ({ id, label: name }))}
          selected={services}
          onChange={(id) => onChange({ services: toggled(services, id) })}
        />
      </Field>
      <Field title={t('inscription.parentChooseDuration')}>
        <Pills
          filled
          items={(Object.keys(DURATIONS) as Duration[]).map((id) => ({
            id,
            label: t(DURATIONS[id]),
            color: T.teal,
          }))}
          selected={duration}
          onChange={(id) => id !== duration && onChange(inDuration(id, prices.reductions))}
        />
      </Field>
      {eligible.length > 0 && (
        <Field title={t('reductions.title')}>
          <Pills
            multi
            filled
            items={eligible.map((reduction) => ({
              id: reduction.id,
              label: beginning(reduction.name, ` ${reductionText(reduction)}`),
              color: T.indigo,
            }))}
            selected={reductions}
            onChange={(id) => onChange({ reductions: toggled(reductions, id) })}
          />
        </Field>
      )}
    </>
  );
}
