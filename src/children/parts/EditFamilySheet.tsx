/*
 * Edits the contact columns of one family, with the caller choosing which columns appear and how
 * they are saved. The row becomes a form of plain texts when the sheet opens and turns back into
 * column values on saving. Saving also reads the row anew, so that the form can be set against its
 * latest state.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';

import type { Tables, TablesUpdate } from '@/data/database.types';
import { EMERGENCY_CONTACT, fetchFamilyById } from '@/data/families';
import { mapped, type Result } from '@/data/result';
import { FormSheet, TextField, useOneAction, useRowForm } from '@/ui';

type Family = Tables<'families'>;

/**
 * The keys are also the list of columns that may be edited, since Column is derived from them.
 */
const INPUTS = {
  father_name: { autoCapitalize: 'words' },
  mother_name: { autoCapitalize: 'words' },
  phone_primary: { keyboardType: 'phone-pad' },
  phone_secondary: { keyboardType: 'phone-pad' },
  email: { keyboardType: 'email-address', autoCapitalize: 'none' },
  address: {},
  city: { autoCapitalize: 'words' },
  emergency_contact: { autoCapitalize: 'words' },
  emergency_phone: { keyboardType: 'phone-pad' },
  emergency_relation: {},
} as const;
type Column = keyof typeof INPUTS;
type Form = Partial<Record<Column, string>>;

type Props = {
  /** As it stood when the sheet was opened. */
  family: Family | null;
  /** What may be changed, in this order, each with its title. */
  fields: readonly (readonly [Column, string])[];
  onClose: () => void;
  /**
   * Gets trimmed values, with null for an emptied field; the main phone goes out as text even
   * then.
   */
  save: (familyId: string, values: TablesUpdate<'families'>) => Promise<Result<unknown>>;
  reload: () => Promise<void>;
  message: string;
};

/** Changes how a family is reached; its account and the address of that stay as they are. */
export function EditFamilySheet({ family, fields, onClose, save, reload, message }: Props) {
  const { t } = useTranslation();
  const { form, change, fill, store } = useRowForm<Form>({}, [EMERGENCY_CONTACT]);
  const [problem, setProblem] = useState<string | null>(null);
  const { running, run } = useOneAction({ reload, tell: setProblem });

  // Inputs hold text, so null becomes an empty one. The same function shapes the row for opening
  // and for saving, which keeps the two comparable.
  const formOf = (row: Family): Form =>
    Object.fromEntries(fields.map(([column]) => [column, row[column] ?? '']));

  const [shown, setShown] = useState(family);
  // Compares objects, not ids: a new object for the same family fills the form again, so the
  // caller should hold on to one while the sheet is open.
  if (shown !== family) {
    setShown(family);
    setProblem(null);
    if (family) fill(formOf(family), family);
  }

  const write = () => {
    if (!family) return;
    const saveForm = (latest: Form) => {
      // ' Rabat ' is stored as 'Rabat', and a field with nothing but spaces as null.
      const values = Object.entries(latest).map(([column, text]) => [column, text.trim() || null]);
      const changes: TablesUpdate<'families'> = Object.fromEntries(values);
      return save(family.id, { ...changes, phone_primary: changes.phone_primary ?? '' });
    };
    // saveForm writes what store hands it as latest, not the form of this render.
    run('save', () => store(mapped(fetchFamilyById(family.id), formOf), saveForm), {
      success: message,
      done: onClose,
    });
  };

  return (
    <FormSheet
      visible={family !== null}
      title={t('enfant.modifierFamille')}
      onClose={onClose}
      running={running !== null}
      problem={problem}
      action={{ label: t('common.save'), onPress: write }}
    >
      {fields.map(([column, title]) => (
        <TextField
          key={column}
          {...INPUTS[column]}
          title={title}
          value={form[column]}
          onChangeText={(text) => change({ [column]: text })}
        />
      ))}
    </FormSheet>
  );
}
