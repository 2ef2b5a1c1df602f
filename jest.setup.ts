import type { PropsWithChildren } from 'react';
import mockAsyncStorage from '@react-native-async-storage/async-storage/jest/async-storage-mock';
import mockSafeArea from 'react-native-safe-area-context/jest/mock';

jest.mock('@react-native-async-storage/async-storage', () => mockAsyncStorage);
jest.mock('react-native-safe-area-context', () => mockSafeArea);
// Its gestures do not run without a phone; a screen reader deletes by an action of the row.
jest.mock('react-native-gesture-handler/ReanimatedSwipeable', () => ({
  __esModule: true,
  default: ({ children }: PropsWithChildren) => children,
}));
// React asks the time twice for each component. The preset's stand-in keeps every call.
performance.now = Date.now;
