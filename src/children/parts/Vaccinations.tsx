/*
 * Lists a child's vaccinations and adds, changes or removes one through a single form sheet.
 * Pressing a row or the add cell goes through `show`, which fills the form and opens the sheet;
 * saving and removing both go through `write`, which sends the change and passes the resulting
 * health record up by `onChanged`. The list is derived from the `record` prop on each render, so a
 * change appears here once the parent hands the new record back down.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet } from 'react-native';

import type { Vaccination } from '@/data/health';
import { inWords } from '@/i18n/dates';
import { T } from '@/theme/tokens';
import {
  Button,
  Cell,
  DatePickerField,
  Field,
  FormSheet,
  Pills,
  Sec,
  TextField,
  useOneAction,
} from '@/ui';

import { type HealthRecord, vaccinationsOf, writeVaccination } from '../health';
import { Fact } from './Fact';

/**
 * The empty name and the null date keep the save button disabled until both are filled in. The
 * form replaces this object by a spread copy at each change, so the constant can start one entry
 * after another.
 */
const NEW: Vaccination = { name: '', date: null, status: 'fait' };

type Props = {
  studentId: string;
  record: HealthRecord | null;
  onChanged: (record: HealthRecord) => void;
  /** The shown list is older than the backend's. */
  onStale: () => void;
};

/** A child's vaccinations, each of which opens to be changed. */
export function Vaccinations({ studentId, record, onChanged, onStale }: Props) {
  const { t } = useTranslation();
  const [open, setOpen] = useState(false);
  // Null while a new vaccination is being added, otherwise the entry as it stood when it was
  // pressed. It is kept apart from `form` because `write` needs the old values to tell the backend
  // which entry is meant, even after the name or date was changed.
  const [edited, setEdited] = useState<Vaccination | null>(null);
  const [form, setForm] = useState(NEW);
  // The versions sent since the sheet was last opened. They go along with each later attempt, as
  // an earlier one may have ended in an error.
  const [tried, setTried] = useState<readonly Vaccination[]>([]);
  // Only whether this holds a text matters to the sheet: whatever `useOneAction` tells, the same
  // translated message is shown.
  const [problem, setProblem] = useState<string | null>(null);
  const { running, run } = useOneAction({ tell: setProblem });
  const list = vaccinationsOf(record);

  // Resets everything that belongs to one editing session before opening. Without clearing
  // `tried`, the attempts made for one vaccination would be sent along with the next one.
  const show = (entry: Vaccination | null) => {
    setEdited(entry);
    setForm(entry ?? NEW);
    setTried([]);
    setProblem(null);
    setOpen(true);
  };
  // A null `next` removes the edited entry; otherwise `next` replaces it, or is added when
  // `edited` is null.
  const write = (next: Vaccination | null, success: string) =>
    run(
      'save',
      async () => {
        // The state changes with the next render, so the `tried` passed below still holds only the
        // earlier attempts. A first save of A sends an empty list and remembers A; if that fails,
        // a second save with B sends [A]. A removal is not remembered, having no version to
        // remember.
        if (next) setTried([...tried, next]);
        const answer = await writeVaccination(studentId, edited, next, tried);
        // The entry is gone from the backend, so the parent is told that its list is old. The
        // answer is returned all the same, which leaves the error to `run` like any other.
        if (answer.error?.includes('VACCINATION_NOT_FOUND')) onStale();
        return answer;
      },
      {
        success,
        // Closes the sheet before the parent takes the new record. `edited` and `form` keep their
        // values until `show` sets them again.
        done: (changed) => {
          setOpen(false);
          onChanged(changed);
        },
      },
    );

  // Both the check and the save use the trimmed name: " BCG " is saved as "BCG", and a name of
  // spaces alone leaves the button disabled.
  const name = form.name.trim();
  return (
    <Sec title={t('enfant.vaccinations')}>
      {list.map((entry, index) => {
        // Any status but 'fait' is drawn as still to be done, in orange.
        const done = entry.status === 'fait';
        const color = done ? T.green : T.orange;
        return (
          <Cell
            key={index}
            icon={done ? 'checkmark-circle-outline' : 'time-outline'}
            iconColor={color}
            title={entry.name}
            subtitle={entry.date && inWords(entry.date, 'd MMM yyyy')}
            badge={t(done ? 'enfant.vaccinFait' : 'enfant.vaccinAFaire')}
            badgeColor={color}
            chevron={false}
            onPress={() => show(entry)}
          />
        );
      })}
      {list.length === 0 && (
        <Fact
          last={false}
          icon="bandage-outline"
          color={T.placeholder}
          title={t('enfant.aucuneVaccination')}
        />
      )}
      <Cell
        last
        icon="add"
        iconColor={T.blue}
        title={t('enfant.ajouterVaccin')}
        chevron={false}
        onPress={() => show(null)}
      />
      <FormSheet
        visible={open}
        onClose={() => setOpen(false)}
        title={t(edited ? 'enfant.modifierVaccin' : 'enfant.ajouterVaccin')}
        running={running !== null}
        problem={problem && t('journal.erreurSauvegarde')}
        action={{
          icon: 'checkmark',
          label: t('common.save'),
          disabled: !name || !form.date,
          onPress: () =>
            write({ ...form, name }, t(edited ? 'enfant.vaccinModifie' : 'enfant.vaccinAjoute')),
        }}
        footer={
          edited && (
            <Button
              icon="trash-outline"
              label={t('enfant.supprimerVaccin')}
              color={`${T.red}12`}
              textColor={T.red}
              disabled={running !== null}
              onPress={() => write(null, t('enfant.vaccinSupprime'))}
              style={styles.remove}
            />
          )
        }
      >
        <TextField
          title={t('enfant.nomVaccin')}
          placeholder={t('enfant.nomVaccinPlaceholder')}
          value={form.name}
          onChangeText={(typed) => setForm({ ...form, name: typed })}
        />
        <Field title={t('enfant.dateVaccin')}>
          <DatePickerField
            value={form.date}
            futureYears={2}
            placeholder={t('enfant.dateVaccin')}
            onChange={(date) => setForm({ ...form, date })}
          />
        </Field>
        <Field title={t('enfant.statutVaccin')}>
          <Pills
            items={[
              { id: 'fait', label: t('enfant.vaccinFait'), color: T.green },
              { id: 'a_faire', label: t('enfant.vaccinAFaire'), color: T.orange },
            ]}
            selected={form.status}
            onChange={(status) => setForm({ ...form, status })}
          />
        </Field>
      </FormSheet>
    </Sec>
  );
}

const styles = StyleSheet.create({ remove: { marginTop: 10 } });
