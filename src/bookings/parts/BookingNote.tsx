/*
 * Chooses one of three notes from the booking rules.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';

import { T } from '@/theme/tokens';

import type { MealRules } from '../mealRules';

/** When the booking holds, and where its price shows up. */
export function BookingNote({ rules }: { rules: MealRules }) {
  const { t } = useTranslation();
  const { autoConfirm, billingVisible } = rules;
  // Manual confirmation is tested first: while the school still has to confirm, the note is the
  // same whether or not billing is visible.
  return (
    <Text style={styles.note}>
      {!autoConfirm
        ? t('cantine.noteManuel')
        : t(billingVisible ? 'cantine.noteAutoFacture' : 'cantine.noteAuto')}
    </Text>
  );
}

const styles = StyleSheet.create({
  note: { marginBottom: 16, fontSize: 14, lineHeight: 20, color: T.secondary },
});
