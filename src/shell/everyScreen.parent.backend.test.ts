/*
 * Goes through the screens and the dead links as parent, with pointage empty.
 */
import { followLinksToNothing, openEveryScreen } from './everyScreen';

test('every screen opens for a parent', () => openEveryScreen('parent', 'pointage'));

test('a link to nothing is no failure for a parent', () => followLinksToNothing('parent'));
