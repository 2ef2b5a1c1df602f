import { supabase } from './client';
import type { Database, Tables } from './database.types';
import { changed, type Result } from './result';

const isSame = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b);

/** Only what was added or taken out counts, on either side. An order changed here stays. */
function listOver<Item>(stored: Item[], opened: Item[], typed: Item[]) {
  const isMoved = !isSame(
    typed.filter((item) => opened.includes(item)),
    opened.filter((item) => typed.includes(item)),
  );
  const all = isMoved ? [...typed, ...stored] : [...stored, ...typed];
  return [...new Set(all)].filter(
    (item) => !opened.includes(item) || (stored.includes(item) && typed.includes(item)),
  );
}

/** Fields that make sense only together: who changes one of them means them all. */
export type Together<Form> = readonly (readonly (keyof Form)[])[];

/** What was typed since the form was opened, laid over what is stored by now. */
export function typedOver<Form>(
  stored: Form,
  opened: Form,
  typed: Form,
  together: Together<Form> = [],
): Form {
  if (isSame(typed, opened)) return stored;
  if (isSame(stored, opened)) return typed;
  if (Array.isArray(typed)) return listOver(stored as [], opened as [], typed) as Form;
  if (typeof typed !== 'object' || typed === null) return typed;
  const fields = (Object.keys(typed) as (keyof Form)[]).map((name) => {
    const group = together.find((names) => names.includes(name));
    const isMeant = group?.some((other) => !isSame(typed[other], opened[other]));
    return [name, isMeant ? typed[name] : typedOver(stored[name], opened[name], typed[name])];
  });
  return Object.fromEntries(fields);
}

/** What a form has sent of its own, by what it was opened with. */
const sent = new WeakMap<object, object>();

/**
 * What typing is told from. What was sent may be stored although no answer came: a value that was put back since
 * then is typed too.
 */
function typedFrom<Form extends object>(opened: Form, typed: Form): Form {
  const before = (sent.get(opened) ?? opened) as Form;
  const names = Object.keys(typed) as (keyof Form)[];
  const orBefore = (form: Form) => {
    const fields = names.map((name) => [
      name,
      (isSame(typed[name], opened[name]) ? before : form)[name],
    ]);
    return Object.fromEntries(fields) as Form;
  };
  sent.set(opened, orBefore(typed));
  return orBefore(opened);
}

type Edit<Form, T> = {
  /** The form as it was filled, the same object at each try, and as it stands. */
  opened: Form;
  typed: Form;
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
  together,
  stored,
  write,
}: Edit<Form, T>): Promise<Result<T>> {
  const now = await stored;
  if (now.error !== null) return now;
  // A whole row holds more than the form shows of it.
  const names = Object.keys(typed) as (keyof Form)[];
  const shown = Object.fromEntries(names.map((name) => [name, now.data[name]])) as Form;
  return write(typedOver(shown, typedFrom(opened, typed), typed, together), now.data);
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
