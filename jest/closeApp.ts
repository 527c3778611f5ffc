import { cleanup } from '@testing-library/react';
import { asyncStorage } from '@/platform/asyncStorage';
import { fastStore } from '@/platform/storage';
import type { TestApp } from './testApp';
import { breakOffSilence } from './watchedRequests';

const PERSONAL = 'nuvra.personal.async:';
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/**
 * Stops the app in the middle of whatever it does, and opens it again for the same person. The device then holds what it
 * held at that moment: nothing that was still under way can have written any more.
 */
export async function closeApp(
  { signOut, signIn }: Pick<TestApp, 'signOut' | 'signIn'>,
  whileClosed?: () => unknown,
): Promise<void> {
  const kept = new Map<string, string | null>();
  for (const key of await asyncStorage.getAllKeys()) {
    const isPersonal = fastStore.getString(PERSONAL + key) !== undefined;
    if (!isPersonal) kept.set(key, await asyncStorage.getItem(key));
  }
  cleanup();
  await signOut();
  breakOffSilence();
  await pause(5000);
  for (const [key, text] of kept) if (text !== null) await asyncStorage.setItem(key, text);
  whileClosed?.();
  await signIn();
}
