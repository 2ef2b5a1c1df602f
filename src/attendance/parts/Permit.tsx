/*
 * Shows the green verdict, the pair, who authorized the pickup and the button that confirms it.
 * The save state drives the button: a spinner while saving, then a new label and no further press.
 * A problem appears as text above it, and an authorization that is no longer active is also
 * reported to the parent.
 */
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import Animated, { ZoomIn } from 'react-native-reanimated';

import { handOverChild, isNoLongerActive, type VerifiedAuthorization } from '@/data/pickups';
import { caught } from '@/data/result';
import { inLine } from '@/i18n/leftToRight';
import { ink, T } from '@/theme/tokens';
import { Button, FormFooter, Icon, nameOf, useSave } from '@/ui';

import { HandOverPair } from './HandOverPair';
import { NotArrived } from './NotArrived';
import { timeAndDay } from './timeAndDay';

type Props = {
  authorization: VerifiedAuthorization;
  /** Used or revoked since the code was checked. */
  onEnded: () => void;
};

/** A valid code: who may leave with whom, and the one press that hands the child over. */
export function Permit({ authorization, onEnded }: Props) {
  const { t } = useTranslation();
  const { state, problem, save } = useSave({
    title: inLine(t('pickup.scanTitle'), nameOf(authorization.student)),
    message: t('pickup.pickupConfirmed'),
  });
  // The creator may be missing; then the whole sentence is left out, time included.
  const { id, creator, created_at } = authorization;

  // Runs inside save, which supplies idOf and reads the returned answer to set the state and the
  // problem.
  const confirm = () =>
    save(async (idOf) => {
      // The second argument is skipped on purpose: the id from idOf belongs in third place.
      const answer = await caught(handOverChild(id, undefined, idOf()));
      // Called before save has the answer, so the parent may already be replacing this view. The
      // answer is still returned, which lets save finish as after any other failure. On success
      // the test runs too, with whatever the error field then holds.
      if (isNoLongerActive(answer.error)) onEnded();
      return answer;
    });

  // Verdict and footer stand outside the scroll view, so a long pair of cards cannot push the
  // answer or the button off the screen. The icon springs in on mount and does not replay when the
  // save state changes.
  return (
    <>
      <View style={styles.verdict}>
        <Animated.View entering={ZoomIn.springify()}>
          <Icon name="checkmark-circle" size={64} color={T.card} />
        </Animated.View>
        <Text accessibilityRole="alert" maxFontSizeMultiplier={1.4} style={styles.granted}>
          {t('pickup.authorized')}
        </Text>
      </View>
      <ScrollView contentContainerStyle={styles.content}>
        <HandOverPair authorization={authorization} />
        {creator && (
          <Text style={styles.creator}>
            {`${t('pickup.authorizedBy')} `}
            <Text style={styles.name}>{nameOf(creator)}</Text>
            {` ${t('pickup.atTime', { time: timeAndDay(created_at) })}`}
          </Text>
        )}
      </ScrollView>
      <FormFooter>
        <NotArrived studentId={authorization.student_id} />
        {problem && (
          <Text accessibilityLiveRegion="polite" style={styles.problem}>
            {problem}
          </Text>
        )}
        <Button
          icon="checkmark"
          color={T.green}
          label={t(state === 'saved' ? 'pickup.pickupConfirmed' : 'pickup.confirmPickup')}
          loading={state === 'saving'}
          disabled={state === 'saved'}
          onPress={confirm}
          style={styles.confirm}
        />
      </FormFooter>
    </>
  );
}

const styles = StyleSheet.create({
  verdict: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 12,
    padding: 14,
    backgroundColor: T.green,
  },
  granted: { flexShrink: 1, fontSize: 26, fontWeight: '800', color: T.label },
  content: { gap: 16, padding: 16 },
  creator: { fontSize: 15, lineHeight: 22, textAlign: 'center', color: T.secondary },
  name: { fontWeight: '600', color: T.label },
  problem: { fontSize: 15, lineHeight: 21, textAlign: 'center', color: ink(T.red) },
  confirm: { minHeight: 64 },
});
