/** The installed app holds all its code. */
export const fetchFirstScreens = async () => [];
