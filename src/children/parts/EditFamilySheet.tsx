import { useState } from 'react';
import { useTranslation } from 'react-i18next';

import type { Tables, TablesUpdate } from '@/data/database.types';
import type { Result } from '@/data/result';
import { FormSheet, TextField, useOneAction } from '@/ui';

type Family = Tables<'families'>;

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

type Props = {
  /** As it stood when the sheet was opened. */
  family: Family | null;
  /** What may be changed, in this order, each with its title. */
  fields: readonly (readonly [Column, string])[];
  onClose: () => void;
  save: (family: Family, values: TablesUpdate<'families'>) => Promise<Result<unknown>>;
  reload: () => Promise<void>;
  message: string;
};

/** Changes how a family is reached; its account and the address of that stay as they are. */
export function EditFamilySheet({ family, fields, onClose, save, reload, message }: Props) {
  const { t } = useTranslation();
  const [form, setForm] = useState<Partial<Record<Column, string>>>({});
  const [problem, setProblem] = useState<string | null>(null);
  const { running, run } = useOneAction({ reload, tell: setProblem });

  const [shown, setShown] = useState(family);
  if (shown !== family) {
    setShown(family);
    setProblem(null);
    if (family) {
      setForm(Object.fromEntries(fields.map(([column]) => [column, family[column] ?? ''])));
    }
  }

  const write = () => {
    if (!family) return;
    const values = Object.entries(form).map(([column, text]) => [column, text.trim() || null]);
    const changes: TablesUpdate<'families'> = Object.fromEntries(values);
    run('save', () => save(family, { ...changes, phone_primary: changes.phone_primary ?? '' }), {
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
          onChangeText={(text) => setForm((now) => ({ ...now, [column]: text }))}
        />
      ))}
    </FormSheet>
  );
}
