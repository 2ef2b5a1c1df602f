/*
 * Groups classes by level and lets somebody choose one class, tick several, or take all. The
 * selection belongs to the caller and comes in through props; only the open level is state here.
 * Each render derives a proposed level from the selection, which fills the state only while no
 * level is open. Presses on pills change the open level, report to the caller, or do both.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { groupNameOf } from '@/i18n/names';
import { ink, T } from '@/theme/tokens';

import { classLevels, type ClassRow, LEVEL_COLORS, levelOf } from './classLevels';
import { Icon, type IconName } from './Icon';
import { VariantPress } from './VariantPress';

type Variant = 'default' | 'journal';

type Props = {
  classes: readonly ClassRow[];
  selectedClassId?: string | null;
  /** `byLevel`: the first class of a level whose pill was pressed. */
  onSelect?: (classId: string, byLevel?: boolean) => void;
  /**
   * The pill for all classes needs both this and `onSelectAll`.
   */
  showAll?: boolean;
  onSelectAll?: () => void;
  allSelected?: boolean;
  variant?: Variant;
  /** When given, several classes can be ticked. */
  selectedClassIds?: readonly string[];
  onToggleClass?: (classId: string) => void;
  /**
   * Gets the ids of the whole open level, ticked or not; the caller decides whether to add or
   * remove them.
   */
  onToggleLevel?: (classIds: string[]) => void;
};

/** Two rows of pills: the levels, and the classes of the open level. */
export function LevelClassPicker({
  classes,
  selectedClassId,
  onSelect,
  showAll = false,
  onSelectAll,
  allSelected = false,
  variant = 'default',
  selectedClassIds,
  onToggleClass,
  onToggleLevel,
}: Props) {
  const { t } = useTranslation();
  const levels = classLevels(classes);

  // With several ticks the first one decides which level is proposed. An empty list finds no class
  // and so leads to the first level.
  const reference = selectedClassIds ? selectedClassIds[0] : selectedClassId;
  const referenceClass = classes.find(({ id }) => id === reference);
  // Null when everything is selected or there are no levels. A class without a level also falls
  // back to the first one.
  const proposed = allSelected
    ? null
    : referenceClass?.level
      ? levelOf(referenceClass)
      : (levels[0]?.name ?? null);
  const [open, setOpen] = useState(proposed);
  const [lastProposed, setLastProposed] = useState(proposed);
  // State set while rendering makes React render again at once, before the pills are drawn.
  // `lastProposed` has to follow, or this would repeat without end. A level already open stays
  // open; only null is filled, as when the classes arrive after the first render or "all" is left.
  if (proposed !== lastProposed) {
    setLastProposed(proposed);
    if (open === null) setOpen(proposed);
  }

  const journal = variant === 'journal';
  // The journal variant stays a single choice even if `selectedClassIds` is given. From here on,
  // `ticked` being undefined means single choice.
  const ticked = journal ? undefined : selectedClassIds;
  // Empty, and so without a second row, when all are selected or the open level is no longer among
  // the classes.
  const openClasses = allSelected ? [] : (levels.find(({ name }) => name === open)?.classes ?? []);
  const openColor = LEVEL_COLORS[open ?? ''] ?? T.indigo;
  // `every` is true for an empty list, but the pill that uses this appears only with two classes
  // or more.
  const wholeLevel = openClasses.every(({ id }) => ticked?.includes(id));

  // A level of 4 classes reads "(4)" after its name with no ticks, and "(2/4)" with two.
  const levelText = (name: string, members: ClassRow[]) => {
    if (journal) return name;
    const count = members.filter(({ id }) => ticked?.includes(id)).length;
    return `${name} (${count ? `${count}/` : ''}${members.length})`;
  };

  return (
    <View style={styles.rows}>
      <View style={styles.row}>
        {showAll && onSelectAll && (
          <Pill
            variant={variant}
            label={t('common.all')}
            selected={allSelected}
            color={T.label}
            filled
            onPress={() => {
              // Closes the level, so that the next proposal can open one once the caller no longer
              // selects all.
              setOpen(null);
              onSelectAll();
            }}
          />
        )}
        {levels.map(({ name, classes: members }) => (
          <Pill
            key={name}
            variant={variant}
            label={levelText(name, members)}
            selected={name === open && !allSelected}
            color={journal ? T.label : (LEVEL_COLORS[name] ?? T.indigo)}
            filled={journal}
            onPress={() => {
              // With ticks, a press on a level only opens it and leaves the selection alone.
              // Otherwise it also chooses the level's first class, which relies on no level being
              // empty.
              setOpen(name);
              if (!ticked) onSelect?.(members[0]!.id, true);
            }}
          />
        ))}
      </View>
      {openClasses.length > 0 && (
        <View style={styles.row}>
          {ticked && openClasses.length > 1 && (
            <Pill
              variant={variant}
              icon={wholeLevel ? 'checkmark-done' : 'layers-outline'}
              label={t('annonces.toutLeNiveau')}
              selected={wholeLevel}
              color={openColor}
              filled
              onPress={() => onToggleLevel?.(openClasses.map(({ id }) => id))}
            />
          )}
          {openClasses.map((row) => {
            const { id } = row;
            // A single choice compares with `selectedClassId` alone; `byLevel` stays undefined
            // when a class itself is pressed.
            const selected = ticked ? ticked.includes(id) : id === selectedClassId;
            return (
              <Pill
                key={id}
                variant={variant}
                icon={journal ? undefined : ticked && selected ? 'checkmark' : 'people-outline'}
                label={groupNameOf(row)}
                selected={selected}
                color={journal ? T.blue : openColor}
                filled={!journal}
                onPress={() => (ticked ? onToggleClass?.(id) : onSelect?.(id))}
              />
            );
          })}
        </View>
      )}
    </View>
  );
}

type PillProps = {
  variant: Variant;
  label: string;
  icon?: IconName;
  selected: boolean;
  /** Of the pill when it is selected, and always of its icon. */
  color: string;
  /** Selected, it is filled with its colour, otherwise tinted. */
  filled: boolean;
  onPress: () => void;
};

function Pill({ variant, label, icon, selected, color, filled, onPress }: PillProps) {
  // Appended to the colour as its alpha, so `color` has to be a six-digit hex text. 1A is 26 of
  // 255, about 10%; 15 is 21, about 8%.
  const tint = variant === 'journal' ? '1A' : '15';
  // Text on a full colour takes the card's colour, text on a tint the pill's own. Unselected text
  // is grey, while the icon keeps the pill's colour.
  const tone = selected ? (filled ? T.card : color) : T.secondary;
  return (
    <VariantPress
      variant={variant}
      accessibilityRole="button"
      accessibilityState={{ selected }}
      hitSlop={{ top: 5, bottom: 5 }}
      opacity={0.7}
      scaleDown={0.94}
      onPress={onPress}
      style={[
        styles.pill,
        selected && { borderColor: color, backgroundColor: filled ? color : `${color}${tint}` },
      ]}
    >
      {icon && <Icon name={icon} size={15} color={selected ? tone : color} />}
      <Text style={[styles.label, { color: ink(tone) }, selected && styles.selectedLabel]}>
        {label}
      </Text>
    </VariantPress>
  );
}

const styles = StyleSheet.create({
  rows: { gap: 10 },
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    minHeight: 34,
    paddingHorizontal: 14,
    paddingVertical: 5,
    borderWidth: 1.5,
    borderColor: T.separator,
    borderRadius: 17,
    backgroundColor: T.card,
  },
  label: { flexShrink: 1, fontSize: 14 },
  selectedLabel: { fontWeight: '600' },
});
