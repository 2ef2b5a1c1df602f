/*
 * Offers the school's specialties as chips to tick for one teacher, and lets the same list be
 * extended and cut down on the spot. The choice and the text being typed belong to the parent; the
 * loaded list, the managing mode and the name waiting for confirmation live here. Adding and
 * removing go to the server first, and only a success changes the list and the choice. Both run
 * through the same `useOneAction`, whose `running` tells the buttons what is under way.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, Pressable, StyleSheet, Text, TextInput, View } from 'react-native';

import { addStaffSpecialty, fetchStaffSpecialties, removeStaffSpecialty } from '@/data/staff';
import { ok } from '@/data/result';
import { getSchoolId } from '@/session/useAuth';
import { F, ink, R, T } from '@/theme/tokens';
import { ConfirmSheet, Icon, IconButton, useLoad, useOneAction } from '@/ui';

type Props = {
  /**
   * Names, not ids: a specialty is recognised by its exact text throughout.
   */
  chosen: readonly string[];
  onChange: (chosen: string[]) => void;
  /** A new one that is being typed. */
  typed: string | null;
  /**
   * Null takes the input away, while an empty string shows it empty.
   */
  onType: (typed: string | null) => void;
};

/** What a new teacher teaches, from the school's list, which is kept here too. */
export function Specialties({ chosen, onChange, typed, onType }: Props) {
  const { t } = useTranslation();
  // Loaded once, on mount; afterwards `add` and `remove` keep it current through `list.update`.
  const list = useLoad(async () => ok(await fetchStaffSpecialties(getSchoolId())), []);
  // While true, the chips carry a delete button instead of being checkboxes, and the chip for
  // adding is hidden.
  const [managing, setManaging] = useState(false);
  // The name whose removal is to be confirmed; null keeps the confirmation closed.
  const [leaving, setLeaving] = useState<string | null>(null);
  const { running, run } = useOneAction();
  // Chosen names are merged in, so that they stay visible before the list has loaded or when it
  // lacks them. Art and Music in the list with Music and Yoga chosen give Art, Music, Yoga: the
  // set drops the second Music.
  const names = [...new Set([...(list.data ?? []), ...chosen])];

  // Touches the choice alone, not the school's list, and passes on a new array each time.
  const toggle = (name: string) =>
    onChange(chosen.includes(name) ? chosen.filter((one) => one !== name) : [...chosen, name]);

  const add = () =>
    run('add', async () => {
      // `typed` can't be null here: the input and its button exist only while it is a string, and
      // both refuse one that is blank after trimming.
      const name = typed!.trim();
      const answer = await addStaffSpecialty(getSchoolId(), name);
      // After a failure the input stays open with its text, ready for another try.
      if (answer.error === null) {
        // The answer holds the whole new list, which replaces the old one.
        list.update(() => answer.data);
        // The new specialty is ticked at once. A name that was already chosen isn't added again,
        // which would make `toggle` and the count of the choice work on duplicates.
        if (!chosen.includes(name)) onChange([...chosen, name]);
        // Closes the input and brings back the chip for adding.
        onType(null);
      }
      return answer;
    });

  // Deletes the name from the stored list, not just from this teacher's choice, hence the
  // confirmation before it.
  const remove = (name: string) =>
    run('remove', async () => {
      const answer = await removeStaffSpecialty(name);
      if (answer.error === null) {
        list.update((stored) => stored.filter((one) => one !== name));
        // Needed for the chip to go: `names` also draws on `chosen`, so a name left there would
        // reappear at once.
        onChange(chosen.filter((one) => one !== name));
      }
      // Stands outside the condition, so the confirmation closes after an answer with an error
      // too.
      setLeaving(null);
      // `run` is handed the answer in either case, errors included.
      return answer;
    });

  // The managing button stays while managing even with no names left; otherwise removing the last
  // one would leave no way out of that mode.
  return (
    <>
      <View style={styles.head}>
        <Text accessibilityRole="header" style={styles.heading}>
          {t('home.specialites')}
        </Text>
        {(managing || names.length > 0) && (
          <Pressable
            accessibilityRole="button"
            hitSlop={12}
            onPress={() => setManaging(!managing)}
            style={({ pressed }) => pressed && styles.faint}
          >
            <Text style={styles.manage}>{t(managing ? 'common.ok' : 'home.gererSpecialites')}</Text>
          </Pressable>
        )}
      </View>
      <View style={styles.chips}>
        {names.map((name) =>
          managing ? (
            <View key={name} style={styles.chip}>
              <Text style={styles.name}>{name}</Text>
              <IconButton
                icon="close-circle"
                label={`${t('home.supprimer')} ${name}`}
                size={20}
                color={T.red}
                hitSlop={10}
                onPress={() => setLeaving(name)}
              />
            </View>
          ) : (
            <Pressable
              key={name}
              accessibilityRole="checkbox"
              aria-checked={chosen.includes(name)}
              hitSlop={4}
              onPress={() => toggle(name)}
              style={({ pressed }) => [
                styles.chip,
                chosen.includes(name) && styles.chosen,
                pressed && styles.faint,
              ]}
            >
              <Text style={[styles.name, chosen.includes(name) && styles.chosenName]}>{name}</Text>
            </Pressable>
          ),
        )}
        {typed === null && !managing && (
          <Pressable
            accessibilityRole="button"
            hitSlop={4}
            onPress={() => onType('')}
            style={({ pressed }) => [styles.chip, styles.more, pressed && styles.faint]}
          >
            <Icon name="add" size={16} color={T.blue} />
            <Text style={styles.moreName}>{t('home.ajouterSpecialite')}</Text>
          </Pressable>
        )}
      </View>
      {typed !== null && (
        <View style={styles.adding}>
          <TextInput
            autoFocus
            accessibilityLabel={t('home.ajouterSpecialite')}
            autoCapitalize="words"
            placeholder={t('home.specialitePlaceholder')}
            placeholderTextColor={T.placeholder}
            value={typed}
            onChangeText={onType}
            returnKeyType="done"
            onSubmitEditing={() => typed.trim() && add()}
            style={[F.textInput, styles.input]}
          />
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t('common.add')}
            disabled={!typed.trim() || running !== null}
            onPress={add}
            style={({ pressed }) => [
              styles.confirm,
              (pressed || !typed.trim() || running !== null) && styles.faint,
            ]}
          >
            {running === 'add' ? (
              <ActivityIndicator color={T.card} />
            ) : (
              <Icon name="checkmark" size={22} color={T.card} />
            )}
          </Pressable>
        </View>
      )}
      <ConfirmSheet
        visible={leaving !== null}
        onClose={() => setLeaving(null)}
        message={t('home.supprimerSpecialiteConfirm', { name: leaving ?? '' })}
        cancelLabel={t('common.cancel')}
        confirmLabel={t('home.supprimer')}
        loading={running === 'remove'}
        onConfirm={() => leaving !== null && remove(leaving)}
      />
    </>
  );
}

/**
 * `chip` serves the checkboxes, the managed names and the chip for adding; `chosen` and `more`
 * come after it in the style arrays and override its background.
 */
const styles = StyleSheet.create({
  head: {
    flexDirection: 'row',
    alignItems: 'baseline',
    justifyContent: 'space-between',
    gap: 12,
    marginTop: 28,
    marginBottom: 12,
  },
  heading: {
    flexShrink: 1,
    fontSize: 20,
    fontWeight: '700',
    textTransform: 'uppercase',
    color: T.label,
  },
  manage: { fontSize: 16, fontWeight: '600', color: ink(T.blue) },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    minHeight: 38,
    paddingHorizontal: 14,
    borderRadius: 19,
    backgroundColor: T.card,
  },
  name: { flexShrink: 1, fontSize: 15, color: ink(T.placeholder) },
  chosen: { backgroundColor: T.blue },
  chosenName: { fontWeight: '600', color: T.card },
  more: {
    borderWidth: 1,
    borderStyle: 'dashed',
    borderColor: T.blue,
    backgroundColor: 'transparent',
  },
  moreName: { fontSize: 15, color: ink(T.blue) },
  faint: { opacity: 0.4 },
  adding: { flexDirection: 'row', gap: 8, marginTop: 12 },
  input: { flex: 1, minWidth: 0, minHeight: 50, marginHorizontal: 0 },
  confirm: {
    width: 50,
    minHeight: 50,
    borderRadius: R.cell,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.blue,
  },
});
