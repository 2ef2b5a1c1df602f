/*
 * Draws the health step of the enrolment form: the child's medical facts in one section, the
 * emergency contact in another. The typed values live in `form`; each control shows its part of it
 * and sends a patch of the changed keys through `change`. The contact section also needs the
 * parents. For a new family the form itself stands in for them, while for an existing one they are
 * first loaded by the selected id. Both ways end in the same `Contact`, which lets `withContact`
 * turn a choice into a patch.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';

import { BLOOD_TYPES } from '@/children/health';
import { fetchFamilyById } from '@/data/families';
import { inLine } from '@/i18n/leftToRight';
import { ink, T } from '@/theme/tokens';
import { InputField, LoadStates, Pills, SkeletonBox, TagField, useLoad } from '@/ui';

import { type Parents, type StepProps, withContact } from '../enrolmentForm';
import { COMMON_ALLERGIES } from '../suggestions';

import { Labelled } from './Labelled';
import { Section } from './Section';

export function HealthStep({ form, change }: StepProps) {
  const { t } = useTranslation();
  // The blood type works as a switch: pressing the pill whose id is already stored writes '' and
  // so clears it, while another id replaces it. `find` narrows the stored text to one of the
  // listed types, so a text that is not in `BLOOD_TYPES` gives undefined and selects no pill.
  return (
    <>
      <Section title={t('profil.ficheSante')}>
        <TagField
          label={t('enfant.allergies')}
          placeholder={t('placeholder.allergies')}
          suggestions={COMMON_ALLERGIES}
          icon="warning"
          values={form.health_allergies}
          onChange={(health_allergies) => change({ health_allergies })}
        />
        <Labelled label={t('enfant.groupeSanguin')}>
          <Pills
            items={BLOOD_TYPES.map((id) => ({ id, label: id, color: T.red }))}
            selected={BLOOD_TYPES.find((one) => one === form.health_blood_type)}
            onChange={(id) =>
              change({ health_blood_type: id === form.health_blood_type ? '' : id })
            }
          />
        </Labelled>
        <InputField
          label={t('enfant.medecin')}
          placeholder={t('enfant.medecin')}
          autoCapitalize="words"
          icon="medkit"
          iconColor={T.red}
          value={form.health_doctor_name}
          onChange={(health_doctor_name) => change({ health_doctor_name })}
        />
        <InputField
          label={t('profil.telephone')}
          placeholder={t('placeholder.telephone')}
          keyboardType="phone-pad"
          icon="call"
          iconColor={T.green}
          value={form.health_doctor_phone}
          onChange={(health_doctor_phone) => change({ health_doctor_phone })}
        />
        <InputField
          label={t('home.assurance')}
          placeholder={t('placeholder.assurance')}
          icon="shield-checkmark"
          value={form.health_insurance_company}
          onChange={(health_insurance_company) => change({ health_insurance_company })}
        />
        <InputField
          label={t('placeholder.numAdherent')}
          placeholder={t('placeholder.numAdherent')}
          icon="card"
          value={form.health_insurance_number}
          onChange={(health_insurance_number) => change({ health_insurance_number })}
        />
        <InputField
          label={t('enfant.traitement')}
          placeholder={t('enfant.traitement')}
          icon="medical"
          iconColor={T.purple}
          value={form.health_current_treatment}
          onChange={(health_current_treatment) => change({ health_current_treatment })}
        />
      </Section>
      <Section title={t('inscription.contactUrgence')}>
        {form.useExistingFamily ? (
          <ContactOfFamily form={form} change={change} />
        ) : (
          <Contact form={form} change={change} parents={form} />
        )}
      </Section>
    </>
  );
}

/** The form knows nothing of the parents of a family that exists. */
function ContactOfFamily({ form, change }: StepProps) {
  // `selectedFamilyId` must be set by the time this component is mounted; the branch in
  // `HealthStep` tests `useExistingFamily` only. The id is the dependency because it is the one
  // value the request is built from.
  const load = useLoad(() => fetchFamilyById(form.selectedFamilyId!), [form.selectedFamilyId]);
  // `Contact` is built inside the function child because it needs the loaded row as its `parents`;
  // a pill pressed without it would have no names or numbers to draw on.
  return (
    <LoadStates load={load} skeleton={<SkeletonBox height={36} />}>
      {(family) => <Contact form={form} change={change} parents={family} />}
    </LoadStates>
  );
}

/**
 * Kept apart from `form` because the source differs: `HealthStep` passes the form twice,
 * `ContactOfFamily` passes the stored family. Both have to satisfy `Parents`.
 */
type ContactProps = StepProps & { parents: Parents };

/**
 * A pressed pill goes through `withContact`, which gets the id, the form and the parents, and its
 * result is handed to `change` as one patch. Only 'autre' opens the three inputs for typing a
 * contact by hand; with any other choice, or none yet, the contact held in the form is shown as
 * plain text.
 */
function Contact({ form, change, parents }: ContactProps) {
  const { t } = useTranslation();
  // Keyed by the ids of the pills, so the caption on screen and the label given to `withContact`
  // are the same text, in the language currently in use.
  const labels = {
    pere: t('inscription.contactPere'),
    mere: t('inscription.contactMere'),
    autre: t('inscription.contactAutre'),
  };
  const { emergency_contact, emergency_phone, emergency_relation, emergencyChoice } = form;
  // An empty `emergencyChoice` becomes null, so no pill is selected. The line of text appears when
  // either part is there: name '' and phone '0612345678' give '0612345678', which differs from '',
  // while two empty parts give '' and hide it. The comparison also yields a plain false, which
  // React Native accepts as a child, whereas a bare string belongs inside `Text`.
  return (
    <>
      <Pills
        items={(['pere', 'mere', 'autre'] as const).map((id) => ({
          id,
          label: labels[id],
          color: T.red,
        }))}
        selected={emergencyChoice || null}
        onChange={(id) => change(withContact(id, labels[id], form, parents))}
      />
      {emergencyChoice === 'autre' ? (
        <>
          <InputField
            label={t('inscription.nomContact')}
            placeholder={t('inscription.nomContact')}
            autoCapitalize="words"
            icon="person"
            value={emergency_contact}
            onChange={(text) => change({ emergency_contact: text })}
          />
          <InputField
            label={t('inscription.telContact')}
            placeholder={t('inscription.telContact')}
            keyboardType="phone-pad"
            icon="call"
            iconColor={T.green}
            value={emergency_phone}
            onChange={(text) => change({ emergency_phone: text })}
          />
          <InputField
            label={t('inscription.lienParente')}
            placeholder={t('inscription.lienParente')}
            icon="heart"
            iconColor={T.pink}
            value={emergency_relation}
            onChange={(text) => change({ emergency_relation: text })}
          />
        </>
      ) : (
        (emergency_contact || emergency_phone) !== '' && (
          <Text style={styles.contact}>{inLine(emergency_contact, emergency_phone)}</Text>
        )
      )}
    </>
  );
}

const styles = StyleSheet.create({ contact: { fontSize: 15, color: ink(T.placeholder) } });
