/*
 * Lists a family's invoices in a bottom sheet, either those of enrolments or the unpaid ones. The
 * list prop both opens the sheet and chooses the set; the two sets are brought to one row shape,
 * so that the cells are drawn the same way. Pressing a row closes the sheet and hands the
 * invoice's id to the caller, which does the navigation.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { mad } from '@/billing/amounts';
import { inLine } from '@/i18n/leftToRight';
import { T } from '@/theme/tokens';
import { BottomSheet, Cell } from '@/ui';

import type { ParentBilling } from './parentBilling';
import type { InvoiceList } from './parentToDo';

type Props = {
  /** Which invoices are listed; null closes the sheet. */
  list: InvoiceList | null;
  billing: ParentBilling;
  onClose: () => void;
  onOpen: (invoiceId: string) => void;
};

type Row = { id: string; title: string; subtitle: string };

/** The invoices behind one line of what there is to do. */
export function InvoicesSheet({ list, billing, onClose, onOpen }: Props) {
  const { t } = useTranslation();
  const { unpaid, enrolments } = billing;
  // With list null this is false, so a closed sheet still builds the unpaid rows and their title.
  const enrolling = list === 'enrollment';

  // An unpaid invoice without a number is titled with the general word and its period. When
  // days_overdue is 0, inLine receives false in place of the delay.
  const rows: Row[] = enrolling
    ? enrolments.map(({ invoice_id, student_first_name, total_mad }) => ({
        id: invoice_id,
        title: student_first_name,
        subtitle: inLine(mad(total_mad), t('home.inscriptionPayerActiver')),
      }))
    : unpaid.map(({ id, invoice_number, period, total_mad, days_overdue: days }) => ({
        id,
        title: inLine(invoice_number || t('home.facture'), period),
        subtitle: inLine(mad(total_mad), days > 0 && t('reminders.bannerRetard', { days })),
      }));

  const color = enrolling ? T.orange : T.red;
  return (
    <BottomSheet
      visible={list !== null}
      onClose={onClose}
      title={
        enrolling
          ? t('home.inscriptionsEnAttenteTitre')
          : t('notif.facturesImpayees', { count: unpaid.length })
      }
    >
      <View style={styles.rows}>
        {rows.map(({ id, title, subtitle }, index) => (
          <Cell
            key={id}
            icon={enrolling ? 'lock-closed' : 'alert-circle'}
            iconColor={color}
            title={title}
            subtitle={subtitle}
            last={index === rows.length - 1}
            onPress={() => {
              // ParentHome's onClose clears the list, so the sheet is already told to go when the
              // invoice's page is opened.
              onClose();
              onOpen(id);
            }}
          />
        ))}
      </View>
    </BottomSheet>
  );
}

// The rows' own inset lies outside, so that their icons stand below the title.
const styles = StyleSheet.create({ rows: { marginHorizontal: -16 } });
