import type * as phone from './mediaCache';

/** What was picked goes with the page, and the browser's own cache is out of reach. */
export const removePicked: typeof phone.removePicked = async () => {};
export const removeWatched: typeof phone.removeWatched = async () => {};
