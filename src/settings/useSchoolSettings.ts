import { useCallback, useRef, useState } from 'react';

import { fetchGardeSlots } from '@/data/childcare';
import { errorText } from '@/data/errors';
import { fetchAllReductions, fetchFeeTypes } from '@/data/fees';
import { failed, ok, type Result } from '@/data/result';
import { saveTyped } from '@/data/saveTyped';
import { fetchSchoolYears } from '@/data/schoolYears';
import { getSchoolId } from '@/session/useAuth';
import { showToast, useLoad } from '@/ui';

import {
  AUTO_INVOICES,
  BANK,
  CANTEEN,
  CONTRACT,
  type Group,
  MESSAGING,
  POSITION,
  REMINDERS,
  SCHOOL,
} from './schoolSettings';

const list = <Row>(read: Group<Row[]>['read']): Group<Row[]> => ({ initial: [], read });
const YEARS = list(fetchSchoolYears);
const SLOTS = list(fetchGardeSlots);
const REDUCTIONS = list(fetchAllReductions);
const FEE_TYPES = list(fetchFeeTypes);

/** Settings that belong together: as last read, with what was typed since. */
function useGroup<Form extends object>({ initial, read }: Group<Form>) {
  const [stored, setStored] = useState(initial);
  const [typed, setTyped] = useState<Partial<Form> | null>(null);
  const [known, setKnown] = useState(false);
  const [problem, setProblem] = useState<string | null>(null);
  const changes = useRef(0);
  return {
    form: typed ? { ...stored, ...typed } : stored,
    /** They were read, and so may be changed and stored. */
    known,
    /** Why the form as it stands was not stored. */
    problem,
    tell: setProblem,
    change(values: Partial<Form>) {
      changes.current++;
      setProblem(null);
      setTyped((now) => ({ ...now, ...values }) as Partial<Form>);
    },
    load: useCallback(async () => {
      const before = changes.current;
      const answer = await read(getSchoolId());
      if (answer.error === null) {
        setKnown(true);
        setStored(answer.data);
        // An answer that was on its way does not take back what was typed meanwhile.
        if (changes.current === before) setTyped(null);
      }
      return answer;
    }, [read]),
    /**
     * Stores the whole group: what was typed here over what others have stored meanwhile. `write` answers
     * what the backend has made of it.
     */
    store: async (write: (form: Form) => Promise<Result<Partial<Form> | null>>) =>
      saveTyped({
        opened: stored,
        typed: { ...stored, ...typed },
        stored: read(getSchoolId()),
        write: async (form) => {
          const answer = await write(form);
          if (answer.error !== null) return answer;
          setStored({ ...form, ...answer.data });
          setTyped(null);
          return ok(null);
        },
      }),
  };
}

export type Held<G> =
  G extends Group<infer Form extends object> ? ReturnType<typeof useGroup<Form>> : never;

/** All that the hub shows, held here while its sheets change it. */
export function useSchoolSettings() {
  const groups = {
    school: useGroup(SCHOOL),
    bank: useGroup(BANK),
    contract: useGroup(CONTRACT),
    autoInvoices: useGroup(AUTO_INVOICES),
    reminders: useGroup(REMINDERS),
    canteen: useGroup(CANTEEN),
    position: useGroup(POSITION),
    messaging: useGroup(MESSAGING),
    years: useGroup(YEARS),
    slots: useGroup(SLOTS),
    reductions: useGroup(REDUCTIONS),
    feeTypes: useGroup(FEE_TYPES),
  };
  const load = useLoad(
    async () => {
      const answers = await Promise.all(Object.values(groups).map((group) => group.load()));
      const errors = answers.flatMap(({ error }) => error ?? []);
      if (errors.length === answers.length) return failed(errors[0]!);
      // The rest shows, and a sheet reads again what is missing.
      if (errors.length > 0) showToast(errorText(errors[0]!), 'error');
      return ok(true);
    },
    // eslint-disable-next-line react-hooks/exhaustive-deps -- the groups stay the same
    [],
    { onFocus: false },
  );
  return { ...groups, load };
}

export type SchoolSettings = ReturnType<typeof useSchoolSettings>;
