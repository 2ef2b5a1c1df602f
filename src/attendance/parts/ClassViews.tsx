/*
 * Shows one class's day as a live list, a history or statistics, all fed by a single useClassDay
 * load. In the live list, a row's question is stored together with its day and child, and
 * DoorSheets then takes it up with the same door object. Counters above the list are derived from
 * the same days as the rows, so the two agree. Placeholders for the loading state are built from
 * the same pieces.
 */
import { useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { childColor } from '@/children/childColor';
import type { AccessibleClass } from '@/data/classes';
import type { Student } from '@/data/students';
import { calledAmong } from '@/i18n/names';
import { isDirection } from '@/session/roles';
import { getRole } from '@/session/useAuth';
import { ink, R, T } from '@/theme/tokens';
import {
  EmptyState,
  Figure,
  groupNameOf,
  Icon,
  LoadList,
  Sec,
  SkeletonBox,
  SkeletonSec,
  useOpen,
  withRest,
} from '@/ui';

import { type ChildState, countStates } from '../classDay';
import { useClassDay } from '../useClassDay';
import { ChildRow, type Question } from './ChildRow';
import { DoorSheets } from './DoorSheets';
import { HistoryView } from './HistoryView';
import { STATES } from './states';
import { StatsView } from './StatsView';

export type ClassView = 'now' | 'history' | 'stats';

/**
 * The order on screen. 'absent' has to stay last, because Counters drops it by taking the first
 * three.
 */
const COUNTED = ['arrived', 'expected', 'left', 'absent'] as const;

type Props = {
  /**
   * May be undefined; the hook then gets no class id and the class name stays empty.
   */
  open: AccessibleClass | undefined;
  today: string;
  view: ClassView;
  onChangeClass: () => void;
  /**
   * Joined to the day's own load in the list, so that the list's reload can cover the classes too.
   */
  reloadClasses: () => Promise<void>;
};

/** One class's day. Another class is another one of these, so nothing of the first stays behind. */
export function ClassViews({ open, today, view, onChangeClass, reloadClasses }: Props) {
  const { t } = useTranslation();
  const openScreen = useOpen();
  // Called before the view is chosen, so switching between the three views keeps the same load.
  const door = useClassDay(open?.id, today);
  // Undefined until a row asks something. A null question keeps the child while no question is
  // put, which lets DoorSheets move from one question to another for the same child.
  const [asked, setAsked] = useState<{ day: string; child: Student; question: Question | null }>();

  // Kept stable, like ask below, because ChildRow is memoised and a new function would redraw all
  // rows.
  const openChild = useCallback(
    ({ id }: Student) => openScreen({ pathname: '/enfant', params: { id } }),
    [openScreen],
  );
  // Stamps the question with the day it was asked. Once today changes, the stamp no longer matches
  // and the sheets vanish.
  const ask = useCallback(
    (question: Question, child: Student) => setAsked({ day: today, question, child }),
    [today],
  );

  const { data } = door.load;
  // Built from the whole class, with an empty list until the data is there, and then applied to
  // single children.
  const called = calledAmong(data?.days.map(({ child }) => child) ?? []);
  const className = open && `${groupNameOf(open)} (${open.level.name})`;
  // History and statistics return early. Any new hook has to go above this line, or the number of
  // hooks would change with the view.
  if (view !== 'now') {
    return (
      <>
        <Text accessibilityRole="header" style={styles.heading}>
          {className}
        </Text>
        {view === 'history' ? (
          <HistoryView load={door.load} />
        ) : (
          <StatsView load={door.load} today={today} onOpen={openChild} />
        )}
      </>
    );
  }

  // Read once per render and passed to all rows; it only governs the badge, while the other
  // questions stay open to every role.
  const mayCancel = isDirection(getRole());
  return (
    <>
      <LoadList
        load={withRest(door.load, { reload: reloadClasses })}
        data={data?.days}
        keyExtractor={({ child }) => child.id}
        contentContainerStyle={styles.content}
        skeleton={<ChildrenBones />}
        empty={<EmptyState icon="people-outline" title={t('common.noData')} />}
        ListHeaderComponent={
          <>
            <Pressable
              accessibilityRole="button"
              onPress={onChangeClass}
              style={({ pressed }) => [styles.selector, pressed && styles.pressed]}
            >
              <Icon name="people" size={20} color={T.blue} />
              <Text style={styles.className}>{className}</Text>
              <Text style={styles.change}>{t('pointage.changer')}</Text>
              <Icon name="chevron-down" size={16} color={T.blue} />
            </Pressable>
            {door.load.error === null && <Counters counts={data && countStates(data.days)} />}
            {data && <Sec flat title={t('pointage.enfants')} style={styles.title} />}
          </>
        }
        renderItem={({ item: { child, state, arrival }, index }) => (
          <ChildRow
            child={child}
            called={called(child)}
            color={childColor(child, index)}
            state={state}
            arrival={arrival}
            authorised={door.authorisedIds.has(child.id)}
            writing={door.isWriting(child)}
            mayCancel={mayCancel}
            first={index === 0}
            last={index === data!.days.length - 1}
            onOpen={openChild}
            onAsk={ask}
          />
        )}
      />
      {/* A question that stayed open overnight would note its child for the new day. */}
      {asked?.day === today && (
        <DoorSheets
          child={asked.child}
          called={called(asked.child)}
          question={asked.question}
          onAsk={(question) => setAsked({ ...asked, question })}
          door={door}
        />
      )}
    </>
  );
}

/**
 * Serves both as the list's skeleton while a day loads and as the lower part of ClassBones.
 */
const ChildrenBones = () => (
  <View style={styles.title}>
    <SkeletonSec cells={8} />
  </View>
);

/** Stands in while the classes are loaded. */
export const ClassBones = () => (
  <View style={styles.content}>
    <SkeletonBox width="auto" height={48} borderRadius={R.cell} style={styles.bar} />
    <Counters counts={undefined} />
    <ChildrenBones />
  </View>
);

/**
 * Undefined while nothing is loaded: the figures then appear with their labels but without values.
 */
type CountersProps = { counts: Record<ChildState, number> | undefined };

function Counters({ counts }: CountersProps) {
  const { t } = useTranslation();
  // No counts and zero absences both give three figures. With 2 absent children the fourth
  // appears.
  const shown = counts?.absent ? COUNTED : COUNTED.slice(0, 3);
  return (
    <View style={styles.counters}>
      {shown.map((state) => (
        <Figure
          key={state}
          value={counts?.[state]}
          label={t(STATES[state].counter)}
          color={STATES[state].color}
        />
      ))}
    </View>
  );
}

/**
 * The selector's minimum height of 48, its side margin and its corner radius match the placeholder
 * bar in ClassBones, so the layout hardly moves when the real selector replaces it.
 */
const styles = StyleSheet.create({
  content: { paddingTop: 4, paddingBottom: 32 },
  bar: { marginHorizontal: 16 },
  selector: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 48,
    marginHorizontal: 16,
    paddingHorizontal: 14,
    paddingVertical: 6,
    borderRadius: R.cell,
    backgroundColor: T.card,
  },
  pressed: { opacity: 0.6 },
  className: { flex: 1, fontSize: 16, fontWeight: '600', color: T.label },
  heading: {
    paddingHorizontal: 16,
    paddingBottom: 12,
    fontSize: 16,
    fontWeight: '600',
    color: T.label,
  },
  change: { fontSize: 14, fontWeight: '600', color: ink(T.blue) },
  counters: { flexDirection: 'row', gap: 8, marginTop: 10, marginHorizontal: 16 },
  title: { marginTop: 16, marginBottom: 0 },
});
