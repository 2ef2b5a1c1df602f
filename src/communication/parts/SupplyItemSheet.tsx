/*
 * Edits the label, icon and colour of a supply item in a form sheet. The values live with the
 * caller: the controls report changes upwards, and the new form comes back as a prop. The chosen
 * colour also tints the chosen icon, so both choices can be judged together.
 */
import { useTranslation } from 'react-i18next';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';

import { F, R, T } from '@/theme/tokens';
import { Field, FormSheet, Icon, type IconName, Input } from '@/ui';

// Kept by name in the catalogue and in the requests made from it.
const SUPPLY_ICONS: IconName[] = [
  'cube-outline',
  'water-outline',
  'medical-outline',
  'water',
  'shirt-outline',
  'heart-outline',
  'fast-food-outline',
  'nutrition-outline',
  'cafe-outline',
  'umbrella-outline',
  'sunny-outline',
  'moon-outline',
  'ice-cream-outline',
  'book-outline',
  'color-palette-outline',
  'musical-notes-outline',
  'happy-outline',
  'paw-outline',
  'rose-outline',
];
/**
 * The value itself serves as key, as spoken label and as what the form stores, so no two may be
 * equal. A stored colour that is not in this list leaves no circle marked.
 */
const SUPPLY_COLORS = [
  T.blue,
  T.green,
  T.orange,
  T.red,
  T.purple,
  T.pink,
  T.yellow,
  T.teal,
  T.indigo,
];

/**
 * The icon is a plain string, so a form can hold a name that the sheet does not offer; no icon is
 * then marked.
 */
export type SupplyItemForm = { label: string; icon: string; color: string };

/**
 * Icon and colour are the first of their lists, so a new item opens with both marked. The empty
 * label keeps saving disabled until something is typed.
 */
export const NEW_SUPPLY_ITEM: SupplyItemForm = { label: '', icon: 'cube-outline', color: T.blue };

type Props = {
  title: string;
  visible: boolean;
  onClose: () => void;
  form: SupplyItemForm;
  /**
   * Receives just the field that changed, such as { icon: 'water' }. The caller has to merge it
   * into the form, or the other two values would be lost.
   */
  onChange: (values: Partial<SupplyItemForm>) => void;
  saving: boolean;
  problem: string | null;
  onSave: () => void;
};

/**
 * A label of nothing but spaces counts as empty and disables saving. Spaces around a real label
 * are still in the form when onSave is called.
 */
export function SupplyItemSheet({
  title,
  visible,
  onClose,
  form: { label, icon, color },
  onChange,
  saving,
  problem,
  onSave,
}: Props) {
  // The label takes the focus on opening, so the keyboard may be up when an icon is tapped. With
  // 'handled' that tap picks the icon; by default it would merely close the keyboard.
  const { t } = useTranslation();
  return (
    <FormSheet
      visible={visible}
      onClose={onClose}
      title={title}
      running={saving}
      problem={problem}
      action={{ label: t('common.save'), disabled: label.trim() === '', onPress: onSave }}
    >
      <View style={styles.form}>
        <Field title={t('supply.libelle')}>
          <Input
            accessibilityLabel={t('supply.libelle')}
            placeholder={t('supply.libellePlaceholder')}
            placeholderTextColor={T.placeholder}
            value={label}
            onChangeText={(text) => onChange({ label: text })}
            autoFocus
            style={[F.textInput, styles.label]}
          />
        </Field>
        <Field title={t('supply.icone')}>
          <ScrollView
            horizontal
            keyboardShouldPersistTaps="handled"
            showsHorizontalScrollIndicator={false}
            contentContainerStyle={styles.icons}
          >
            {SUPPLY_ICONS.map((name) => (
              <Pressable
                key={name}
                accessibilityRole="button"
                accessibilityLabel={name.replace('-outline', '')}
                accessibilityState={{ selected: name === icon }}
                onPress={() => onChange({ icon: name })}
                style={({ pressed }) => [
                  styles.icon,
                  name === icon && { borderColor: color, backgroundColor: `${color}15` },
                  pressed && styles.pressed,
                ]}
              >
                <Icon name={name} size={24} color={name === icon ? color : T.label} />
              </Pressable>
            ))}
          </ScrollView>
        </Field>
        <Field title={t('supply.couleur')}>
          <View style={styles.colors}>
            {SUPPLY_COLORS.map((tone) => (
              <Pressable
                key={tone}
                accessibilityRole="button"
                accessibilityLabel={tone}
                accessibilityState={{ selected: tone === color }}
                hitSlop={4}
                onPress={() => onChange({ color: tone })}
                style={[
                  styles.color,
                  { backgroundColor: tone },
                  tone === color && styles.chosenColor,
                ]}
              />
            ))}
          </View>
        </Field>
      </View>
    </FormSheet>
  );
}

/**
 * The transparent border reserves its 1.5 beforehand, so an icon does not shift when it is chosen.
 * A colour circle of 38 with a hitSlop of 4 can be touched over 46, and the gap of 12 leaves 4
 * between two such areas.
 */
const styles = StyleSheet.create({
  form: { marginTop: -16 },
  label: { minHeight: 50, marginHorizontal: 0, backgroundColor: T.bg },
  icons: { gap: 8 },
  icon: {
    width: 48,
    height: 48,
    borderWidth: 1.5,
    borderColor: 'transparent',
    borderRadius: R.iconLg,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.bg,
  },
  pressed: { opacity: 0.6 },
  colors: { flexDirection: 'row', flexWrap: 'wrap', gap: 12 },
  color: { width: 38, height: 38, borderRadius: 19 },
  chosenColor: { borderWidth: 4, borderColor: T.label },
});
