/*
 * Checks both step buttons with a window of 30 minutes, by turning each result into one word or
 * time that a table row can name.
 */
import { parseTime, timeSteps, toMinutes } from './timeSteps';

const at = (text: string) => {
  const { hours, minutes } = parseTime(text);
  return toMinutes(hours, minutes);
};

// At 10:30 the window opens at 10:00: from 10:02 a step back would give 09:57 and is dropped,
// while at 10:00 the button is off. An empty value counts as 00:00.
test.each([
  // now, value, minus, plus: a time, "dropped" (enabled without effect) or "off"
  ['10:30', '10:30', '10:25', 'off'],
  ['10:30', '10:27', '10:22', 'dropped'],
  ['10:30', '10:02', 'dropped', '10:07'],
  ['10:30', '10:00', 'off', '10:05'],
  ['10:30', '09:58', 'off', '10:03'],
  ['10:30', '09:50', 'off', 'dropped'],
  ['00:10', '00:05', '00:00', '00:10'],
  ['00:10', '00:00', 'off', '00:05'],
  ['08:20', '8:5', '08:00', '08:10'],
  ['10:30', '', 'off', 'dropped'],
])('at %s the time %s can go back to %s and on to %s', (now, value, minus, plus) => {
  const steps = timeSteps(value, at(now), 30);
  const told = ({ enabled, result }: { enabled: boolean; result: string | null }) =>
    enabled ? (result ?? 'dropped') : 'off';
  expect([told(steps.minus), told(steps.plus)]).toEqual([minus, plus]);
});
