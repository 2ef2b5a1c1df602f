/*
 * Draws the form in which a slot is added or edited, and holds the conversions around it:
 * `valuesOf` turns a stored slot into form values, `rowOf` turns them back into a row. The form
 * keeps no values itself. Each field hands a patch with its own key to `onChange`, and the caller
 * has to merge it and pass the values in again. Capacity and price stay text while they are typed
 * and become numbers in `rowOf`, which the form also calls to show the price as it would be
 * stored.
 */
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { StoredPrice } from '@/billing/StoredPrice';
import type { GardeSlot } from '@/data/childcare';
import { T } from '@/theme/tokens';
import { Button, Field, FieldNote, FormSheet, TextField } from '@/ui';

import { wholeNumber, withoutSign } from '../wholeNumber';

import { TimeStepper } from './TimeStepper';

/** Monday to Friday, the same in both languages. */
const DAY_LETTERS = ['L', 'Ma', 'Me', 'J', 'V'];

/**
 * Capacity and price are text, so an emptied or half-typed field can be held as it is. `day`
 * counts from 1 for Monday to 5 for Friday; null stands for every day.
 */
type SlotValues = {
  name: string;
  day: number | null;
  start: string;
  end: string;
  capacity: string;
  price: string;
};

/**
 * Capacity and price also serve as placeholders in the form. `rowOf` passes the same 20 and 50 to
 * `wholeNumber`, so a change here has to be made there too.
 */
export const NEW_SLOT: SlotValues = {
  name: '',
  day: null,
  start: '16:00',
  end: '18:00',
  capacity: '20',
  price: '50',
};

/**
 * Cutting to five characters leaves hours and minutes: "16:30:00" becomes "16:30", the form
 * `TimeStepper` splits and the form compares. A missing name becomes '' for the text field, and
 * `rowOf` turns it back into null.
 */
export const valuesOf = (slot: GardeSlot): SlotValues => ({
  name: slot.name ?? '',
  day: slot.day_of_week,
  start: slot.start_time.slice(0, 5),
  end: slot.end_time.slice(0, 5),
  capacity: String(slot.capacity),
  price: String(slot.price),
});

/**
 * A name of blanks trims to '' and is stored as null, just like an empty field.
 */
export const rowOf = ({ name, day, start, end, capacity, price }: SlotValues) => ({
  name: name.trim() || null,
  day_of_week: day,
  start_time: start,
  end_time: end,
  capacity: wholeNumber(capacity, 20),
  price: wholeNumber(price, 50),
});

type Props = {
  visible: boolean;
  onClose: () => void;
  isNew: boolean;
  values: SlotValues;
  /**
   * Gets only the fields that changed. Replacing the values with the patch instead of merging it
   * would lose the other fields.
   */
  onChange: (values: Partial<SlotValues>) => void;
  saving: boolean;
  problem: string | null;
  onSave: () => void;
  onDelete: () => void;
};

/**
 * Start and end are compared as text, which follows the clock only while both have two-digit
 * hours: "09:30" sorts before "16:00", "9:30" would not. Equal times bring no note. The tint of
 * the delete button appends two hex digits for opacity, so `T.red` must be a six-digit hex colour.
 */
export function SlotForm({
  visible,
  onClose,
  isNew,
  values,
  onChange,
  saving,
  problem,
  onSave,
  onDelete,
}: Props) {
  const { t } = useTranslation();
  const { name, day, start, end, capacity, price } = values;
  return (
    <FormSheet
      visible={visible}
      onClose={onClose}
      title={t(isNew ? 'garde.nouveauCreneau' : 'garde.modifierCreneau')}
      running={saving}
      problem={problem}
      action={{ label: t(isNew ? 'garde.ajouterCreneau' : 'common.save'), onPress: onSave }}
      footer={
        !isNew && (
          <Button
            label={t('common.delete')}
            color={`${T.red}12`}
            textColor={T.red}
            disabled={saving}
            onPress={onDelete}
            style={styles.delete}
          />
        )
      }
    >
      <View style={styles.form}>
        <TextField
          title={t('garde.nomCreneau')}
          placeholder={t('garde.nomCreneauPlaceholder')}
          value={name}
          onChangeText={(text) => onChange({ name: text })}
        />
        <Field title={t('garde.jour')}>
          <View style={styles.days}>
            <Day
              label={t('garde.tousLesJours')}
              chosen={day === null}
              onPress={() => onChange({ day: null })}
              wide
            />
            {DAY_LETTERS.map((letter, index) => (
              <Day
                key={letter}
                label={letter}
                chosen={day === index + 1}
                onPress={() => onChange({ day: index + 1 })}
              />
            ))}
          </View>
        </Field>
        <View style={styles.pair}>
          <View style={styles.half}>
            <Field title={t('garde.heureDebut')}>
              <TimeStepper
                label={t('garde.heureDebut')}
                value={start}
                onChange={(time) => onChange({ start: time })}
              />
            </Field>
          </View>
          <View style={styles.half}>
            <Field title={t('garde.heureFin')}>
              <TimeStepper
                label={t('garde.heureFin')}
                value={end}
                onChange={(time) => onChange({ end: time })}
              />
              {end < start && <FieldNote text={t('garde.finAvantDebut')} />}
            </Field>
          </View>
        </View>
        <View style={styles.pair}>
          <View style={styles.half}>
            <TextField
              title={t('garde.capacite')}
              keyboardType="number-pad"
              placeholder={NEW_SLOT.capacity}
              value={capacity}
              onChangeText={(text) => onChange({ capacity: withoutSign(text) })}
            />
          </View>
          <View style={styles.half}>
            <TextField
              title={t('garde.prix')}
              keyboardType="number-pad"
              placeholder={NEW_SLOT.price}
              value={price}
              onChangeText={(text) => onChange({ price: withoutSign(text) })}
            />
            <StoredPrice typed={price} stored={rowOf(values).price} />
          </View>
        </View>
      </View>
    </FormSheet>
  );
}

type DayProps = { label: string; chosen: boolean; onPress: () => void; wide?: boolean };

/**
 * One of six choices for the day, of which one is chosen, hence the radio role. Later styles win,
 * so `wide` must follow `day` to replace its fixed width, and `chosen` to replace its background.
 * A hit slop of 2 on either side stays within the gap of 6, so neighbours do not share a touch
 * area.
 */
const Day = ({ label, chosen, onPress, wide = false }: DayProps) => (
  <Pressable
    accessibilityRole="radio"
    aria-checked={chosen}
    hitSlop={2}
    onPress={onPress}
    style={({ pressed }) => [
      styles.day,
      wide && styles.wide,
      chosen && styles.chosen,
      pressed && styles.pressed,
    ]}
  >
    <Text maxFontSizeMultiplier={1.3} style={[styles.dayLabel, chosen && styles.chosenLabel]}>
      {label}
    </Text>
  </Pressable>
);

/**
 * A radius of 22 is half of 44 and makes each day a circle; `wide` lets the choice of every day
 * take the rest of the row.
 */
const styles = StyleSheet.create({
  form: { marginTop: -16 },
  days: { flexDirection: 'row', justifyContent: 'space-between', gap: 6 },
  day: {
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.bg,
  },
  wide: { width: 'auto', flexGrow: 1, paddingHorizontal: 10 },
  chosen: { backgroundColor: T.blue },
  pressed: { opacity: 0.6 },
  dayLabel: { fontSize: 15, fontWeight: '600', color: T.secondary },
  chosenLabel: { color: T.card },
  pair: { flexDirection: 'row', gap: 12 },
  half: { flex: 1 },
  delete: { marginTop: 10 },
});
