type Named = { first_name?: string | null; last_name?: string | null };

const first = (name: string | null | undefined) => [...(name ?? '')][0] ?? '?';

export const initialsOf = (person: Named) => first(person.first_name) + first(person.last_name);

export const nameOf = ({ first_name, last_name }: Named) =>
  [first_name, last_name].filter(Boolean).join(' ');

/** "Mme Salma Berrada". */
export const fullNameOf = ({ civility, ...person }: Named & { civility: string | null }) =>
  [civility, nameOf(person)].filter(Boolean).join(' ');
