/*
 * Signs in as directrice; parent-factures must be the one empty place.
 */
import { openEveryScreen } from './everyScreen';

test('every screen opens for the direction', () =>
  openEveryScreen('directrice', 'parent-factures'));
