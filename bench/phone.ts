// What the data functions ask of the phone.

export const buildSetting = (name: string) =>
  ({ supabaseUrl: 'http://bench.invalid', supabaseAnonKey: 'bench' })[name];

export const preferredLanguage = () => 'fr';
export const declareLanguage = () => {};

export const newId = () => crypto.randomUUID();

/**
 * Reads answer null even after a write, so the data functions find nothing from an earlier call.
 */
export const storage = {
  getItem: async () => null,
  setItem: async () => {},
  removeItem: async () => {},
};

export const sendFile = () => Promise.reject(new Error('The bench sends no files'));

export const recoveryAddress = () => '';

/**
 * Reading a file is refused with the same rejected promise.
 */
export const readBase64 = sendFile;
