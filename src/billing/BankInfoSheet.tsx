/*
 * Shows a school's bank details and lets the reader copy, share or scan them. The sheet holds
 * `Bank`, which loads the details and passes them to `Details` only when there is an account
 * number. The number is grouped by `formatRib` just where people read it; the copy button and the
 * QR code take it as stored. Copying everything and sharing both use the text from `bankText`, so
 * they give the same content.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';

import { type BankInfo, fetchBankInfo } from '@/data/payments';
import { ok } from '@/data/result';
import { copyText } from '@/device/clipboard';
import { shareText } from '@/device/share';
import { ink, R, T } from '@/theme/tokens';
import {
  AccountNumber,
  AnimatedPress,
  BottomSheet,
  EmptyState,
  Icon,
  type IconName,
  LoadStates,
  QrCode,
  showToast,
  useLoad,
} from '@/ui';

import { bankText, formatRib } from './bankDetails';

/**
 * Without `schoolId` the sheet still opens and says that nothing is configured.
 */
type Props = { visible: boolean; onClose: () => void; schoolId?: string | null };

/** Where to send a transfer: to copy, to send on or to scan. */
export default function BankInfoSheet({ visible, onClose, schoolId }: Props) {
  const { t } = useTranslation();
  return (
    <BottomSheet visible={visible} onClose={onClose} title={t('contract.rib')}>
      {/* Drawn anew, and so read anew, at each opening: an old account would misdirect money. */}
      <Bank schoolId={schoolId} />
    </BottomSheet>
  );
}

function Bank({ schoolId }: Pick<Props, 'schoolId'>) {
  const { t } = useTranslation();
  // With no school nothing is requested: the answer is a successful null, which counts as empty
  // below and not as an error.
  const bank = useLoad<BankInfo | null>(
    async () => (schoolId ? fetchBankInfo(schoolId) : ok(null)),
    [schoolId],
  );
  // A number made of spaces counts as missing, hence the `trim`. The second check of `bank_rib` in
  // the child function narrows its type from nullable to string for `Details`.
  return (
    <LoadStates
      load={bank}
      skeleton={<ActivityIndicator color={T.blue} style={styles.waiting} />}
      empty={<EmptyState icon="card-outline" title={t('common.notConfigured')} />}
      isEmpty={(details) => !details?.bank_rib?.trim()}
    >
      {(details) => details?.bank_rib && <Details bank={details} rib={details.bank_rib} />}
    </LoadStates>
  );
}

/**
 * `rib` comes apart from `bank` because `bank.bank_rib` may be null by its type, while here a
 * number is required.
 */
function Details({ bank, rib }: { bank: BankInfo; rib: string }) {
  const { t } = useTranslation();
  // Opens a second sheet over the first one; closing it leads back to the details.
  const [scanning, setScanning] = useState(false);

  // Both outcomes are handled in one `then`, so a refused clipboard ends in an error message and
  // not in an unhandled rejection. The success text differs by button, to tell the number alone
  // from all the details.
  const copy = (text: string, success: string) =>
    copyText(text).then(
      () => showToast(success),
      () => showToast(t('common.error'), 'error'),
    );
  return (
    <>
      <Detail label={t('contract.bankName')} value={bank.bank_name} />
      <Detail label={t('contract.bankHolder')} value={bank.bank_account_holder} />
      <View style={styles.box}>
        <Text style={styles.label}>{t('contract.bankRib')}</Text>
        <AccountNumber number={formatRib(rib)} />
      </View>
      <View style={styles.actions}>
        <Action
          icon="copy-outline"
          label={t('contract.copyRib')}
          onPress={() => copy(rib, t('contract.ribCopied'))}
        />
        <Action
          icon="documents-outline"
          label={t('contract.copyAll')}
          onPress={() => copy(bankText(bank, t), t('contract.allCopied'))}
        />
        <Action
          icon="share-social-outline"
          label={t('contract.shareRib')}
          onPress={() => shareText(t('contract.rib'), bankText(bank, t))}
        />
        <Action icon="qr-code-outline" label="QR" onPress={() => setScanning(true)} />
      </View>
      <View style={styles.note}>
        <Icon name="information-circle-outline" size={18} color={T.blue} />
        <Text style={styles.hint}>{t('contract.ribReferenceHint')}</Text>
      </View>
      <BottomSheet
        visible={scanning}
        onClose={() => setScanning(false)}
        title={t('contract.qrTitle')}
      >
        <View style={styles.code}>
          <QrCode value={rib} size={299} />
          <Text style={[styles.hint, styles.centred]}>{t('contract.qrCaption')}</Text>
          <AccountNumber number={formatRib(rib)} />
        </View>
      </BottomSheet>
    </>
  );
}

/**
 * A missing name or holder takes its label away with it. `!!` makes an empty string false, since
 * React Native accepts bare text only inside `Text`.
 */
const Detail = ({ label, value }: { label: string; value: string | null }) =>
  !!value && (
    <View style={styles.detail}>
      <Text style={styles.label}>{label}</Text>
      <Text selectable numberOfLines={3} style={styles.value}>
        {value}
      </Text>
    </View>
  );

type ActionProps = { icon: IconName; label: string; onPress: () => void };

/**
 * The label is also what a screen reader says, so the icon needs no text of its own. On screen it
 * is cut after two lines.
 */
const Action = ({ icon, label, onPress }: ActionProps) => (
  <AnimatedPress
    accessibilityRole="button"
    accessibilityLabel={label}
    onPress={onPress}
    style={styles.action}
  >
    <Icon name={icon} size={22} color={T.blue} />
    <Text numberOfLines={2} style={styles.actionLabel}>
      {label}
    </Text>
  </AnimatedPress>
);

/**
 * The `10` after `T.blue` is a hexadecimal alpha, 16 of 255 or about 6 %, so that colour has to be
 * written with six hex digits. `flex: 1` gives the four actions equal widths whatever the length
 * of their labels.
 */
const styles = StyleSheet.create({
  waiting: { marginVertical: 40 },
  detail: { gap: 2, marginBottom: 14 },
  label: { fontSize: 13, color: ink(T.placeholder) },
  value: { fontSize: 16, fontWeight: '600', color: T.label },
  box: { gap: 6, padding: 14, borderRadius: R.cell, backgroundColor: T.bg },
  actions: { flexDirection: 'row', gap: 8, marginTop: 12 },
  action: {
    flex: 1,
    alignItems: 'center',
    gap: 6,
    minHeight: 64,
    paddingHorizontal: 4,
    paddingVertical: 12,
    borderRadius: R.cell,
    backgroundColor: `${T.blue}10`,
  },
  actionLabel: { fontSize: 12, fontWeight: '600', textAlign: 'center', color: ink(T.blue) },
  note: { flexDirection: 'row', gap: 8, marginTop: 16 },
  hint: { flexShrink: 1, fontSize: 13, lineHeight: 18, color: T.secondary },
  code: { alignItems: 'center', gap: 14 },
  centred: { textAlign: 'center' },
});
