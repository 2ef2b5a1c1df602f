/*
 * Shows a parent the main entries of the form once more before sending. The form holds ids, so the
 * feeding, the services and the duration are first turned into words; the level's name comes ready
 * from the caller. The rows then go to `Facts` as pairs of caption and value.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { FEEDING } from '@/children/vocabulary';
import { inWords } from '@/i18n/dates';
import { R, T } from '@/theme/tokens';

import { countDocuments, type EnrolmentForm, type PricedFee } from '../enrolmentForm';
import { DURATIONS } from '../firstInvoice';
import { Facts } from './Facts';
import { Hint } from './Hint';
import { Section } from './Section';

type Props = {
  form: EnrolmentForm;
  fees: readonly PricedFee[];
  levelName: string | undefined;
};

/** What a parent is about to send. */
export function RecapStep({ form, fees, levelName }: Props) {
  const { t } = useTranslation();
  // Undefined when the stored id is not in the list; the row below then passes undefined on
  // instead of translating.
  const feeding = FEEDING.find(({ id }) => id === form.pe_alimentation);
  const comma = t('journal.listSeparator');
  // Services follow the order of `fees`, not that of choosing: with fees a, b, c and the choice
  // [c, a], the row names a, then c. A chosen id that `fees` lacks is left out.
  const rows = [
    [t('profil.prenom'), form.child_first_name],
    [t('profil.nom'), form.child_last_name],
    [t('home.dateNaissance'), dayText(form.child_birth_date)],
    [t('enfant.genre'), t(form.child_gender === 'M' ? 'home.garcon' : 'home.fille')],
    [t('enfant.alimentation'), feeding && t(feeding.label)],
    [t('enfant.allergies'), form.health_allergies.join(comma)],
    [t('enfant.medecin'), form.health_doctor_name.trim()],
    [t('inscription.parentChooseLevel'), levelName],
    [
      t('inscription.parentChooseServices'),
      fees
        .filter(({ id }) => form.preferred_services.includes(id))
        .map(({ name }) => name)
        .join(comma),
    ],
    [t('inscription.parentChooseDuration'), t(DURATIONS[form.preferred_duration])],
    [t('inscription.stepDocuments'), `${countDocuments(form)} ${t('common.ok')}`],
  ] as const;
  return (
    <>
      <Hint text={t('inscription.parentInfo')} />
      <Section title={t('inscription.stepRecap')}>
        <View style={styles.card}>
          <Facts rows={rows} />
        </View>
      </Section>
    </>
  );
}

/**
 * An empty day is returned as it is, so `inWords` is not asked to format ''.
 */
export const dayText = (day: string) => day && inWords(day, 'd MMMM yyyy');

const styles = StyleSheet.create({
  card: { paddingHorizontal: 14, borderRadius: R.cell, backgroundColor: T.card },
});
