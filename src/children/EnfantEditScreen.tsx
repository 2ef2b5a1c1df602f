/*
 * Edits a child's record in up to two sections, identity and early-years profile. The screen loads
 * the child and the classes together and mounts the form once both are there. The form holds one
 * set of values; both sections read from it and report changes back through the same callback.
 * Saving reads the child anew and sends a patch limited to the sections on display. The route's
 * section and whether the user is a parent decide which sections those are.
 */
import { useLocalSearchParams } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { fetchPEClasses } from '@/data/classes';
import { type Answered, mapped } from '@/data/result';
import { fetchStudentDetail, updateStudent } from '@/data/students';
import { inLine } from '@/i18n/leftToRight';
import { isParent } from '@/session/roles';
import { getSchoolId, useAuth } from '@/session/useAuth';
import { ink, T } from '@/theme/tokens';
import {
  DatePickerField,
  Field,
  FormScroll,
  LevelClassPicker,
  LoadStates,
  Pills,
  nameOf,
  ScreenHeader,
  SkeletonSec,
  TextField,
  useLoad,
  useRowForm,
  useSave,
} from '@/ui';

import type { ChildDetail } from './childFacts';
import { type ChildForm, childForm, childPatch, isNamed, sectionsOf } from './childForm';
import { FEEDING, HYGIENE } from './vocabulary';

/**
 * Taken from the parameter of sectionsOf, so the route value and that function cannot drift apart
 * in type.
 */
type Section = Parameters<typeof sectionsOf>[0];

/** Changes who a child is, its class and how it eats, sleeps and is changed. */
export function EnfantEditScreen() {
  // Without an id in the route the empty string is used, so the load still runs and its outcome
  // decides what is shown.
  const { id = '', section } = useLocalSearchParams<{ id?: string; section?: string }>();
  const { t } = useTranslation();
  const load = useLoad(
    () => ({ child: fetchStudentDetail(id), classes: fetchPEClasses(getSchoolId()) }),
    [id],
  );
  // The key mounts a fresh form when the id changes; otherwise values typed for one child could
  // remain under another. As this returns as soon as there is data, LoadStates below has only
  // waiting and failure to show, and its content is null.
  if (load.data) return <Form key={id} {...load.data} section={section} />;
  return (
    <>
      <ScreenHeader title={t('enfant.modifier')} />
      <LoadStates load={load} skeleton={<SkeletonSec cells={6} />}>
        {() => null}
      </LoadStates>
    </>
  );
}

type Classes = Answered<typeof fetchPEClasses>;
type Props = { child: ChildDetail; classes: Classes; section: Section };

/**
 * Owns the values, the saving state and the choice of sections; Identity and EarlyYears keep no
 * state of their own.
 */
function Form({ child, classes, section }: Props) {
  const { t } = useTranslation();
  // A profile that is not there yet is treated as an empty role name.
  const forParents = useAuth(({ profile }) => isParent(profile?.role_name ?? ''));
  const shown = sectionsOf(section, forParents);
  const { form, change, store } = useRowForm(() => childForm(child));
  // Equal flags mean both sections or none, which gets the general title. With only the
  // early-years part, identity is false and pe true, so the second test picks its title; identity
  // alone falls through to the last.
  const title = t(
    shown.identity === shown.pe
      ? 'enfant.modifier'
      : shown.pe
        ? 'enfant.profilPE'
        : 'enfant.identite',
  );
  // The name comes from the loaded child and not from the form, so the title does not change while
  // a new name is being typed.
  const { state, problem, save } = useSave({
    title: inLine(title, nameOf(child)),
    leaveAfter: 1200,
  });
  // One alone is named by the screen's title.
  const both = shown.identity && shown.pe;
  // Governs the save button alone. The form below is inert by the saving state only, so a child
  // whose name was emptied can still be given one.
  const ready = state === 'ready' && isNamed(form);
  const parts = { form, onChange: change };

  // The patch is built from the values that store hands back, not from the form captured by this
  // render. Passing the shown sections to childPatch keeps fields the user never saw on this
  // screen out of the update.
  const handleSave = () =>
    save(() =>
      store(mapped(fetchStudentDetail(child.id), childForm), (latest) =>
        updateStudent(child.id, childPatch(latest, shown)),
      ),
    );

  // With neither section shown there is no save button either. A problem with saving appears in
  // the footer and is announced politely, without interrupting the screen reader.
  return (
    <>
      <ScreenHeader
        title={title}
        right={
          (shown.identity || shown.pe) && (
            <Pressable
              accessibilityRole="button"
              accessibilityState={{ disabled: !ready }}
              disabled={!ready}
              hitSlop={12}
              onPress={handleSave}
              style={({ pressed }) => (pressed || !ready) && styles.dimmed}
            >
              <Text style={styles.save}>{state === 'saving' ? '...' : t('common.ok')}</Text>
            </Pressable>
          )
        }
      />
      <FormScroll
        inert={state !== 'ready'}
        footer={
          problem && (
            <Text accessibilityLiveRegion="polite" style={styles.problem}>
              {problem}
            </Text>
          )
        }
      >
        {both && <Heading title={t('enfant.identite')} />}
        {shown.identity && <Identity {...parts} classes={classes} />}
        {both && <Heading title={t('enfant.profilPE')} />}
        {shown.pe && <EarlyYears {...parts} />}
      </FormScroll>
    </>
  );
}

const Heading = ({ title }: { title: string }) => (
  <Text accessibilityRole="header" style={styles.heading}>
    {title}
  </Text>
);

/**
 * A part reports only the keys it changes, and the owner of the form merges them.
 */
type PartProps = { form: ChildForm; onChange: (part: Partial<ChildForm>) => void };

/**
 * Every field is controlled: it shows the form's value and sends back its one key. The class is
 * kept as an id, while the picker gets the loaded classes to choose from.
 */
function Identity({ form, onChange, classes }: PartProps & { classes: Classes }) {
  const { t } = useTranslation();
  return (
    <>
      <TextField
        title={t('enfant.prenom')}
        autoCapitalize="words"
        value={form.first_name}
        onChangeText={(first_name) => onChange({ first_name })}
      />
      <TextField
        title={t('profil.nom')}
        autoCapitalize="words"
        value={form.last_name}
        onChangeText={(last_name) => onChange({ last_name })}
      />
      <Field title={t('enfant.dateNaissance')}>
        <DatePickerField
          placeholder={t('enfant.dateNaissance')}
          value={form.birth_date}
          onChange={(birth_date) => onChange({ birth_date })}
        />
      </Field>
      <TextField
        title={t('enfant.lieuNaissance')}
        value={form.birth_place}
        onChangeText={(birth_place) => onChange({ birth_place })}
      />
      <TextField
        title={t('enfant.nationalite')}
        value={form.nationality}
        onChangeText={(nationality) => onChange({ nationality })}
      />
      <Field title={t('enfant.genre')}>
        <Pills
          items={[
            { id: 'M', label: t('enfant.garcon'), color: T.blue },
            { id: 'F', label: t('enfant.fille'), color: T.pink },
          ]}
          selected={form.gender}
          onChange={(gender) => onChange({ gender })}
        />
      </Field>
      <Field title={t('enfant.classe')}>
        <LevelClassPicker
          classes={classes}
          selectedClassId={form.class_id}
          onSelect={(class_id) => onChange({ class_id })}
        />
      </Field>
    </>
  );
}

/**
 * Pills work with string ids, so the nap is turned into 'true' or 'false' for display and back
 * into a boolean on change. A nap that was never set shows as no. A missing diet becomes an empty
 * text, which keeps the field controlled.
 */
function EarlyYears({ form: { pe }, onChange }: PartProps) {
  const { t } = useTranslation();
  // The early-years values are nested under one key, so the whole object has to be sent. Passing
  // only the nap, for example, would leave feeding, hygiene, colour and diet out of the new
  // object.
  const change = (part: Partial<ChildForm['pe']>) => onChange({ pe: { ...pe, ...part } });
  return (
    <>
      <Field title={t('enfant.alimentation')}>
        <Pills
          items={FEEDING.map((way) => ({ ...way, label: t(way.label) }))}
          selected={pe.alimentation}
          onChange={(alimentation) => change({ alimentation })}
        />
      </Field>
      <Field title={t('enfant.hygiene')}>
        <Pills
          items={HYGIENE.map((way) => ({ ...way, label: t(way.label) }))}
          selected={pe.hygiene}
          onChange={(hygiene) => change({ hygiene })}
        />
      </Field>
      <Field title={t('enfant.sieste')}>
        <Pills
          items={[
            { id: 'true', label: t('common.yes'), color: T.indigo },
            { id: 'false', label: t('common.no'), color: T.placeholder },
          ]}
          selected={pe.sieste ? 'true' : 'false'}
          onChange={(nap) => change({ sieste: nap === 'true' })}
        />
      </Field>
      <Field title={t('enfant.couleurProfil')}>
        <View style={styles.colors}>
          {PROFILE_COLORS.map((color, index) => {
            // A stored colour that is not in the palette leaves every dot unselected. The dots
            // have no names, so a screen reader hears their position, counted from 1.
            const selected = color === pe.profile_color;
            return (
              <Pressable
                key={color}
                accessibilityRole="button"
                accessibilityLabel={`${t('enfant.couleur')} ${index + 1}`}
                accessibilityState={{ selected }}
                onPress={() => change({ profile_color: color })}
                style={[styles.ring, selected && { borderColor: color }]}
              >
                <View style={[styles.dot, { backgroundColor: color }]} />
              </Pressable>
            );
          })}
        </View>
      </Field>
      <TextField
        title={t('enfant.regimeAlimentaire')}
        placeholder={t('enfant.regimePlaceholder')}
        value={pe.regime ?? ''}
        onChangeText={(regime) => change({ regime })}
      />
    </>
  );
}

/**
 * The order sets the spoken numbers, so moving a colour renumbers it. Values must differ, since
 * each is also the React key. Being declared below EarlyYears does no harm: it is read on render,
 * after the module has run.
 */
const PROFILE_COLORS = [
  T.orange,
  T.green,
  T.blue,
  T.purple,
  T.pink,
  T.teal,
  T.indigo,
  T.red,
] as const;

/**
 * The ring has a transparent border from the start, so selecting a colour tints it without
 * shifting the layout. Inside it 44 - 2 × 2.5 = 39 points remain, which leaves 3.5 around the dot
 * of 32.
 */
const styles = StyleSheet.create({
  save: { fontSize: 17, fontWeight: '600', color: ink(T.blue) },
  dimmed: { opacity: 0.4 },
  problem: { fontSize: 14, lineHeight: 20, color: ink(T.red) },
  heading: { marginTop: 24, fontSize: 20, fontWeight: '700', color: T.label },
  colors: { flexDirection: 'row', flexWrap: 'wrap', gap: 4 },
  ring: {
    width: 44,
    height: 44,
    borderRadius: 22,
    borderWidth: 2.5,
    borderColor: 'transparent',
    alignItems: 'center',
    justifyContent: 'center',
  },
  dot: { width: 32, height: 32, borderRadius: 16 },
});
