import { Image } from 'expo-image';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, TextInput, View } from 'react-native';

import { errorText } from '@/data/errors';
import { R, T } from '@/theme/tokens';
import {
  AnimatedPress,
  BottomSheet,
  Button,
  Field,
  Icon,
  type IconName,
  Pills,
  SumField,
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
  invoice: { id: string; family_id: string };
  /** What the parent has neither paid nor declared, in dirhams. */
  undeclared: number;
  onDeclared: () => void;
  /** The school takes no declarations any more. */
  onRefused: () => void;
};

const METHODS = ['especes', 'cheque', 'virement'] as const;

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
}: Props) {
  const { t } = useTranslation();
  const [form, setForm] = useState(() => blank(undeclared));
  const [problem, setProblem] = useState<string | null>(null);
  const [busy, setBusy] = useState<'picking' | 'sending' | null>(null);
  // Two presses can come before the button is drawn anew.
  const taken = useRef(false);
  const change = (part: Partial<Declaration>) => setForm((now) => ({ ...now, ...part }));

  const [shown, setShown] = useState(visible);
  if (shown !== visible) {
    setShown(visible);
    if (visible) {
      setForm(blank(undeclared));
      setProblem(null);
    }
  }

  async function alone(kind: typeof busy, work: () => Promise<void>, failure: string) {
    if (taken.current) return;
    taken.current = true;
    setBusy(kind);
    setProblem(null);
    await work().catch(() => setProblem(failure));
    taken.current = false;
    setBusy(null);
  }

  const pick = (source: ReceiptSource) =>
    alone(
      'picking',
      async () => {
        const picked = await pickReceipt(source);
        if (typeof picked === 'string') setProblem(t(picked));
        else if (picked) change({ receipt: picked });
      },
      t('common.error'),
    );

  const amount = readAmount(form.amount);
  const send = () =>
    alone(
      'sending',
      async () => {
        if (amount === null) return;
        const { error } = await sendDeclaration(invoice, amount, form, (stored) =>
          setForm((now) => ({ ...now, receipt: now.receipt && { ...now.receipt, stored } })),
        );
        if (error === null) onDeclared();
        else if (error.includes('DECLARATION_DISABLED')) onRefused();
        else setProblem(errorText(error));
      },
      t('journal.erreurSauvegarde'),
    );

  const { method, receipt } = form;
  const numbered = method === 'cheque' ? t('home.numCheque') : t('home.reference');
  return (
    <BottomSheet
      visible={visible}
      // Closed while sending, it could not tell a failure.
      onClose={() => busy !== 'sending' && onClose()}
      title={t('home.declarerPaiement')}
    >
      <View pointerEvents={busy === 'sending' ? 'none' : 'auto'}>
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
              <Source
                icon="camera-outline"
                label={t('home.prendrePhoto')}
                onPress={() => pick('camera')}
              />
              <Source
                icon="image-outline"
                label={t('home.choisirImage')}
                onPress={() => pick('library')}
              />
              <Source icon="document-outline" label="PDF" onPress={() => pick('pdf')} />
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
      </View>
      {problem && (
        <Text accessibilityRole="alert" style={styles.problem}>
          {problem}
        </Text>
      )}
      <Button
        icon="send"
        label={t('common.confirm')}
        loading={busy === 'sending'}
        disabled={amount === null || busy === 'picking'}
        onPress={send}
        style={styles.confirm}
      />
    </BottomSheet>
  );
}

type SourceProps = { icon: IconName; label: string; onPress: () => void };

const Source = ({ icon, label, onPress }: SourceProps) => (
  <AnimatedPress
    accessibilityRole="button"
    accessibilityLabel={label}
    onPress={onPress}
    style={styles.source}
  >
    <Icon name={icon} size={22} color={T.blue} />
    <Text style={styles.sourceLabel}>{label}</Text>
  </AnimatedPress>
);

function Held({ receipt, onRemove }: { receipt: Receipt; onRemove: () => void }) {
  const { t } = useTranslation();
  return (
    <View style={[styles.input, styles.held]}>
      {receipt.type.startsWith('image') ? (
        <Image source={receipt.uri} contentFit="cover" style={styles.thumb} />
      ) : (
        <Icon name="document-text-outline" size={28} color={T.red} />
      )}
      <Text numberOfLines={1} style={styles.name}>
        {receipt.name}
      </Text>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('common.delete')}
        hitSlop={12}
        onPress={onRemove}
        style={({ pressed }) => pressed && styles.pressed}
      >
        <Icon name="close-circle" size={22} color={T.placeholder} />
      </Pressable>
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
  source: {
    flex: 1,
    alignItems: 'center',
    gap: 6,
    minHeight: 72,
    padding: 10,
    borderRadius: R.cell,
    backgroundColor: `${T.blue}10`,
  },
  sourceLabel: { fontSize: 12, fontWeight: '600', textAlign: 'center', color: T.blue },
  held: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  thumb: { width: 40, height: 40, borderRadius: 8 },
  name: { flex: 1, fontSize: 15, color: T.label },
  pressed: { opacity: 0.5 },
  notes: { minHeight: 72, marginTop: 20, textAlignVertical: 'top' },
  problem: { marginTop: 12, fontSize: 14, lineHeight: 20, color: T.red },
  confirm: { minHeight: 54, marginTop: 20 },
});
