/*
 * Shows one dossier in a bottom sheet and, while it is open, lets the user accept it, ask for a
 * correction or refuse it. A new dossier, or a new updated_at on the same one, sets the decision
 * afresh from the parents' wishes, and DecisionFields then edits it part by part. The buttons send
 * nothing themselves: they set asking, which opens a second sheet, and confirming there starts the
 * request through run. The three requests share one running flag and one problem text.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { rejectDossier, requestDossierCorrection } from '@/data/enrolment';
import { inLine } from '@/i18n/leftToRight';
import { T } from '@/theme/tokens';
import {
  BottomSheet,
  Button,
  ConfirmSheet,
  FormSheet,
  Problem,
  TextField,
  useOneAction,
} from '@/ui';

import { accept, type Classes, type Decision, wishedDecision } from '../decision';
import { type Dossier, dossierState, isOpen } from '../dossier';
import type { Prices } from '../firstInvoice';

import { DecisionFields } from './DecisionFields';
import { DossierFacts } from './DossierFacts';
import { StateBadge } from './StateBadge';

type Props = {
  /**
   * Null hides the sheet.
   */
  dossier: Dossier | null;
  classes: Classes;
  prices: Prices;
  reload: () => Promise<void>;
  onClose: () => void;
  /**
   * Called after onClose, and just when the acceptance brings back an invoice id.
   */
  onAccepted: (invoiceId: string) => void;
};

/** One family's file: what it says, and while it is open, what the direction makes of it. */
export function DossierSheet({ dossier, classes, prices, reload, onClose, onAccepted }: Props) {
  const { t } = useTranslation();
  // Which of the second sheets is open; as a single value it can't open two together.
  const [asking, setAsking] = useState<'accept' | 'correct' | 'refuse' | null>(null);
  // Not sent, it waits for the next file.
  const [message, setMessage] = useState('');
  // Filled in while rendering, once there is a dossier, and null again when the dossier goes.
  const [decision, setDecision] = useState<Decision | null>(null);
  // Seen in the sheet itself while no second sheet is open, and in the correction form while that
  // one is.
  const [problem, setProblem] = useState<string | null>(null);
  const { running, run } = useOneAction({ reload, reloadAlways: true, tell: setProblem });

  // The dossier for which decision was last set. It is compared while rendering because an effect
  // would first draw the new file with the old decision.
  const [shown, setShown] = useState<Dossier | null>(null);
  // Setting state here makes React render again at once with the new values. The condition has to
  // be false on that second pass or it would loop: shown is then the dossier itself, and when both
  // are null each side gives undefined.
  if (shown?.id !== dossier?.id || shown?.updated_at !== dossier?.updated_at) {
    setShown(dossier);
    // Changed meanwhile, it may hold other wishes; why the old ones were not accepted stays in sight.
    setDecision(dossier && wishedDecision(dossier, classes, prices.reductions));
    // Closing counts as another id too, since null has none, so the same file opened again starts
    // without its old problem.
    if (shown?.id !== dossier?.id) setProblem(null);
  }
  // The decision is tested as well because it is still null on the first pass with a new dossier.
  // The hooks all stand above this return, as their order must not change between renders.
  if (!dossier || !decision) return <BottomSheet visible={false} onClose={onClose} />;

  const { id, child_first_name } = dossier;
  const name = `${child_first_name} ${dossier.child_last_name}`;
  const state = dossierState(dossier);
  const { classId } = decision;
  // Undefined if classes doesn't hold the chosen id, hence the optional reads in the
  // confirmation's message.
  const group = classes.find((one) => one.id === classId);

  // Unlike the other two requests, this one leaves its sheet open while it runs. The text is
  // cleared and the sheets closed in done alone, so until then the message is still there to be
  // sent again.
  const correct = () =>
    run('correct', () => requestDossierCorrection(id, message.trim()), {
      success: t('inscription.correctionDemandee'),
      done: () => {
        setAsking(null);
        setMessage('');
        onClose();
      },
    });
  // The confirmation closes before the request starts, because a problem is kept out of the sheet
  // for as long as asking is set.
  const refuse = () => {
    setAsking(null);
    run('refuse', () => rejectDossier(id), {
      success: t('inscription.dossierRefuse'),
      done: onClose,
    });
  };
  // Sends the decision as it was edited in the sheet, not the parents' wishes from which it
  // started.
  const validate = () => {
    setAsking(null);
    run('accept', (idOf) => accept(dossier, decision, classes, prices, idOf(id)), {
      success: t('inscription.dossierValide'),
      // The sheet closes first, then the parent hears of the invoice; without an invoice_id it
      // just closes.
      done: ({ invoice_id }) => {
        onClose();
        if (invoice_id) onAccepted(invoice_id);
      },
    });
  };

  // While a request runs, closing is ignored, the fields take no touches and the buttons are
  // disabled, so the decision can't change under it. Accepting also needs a class, so its button
  // stays disabled until classId is set.
  return (
    <BottomSheet visible onClose={() => running === null && onClose()} title={name}>
      <View style={styles.state}>
        <StateBadge icon={state.icon} label={t(state.label)} color={state.color} />
      </View>
      <DossierFacts dossier={dossier} feeTypes={prices.feeTypes} />
      {isOpen(dossier) && (
        <View pointerEvents={running === null ? 'auto' : 'none'}>
          <DecisionFields
            // The picker opens at the level of the class that it is first given.
            key={dossier.updated_at}
            decision={decision}
            onChange={(part) => setDecision({ ...decision, ...part })}
            classes={classes}
            prices={prices}
          />
        </View>
      )}
      <Problem text={asking ? null : problem} />
      {isOpen(dossier) && (
        <View style={styles.buttons}>
          <Button
            icon="checkmark-circle"
            label={t('inscription.validerDossier')}
            color={T.green}
            loading={running === 'accept'}
            disabled={!classId || running !== null}
            onPress={() => setAsking('accept')}
          />
          <View style={styles.pair}>
            <Button
              icon="create-outline"
              label={t('inscription.demanderCorrection')}
              color={`${T.orange}15`}
              textColor={T.orange}
              disabled={running !== null}
              onPress={() => setAsking('correct')}
              style={styles.half}
            />
            <Button
              icon="close-circle-outline"
              label={t('inscription.refuserDossier')}
              color={`${T.red}12`}
              textColor={T.red}
              loading={running === 'refuse'}
              disabled={running !== null}
              onPress={() => setAsking('refuse')}
              style={styles.half}
            />
          </View>
        </View>
      )}

      <ConfirmSheet
        visible={asking === 'accept'}
        onClose={() => setAsking(null)}
        title={t('inscription.validerDossier')}
        message={inLine(name, group?.name, group?.year?.name)}
        confirmLabel={t('inscription.validerEtFacturer')}
        confirmColor={T.green}
        cancelLabel={t('common.cancel')}
        onConfirm={validate}
      />
      <ConfirmSheet
        visible={asking === 'refuse'}
        onClose={() => setAsking(null)}
        message={t('common.question', {
          question: `${t('inscription.refuserDossier')} ${child_first_name}`,
        })}
        onConfirm={refuse}
      />
      <FormSheet
        visible={asking === 'correct'}
        title={t('inscription.demanderCorrection')}
        onClose={() => setAsking(null)}
        running={running !== null}
        problem={problem}
        action={{
          icon: 'send',
          label: t('common.confirm'),
          color: T.orange,
          disabled: !message.trim(),
          onPress: correct,
        }}
      >
        <TextField
          multiline
          title={t('inscription.messageCorrection')}
          placeholder={t('inscription.correctionPlaceholder')}
          value={message}
          onChangeText={setMessage}
        />
      </FormSheet>
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  state: { flexDirection: 'row', marginBottom: 6 },
  buttons: { gap: 10, marginTop: 20 },
  pair: { flexDirection: 'row', gap: 10 },
  half: { flex: 1, paddingHorizontal: 10 },
});
