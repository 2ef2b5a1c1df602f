/*
 * Lets a user pick one child or several, one class at a time, and hands the choice to `onChange`
 * instead of keeping it. Two loads are nested: the classes come first, then the children of the
 * open class, which is worked out on each render from the class pressed, the one asked for, or the
 * first. Children that have been read also feed a map from child to class, so the summary can
 * count a choice spread over several classes. The rows compute the next selection from the one
 * they were given, so the parent must pass the new list back for the ticks to change.
 */
import {
  type ReactNode,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';

import { fetchWhoIsThere, whoIsHere } from '@/data/attendance';
import { localDay } from '@/data/day';
import { mapped, ok } from '@/data/result';
import { fetchStudentsByClass, type Student } from '@/data/students';
import { initialsOf, nameOf } from '@/i18n/names';
import { getSchoolId } from '@/session/useAuth';
import { CHILD_COLORS, F, ink, R, S, T } from '@/theme/tokens';

import { AnimatedPress } from './AnimatedPress';
import { Avatar } from './Avatar';
import { allChosen, countsByClass, withChildToggled, withClassToggled } from './childChoice';
import { Icon } from './Icon';
import { LevelClassPicker } from './LevelClassPicker';
import { LoadStates } from './LoadStates';
import { shieldFinger, usePress } from './PressShield';
import { SkeletonBox } from './Skeleton';
import { useLoad } from './useLoad';
import { useMyClasses } from './useMyClasses';
import { VariantPress } from './VariantPress';

/**
 * Spread whole into `Children`, so the list and its rows work from the same selection. `onChange`
 * gets the complete new list of ids, not a difference.
 */
type Choice = {
  selected: readonly string[];
  onChange: (childIds: string[]) => void;
  multi?: boolean;
  variant?: 'default' | 'journal';
  /** With `multi`: the choice survives a change of class. */
  keepAcrossClasses?: boolean;
  /** With `multi`: "all" means who is here now, or who was here today. */
  allHere?: 'now' | 'today';
};

type Props = Choice & {
  /** Told the children of the class that was opened. */
  onStudentsLoaded?: (students: Student[]) => void;
  /** Chosen once, when its class is first opened. */
  initialStudentId?: string;
  /** Open at first; else the first one. */
  initialClassId?: string | null;
  /** Raised when children have changed class: they are read again. */
  version?: number;
};

/** Picks children, class by class. */
export function ClassChildList({
  onStudentsLoaded,
  initialStudentId,
  initialClassId,
  version = 0,
  ...choice
}: Props) {
  const { selected, onChange, multi = false, variant = 'default' } = choice;
  const { t } = useTranslation();
  const journal = variant === 'journal';
  // Without `multi` this is false whatever was asked, so a single choice is dropped on a change of
  // class.
  const keep = multi && !!choice.keepAcrossClasses;
  // False without `multi`, since no "all" row is drawn then. Any falsy value also spares the
  // attendance request below.
  const allHere = multi && choice.allHere;

  const [chosenClass, setChosenClass] = useState<string>();
  // Child id to class id, for the classes read so far. Entries of earlier classes stay, because
  // the summary still has to place chosen children whose class is no longer open.
  const [classOf, setClassOf] = useState<Record<string, string>>({});
  const classes = useMyClasses();
  // A press on the picker wins over the class the caller asked for.
  const wanted = chosenClass ?? initialClassId;
  // An id that is not among the user's classes falls back to the first: with classes A and B, a
  // wanted C opens A. It stays undefined while the classes load, or when there are none.
  const openClass = (classes.data?.find(({ id }) => id === wanted) ?? classes.data?.[0])?.id;
  // Reads the open class again when the class or the meaning of "all" changes. `students` are the
  // rows to draw, `all` those that the "all" row stands for.
  const load = useLoad(async () => {
    // With no class there is nothing to ask for, and an empty success keeps this from showing as
    // an error.
    if (!openClass) return ok({ students: [] as Student[], all: [] as Student[] });
    // The two requests run side by side. When attendance is not needed, `ok(null)` takes its place
    // so that the code below has one shape to handle.
    const [students, there] = await Promise.all([
      fetchStudentsByClass(getSchoolId(), openClass),
      allHere ? fetchWhoIsThere(getSchoolId(), localDay(), openClass) : ok(null),
    ]);
    // Leaves before the map is touched, so a failed read records nothing.
    if (students.error !== null) return students;
    // Also when another class was opened meanwhile: `useLoad` drops that answer.
    const found = students.data.map(({ id }) => [id, openClass]);
    // The updater form merges into the map as it stands when the answer lands, not as it stood
    // when the request began. Two classes answering close together are therefore both recorded.
    setClassOf((known) => ({ ...known, ...Object.fromEntries(found) }));
    // A null day means attendance was not asked for, and "all" is then the whole class.
    return mapped(Promise.resolve(there), (day) => ({
      students: students.data,
      all: day ? whoIsHere(students.data, day, allHere === 'today') : students.data,
    }));
  }, [openClass, allHere]);

  // A ref, so that it outlives renders without causing one. Once it is up, a reload or a return to
  // the class does not tick the child again over the user's own choice.
  const initialChosen = useRef(false);
  // As an effect event it calls the newest callbacks without being a dependency of the effect
  // below. Otherwise a parent passing a fresh inline function on each render would set that effect
  // off each time.
  const tellLoaded = useEffectEvent((loaded: Student[]) => {
    onStudentsLoaded?.(loaded);
    // Without an `initialStudentId` no child matches, which is what makes the `!` below hold. When
    // the child is not in this class the flag stays down, so a class opened later can still tick
    // it.
    if (initialChosen.current || !loaded.some(({ id }) => id === initialStudentId)) return;
    initialChosen.current = true;
    onChange([initialStudentId!]);
  });
  const { data, error, reload } = load;
  // Version 0 is the resting value and asks for no extra read; each later value triggers one.
  useEffect(() => {
    if (version > 0) void reload();
  }, [version, reload]);
  // Waits for a class, because the load without one answers with an empty list that would pass for
  // a class without children. A failure with no data is told as an empty list.
  useEffect(() => {
    if (openClass && (data || error !== null)) tellLoaded(data?.students ?? []);
  }, [openClass, data, error]);
  // Where the form was opened: a child may come up there, and be ticked by an impatient second press.
  const opening = useRef(usePress.getState().place);
  // Before the groups are known, an empty list comes.
  const shown = openClass !== undefined && data !== undefined;
  // A layout effect runs before the new rows are painted, so the shield is asked for ahead of
  // their appearance. Clearing the place makes this happen once: later changes of class do not
  // repeat it.
  useLayoutEffect(() => {
    if (!shown || !opening.current) return;
    shieldFinger(opening.current);
    opening.current = null;
  }, [shown]);

  // Wraps the journal skeleton and the loaded view alike, so titles and margins stay put when the
  // data arrives. The summary row needs a kept choice with at least one child in it.
  const layout = (picker: ReactNode, children: ReactNode) => (
    <View style={!journal && styles.inset}>
      {journal && <Text style={styles.title}>{t('enfant.classe')}</Text>}
      {picker}
      {keep && selected.length > 0 && (
        <View style={styles.summary}>
          <Icon name="people" size={20} color={T.blue} />
          <View style={styles.summaryTexts}>
            <Text style={styles.summaryTitle}>
              {t('moments.new.selectedCount', { count: selected.length })}
            </Text>
            <Text numberOfLines={2} style={styles.summaryDetail}>
              {countsByClass(selected, classes.data ?? [], classOf)}
            </Text>
          </View>
          <AnimatedPress
            accessibilityRole="button"
            hitSlop={14}
            scaleDown={0.94}
            onPress={() => onChange([])}
          >
            <Text style={styles.clear}>{t('moments.new.clearAll')}</Text>
          </AnimatedPress>
        </View>
      )}
      {journal && (
        <Text style={styles.title}>{t(multi ? 'home.enfants' : 'pickup.childLabel')}</Text>
      )}
      {children}
    </View>
  );

  // Outside the journal variant, stands in for both loads: the classes, then the children.
  const spinner = <ActivityIndicator color={T.blue} style={styles.spinner} />;
  // The outer states cover the classes, the inner ones the children. The picker sits outside the
  // inner ones, so it stays usable while a class loads or after its load has failed.
  return (
    <LoadStates
      load={classes}
      skeleton={journal ? layout(<PillBones />, <RowBones />) : spinner}
      empty={<NoChildren icon />}
    >
      {(rows) =>
        layout(
          <LevelClassPicker
            classes={rows}
            selectedClassId={openClass}
            onSelect={(classId) => {
              // Unless the choice is kept, it is emptied in the same press. Otherwise children of
              // the class just left would stay selected with no row on screen to untick them.
              setChosenClass(classId);
              if (!keep) onChange([]);
            }}
            variant={variant}
          />,
          <LoadStates
            load={load}
            skeleton={journal ? <RowBones /> : spinner}
            isEmpty={({ students }) => students.length === 0}
            empty={<NoChildren />}
          >
            {(loaded) => <Children {...choice} {...loaded} keep={keep} />}
          </LoadStates>,
        )
      }
    </LoadStates>
  );
}

type ChildrenProps = Choice & {
  /**
   * Every child here gets a row, also those missing from `all`.
   */
  students: readonly Student[];
  /** Whom "all" means; the others stay grey. */
  all: readonly Student[];
  /**
   * Already combined with `multi` by the parent, unlike the raw `keepAcrossClasses` that arrives
   * with the rest of the choice.
   */
  keep: boolean;
};

/**
 * Holds no selection of its own: a press passes the current one through a `childChoice` helper and
 * reports the result.
 */
function Children({
  students,
  all,
  selected,
  onChange,
  multi = false,
  variant = 'default',
  keep,
}: ChildrenProps) {
  const { t } = useTranslation();
  const journal = variant === 'journal';
  // With 20 children in the class and 15 in `all`, the first row reads 15 and toggles those 15.
  // The other 5 are drawn grey but can still be pressed one by one.
  const ids = all.map(({ id }) => id);
  const press = { variant, opacity: 0.6, scaleDown: 0.98 } as const;
  return (
    <View style={styles.card}>
      {multi && (
        <VariantPress
          {...press}
          accessibilityRole="checkbox"
          aria-checked={allChosen(selected, ids)}
          onPress={() => onChange(withClassToggled(selected, ids, keep))}
          style={styles.row}
        >
          <Tick on={allChosen(selected, ids)} square />
          <Text style={[styles.name, styles.all]}>{`${t('common.all')} (${ids.length})`}</Text>
        </VariantPress>
      )}
      {students.map((child, index) => {
        // Read from the prop on each render, so a tick follows what the parent accepted and not
        // the press itself.
        const chosen = selected.includes(child.id);
        const name = nameOf(child);
        // The first child needs a separating line when the "all" row stands above it; without that
        // row it is at the card's edge. Avatar colours go by position and start over when the
        // palette runs out.
        return (
          <VariantPress
            key={child.id}
            {...press}
            accessibilityRole={multi ? 'checkbox' : 'radio'}
            accessibilityLabel={name}
            aria-checked={chosen}
            onPress={() => onChange(withChildToggled(selected, child.id, multi))}
            style={[styles.row, (multi || index > 0) && styles.parted]}
          >
            <Avatar
              uri={child.photo_url}
              initials={initialsOf(child)}
              size={journal ? 34 : 36}
              borderRadius={journal ? 17 : 12}
              color={CHILD_COLORS[index % CHILD_COLORS.length]}
            />
            <Text
              style={[
                styles.name,
                !ids.includes(child.id) && styles.away,
                chosen && !journal && styles.chosenName,
              ]}
            >
              {name}
            </Text>
            <Tick on={chosen} />
          </VariantPress>
        );
      })}
    </View>
  );
}

/**
 * The box keeps its size when off, so a name does not shift as its tick comes and goes. The square
 * form marks the "all" row, the round one a child.
 */
const Tick = ({ on, square = false }: { on: boolean; square?: boolean }) => (
  <View style={[styles.tick, square && styles.square, on && styles.ticked]}>
    {on && <Icon name="checkmark" size={15} color={T.card} />}
  </View>
);

/**
 * The icon marks the case where there are no classes at all; an empty class under the picker gets
 * the text alone.
 */
function NoChildren({ icon = false }: { icon?: boolean }) {
  const { t } = useTranslation();
  return (
    <View style={[styles.card, styles.none]}>
      {icon && <Icon name="people-outline" size={32} color={T.g4} />}
      <Text style={styles.noneText}>{t('journal.aucunEnfant')}</Text>
    </View>
  );
}

/** The levels, and the classes of one. */
const PillBones = () => (
  <View style={styles.picker}>
    {[0, 1].map((line) => (
      <View key={line} style={styles.pills}>
        <SkeletonBox width={110} height={34} borderRadius={17} />
        <SkeletonBox width={90} height={34} borderRadius={17} />
      </View>
    ))}
  </View>
);

/** As many as a class has, or what stands below would jump from under the finger. */
const RowBones = () => (
  <View style={styles.card}>
    {[0, 1, 2, 3, 4, 5, 6].map((index) => (
      <View key={index} style={[styles.row, index > 0 && styles.parted]}>
        <SkeletonBox width={34} height={34} borderRadius={17} />
        <SkeletonBox width="55%" height={14} />
      </View>
    ))}
  </View>
);

/**
 * Two hex digits put after a colour are its opacity: `10` is 16 of 255, about 6%. This needs the
 * theme colour to be a six-digit hex value. The hidden overflow of `card` clips its rows to the
 * rounded corners.
 */
const styles = StyleSheet.create({
  inset: { marginHorizontal: 16, gap: 12 },
  title: { ...F.sectionTitle, paddingHorizontal: 0, paddingTop: 20, paddingBottom: 8 },
  summary: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    marginTop: 12,
    padding: 12,
    borderRadius: R.cell,
    backgroundColor: `${T.blue}10`,
  },
  summaryTexts: { flex: 1, gap: 1 },
  summaryTitle: { fontSize: 15, fontWeight: '600', color: T.label },
  summaryDetail: { fontSize: 13, color: T.secondary },
  clear: { fontSize: 14, fontWeight: '600', color: ink(T.blue) },
  spinner: { padding: 24 },
  card: { borderRadius: R.cell, overflow: 'hidden', backgroundColor: T.card },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 52,
    paddingHorizontal: 14,
    paddingVertical: 8,
  },
  parted: { borderTopWidth: S.separator, borderTopColor: T.separator },
  name: { flex: 1, fontSize: 16, lineHeight: 24, color: T.label },
  away: { color: ink(T.placeholder) },
  all: { fontWeight: '600' },
  chosenName: { fontWeight: '600', color: ink(T.blue) },
  tick: {
    width: 22,
    height: 22,
    borderRadius: 11,
    borderWidth: 1.5,
    borderColor: T.g3,
    alignItems: 'center',
    justifyContent: 'center',
  },
  square: { borderRadius: 6 },
  ticked: { borderColor: T.blue, backgroundColor: T.blue },
  none: { alignItems: 'center', gap: 8, padding: 24 },
  noneText: { fontSize: 14, textAlign: 'center', color: ink(T.placeholder) },
  picker: { gap: 10 },
  pills: { flexDirection: 'row', gap: 8 },
});
