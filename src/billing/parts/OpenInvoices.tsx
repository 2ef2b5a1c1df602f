/*
 * Loads invoices of the school once, narrows them on the device by a search text, and reports the
 * id of the one that is pressed. The text lives with the caller: typing goes up through onSearch
 * and comes back as query, which filters the loaded rows again without another fetch.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import {
  fetchInvoices,
  invoiceFamilyName,
  type InvoiceRow,
  invoiceStudentName,
} from '@/data/invoices';
import { finds } from '@/i18n/fold';
import { getSchoolId } from '@/session/useAuth';
import { ink, R, T } from '@/theme/tokens';
import {
  AnimatedPress,
  Avatar,
  EmptyState,
  LoadList,
  SearchField,
  SkeletonSec,
  useLoad,
} from '@/ui';

import { formatAmount } from '../amounts';
import { chipLook } from '../invoiceStatus';

type Props = {
  /**
   * Owned by the caller, so it can outlive this component.
   */
  query: string;
  onSearch: (query: string) => void;
  onChoose: (invoiceId: string) => void;
};

/** The invoices that a payment can go to. */
export function OpenInvoices({ query, onSearch, onChoose }: Props) {
  const { t } = useTranslation();
  // The empty dependency list ties the fetch to the mount and not to the search. The school id is
  // read inside the callback, when the load runs.
  const load = useLoad(async () => fetchInvoices(getSchoolId(), null, null, 'paye'), []);
  // Stays undefined until data has arrived, which keeps loading distinct from an empty result. The
  // fields are joined into one text, and join writes null or undefined as nothing, so a missing
  // mother or student never puts the word "null" into the search.
  const shown = load.data?.filter(({ families, students, invoice_number }) =>
    finds(
      query,
      [
        families.father_name,
        families.mother_name,
        students?.first_name,
        students?.last_name,
        invoice_number,
      ].join(' '),
    ),
  );
  return (
    <>
      <SearchField
        placeholder={t('common.search')}
        value={query}
        onChangeText={onSearch}
        boxStyle={styles.search}
      />
      <LoadList
        load={load}
        data={shown}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => <OpenInvoice invoice={item} onChoose={onChoose} />}
        skeleton={<SkeletonSec cells={4} />}
        empty={<EmptyState icon="receipt-outline" title={t('common.noData')} />}
      />
    </>
  );
}

type RowProps = Pick<Props, 'onChoose'> & { invoice: InvoiceRow };

/**
 * The filter keeps the same invoice objects, so memo can skip rows that stay while the user types.
 * That works only if onChoose keeps its identity, which is why it is passed down as it is and gets
 * its id here.
 */
const OpenInvoice = memo(function OpenInvoice({ invoice, onChoose }: RowProps) {
  const { color } = chipLook(invoice.status);
  const family = invoiceFamilyName(invoice);
  // May be empty. The double negation in the markup then gives false rather than an empty string,
  // which React Native does not accept outside a Text.
  const child = invoiceStudentName(invoice);
  return (
    <AnimatedPress
      accessibilityRole="button"
      onPress={() => onChoose(invoice.id)}
      style={styles.row}
    >
      <View style={[styles.bar, { backgroundColor: color }]} />
      <Avatar initials={family.charAt(0)} color={color} />
      <View style={styles.texts}>
        <Text ellipsizeMode="middle" numberOfLines={1} style={styles.family}>
          {family}
        </Text>
        {!!child && <Text style={styles.small}>{child}</Text>}
        <Text style={styles.small}>{invoice.invoice_number}</Text>
      </View>
      <View style={styles.end}>
        <Text style={styles.amount}>{formatAmount(invoice.total_mad)}</Text>
        <Text style={styles.small}>MAD</Text>
      </View>
    </AnimatedPress>
  );
});

/**
 * The coloured bar is placed absolutely and clipped to the rounded corners by the row's hidden
 * overflow. It uses start instead of left, so it changes sides in right-to-left layouts.
 */
const styles = StyleSheet.create({
  search: { marginHorizontal: 16, marginTop: 12 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 72,
    marginHorizontal: 16,
    marginBottom: 8,
    paddingHorizontal: 16,
    paddingVertical: 12,
    borderRadius: R.card,
    overflow: 'hidden',
    backgroundColor: T.card,
  },
  bar: { position: 'absolute', start: 0, top: 0, bottom: 0, width: 4 },
  texts: { flex: 1, gap: 1 },
  family: { fontSize: 16, fontWeight: '600', color: T.label },
  small: { fontSize: 13, color: ink(T.placeholder) },
  end: { alignItems: 'flex-end' },
  amount: { fontSize: 17, fontWeight: '700', color: T.label },
});
