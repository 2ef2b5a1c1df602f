import type { TablesInsert } from '@/data/database.types';
import { errorText, isOffline } from '@/data/errors';
import { fetchStudentsByClass, type Student } from '@/data/students';
import { t } from '@/i18n';
import { nameOf } from '@/i18n/names';
import { getSchoolId } from '@/session/useAuth';

import { problemOf, writeEntries } from './writeEntries';

/** Who has left the group since the form was opened. They are all of one. */
async function leftOf(children: readonly Student[]) {
  const [first] = children;
  if (!first) return [];
  const { data } = await fetchStudentsByClass(getSchoolId(), first.class_id!);
  return data ? children.filter(({ id }) => !data.some((child) => child.id === id)) : [];
}

/** Writes the entries of one form, for children of one group. */
export function entryWriter() {
  // Once in another group, a child can no longer be read.
  const known = new Map<string, Student>();
  return {
    /** Each time that the form shows the children of a group. */
    know: (children: readonly Student[]) => children.forEach((child) => known.set(child.id, child)),

    /** Answers what went wrong, who is to be tried again, and whether somebody has left the group. */
    async write(rows: readonly TablesInsert<'pe_daily_records'>[]) {
      const failures = await writeEntries(rows);
      const left = await leftOf(
        failures.flatMap(({ childId, error }) =>
          isOffline(error) ? [] : (known.get(childId) ?? []),
        ),
      );
      const again = failures.filter(({ childId }) => !left.some(({ id }) => id === childId));
      const ok = rows.length - failures.length;
      const problem =
        ok > 0 && again.length === 0 && left.length > 0
          ? t('journal.plusieursEnEchec', { ok, ko: left.length })
          : problemOf(again, ok + again.length);
      const names = left.map(nameOf).join(t('journal.listSeparator'));
      return {
        again: again.map(({ childId }) => childId),
        hasLeft: left.length > 0,
        error: names
          ? [problem && errorText(problem), t('journal.plusDansLeGroupe', { names })]
              .filter(Boolean)
              .join('\n')
          : problem,
      };
    },
  };
}
