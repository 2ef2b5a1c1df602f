import { newId } from '@/device/newId';

import { cancelledId, isAlreadySent } from './errors';

/**
 * The id of a new row: the same at each try, until one succeeded. Several rows need a name each, and so does one
 * in whose place another can be chosen between two tries, like a photo.
 */
export type IdOf = (row?: string) => string;

/**
 * An answer can get lost after the row was stored: the next try must not store another. So a press,
 * told by its name, sends the same ids until it has succeeded.
 */
export function keepIds() {
  const presses = new Map<string, Map<string, string>>();
  return {
    async send<Answer extends { error: string | null }>(
      press: string,
      act: (idOf: IdOf) => Promise<Answer>,
    ): Promise<Answer> {
      const ids = presses.get(press) ?? new Map<string, string>();
      presses.set(press, ids);
      const idOf: IdOf = (row = '') => {
        const id = ids.get(row) ?? newId();
        ids.set(row, id);
        return id;
      };
      for (;;) {
        const answer = await act(idOf);
        const gone = cancelledId(answer.error);
        const cancelled = [...ids].find(([, id]) => id === gone);
        if (!cancelled) {
          if (answer.error === null || isAlreadySent(answer.error)) presses.delete(press);
          return answer;
        }
        // An earlier try stored it, and it was cancelled since: now it is another row.
        ids.delete(cancelled[0]);
      }
    },
    /** The row stands, or is wanted no more. */
    forget: (press: string) => presses.delete(press),
    forgetAll: () => presses.clear(),
  };
}
