/*
 * Edits one reduction rule, or creates one when no rule is given, and can delete a stored one. The
 * form holds text and choices; reductionForm turns a stored rule into it and reductionOfForm turns
 * it back into fields, or into nothing when the input is not valid. Saving a stored rule goes
 * through store with the row fetched anew, so that the write builds on its present state. Saving
 * and deleting share one running state, and each blocks the other's button.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import {
  createReduction,
  deleteReduction,
  type FeeType,
  type Reduction,
  updateReduction,
} from '@/data/fees';
import { mapped } from '@/data/result';
import { fetchRow } from '@/data/saveTyped';
import { getSchoolId } from '@/session/useAuth';
import { ink, R, S, T } from '@/theme/tokens';
import {
  Button,
  Field,
  FormSheet,
  Icon,
  Pills,
  SumField,
  TextField,
  Toggle,
  useOneAction,
  useOnOpening,
  useRowForm,
} from '@/ui';

import { frequencyLabel } from '../feeLook';
import { digitsOf, REDUCTION_ICONS, reductionForm, reductionOfForm } from '../reductionRule';

type Props = {
  visible: boolean;
  /** Null for a new one. */
  rule: Reduction | null;
  /**
   * Every fee type the rule can be applied to; they make up the checkboxes at the end of the form.
   */
  feeTypes: readonly FeeType[];
  onClose: () => void;
  reload: () => Promise<void>;
};

/**
 * Pairs of the stored value and the translation key of its label. The const assertion keeps the
 * literal types, so that a picked id fits the form field and each label is a known key. Without it
 * both would be plain strings.
 */
const DURATIONS = [
  ['tous', 'reductions.preselAucune'],
  ['mensuel', 'reductions.preselMensuel'],
  ['trimestriel', 'reductions.preselTrimestriel'],
  ['semestriel', 'reductions.preselSemestriel'],
  ['annuel', 'reductions.preselAnnuel'],
] as const;

/** Writes a new reduction rule or changes one. */
export function ReductionSheet({ visible, rule, feeTypes, onClose, reload }: Props) {
  const { t } = useTranslation();
  // Gives the stored rule to reductionForm along with the ids of all fee types. It is used for the
  // first state, for each opening and for the row fetched on saving, so that all three have the
  // same shape.
  const formOf = (stored: Reduction | null) =>
    reductionForm(
      stored,
      feeTypes.map(({ id }) => id),
    );
  // Type and value are named as a pair because neither means anything alone: 10 is ten percent
  // under 'pourcentage' and 10 MAD under 'fixe'. A value joined to another person's type would be
  // a different reduction.
  const { form, change, fill, store } = useRowForm(() => formOf(rule), [['type', 'value']]);
  const [problem, setProblem] = useState<string | null>(null);
  const { running, run } = useOneAction({ reload, tell: setProblem });

  // The sheet stays mounted between openings, so the form has to be filled again with the rule now
  // given. The rule goes in a second time as the stored row behind the form, and is null for a new
  // one.
  useOnOpening(visible, () => {
    fill(formOf(rule), rule);
    setProblem(null);
  });

  function save() {
    const fields = reductionOfForm(form);
    // The button checks just that name and value are not blank; whether they make a valid rule is
    // decided here. An invalid one leaves a message in the sheet and nothing is sent.
    if (!fields) return setProblem(t('reductions.valeurInvalide'));
    // An existing rule is written from the form that store hands on, a new one from the fields
    // checked above, with an id from idOf and the school added. On success the sheet closes
    // through done.
    run<unknown>(
      'save',
      (idOf) =>
        rule
          ? store(mapped(fetchRow('reductions', rule.id), formOf), (latest) => {
              // None would mean all of them, and two people can have taken out the last ones.
              const applies_to = latest.applies_to.length ? latest.applies_to : form.applies_to;
              // applies_to comes after the spread and so replaces the one in latest. If latest
              // holds an empty list and this form has one fee ticked, that one fee is written.
              // Putting it before the spread would bring the empty list back.
              return updateReduction(rule.id, reductionOfForm({ ...latest, applies_to })!);
            })
          : createReduction({ ...fields, id: idOf(), school_id: getSchoolId() }),
      { success: t(rule ? 'reductions.modifiee' : 'reductions.creee'), done: onClose },
    );
  }

  const { applies_to } = form;
  // The delete button exists for a stored rule alone. While one action runs, its own button shows
  // the progress and the other is disabled, so a rule cannot be saved and deleted at once from
  // this sheet. The unit beside the value follows the chosen type, but switching the type leaves
  // the typed number as it is. The number of children passes through digitsOf at each keystroke.
  return (
    <FormSheet
      visible={visible}
      onClose={onClose}
      title={t(rule ? 'reductions.modifier' : 'reductions.creer')}
      running={running !== null}
      problem={problem}
      action={{
        label: t(rule ? 'common.save' : 'reductions.creer'),
        disabled: !form.name.trim() || !form.value.trim() || running === 'delete',
        onPress: save,
      }}
      footer={
        rule && (
          <Button
            icon="trash-outline"
            label={t('common.delete')}
            color={T.card}
            textColor={T.red}
            loading={running === 'delete'}
            disabled={running === 'save'}
            onPress={() =>
              run('delete', () => deleteReduction(rule.id), {
                success: t('reductions.supprimee'),
                done: onClose,
              })
            }
          />
        )
      }
    >
      <TextField
        title={t('reductions.nom')}
        placeholder={t('reductions.nom')}
        value={form.name}
        onChangeText={(name) => change({ name })}
      />
      <Field title={t('reductions.type')}>
        <Pills
          items={[
            { id: 'pourcentage', label: t('reductions.pourcentage') },
            { id: 'fixe', label: t('reductions.fixe') },
          ]}
          selected={form.type}
          onChange={(type) => change({ type })}
        />
      </Field>
      <SumField
        title={t('reductions.valeur')}
        unit={form.type === 'pourcentage' ? '%' : 'MAD'}
        value={form.value}
        onChangeText={(value) => change({ value })}
      />
      <Toggle
        label={t('reductions.auto')}
        value={form.is_auto}
        onChange={(is_auto) => change({ is_auto })}
      />
      <Text style={styles.hint}>{t('reductions.autoHint')}</Text>
      <TextField
        title={t('reductions.minChildren')}
        keyboardType="number-pad"
        value={form.min_children}
        onChangeText={(text) => change({ min_children: digitsOf(text) })}
      />
      <Text style={styles.hint}>{t('reductions.minChildrenHint')}</Text>
      <Field title={t('common.question', { question: t('reductions.cumulable') })}>
        <Pills
          items={[
            { id: 'cumul', label: t('reductions.cumulable') },
            { id: 'meilleure_seule', label: t('reductions.nonCumulable') },
          ]}
          selected={form.cumul_rule}
          onChange={(cumul_rule) => change({ cumul_rule })}
        />
      </Field>
      <Field title={t('reductions.presel')}>
        <Pills
          items={DURATIONS.map(([id, label]) => ({ id, label: t(label) }))}
          selected={form.applies_to_duration}
          onChange={(applies_to_duration) => change({ applies_to_duration })}
        />
      </Field>
      <Text style={styles.hint}>{t('reductions.preselHint')}</Text>
      <Field title={t('reductions.icone')}>
        <View style={styles.icons}>
          {REDUCTION_ICONS.map((icon) => (
            <Pressable
              key={icon}
              accessibilityRole="radio"
              accessibilityLabel={icon}
              aria-checked={icon === form.icon}
              onPress={() => change({ icon })}
              style={[styles.icon, icon === form.icon && styles.chosen]}
            >
              <Icon name={icon} size={22} color={icon === form.icon ? T.blue : T.placeholder} />
            </Pressable>
          ))}
        </View>
      </Field>
      <Field title={t('reductions.appliqueSur')}>
        {feeTypes.map(({ id, name, frequency }) => {
          // Looked up by id in the form's list. A press adds or removes that id in a new array,
          // and once the list is as long as feeTypes the line about all services appears below.
          const on = applies_to.includes(id);
          return (
            <Pressable
              key={id}
              accessibilityRole="checkbox"
              aria-checked={on}
              onPress={() =>
                change({
                  applies_to: on ? applies_to.filter((other) => other !== id) : [...applies_to, id],
                })
              }
              style={({ pressed }) => [styles.fee, pressed && styles.pressed]}
            >
              <Icon
                name={on ? 'checkbox' : 'square-outline'}
                size={24}
                color={on ? T.blue : T.g3}
              />
              <Text style={styles.feeName}>{name}</Text>
              <Text style={styles.frequency}>{t(frequencyLabel(frequency))}</Text>
            </Pressable>
          );
        })}
        {applies_to.length === feeTypes.length && (
          <Text style={styles.all}>{`✓ ${t('reductions.tousServices')}`}</Text>
        )}
      </Field>
    </FormSheet>
  );
}

/**
 * An icon that is not chosen has a border in the colour of its own background. It is invisible but
 * takes up its width, so choosing an icon recolours the border and moves nothing.
 */
const styles = StyleSheet.create({
  hint: { marginTop: 6, fontSize: 13, lineHeight: 18, color: ink(T.placeholder) },
  icons: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  icon: {
    width: 48,
    height: 48,
    borderWidth: 1.5,
    borderColor: T.bg,
    borderRadius: R.cell,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.bg,
  },
  chosen: { borderColor: T.blue },
  fee: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 48,
    borderBottomWidth: S.separator,
    borderBottomColor: T.separator,
  },
  pressed: { opacity: 0.6 },
  feeName: { flex: 1, fontSize: 16, color: T.label },
  frequency: { fontSize: 13, color: ink(T.placeholder) },
  all: { marginTop: 10, fontSize: 14, fontWeight: '600', color: ink(T.green) },
});
