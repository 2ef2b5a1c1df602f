/*
 * Plays a list of Moments full screen, one at a time, with header, actions, swipes and sheets
 * around the video. The story works on its own copy of the list and an index into it; each change
 * made there is also reported to the caller through callbacks. Moving on goes through one function
 * that decides what happens after the last. Video addresses are fetched for a whole day at once
 * and withheld until the answer fits the present question. A failed video is tried again by
 * raising a counter that renews both the request and the player.
 */
import { StatusBar } from 'expo-status-bar';
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import Animated, { useSharedValue } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { failed, ok } from '@/data/result';
import { shareFile } from '@/device/share';
import type { ClipControls } from '@/device/VideoClip';
import { withSystemUi } from '@/session/appLock';
import { T } from '@/theme/tokens';
import { ConfirmSheet, Layer, LayerNotice, useNotice, useOneAction, useOpened } from '@/ui';

import { deleteMoment, fetchMomentLinks, markMomentsViewed, type Moment } from '@/data/moments';

import { momentNames } from './momentNames';
import { SeenBySheet } from './parts/SeenBySheet';
import { StoryActions } from './parts/StoryActions';
import { StoryEnd } from './parts/StoryEnd';
import { type StoryChild, StoryHeader } from './parts/StoryHeader';
import { StoryVideo } from './parts/StoryVideo';
import { useSwipe } from './parts/useSwipe';
import { localCopy, saveMoments } from './saveMoments';
import { dayAround, placeAfterDeletion } from './storyPath';

type Props = {
  visible: boolean;
  /** In playing order. Those of one day stand together. */
  items: readonly Moment[];
  startId?: string | null;
  /** After the last one: "unseen" says that all was seen, "browse" closes. */
  mode: 'unseen' | 'browse';
  onClose: () => void;
  /**
   * This and the next two let the caller keep its own list in step, since the story changes only
   * its copy.
   */
  onSeen?: (id: string) => void;
  onSavedChange?: (id: string, saved: boolean) => void;
  onDeleted?: (id: string) => void;
  onSeeAll?: () => void;
  onOpenProfile?: () => void;
} & Partial<StoryChild>;

/** Plays Moments one after the other over the whole screen. */
export default function MomentViewer(props: Props) {
  // Unmounting when hidden drops the index, the copied list and any open sheet. The key does the
  // same when another startId is given, as those states are read from the props only on mounting.
  return props.visible ? <Story key={props.startId} {...props} /> : null;
}

/** Without a child of its own the story tells of each Moment for whom it was made. */
function everybodyOf(moment: Moment | undefined): StoryChild {
  const childName = moment ? momentNames(moment) : '';
  return { childName, childInitials: childName.charAt(0).toUpperCase(), childColor: T.pink };
}

/** One choice for the whole app, until it is closed: the first story is silent. */
let silent = true;

/**
 * The addresses of a whole day's videos, asked for together; null while they are awaited, also by
 * another attempt: the old ones may have run out.
 */
function useVideoAddress(day: readonly Moment[], id: string | undefined, attempt: number) {
  const [links, setLinks] = useState<Awaited<ReturnType<typeof fetchMomentLinks>>['data']>({});
  const [answered, setAnswered] = useState('');
  // A string compares by content. The day is sliced anew at each render, and as a dependency the
  // array itself would cause a request every time.
  const ids = day.map((moment) => moment.id).join();
  // Names the question: "a,b 0" becomes "a,b 1" on another try, and "b 0" once "a" is deleted.
  const asked = `${ids} ${attempt}`;
  // When the question changes before the answer is in, the cleanup makes the late answer go
  // unheard.
  useEffect(() => {
    let wanted = true;
    fetchMomentLinks(ids.split(',')).then(({ data }) => {
      if (!wanted) return;
      // Added to what is known, so thumbnails of days already visited are there at once on the way
      // back. Without data the spread adds nothing.
      setLinks((now) => ({ ...now, ...data }));
      setAnswered(asked);
    });
    return () => {
      wanted = false;
    };
  }, [ids, asked]);
  const { videoUrl = null, thumbUrl = null } = (id && links?.[id]) || {};
  // Worked out while rendering, not in the effect: in the very render that raises attempt, the old
  // address is already held back and the player does not start on it.
  const known = answered === asked;
  // The thumbnail may show while the video's address is awaited. Missing is true only after an
  // answer, so waiting is not taken for a failure.
  return { videoUrl: known ? videoUrl : null, thumbUrl, missing: known && !videoUrl };
}

function Story({
  items,
  startId,
  mode,
  onClose,
  onSeen,
  onSavedChange,
  onDeleted,
  onSeeAll,
  onOpenProfile,
  ...child
}: Props) {
  const { t } = useTranslation();
  const shown = useOpened(true);
  const video = useRef<ClipControls>(null);
  const progress = useSharedValue(0);
  const { top } = useSafeAreaInsets();
  const { notice, tell } = useNotice();
  // The caller's list may change while the story plays.
  const [moments, setMoments] = useState(items);
  // An absent or unknown startId gives -1, which is raised to 0: the story starts at the first.
  const [index, setIndex] = useState(() =>
    Math.max(
      0,
      items.findIndex(({ id }) => id === startId),
    ),
  );
  const [ended, setEnded] = useState(false);
  const [attempt, setAttempt] = useState(0);
  const [muted, setMuted] = useState(silent);
  const [holding, setHolding] = useState(false);
  const [sheet, setSheet] = useState<'delete' | 'viewers' | null>(null);
  const options: Parameters<typeof useOneAction>[0] = {
    tell: (problem) => problem !== null && tell(problem, false),
    wording: 'moments.err.',
  };
  // A second, separate runner below serves the deletion, so a save under way does not hold it up.
  const { running, run } = useOneAction(options);
  // A video can take long to be saved.
  const deleting = useOneAction(options);

  // Undefined once the list is empty, which the rendering below has to allow for.
  const moment = moments[index];
  const whose = child.childName === undefined ? everybodyOf(moment) : (child as StoryChild);
  // The range includes from and excludes to. With two Moments on one day and one on the next,
  // index 1 gives 0 and 2: the header shows place 1 of length 2, and moments[2] opens the next
  // day.
  const day = dayAround(moments, index);
  const ofDay = moments.slice(day.from, day.to);
  const address = useVideoAddress(ofDay, moment?.id, attempt);

  const nothingLeft = moments.length === 0;
  // Holds the newest onClose, so that the effect below can depend on nothingLeft alone. Were
  // onClose a dependency, each new function from the caller would close the emptied story again.
  const leave = useRef(onClose);
  useEffect(() => {
    leave.current = onClose;
  });
  useEffect(() => {
    if (nothingLeft) leave.current();
  }, [nothingLeft]);

  // Any place at or beyond the length means "after the last", so both the next Moment and the next
  // day can be asked for without checking first.
  const goTo = (place: number) => {
    if (place < moments.length) setIndex(place);
    else if (mode === 'unseen') setEnded(true);
    else onClose();
  };
  // Past position 1.5 the Moment starts over, before that the one before it is shown. The first
  // has none before it and starts over in either case.
  const previous = () => {
    if (index === 0 || (video.current?.position() ?? 0) > 1.5) video.current?.restart();
    else setIndex(index - 1);
  };
  const { panHandlers, dragged } = useSwipe(onClose, () => goTo(day.to));

  // Works from the latest list, because a save may finish after the story has moved on or the list
  // has changed.
  const change = (id: string, changes: Partial<Moment>) =>
    setMoments((now) => now.map((one) => (one.id === id ? { ...one, ...changes } : one)));

  function markSeen({ id, seen }: Moment) {
    // A player can report ready more than once, also after a pause or a retry. The flag set below
    // stops the second report.
    if (seen) return;
    change(id, { seen: true });
    // Not awaited, and a failure is passed over: the video goes on and the Moment stays seen in
    // this story.
    markMomentsViewed([id]).catch(() => {});
    onSeen?.(id);
  }

  // The id is taken at the press, so the mark lands on the right Moment even if another is playing
  // by the end. From saveMoments, null means that permission is lacking and an empty list that
  // nothing could be saved.
  const save = ({ id }: Moment) =>
    run('save', async () => {
      const saved = await saveMoments([id]);
      if (saved === null) return failed(t('moments.viewer.permission'));
      if (saved.length === 0) return failed(t('moments.viewer.saveError'));
      change(id, { saved: true });
      onSavedChange?.(id, true);
      tell(t('moments.viewer.saved'), true);
      return ok(null);
    });

  // Without a local copy the share sheet is not opened. An error thrown by it turns into false, so
  // both end in the same message.
  const share = ({ id }: Moment) =>
    run('share', async () => {
      const file = await localCopy(id);
      const title = t('moments.viewer.share');
      const shared =
        file !== null &&
        (await withSystemUi(() => shareFile(file, title, 'video/mp4')).catch(() => false));
      return shared ? ok(null) : failed(t('moments.viewer.shareError'));
    });

  const remove = ({ id }: Moment) =>
    deleting.run('delete', async () => {
      const { error } = await deleteMoment(id);
      // Closed before the error is looked at, so that a refusal is told over the story and not
      // behind the question.
      setSheet(null);
      if (error !== null) return failed(error);
      // The new place is worked out from the list that still holds the deleted one, so it belongs
      // to the same render as the filter below. The lower bound keeps the index valid when the
      // last one goes; the emptied list then closes the story.
      setIndex(Math.max(0, placeAfterDeletion(moments, index)));
      setMoments((now) => now.filter((one) => one.id !== id));
      onDeleted?.(id);
      tell(t('moments.viewer.deleted'), true);
      return ok(null);
    });

  // Sharing pauses the video as the system's sheet lies over it; saving does not, so the story can
  // go on meanwhile.
  const paused = holding || sheet !== null || running === 'share' || ended;
  // The key of the video holds id and attempt, so the next Moment and another try each get a fresh
  // player, while marks such as seen or saved leave it running. Progress is a shared value written
  // on one side and read on the other, without a render for each step.
  return (
    <Layer
      animationType="fade"
      aria-label={t('moments.title')}
      visible={shown}
      onRequestClose={onClose}
    >
      <StatusBar style="light" />
      <View style={styles.screen}>
        {ended && <StoryEnd {...{ ...whose, onClose, onOpenProfile, onSeeAll }} />}
        {!ended && moment && (
          <Animated.View {...panHandlers} style={[styles.stage, dragged]}>
            <StoryVideo
              key={`${moment.id} ${attempt}`}
              ref={video}
              moment={moment}
              {...address}
              playing={!paused}
              muted={muted}
              progress={progress}
              onReady={() => markSeen(moment)}
              onEnd={() => goTo(index + 1)}
              onPrevious={previous}
              onNext={() => goTo(index + 1)}
              onHold={setHolding}
              onRetry={() => setAttempt((now) => now + 1)}
            />
            <StoryHeader
              {...whose}
              moment={moment}
              place={index - day.from}
              length={ofDay.length}
              progress={progress}
              nextDay={moments[day.to]?.ready_at}
              muted={muted}
              onMute={() => {
                // Kept in both places: the module's variable is where the next story starts from,
                // the state redraws this one.
                silent = !muted;
                setMuted(silent);
              }}
              onNextDay={() => goTo(day.to)}
              onFullScreen={() => void withSystemUi(async () => video.current?.enterFullScreen())}
              onOpenProfile={onOpenProfile}
              onClose={onClose}
            />
            <StoryActions
              moment={moment}
              running={running}
              onSave={() => save(moment)}
              onShare={() => share(moment)}
              onSeenBy={() => setSheet('viewers')}
              onDelete={() => setSheet('delete')}
            />
          </Animated.View>
        )}
        <LayerNotice notice={notice} top={top + 96} />
      </View>
      {moment && (
        <>
          <SeenBySheet
            visible={sheet === 'viewers'}
            onClose={() => setSheet(null)}
            momentId={moment.id}
          />
          <ConfirmSheet
            visible={sheet === 'delete'}
            onClose={() => setSheet(null)}
            title={t('moments.viewer.deleteTitle')}
            message={t('moments.viewer.deleteMsg')}
            confirmLabel={t('moments.viewer.delete')}
            cancelLabel={t('common.cancel')}
            loading={deleting.running !== null}
            onConfirm={() => remove(moment)}
          />
        </>
      )}
    </Layer>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: '#000' },
  stage: { flex: 1, overflow: 'hidden' },
});
