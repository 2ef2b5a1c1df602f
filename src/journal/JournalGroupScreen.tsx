/*
 * Lets one person note a meal or a nap for a class, child by child, and save all answers in one
 * go. Classes load first, then the children of the chosen class, and the answers are kept by child
 * id until saved. Saving turns each answer into a row and gives the rows to one writer that lives
 * as long as the screen. If some fail, only their answers stay, so pressing save again sends just
 * those.
 */
import { useLocalSearchParams } from 'expo-router';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { fetchAccessibleClasses } from '@/data/classes';
import { localDay } from '@/data/day';
import { ok } from '@/data/result';
import { fetchStudentsByClass, type Student } from '@/data/students';
import { calledAmong } from '@/i18n/names';
import { getSchoolId, getUserId } from '@/session/useAuth';
import { ink, R, T } from '@/theme/tokens';
import {
  Avatar,
  Button,
  type Choice,
  EmptyState,
  FormFooter,
  type IdOf,
  initialsOf,
  JournalChoice,
  LevelClassPicker,
  LoadList,
  Pills,
  Problem,
  ScreenHeader,
  SkeletonBox,
  useLoad,
  useSave,
} from '@/ui';

import { columnsOf, type Entry, momentNow, NEW_ENTRY } from './entry';
import { entryWriter } from './entryWriter';
import { JOURNAL_TYPES, type JournalCode, journalChoices } from './vocabulary';

/** Writes down a meal or naps for a whole class, each child with its own answer. */
export function JournalGroupScreen() {
  const { t } = useTranslation();
  const type = useLocalSearchParams<{ type?: string }>().type ?? 'meal';
  // A missing type means a meal, and a type other than meal is handled as a nap.
  const isMeal = type === 'meal';
  const [meal, setMeal] = useState<JournalCode<'mealType'>>('dejeuner');
  // Undefined until the user picks, which leaves room for the first class as the default.
  const [chosenClass, setChosenClass] = useState<string>();
  // Holds only children with an answer, so the number of keys is the number noted.
  const [answers, setAnswers] = useState<Record<string, string>>({});
  const title = t(JOURNAL_TYPES[isMeal ? 'meal' : 'nap'].title);
  const { state, problem, save } = useSave({ title });

  const classes = useLoad(async () => fetchAccessibleClasses(getSchoolId(), getUserId()), []);
  // Undefined while classes load or when there are none.
  const classId = chosenClass ?? classes.data?.[0]?.id;
  // The initialiser runs once per mount, so the same writer serves each try and keeps what know()
  // told it.
  const [entries] = useState(() => entryWriter(title));
  const students = useLoad(async () => {
    // Without a class the result is an empty list, and no request is made.
    if (!classId) return ok<Student[]>([]);
    const answer = await fetchStudentsByClass(getSchoolId(), classId);
    // Tells the writer who is in the class before the list is shown, hence before anything can be
    // written. A failed load passes an empty list.
    entries.know(answer.data ?? []);
    return answer;
  }, [classId, entries]);

  const choices: Choice[] = isMeal
    ? journalChoices('mealLevel', t)
    : [
        { id: 'start', label: t('journal.debutSieste'), color: T.indigo },
        { id: 'end', label: t('journal.finSieste'), color: T.green },
      ];
  const answered = Object.keys(answers);
  // Three answers in a class of twelve read "3/12", both above the list and on the button.
  const counted = `${answered.length}/${students.data?.length ?? 0}`;
  // Built from the whole group, as a child's displayed name may depend on the others.
  const called = calledAmong(students.data ?? []);

  // Pressing the chosen answer again removes it. With A on "start", "start" takes A out of the
  // map, so A is no longer counted or written, while "end" replaces it.
  const answer = (childId: string, code: string) =>
    setAnswers(({ [childId]: before, ...others }) =>
      before === code ? others : { ...others, [childId]: code },
    );

  // Of the first try: the next one writes the same down.
  const moment = useRef({ date: '', time: '' });

  // Returns the error and the missed children to save, after bringing the answers and the list in
  // line with what happened. The ids in again must come from those just sent, as their answers are
  // looked up here.
  async function write(idOf: IdOf) {
    // The empty date never equals today, so the first try takes the time. A try at 12:05 repeated
    // at 12:09 still writes 12:05; once the day has changed, date and time are taken anew.
    if (moment.current.date !== localDay()) moment.current = momentNow();
    const common = {
      school_id: getSchoolId(),
      recorded_by: getUserId(),
      ...moment.current,
    };
    // A meal row is built here directly, while a nap goes through columnsOf with an otherwise
    // blank entry and the shared time. Children without an answer get no row.
    const { again, hasLeft, error, missed } = await entries.write(
      answered.map((student_id) => ({
        ...common,
        id: idOf(student_id),
        student_id,
        ...(isMeal
          ? { record_type: 'meal', meal_type: meal, meal_detail: answers[student_id] }
          : columnsOf(
              'nap',
              { ...NEW_ENTRY, nap: answers[student_id] as Entry['nap'] },
              common.time,
            )),
      })),
    );
    // The next try is for these alone.
    if (error !== null) setAnswers(Object.fromEntries(again.map((id) => [id, answers[id]!])));
    // Waits for the new list, so that children who left are gone from the screen before save gets
    // its answer.
    if (hasLeft) await students.reload();
    return { error, missed };
  }

  // Touches are let through only in this state, so answers cannot change under a running save or
  // after a finished one.
  const open = state === 'ready';
  // The list follows the classes' load until there is a class, then the children's, so an error or
  // an empty result at either step is shown. extraData makes rows redraw when only the answers
  // change.
  return (
    <>
      <ScreenHeader title={title} />
      <View pointerEvents={open ? 'auto' : 'none'} style={styles.page}>
        <LoadList
          load={classes.data?.length ? students : classes}
          data={students.data}
          extraData={answers}
          keyExtractor={({ id }) => id}
          contentContainerStyle={styles.list}
          ListHeaderComponent={
            classes.data?.length ? (
              <View style={styles.head}>
                <LevelClassPicker
                  classes={classes.data}
                  selectedClassId={classId}
                  onSelect={(id) => {
                    // Answers belong to the children of the former class; kept, they would be
                    // counted and written under the new one.
                    setChosenClass(id);
                    setAnswers({});
                  }}
                  variant="journal"
                />
                {isMeal && (
                  <Pills items={journalChoices('mealType', t)} selected={meal} onChange={setMeal} />
                )}
                <Text style={styles.count}>{t('journal.enfantsNotes', { noted: counted })}</Text>
              </View>
            ) : undefined
          }
          skeleton={[0, 1, 2, 3].map((row) => (
            <SkeletonBox key={row} height={108} borderRadius={R.card} style={styles.bone} />
          ))}
          empty={<EmptyState icon="people-outline" title={t('journal.aucunEnfant')} />}
          renderItem={({ item }) => (
            <ChildRow
              child={item}
              called={called(item)}
              choices={choices}
              value={answers[item.id]}
              onChange={(code) => answer(item.id, code)}
            />
          )}
        />
      </View>
      <FormFooter>
        <Problem text={problem} />
        <Button
          label={state === 'saved' ? t('journal.enregistre') : `${t('common.save')} (${counted})`}
          color={state === 'saved' ? T.green : T.blue}
          loading={state === 'saving'}
          disabled={answered.length === 0 || state === 'saved'}
          onPress={() => save(write)}
          style={styles.save}
        />
      </FormFooter>
    </>
  );
}

type RowProps = {
  child: Student;
  called: string;
  choices: readonly Choice[];
  value: string | undefined;
  onChange: (code: string) => void;
};

/**
 * Avatar and name turn green once there is a value, which makes the children still to do stand
 * out.
 */
const ChildRow = ({ child, called, choices, value, onChange }: RowProps) => (
  <View style={styles.child}>
    <View style={styles.who}>
      <Avatar
        uri={child.photo_url}
        initials={initialsOf(child)}
        size={34}
        borderRadius={17}
        color={value ? T.green : T.placeholder}
      />
      <Text numberOfLines={1} style={[styles.name, !!value && styles.done]}>
        {called}
      </Text>
    </View>
    <JournalChoice items={choices} value={value} onChange={onChange} onCard />
  </View>
);

const styles = StyleSheet.create({
  page: { flex: 1 },
  list: { gap: 10, paddingHorizontal: 16 },
  head: { gap: 12 },
  count: { fontSize: 13, fontWeight: '600', color: ink(T.placeholder) },
  bone: { marginBottom: 10 },
  child: { gap: 10, padding: 12, borderRadius: R.card, backgroundColor: T.card },
  who: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  name: { flex: 1, fontSize: 16, fontWeight: '600', color: T.label },
  done: { color: ink(T.green) },
  save: { minHeight: 54 },
});
