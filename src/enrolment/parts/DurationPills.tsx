/*
 * Draws one pill for each key of DURATIONS and passes the chosen one, together with the
 * reductions, through withDuration to the form.
 */
import { useTranslation } from 'react-i18next';

import type { Reduction } from '@/data/fees';
import { T } from '@/theme/tokens';
import { Pills } from '@/ui';

import { type StepProps, withDuration } from '../enrolmentForm';
import { type Duration, DURATIONS } from '../firstInvoice';

type Props = StepProps & { reductions: readonly Reduction[] };

/** How many months are paid at once. */
export function DurationPills({ form, change, reductions }: Props) {
  const { t } = useTranslation();
  return (
    <Pills
      items={(Object.keys(DURATIONS) as Duration[]).map((id) => ({
        id,
        label: t(DURATIONS[id]),
        color: T.teal,
      }))}
      selected={form.preferred_duration}
      onChange={(id) => {
        // Pressing the pill that is already selected must change nothing, or withDuration's values
        // would be written over the form again.
        if (id !== form.preferred_duration) change(withDuration(id, reductions));
      }}
    />
  );
}
