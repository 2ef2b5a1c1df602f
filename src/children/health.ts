import type { Tables } from '@/data/database.types';
import {
  addVaccination,
  deleteVaccination,
  fetchHealthRecord,
  updateVaccination,
  upsertHealthRecord,
  type Vaccination,
} from '@/data/health';
import { failed, mapped, ok, type Result } from '@/data/result';
import { saveTyped, type Together } from '@/data/saveTyped';
import { getSchoolId } from '@/session/useAuth';

export type HealthRecord = Tables<'health_records'>;

export const BLOOD_TYPES = ['A+', 'A-', 'B+', 'B-', 'AB+', 'AB-', 'O+', 'O-'] as const;

const LISTS = ['allergies', 'chronic_conditions'] as const;
const TEXTS = [
  'doctor_name',
  'doctor_phone',
  'blood_type',
  'current_treatment',
  'pai_details',
  'notes',
] as const;
const SWITCHES = ['has_pai', 'wears_glasses'] as const;

type Written = (typeof LISTS)[number] | (typeof TEXTS)[number];
export type HealthForm = Record<Written, string> & Record<(typeof SWITCHES)[number], boolean>;
type Fields = Record<(typeof LISTS)[number], string[]> &
  Pick<HealthRecord, (typeof TEXTS)[number] | (typeof SWITCHES)[number]>;

const TOGETHER: Together<Fields> = [
  ['doctor_name', 'doctor_phone'],
  ['has_pai', 'pai_details'],
];

const valuesOf = <Key extends string, Value>(keys: readonly Key[], valueOf: (key: Key) => Value) =>
  Object.fromEntries(keys.map((key) => [key, valueOf(key)])) as Record<Key, Value>;

export const healthForm = (record: HealthRecord | null): HealthForm => ({
  ...valuesOf(LISTS, (key) => record?.[key]?.join(', ') ?? ''),
  ...valuesOf(TEXTS, (key) => record?.[key] ?? ''),
  ...valuesOf(SWITCHES, (key) => record?.[key] ?? false),
});

const itemsOf = (text: string) =>
  text
    .split(',')
    .map((item) => item.trim())
    .filter(Boolean);

/** The columns of a form that was filled from `record`. */
function fieldsOf(record: HealthRecord | null, form = healthForm(record)): Fields {
  const opened = healthForm(record);
  return {
    // An item can hold a comma itself: it is not cut unless its list is typed anew.
    ...valuesOf(LISTS, (key) =>
      form[key] === opened[key] ? (record?.[key] ?? []) : itemsOf(form[key]),
    ),
    ...valuesOf(TEXTS, (key) => form[key].trim() || null),
    ...valuesOf(SWITCHES, (key) => form[key]),
    pai_details: (form.has_pai && form.pai_details.trim()) || null,
  };
}

/** A form is filled from this, and saved with it. `child` was read together with its record. */
export const openedHealth = (child: object, record: HealthRecord | null) => ({
  record,
  fields: fieldsOf(record),
  row: record ?? child,
});

export const saveHealth = async (
  studentId: string,
  { record: opened, fields, row }: ReturnType<typeof openedHealth>,
  form: HealthForm,
) =>
  saveTyped({
    opened: fields,
    typed: fieldsOf(opened, form),
    row,
    together: TOGETHER,
    stored: mapped(fetchHealthRecord(getSchoolId(), studentId), (record) => fieldsOf(record)),
    write: (latest) =>
      upsertHealthRecord(getSchoolId(), studentId, {
        ...latest,
        ...valuesOf(LISTS, (key) => (latest[key].length > 0 ? latest[key] : null)),
      }),
  });

export const vaccinationsOf = (record: HealthRecord | null) =>
  (record?.vaccinations ?? []) as Vaccination[];

const isSame = (a: Vaccination, b: Vaccination) =>
  a.name === b.name && a.date === b.date && a.status === b.status;

/**
 * Adds a vaccination, changes it, or deletes it when there is no `next`. The backend knows them by
 * their place, which another person may have shifted since the list was shown. What was `tried` before,
 * without an answer, may stand in its place.
 */
export async function writeVaccination(
  studentId: string,
  shown: Vaccination | null,
  next: Vaccination | null,
  tried: readonly Vaccination[] = [],
): Promise<Result<HealthRecord>> {
  const school = getSchoolId();
  const { data: record, error } = await fetchHealthRecord(school, studentId);
  if (error !== null) return failed(error);
  const stored = vaccinationsOf(record);
  const before = shown ? [shown, ...tried] : tried;
  const index = stored.findIndex((one) => before.some((other) => isSame(one, other)));
  if (index < 0) {
    if (!shown) return next ? addVaccination(school, studentId, next) : failed('');
    // An earlier try may have done it, and its answer got lost.
    const isDone = next
      ? stored.some((one) => isSame(one, next))
      : stored.every(({ name }) => name !== shown.name);
    return record && isDone ? ok(record) : failed('VACCINATION_NOT_FOUND: Vaccin introuvable');
  }
  return next
    ? updateVaccination(school, studentId, index, next)
    : deleteVaccination(school, studentId, index);
}
