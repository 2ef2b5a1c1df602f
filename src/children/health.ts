import type { Tables } from '@/data/database.types';
import {
  addVaccination,
  deleteVaccination,
  fetchHealthRecord,
  updateVaccination,
  upsertHealthRecord,
  type Vaccination,
} from '@/data/health';
import { failed, type Result } from '@/data/result';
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
type Fields = Pick<HealthRecord, keyof HealthForm>;

const valuesOf = <Key extends string, Value>(keys: readonly Key[], valueOf: (key: Key) => Value) =>
  Object.fromEntries(keys.map((key) => [key, valueOf(key)])) as Record<Key, Value>;

export const healthForm = (record: HealthRecord | null): HealthForm => ({
  ...valuesOf(LISTS, (key) => record?.[key]?.join(', ') ?? ''),
  ...valuesOf(TEXTS, (key) => record?.[key] ?? ''),
  ...valuesOf(SWITCHES, (key) => record?.[key] ?? false),
});

function listOf(text: string) {
  const items = text
    .split(',')
    .map((item) => item.trim())
    .filter(Boolean);
  return items.length > 0 ? items : null;
}

const healthFields = (form: HealthForm): Fields => ({
  ...valuesOf(LISTS, (key) => listOf(form[key])),
  ...valuesOf(TEXTS, (key) => form[key].trim() || null),
  ...valuesOf(SWITCHES, (key) => form[key]),
  pai_details: (form.has_pai && form.pai_details.trim()) || null,
});

/** What was changed since the form opened: the rest may have been changed by somebody else. */
export function healthChanges(opened: HealthForm, form: HealthForm): Partial<Fields> {
  const before = healthFields(opened);
  const changes = Object.entries(healthFields(form)).filter(
    ([key, value]) => JSON.stringify(value) !== JSON.stringify(before[key as keyof Fields]),
  );
  return Object.fromEntries(changes);
}

export const saveHealth = (studentId: string, opened: HealthForm, form: HealthForm) =>
  upsertHealthRecord(getSchoolId(), studentId, healthChanges(opened, form));

export const vaccinationsOf = (record: HealthRecord | null) =>
  (record?.vaccinations ?? []) as Vaccination[];

const isSame = (a: Vaccination, b: Vaccination) =>
  a.name === b.name && a.date === b.date && a.status === b.status;

/**
 * Adds a vaccination, changes it, or deletes it when there is no `next`. The backend knows them by
 * their place, which another person may have shifted since the list was shown.
 */
export async function writeVaccination(
  studentId: string,
  shown: Vaccination | null,
  next: Vaccination | null,
): Promise<Result<HealthRecord>> {
  const school = getSchoolId();
  if (!shown) return next ? addVaccination(school, studentId, next) : failed('');
  const { data: record, error } = await fetchHealthRecord(school, studentId);
  if (error !== null) return failed(error);
  const index = vaccinationsOf(record).findIndex((one) => isSame(one, shown));
  if (index < 0) return failed('VACCINATION_NOT_FOUND: Vaccin introuvable');
  return next
    ? updateVaccination(school, studentId, index, next)
    : deleteVaccination(school, studentId, index);
}
