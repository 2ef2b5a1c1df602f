/** Who counts as what, for the app and the server functions; names come in lower case without accents. */
export const isDirection = (role: string) => role === 'directeur' || role === 'directrice';
export const isOffice = (role: string) => role === 'secretaire' || role === 'comptable';
