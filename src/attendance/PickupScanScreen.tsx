/*
 * Takes a code from the camera or the keyboard, has it checked, and shows a permit, a refusal or
 * an error with a retry. Both ways of entry end in `verify`, and the stored answer then takes the
 * place of the entry. `taken` locks out further codes from the first report until `again` clears
 * it, so a new check must always pass through `again`.
 */
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { loadErrorText } from '@/data/errors';
import { type TokenCheck, verifyToken } from '@/data/pickups';
import { caught, type Result } from '@/data/result';
import { canScanCodes } from '@/device/codeScanner';
import { T } from '@/theme/tokens';
import { Button, ErrorRetry, ScreenHeader, skipSecondTap, useBackStep, useOpen } from '@/ui';

import { CodeCamera } from './parts/CodeCamera';
import { CodeEntry } from './parts/CodeEntry';
import { Permit } from './parts/Permit';
import { Refusal } from './parts/Refusal';
import { timeAndDay } from './parts/timeAndDay';

/**
 * `already_used` is absent because its text also needs a time; `Outcome` treats it before looking
 * here.
 */
const REFUSALS = {
  revoked: 'pickup.errorRevoked',
  expired: 'pickup.errorExpired',
  not_found: 'pickup.errorInvalid',
} as const;

/** At the door: the code that a person shows, whom it lets leave, and the hand-over. */
export function PickupScanScreen() {
  const { t } = useTranslation();
  const [typing, setTyping] = useState(!canScanCodes);
  const [checking, setChecking] = useState(false);
  // The code is kept beside its answer so that the same one can be checked again.
  const [checked, setChecked] = useState<{ code: string; answer: Result<TokenCheck> }>();
  // The camera reports a code again and again.
  const taken = useRef(false);

  async function verify(code: string) {
    if (taken.current) return;
    // A ref, since a second report can come before the next render and would still see the old
    // state. It stays set after the answer, so the camera cannot replace an outcome on show.
    taken.current = true;
    setChecking(true);
    const answer = await caught(verifyToken(code.trim()));
    // The button that hands a child over must not come up under a tapping finger.
    skipSecondTap();
    setChecking(false);
    setChecked({ code, answer });
  }

  function again() {
    taken.current = false;
    setChecked(undefined);
  }

  const toCamera = typing && canScanCodes ? () => setTyping(false) : undefined;
  // After a failed check, back returns to the entry; after a real answer there is no such step.
  // While typing, it leads to the camera if there is one.
  const back = checked ? (checked.answer.error === null ? undefined : again) : toCamera;
  useBackStep(back);

  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('pickup.scanTitle')} onBack={back} />
      {checked ? (
        <Outcome
          answer={checked.answer}
          onCheckAgain={() => {
            // Must come first: with `taken` still set, `verify` would return at once.
            again();
            verify(checked.code);
          }}
          onNext={() => {
            // Goes back to the camera where there is one, even if the refused code was typed.
            again();
            setTyping(!canScanCodes);
          }}
        />
      ) : typing ? (
        <CodeEntry checking={checking} onVerify={verify} />
      ) : (
        <CodeCamera checking={checking} onCode={verify} onType={() => setTyping(true)} />
      )}
    </View>
  );
}

type OutcomeProps = {
  answer: Result<TokenCheck>;
  onCheckAgain: () => void;
  /** For the next code. */
  onNext: () => void;
};

function Outcome({ answer: { data, error }, onCheckAgain, onNext }: OutcomeProps) {
  const { t } = useTranslation();
  const openScreen = useOpen();
  // No answer is not a refusal, so it offers a retry.
  if (error !== null) return <ErrorRetry message={loadErrorText(error)} onRetry={onCheckAgain} />;
  if (data.valid) return <Permit authorization={data.authorization} onEnded={onCheckAgain} />;
  const reason =
    data.error === 'already_used'
      ? t('pickup.errorUsed', { time: data.used_at ? timeAndDay(data.used_at) : '' })
      : t(REFUSALS[data.error]);
  return (
    <Refusal reason={reason}>
      <Button
        label={t('pickup.scanAnother')}
        color={T.card}
        textColor={T.red}
        onPress={onNext}
        style={styles.button}
      />
      <Button
        label={t('pickup.manualRetrait')}
        color="transparent"
        onPress={() => {
          // Clears the refusal first, so that this screen is ready for a new code on return.
          onNext();
          openScreen('/pickup-manual');
        }}
      />
    </Refusal>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  button: { minHeight: 60 },
});
