const { below } = require('./tools/below');
const { countWorkers } = require('./tools/workers');

// Some shells say "production", and React's tools for tests are not in that form of it.
process.env.NODE_ENV = 'test';

const [babelJest, options] = require('jest-expo/web/jest-preset').transform['\\.[jt]sx?$'];

/** What every form of the app needs under Jest. */
const shared = {
  moduleNameMapper: {
    '^@/(.*)$': '<rootDir>/src/$1',
    '^@sandbox/(.*)$': '<rootDir>/sandbox/$1',
    '^@assets/(.*)$': '<rootDir>/assets/$1',
    '^@test/(.*)$': '<rootDir>/jest/$1',
    '\\.(css)$': '<rootDir>/jest/styleStub.js',
    // It looks for the development server, which may be running for somebody else.
    '/async-require/setup$': '<rootDir>/jest/styleStub.js',
    '^stacktrace-js$': '<rootDir>/jest/stackTrace.js',
  },
  // Packages that are published as native or ES modules go through Babel like our own code.
  transformIgnorePatterns: [
    '/node_modules/(?!(.*/)?(@?react-native|@?expo|@lodev09|@noble|@scure|@nktkas|@shopify|@tanstack|@radix-ui|sonner-native|zeego|hono|@hono|uuid|rpc-websockets|jayson|superstruct|viem|ox|abitype|isows|@testing-library|standard-navigation|color|color-string|color-convert|color-name)[^/]*/)',
  ],
  cacheDirectory: '<rootDir>/.cache/jest',
};

/** Components and rules run with the real libraries, in the browser's form of the app. */
const browser = {
  ...shared,
  displayName: 'browser',
  preset: 'jest-expo/web',
  transform: {
    // The app's own files as in the bundle: through the React Compiler. It takes no tests.
    [`${below('src')}.*(?<!\\.(?:test|fixture))\\.tsx?$`]: [
      babelJest,
      { ...options, caller: { ...options.caller, supportsReactCompiler: true } },
    ],
  },
  testEnvironment: '<rootDir>/jest/environment.js',
  testEnvironmentOptions: { url: 'http://localhost:8081' },
  roots: ['<rootDir>/src', '<rootDir>/sandbox', '<rootDir>/jest'],
  testPathIgnorePatterns: ['/node_modules/', below('jest/android')],
  setupFilesAfterEnv: ['<rootDir>/jest/moment.ts', '<rootDir>/jest/sameWorld.ts', '<rootDir>/jest/setup.ts'],
  moduleNameMapper: {
    ...shared.moduleNameMapper,
    '^@react-native/assets-registry/registry$': '<rootDir>/jest/assetRegistryStub.js',
  },
};

const android = require('./jest/android/project')(shared);
const themeChange = require('./jest/android/themeChange/project')(shared);

module.exports = {
  projects: [browser, android, themeChange],
  testSequencer: '<rootDir>/jest/longestFirst.js',
  // The process that hands out the tests has little to do itself.
  maxWorkers: countWorkers(),
  // Eight workers that keep what every file has left behind would fill the machine.
  workerIdleMemoryLimit: '1500MB',
  // Only ends what hangs: a busy machine is slow, not wrong.
  testTimeout: 120_000,
  // A worker takes longer than Jest's half second just to give its memory back. One that leaks is still reported.
  workerGracefulExitTimeout: 10_000,
};
