/** Children of one class are chosen, or with `keep` children of several. */
export const withChildToggled = (selected: readonly string[], id: string, multi: boolean) => {
  if (selected.includes(id)) return multi ? selected.filter((other) => other !== id) : [];
  return multi ? [...selected, id] : [id];
};

export const allChosen = (selected: readonly string[], ofClass: readonly string[]) =>
  ofClass.length > 0 && ofClass.every((id) => selected.includes(id));

/** Adds what is missing of the class, or takes the whole class out. */
export const withClassToggled = (
  selected: readonly string[],
  ofClass: readonly string[],
  keep: boolean,
) => {
  const others = keep ? selected.filter((id) => !ofClass.includes(id)) : [];
  if (allChosen(selected, ofClass)) return others;
  return keep ? [...new Set([...selected, ...ofClass])] : [...ofClass];
};

/** "Papillons 2 · Lutins 1", in the order of the classes. */
export const countsByClass = (
  selected: readonly string[],
  classes: readonly { id: string; name: string }[],
  classOf: Record<string, string>,
) =>
  classes
    .map(({ id, name }) => ({
      name,
      count: selected.filter((child) => classOf[child] === id).length,
    }))
    .filter(({ count }) => count > 0)
    .map(({ name, count }) => `${name} ${count}`)
    .join(' · ');
