type Named = { first_name?: string | null; last_name?: string | null };

const first = (name: string | null | undefined) => [...(name ?? '')][0] ?? '?';

/** Arabic letters stand apart: joined, those of Layla Alami would read "no". */
export const initialsOf = (person: Named) =>
  (first(person.first_name) + first(person.last_name)).replace(
    /^([\u0600-\u06ff])(?=[\u0600-\u06ff])/,
    '$1\u200c',
  );

export const nameOf = ({ first_name, last_name }: Named) =>
  [first_name, last_name].filter(Boolean).join(' ');

/** The order of names. On a phone `localeCompare` makes a collator of its own for each pair. */
export const byName = new Intl.Collator('fr').compare;

type Child = { id: string; first_name: string; last_name: string };

/** Calls a child of the list by the first name, and by the whole one where another has the same first name. */
export function calledAmong(list: readonly Child[]) {
  const plain = (name: string) => name.trim().toLowerCase();
  const count = new Map<string, number>();
  for (const { first_name } of list) {
    const name = plain(first_name);
    count.set(name, (count.get(name) ?? 0) + 1);
  }
  return (child: Child) =>
    (count.get(plain(child.first_name)) ?? 0) > 1 ? nameOf(child) : child.first_name;
}

type Group = { name: string; year?: { name: string; status: string } | null };

/** "PS A 2026-2027" for a group of last year: the active one may have its own "PS A". */
export const groupNameOf = ({ name, year }: Group) =>
  year && year.status !== 'active' ? `${name} ${year.name}` : name;

/** "Mme Salma Berrada". */
export const fullNameOf = ({ civility, ...person }: Named & { civility: string | null }) =>
  [civility, nameOf(person)].filter(Boolean).join(' ');
