/*
 * Draws the inputs that change with the type of an entry and keeps no state of its own. Values
 * come from `entry`, and an edit leaves as a small patch through `onChange`, such as `{
 * millilitres: 150 }`, which the parent has to merge into the entry. Local helpers build the
 * choices, texts and toggles, and the switch on `type` puts them together. Courses of a meal
 * differ in that their whole list goes up at once.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { T } from '@/theme/tokens';
import { Field, JournalChoice, Stepper, TextField, Toggle } from '@/ui';

import type { Entry } from '../entry';
import { COURSES, type EntryType, journalChoices, type JournalField } from '../vocabulary';

type Props = { type: EntryType; entry: Entry; onChange: (change: Partial<Entry>) => void };

/** What a type of entry asks for, besides children and time. */
export function EntryFields({ type, entry, onChange }: Props) {
  const { t } = useTranslation();

  // `name` is the key of the entry that is read and patched, while `field` selects the list of
  // options, so `milk` is filled from the `milkType` list. The cast hides the type of the value
  // from the compiler: `name` must be a key that holds a string code, not `millilitres`,
  // `forParents` or `courses`.
  const choice = <Name extends keyof Entry>(
    title: string,
    name: Name,
    field: JournalField,
    layout?: 'tiles' | 'wrap',
  ) => (
    <Field title={title}>
      <JournalChoice
        items={journalChoices(field, t)}
        value={entry[name] as string}
        onChange={(code) => onChange({ [name]: code })}
        layout={layout}
      />
    </Field>
  );
  // `name` is limited to the three free texts of an entry, so no cast is needed here. `tall`
  // becomes `multiline`, which also raises the minimum height in `TextField` from 50 to 96.
  const words = (title: string, name: 'text' | 'place' | 'action', hint: string, tall = false) => (
    <TextField
      title={title}
      value={entry[name]}
      onChangeText={(text) => onChange({ [name]: text })}
      placeholder={hint}
      multiline={tall}
    />
  );
  // Observation and incident word the question differently, but both answers land in the same
  // `forParents` flag.
  const forParents = (label: string) => (
    <Toggle
      label={label}
      value={entry.forParents}
      onChange={(on) => onChange({ forParents: on })}
    />
  );

  // There is no default, so a new type needs its own case here. Changing an answer patches that
  // key alone: answers to questions that are no longer drawn stay in the entry, and `NewEntry`
  // passes them on to `columnsOf` along with the type.
  switch (type) {
    // The stepper's bounds and step fit together: from 50, steps of 50 land exactly on 300.
    case 'bottle':
      return (
        <>
          <Field title={t('journal.quantite')}>
            <Stepper
              value={entry.millilitres}
              onChange={(millilitres) => onChange({ millilitres })}
              min={50}
              max={300}
              step={50}
              unit="ml"
              variant="journal"
            />
          </Field>
          {choice(t('journal.typeLait'), 'milk', 'milkType')}
          {choice(t('journal.commentBu'), 'drunk', 'bottleLevel')}
        </>
      );
    // Only `dejeuner` is judged course by course, in `courses`; another meal gets a single level,
    // in `eaten`. Going from one to the other swaps the question without clearing the first
    // answer.
    case 'meal':
      return (
        <>
          {choice(t('journal.typeRepas'), 'meal', 'mealType')}
          {entry.meal === 'dejeuner' ? (
            <Courses courses={entry.courses} onChange={(courses) => onChange({ courses })} />
          ) : (
            choice(t('journal.quOntIlsMange'), 'eaten', 'mealLevel')
          )}
        </>
      );
    // The quality is asked once the end of the nap is chosen. Going back to the start hides the
    // question but keeps `napQuality` as it was.
    case 'nap':
      return (
        <>
          <Field title={t('journal.action')}>
            <JournalChoice
              items={[
                { id: 'start', label: t('journal.debutSieste') },
                { id: 'end', label: t('journal.finSieste') },
              ]}
              value={entry.nap}
              onChange={(nap) => onChange({ nap })}
            />
          </Field>
          {entry.nap === 'end' && choice(t('journal.qualite'), 'napQuality', 'napQuality')}
        </>
      );
    case 'diaper':
      return (
        <>
          {choice(t('journal.type'), 'diaper', 'diaperType')}
          {choice(t('journal.produit'), 'product', 'diaperProduct')}
        </>
      );
    case 'mood':
      return (
        <>
          {choice(t('journal.humeur'), 'mood', 'mood', 'tiles')}
          {words(t('journal.contexte'), 'text', t('home.joueAvec'))}
        </>
      );
    case 'activity':
      return (
        <>
          {choice(t('journal.typeActivite'), 'activity', 'activity', 'wrap')}
          {words(t('journal.description'), 'text', t('journal.descActivitePh'), true)}
        </>
      );
    case 'observation':
      return (
        <>
          {choice(t('journal.categorie'), 'category', 'category', 'wrap')}
          {words(t('journal.observation'), 'text', t('journal.observationPh'), true)}
          {forParents(t('journal.visibleParents'))}
        </>
      );
    // The asterisk is only part of the title. What holds back the save is `textIsRequired` in
    // `NewEntry`.
    case 'incident':
      return (
        <>
          {words(`${t('journal.description')} *`, 'text', t('journal.incidentPh'), true)}
          {words(t('home.lieu'), 'place', t('journal.lieuPh'))}
          {words(t('home.actionPrise'), 'action', t('journal.actionPh'), true)}
          {forParents(t('home.notifierParent'))}
        </>
      );
    // Nothing is drawn for a photo because `NewEntry` itself shows the picker and the caption.
    case 'photo':
      return null;
  }
}

/**
 * The levels are matched to `COURSES` by position, so both lists must keep the same length and
 * order.
 */
type CoursesProps = { courses: Entry['courses']; onChange: (courses: Entry['courses']) => void };

/**
 * A choice copies the list and replaces one position: with index 1, the first level and those
 * after the second stay as they were. `map` keeps the length but returns a plain array type, hence
 * the cast back to the type of `courses`.
 */
function Courses({ courses, onChange }: CoursesProps) {
  const { t } = useTranslation();
  return (
    <Field title={t('journal.ceQuilsOntMange')}>
      {COURSES.map((course, index) => (
        <View key={course} style={index > 0 && styles.next}>
          <Text style={styles.course}>{t(course)}</Text>
          <JournalChoice
            items={journalChoices('mealLevel', t)}
            value={courses[index]}
            onChange={(level) =>
              onChange(
                courses.map((old, at) => (at === index ? level : old)) as unknown as typeof courses,
              )
            }
          />
        </View>
      ))}
    </Field>
  );
}

const styles = StyleSheet.create({
  next: { marginTop: 12 },
  course: { marginBottom: 6, fontSize: 15, color: T.secondary },
});
