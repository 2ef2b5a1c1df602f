/** The installed app holds all its code. */
export const fetchStartCode = async () => {};
