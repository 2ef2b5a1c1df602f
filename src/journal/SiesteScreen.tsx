/*
 * Runs the nap board of one class, where naps are started and ended for one child or for all. The
 * route may name a child, whose class then opens first; the picker can change it. For the open
 * class the screen loads the children, who is there and the naps, and the board sorts the children
 * into three sections. What a child's status is and where its row stands are kept apart: the
 * counters follow a change at once, while the row moves only after a pause in which nothing was
 * pressed.
 */
import { useLocalSearchParams } from 'expo-router';
import { useCallback, useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import Animated from 'react-native-reanimated';

import { fetchWhoIsThere, type WhoIsThere, whoIsHere } from '@/data/attendance';
import { localDay } from '@/data/day';
import { ok, type Result } from '@/data/result';
import { fetchClassOf, fetchStudentsByClass, type Student } from '@/data/students';
import { getSchoolId } from '@/session/useAuth';
import { CHILD_COLORS, ink, R, T } from '@/theme/tokens';
import {
  AnimatedPress,
  EmptyState,
  LevelClassPicker,
  LoadScroll,
  LoadStates,
  ScreenHeader,
  shieldFinger,
  SkeletonBox,
  skipSecondTap,
  useLoad,
  useMyClasses,
  useNow,
  useOneAction,
  usePress,
  withRest,
} from '@/ui';

import { napBoard, type NapPlace, type NapStatus } from './napBoard';
import { MOVING, NapRow, NEXT_ROW } from './parts/NapRow';
import { useNaps } from './useNaps';

/**
 * Counters, sections and skeleton all follow this order. The const assertion keeps the translation
 * keys literal, and satisfies checks each status against NapStatus.
 */
const SECTIONS = [
  {
    status: 'sleeping',
    counter: 'journal.endormis',
    title: 'journal.enTrainDeDormir',
    color: T.indigo,
  },
  { status: 'awake', counter: 'journal.eveilles', title: 'journal.eveilles', color: T.g },
  {
    status: 'done',
    counter: 'journal.terminees',
    title: 'journal.siestesTerminees',
    color: T.green,
  },
] as const satisfies { status: NapStatus; [part: string]: string }[];

/** The answers about a nap are there at once. Sooner, a press may still be meant for the next child's button. */
const SEEN_MS = 600;

/**
 * Takes the place of the request for children when no class is open, so the load still ends with
 * an empty list instead of waiting forever.
 */
const none = async <Row,>() => ok<Row[]>([]);
const NOBODY: WhoIsThere = { arrivedIds: [], leftIds: [], absentIds: [] };

/** Who sleeps, who is awake and whose nap is over, class by class. */
export function SiesteScreen() {
  const { t } = useTranslation();
  const { studentId } = useLocalSearchParams<{ studentId?: string }>();
  const today = useNow(localDay);
  // Undefined until someone uses the picker, which lets the class of the child in the route decide
  // until then.
  const [chosen, setChosen] = useState<string>();
  const classes = useMyClasses();
  // Its answer only sets the class that opens first; a later pick wins over it.
  const first = useLoad(() => fetchClassOf(studentId), [studentId]);
  // The classes are held back until the child's class has been answered. Shown sooner, the board
  // would open on the first class and then jump to another. The test is for undefined alone, so
  // any other answer lets the screen go on.
  const shown = first.data === undefined ? undefined : classes.data;
  const all = shown ?? [];
  // The picked class comes first, then the child's, then the first in the list. An id that is not
  // among the classes also falls back to the first, and without classes open is undefined.
  const open = (all.find(({ id }) => id === (chosen ?? first.data)) ?? all[0])?.id;
  // Both parts depend on the open class, so children and attendance change together and are never
  // those of two classes.
  const children = useLoad(
    () => ({
      students: open ? fetchStudentsByClass(getSchoolId(), open) : none<Student>(),
      there: open ? fetchWhoIsThere(getSchoolId(), today, open) : Promise.resolve(ok(NOBODY)),
    }),
    [open, today],
  );
  // Asks again for attendance only and needs an open class. The answer goes back to the caller
  // too, which can act on it without waiting for the next render.
  async function lookAgain() {
    const answer = await fetchWhoIsThere(getSchoolId(), today, open!);
    // Replaces just the attendance and keeps the children. On a failure the earlier attendance
    // stays on screen.
    if (answer.data) children.update((before) => ({ ...before, there: answer.data }));
    return answer;
  }
  const naps = useNaps(open, today, children);

  // Joins the children with the naps, so a refresh covers both.
  const board = withRest(children, naps.load);
  // Three load states are nested, so the picker stays usable while the board of another class
  // loads. The outer one takes its refresh from the board, not from the classes.
  return (
    <>
      <ScreenHeader title={t('journal.sieste')} />
      <LoadScroll
        load={{
          ...withRest(classes, first),
          data: shown,
          error: classes.error ?? first.error,
          refreshing: board.refreshing,
          refresh: board.refresh,
        }}
        skeleton={<Bones picker />}
        contentContainerStyle={styles.content}
      >
        {() => (
          <>
            <LevelClassPicker
              classes={all}
              selectedClassId={open}
              onSelect={setChosen}
              variant="journal"
            />
            <LoadStates load={board} skeleton={<Bones />}>
              {({ students, there }) => (
                <LoadStates load={naps.load} skeleton={<Bones />}>
                  {() => <Board {...{ students, there, lookAgain, naps }} />}
                </LoadStates>
              )}
            </LoadStates>
          </>
        )}
      </LoadScroll>
    </>
  );
}

type BoardProps = {
  students: readonly Student[];
  there: WhoIsThere;
  /** A colleague may have let a child go home since. */
  lookAgain: () => Promise<Result<WhoIsThere>>;
  /**
   * The whole result of useNaps, so the board writes through the same hook that supplied its naps.
   */
  naps: ReturnType<typeof useNaps>;
};

/**
 * Works with two views of the same naps: board has the present status of each child, sections the
 * place where its row still stands. Counters, headings and the buttons for all use the first, the
 * rows are laid out by the second.
 */
function Board({ students, there, lookAgain, naps }: BoardProps) {
  const { shown = [], writing, start, end } = naps;
  const { t } = useTranslation();
  /** The nap that is asked about. */
  const [waking, setWaking] = useState<string>();
  // Covers starting for all: while the action runs, its button is disabled.
  const { running, run } = useOneAction();
  const board = napBoard(students, shown);
  /** They keep their rows, but nobody expects them to sleep. */
  const awayIds = [...there.absentIds, ...there.leftIds];
  const askAbout = useCallback((napId: string) => {
    // The answers come up where this button or the next child's was.
    shieldFinger(undefined, NEXT_ROW, SEEN_MS);
    // There is one id for the whole board, so asking about a second nap closes the question about
    // the first.
    setWaking(napId);
  }, []);
  const sections = useSections(board);
  const places = (status: NapStatus) => board.filter((place) => place.status === status);

  // An absent or departed child counts only if it has a nap. With five awake children, one of them
  // absent without a nap, the counter says 4 although five rows stand below.
  const counted = (status: NapStatus) =>
    places(status).filter(({ child, nap }) => nap || !awayIds.includes(child.id));

  const awake = places('awake').map(({ child }) => child);
  // Attendance is fetched anew before anything is written, and the fresh answer decides who gets a
  // nap. If four children are awake and one has just been picked up, three naps start.
  const startAll = () =>
    run('start all', lookAgain, { done: (now) => start(whoIsHere(awake, now)) });
  // Each nap ended this way gets the same quality; a single row can be given its own.
  const endAll = () =>
    end(
      // A start that is not yet written has no row to complete.
      places('sleeping').flatMap(({ child, nap }) =>
        nap && !writing.has(child.id) ? [{ child, nap }] : [],
      ),
      'paisible',
    );

  return (
    <>
      <View style={styles.counters}>
        {SECTIONS.map(({ status, counter, color }) => (
          <View key={status} style={styles.counter}>
            <Text style={[styles.number, { color: ink(color) }]}>{counted(status).length}</Text>
            <Text numberOfLines={1} style={styles.counterLabel}>
              {t(counter)}
            </Text>
          </View>
        ))}
      </View>
      {students.length === 0 && (
        <EmptyState icon="moon-outline" title={t('common.noData')} iconColor={T.indigo} />
      )}
      {/* One list for all sections, so that a child's row moves from one to the other. */}
      {SECTIONS.flatMap(({ status, title, color }) => {
        // Rows go by the section they stand in. A child that the map does not know yet, such as
        // one added by a refresh, goes straight to its present status.
        const rows = board.filter(
          (place) => (sections.get(place.child.id) ?? place.status) === status,
        );
        // A section without rows has no heading either. The counter can already be 1 while its
        // section is still missing, until the row moves there.
        if (rows.length === 0) return [];
        // Here status is the section and now the child's present status. The question stays open
        // after the nap has ended as long as the two differ, so the answers do not vanish before
        // the row moves. The colour goes by the child's position in the class, so it survives a
        // change of section.
        return [
          <Animated.View key={status} layout={MOVING} style={styles.section}>
            <Text accessibilityRole="header" style={[styles.sectionTitle, { color: ink(color) }]}>
              {`${t(title)} (${counted(status).length})`}
            </Text>
            {status === 'sleeping' && (
              <AllButton label={t('journal.toutReveiller')} onPress={endAll} />
            )}
            {status === 'awake' && whoIsHere(awake, there).length > 0 && (
              <AllButton
                label={t('journal.toutCoucher')}
                waiting={running !== null}
                onPress={startAll}
              />
            )}
          </Animated.View>,
          ...rows.map(({ child, nap, status: now }) => (
            <NapRow
              key={child.id}
              child={child}
              color={CHILD_COLORS[students.indexOf(child) % CHILD_COLORS.length]!}
              nap={nap}
              away={awayIds.includes(child.id)}
              writing={writing.has(child.id)}
              waking={nap !== undefined && nap.id === waking && (!nap.nap_end || now !== status)}
              onStart={start}
              onWake={askAbout}
              onEnd={end}
            />
          )),
        ];
      })}
    </>
  );
}

/**
 * Counted from the latest press, not from the change that made a move necessary.
 */
const REST_MS = 2000;

const sectionsOf = (board: readonly NapPlace<Student>[]) =>
  new Map(board.map(({ child, status }) => [child.id, status]));

/**
 * The section in which each child's row stands. A row moves only when the fingers rest: it leaves its
 * place to another child's button, or to the one for all.
 */
function useSections(board: readonly NapPlace<Student>[]) {
  // On mount each row stands where its status puts it, so nothing moves at first.
  const [sections, setSections] = useState(() => sectionsOf(board));
  const press = usePress();
  // As an effect event it reads the board of the moment the timer fires, and the board need not be
  // a dependency. Otherwise each new board would start the wait again.
  const move = useEffectEvent(() => {
    skipSecondTap();
    setSections(sectionsOf(board));
  });
  // Becomes true once a row stands in the wrong section or a child is missing from the map. After
  // the move it is false again, which stops the timer from being set anew.
  const due = board.some(({ child, status }) => sections.get(child.id) !== status);
  // Each new press value clears the timer and starts a full wait. With presses at 0 and 1.5
  // seconds, the rows move at about 3.5 seconds, all of them in one step.
  useEffect(() => {
    if (!due) return;
    const timer = setTimeout(move, REST_MS);
    return () => clearTimeout(timer);
  }, [due, press]);
  return sections;
}

type AllProps = { label: string; waiting?: boolean; onPress: () => void };

/**
 * Waiting both dims the button and disables it, so a second tap cannot start the same action
 * again.
 */
const AllButton = ({ label, waiting = false, onPress }: AllProps) => (
  <AnimatedPress
    accessibilityRole="button"
    disabled={waiting}
    onPress={onPress}
    style={[styles.all, waiting && styles.waiting]}
  >
    <Text style={styles.allLabel}>{label}</Text>
  </AnimatedPress>
);

/**
 * The pills are drawn only while the classes load. Inside the screen the real picker is already
 * there, and the skeleton fills just the space beneath it.
 */
const Bones = ({ picker = false }) => (
  <View style={styles.bones}>
    {picker && (
      <View style={styles.pills}>
        <SkeletonBox width={70} height={34} borderRadius={17} />
        <SkeletonBox width={90} height={34} borderRadius={17} />
      </View>
    )}
    <View style={styles.counters}>
      {SECTIONS.map(({ status }) => (
        <View key={status} style={styles.counter}>
          <SkeletonBox width={60} height={46} />
        </View>
      ))}
    </View>
    {[0, 1, 2, 3].map((row) => (
      <View key={row} style={styles.bone}>
        <SkeletonBox width={44} height={44} borderRadius={13} />
        <SkeletonBox width="45%" height={18} />
      </View>
    ))}
  </View>
);

/**
 * The skeleton shares the counter styles with the board, so the counters keep their place when the
 * data arrives.
 */
const styles = StyleSheet.create({
  content: { gap: 8, paddingHorizontal: 16 },
  bones: { gap: 8 },
  bone: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 72,
    paddingHorizontal: 10,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  pills: { flexDirection: 'row', gap: 8 },
  counters: { flexDirection: 'row', gap: 8, marginTop: 6 },
  counter: {
    flex: 1,
    alignItems: 'center',
    paddingVertical: 12,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  number: { fontSize: 26, fontWeight: '800', fontVariant: ['tabular-nums'] },
  counterLabel: { fontSize: 13, color: ink(T.placeholder) },
  section: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
    minHeight: 52,
    marginTop: 6,
  },
  sectionTitle: { flexShrink: 1, fontSize: 17, fontWeight: '700' },
  all: {
    minHeight: 48,
    justifyContent: 'center',
    paddingHorizontal: 18,
    borderRadius: 24,
    backgroundColor: `${T.indigo}15`,
  },
  waiting: { opacity: 0.5 },
  allLabel: { fontSize: 15, fontWeight: '700', color: ink(T.indigo) },
});
