/*
 * Shows one overdue invoice in a bottom sheet, with its facts above and the ways to reach the
 * family below. The invoice prop is also the switch: null closes the sheet and empties it.
 * WhatsApp, SMS and push go up to the caller through onWrite, whereas email and phone calls are
 * started from here. Which channels can be pressed depends on the contact details of the family.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { phoneOf } from '@/data/families';
import { invoiceFamilyName, invoiceStudentName, type OverdueInvoice } from '@/data/invoices';
import { openExternalUrl } from '@/device/links';
import { inWords } from '@/i18n/dates';
import { ink, R, T } from '@/theme/tokens';
import {
  AnimatedPress,
  Avatar,
  BottomSheet,
  Icon,
  type IconName,
  RowTexts,
  useOneAction,
} from '@/ui';

import { mad } from '../amounts';
import { hasNumber, overdueColor, reminderText } from '../overdue';
import { callFamily, type WrittenChannel } from '../sendReminders';
import { Badge } from './Badge';
import { Fact } from './Fact';

type Props = {
  /**
   * Null means closed; there is no separate flag that could disagree with it.
   */
  invoice: OverdueInvoice | null;
  onClose: () => void;
  /**
   * Takes a list, so the same handler can serve several invoices; this sheet passes a list of one.
   */
  onWrite: (channel: WrittenChannel, invoices: OverdueInvoice[]) => void;
};

/** One overdue invoice, and the ways to remind its family. */
export function OverdueSheet({ invoice, onClose, onWrite }: Props) {
  const { t } = useTranslation();
  // The inner check lets the parts below rely on an invoice being there, so they need no null
  // handling of their own.
  return (
    <BottomSheet visible={invoice !== null} onClose={onClose} title={t('home.relances')}>
      {invoice && (
        <>
          <Invoice invoice={invoice} />
          <Channels invoice={invoice} onWrite={onWrite} />
        </>
      )}
    </BottomSheet>
  );
}

/**
 * Reads from the invoice alone. A missing due date shows as a dash, and a status other than
 * partiel is labelled as overdue.
 */
function Invoice({ invoice }: { invoice: OverdueInvoice }) {
  const { t } = useTranslation();
  const { days_overdue, due_date, status } = invoice;
  // The same colour marks the avatar, the badges, the amount and the lateness, and with two hex
  // digits added it becomes the pale background. That needs a six-digit hex colour.
  const color = overdueColor(days_overdue);
  const family = invoiceFamilyName(invoice);
  const child = invoiceStudentName(invoice);
  return (
    <>
      <View style={styles.head}>
        <Avatar initials={family.charAt(0).toUpperCase()} color={color} size={48} />
        <RowTexts title={family} detail={child} size={18} />
        <Badge label={t('reminders.days', { count: days_overdue })} color={color} />
      </View>
      <View style={[styles.due, { backgroundColor: `${color}10` }]}>
        <Text style={styles.small}>{t('home.totalImpayes')}</Text>
        <Text style={[styles.amount, { color: ink(color) }]}>{mad(invoice.remaining_mad)}</Text>
      </View>
      <Fact label={t('profil.facturation')} value={invoice.invoice_number} />
      <Fact
        label={t('home.dateEcheance')}
        value={due_date ? inWords(due_date, 'd MMMM yyyy') : '—'}
      />
      <Fact
        label={t('home.relances')}
        value={t('home.joursRetard', { count: days_overdue })}
        color={color}
      />
      <Fact label={t('home.statut')}>
        <Badge label={t(status === 'partiel' ? 'home.partiel' : 'home.enRetard')} color={color} />
      </Fact>
    </>
  );
}

type ChannelsProps = { invoice: OverdueInvoice } & Pick<Props, 'onWrite'>;

/**
 * The contact checks are made once here, and each button gets the result as its disabled state.
 */
function Channels({ invoice, onWrite }: ChannelsProps) {
  const { t } = useTranslation();
  const { run } = useOneAction();
  // May be missing, in which case the email button is disabled and the mail handler is not
  // reached.
  const { email } = invoice.families;
  // One check for the three channels that need a phone number. Push needs none, so it stays
  // enabled.
  const isCallable = hasNumber(phoneOf(invoice.families));
  // Returns a handler instead of acting: write('sms') during render only prepares the press, and
  // onWrite runs when the button is pressed.
  const write = (channel: WrittenChannel) => () => onWrite(channel, [invoice]);
  // Builds a mailto link, so the user still sends the message from their own mail app.
  const mail = () => {
    // Encoding keeps the text inside its parameter: "A & B" becomes "A%20%26%20B", while a bare
    // ampersand would cut the subject short and begin another parameter. The body needs it for its
    // line breaks as well.
    const subject = encodeURIComponent(t('reminders.emailSubject'));
    const body = encodeURIComponent(reminderText([invoice], t));
    openExternalUrl(`mailto:${email}?subject=${subject}&body=${body}`);
  };
  return (
    <View style={styles.channels}>
      <Channel
        icon="logo-whatsapp"
        color={T.green}
        label="WhatsApp"
        disabled={!isCallable}
        onPress={write('whatsapp')}
      />
      <Channel
        icon="chatbubble-outline"
        color={T.blue}
        label="SMS"
        disabled={!isCallable}
        onPress={write('sms')}
      />
      <Channel
        icon="mail-outline"
        color={T.orange}
        label="Email"
        disabled={!email}
        onPress={mail}
      />
      <Channel
        icon="call-outline"
        color={T.green}
        label={t('home.appeler')}
        disabled={!isCallable}
        onPress={() => run('call', () => callFamily(invoice), { stores: false })}
      />
      <Channel icon="notifications-outline" color={T.purple} label="Push" onPress={write('push')} />
    </View>
  );
}

type ChannelProps = {
  icon: IconName;
  color: string;
  label: string;
  disabled?: boolean;
  onPress: () => void;
};

/**
 * A disabled channel keeps its place and turns grey, so the layout is the same for each family.
 */
function Channel({ icon, color, label, disabled = false, onPress }: ChannelProps) {
  // Picked once for icon, label and background, so that no part keeps its colour when disabled.
  const tone = disabled ? T.g3 : color;
  return (
    <AnimatedPress
      accessibilityRole="button"
      accessibilityState={{ disabled }}
      disabled={disabled}
      onPress={onPress}
      style={[styles.channel, { backgroundColor: `${tone}15` }]}
    >
      <Icon name={icon} size={22} color={tone} />
      <Text numberOfLines={1} style={[styles.channelLabel, { color: ink(tone) }]}>
        {label}
      </Text>
    </AnimatedPress>
  );
}

/**
 * Channels wrap by their basis of 96. In a width of 320 with gaps of 8, three take 304 and a
 * fourth would need 408, so five fall into rows of three and two. Growth then fills each row,
 * which makes the last two 156 wide.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  small: { fontSize: 14, color: ink(T.placeholder) },
  due: { alignItems: 'center', gap: 2, marginVertical: 14, padding: 14, borderRadius: R.cell },
  amount: { fontSize: 26, fontWeight: '800' },
  channels: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, marginTop: 20 },
  channel: {
    flexGrow: 1,
    flexBasis: 96,
    alignItems: 'center',
    gap: 6,
    minHeight: 64,
    paddingHorizontal: 6,
    paddingVertical: 12,
    borderRadius: R.cell,
  },
  channelLabel: { fontSize: 13, fontWeight: '600' },
});
