/*
 * Loads one invoice together with the school's details and the setting for parents' declarations,
 * then offers the actions that the role and the invoice allow. The outer component owns the load;
 * the inner one receives the loaded page as props and keeps the open sheet, the running action and
 * a copy of what a cancel question was about. Deciding on a payment, taking one back and
 * cancelling share one runner, which is given the page's reload; printing has a runner of its own.
 */
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { cancelInvoice, fetchInvoiceById, type InvoiceDetail } from '@/data/invoices';
import {
  cancelPayment,
  confirmPayment,
  fetchParentPaymentDeclarationEnabled,
  rejectPayment,
} from '@/data/payments';
import { failed, ok } from '@/data/result';
import { fetchSchoolInfo } from '@/data/school';
import { sharePdf } from '@/device/print';
import { withSystemUi } from '@/session/appLock';
import { getSchoolId, useAuth } from '@/session/useAuth';
import { ink, R, T } from '@/theme/tokens';
import {
  Button,
  ConfirmSheet,
  EmptyState,
  type Load,
  LoadScroll,
  ScreenHeader,
  showToast,
  SkeletonDetail,
  useLoad,
  useOpen,
  useOneAction,
} from '@/ui';

import { mad } from './amounts';
import { invoiceDocument } from './invoiceDocument';
import { invoiceActions, invoiceSums } from './invoiceSums';
import { DeclareSheet } from './parts/DeclareSheet';
import { InvoiceCard, type SchoolInfo } from './parts/InvoiceCard';
import { PayAtSchoolSheet } from './parts/PayAtSchoolSheet';

/**
 * What one load yields. The school may be null while the invoice is there: the page still shows
 * then, but printing refuses.
 */
type Page = { invoice: InvoiceDetail; school: SchoolInfo | null; declarable: boolean };

/**
 * The three requests run side by side, and only an error of the invoice fails the page. The
 * school's error is not looked at; its data is passed on as it is.
 */
async function fetchPage(invoiceId?: string) {
  // No id in the route is a successful load of nothing, not an error, which is why the render
  // function below checks loaded before it spreads it.
  if (!invoiceId) return ok(null);
  const schoolId = getSchoolId();
  const [invoice, school, declarable] = await Promise.all([
    fetchInvoiceById(invoiceId),
    fetchSchoolInfo(schoolId),
    fetchParentPaymentDeclarationEnabled(schoolId),
  ]);
  if (invoice.error !== null) return invoice;
  return ok({ invoice: invoice.data, school: school.data, declarable });
}

/** One invoice, for the school and for the family. */
export function FacturationDetailScreen() {
  const { t } = useTranslation();
  const { invoiceId } = useLocalSearchParams<{ invoiceId?: string }>();
  const page = useLoad<Page | null>(() => fetchPage(invoiceId), [invoiceId]);
  return (
    <>
      <ScreenHeader title={t('home.factures')} />
      <LoadScroll
        load={page}
        skeleton={<SkeletonDetail />}
        empty={<EmptyState icon="receipt-outline" title={t('common.noData')} />}
      >
        {(loaded) => loaded && <InvoicePage {...loaded} load={page} />}
      </LoadScroll>
    </>
  );
}

type InvoicePageProps = Page & { load: Load<Page | null> };

function InvoicePage({ invoice, school, declarable, load }: InvoicePageProps) {
  const { t } = useTranslation();
  const openScreen = useOpen();
  // The key in running tells which button shows progress, and any key disables both the take-back
  // and the cancel button, so neither can start while another action of this runner is under way.
  const { running, run } = useOneAction({ reload: load.reload, reloadAlways: true });
  // Kept apart so that preparing the PDF neither disables the cancel buttons nor makes them spin.
  const printing = useOneAction();
  // One value for four sheets: at most one can be visible, and setting another replaces it.
  const [sheet, setSheet] = useState<'cancel' | 'takeBack' | 'declare' | 'payAtSchool' | null>(
    null,
  );
  const close = () => setSheet(null);

  const role = useAuth((state) => state.profile?.role_name ?? '');
  const may = invoiceActions(role, invoice);
  const { paid, remaining, undeclared } = invoiceSums(invoice);
  // Searches from the end and passes over payments that are not confirmed: for confirmed A,
  // confirmed B and pending C it finds B. Without a confirmed payment it is undefined.
  const lastReceived = invoice.payments.findLast(({ status }) => status === 'confirme');
  // What a question was asked about: by the answer another payment may be the last, and the total another one.
  const present = { payment: lastReceived, total_mad: invoice.total_mad };
  // The initial value counts only for the first render and never follows a reload; ask() renews it
  // before either question opens.
  const [asked, setAsked] = useState(present);

  // Copies the present values at the press and then opens the sheet. If the total is 100 at that
  // moment and a reload makes it 130 while the sheet is open, asked still holds 100, and that is
  // what the confirmation sends.
  function ask(question: 'cancel' | 'takeBack') {
    setAsked(present);
    setSheet(question);
  }

  const print = () =>
    printing.run(
      'print',
      async () => {
        // Without the school's details it would be no invoice.
        if (!school) return failed(t('common.error'));
        await withSystemUi(() =>
          sharePdf(invoiceDocument(invoice, school, t), invoice.invoice_number),
        );
        // Whatever sharePdf resolves to is not looked at; getting here without a throw counts as
        // success.
        return ok(null);
      },
      { stores: false },
    );

  // Decisions run under the decision plus the payment's id, for instance "confirm" + "p1" =
  // "confirmp1", so the card, which gets running, can tell the buttons of several payments apart.
  // Without the right to decide, the card gets no handler at all. The declare button picks its
  // sheet by declarable: the form if declarations are enabled, otherwise the one about paying at
  // school.
  return (
    <View style={styles.page}>
      <InvoiceCard
        invoice={invoice}
        school={school}
        running={running}
        onDecide={
          may.decide
            ? ({ id }, decision) =>
                run(
                  decision + id,
                  () => (decision === 'confirm' ? confirmPayment(id) : rejectPayment(id)),
                  {
                    success: t(
                      decision === 'confirm' ? 'home.paiementConfirme' : 'home.paiementRefuse',
                    ),
                  },
                )
            : undefined
        }
      />
      <View style={styles.summary}>
        <Sum label={t('home.paye')} amount={paid} color={T.green} />
        <View style={styles.rule} />
        <Sum
          label={t('home.resteAPayer')}
          amount={remaining}
          color={remaining > 0 ? T.red : T.green}
        />
      </View>

      <View style={styles.actions}>
        <Button
          icon="download-outline"
          label={t('facture.telechargerPDF')}
          color={T.card}
          textColor={T.blue}
          loading={printing.running !== null}
          onPress={print}
        />
        {may.takeBack && (
          <Button
            icon="arrow-undo-outline"
            label={t('home.annulerPaiement')}
            color={T.card}
            textColor={T.orange}
            loading={running === 'takeBack'}
            disabled={running !== null}
            onPress={() => ask('takeBack')}
          />
        )}
        {may.declare && (
          <Button
            icon="card-outline"
            label={t('home.declarerPaiement')}
            onPress={() => setSheet(declarable ? 'declare' : 'payAtSchool')}
          />
        )}
        {may.record && (
          <Button
            icon="card-outline"
            label={t('home.enregistrerPaiement')}
            onPress={() =>
              openScreen({
                pathname: '/facturation-paiement',
                params: { invoiceId: invoice.id },
              })
            }
          />
        )}
        {may.cancel && (
          <Button
            icon="close-circle-outline"
            label={t('home.annulerFacture')}
            color={T.card}
            textColor={T.red}
            loading={running === 'cancel'}
            disabled={running !== null}
            onPress={() => ask('cancel')}
          />
        )}
      </View>

      <ConfirmSheet
        visible={sheet === 'takeBack'}
        onClose={close}
        message={t('common.question', { question: t('home.annulerPaiement') })}
        confirmColor={T.orange}
        onConfirm={() => {
          // Closed before the request starts; from here on the progress shows on the page's own
          // button through the 'takeBack' key.
          close();
          // Taken from the copy, not from lastReceived, which may by now be a payment the user was
          // never asked about. If there was none, nothing is sent.
          const { payment } = asked;
          if (payment)
            run('takeBack', () => cancelPayment(payment.id), { success: t('common.ok') });
        }}
      />
      <ConfirmSheet
        visible={sheet === 'cancel'}
        onClose={close}
        message={t('common.question', {
          question: `${t('home.annulerFacture')} ${invoice.invoice_number}`,
        })}
        onConfirm={() => {
          close();
          // The total goes along as the user saw it; reading invoice.total_mad here would quietly
          // put in a newer amount.
          const { total_mad } = asked;
          run('cancel', () => cancelInvoice(invoice.id, { total_mad }), {
            success: t('common.ok'),
          });
        }}
      />
      <DeclareSheet
        visible={sheet === 'declare'}
        onClose={close}
        invoice={invoice}
        undeclared={undeclared}
        onDeclared={() => {
          // No reload here, because the sheet is handed load.reload itself.
          close();
          showToast(t('home.declarationEnvoyee'));
        }}
        reload={load.reload}
        onRefused={() => {
          // Changes the loaded page in place, without a request, so that the declare button leads
          // to the other sheet from now on. A page that is null stays null.
          load.update((page) => page && { ...page, declarable: false });
          // Replaces the form in one step, as both sheets hang on the same state.
          setSheet('payAtSchool');
        }}
      />
      <PayAtSchoolSheet visible={sheet === 'payAtSchool'} onClose={close} />
    </View>
  );
}

type SumProps = { label: string; amount: number; color: string };

/**
 * The accessible wrapper lets a screen reader speak label and amount as one item. A long amount
 * shrinks to stay on its single line, since the two sums share the row's width equally.
 */
const Sum = ({ label, amount, color }: SumProps) => (
  <View accessible style={styles.sum}>
    <Text style={styles.label}>{label}</Text>
    <Text adjustsFontSizeToFit numberOfLines={1} style={[styles.amount, { color: ink(color) }]}>
      {mad(amount)}
    </Text>
  </View>
);

const styles = StyleSheet.create({
  page: { gap: 12, paddingBottom: 24 },
  summary: {
    flexDirection: 'row',
    marginHorizontal: 16,
    paddingVertical: 16,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  sum: { flex: 1, alignItems: 'center', gap: 4, paddingHorizontal: 8 },
  rule: { width: 1, backgroundColor: T.g5 },
  label: { fontSize: 13, color: ink(T.placeholder) },
  amount: { fontSize: 18, fontWeight: '800', textAlign: 'center' },
  actions: { gap: 10, marginHorizontal: 16 },
});
