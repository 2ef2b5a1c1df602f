import { uuid } from 'expo';

/** For a row that a press creates. */
export const newId = () => uuid.v4();
