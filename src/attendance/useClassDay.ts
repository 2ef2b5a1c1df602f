/*
 * Loads the children of a class, their attendance, the school's absences and the active pickup
 * authorisations, and offers the door its four writes: arrival, departure, absence and
 * cancellation. Each write goes through `record`, which pairs a change of the shown day with the
 * request that stores it. The screen reads `shown`, the day as `useChildWrites` hands it back, not
 * the loaded answer itself.
 */
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';

import {
  checkInStudent,
  deleteChildDay,
  fetchPEAttendance,
  fetchTodayAbsenceIds,
  markStudentAbsent,
} from '@/data/attendance';
import { localTime } from '@/data/day';
import { errorText } from '@/data/errors';
import { getActiveAuthorizationsForSchool, handOverToParent, hasAlreadyLeft } from '@/data/pickups';
import { caught, failed, ok, type Result } from '@/data/result';
import { fetchStudentsByClass, type Student } from '@/data/students';
import { inLine } from '@/i18n/leftToRight';
import { journalLabel } from '@/journal/vocabulary';
import { getSchoolId, getUserId } from '@/session/useAuth';
import { nameOf, useChildWrites, useLoad, withRest } from '@/ui';

import {
  absence,
  arrival,
  cancellation,
  type Change,
  childDays,
  type ClassDay,
  departure,
} from './classDay';

/** Who collected a child, as the journal stores it. */
export type Collector = 'maman' | 'papa' | 'autre';

/** The day of a class and what the door does with it. Without a class it is empty. */
export function useClassDay(classId: string | undefined, today: string) {
  const { t } = useTranslation();
  const children = useLoad(
    async () => (classId ? fetchStudentsByClass(getSchoolId(), classId) : ok<Student[]>([])),
    [classId],
  );
  // The absences are those of the whole school, so `absentIds` can name children of other classes.
  const day = useLoad<ClassDay>(
    () => ({
      attendance: classId
        ? fetchPEAttendance(getSchoolId(), today, classId)
        : Promise.resolve(ok([])),
      absentIds: fetchTodayAbsenceIds(getSchoolId(), today),
    }),
    [classId, today],
  );
  // Read for the school and not for the class, so changing class does not load them again.
  const authorisations = useLoad(
    async () => caught(getActiveAuthorizationsForSchool(getSchoolId())),
    [],
  );

  const { shown, writing, write } = useChildWrites(day, children);
  const record = (
    action: 'arrive' | 'leave' | 'miss' | 'takeBack',
    child: Student,
    apply: Change,
    message: string,
    send: (id: string) => Promise<Result<unknown>>,
    warning?: () => string | null,
  ) => write(action, [{ child, apply, send }], message, warning);

  /** A colleague may just have marked the child absent, and that wins. */
  function checkIn(child: Student) {
    // Shared by the two callbacks below: sending sets it and the warning reads it, so the warning
    // has to be asked for after the answer.
    let absent = false;
    return record(
      'arrive',
      child,
      arrival(child, localTime()),
      t('pointage.arriveeEnregistree'),
      async (id) => {
        const [answer, absentIds] = await Promise.all([
          checkInStudent(getSchoolId(), child.id, today, getUserId(), id),
          fetchTodayAbsenceIds(getSchoolId(), today),
        ]);
        // When the absences cannot be read, `data` is empty and no warning is given; the answer to
        // the check-in stands either way.
        absent = !!absentIds.data?.includes(child.id);
        return answer;
      },
      () => (absent ? t('pointage.arriveeMaisAbsent', { name: nameOf(child) }) : null),
    );
  }

  async function handOver(child: Student, collector: Collector, id: string) {
    const answer = await caught(handOverToParent(child.id, collector, null, id));
    if (hasAlreadyLeft(answer.error)) {
      // Somebody else was quicker. The day is read again to say when and with whom the child left:
      // a `check_out` of "16:42:00" is shown as "16:42". If that read fails, the error text stands
      // alone.
      const { data } = await fetchPEAttendance(getSchoolId(), today, classId);
      const left = data?.find(({ student_id }) => student_id === child.id);
      return failed(
        inLine(
          errorText(answer.error!),
          left?.check_out?.slice(0, 5),
          left && journalLabel.pickupBy(left.observation, t),
        ),
      );
    }
    if (answer.error === null) {
      // The backend has ended them with the departure.
      authorisations.update((all) => all.filter(({ student_id }) => student_id !== child.id));
    }
    return answer;
  }

  // `error` speaks for the children and the day only. Without authorisations `authorisedIds` is
  // simply an empty set, and the door can go on working.
  return {
    load: {
      ...withRest(day, children, authorisations),
      data: useMemo(
        () => children.data && shown && { ...shown, days: childDays(children.data, shown) },
        [children.data, shown],
      ),
      error: children.error ?? day.error,
    },
    authorisedIds: useMemo(
      () => new Set(authorisations.data?.map(({ student_id }) => student_id)),
      [authorisations.data],
    ),
    // Asked per child, so one slow write need not hold up the other rows.
    isWriting: (child: Student) => writing.has(child.id),
    checkIn,
    // The time shown is taken from the phone at the press. The collector goes both into the shown
    // change and to the backend, so the two agree.
    checkOut: (child: Student, collector: Collector) =>
      record(
        'leave',
        child,
        departure(child, localTime(), collector),
        t('pointage.departEnregistre'),
        (id) => handOver(child, collector, id),
      ),
    markAbsent: (child: Student) =>
      record('miss', child, absence(child), t('pointage.absentAujourdhui'), () =>
        markStudentAbsent(getSchoolId(), child.id, today),
      ),
    cancel: (child: Student) =>
      record('takeBack', child, cancellation(child), t('pointage.pointageAnnule'), () =>
        deleteChildDay(child.id, today),
      ),
  };
}

export type ClassDayLoad = ReturnType<typeof useClassDay>['load'];
