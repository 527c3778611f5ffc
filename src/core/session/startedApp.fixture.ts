/** The app's session as it is after a start, on a device whose keychain a test can look into and break. */

type Operation = 'get' | 'set' | 'remove';

export interface Keychain {
  items: Map<string, string>;
  /** Fails an operation while it returns true. */
  broken: (operation: Operation, key: string) => boolean;
  /** Holds an operation back until the promise settles. */
  delay: (operation: Operation, key: string) => Promise<unknown> | undefined;
  calls: string[];
}

export function createKeychain(): Keychain {
  return { items: new Map(), broken: () => false, delay: () => undefined, calls: [] };
}

interface TrackedEvent {
  name: string;
  properties?: object;
}

/** Starts the app anew: nothing is left in memory, everything is still stored. */
export function startApp(keychain: Keychain) {
  const events: TrackedEvent[] = [];
  const reported: unknown[] = [];
  const operate = async <Result>(operation: Operation, key: string, work: () => Result): Promise<Result> => {
    keychain.calls.push(`${operation} ${key}`);
    await keychain.delay(operation, key);
    if (keychain.broken(operation, key)) throw new Error('The keychain is locked');
    return work();
  };
  jest.resetModules();
  jest.doMock('@/platform/secrets', () => ({
    secrets: {
      get: (key: string) => operate('get', key, () => keychain.items.get(key) ?? null),
      set: (key: string, text: string) => operate('set', key, () => void keychain.items.set(key, text)),
      remove: (key: string) => operate('remove', key, () => void keychain.items.delete(key)),
    },
  }));
  const reloadApp = jest.fn();
  const notifyOtherTabs = jest.fn();
  let receiveTabEvent = () => {};
  const subscribeToOtherTabs = (_event: string, listener: () => void) => {
    receiveTabEvent = listener;
  };
  jest.doMock('@/platform/browserTabs', () => ({
    ...jest.requireActual('@/platform/browserTabs'),
    ...{ reloadApp, notifyOtherTabs, subscribeToOtherTabs },
  }));
  jest.doMock(
    '@/core/analytics',
    () => ({
      track: async (name: string, properties?: object) => void events.push({ name, properties }),
      captureHandledError: (error: unknown) => void reported.push(error),
    }),
    { virtual: true },
  );
  const machine: typeof import('./machine') = require('./machine');
  const state: typeof import('./state') = require('./state');
  const { onSignedOut }: typeof import('@/core/signOut') = require('@/core/signOut');
  const { noteOwner }: typeof import('./owner') = require('./owner');
  const { requestOTP }: typeof import('./authService') = require('./authService');
  const tab = { reloadApp, notifyOtherTabs, receiveTabEvent };
  return { ...machine, ...state, onSignedOut, noteOwner, requestOTP, events, reported, tab };
}

export type StartedApp = ReturnType<typeof startApp>;

/** A promise that a test settles by hand. */
export function createGate() {
  let open = () => {};
  const opened = new Promise<void>((resolve) => {
    open = resolve;
  });
  return { opened, open: () => open() };
}

/** Lets everything run that doesn't wait for a timer or a gate. */
export const settle = () => new Promise((resolve) => setTimeout(resolve, 20));
