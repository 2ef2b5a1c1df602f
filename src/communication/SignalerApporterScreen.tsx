/*
 * A form that asks families to bring items. One draft object holds all the choices, and each field
 * reports its part as a partial change that is merged into it. requestsOf turns the draft and the
 * loaded classes into what createSupplyRequest is given, and the same result decides whether
 * sending is possible. The catalogue, the classes and the preselected child load independently of
 * each other.
 */
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { type AccessibleClass, fetchAccessibleClasses } from '@/data/classes';
import { ok } from '@/data/result';
import { fetchStudentDetail } from '@/data/students';
import { createSupplyRequest, fetchSupplyItemTypes } from '@/data/supplies';
import { getSchoolId, getUserId } from '@/session/useAuth';
import { ink, R, T } from '@/theme/tokens';
import {
  Button,
  ClassChildList,
  DatePickerField,
  Field,
  FormScroll,
  Icon,
  type IdOf,
  LevelClassPicker,
  LoadStates,
  Pills,
  Problem,
  ScreenHeader,
  SkeletonBox,
  SkeletonFilterChips,
  TextField,
  useLoad,
  useSave,
} from '@/ui';

import { SupplyItems } from './parts/SupplyItems';
import { SupplyTile, TileGrid } from './parts/SupplyTile';
import {
  classInView,
  levelsOf,
  newSupplyDraft,
  requestsOf,
  type SupplyDraft,
  targetedClasses,
} from './supplyDraft';

/**
 * Each id is the value stored as the draft's target, and each label is a translation key. `as
 * const` keeps the ids literal, so that choosing a tile yields a valid target rather than any
 * string.
 */
const TARGETS = [
  { id: 'student', label: 'supply.pourEnfantCourt', icon: 'person-outline' },
  { id: 'class', label: 'supply.pourClasse', icon: 'people-outline' },
  { id: 'level', label: 'supply.pourNiveau', icon: 'layers-outline' },
  { id: 'school', label: 'supply.pourEcole', icon: 'school-outline' },
] as const;

/** Asks families to bring things. */
export function SignalerApporterScreen() {
  const { t } = useTranslation();
  // Both are optional and only preselect. A student without a class costs one more read, which
  // finds the class the child list should start with.
  const { studentId, classId } = useLocalSearchParams<{ studentId?: string; classId?: string }>();
  // The initializer runs on the first render only, so later changes of the route parameters do not
  // overwrite what was filled in.
  const [draft, setDraft] = useState(() => newSupplyDraft(studentId, classId));
  // Merges into the latest draft rather than the rendered one, so two changes in quick succession
  // both survive.
  const change = (values: Partial<SupplyDraft>) => setDraft((now) => ({ ...now, ...values }));
  const saving = useSave({
    title: t('supply.ajouterDemande'),
    message: t('supply.demandeCreee'),
    leaveAfter: 1200,
  });
  const { target } = draft;

  const catalogue = useLoad(async () => fetchSupplyItemTypes(getSchoolId()), []);
  // The list of children reads the classes itself.
  const forChild = target === 'student';
  // For single children this answers with an empty list and makes no call. The dependency is the
  // boolean, not the target, so moving between class, level and school does not load the classes
  // again.
  const classes = useLoad(
    async () =>
      forChild ? ok<AccessibleClass[]>([]) : fetchAccessibleClasses(getSchoolId(), getUserId()),
    [forChild],
  );
  // So that the preselected child is seen.
  const preselected = useLoad(
    async () => (studentId && !classId ? fetchStudentDetail(studentId) : ok(null)),
    [studentId, classId],
  );
  // Classes that are not loaded yet count as none. The source of ids is a parameter because the
  // function has two uses: sending passes the idOf of the save, while the button passes String as
  // a placeholder, since it only looks at the length. A length of 0 means there is nothing to
  // send, and the button is disabled.
  const requests = (idOf: IdOf) =>
    requestsOf(
      draft,
      classes.data ?? [],
      { school_id: getSchoolId(), reported_by: getUserId() },
      idOf,
    );
  // Built at the press, from the draft as it was last rendered.
  const send = () => saving.save((idOf) => createSupplyRequest(...requests(idOf)));
  // Keeps the button disabled after success, so the same request cannot be sent twice while the
  // screen is still showing.
  const saved = saving.state === 'saved';

  // The form takes no input unless the save is in its ready state. Choosing a target other than
  // 'student' empties childIds: two chosen children are gone after a press on 'class', and going
  // back to 'student' starts with none. Pressing 'student' again keeps them. The other fields of
  // the draft are left as they are.
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('supply.ajouterDemande')} />
      <FormScroll
        inert={saving.state !== 'ready'}
        footer={
          <>
            <Problem text={saving.problem} />
            <Button
              icon="paper-plane-outline"
              label={t('supply.envoyer')}
              loading={saving.state === 'saving'}
              disabled={requests(String).length === 0 || saved}
              onPress={send}
              style={styles.send}
            />
          </>
        }
      >
        <View style={styles.emblem}>
          <Icon name="cube-outline" size={40} color={T.purple} />
        </View>
        <Field title={t('supply.ciblage')}>
          <TileGrid>
            {TARGETS.map(({ id, label, icon }) => (
              <SupplyTile
                key={id}
                icon={icon}
                color={T.blue}
                label={t(label)}
                selected={id === target}
                onPress={() =>
                  change({ target: id, childIds: id === 'student' ? draft.childIds : [] })
                }
              />
            ))}
          </TileGrid>
        </Field>
        {forChild ? (
          <ClassChildList
            variant="journal"
            initialClassId={classId ?? preselected.data?.class_id}
            selected={draft.childIds}
            onChange={(childIds) => change({ childIds })}
          />
        ) : (
          <LoadStates load={classes} skeleton={<SkeletonFilterChips count={3} />}>
            {(rows) => <ClassTarget draft={draft} classes={rows} onChange={change} />}
          </LoadStates>
        )}
        <Field title={t('supply.selectionnerItem')}>
          <LoadStates
            load={catalogue}
            skeleton={<SkeletonBox height={140} borderRadius={R.cell} />}
            empty={<Text style={styles.hint}>{t('supply.aucunItemActif')}</Text>}
          >
            {(types) => (
              <SupplyItems
                types={types}
                items={draft.items}
                onChange={(items) => change({ items })}
              />
            )}
          </LoadStates>
        </Field>
        <TextField
          title={t('supply.notes')}
          placeholder={t('supply.notesPlaceholder')}
          value={draft.notes}
          onChangeText={(notes) => change({ notes })}
          multiline
        />
        <Field title={t('supply.dateLimite')}>
          <DatePickerField
            placeholder={t('supply.dateLimitePlaceholder')}
            value={draft.dueDate}
            onChange={(dueDate) => change({ dueDate })}
          />
          {draft.dueDate !== '' && <Text style={styles.hint}>{t('supply.rappelsAuto')}</Text>}
        </Field>
        <Urgent on={draft.urgent} onChange={(urgent) => change({ urgent })} />
      </FormScroll>
    </View>
  );
}

/**
 * The draft belongs to the screen; onChange takes only the fields that differ.
 */
type TargetProps = {
  draft: SupplyDraft;
  classes: readonly AccessibleClass[];
  onChange: (values: Partial<SupplyDraft>) => void;
};

/**
 * Shows the picker that fits the target: classes for 'class', levels for 'level'. For 'school'
 * there is nothing to pick and only the number of classes appears.
 */
function ClassTarget({ draft, classes, onChange }: TargetProps) {
  const { t } = useTranslation();
  const { target, level } = draft;
  // Counted from the draft and the loaded classes at each render, so the hint follows the choice.
  // It is left out at 0, and for 'class', where the picker already shows the selection.
  const count = targetedClasses(draft, classes).length;
  return (
    <>
      {target === 'class' && (
        <Field title={t('enfant.classe')}>
          <LevelClassPicker
            variant="journal"
            classes={classes}
            selectedClassId={classInView(draft, classes)?.id}
            onSelect={(classId) => onChange({ classId })}
          />
        </Field>
      )}
      {target === 'level' && (
        <Field title={t('supply.niveau')}>
          <Pills
            items={levelsOf(classes).map((name) => ({ id: name, label: name }))}
            selected={level}
            onChange={(name) => onChange({ level: name })}
          />
        </Field>
      )}
      {target !== 'class' && count > 0 && (
        <Text style={styles.hint}>{t('supply.cibleClasses', { count })}</Text>
      )}
    </>
  );
}

/**
 * Holds no state of its own: a press reports the opposite of `on`, and the look changes once the
 * draft comes back. The role and aria-checked tell a screen reader what the colours and the radio
 * icon show to the eye.
 */
function Urgent({ on, onChange }: { on: boolean; onChange: (on: boolean) => void }) {
  const { t } = useTranslation();
  return (
    <Pressable
      accessibilityRole="switch"
      aria-checked={on}
      onPress={() => onChange(!on)}
      style={({ pressed }) => [styles.urgent, on && styles.urgentOn, pressed && styles.pressed]}
    >
      <Icon name="warning-outline" size={22} color={on ? T.red : T.placeholder} />
      <Text style={[styles.urgentLabel, on && styles.urgentText]}>{t('supply.urgent')}</Text>
      <Icon
        name={on ? 'radio-button-on' : 'radio-button-off'}
        size={24}
        color={on ? T.red : T.g3}
      />
    </Pressable>
  );
}

/**
 * The digits appended to a colour are its opacity in hexadecimal: 15 is 21 of 255, about 8%, and
 * 10 is about 6%. This needs colour tokens written with six hex digits. The urgent row has a
 * border in the card's colour even when off, so that switching it on recolours the edge without
 * moving the content.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  emblem: {
    alignSelf: 'center',
    width: 72,
    height: 72,
    marginTop: 16,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: `${T.purple}15`,
  },
  hint: { marginTop: 8, fontSize: 14, lineHeight: 20, color: T.secondary },
  urgent: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 56,
    marginTop: 20,
    paddingHorizontal: 14,
    borderWidth: 1.5,
    borderColor: T.card,
    borderRadius: R.cell,
    backgroundColor: T.card,
  },
  urgentOn: { borderColor: T.red, backgroundColor: `${T.red}10` },
  urgentLabel: { flex: 1, fontSize: 16, fontWeight: '600', color: T.label },
  urgentText: { color: ink(T.red) },
  pressed: { opacity: 0.7 },
  send: { minHeight: 54 },
});
