import { supabase } from './client';
import type { Database, Tables } from './database.types';
import { isOffline } from './errors';
import { changed, type Result } from './result';

const isSame = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b);

/** Whether an item is in the list is a value of its own. An order changed here stays. */
function listOver(stored: unknown[], shown: readonly unknown[][], typed: unknown[]) {
  const isMoved = shown.some(
    (list) =>
      !isSame(
        typed.filter((item) => list.includes(item)),
        list.filter((item) => typed.includes(item)),
      ),
  );
  const all = isMoved ? [...typed, ...stored] : [...stored, ...typed];
  return [...new Set(all)].filter((item) => {
    const isIn = typed.includes(item);
    return shown.every((list) => list.includes(item) === isIn) ? stored.includes(item) : isIn;
  });
}

/** Fields that make sense only together: who changes one of them means them all. Lists count by item all the same. */
export type Together<Form> = readonly (readonly (keyof Form)[])[];

/**
 * What was typed, laid over what is stored by now. Typed is what differs from anything that the form has shown
 * before, as it was opened or at a try: without an answer that may be stored, and what was put back is meant too.
 */
export function typedOver<Form>(
  stored: Form,
  shown: readonly Form[],
  typed: Form,
  together: Together<Form> = [],
): Form {
  if (shown.every((form) => isSame(form, typed))) return stored;
  // Nobody else has changed it.
  if (shown.some((form) => isSame(form, stored))) return typed;
  if (Array.isArray(typed)) {
    // A column without a list is null.
    const itemsOf = (list: Form) => (list ?? []) as unknown[];
    return listOver(itemsOf(stored), shown.map(itemsOf), typed) as Form;
  }
  if (typeof typed !== 'object' || typed === null) return typed;
  const isTyped = (name: keyof Form) => shown.some((form) => !isSame(form[name], typed[name]));
  const fields = (Object.keys(typed) as (keyof Form)[]).map((name) => {
    const isMeant = together.some((names) => names.includes(name) && names.some(isTyped));
    const before = shown.map((form) => form[name]);
    return [
      name,
      isMeant && !Array.isArray(typed[name])
        ? typed[name]
        : typedOver(stored[name], before, typed[name]),
    ];
  });
  return Object.fromEntries(fields);
}

/** What a form has shown at its tries, by what it was filled from. One that was refused has stored nothing. */
const tries = new WeakMap<object, object[]>();

type Edit<Form, T> = {
  /** The form as it was filled, without a `row` the same object at each try, and as it stands. */
  opened: Form;
  typed: Form;
  /**
   * The row from which the form was filled, for one that may be closed and filled again: the very object that
   * the page holds. Once read anew it is another one, and the tries before that no longer count.
   */
  row?: object | null;
  together?: Together<Form>;
  /** The form of the row as it is stored by now. */
  stored: Promise<Result<Form>>;
  write: (form: Form, stored: Form) => Promise<Result<T>>;
};

/**
 * Saves a form that edits a row. Somebody else may have changed the row since the form was opened: only
 * what was typed here changes it.
 */
export async function saveTyped<Form extends object, T>({
  opened,
  typed,
  row,
  together,
  stored,
  write,
}: Edit<Form, T>): Promise<Result<T>> {
  const now = await stored;
  if (now.error !== null) return now;
  // A whole row holds more than the form shows of it.
  const names = Object.keys(typed) as (keyof Form)[];
  const latest = Object.fromEntries(names.map((name) => [name, now.data[name]])) as Form;
  const source = row ?? opened;
  const tried = (tries.get(source) ?? []) as Form[];
  const answer = await write(typedOver(latest, [opened, ...tried], typed, together), now.data);
  // Filled again before the page has read the row anew, the form shows what was there before: nobody typed that.
  if (answer.error === null && row) tries.delete(row);
  else if (answer.error === null || isOffline(answer.error)) tries.set(source, [...tried, typed]);
  return answer;
}

/** One row as it is stored by now. A row that is gone is refused like a change of it. */
export const fetchRow = <Name extends keyof Database['public']['Tables']>(
  table: Name,
  id: string,
): Promise<Result<Tables<Name>>> =>
  // The client cannot tell the types of a table that is still open: one stands for all.
  changed(
    supabase
      .from(table as 'albums')
      .select()
      .eq('id', id),
  ) as Promise<Result<unknown>> as Promise<Result<Tables<Name>>>;
