/*
 * Shows one contract in a bottom sheet and takes a parent from reading to signing or refusing. The
 * sheet works on its own copy, taken when it opens, so a newer version from the caller does not
 * slip under answers already given. Signing needs the rules ticked, a choice about images and a
 * confirmation; refusing needs only the confirmation. After a failure the contract is fetched
 * again, and what the sheet then shows and says depends on how it stands. A status that changed
 * this way reaches the caller when the sheet is left.
 */
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import {
  type Contract,
  type ContractSnapshot,
  fetchContractById,
  type ImageConsent,
  isOpen,
  isSigned,
  refuseContract,
} from '@/data/contracts';
import { isOffline } from '@/data/errors';
import { failed, ok, type Result } from '@/data/result';
import { inWords } from '@/i18n/dates';
import { ink, R, T } from '@/theme/tokens';
import {
  AccountNumber,
  BottomSheet,
  Button,
  ConfirmSheet,
  Icon,
  type IconName,
  nameOf,
  Problem,
  showToast,
  useOneAction,
} from '@/ui';

import { contractTexts } from './contractDocument';
import { openContractPdf, signContract } from './contractPdf';

type Props = {
  visible: boolean;
  /**
   * Looked at when the sheet opens or the id changes; after that only its status is compared with
   * the copy on show.
   */
  contract: Contract | null;
  /**
   * While it is null, confirming a signature does nothing.
   */
  currentUserId: string | null;
  /** After a signature or a refusal: the caller closes the sheet and reads its contracts anew. */
  onActionDone: () => void;
  /**
   * Called when the sheet is left and the caller's contract still has the status shown here.
   */
  onClose: () => void;
};

/**
 * Compares the status and the time the snapshot was generated, not the wording. Other fields may
 * differ, such as the link to a PDF, without making it another contract.
 */
const isSameText = (one: Contract, other: Contract) =>
  one.status === other.status &&
  one.content_snapshot.generated_at === other.content_snapshot.generated_at;

/** A parent reads a child's contract, signs or refuses it, and opens its PDF. */
export default function ContractPopup({
  visible,
  contract,
  currentUserId,
  onActionDone,
  onClose,
}: Props) {
  const { t } = useTranslation();
  // What is signed is what was read: the sheet keeps the contract with which it was opened.
  const [shown, setShown] = useState(contract);
  // Belongs to the text on show, like the choice about images: both are cleared whenever another
  // text takes its place.
  const [rulesRead, setRulesRead] = useState(false);
  // Null means that no choice was made, which is not the same as a refusal; signing waits until it
  // is one or the other.
  const [consent, setConsent] = useState<ImageConsent | null>(null);
  // One value for both confirmations, so that they cannot be open together.
  const [asking, setAsking] = useState<'sign' | 'refuse' | null>(null);
  // Shared by signing, refusing and the PDF. It is drawn above the buttons while the contract is
  // open, and in the footer once it is not.
  const [problem, setProblem] = useState<string | null>(null);
  // Whether signing was tried before all was answered.
  const [hurried, setHurried] = useState(false);
  // Two separate runners, so that a PDF in the making does not hold up the signature. The other
  // way round the PDF button is disabled, through busy.
  const { running, run } = useOneAction({ tell: setProblem });
  const printing = useOneAction({ tell: setProblem });

  // Puts another text in sight and drops the answers given to the former one, since they were not
  // given to this text. The problem is left alone, so an error can still be told beside the new
  // text.
  const show = (next: Contract) => {
    setShown(next);
    setRulesRead(false);
    setConsent(null);
    setHurried(false);
  };
  // The id while the sheet is visible, otherwise null. Going from null to an id, or from one id to
  // another, counts as an opening; a fresh object with the same id does not.
  const opening = (visible && contract?.id) || null;
  const [opened, setOpened] = useState<string | null>(null);
  // State is set during rendering, which React allows for a component's own state: it renders
  // again at once, before the children are drawn with the old contract. The condition is what ends
  // this, as the second pass finds both values equal. Closing stores null, so the same contract
  // opened again is taken afresh.
  if (opened !== opening) {
    setOpened(opening);
    if (opening) {
      show(contract!);
      setAsking(null);
      setProblem(null);
    }
  }

  // Tests the kept copy, not the prop, so the content stays in place while the sheet closes.
  if (!shown?.content_snapshot) return null;
  const { student, school, image_consent } = shown.content_snapshot;
  // What the paper says, which is in French.
  const texts = contractTexts(shown.content_snapshot);
  const signed = isSigned(shown);
  const open = isOpen(shown);
  // True while signing or refusing, including the fetch after a failure; making a PDF does not
  // count.
  const busy = running !== null;
  // The key of the hint for what is still to be answered, or false when nothing is. With neither
  // answer given it asks for both, with one given it names the other.
  const missing = !rulesRead
    ? consent
      ? 'contract.hintCheckReglement'
      : 'contract.hintCheckBoth'
    : !consent && 'contract.hintChooseImage';

  /** After a refusal the contract may be another by now; or it stands as it was `wanted`, and an answer was lost. */
  async function finish<T>(
    request: Promise<Result<T>>,
    success: (data: T) => string,
    wanted: (present: Contract) => boolean,
  ) {
    // Success ends here: the toast is shown and the caller takes over. What follows handles a
    // failure.
    const answer = await request;
    if (answer.error === null) {
      showToast(success(answer.data));
      onActionDone();
      return answer;
    }
    // Asks how the contract stands now, because an error alone does not tell whether the request
    // took effect.
    const { data: present } = await fetchContractById(shown!.id);
    // If it cannot be fetched or has not changed, the first error stands. The answers are kept, so
    // the parent can try again without ticking anything anew.
    if (!present || isSameText(present, shown!)) return answer;
    show(present);
    // The wish was fulfilled although the answer was an error. This counts as success without a
    // toast; the sheet stays open on the new state, and the caller hears of it on leaving.
    if (wanted(present)) return ok(null);
    // Without an answer, somebody else was faster: another try is of no use.
    return isOffline(answer.error) && !isOpen(present)
      ? failed('BAD_STATE: Contrat non signable')
      : answer;
  }
  // Passes on the contract on show, not the prop. A lost answer counts as this signature only if
  // the signed contract also carries the same choice about images: if this parent accepted and the
  // contract was signed with a refusal, it was someone else's signature.
  const sign = () => {
    setAsking(null);
    if (!currentUserId || !consent) return;
    run('sign', () =>
      finish(
        signContract(shown, currentUserId, consent),
        ({ pdf_ready }) => t(pdf_ready ? 'contract.toastSigned' : 'contract.pdfRegenWarning'),
        (present) => isSigned(present) && present.content_snapshot.image_consent === consent,
      ),
    );
  };
  // Needs neither the tick nor the choice about images. If the contract turns out to be refused
  // already, the wish counts as fulfilled.
  const refuse = () => {
    setAsking(null);
    run('refuse', () =>
      finish(
        refuseContract(shown.id),
        () => t('contract.toastRefused'),
        ({ status }) => status === 'refuse',
      ),
    );
  };
  // Read anew, it is another than the caller knows.
  const leave = contract && contract.status !== shown.status ? onActionDone : onClose;

  // Built once here and drawn in the row of actions in every state; it stands alone there when the
  // contract is no longer open.
  const pdfButton = (
    <Button
      icon="document-text-outline"
      label={t(signed ? 'contract.actionDownloadSignedPdf' : 'contract.actionDownloadPdf')}
      color={`${T.blue}12`}
      textColor={T.blue}
      loading={printing.running !== null}
      disabled={busy}
      onPress={() => void printing.run('pdf', () => openContractPdf(shown.id), { stores: false })}
      style={styles.half}
    />
  );
  return (
    <BottomSheet
      visible={visible}
      // Closed while it signs, it could not tell a failure.
      onClose={() => !busy && leave()}
      title={t('contract.titleOfChild', {
        name: nameOf(student).trim(),
      })}
      // The button that was pressed is gone: no place in the contract is sure to be in sight.
      footer={!open && <Problem text={problem} />}
    >
      {signed && (
        <Banner
          icon="checkmark-circle"
          color={T.green}
          title={t(
            shown.status === 'signe' ? 'contract.statusSigne' : 'contract.statusSignePapier',
          )}
          detail={shown.signed_at && inWords(shown.signed_at, 'Pp')}
        />
      )}
      {shown.status === 'refuse' && (
        <Banner icon="close-circle" color={T.red} title={t('contract.statusRefuse')} />
      )}

      <Section title={t('contract.sectionEngagementPaiement')} text={texts.paiement}>
        <Text style={styles.text}>{texts.modes.join(' ')}</Text>
        <Bank school={school} />
      </Section>
      <Section title={t('contract.sectionAutorisationImage')} text={texts.image}>
        {signed ? (
          <Text style={styles.text}>
            {image_consent === 'accepte'
              ? `✓ ${t('contract.imageAccept')}`
              : image_consent === 'refuse'
                ? `✗ ${t('contract.imageRefuse')}`
                : '—'}
          </Text>
        ) : (
          <View accessibilityRole="radiogroup" style={styles.choices}>
            <Choice
              icon="checkmark-circle"
              color={T.green}
              label={t('contract.imageAccept')}
              chosen={consent === 'accepte'}
              onPress={() => setConsent('accepte')}
            />
            <Choice
              icon="close-circle"
              color={T.red}
              label={t('contract.imageRefuse')}
              chosen={consent === 'refuse'}
              onPress={() => setConsent('refuse')}
            />
          </View>
        )}
      </Section>
      <Section title={t('contract.sectionEngagementParents')} text={texts.parents} />
      <Section title={t('contract.sectionReglementInterieur')} text={texts.reglement} />

      {signed && shown.signature_code && (
        <View style={styles.box}>
          <Text style={styles.caption}>{t('contract.signatureCode')}</Text>
          <Text selectable style={styles.code}>
            {shown.signature_code}
          </Text>
          <Text style={styles.caption}>{t('contract.signatureNote')}</Text>
        </View>
      )}
      {open && (
        <Pressable
          accessibilityRole="checkbox"
          aria-checked={rulesRead}
          onPress={() => setRulesRead(!rulesRead)}
          style={[styles.rules, rulesRead && styles.rulesRead]}
        >
          <Icon
            name={rulesRead ? 'checkbox' : 'square-outline'}
            size={24}
            color={rulesRead ? T.blue : T.placeholder}
          />
          <Text style={styles.rulesText}>{t('contract.readAndAccept')}</Text>
        </Pressable>
      )}

      <View accessibilityLiveRegion="polite">
        {open && problem ? (
          <Text style={[styles.hint, styles.problem]}>{problem}</Text>
        ) : printing.running !== null && !(signed ? shown.signed_pdf_url : shown.pdf_url) ? (
          <Text style={[styles.hint, styles.waiting]}>{t('contract.generatingPdf')}</Text>
        ) : (
          open &&
          missing &&
          !busy && <Text style={[styles.hint, hurried && styles.problem]}>{t(missing)}</Text>
        )}
      </View>
      <View style={styles.actions}>
        {open && (
          <Button
            icon="create-outline"
            label={t('contract.actionAccept')}
            color={T.green}
            loading={running === 'sign'}
            onPress={() => {
              // An old problem would take the place of the hint about what is missing, as only one
              // of the two is drawn.
              setProblem(null);
              // The button is dimmed but can still be pressed: too early a press turns the hint
              // red instead of opening the confirmation.
              if (missing) setHurried(true);
              else setAsking('sign');
            }}
            style={[styles.sign, missing && styles.notReady]}
          />
        )}
        <View style={styles.pair}>
          {open && (
            <Button
              label={t('contract.actionRefuse')}
              color={`${T.red}12`}
              textColor={T.red}
              loading={running === 'refuse'}
              disabled={busy}
              onPress={() => setAsking('refuse')}
              style={styles.half}
            />
          )}
          {pdfButton}
        </View>
        {open && (
          <Button
            label={t('contract.actionLater')}
            color="transparent"
            textColor={T.placeholder}
            disabled={busy}
            onPress={leave}
          />
        )}
      </View>

      <ConfirmSheet
        visible={asking === 'sign'}
        onClose={() => setAsking(null)}
        message={t('contract.actionConfirmAccept')}
        confirmLabel={t('contract.actionConfirmAcceptBtn')}
        confirmColor={T.green}
        onConfirm={sign}
      />
      <ConfirmSheet
        visible={asking === 'refuse'}
        onClose={() => setAsking(null)}
        message={t('contract.actionConfirmRefuse')}
        onConfirm={refuse}
      />
    </BottomSheet>
  );
}

/**
 * The colour must be a six-digit hex value, because two digits of opacity are appended to it; the
 * same holds for the colour of a choice. Without a detail the second line is left out.
 */
type BannerProps = { icon: IconName; color: string; title: string; detail?: string | null };

/**
 * Marked accessible as a whole, so a screen reader takes icon, title and detail as one element.
 */
const Banner = ({ icon, color, title, detail }: BannerProps) => (
  <View accessible style={[styles.banner, { backgroundColor: `${color}12` }]}>
    <Icon name={icon} size={26} color={color} />
    <View style={styles.bannerTexts}>
      <Text style={[styles.bannerTitle, { color: ink(color) }]}>{title}</Text>
      {!!detail && <Text style={styles.caption}>{detail}</Text>}
    </View>
  </View>
);

type SectionProps = { title: string; text: string; children?: ReactNode };

/**
 * The text from the contract comes first, then whatever belongs to it, such as the bank details or
 * the choice about images. The title is announced as a header, which lets a screen reader jump
 * between sections.
 */
const Section = ({ title, text, children }: SectionProps) => (
  <View style={styles.section}>
    <Text accessibilityRole="header" style={styles.heading}>
      {title}
    </Text>
    <Text style={styles.text}>{text}</Text>
    {children}
  </View>
);

/**
 * Drawn only if the school takes transfers and has an account number; without either, the section
 * on payment shows just its text and the modes.
 */
function Bank({ school }: Pick<ContractSnapshot, 'school'>) {
  const { t } = useTranslation();
  if (!school.payment_modes?.transfer || !school.bank_rib) return null;
  // Bank name and holder are optional: a pair without a value draws no line.
  const details = [
    [t('contract.bank'), school.bank_name],
    [t('contract.holder'), school.bank_account_holder],
  ];
  return (
    <View style={styles.box}>
      <Text style={styles.caption}>{t('contract.rib')}</Text>
      {details.map(
        ([label, value]) =>
          value && (
            <Text key={label} style={styles.text}>
              {label} : {value}
            </Text>
          ),
      )}
      <View style={styles.account}>
        <Text style={styles.text}>{t('contract.bankRib')} :</Text>
        <AccountNumber number={school.bank_rib} style={styles.bold} />
      </View>
    </View>
  );
}

type ChoiceProps = {
  icon: IconName;
  color: string;
  label: string;
  /**
   * Decided by the parent component; a choice keeps no state, so that picking one clears the
   * other.
   */
  chosen: boolean;
  onPress: () => void;
};

/**
 * Icon, border and background change with the choice, so it does not show by colour alone.
 */
const Choice = ({ icon, color, label, chosen, onPress }: ChoiceProps) => (
  <Pressable
    accessibilityRole="radio"
    aria-checked={chosen}
    onPress={onPress}
    style={[styles.choice, chosen && { borderColor: color, backgroundColor: `${color}10` }]}
  >
    <Icon name={chosen ? icon : 'ellipse-outline'} size={22} color={chosen ? color : T.g3} />
    <Text style={styles.choiceText}>{label}</Text>
  </Pressable>
);

/**
 * Where styles are given as a list, the later one wins, so the conditional ones stand last. A
 * choice has a transparent border from the start, which keeps its size the same when the border
 * gets a colour.
 */
const styles = StyleSheet.create({
  banner: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    marginBottom: 16,
    padding: 14,
    borderRadius: R.cell,
  },
  bannerTexts: { flex: 1, gap: 2 },
  bannerTitle: { fontSize: 16, fontWeight: '700' },
  section: { marginBottom: 24 },
  heading: { marginBottom: 6, fontSize: 16, fontWeight: '700', color: T.label },
  text: { fontSize: 15, lineHeight: 22, color: T.secondary },
  caption: { fontSize: 13, lineHeight: 18, color: ink(T.placeholder) },
  box: { gap: 4, marginTop: 10, padding: 14, borderRadius: R.cell, backgroundColor: T.bg },
  code: { fontSize: 16, fontFamily: 'monospace', fontWeight: '700', color: T.label },
  account: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 5 },
  bold: { fontWeight: '700' },
  choices: { flexDirection: 'row', gap: 8, marginTop: 12 },
  choice: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    minHeight: 56,
    padding: 10,
    borderWidth: 1.5,
    borderColor: 'transparent',
    borderRadius: R.cell,
    backgroundColor: T.bg,
  },
  choiceText: { flex: 1, fontSize: 14, fontWeight: '500', color: T.label },
  rules: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 56,
    padding: 14,
    borderRadius: R.cell,
    backgroundColor: T.bg,
  },
  rulesRead: { backgroundColor: `${T.blue}12` },
  rulesText: { flex: 1, fontSize: 15, lineHeight: 20, color: T.label },
  hint: { marginTop: 14, fontSize: 14, lineHeight: 20, color: ink(T.orange) },
  problem: { color: ink(T.red) },
  waiting: { color: ink(T.placeholder) },
  actions: { gap: 10, marginTop: 16 },
  sign: { minHeight: 54 },
  notReady: { opacity: 0.5 },
  pair: { flexDirection: 'row', gap: 10 },
  half: { flex: 1, paddingHorizontal: 12 },
});
