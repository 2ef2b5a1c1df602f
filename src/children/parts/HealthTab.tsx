/*
 * Shows a child's health record section by section, with a button that opens the same record as a
 * form in a sheet. Allergies, conditions, doctor and vaccinations have their place even without a
 * record, while the other sections appear only when there is something to tell. A saved form leads
 * to `reload`; the vaccinations can also hand back a changed record through `onChanged`.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';

import { ink, T } from '@/theme/tokens';
import { BottomSheet, Button, Icon, Problem, Sec } from '@/ui';

import type { ChildDetail } from '../childFacts';
import type { HealthRecord } from '../health';
import { useHealthForm } from '../useHealthForm';

import { Fact } from './Fact';
import { Dangers, Doctor } from './HealthFacts';
import { HealthFields } from './HealthFields';
import { Vaccinations } from './Vaccinations';

type Props = {
  child: ChildDetail;
  record: HealthRecord | null;
  onChanged: (record: HealthRecord) => void;
  /**
   * Called after the form is saved, and handed to the vaccinations as `onStale`.
   */
  reload: () => void;
};

export function HealthTab({ child, record, onChanged, reload }: Props) {
  const { t } = useTranslation();
  // Without a record each of these is undefined, which hides its section.
  const { blood_type, wears_glasses, current_treatment, has_pai, pai_details, notes } =
    record ?? {};
  // `!!` is there for the texts: an empty string left over by `&&` would stand in a `View` outside
  // any `Text`, which React Native does not allow. The blood type is the last row of its section
  // only when no glasses follow.
  return (
    <View style={styles.tab}>
      <Edit child={child} record={record} onSaved={reload} />
      <Dangers record={record} kind="allergies" />
      <Dangers record={record} kind="chronic_conditions" />
      <Doctor record={record} />
      {has_pai && (
        <Sec title={t('enfant.pai')}>
          <Fact
            icon="document-text-outline"
            color={T.orange}
            title={t('enfant.paiEnCours')}
            subtitle={pai_details}
          />
        </Sec>
      )}
      {!!current_treatment && (
        <Sec title={t('enfant.traitement')}>
          <Fact icon="fitness-outline" color={T.purple} title={current_treatment} />
        </Sec>
      )}
      {(!!blood_type || wears_glasses) && (
        <Sec title={t('enfant.informations')}>
          {!!blood_type && (
            <Fact
              icon="water-outline"
              color={T.blue}
              title={t('enfant.groupeSanguin')}
              subtitle={blood_type}
              last={!wears_glasses}
            />
          )}
          {wears_glasses && (
            <Fact
              icon="glasses-outline"
              color={T.indigo}
              title={t('enfant.portDeLunettes')}
              subtitle={t('enfant.oui')}
            />
          )}
        </Sec>
      )}
      <Vaccinations studentId={child.id} record={record} onChanged={onChanged} onStale={reload} />
      {!!notes && (
        <Sec title={t('enfant.notesSante')}>
          <Text selectable style={styles.notes}>
            {notes}
          </Text>
        </Sec>
      )}
    </View>
  );
}

type EditProps = { child: ChildDetail; record: HealthRecord | null; onSaved: () => void };

/** The record's form in a sheet. */
function Edit({ child, record, onSaved }: EditProps) {
  const { t } = useTranslation();
  const [open, setOpen] = useState(false);
  // The hook gets the record as it is now and owns the form, the failure and the saving state; the
  // only state kept here is whether the sheet is open.
  const { form, setForm, problem, saving, begin, save } = useHealthForm(child, record);

  // `begin` belongs to each opening and comes before the sheet is shown. Another way to open the
  // sheet would have to call it too.
  const openEditHealth = () => {
    begin();
    setOpen(true);
  };
  // Closing and reloading are handed to `save` as a callback instead of following the call, so
  // they wait until the hook runs them. Until then the sheet stays open with what was typed.
  const handleSaveHealth = () =>
    save(() => {
      setOpen(false);
      onSaved();
    });

  // While saving, the sheet is held still: it does not close, Cancel is disabled and the fields
  // take no touches, so the form on screen stays the one being saved. `keyboardShouldPersistTaps`
  // lets a pill or switch react to the first tap while the keyboard is up, instead of that tap
  // only closing it.
  return (
    <>
      <Pressable
        accessibilityRole="button"
        hitSlop={8}
        onPress={openEditHealth}
        style={({ pressed }) => [styles.edit, pressed && styles.pressed]}
      >
        <Icon name="pencil-outline" size={16} color={T.blue} />
        <Text style={styles.editLabel}>{t('common.edit')}</Text>
      </Pressable>
      <BottomSheet
        visible={open}
        // Closed while saving, it could not tell a failure.
        onClose={() => !saving && setOpen(false)}
        title={t('enfant.modifierSante')}
        footer={
          <>
            <Problem text={problem && t('journal.erreurSauvegarde')} />
            <View style={styles.buttons}>
              <Button
                label={t('common.cancel')}
                color={T.bg}
                textColor={T.secondary}
                disabled={saving}
                onPress={() => setOpen(false)}
                style={styles.button}
              />
              <Button
                label={t('common.save')}
                loading={saving}
                onPress={handleSaveHealth}
                style={styles.button}
              />
            </View>
          </>
        }
      >
        <ScrollView nestedScrollEnabled keyboardShouldPersistTaps="handled" style={styles.fields}>
          <View pointerEvents={saving ? 'none' : 'auto'}>
            <HealthFields form={form} onChange={setForm} />
          </View>
        </ScrollView>
      </BottomSheet>
    </>
  );
}

/**
 * `fields` limits the form's height to 400 and lets it scroll inside, while the problem text and
 * the buttons stay in the footer, outside the scrolled part.
 */
const styles = StyleSheet.create({
  tab: { paddingTop: 8 },
  edit: {
    alignSelf: 'flex-end',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    minHeight: 40,
    marginHorizontal: 16,
  },
  pressed: { opacity: 0.5 },
  editLabel: { fontSize: 15, fontWeight: '600', color: ink(T.blue) },
  notes: { padding: 16, fontSize: 16, lineHeight: 23, color: T.label },
  fields: { maxHeight: 400 },
  buttons: { flexDirection: 'row', gap: 10, marginTop: 14 },
  button: { flex: 1 },
});
