/*
 * Goes through the screens and the dead links as educatrice, with parent-factures empty.
 */
import { followLinksToNothing, openEveryScreen } from './everyScreen';

test('every screen opens for a teacher', () => openEveryScreen('educatrice', 'parent-factures'));

test('a link to nothing is no failure for a teacher', () => followLinksToNothing('educatrice'));
