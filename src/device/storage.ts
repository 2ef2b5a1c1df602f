import AsyncStorage from '@react-native-async-storage/async-storage';

/** Small texts that outlive the app: the session, preferences, caches. */
export const storage: Pick<
  typeof AsyncStorage,
  'getItem' | 'setItem' | 'removeItem' | 'getAllKeys'
> = AsyncStorage;
