/*
 * Checks how `whoIsHere` weighs arrivals, departures and absences against each other, for a group
 * of four children.
 */
import { whoIsHere } from './attendance';

const group = ['adam', 'ines', 'lina', 'omar'].map((id) => ({ id }));

// After the title: arrived, left, absent, then who is expected here and who is expected with
// `orWas`. In the last case omar is in three lists, and absence wins.
test.each([
  ['nobody noted an arrival', [], [], [], 'adam ines lina omar', 'adam ines lina omar'],
  ['only absences and departures are noted', [], ['ines'], ['omar'], 'adam lina', 'adam ines lina'],
  ['the others have not come', ['adam', 'another class'], [], [], 'adam', 'adam'],
  ['an arrival was forgotten', ['adam'], ['ines'], [], 'adam', 'adam ines'],
  ['a child is marked absent', ['adam', 'omar'], ['omar'], ['omar'], 'adam', 'adam'],
])('%s: who is here, and who was', (_case, arrivedIds, leftIds, absentIds, here, was) => {
  const names = (orWas: boolean) =>
    whoIsHere(group, { arrivedIds, leftIds, absentIds }, orWas)
      .map(({ id }) => id)
      .join(' ');
  expect([names(false), names(true)]).toEqual([here, was]);
});
