/*
 * Records a payment in two steps that share one load. `chosen` starts from the route and decides
 * what is fetched: a null result shows the list of open invoices, a loaded invoice the payment
 * form. Choosing from the list sets the id and so starts the next load; the header's back handler
 * clears it again. Search text and payment details sit above both steps and survive the move
 * between them. A recorded amount opens the success sheet.
 */
import { useLocalSearchParams, useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { fetchInvoiceById, invoiceFamilyName, type InvoiceDetail } from '@/data/invoices';
import { type BankInfo, fetchBankInfo } from '@/data/payments';
import { ok, type Result } from '@/data/result';
import { getSchoolId } from '@/session/useAuth';
import { T } from '@/theme/tokens';
import {
  LoadStates,
  ScreenHeader,
  SkeletonSearchBox,
  SkeletonSec,
  SuccessSheet,
  useGoBack,
  useLoad,
} from '@/ui';

import { mad } from './amounts';
import { OpenInvoices } from './parts/OpenInvoices';
import { type PaymentDetails, PaymentForm } from './parts/PaymentForm';

type Payable = { invoice: InvoiceDetail; bank: BankInfo | null };

/** Nothing for an invoice that takes no money any more. */
async function fetchPayable(invoiceId: string | undefined): Promise<Result<Payable | null>> {
  // Without an id there is nothing to request, and null leads to the list.
  if (!invoiceId) return ok(null);
  const [invoice, bank] = await Promise.all([
    fetchInvoiceById(invoiceId),
    fetchBankInfo(getSchoolId()),
  ]);
  // An invoice error fails the load, while the bank's error is passed over and its data handed on
  // as it is; the form has to cope with null.
  if (invoice.error !== null) return invoice;
  // A 'paye' or 'annule' invoice gives the same null as no id, so opening the screen for one ends
  // at the list.
  const closed = invoice.data.status === 'paye' || invoice.data.status === 'annule';
  return ok(closed ? null : { invoice: invoice.data, bank: bank.data });
}

/** The direction notes money that the school has received. */
export function FacturationPaiementScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const goBack = useGoBack();
  const { invoiceId } = useLocalSearchParams<{ invoiceId?: string }>();
  const [chosen, setChosen] = useState(invoiceId);
  const [query, setQuery] = useState('');
  const [details, setDetails] = useState<PaymentDetails>(() => ({
    method: 'especes',
    date: null,
    reference: '',
    notes: '',
  }));
  // The amount doubles as the sheet's switch; it is compared with null because 0 would otherwise
  // read as not recorded.
  const [recorded, setRecorded] = useState<number | null>(null);
  const payable = useLoad(() => fetchPayable(chosen), [chosen]);
  const invoice = payable.data?.invoice;

  // With null loaded the list is already on screen, so the header gets no handler of its own even
  // though an id may be chosen.
  return (
    <View style={styles.screen}>
      <ScreenHeader
        title={t('home.enregistrerPaiement')}
        onBack={chosen && payable.data !== null ? () => setChosen(undefined) : undefined}
      />
      <LoadStates
        load={payable}
        skeleton={
          <>
            <SkeletonSearchBox />
            <SkeletonSec cells={4} />
          </>
        }
      >
        {(loaded) =>
          loaded ? (
            <PaymentForm
              {...loaded}
              details={details}
              onChange={(part) => setDetails((now) => ({ ...now, ...part }))}
              recorded={recorded !== null}
              onRecorded={setRecorded}
              reload={payable.reload}
            />
          ) : (
            <OpenInvoices query={query} onSearch={setQuery} onChoose={setChosen} />
          )
        }
      </LoadStates>
      <SuccessSheet
        visible={recorded !== null}
        onClose={goBack}
        title={t('journal.enregistre')}
        name={mad(recorded ?? 0)}
        subtitle={invoice && invoiceFamilyName(invoice)}
        actions={[
          {
            label: t('facture.voirFacture'),
            onPress: () =>
              // Back to the invoice's own page when the payment began there.
              router.dismissTo({ pathname: '/facturation-detail', params: { invoiceId: chosen } }),
          },
        ]}
      />
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1, backgroundColor: T.bg } });
