/*
 * Shows the health file of the child named in the route, and puts a form in its place while it is
 * being edited. Reading page and form share one load of record and child, and the vaccinations
 * section is built once in the screen and placed in whichever is shown. Leaving the form, by
 * cancelling or after a successful save, fetches the file again, so the reading page follows the
 * stored state and not the form's.
 */
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { fetchHealthRecord } from '@/data/health';
import { fetchStudentDetail } from '@/data/students';
import { inLine } from '@/i18n/leftToRight';
import { getSchoolId } from '@/session/useAuth';
import { R, T } from '@/theme/tokens';
import {
  Avatar,
  Button,
  EmptyState,
  FormScroll,
  initialsOf,
  type Load,
  LoadScroll,
  nameOf,
  Problem,
  RowTexts,
  ScreenHeader,
  Sec,
  SkeletonSec,
  useLoad,
} from '@/ui';

import { type ChildDetail, profileColor } from './childFacts';
import type { HealthRecord } from './health';
import { Fact } from './parts/Fact';
import { Dangers, Doctor, Unknown } from './parts/HealthFacts';
import { HealthFields } from './parts/HealthFields';
import { Vaccinations } from './parts/Vaccinations';
import { useHealthForm } from './useHealthForm';

/**
 * A null record means that nothing has been filled in for the child yet. The page still lists its
 * sections then, with an empty state below them, and the form can be opened all the same.
 */
type File = { record: HealthRecord | null; child: ChildDetail };

/** A child's health file, for its parents to read and to keep up to date. */
export function ParentSanteScreen() {
  const { studentId = '' } = useLocalSearchParams<{ studentId?: string }>();
  const { t } = useTranslation();
  // Both requests go to useLoad under the names of File's fields and count as one load, so the
  // page never has a record without the child it belongs to. Another studentId loads both again.
  const load = useLoad<File>(
    () => ({
      record: fetchHealthRecord(getSchoolId(), studentId),
      child: fetchStudentDetail(studentId),
    }),
    [studentId],
  );
  const [editing, setEditing] = useState(false);
  // Falsy until the file has loaded. A change made in this section replaces the record in the
  // loaded data without a new request and leaves the child as it was; onStale fetches everything
  // again instead. The section needs the screen's load for both, which is why it is built here and
  // handed to the form ready-made.
  const vaccinations = load.data && (
    <Vaccinations
      studentId={studentId}
      record={load.data.record}
      onChanged={(record) => load.update((now) => ({ ...now, record }))}
      onStale={load.reload}
    />
  );

  // The form needs loaded data as well as the editing flag; otherwise LoadScroll takes the place
  // and can show its skeleton or error. Switching back unmounts the form together with the state
  // its hook holds, so the next edit starts from the data loaded by then.
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('profil.ficheSante')} />
      {load.data && editing ? (
        <Form
          {...load.data}
          onClose={() => {
            setEditing(false);
            // Also after "cancel": a save without an answer may have arrived.
            load.reload();
          }}
          vaccinations={vaccinations}
        />
      ) : (
        <LoadScroll
          load={load as Load<File>}
          skeleton={
            <>
              <SkeletonSec cells={2} />
              <SkeletonSec cells={1} />
              <SkeletonSec cells={1} />
            </>
          }
        >
          {({ record, child }) => (
            <>
              <ChildCard child={child}>
                <Button
                  icon="pencil-outline"
                  label={t('common.edit')}
                  color={`${T.blue}12`}
                  textColor={T.blue}
                  onPress={() => setEditing(true)}
                />
              </ChildCard>
              <Facts record={record} />
              {vaccinations}
              {!record && <EmptyState icon="medkit-outline" title={t('profil.nonRenseigne')} />}
            </>
          )}
        </LoadScroll>
      )}
    </View>
  );
}

/**
 * The children go below the child's name. The reading page puts its edit button there, and the
 * form leaves the place empty.
 */
type CardProps = { child: ChildDetail; children?: React.ReactNode };

/**
 * A child may have no class, or a class without a level; the missing part reaches inLine as
 * undefined.
 */
const ChildCard = ({ child, children }: CardProps) => (
  <View style={styles.card}>
    <View style={styles.child}>
      <Avatar
        uri={child.photo_url}
        initials={initialsOf(child)}
        size={52}
        color={profileColor(child)}
      />
      <RowTexts
        title={nameOf(child)}
        detail={inLine(child.class?.name, child.class?.level?.name)}
        size={18}
      />
    </View>
    {children}
  </View>
);

/**
 * A null record goes through the same sections as an empty one. Most fall back to Unknown, but
 * glasses read "no" when nothing is stored, and insurance is left out altogether. The details of a
 * PAI appear only while has_pai is set, even if some text is stored.
 */
function Facts({ record }: { record: HealthRecord | null }) {
  const { t } = useTranslation();
  // Destructuring null would throw; the empty object makes all five values undefined instead.
  const { blood_type, current_treatment, notes, insurance_company, insurance_number } =
    record ?? {};
  // For insurance, company "X" with number "12" gives the title X and the subtitle 12. The number
  // alone moves up to the title and leaves no subtitle, so it is not shown twice. The non-null
  // assertion holds because the section is drawn only when one of the two is filled.
  return (
    <>
      <Dangers record={record} kind="allergies" />
      <Dangers record={record} kind="chronic_conditions" />
      <Doctor record={record} />
      <Sec title={t('enfant.groupeSanguin')}>
        {blood_type ? <Fact icon="water-outline" color={T.blue} title={blood_type} /> : <Unknown />}
      </Sec>
      <Sec title={t('enfant.portDeLunettes')}>
        <Fact
          icon="glasses-outline"
          color={T.indigo}
          title={t(record?.wears_glasses ? 'enfant.oui' : 'enfant.non')}
        />
      </Sec>
      <Sec title={t('enfant.traitement')}>
        {current_treatment ? (
          <Fact icon="fitness-outline" color={T.purple} title={current_treatment} />
        ) : (
          <Unknown />
        )}
      </Sec>
      <Sec title={t('enfant.pai')}>
        {record?.has_pai ? (
          <Fact
            icon="document-text-outline"
            color={T.orange}
            title={t('enfant.paiEnCours')}
            subtitle={record.pai_details}
          />
        ) : (
          <Unknown />
        )}
      </Sec>
      <Sec title={t('enfant.notesSante')}>
        {notes ? (
          <Text selectable style={styles.notes}>
            {notes}
          </Text>
        ) : (
          <Unknown />
        )}
      </Sec>
      {(!!insurance_company || !!insurance_number) && (
        <Sec title={t('home.assurance')}>
          <Fact
            icon="shield-outline"
            color={T.teal}
            title={insurance_company || insurance_number!}
            subtitle={insurance_company && insurance_number}
          />
        </Sec>
      )}
    </>
  );
}

/**
 * The fields of File are spread in from the loaded data, so the form is never mounted without a
 * child.
 */
type FormProps = File & {
  onClose: () => void;
  vaccinations: React.ReactNode;
};

function Form({ record, child, onClose, vaccinations }: FormProps) {
  const { t } = useTranslation();
  // The hook is given onClose through save and calls it on success. A refused save keeps the form
  // open, with the problem shown in the footer above the buttons.
  const { form, setForm, problem, saving, save } = useHealthForm(child, record);
  // While a save is running the fields are inert and cancel is disabled, so the form can neither
  // change nor close by hand before the answer is there.
  return (
    <FormScroll
      inert={saving}
      footer={
        <>
          <Problem text={problem} />
          <View style={styles.buttons}>
            <Button
              label={t('common.cancel')}
              color={T.card}
              textColor={T.secondary}
              disabled={saving}
              onPress={onClose}
              style={styles.cancel}
            />
            <Button
              label={t('common.save')}
              loading={saving}
              onPress={() => save(onClose)}
              style={styles.save}
            />
          </View>
        </>
      }
    >
      <View style={styles.edited}>
        <ChildCard child={child} />
      </View>
      <HealthFields form={form} onChange={setForm} />
      <View style={styles.vaccinations}>{vaccinations}</View>
    </FormScroll>
  );
}

/**
 * The -20 under "edited" takes back the card's own bottom margin of 20, and the -16 at its sides
 * the card's 16, so a change to the card's margins has to be made there too. In the footer, save
 * gets two thirds of the free width and cancel one third.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  card: {
    gap: 14,
    marginHorizontal: 16,
    marginBottom: 20,
    padding: 14,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  child: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  notes: { padding: 16, fontSize: 16, lineHeight: 23, color: T.label },
  buttons: { flexDirection: 'row', gap: 10 },
  cancel: { flex: 1 },
  save: { flex: 2 },
  // The form's own margin stands in for that of the cards.
  edited: { marginHorizontal: -16, marginTop: 16, marginBottom: -20 },
  vaccinations: { marginHorizontal: -16, marginTop: 24 },
});
