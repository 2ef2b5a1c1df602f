/*
 * Asks who the child is and how it eats and keeps clean. Each field is controlled: it shows a
 * value from the form and hands its new value to change as an object with that one key, so no
 * field touches another. The step keeps no copy, and what was typed is still there when it is
 * drawn again from the same form.
 */
import { useTranslation } from 'react-i18next';

import { FEEDING, HYGIENE } from '@/children/vocabulary';
import { T } from '@/theme/tokens';
import { DatePickerField, InputField, Pills } from '@/ui';

import type { StepProps } from '../enrolmentForm';
import { Labelled } from './Labelled';
import { Section } from './Section';

/**
 * The stars mark the two names as required, but nothing here checks them or holds back an empty
 * value. Choices are stored as ids, and their labels are translated while drawing, so another
 * language leaves the form as it is.
 */
export function ChildStep({ form, change }: StepProps) {
  const { t } = useTranslation();
  // Trimmed for the heading alone; the field keeps the spaces as typed, or one could not type a
  // space between two names. A name of nothing but spaces counts as empty, and the second section
  // then has its general title.
  const first = form.child_first_name.trim();
  return (
    <>
      <Section title={t('home.infosEnfant')}>
        <InputField
          label={`${t('profil.prenom')} *`}
          placeholder={t('profil.prenom')}
          autoCapitalize="words"
          icon="person"
          value={form.child_first_name}
          onChange={(child_first_name) => change({ child_first_name })}
        />
        <InputField
          label={`${t('profil.nom')} *`}
          placeholder={t('profil.nom')}
          autoCapitalize="words"
          icon="person"
          value={form.child_last_name}
          onChange={(child_last_name) => change({ child_last_name })}
        />
        <Labelled label={t('home.dateNaissance')}>
          <DatePickerField
            placeholder={t('home.dateNaissance')}
            value={form.child_birth_date}
            onChange={(child_birth_date) => change({ child_birth_date })}
          />
        </Labelled>
        <Labelled label={t('enfant.genre')}>
          <Pills
            items={[
              { id: 'M', label: t('home.garcon'), icon: 'male', color: T.blue },
              { id: 'F', label: t('home.fille'), icon: 'female', color: T.pink },
            ]}
            selected={form.child_gender}
            onChange={(child_gender) => change({ child_gender })}
          />
        </Labelled>
      </Section>
      <Section title={first ? `${first} ${form.child_last_name.trim()}` : t('enfant.profilPE')}>
        <Labelled label={t('enfant.alimentation')}>
          <Pills
            items={FEEDING.map(({ id, label }) => ({ id, label: t(label), color: T.orange }))}
            selected={form.pe_alimentation}
            onChange={(pe_alimentation) => change({ pe_alimentation })}
          />
        </Labelled>
        <Labelled label={t('enfant.hygiene')}>
          <Pills
            items={HYGIENE.map(({ id, label }) => ({ id, label: t(label), color: T.teal }))}
            selected={form.pe_hygiene}
            onChange={(pe_hygiene) => change({ pe_hygiene })}
          />
        </Labelled>
      </Section>
    </>
  );
}
