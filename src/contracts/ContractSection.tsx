/*
 * Draws the status of one contract as a cell, and below it a row for each action that
 * contractActions allows. A press looks up its handler in ways: some call back to the caller, some
 * first raise a question through asking, and the others lead to act, which runs the work, reads
 * the contract again and passes it up through onChange. Sending and reminding go through reach
 * beforehand, which checks the family's account. The contract is not held in state here, so a new
 * status shows only once the caller supplies it.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import {
  cancelContract,
  type Contract,
  type ContractStatus,
  fetchContractById,
  isSigned,
  sendContractReminder,
} from '@/data/contracts';
import { fetchFamilyAccount } from '@/data/families';
import { failed, type Result } from '@/data/result';
import { inWords } from '@/i18n/dates';
import { inLine } from '@/i18n/leftToRight';
import { isParent } from '@/session/roles';
import { useAuth } from '@/session/useAuth';
import { ink, T } from '@/theme/tokens';
import { Cell, ConfirmSheet, type IconName, Sec, useOneAction } from '@/ui';

import { type ContractAction, contractActions } from './contractActions';
import {
  openContractPdf,
  reactivateContract,
  regenerateContract,
  sendContractToParent,
} from './contractPdf';

/**
 * Each tuple is label key, icon and colour, in the order in which the component unpacks it. With
 * satisfies, a status that has no entry fails to compile, while as const keeps the keys as literal
 * types.
 */
const STATUSES = {
  genere: ['contract.statusGenere', 'time-outline', T.orange],
  envoye: ['contract.statusEnvoye', 'mail-outline', T.orange],
  signe: ['contract.statusSigne', 'checkmark-circle-outline', T.green],
  signe_papier: ['contract.statusSignePapier', 'document-text-outline', T.green],
  refuse: ['contract.statusRefuse', 'close-circle-outline', T.red],
  annule: ['contract.statusAnnule', 'ban-outline', T.placeholder],
} as const satisfies Record<ContractStatus, readonly [string, IconName, string]>;

const ACTIONS = {
  sign: ['contract.actionAccept', 'create-outline', T.green],
  open: ['contract.actionDownloadPdf', 'download-outline', T.blue],
  send: ['contract.actionSendToParent', 'send-outline', T.orange],
  upload: ['contract.actionUploadPaper', 'cloud-upload-outline', T.purple],
  regenerate: ['contract.actionRegenerate', 'refresh-outline', T.teal],
  remind: ['contract.actionRelancer', 'notifications-outline', T.indigo],
  cancel: ['contract.actionCancel', 'close-outline', T.red],
  reactivate: ['contract.actionReactivate', 'refresh-outline', T.teal],
} as const satisfies Record<ContractAction, readonly [string, IconName, string]>;

type Props = {
  contract: Contract;
  onChange: (contract: Contract) => void;
  /** Opens `ContractPopup`. */
  onSign: () => void;
  /** Opens `UploadSignedContractSheet`. */
  onUploadPaper: () => void;
};

/** How a child's contract stands, and what the person may do with it. */
export function ContractSection({ contract, onChange, onSign, onUploadPaper }: Props) {
  const { t } = useTranslation();
  const forParent = useAuth(({ profile }) => isParent(profile?.role_name ?? ''));
  // One value serves all three sheets, so at most one of them can be visible; null means that no
  // question is open.
  const [asking, setAsking] = useState<'regenerate' | 'cancel' | 'paper' | null>(null);
  const { running, run } = useOneAction();
  // Its PDF may first have to be made: the other actions do not wait for that.
  const opening = useOneAction();

  const { id, status, signed_at, signature_code, family_id } = contract;
  /** Shows afterwards how the contract stands, also when only a part of the action succeeded. */
  const act = (name: ContractAction, action: () => Promise<Result<unknown>>, success?: string) => {
    // The sheets call act from their confirm buttons and take their visibility from asking, so
    // without this the question would stay over the section while the work runs.
    setAsking(null);
    (name === 'open' ? opening.run : run)(
      name,
      async () => {
        const answer = await action();
        // The contract is read again whatever the action answered. If that read brings no data,
        // the caller keeps the contract it had, and what is reported is still the answer of the
        // action, not that of the read.
        const { data: present } = await fetchContractById(id);
        if (present) onChange(present);
        return answer;
      },
      { success, stores: name !== 'open' },
    );
  };
  /** A family that cannot sign in would never read it. */
  const reach: typeof act = async (name, send, success) => {
    const { data: account, error } = await fetchFamilyAccount(family_id);
    // A successful lookup that finds no account is not treated as a failure: nothing is sent, and
    // the 'paper' sheet offers to open the PDF instead.
    if (error === null && !account) return setAsking('paper');
    // A lookup error takes precedence over the account's status. With 'actif' the problem is null
    // and the real send runs; with 'bloque' it is the noAccount text.
    const problem = error ?? (account?.status === 'actif' ? null : t('reminders.noAccount'));
    // A problem still goes through act, as an action that fails at once, so it is reported in the
    // same way as a failed send and the contract is read again.
    act(name, problem === null ? send : async () => failed(problem), success);
  };
  // Typed as a full record, so a new ContractAction does not compile until it has a handler.
  // Regenerating and cancelling only set asking here; their work starts from the sheets at the end
  // of the render.
  const ways: Record<ContractAction, () => void> = {
    sign: onSign,
    upload: onUploadPaper,
    regenerate: () => setAsking('regenerate'),
    cancel: () => setAsking('cancel'),
    open: () => act('open', () => openContractPdf(id)),
    send: () => reach('send', () => sendContractToParent(id), t('contract.toastSent')),
    remind: () => reach('remind', () => sendContractReminder(id), t('contract.toastReminderSent')),
    reactivate: () =>
      act('reactivate', () => reactivateContract(id), t('contract.toastReactivated')),
  };

  const [title, icon, color] = STATUSES[status];
  const actions = contractActions(status, forParent);
  // A signed contract is judged by its signed PDF and any other by the plain one, so a contract
  // just signed can lack a file although pdf_url is set.
  const hasPdf = isSigned(contract) ? contract.signed_pdf_url : contract.pdf_url;
  // Decides only whether opening shows the waiting text: not for a paper contract, nor for a
  // parent when the PDF exists. Staff opening an 'envoye' contract do see it, even when pdf_url is
  // set.
  const opensFile = status === 'signe_papier' || (forParent && hasPdf);
  const printing =
    running === 'regenerate' ||
    running === 'reactivate' ||
    (running === 'send' && !hasPdf) ||
    (opening.running !== null && !opensFile);
  return (
    <Sec title={t('contract.title')}>
      <Cell
        icon={icon}
        iconColor={color}
        title={t(title)}
        subtitle={inLine(
          signed_at && inWords(signed_at, 'P'),
          signature_code &&
            status !== 'annule' &&
            `${t('contract.signatureCode')} ${signature_code}`,
        )}
        chevron={false}
      />
      {printing && (
        <Text accessibilityLiveRegion="polite" style={styles.waiting}>
          {t('contract.generatingPdf')}
        </Text>
      )}
      {actions.map((action, index) => {
        const [label, actionIcon, tint] = ACTIONS[action];
        // Opening has its own runner, so its row stays usable while another action runs. The other
        // rows are dimmed and lose their handler until running is null again.
        const waits = running !== null && action !== 'open';
        return (
          <View key={action} style={waits && styles.later}>
            <Cell
              last={index === actions.length - 1}
              icon={actionIcon}
              iconColor={tint}
              title={t(
                action === 'open' && isSigned(contract)
                  ? 'contract.actionDownloadSignedPdf'
                  : label,
              )}
              subtitle={action === 'reactivate' ? t('contract.reactivateHint') : undefined}
              red={action === 'cancel'}
              chevron={false}
              onPress={waits ? undefined : ways[action]}
            />
          </View>
        );
      })}
      <ConfirmSheet
        visible={asking === 'paper'}
        onClose={() => setAsking(null)}
        title={t('parents.noAccount')}
        message={t('contract.noAccount')}
        confirmLabel={t('contract.actionPrintPdf')}
        confirmColor={T.blue}
        cancelLabel={t('common.cancel')}
        onConfirm={() => act('open', () => openContractPdf(id))}
      />
      <ConfirmSheet
        visible={asking === 'regenerate'}
        onClose={() => setAsking(null)}
        message={t('contract.confirmRegenerateMessage')}
        confirmLabel={t('contract.actionRegenerate')}
        confirmColor={T.teal}
        onConfirm={() =>
          act('regenerate', () => regenerateContract(id), t('contract.toastRegenerated'))
        }
      />
      <ConfirmSheet
        visible={asking === 'cancel'}
        onClose={() => setAsking(null)}
        message={t('contract.confirmCancelMessage')}
        confirmLabel={t('contract.actionCancel')}
        onConfirm={() => act('cancel', () => cancelContract(id), t('contract.toastCancelled'))}
      />
    </Sec>
  );
}

const styles = StyleSheet.create({
  later: { opacity: 0.5 },
  waiting: {
    paddingHorizontal: 16,
    paddingVertical: 10,
    fontSize: 14,
    lineHeight: 20,
    color: ink(T.placeholder),
  },
});
