/*
 * Groups classes by the name of their level, and keeps colours under the same names.
 */
import { T } from '@/theme/tokens';

export type ClassRow = {
  id: string;
  name: string;
  level?: { name: string } | null;
  year?: { name: string; status: string } | null;
};

const NO_LEVEL = '—';

export const LEVEL_COLORS: Record<string, string> = {
  Crèche: T.orange,
  PS: T.green,
  MS: T.blue,
  GS: T.purple,
  TPS: T.pink,
};

export const levelOf = (row: ClassRow) => row.level?.name ?? NO_LEVEL;

/** Classes by level, both in the order in which they first come. */
export function classLevels<Row extends ClassRow>(classes: readonly Row[]) {
  const levels = new Map<string, Row[]>();
  // Setting a key again leaves its place in a Map unchanged, so MS, PS, MS gives MS with two
  // classes, then PS.
  for (const row of classes) levels.set(levelOf(row), [...(levels.get(levelOf(row)) ?? []), row]);
  return [...levels].map(([name, members]) => ({ name, classes: members }));
}
