/*
 * Guides the handing over of a child to a person who identifies with a card. The declared data is
 * shown for comparison, a proof photo may be taken, and a confirmation sheet starts the hand-over.
 * The photo is uploaded first because its result goes into the hand-over call. Failures of photos
 * and of the hand-over share one problem text in the footer, while an authorisation that has ended
 * replaces the whole screen with a refusal.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import {
  type ActiveAuthorization,
  handOverChild,
  isNoLongerActive,
  uploadPickupPhoto,
} from '@/data/pickups';
import { caught } from '@/data/result';
import { inLine } from '@/i18n/leftToRight';
import { ink, R, T } from '@/theme/tokens';
import {
  Button,
  ConfirmSheet,
  Field,
  FormScroll,
  nameOf,
  Problem,
  useOneAction,
  usePhotos,
} from '@/ui';

import { HandOverPair } from './HandOverPair';
import { NotArrived } from './NotArrived';
import { PhotoBox } from './PhotoBox';
import { Refusal } from './Refusal';
import { timeAndDay } from './timeAndDay';

type Props = { authorization: ActiveAuthorization; onClose: () => void };

/** The person shows an identity card, which is compared with what the parent declared. */
export function CardCheck({ authorization, onClose }: Props) {
  const { t } = useTranslation();
  const { id, school_id, student, authorized_name, cin, created_at } = authorization;
  const child = nameOf(student);
  const [asking, setAsking] = useState(false);
  const [problem, setProblem] = useState<string | null>(null);
  // Is never set back: once the authorisation has ended, the refusal with its back button is all
  // this screen shows.
  const [ended, setEnded] = useState(false);
  // The title names the child as well.
  const { running, run } = useOneAction({
    tell: setProblem,
    title: inLine(t('pickup.manualTitle'), child),
  });
  // While true, the form is inert and the sheet shows its loading state and ignores attempts to
  // close it.
  const busy = running !== null;
  // Holds at most one photo and reports its problems to the same footer text as the hand-over.
  const proof = usePhotos(1, setProblem);

  const handOver = () =>
    run(
      'hand over',
      async (idOf) => {
        // Must finish before the hand-over, which takes the first uploaded item as an argument.
        const photo = await proof.upload((base64) =>
          uploadPickupPhoto(base64, authorized_name, child, school_id),
        );
        // A failed upload is passed on as the outcome and the child is not handed over. Without a
        // picture in the uploaded data, data[0] is undefined and the call goes ahead without a
        // photo.
        const { error } =
          photo.error === null ? await caught(handOverChild(id, photo.data[0], idOf())) : photo;
        // Closes the sheet after success and failure alike, because the problem text sits in the
        // footer underneath it.
        setAsking(false);
        // Trying again would be pointless here, so the form gives way to the refusal.
        if (isNoLongerActive(error)) setEnded(true);
        return { error };
      },
      { success: t('pickup.pickupConfirmed'), done: onClose },
    );

  // Stands after all the hooks, since React needs the same hooks to run on each render.
  if (ended) {
    return (
      <Refusal reason={t('pickup.noLongerActive')}>
        <Button label={t('common.back')} color={T.card} textColor={T.red} onPress={onClose} />
      </Refusal>
    );
  }
  return (
    <FormScroll
      inert={busy}
      footer={
        <>
          <NotArrived studentId={authorization.student_id} />
          <Problem text={problem} />
          <Button
            icon="checkmark"
            color={T.green}
            label={t('pickup.confirmPickup')}
            disabled={proof.reading}
            onPress={() => setAsking(true)}
            style={styles.confirm}
          />
        </>
      }
    >
      <View style={styles.content}>
        <HandOverPair authorization={authorization} />
        <View style={styles.card}>
          <Text style={styles.line}>{t('pickup.cinLabel')}</Text>
          <Text selectable maxFontSizeMultiplier={1.3} style={styles.number}>
            {cin || '—'}
          </Text>
          <Text style={styles.line}>{t('pickup.createdAt', { time: timeAndDay(created_at) })}</Text>
        </View>
      </View>
      <Field title={t('pickup.proofPhoto')}>
        <PhotoBox photos={proof} source="camera" label={t('pickup.takeProofPhoto')} />
      </Field>
      {proof.list.length > 0 && (
        <View style={styles.photoActions}>
          <Button
            label={t('pickup.retakePhoto')}
            color="transparent"
            textColor={T.blue}
            onPress={() => proof.pick('camera')}
          />
          <Button
            label={t('journal.retirerPhoto')}
            color="transparent"
            textColor={T.red}
            onPress={() => proof.remove(0)}
          />
        </View>
      )}
      <ConfirmSheet
        visible={asking}
        // It covers the screen until the backend has answered.
        onClose={() => !busy && setAsking(false)}
        title={t('pickup.confirmPickup')}
        message={t('pickup.confirmManualMsg', { student: child, person: authorized_name })}
        confirmLabel={t('pickup.confirmPickup')}
        confirmColor={T.green}
        loading={busy}
        onConfirm={handOver}
      />
    </FormScroll>
  );
}

/**
 * The number is set large for reading against the card in hand, and its font scaling is capped at
 * 1.3 in the Text above.
 */
const styles = StyleSheet.create({
  content: { gap: 16, paddingTop: 16 },
  card: {
    alignItems: 'center',
    gap: 4,
    padding: 14,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  line: { fontSize: 14, color: ink(T.placeholder) },
  number: { fontSize: 32, fontWeight: '800', letterSpacing: 2, color: T.label },
  photoActions: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center' },
  confirm: { minHeight: 64 },
});
