/*
 * Lets the user put together and create the invoice of one child. ChildInvoice first loads what
 * has been invoiced and how many children the family has, then hands both to InvoiceForm. The form
 * keeps only the choice of services, months and reductions in state; totals, taken months and the
 * invoice to send are derived from it and from basis at each render, so they cannot drift apart.
 * Edits go through change, and creation goes through run, which ends in onCreated.
 */
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { childColor } from '@/children/childColor';
import { localDay } from '@/data/day';
import { createInvoice, fetchInvoicedPeriodsByFeeType } from '@/data/invoices';
import { failed, ok } from '@/data/result';
import { countFamilyStudents, type Student } from '@/data/students';
import { inLine } from '@/i18n/leftToRight';
import { getSchoolId } from '@/session/useAuth';
import { ink, R, T } from '@/theme/tokens';
import {
  Button,
  Field,
  FormScroll,
  groupNameOf,
  Icon,
  LoadStates,
  nameOf,
  RowTexts,
  SkeletonSec,
  TextField,
  useLoad,
  useNow,
  useOneAction,
} from '@/ui';

import { mad } from '../amounts';
import type { Catalogue } from '../catalogue';
import { getSchoolMonths, monthKey, usualSchoolYear } from '../invoiceMonths';
import {
  appliedReductions,
  eligibleReductions,
  familyReductions,
  firstChoice,
  firstMonths,
  type InvoiceBasis,
  type InvoiceChoice,
  invoiceOf,
  type Preferred,
  presets,
  serviceOptions,
  settled,
  takenMonths,
  wizardTotals,
} from '../newInvoice';

import { InvoiceRecap } from './InvoiceRecap';
import { MonthChoice } from './MonthChoice';
import { ReductionChoice } from './ReductionChoice';
import { ServiceChoice } from './ServiceChoice';

/**
 * Taken from what createInvoice returns, with null removed, so it follows that function without
 * being declared twice.
 */
export type CreatedInvoice = NonNullable<Awaited<ReturnType<typeof createInvoice>>['data']>;

type Props = {
  child: Student;
  catalogue: Catalogue;
  preferred: Preferred;
  /**
   * Held by the parent, unlike the choice, so remounting the form does not lose it.
   */
  note: string;
  onNote: (note: string) => void;
  onChangeChild: () => void;
  onCreated: (invoice: CreatedInvoice) => void;
};

/** What one child is invoiced for. */
export function ChildInvoice(props: Props) {
  const { child, onChangeChild } = props;
  // Both results arrive together, since the form needs both for its first choice. The count is a
  // bare number and is wrapped by ok to have the same shape as the other result. A child without a
  // family counts 0 and sends no request.
  const billing = useLoad(
    () => ({
      invoiced: fetchInvoicedPeriodsByFeeType(getSchoolId(), child.id),
      activeChildren: child.family_id
        ? countFamilyStudents(getSchoolId(), child.family_id).then(ok)
        : Promise.resolve(ok(0)),
    }),
    [child.id, child.family_id],
  );
  // Shown above the loading or error state at first, then inside the scrolling form once data is
  // there, so another child can be chosen even when the load fails.
  const card = <ChildCard child={child} onChange={onChangeChild} />;
  return (
    <>
      {!billing.data && <View style={styles.inset}>{card}</View>}
      <LoadStates load={billing} skeleton={<SkeletonSec cells={5} />}>
        {(loaded) => (
          <InvoiceForm {...props} {...loaded} reload={billing.reload}>
            {card}
          </InvoiceForm>
        )}
      </LoadStates>
    </>
  );
}

/**
 * The loaded values are spread into these props, so invoiced and activeChildren must keep the
 * names of the keys given to useLoad.
 */
type FormProps = Props & {
  invoiced: InvoiceBasis['invoiced'];
  activeChildren: number;
  reload: () => Promise<void>;
  children: ReactNode;
};

function InvoiceForm({
  child,
  catalogue,
  preferred,
  note,
  onNote,
  onCreated,
  invoiced,
  activeChildren,
  reload,
  children: card,
}: FormProps) {
  const { t } = useTranslation();
  const today = useNow(localDay);
  const { year, reductions } = catalogue;
  // Without a school year the usual dates still give months to display, but nothing can be
  // created: the button is disabled and create checks the year again.
  const { start_date, end_date } = year ?? usualSchoolYear(new Date(today));
  const schoolMonths = getSchoolMonths(start_date, end_date);
  // Everything the calculations need besides the choice. Its months are the keys of schoolMonths,
  // in the same order.
  const basis: InvoiceBasis = {
    ...catalogue,
    child,
    months: schoolMonths.map(monthKey),
    invoiced,
  };

  // Computed on mount only. While the form stays mounted, a reload with other figures does not
  // replace what the user has picked.
  const [choice, setChoice] = useState(() => firstChoice(basis, preferred, activeChildren));
  // Merges the part into the latest state, not into the choice of this render, so two quick edits
  // both count. Each edit passes through settled before it is stored.
  const change = (part: Partial<InvoiceChoice>) =>
    setChoice((now) => settled(basis, { ...now, ...part }));
  const { services, months } = choice;

  const totals = wizardTotals(basis, choice);
  const invoice = invoiceOf(basis, choice, today);
  const taken = takenMonths(basis, choice);
  // Taken months are derived again at each render, so a month chosen before a reload is also
  // checked against the newly loaded invoices.
  const conflict = months.some((month) => taken.has(month));
  // One line that is not annual is enough to require months. With annual lines alone the month
  // field is hidden and an empty list of months is accepted.
  const monthly = totals.lines.some(({ frequency }) => frequency !== 'annuel');
  // A total of 0, as when reductions cover the whole price, cannot be sent.
  const complete = invoice.total_mad > 0 && !conflict && (!monthly || months.length > 0);

  const { running, run } = useOneAction({
    reload,
    title: inLine(t('home.nouvelleFact'), nameOf(child)),
  });
  const create = () =>
    run(
      'create',
      async (idOf) => {
        const { family_id } = child;
        // The button does not look at the family, so a child without one is stopped here, with a
        // failed result that run handles like a refusal of the server. The check also narrows both
        // values to non-null for the call below.
        if (!year || !family_id) return failed(t('home.aucuneFamille'));
        // The derived invoice is spread first, so the identifiers and the note set after it win. A
        // note of spaces only is stored as null.
        return createInvoice({
          ...invoice,
          id: idOf(),
          school_id: getSchoolId(),
          school_year_id: year.id,
          family_id,
          student_id: child.id,
          notes: note.trim() || null,
        });
      },
      {
        // Reached on success only; after a refusal the choice stays as it was for another try.
        done: (created) => {
          // They are invoiced now, which the form would call a mistake.
          change({ months: [] });
          onCreated(created);
        },
      },
    );

  // The services come first: months, reductions, note, recap and the footer button wait until one
  // is chosen. The form is inert while the creation runs, so the choice cannot change under it.
  // The siblings flag needs a reduction for this family size that asks for at least two children.
  return (
    <FormScroll
      inert={running !== null}
      footer={
        services.length > 0 && (
          <>
            {!year && <Text style={styles.problem}>{t('apiError.noActiveSchoolYear')}</Text>}
            <Button
              icon="checkmark"
              label={`${t('home.creerFacture')} — ${mad(totals.total)}`}
              loading={running !== null}
              disabled={!year || !complete}
              onPress={create}
            />
          </>
        )
      }
    >
      {card}
      <Field title={t('inscription.servicesTitle')}>
        <ServiceChoice
          options={serviceOptions(basis)}
          chosen={services}
          onChange={(chosen) => change({ services: chosen })}
        />
      </Field>
      {services.length > 0 && (
        <>
          {monthly && (
            <Field title={t('home.periode')}>
              <MonthChoice
                schoolMonths={schoolMonths}
                taken={taken}
                chosen={months}
                presets={presets(basis)}
                onChange={(chosen) => change({ months: chosen })}
                onPreset={(count) => change({ months: firstMonths(basis, choice, count) })}
              />
            </Field>
          )}
          <ReductionChoice
            reductions={eligibleReductions(basis, choice)}
            siblings={familyReductions(reductions, activeChildren).some(
              ({ min_children }) => min_children >= 2,
            )}
            chosen={choice.reductions}
            onChange={(chosen) => change({ reductions: chosen })}
          />
          <TextField
            multiline
            title={t('home.notes')}
            placeholder={t('journal.noteOptionnelle')}
            value={note}
            onChangeText={onNote}
          />
          <Field title={t('inscription.recapTitle')}>
            <InvoiceRecap
              child={child}
              months={months}
              reductions={appliedReductions(basis, choice)}
              totals={totals}
            />
          </Field>
        </>
      )}
    </FormScroll>
  );
}

/**
 * The card stands outside any list, so childColor gets a fixed index of 0.
 */
function ChildCard({ child, onChange }: { child: Student; onChange: () => void }) {
  const { t } = useTranslation();
  return (
    <View style={styles.child}>
      <Icon name="person-circle" size={40} color={childColor(child, 0)} />
      <RowTexts
        title={nameOf(child)}
        detail={inLine(groupNameOf(child.class), child.class.level.name)}
        size={17}
      />
      <Pressable
        accessibilityRole="button"
        hitSlop={14}
        onPress={onChange}
        style={({ pressed }) => pressed && styles.pressed}
      >
        <Text style={styles.change}>{t('pointage.changer')}</Text>
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  inset: { marginHorizontal: 16, marginBottom: 20 },
  problem: { fontSize: 14, textAlign: 'center', color: ink(T.red) },
  child: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    marginTop: 16,
    padding: 14,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  pressed: { opacity: 0.5 },
  change: { fontSize: 15, fontWeight: '600', color: ink(T.blue) },
});
