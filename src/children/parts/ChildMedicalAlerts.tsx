/*
 * Turns a health record into a row of small coloured chips. The blood type comes first, then
 * allergies, chronic conditions, the current treatment, the PAI and glasses. Each chip carries its
 * own icon, text and colour, but all share one onPress, so a press does not tell which chip it
 * was. Nothing is drawn without a record or when it yields no chips.
 */
import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { ink, T } from '@/theme/tokens';
import { AnimatedPress, Icon, type IconName } from '@/ui';

import type { HealthRecord } from '../health';

/**
 * color serves the icon as it is, the text through ink, and the background with an alpha of 15
 * appended, so it must be a six-digit hex colour.
 */
type Chip = { icon: IconName; label: string; color: string };

/**
 * Returning an empty or a one-item array lets flatMap filter and convert in one pass. [' nuts ', '
 * ', null] gives one chip, 'nuts', and a null list gives none.
 */
const listed = (texts: readonly (string | null)[] | null, icon: IconName, color: string): Chip[] =>
  (texts ?? []).flatMap((text) => {
    const label = text?.trim();
    return label ? [{ icon, label, color }] : [];
  });

/**
 * The order of the statements is the order on the screen. A single treatment is wrapped in an
 * array so that it gets the same trimming as the lists.
 */
function medicalChips(health: HealthRecord, t: TFunction): Chip[] {
  const { blood_type, allergies, chronic_conditions, current_treatment } = health;
  const chips = [
    ...listed(allergies, 'warning-outline', T.red),
    ...listed(chronic_conditions, 'pulse-outline', T.orange),
    ...listed([current_treatment], 'fitness-outline', T.purple),
  ];
  // unshift puts this before the chips gathered above, while the later ones are pushed behind
  // them.
  if (blood_type) chips.unshift({ icon: 'water-outline', label: blood_type, color: T.blue });
  if (health.has_pai) {
    const label = t('enfant.medicalChipPai');
    chips.push({ icon: 'document-text-outline', label, color: T.orange });
  }
  if (health.wears_glasses) {
    const label = t('enfant.medicalChipGlasses');
    chips.push({ icon: 'glasses-outline', label, color: T.indigo });
  }
  return chips;
}

type Props = {
  health: HealthRecord | null;
  onPress: () => void;
  /** Inside a header. */
  compact?: boolean;
};

/** What everybody round the child must keep in mind. */
export function ChildMedicalAlerts({ health, onPress, compact = false }: Props) {
  const { t } = useTranslation();
  const chips = health ? medicalChips(health, t) : [];
  // An empty row would still take up its margins, so nothing at all is returned. The hook stands
  // above this line because it has to run on each render.
  if (chips.length === 0) return null;
  return (
    <View style={[styles.row, compact ? styles.compact : styles.full]}>
      {chips.map(({ icon, label, color }, index) => (
        <AnimatedPress
          key={index}
          accessibilityRole="button"
          accessibilityLabel={label}
          hitSlop={{ top: 6, bottom: 6 }}
          scaleDown={0.95}
          onPress={onPress}
          style={[styles.chip, { backgroundColor: `${color}15` }]}
        >
          <Icon name={icon} size={12} color={color} />
          <Text numberOfLines={1} style={[styles.label, { color: ink(color) }]}>
            {label}
          </Text>
        </AnimatedPress>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap' },
  full: { gap: 6, marginHorizontal: 16, marginVertical: 10 },
  compact: { gap: 5, marginEnd: 8, marginVertical: 4 },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    maxWidth: '100%',
    paddingHorizontal: 8,
    paddingVertical: 4,
    borderRadius: 10,
  },
  label: { flexShrink: 1, fontSize: 11, fontWeight: '700' },
});
