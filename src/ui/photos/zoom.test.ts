/*
 * Checks the zoom and shift limits.
 */
import { clampShift, clampZoom, isZoomed } from './zoom';

test('a picture is enlarged up to five times and always covers its frame', () => {
  expect([7, 3, 0.4].map(clampZoom)).toEqual([5, 3, 1]);
  expect([1.01, 1.03].map(isZoomed)).toEqual([false, true]);
  // At scale 2 a box of 300 may move 300 × (2 - 1) / 2 = 150 either way.
  expect([400, -400, 90].map((shift) => clampShift(shift, 300, 2))).toEqual([150, -150, 90]);
  expect(clampShift(40, 300, 1)).toBe(0);
});
