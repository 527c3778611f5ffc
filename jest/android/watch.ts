/** The app survives its failures and loads its screens late. A test must see through both. */
import { useLayoutEffect } from 'react';
import type { CrashReport } from '@/core/analytics/errors/crashReporter';
import type { Late } from '@/ui/late';
import { allowConsole, guardConsole } from '../console';

guardConsole();
// The toast library hands its animations lists of dependencies, which Reanimated ignores on a phone, and says so.
beforeEach(() => allowConsole(/Dependencies should only be used on the web/));

// Jest's hundred frames are all React's own.
Error.stackTraceLimit = 12;

// What an error boundary catches is printed without React's pages of state.
jest.doMock('test-renderer', () => {
  const actual = jest.requireActual<typeof import('test-renderer')>('test-renderer');
  const onCaughtError = (error: unknown) => console.error('Caught by a boundary:', error);
  return { ...actual, createRoot: (options: object) => actual.createRoot({ onCaughtError, ...options }) };
});

// What the app catches and reports is printed too, and so fails the test.
jest.doMock('@/core/analytics/errors/crashReporter', () => ({
  ...jest.requireActual('@/core/analytics/errors/crashReporter'),
  reportError: ({ error, tags }: CrashReport) => console.error(`Reported from ${tags.location}:`, error),
}));

/** How many mounted screens, sheets, hosts and parts still wait for their file. */
export const lateParts = { waiting: 0 };

const late = jest.requireActual<typeof import('@/ui/late')>('@/ui/late');

function useCountedLate<Value>(source: Late<Value>) {
  const value = late.useLate(source);
  const isWaiting = value === undefined;
  useLayoutEffect(() => {
    if (!isWaiting) return;
    lateParts.waiting += 1;
    return () => {
      lateParts.waiting -= 1;
    };
  }, [isWaiting]);
  return value;
}

jest.doMock('@/ui/late', () => ({ ...late, useLate: useCountedLate }));
