import { storage } from './storage';

// Browsers have no secure store; nothing secret is kept here, only switches.
export const secureStore = {
  getItem: (key: string) => storage.getItem(key),
  setItem: (key: string, value: string) => storage.setItem(key, value),
};
