import { inLine } from '@/i18n/leftToRight';
import { groupNameOf } from '@/i18n/names';

import type { ClassRow } from './classLevels';

/** Children of one class are chosen, or with `keep` children of several. */
export const withChildToggled = (selected: readonly string[], id: string, multi: boolean) => {
  if (selected.includes(id)) return multi ? selected.filter((other) => other !== id) : [];
  return multi ? [...selected, id] : [id];
};

export const allChosen = (selected: readonly string[], ofClass: readonly string[]) =>
  ofClass.length > 0 && ofClass.every((id) => selected.includes(id));

/** Adds what is missing of these children of a class, or takes them out. */
export const withClassToggled = (
  selected: readonly string[],
  ofClass: readonly string[],
  keep: boolean,
) => {
  if (allChosen(selected, ofClass)) {
    return keep ? selected.filter((id) => !ofClass.includes(id)) : [];
  }
  return [...new Set(keep ? [...selected, ...ofClass] : [...ofClass, ...selected])];
};

/** "Papillons 2 · Lutins 1", in the order of the classes. */
export const countsByClass = (
  selected: readonly string[],
  classes: readonly ClassRow[],
  classOf: Record<string, string>,
) =>
  inLine(
    ...classes.map((row) => {
      const count = selected.filter((child) => classOf[child] === row.id).length;
      return count > 0 && `${groupNameOf(row)} ${count}`;
    }),
  );
