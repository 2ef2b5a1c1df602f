/*
 * Carries one invoice from choosing a child to the finished document. Route parameters seed the
 * child and the preferred lines, and one catalogue serves both steps. As long as no child of the
 * catalogue matches the chosen id, the picker shows; a match swaps in the invoice form, whose
 * created invoice opens the success sheet. From there the user leaves, starts over with another
 * child or goes to the invoice's page. Filter and note live here, above both steps, so swapping
 * them loses neither.
 */
import { useLocalSearchParams, useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { T } from '@/theme/tokens';
import { ScreenHeader, SuccessSheet, useGoBack, useLoad } from '@/ui';

import { mad } from './amounts';
import { fetchCatalogue } from './catalogue';
import type { Preferred } from './newInvoice';
import { ChildInvoice, type CreatedInvoice } from './parts/ChildInvoice';
import { ChildPicker, type ChildFilter } from './parts/ChildPicker';

type Params = {
  studentId?: string;
  preferredServices?: string;
  preferredReductions?: string;
  preferredDuration?: string;
};

/**
 * Splits a comma-separated route parameter; empty pieces are dropped, so 'a,,b' gives ['a', 'b'].
 */
const idsOf = (list = '') => list.split(',').filter(Boolean);
const NOTHING: Preferred = { services: [], reductions: [] };

/** Invoices one child by hand. */
export function FacturationNouvelleScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const goBack = useGoBack();
  const params = useLocalSearchParams<Params>();
  const catalogue = useLoad(fetchCatalogue, []);

  // The route seeds this on the first render; after that the picker and clearChild set the id.
  const [childId, setChildId] = useState(params.studentId);
  const [preferred, setPreferred] = useState<Preferred>(() => ({
    services: idsOf(params.preferredServices),
    reductions: idsOf(params.preferredReductions),
    duration: params.preferredDuration,
  }));
  const [filter, setFilter] = useState<ChildFilter>({ classId: null, order: 'toInvoice' });
  const [note, setNote] = useState('');
  const [created, setCreated] = useState<CreatedInvoice>();
  // Kept apart from `created`, so the sheet still has its number and sum while it closes.
  const [told, setTold] = useState(false);

  const child = catalogue.data?.children.find(({ id }) => id === childId);
  // The preferences came with the routed child and must not reach the next one; the note stays.
  const clearChild = () => {
    setChildId(undefined);
    setPreferred(NOTHING);
  };

  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('home.nouvelleFact')} />
      {child && catalogue.data ? (
        <ChildInvoice
          key={child.id}
          child={child}
          catalogue={catalogue.data}
          preferred={preferred}
          note={note}
          onNote={setNote}
          onChangeChild={clearChild}
          onCreated={(invoice) => {
            setCreated(invoice);
            setTold(true);
          }}
        />
      ) : (
        <ChildPicker load={catalogue} filter={filter} onFilter={setFilter} onChoose={setChildId} />
      )}
      <SuccessSheet
        visible={told}
        onClose={() => {
          setTold(false);
          goBack();
        }}
        title={t('home.factureCreee')}
        name={created?.invoice_number ?? ''}
        subtitle={created && `${created.billed_child_name} — ${mad(created.total_mad)}`}
        actions={[
          {
            label: t('home.nouvelleFact'),
            variant: 'secondary',
            onPress: () => {
              setTold(false);
              clearChild();
              setNote('');
            },
          },
          {
            label: t('facture.voirFacture'),
            variant: 'primary',
            // Replacing takes this screen out of the stack, so going back doesn't lead to the form
            // again.
            onPress: () => {
              setTold(false);
              router.replace({
                pathname: '/facturation-detail',
                params: { invoiceId: created?.id },
              });
            },
          },
        ]}
      />
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1, backgroundColor: T.bg } });
