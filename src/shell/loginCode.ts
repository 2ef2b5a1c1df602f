/** The installed app holds all its code. */
export const fetchLoginCode = async () => {};
