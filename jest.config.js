/** @type {import('jest').Config} */
const app = {
  preset: 'jest-expo/android',
  resolver: 'react-native-reanimated/jest/resolver.js',
  roots: ['<rootDir>/src'],
  setupFiles: ['<rootDir>/jest.setup.ts'],
  moduleNameMapper: { '^@/(.*)$': '<rootDir>/src/$1' },
};

// Generous, for tests against the backend on a busy machine.
module.exports = {
  testTimeout: 60_000,
  // A worker takes half a second to give back its memory, longer on a busy machine. One that hangs still shows.
  workerGracefulExitTimeout: 10_000,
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
