/*
 * Lets the user collect video clips, choose children, add a caption and hand all of it to the
 * upload queue. The queue lives in a store outside the screen, so a publication can already be
 * running or stopped when the screen opens. The footer follows that store: progress while it
 * sends, resume or discard while something is left, and otherwise the publish button. useFollowed
 * ties the screen to one job, so that success and errors are told here just for the job started or
 * resumed here.
 */
import { useLocalSearchParams } from 'expo-router';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, StyleSheet, Text, TextInput, View } from 'react-native';

import { momentErrorText } from '@/data/momentErrors';
import { fetchMomentSettings, MAX_MOMENT_CHILDREN, type MomentSettings } from '@/data/moments';
import { failed, ok } from '@/data/result';
import { fetchClassOf } from '@/data/students';
import { t } from '@/i18n';
import { inLine } from '@/i18n/leftToRight';
import { getUserId } from '@/session/useAuth';
import { F, ink, T } from '@/theme/tokens';
import {
  Button,
  ClassChildList,
  EmptyState,
  FormScroll,
  LoadStates,
  ScreenHeader,
  showToast,
  SuccessSheet,
  useGoBack,
  useLoad,
  useOneAction,
} from '@/ui';

import { isTooLong } from './clips';
import { ClipPicker } from './parts/ClipPicker';
import { UploadProgress } from './parts/UploadProgress';
import {
  discardMomentUploads,
  enqueueMoments,
  runUploads,
  unsentOf,
  type UploadErrorCode,
  useMomentUpload,
} from './uploadQueue';
import { useClips } from './useClips';

/**
 * Counted as string length, the same way as the counter below the field, so many emoji take two or
 * more. Typing or pasting beyond it is cut off: of 520 characters the first 500 stay.
 */
const LONGEST_CAPTION = 500;

/** Films or picks short videos and sends them to the parents of chosen children. */
export function MomentNewScreen() {
  const { t } = useTranslation();
  const { studentId } = useLocalSearchParams<{ studentId?: string }>();
  // The form is mounted after both answers are in, so it can use the settings and the class as
  // starting values. The class merely decides which one the child list opens with.
  const start = useLoad(
    () => ({
      settings: fetchMomentSettings(true),
      classId: fetchClassOf(studentId),
    }),
    [studentId],
  );
  return (
    <>
      <ScreenHeader title={t('moments.new.title')} />
      <LoadStates
        load={start}
        skeleton={<ActivityIndicator color={T.blue} style={styles.spinner} />}
        isEmpty={({ settings }) => !settings.enabled}
        empty={
          <EmptyState
            icon="videocam-off-outline"
            title={t('moments.disabledTitle')}
            subtitle={t('moments.disabledSub')}
          />
        }
      >
        {({ settings, classId }) => (
          <NewMoment settings={settings} studentId={studentId} classId={classId} />
        )}
      </LoadStates>
    </>
  );
}

/** The publication that was started or taken up here; others are told by the pill over the tabs. */
function useFollowed(settings: MomentSettings) {
  // Null means that no job is followed, so neither toast nor success sheet appears.
  const [jobId, setJobId] = useState<string | null>(null);
  const { error, finished } = useMomentUpload();
  // A finished job counts just when its id is the followed one. With nothing finished the left
  // side is undefined, which is not strictly equal to a null jobId, so the result is null.
  const done = finished?.jobId === jobId ? finished : null;
  useEffect(() => {
    // The sheet over the screen would hide a toast, and tells it itself.
    if (error && jobId && !done) showToast(problemText(error, settings), 'error');
  }, [error, jobId, done, settings]);
  // someGone covers a job that finished although a source file was missing; the success sheet then
  // carries that message in place of the toast.
  return {
    done,
    someGone: done !== null && error === 'SOURCE_MISSING',
    // Read straight from the store, because it is called right after the job was queued, when the
    // values of the current render are still the old ones.
    follow: () => setJobId(useMomentUpload.getState().job?.id ?? null),
    leave: () => setJobId(null),
  };
}

type FormProps = {
  settings: MomentSettings;
  /**
   * Undefined when the screen was opened without a child; then nobody is chosen at the start.
   */
  studentId: string | undefined;
  classId: string | null;
};

function NewMoment({ settings, studentId, classId }: FormProps) {
  const { t } = useTranslation();
  const goBack = useGoBack();
  // Both the first selection and the one that another goes back to.
  const proposed = studentId ? [studentId] : [];
  const clips = useClips(settings);
  const [children, setChildren] = useState(proposed);
  const [caption, setCaption] = useState('');
  const { running: publishing, run } = useOneAction();
  const { done, someGone, follow, leave } = useFollowed(settings);
  // Tells of the whole queue, so a job started elsewhere also brings up the progress here.
  const sending = useMomentUpload(({ running }) => running);
  // While this is above 0 and nothing is sending, resume and discard replace the publish button,
  // so a stopped job has to be dealt with first.
  const left = useMomentUpload(({ job }) => unsentOf(job));

  const list = clips.clips;
  // Exactly the maximum is still allowed; one more disables the button and shows the alert.
  const tooMany = children.length > MAX_MOMENT_CHILDREN;
  const publish = () => {
    // Just the first clip that is too long goes to trim, and nothing is sent. With the second and
    // third too long, this press opens the second, and the next press finds the third once the
    // second is cut.
    const tooLong = list.find((clip) => isTooLong(clip, settings));
    if (tooLong) return clips.trim(tooLong);
    // Run as a single action, so publishing covers the wait before the queue reports that it is
    // sending.
    run('publish', async () => {
      // A caption of nothing but spaces becomes null.
      const started = await enqueueMoments({
        userId: getUserId(),
        studentIds: children,
        caption: caption.trim() || null,
        clips: list.map(({ key, uri, durationMs, trimmed }) => ({ key, uri, durationMs, trimmed })),
      });
      // The queue did not take the job, so the form keeps its clips and no job is followed.
      if (!started) return failed(t('moments.upload.alreadyPending'));
      follow();
      return ok(null);
    });
  };

  // The sent items must be read before discardMomentUploads, which gives up the job they are
  // listed in. With three clips of which one was sent, that one leaves the form and two remain to
  // be published anew.
  const giveUp = () => {
    // What has gone out already would go out again with what is left here.
    const sent = useMomentUpload.getState().job?.items.filter(({ status }) => status === 'sent');
    clips.removeFiles(sent?.map(({ sourceUri }) => sourceUri) ?? []);
    discardMomentUploads();
  };

  // Empties the form for a fresh start. Forgetting the job makes done null, and that is what
  // closes the success sheet.
  const another = () => {
    leave();
    clips.clear();
    setCaption('');
    setChildren(proposed);
  };

  // The clips decide first: 2 clips for 3 children name both numbers, 1 clip for 3 children names
  // the children, and 1 clip for one child or none gets the plain label.
  const label =
    list.length > 1
      ? inLine(
          t('moments.new.publishClips', { count: list.length }),
          t('moments.new.selectedCount', { count: children.length }),
        )
      : children.length > 1
        ? t('moments.new.publishMany', { count: children.length })
        : t('moments.new.publish');
  // Either of the two is enough. It pauses the clip picker, but locks the form just when there are
  // clips in it.
  const busy = sending || publishing !== null;
  return (
    <>
      <FormScroll
        // The next video can be filmed while one is on its way.
        inert={busy && list.length > 0}
        footer={
          sending ? (
            <UploadProgress />
          ) : left > 0 ? (
            <Stopped
              left={left}
              onDiscard={giveUp}
              onResume={() => {
                // Comes before runUploads, so that the resumed job is already the followed one
                // when its errors or its success arrive.
                follow();
                runUploads();
              }}
            />
          ) : (
            list.length > 0 && (
              <Button
                label={label}
                color={T.pink}
                loading={publishing !== null}
                disabled={children.length === 0 || tooMany}
                onPress={publish}
              />
            )
          )
        }
      >
        <ClipPicker clips={clips} settings={settings} paused={busy || done !== null} />
        {list.length > 0 && (
          <>
            <Text accessibilityRole="header" style={styles.section}>
              {t('moments.new.forWho')}
            </Text>
            <Text style={styles.help}>{t('moments.new.forWhoHelp')}</Text>
            <View style={styles.children}>
              <ClassChildList
                multi
                keepAcrossClasses
                selected={children}
                onChange={setChildren}
                initialClassId={classId}
              />
            </View>
            {tooMany && (
              <Text accessibilityRole="alert" style={styles.problem}>
                {t('moments.new.tooMany', { max: MAX_MOMENT_CHILDREN })}
              </Text>
            )}
            <Text style={styles.section}>{t('moments.new.caption')}</Text>
            <TextInput
              accessibilityLabel={t('moments.new.caption')}
              value={caption}
              onChangeText={(text) => setCaption(text.slice(0, LONGEST_CAPTION))}
              placeholder={t('moments.new.captionPh')}
              placeholderTextColor={T.placeholder}
              multiline
              style={styles.caption}
            />
            <Text style={styles.count}>{`${caption.length}/${LONGEST_CAPTION}`}</Text>
          </>
        )}
      </FormScroll>
      <SuccessSheet
        visible={done !== null}
        onClose={goBack}
        title={
          done && done.count > 1
            ? t('moments.new.doneTitleMany', { count: done.count })
            : t('moments.new.doneTitle')
        }
        name={t('moments.new.doneName', { count: done?.children ?? 0 })}
        subtitle={t('moments.new.doneSub', { days: settings.retention_days })}
        actions={[
          { label: t('moments.new.another'), variant: 'secondary', onPress: another },
          { label: t('moments.new.finish'), variant: 'primary', onPress: goBack },
        ]}
      >
        {someGone && <Text style={styles.problem}>{t('moments.upload.sourceMissing')}</Text>}
      </SuccessSheet>
    </>
  );
}

/**
 * left is the number of unsent items; the caller shows this part just when it is above 0.
 */
type StoppedProps = { left: number; onDiscard: () => void; onResume: () => void };

function Stopped({ left, onDiscard, onResume }: StoppedProps) {
  const { t } = useTranslation();
  return (
    <>
      <Text style={styles.left}>{t('moments.upload.pendingLeft', { count: left })}</Text>
      <View style={styles.buttons}>
        <Button
          label={t('moments.upload.discard')}
          color={T.card}
          textColor={T.red}
          onPress={onDiscard}
          style={styles.button}
        />
        <Button label={t('moments.upload.resume')} onPress={onResume} style={styles.button} />
      </View>
    </>
  );
}

/**
 * Stands outside any component, so it uses the imported t and not the one from the hook. Three
 * codes have texts of their own here; the rest go to momentErrorText, together with the settings.
 */
function problemText(code: UploadErrorCode, settings: MomentSettings) {
  if (code === 'OFFLINE') return t('moments.upload.offlineStopped');
  if (code === 'SOURCE_MISSING') return t('moments.upload.sourceMissing');
  if (code === 'COMPRESS_FAILED') return t('moments.new.compressError');
  return momentErrorText(code, settings);
}

/**
 * In section and caption the shared text style is spread first, so that the values after it win;
 * put last, it would bring its own margins and paddings back.
 */
const styles = StyleSheet.create({
  spinner: { padding: 40 },
  section: { ...F.sectionTitle, paddingHorizontal: 0, paddingBottom: 6 },
  help: { marginBottom: 10, fontSize: 14, color: T.secondary },
  // The list brings its own margin.
  children: { marginHorizontal: -16 },
  problem: { marginTop: 10, fontSize: 14, lineHeight: 19, textAlign: 'center', color: ink(T.red) },
  caption: { ...F.textInput, marginHorizontal: 0, minHeight: 88, textAlignVertical: 'top' },
  count: { marginTop: 6, alignSelf: 'flex-end', fontSize: 12, color: ink(T.placeholder) },
  left: { fontSize: 15, fontWeight: '600', textAlign: 'center', color: T.label },
  buttons: { flexDirection: 'row', gap: 10 },
  button: { flex: 1 },
});
