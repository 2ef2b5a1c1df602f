/*
 * A form sheet for a group's name and capacity, serving both creation and editing. The presence of
 * levels alone picks the mode: with it come the level choice, the title for a new group and the
 * add icon. The values live with the caller, who receives edits through onChange and saves on
 * onSave.
 */
import { useTranslation } from 'react-i18next';

import type { fetchPELevels } from '@/data/classes';
import type { Answered } from '@/data/result';
import { T } from '@/theme/tokens';
import { Field, FormSheet, Pills, TextField } from '@/ui';

import { type GroupForm, NEW_GROUP } from '../groupForm';

type Props = {
  visible: boolean;
  onClose: () => void;
  /** For a new group; a group that stands keeps its level. */
  levels?: Answered<typeof fetchPELevels>;
  /**
   * Capacity is held as the text typed. The number pad is only a keyboard hint and pasted text can
   * hold anything, so turning it into a number is left to the caller.
   */
  form: GroupForm;
  /**
   * Receives just the field that changed, such as { name: 'Lions' }, to be merged into the form;
   * replacing the form with it would lose the other fields.
   */
  onChange: (part: Partial<GroupForm>) => void;
  saving: boolean;
  problem: string | null;
  onSave: () => void;
};

export function GroupFormSheet({
  visible,
  onClose,
  levels,
  form,
  onChange,
  saving,
  problem,
  onSave,
}: Props) {
  const { t } = useTranslation();
  // Saving needs a name that is more than spaces and, for a new group, a level. An empty levels
  // list still counts as a new group, since an empty array is truthy. Capacity is never required.
  return (
    <FormSheet
      visible={visible}
      onClose={onClose}
      title={t(levels ? 'home.nouveauGroupe' : 'enfant.modifier')}
      running={saving}
      problem={problem}
      action={{
        icon: levels ? 'add' : 'checkmark',
        label: t(levels ? 'home.nouveauGroupe' : 'common.save'),
        disabled: !form.name.trim() || (levels && !form.level_id),
        onPress: onSave,
      }}
    >
      {levels && (
        <Field title={t('home.niveau')}>
          <Pills
            filled
            items={levels.map(({ id, name }) => ({ id, label: name, color: T.indigo }))}
            selected={form.level_id}
            onChange={(level_id) => onChange({ level_id })}
          />
        </Field>
      )}
      <TextField
        title={t('home.nomGroupe')}
        placeholder={levels && t('inscription.groupePlaceholder')}
        autoFocus
        value={form.name}
        onChangeText={(name) => onChange({ name })}
      />
      <TextField
        title={t('home.capacite')}
        placeholder={NEW_GROUP.capacity}
        keyboardType="number-pad"
        value={form.capacity}
        onChangeText={(capacity) => onChange({ capacity })}
      />
    </FormSheet>
  );
}
