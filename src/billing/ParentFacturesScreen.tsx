/*
 * Shows what a family, or one child when the route carries a studentId, has been billed and has
 * paid. The screen loads invoices, balance and school year in one go and hands them to a view with
 * the balance, the bank details, a month calendar and a short list. A month chosen in the calendar
 * opens a sheet with its invoices; an invoice chosen in the list or in the sheet leads to its
 * detail page.
 */
import { parseISO } from 'date-fns';
import { useLocalSearchParams } from 'expo-router';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { type BillingBalance, fetchFamilyBalance, fetchStudentBalance } from '@/data/balances';
import { fetchActiveSchoolYear } from '@/data/classes';
import { localDay } from '@/data/day';
import { type FamilyInvoice, fetchYearInvoices } from '@/data/invoices';
import { ok, type Result } from '@/data/result';
import { inLine } from '@/i18n/leftToRight';
import { getSchoolId, useAuth } from '@/session/useAuth';
import { ink, R, T } from '@/theme/tokens';
import {
  BankInfoSheet,
  BottomSheet,
  Cell,
  EmptyState,
  Icon,
  type IconName,
  LoadScroll,
  ScreenHeader,
  Sec,
  SkeletonCalendar,
  SkeletonKpiRow,
  SkeletonSec,
  useLoad,
  useNow,
  useOpen,
} from '@/ui';

import { formatAmount, mad } from './amounts';
import {
  getSchoolMonths,
  invoicesByMonth,
  monthKey,
  type SchoolMonth,
  totalOf,
  usualSchoolYear,
} from './invoiceMonths';
import { FamilyInvoiceRow } from './parts/FamilyInvoiceRow';
import { MonthGrid, monthName } from './parts/MonthGrid';

/**
 * Goes to the fetch as well as to the list below: the calendar gets every invoice the fetch
 * returns, the list no more than the first ten.
 */
const LISTED = 10;

type Billing = {
  invoices: FamilyInvoice[];
  balance: BillingBalance | null;
  year: { start_date: string; end_date: string } | null;
};

const NOTHING: Billing = { invoices: [], balance: null, year: null };

/** The whole family's, or one child's. Staff have no family, and so nothing to see. */
async function fetchBilling(
  familyId: string | null | undefined,
  studentId: string | undefined,
): Promise<Result<Billing>> {
  // Answered before the school id is read or a request starts. It counts as a success, so the view
  // is drawn with its empty state and without a balance card.
  if (!familyId) return ok(NOTHING);
  const schoolId = getSchoolId();
  // The three do not need each other's answers, so they run side by side and the page waits only
  // for the slowest. With a studentId the balance is the child's, to go with the invoices, which
  // are asked for with the same id.
  const [invoices, balance, year] = await Promise.all([
    fetchYearInvoices(schoolId, familyId, LISTED, studentId),
    studentId ? fetchStudentBalance(schoolId, studentId) : fetchFamilyBalance(schoolId, familyId),
    fetchActiveSchoolYear(schoolId),
  ]);
  // Without invoices or balance the whole load fails, and the error passes on unchanged, invoices
  // first. The year is not checked: a failure there costs only the exact months, not the page.
  if (invoices.error !== null) return invoices;
  if (balance.error !== null) return balance;
  return ok({
    invoices: invoices.data,
    balance: balance.data,
    // The usual months stand in for a school year that is not told.
    year: year.data,
  });
}

/** What a family has been billed and has paid. */
export function ParentFacturesScreen() {
  const { t } = useTranslation();
  const { studentId } = useLocalSearchParams<{ studentId?: string }>();
  const familyId = useAuth((state) => state.profile?.family_id);
  // Both ids stand in the dependency list because the fetch closes over them: a profile that
  // arrives later, or another child in the route, must load anew.
  const billing = useLoad(() => fetchBilling(familyId, studentId), [familyId, studentId]);
  // No request is made for the name: it is read off the first invoice, so a child without invoices
  // leaves the title without one.
  const child = studentId && billing.data?.invoices[0]?.students?.first_name;
  return (
    <>
      <ScreenHeader title={inLine(t('profil.mesFactures'), child)} />
      <LoadScroll
        load={billing}
        skeleton={
          <>
            <SkeletonKpiRow />
            <SkeletonCalendar />
            <SkeletonSec cells={3} />
          </>
        }
      >
        {(loaded) => <BillingView {...loaded} />}
      </LoadScroll>
    </>
  );
}

function BillingView({ invoices, balance, year }: Billing) {
  const { t } = useTranslation();
  const openScreen = useOpen();
  const schoolId = useAuth((state) => state.profile?.school_id);
  const today = useNow(localDay);
  const [bankOpen, setBankOpen] = useState(false);
  // Doubles as the open flag of the month sheet: null is closed, a month is both open and what to
  // show.
  const [month, setMonth] = useState<SchoolMonth | null>(null);

  const { start_date, end_date } = year ?? usualSchoolYear(parseISO(today));
  const byMonth = useMemo(() => invoicesByMonth(invoices), [invoices]);
  // Finds a month only if the map is keyed by the same monthKey. A month without invoices gives an
  // empty list, so neither the grid nor the sheet meets undefined.
  const invoicesOf = (one: SchoolMonth) => byMonth.get(monthKey(one)) ?? [];
  const open = (invoiceId: string) =>
    openScreen({ pathname: '/facturation-detail', params: { invoiceId } });

  return (
    <View style={styles.page}>
      {balance && <Balance balance={balance} />}
      <Sec style={styles.section}>
        <Cell
          last
          icon="card-outline"
          iconColor={T.blue}
          title={t('contract.rib')}
          subtitle={t('contract.ribReferenceHint')}
          onPress={() => setBankOpen(true)}
        />
      </Sec>
      <MonthGrid
        months={getSchoolMonths(start_date, end_date)}
        invoicesOf={invoicesOf}
        onOpen={setMonth}
      />
      {invoices.length > 0 ? (
        <Sec flat title={t('home.factures')} style={styles.section}>
          <View style={styles.list}>
            {invoices.slice(0, LISTED).map((invoice) => (
              <FamilyInvoiceRow
                key={invoice.id}
                invoice={invoice}
                onPress={() => open(invoice.id)}
              />
            ))}
          </View>
        </Sec>
      ) : (
        <EmptyState icon="receipt-outline" title={t('common.noData')} />
      )}

      <BankInfoSheet visible={bankOpen} onClose={() => setBankOpen(false)} schoolId={schoolId} />
      <BottomSheet
        visible={month !== null}
        onClose={() => setMonth(null)}
        title={month ? monthName(month, 'MMMM yyyy') : ''}
      >
        {month && (
          <MonthInvoices
            invoices={invoicesOf(month)}
            onOpen={(invoiceId) => {
              // Clears the month before leaving, so the sheet does not still stand open when the
              // parent comes back from the detail page.
              setMonth(null);
              open(invoiceId);
            }}
          />
        )}
      </BottomSheet>
    </View>
  );
}

/**
 * The amount left to pay is red only above zero: 0 and a credit, say -50, are both green.
 */
function Balance({
  balance: { total_invoiced, total_paid, balance },
}: {
  balance: BillingBalance;
}) {
  const { t } = useTranslation();
  return (
    <View style={styles.card}>
      <View style={styles.figures}>
        <Sum label={t('home.facture')} amount={formatAmount(total_invoiced)} color={T.label} />
        <Sum label={t('home.paye')} amount={formatAmount(total_paid)} color={T.green} />
        <Sum
          label={t('home.resteAPayer')}
          amount={formatAmount(balance)}
          color={balance > 0 ? T.red : T.green}
        />
      </View>
      <Text style={styles.currency}>MAD</Text>
    </View>
  );
}

type SumProps = { label: string; amount: string; color: string };

/**
 * Takes finished text, unlike Total, because the currency is written once below the three sums.
 */
const Sum = ({ label, amount, color }: SumProps) => (
  <View accessible style={styles.sum}>
    <Text style={styles.label}>{label}</Text>
    <Text adjustsFontSizeToFit numberOfLines={1} style={[styles.amount, { color: ink(color) }]}>
      {amount}
    </Text>
  </View>
);

type MonthInvoicesProps = {
  invoices: readonly FamilyInvoice[];
  onOpen: (invoiceId: string) => void;
};

/** Counts each invoice in full: what was paid of one in part stands on its own page. */
function MonthInvoices({ invoices, onOpen }: MonthInvoicesProps) {
  const { t } = useTranslation();
  // Any status but 'paye' counts as unpaid, so an invoice of 1000 with 400 paid adds 1000 to the
  // unpaid total and nothing to the paid one. The two totals together are the month's whole.
  const isPaid = ({ status }: FamilyInvoice) => status === 'paye';
  const paid = totalOf(invoices.filter(isPaid));
  const unpaid = totalOf(invoices.filter((invoice) => !isPaid(invoice)));
  return (
    <>
      <View style={styles.totals}>
        <Total label={t('home.paye')} amount={paid} icon="checkmark-circle" color={T.green} />
        <Total
          label={t('home.resteAPayer')}
          amount={unpaid}
          icon={unpaid > 0 ? 'time-outline' : 'checkmark-circle'}
          color={unpaid > 0 ? T.red : T.green}
        />
      </View>
      {invoices.map((invoice) => (
        <FamilyInvoiceRow
          key={invoice.id}
          inMonth
          invoice={invoice}
          onPress={() => onOpen(invoice.id)}
        />
      ))}
    </>
  );
}

type TotalProps = { label: string; amount: number; icon: IconName; color: string };

/**
 * The tint is the colour with two hex digits of opacity put behind it: 10 is 16 of 255, about 6 %.
 * It needs a colour written as six hex digits; a name or rgba() would not do.
 */
const Total = ({ label, amount, icon, color }: TotalProps) => (
  <View accessible style={[styles.total, { backgroundColor: `${color}10` }]}>
    <Icon name={icon} size={20} color={color} />
    <Text style={styles.label}>{label}</Text>
    <Text adjustsFontSizeToFit numberOfLines={1} style={[styles.amount, { color: ink(color) }]}>
      {mad(amount)}
    </Text>
  </View>
);

const styles = StyleSheet.create({
  page: { gap: 14 },
  card: { marginHorizontal: 16, padding: 16, borderRadius: R.card, backgroundColor: T.card },
  figures: { flexDirection: 'row', gap: 8 },
  // The amounts stand in line, also where a label takes two lines.
  sum: { flex: 1, alignItems: 'center', justifyContent: 'space-between', gap: 4 },
  label: { fontSize: 12, textAlign: 'center', color: ink(T.placeholder) },
  amount: { fontSize: 18, fontWeight: '800', textAlign: 'center' },
  currency: { marginTop: 6, fontSize: 12, textAlign: 'center', color: ink(T.placeholder) },
  section: { marginBottom: 0 },
  list: { marginHorizontal: 16 },
  totals: { flexDirection: 'row', gap: 10, marginBottom: 14 },
  total: { flex: 1, alignItems: 'center', gap: 4, padding: 12, borderRadius: R.cell },
});
