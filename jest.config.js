const phone = require('jest-expo/android/jest-preset.js');

const code = '\\.[jt]sx?$';
const [transformer, options] = phone.transform[code];
const plugins = [require.resolve('./scripts/jest-late-imports.js')];

// As in `local/testing.ts`; the workers and their backends take it over.
process.env.TZ = 'Etc/GMT-1';

/** @type {import('jest').Config} */
const app = {
  preset: 'jest-expo/android',
  resolver: 'react-native-reanimated/jest/resolver.js',
  roots: ['<rootDir>/src'],
  setupFiles: ['<rootDir>/jest.setup.ts'],
  transform: { [code]: [transformer, { ...options, plugins }] },
  moduleNameMapper: { '^@/(.*)$': '<rootDir>/src/$1' },
};

// Generous, for tests against the backend on a busy machine.
module.exports = {
  // More only stand in each other's way.
  maxWorkers: '50%',
  testTimeout: 60_000,
  // A worker takes half a second to give back its memory, longer on a busy machine. One that hangs still shows.
  workerGracefulExitTimeout: 15_000,
  projects: [
    { ...app, displayName: 'app', testPathIgnorePatterns: ['\\.backend\\.test\\.'] },
    {
      ...app,
      displayName: 'backend',
      testMatch: ['**/*.backend.test.ts?(x)'],
      testEnvironment: '<rootDir>/scripts/jest-environment.js',
      setupFiles: [...app.setupFiles, '<rootDir>/scripts/jest-fetch.js'],
    },
  ],
};
