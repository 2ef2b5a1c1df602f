/*
 * Checks the grouping with levels that alternate and a class that has none, which lands under the
 * dash.
 */
import { classLevels } from './classLevels';

test('levels stand in the order in which their classes first come', () => {
  const row = (id: string, level: string | null) => ({
    id,
    name: id,
    level: level && { name: level },
  });
  const rows = [row('1', 'MS'), row('2', 'PS'), row('3', 'MS'), row('4', null)];
  // MS stays ahead of PS although its second class comes later.
  expect(
    classLevels(rows as never).map(({ name, classes }) => [name, classes.map(({ id }) => id)]),
  ).toEqual([
    ['MS', ['1', '3']],
    ['PS', ['2']],
    ['—', ['4']],
  ]);
});
