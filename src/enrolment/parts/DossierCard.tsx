/*
 * Draws one dossier as a pressable card with the child's name, one parent's name, the submission
 * date if there is one, and a badge. The bar and the badge take their colour from the same
 * dossierState result, so they agree.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { inWords } from '@/i18n/dates';
import { ink, T } from '@/theme/tokens';
import { ListCard } from '@/ui';

import { type Dossier, dossierState } from '../dossier';

import { StateBadge } from './StateBadge';

type Props = { dossier: Dossier; onOpen: (id: string) => void };

/**
 * memo skips a render while both props are the same by reference, so it helps just when the parent
 * hands in a stable onOpen; since the id is passed to it, one function can serve a whole list.
 */
export const DossierCard = memo(function DossierCard({ dossier, onOpen }: Props) {
  const { t } = useTranslation();
  const { id, child_first_name, child_last_name, families, submitted_at } = dossier;
  const state = dossierState(dossier);
  return (
    <ListCard onPress={() => onOpen(id)} style={styles.card}>
      <View style={[styles.bar, { backgroundColor: state.color }]} />
      <View style={styles.texts}>
        <Text style={styles.name}>{`${child_first_name} ${child_last_name}`}</Text>
        <Text style={styles.small}>{families.father_name ?? families.mother_name ?? '—'}</Text>
        {submitted_at && <Text style={styles.small}>{inWords(submitted_at, 'd MMM yyyy')}</Text>}
      </View>
      <StateBadge icon={state.icon} label={t(state.label)} color={state.color} />
    </ListCard>
  );
});

/**
 * The bar lies outside the layout, so the card's start padding of 18 is what keeps the texts clear
 * of its width of 4.
 */
const styles = StyleSheet.create({
  card: { paddingStart: 18, overflow: 'hidden' },
  bar: { position: 'absolute', start: 0, top: 0, bottom: 0, width: 4 },
  texts: { flex: 1, gap: 2 },
  name: { fontSize: 16, fontWeight: '600', color: T.label },
  small: { fontSize: 13, color: ink(T.placeholder) },
});
