import { cleanup } from '@testing-library/react';
import { asyncStorage } from '@/platform/asyncStorage';
import { fastStore } from '@/platform/storage';
import { setOnline } from './network';
import type { TestApp } from './testApp';
import { breakOffSilence } from './watchedRequests';

const PERSONAL = 'nuvra.personal.';
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** What the device holds, and what will put it there again. A sign-out takes away what is the person's own. */
async function keepDevice(): Promise<() => Promise<void>> {
  const marks = fastStore.keys().filter((key) => key.startsWith(PERSONAL));
  const personal = [...marks, ...marks.map((mark) => mark.slice(mark.indexOf(':') + 1))];
  const fast = personal.map((key) => [key, fastStore.getString(key)] as const);
  const slow = new Map<string, string | null>();
  for (const key of await asyncStorage.getAllKeys()) slow.set(key, await asyncStorage.getItem(key));
  return async () => {
    for (const [key, text] of fast) if (text !== undefined) fastStore.set(key, text);
    for (const [key, text] of slow) if (text !== null) await asyncStorage.setItem(key, text);
  };
}

/**
 * Stops the app in the middle of whatever it does, and opens it again for the same person. The device then holds what it
 * held at that moment: nothing that was still under way can have written any more.
 */
export async function closeApp(
  { signOut, signIn }: Pick<TestApp, 'signOut' | 'signIn'>,
  whileClosed?: () => unknown,
): Promise<void> {
  const putBack = await keepDevice();
  cleanup();
  await signOut();
  // What it still tries gets nowhere.
  setOnline(false);
  breakOffSilence();
  await pause(5000);
  setOnline(true);
  await putBack();
  const { savedStores } = jest.requireMock<{ savedStores: { persist: { rehydrate(): unknown } }[] }>(
    'zustand/middleware',
  );
  await Promise.all(savedStores.map(({ persist }) => persist.rehydrate()));
  whileClosed?.();
  await signIn();
}
