import type { TablesInsert } from '@/data/database.types';
import { errorText, isOffline } from '@/data/errors';
import { fetchStudentsByClass, type Student } from '@/data/students';
import { t } from '@/i18n';
import { inLine } from '@/i18n/leftToRight';
import { calledAmong, nameOf } from '@/i18n/names';
import { getSchoolId } from '@/session/useAuth';

import { type Failure, problemOf, writeEntries } from './writeEntries';

/** Who has left the group since the form was opened. They are all of one. */
async function leftOf(children: readonly Student[]) {
  const [first] = children;
  if (!first) return [];
  const { data } = await fetchStudentsByClass(getSchoolId(), first.class_id!);
  return data ? children.filter(({ id }) => !data.some((child) => child.id === id)) : [];
}

/** A toast has three lines, and the last one tells why. */
const MOST_NAMES = 4;

/** Writes the entries of one form, for children of one group. */
export function entryWriter(title: string) {
  // Once in another group, a child can no longer be read.
  const known = new Map<string, Student>();

  function answerOf(failures: readonly Failure[], total: number, left: readonly Student[] = []) {
    const again = failures.filter(({ childId }) => !left.some(({ id }) => id === childId));
    const ok = total - failures.length;
    const problem =
      ok > 0 && again.length === 0 && left.length > 0
        ? t('journal.plusieursEnEchec', { ok, ko: left.length })
        : problemOf(again, ok + again.length);
    const listed = (names: readonly string[]) => names.join(t('journal.listSeparator'));
    const names = listed(left.map(nameOf));
    const withLeft = (reason: string | null) =>
      [reason && errorText(reason), names && t('journal.plusDansLeGroupe', { names })]
        .filter(Boolean)
        .join('\n');

    const unwritten = failures
      .flatMap(({ childId }) => known.get(childId) ?? [])
      .map(calledAmong([...known.values()]));
    const rest = unwritten.length - MOST_NAMES;
    const whom = inLine(title, listed(unwritten.slice(0, MOST_NAMES)), rest > 0 && `+${rest}`);
    return {
      again: again.map(({ childId }) => childId),
      hasLeft: left.length > 0,
      error: names ? withLeft(problem) : problem,
      /** For whoever has left the form: nobody is ticked any more, to be tried again. */
      missed: `${whom}\n${withLeft(problemOf(again, again.length))}`,
    };
  }

  return {
    /** Each time that the form shows the children of a group. */
    know: (children: readonly Student[]) => children.forEach((child) => known.set(child.id, child)),

    /** For an entry whose photos did not arrive. */
    unsent: (childId: string, error: string) => answerOf([{ childId, error }], 1),

    /** Answers what went wrong, who is to be tried again, and whether somebody has left the group. */
    async write(rows: readonly TablesInsert<'pe_daily_records'>[]) {
      const failures = await writeEntries(rows);
      const left = await leftOf(
        failures.flatMap(({ childId, error }) =>
          isOffline(error) ? [] : (known.get(childId) ?? []),
        ),
      );
      return answerOf(failures, rows.length, left);
    },
  };
}
