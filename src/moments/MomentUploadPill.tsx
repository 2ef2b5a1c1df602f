/*
 * Shows the state of the Moment upload in a small floating pill, read from the shared upload
 * store. One of four things is drawn: a running upload with its progress, one waiting for the
 * network, a short word of success, or a stopped one with buttons to resume or discard. With none
 * of these to tell, nothing is drawn. The pill sends nothing itself; it calls the queue's
 * functions and follows the store.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { leftToRight } from '@/i18n/leftToRight';
import { ink, S, T } from '@/theme/tokens';
import { AnimatedPress, ConfirmSheet, Icon, type IconName } from '@/ui';

import { discardMomentUploads, runUploads, unsentOf, useMomentUpload } from './uploadQueue';

const DONE_MS = 3000;

/** The number of Moments just sent, for a short while. */
function useJustSent() {
  const finished = useMomentUpload((state) => state.finished);
  // Starting from the present value keeps a result from before this was mounted from being told as
  // news.
  const [told, setTold] = useState(finished);
  useEffect(() => {
    if (!finished) return;
    // After DONE_MS the result counts as told and the hook gives 0 again. A newer result within
    // that time clears this timer and gets its full three seconds.
    const timer = setTimeout(() => setTold(finished), DONE_MS);
    return () => clearTimeout(timer);
  }, [finished]);
  // Compared by reference, not by count: sending 2 Moments twice is told twice if each run leaves
  // a new object.
  return finished && finished !== told ? finished.count : 0;
}

/** Tells over the tabs how the upload goes, and takes up or gives up one that has stopped. */
export function MomentUploadPill({ bottom }: { bottom: number }) {
  const { t } = useTranslation();
  const { job, running, offline, index, total, fraction } = useMomentUpload();
  const [asking, setAsking] = useState(false);
  const sent = useJustSent();
  const left = unsentOf(job);

  // Asked before the number left, because a running upload has unsent Moments too and would
  // otherwise be shown as stopped.
  if (running) {
    // With index 1, total 3 and fraction 0.42 this gives "2/3" and "42 %". For a single Moment the
    // first part is false and is filtered out before joining. Each part goes through leftToRight
    // on its own, apart from the translated words.
    const progress = [total > 1 && `${index + 1}/${total}`, `${Math.round(fraction * 100)} %`];
    return offline ? (
      <Pill
        bottom={bottom}
        icon="cloud-offline-outline"
        color={T.orange}
        text={t('moments.upload.waitingNetwork')}
      />
    ) : (
      <Pill
        bottom={bottom}
        icon="cloud-upload-outline"
        color={T.blue}
        text={[
          t('moments.upload.pillSending'),
          ...progress.filter((part) => part !== false).map(leftToRight),
        ].join(' · ')}
      />
    );
  }
  // Nothing runs and nothing waits: either the word of success or, once its time is over, false,
  // which React draws as nothing.
  if (left === 0) {
    return (
      sent > 0 && (
        <Pill
          bottom={bottom}
          icon="checkmark-circle"
          color={T.green}
          text={t('moments.new.doneTitleMany', { count: sent })}
        />
      )
    );
  }
  // From here on the upload has stopped with Moments unsent. The outer view is "box-none", so
  // touches beside the pill reach the screen below while its two buttons still work.
  const text = t('moments.upload.pendingLeft', { count: left });
  const resume = t('moments.upload.resume');
  return (
    <>
      <View pointerEvents="box-none" style={[styles.place, { bottom }]}>
        <View style={styles.pill}>
          <AnimatedPress
            accessibilityRole="button"
            accessibilityLabel={`${text} · ${resume}`}
            onPress={runUploads}
            style={styles.resume}
          >
            <Icon name="alert-circle" size={18} color={T.red} />
            <Text numberOfLines={2} style={styles.text}>
              {text}
            </Text>
            <Text style={styles.action}>{resume}</Text>
          </AnimatedPress>
          <AnimatedPress
            accessibilityRole="button"
            accessibilityLabel={t('moments.upload.discard')}
            hitSlop={10}
            onPress={() => setAsking(true)}
          >
            <Icon name="close" size={20} color={T.placeholder} />
          </AnimatedPress>
        </View>
      </View>
      <ConfirmSheet
        visible={asking}
        onClose={() => setAsking(false)}
        title={t('moments.upload.discard')}
        message={t('moments.upload.discardConfirm', { count: left })}
        confirmLabel={t('moments.upload.discard')}
        onConfirm={() => {
          // Must be reset here: once nothing is left the sheet goes, but this component and its
          // state stay. Left true, it would open the question again at the next stopped upload.
          setAsking(false);
          discardMomentUploads();
        }}
      />
    </>
  );
}

type PillProps = { bottom: number; icon: IconName; color: string; text: string };

/**
 * For the states that only inform: it takes no touches at all, so whatever lies under it can still
 * be pressed. The inner view is read out as one element with the full text.
 */
const Pill = ({ bottom, icon, color, text }: PillProps) => (
  <View pointerEvents="none" style={[styles.place, { bottom }]}>
    <View accessible accessibilityLabel={text} style={styles.pill}>
      <Icon name={icon} size={18} color={color} />
      <Text numberOfLines={2} style={styles.text}>
        {text}
      </Text>
    </View>
  </View>
);

/**
 * The row to resume is 34 high and the padding adds 3 above and below, which matches the minHeight
 * of 40, so the pill keeps its height when it changes from one kind to the other.
 */
const styles = StyleSheet.create({
  place: { position: 'absolute', start: 16, end: 16, alignItems: 'center' },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    maxWidth: 420,
    minHeight: 40,
    paddingVertical: 3,
    paddingHorizontal: 14,
    borderRadius: 20,
    borderWidth: S.separator,
    borderColor: T.separator,
    backgroundColor: T.card,
    boxShadow: '0 4px 16px rgba(0,0,0,0.12)',
  },
  resume: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: 8, height: 34 },
  text: { flexShrink: 1, fontSize: 13, fontVariant: ['tabular-nums'], color: T.label },
  action: { fontSize: 13, fontWeight: '700', color: ink(T.blue) },
});
