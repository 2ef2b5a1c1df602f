/*
 * Collects a parent's declaration of a payment and sends it to the school: amount, method,
 * reference, notes and an optional receipt. All input sits in one form state that each field
 * updates through `change`, while the amount is read again from its text on every render and
 * decides whether confirming is possible. Picking a receipt and sending are two separate actions
 * that write their messages into the same `problem`. A sending that gets through ends in
 * `onDeclared` or `onRefused`; the sheet does not call `onClose` itself afterwards.
 */
import { Image } from 'expo-image';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, TextInput, View } from 'react-native';

import { ok } from '@/data/result';
import { R, T } from '@/theme/tokens';
import {
  Field,
  FormSheet,
  Icon,
  IconButton,
  Pills,
  SourceTile,
  SumField,
  useOneAction,
  useOnOpening,
} from '@/ui';

import { readAmount } from '../amounts';
import {
  type Declaration,
  pickReceipt,
  type Receipt,
  type ReceiptSource,
  sendDeclaration,
} from '../declaration';

type Props = {
  visible: boolean;
  onClose: () => void;
  /**
   * Handed as it is to `sendDeclaration`, so the caller needs no more of the invoice than these
   * two ids.
   */
  invoice: { id: string; family_id: string };
  /** What the parent has neither paid nor declared, in dirhams. */
  undeclared: number;
  onDeclared: () => void;
  /** The school takes no declarations any more. */
  onRefused: () => void;
  /** Shows what the school knows of the invoice. */
  reload: () => Promise<void>;
};

/**
 * Each id doubles as the end of a translation key, `home.${id}`, so a new method needs its text as
 * well. `as const` keeps the literal types that the form's `method` is checked against.
 */
const METHODS = ['especes', 'cheque', 'virement'] as const;

/**
 * The amount is kept as text because it is edited as text: 450 undeclared starts as '450'. The
 * method starts as 'especes', which keeps the reference field hidden until another one is chosen.
 */
const blank = (amount: number): Declaration => ({
  amount: String(amount),
  method: 'especes',
  reference: '',
  notes: '',
  receipt: null,
});

/** A parent tells the school of a payment made outside the app. */
export function DeclareSheet({
  visible,
  onClose,
  invoice,
  undeclared,
  onDeclared,
  onRefused,
  reload,
}: Props) {
  const { t } = useTranslation();
  // The initial form is built once, on mount; a later change of `undeclared` does not touch what
  // is being typed.
  const [form, setForm] = useState(() => blank(undeclared));
  const [problem, setProblem] = useState<string | null>(null);
  const picking = useOneAction({ tell: setProblem });
  const sending = useOneAction({ tell: setProblem, reload });
  // Merges into the latest state and not into the form of this render, so a receipt that arrives
  // late does not undo notes typed while it was being picked.
  const change = (part: Partial<Declaration>) => setForm((now) => ({ ...now, ...part }));

  // State outlives a closed sheet as long as the component stays mounted. Filling the form anew on
  // opening takes the current undeclared sum and drops the receipt, notes and message of the last
  // time.
  useOnOpening(visible, () => {
    setForm(blank(undeclared));
    setProblem(null);
  });

  const pick = (source: ReceiptSource) =>
    picking.run('pick', () => pickReceipt(source), {
      // An empty result leaves the form as it was. Confirming is blocked while picking runs, so a
      // declaration is not sent before its receipt has reached the form.
      done: (receipt) => receipt && change({ receipt }),
      stores: false,
    });

  // Null when the text gives no amount. The confirm button is then disabled, and `send` relies on
  // that when it writes `amount!`.
  const amount = readAmount(form.amount);
  const send = () =>
    sending.run(
      'send',
      async (idOf) => {
        // The last argument is called back with what was stored, and this is noted on the receipt
        // in the form. If the sending then fails, the next attempt passes a receipt that already
        // carries `stored`. A receipt removed in the meantime stays null and is not brought back.
        const answer = await sendDeclaration(invoice, amount!, form, idOf(), (stored) =>
          setForm((now) => ({ ...now, receipt: now.receipt && { ...now.receipt, stored } })),
        );
        // A school that takes no declarations is turned from an error into the outcome 'refused',
        // so it reaches `done` and calls `onRefused`. Other errors go back unchanged and are
        // handled as failures of the action.
        return answer.error?.includes('DECLARATION_DISABLED') ? ok('refused') : answer;
      },
      { done: (outcome) => (outcome === 'refused' ? onRefused() : onDeclared()) },
    );

  const { method, receipt } = form;
  // Used as placeholder and spoken label: a cheque asks for its number, other methods for a
  // reference. The visible title of the field is the same for both.
  const numbered = method === 'cheque' ? t('home.numCheque') : t('home.reference');
  return (
    <FormSheet
      visible={visible}
      title={t('home.declarerPaiement')}
      onClose={onClose}
      running={sending.running !== null}
      problem={problem}
      action={{
        icon: 'send',
        label: t('common.confirm'),
        disabled: amount === null || picking.running !== null,
        onPress: send,
      }}
    >
      <SumField
        title={t('home.montant')}
        value={form.amount}
        onChangeText={(typed) => change({ amount: typed })}
      />
      <Field title={t('home.methode')}>
        <Pills
          items={METHODS.map((id) => ({ id, label: t(`home.${id}`) }))}
          selected={method}
          onChange={(chosen) => change({ method: chosen })}
        />
      </Field>
      {method !== 'especes' && (
        <Field title={t('home.reference')}>
          <TextInput
            accessibilityLabel={numbered}
            placeholder={numbered}
            placeholderTextColor={T.placeholder}
            value={form.reference}
            onChangeText={(reference) => change({ reference })}
            style={styles.input}
          />
        </Field>
      )}
      <Field title={t('home.justificatif')}>
        {receipt ? (
          <Held receipt={receipt} onRemove={() => change({ receipt: null })} />
        ) : (
          <View style={styles.sources}>
            <SourceTile
              icon="camera-outline"
              label={t('home.prendrePhoto')}
              onPress={() => pick('camera')}
            />
            <SourceTile
              icon="image-outline"
              label={t('home.choisirImage')}
              onPress={() => pick('library')}
            />
            <SourceTile icon="document-outline" label="PDF" onPress={() => pick('pdf')} />
          </View>
        )}
      </Field>
      <TextInput
        accessibilityLabel={t('home.notes')}
        placeholder={t('home.notes')}
        placeholderTextColor={T.placeholder}
        multiline
        value={form.notes}
        onChangeText={(notes) => change({ notes })}
        style={[styles.input, styles.notes]}
      />
    </FormSheet>
  );
}

/**
 * Shows the chosen receipt in place of the three source tiles. A type such as 'image/png' gets a
 * thumbnail from its uri, and any other, such as a PDF, a document icon. Removing only clears the
 * receipt in the form, which brings the tiles back.
 */
function Held({ receipt, onRemove }: { receipt: Receipt; onRemove: () => void }) {
  const { t } = useTranslation();
  return (
    <View style={[styles.input, styles.held]}>
      {receipt.type.startsWith('image') ? (
        <Image accessibilityLabel="" source={receipt.uri} contentFit="cover" style={styles.thumb} />
      ) : (
        <Icon name="document-text-outline" size={28} color={T.red} />
      )}
      <Text numberOfLines={1} style={styles.name}>
        {receipt.name}
      </Text>
      <IconButton
        icon="close-circle"
        label={t('common.delete')}
        size={22}
        color={T.placeholder}
        onPress={onRemove}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  input: {
    minHeight: 50,
    paddingHorizontal: 14,
    paddingVertical: 10,
    borderRadius: R.cell,
    fontSize: 16,
    color: T.label,
    backgroundColor: T.bg,
  },
  sources: { flexDirection: 'row', gap: 8 },
  held: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  thumb: { width: 40, height: 40, borderRadius: 8 },
  name: { flex: 1, fontSize: 15, color: T.label },
  notes: { minHeight: 72, marginTop: 20, textAlignVertical: 'top' },
});
