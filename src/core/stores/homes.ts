import { asyncStorage } from '@/platform/asyncStorage';
import { fastStore } from '@/platform/storage';

/**
 * Where stored data lives decides how long it stays. Keys are stored as they are given. Never for secrets.
 * The third home, for money on its way, is `pendingMoney.ts`.
 */
export interface Home {
  /** Synchronous: what is written is there when the call returns. */
  fast: {
    getItem(key: string): string | null;
    setItem(key: string, text: string): void;
    removeItem(key: string): void;
  };
  /** For larger records and queues. */
  async: {
    getItem(key: string): Promise<string | null>;
    setItem(key: string, text: string): Promise<void>;
    removeItem(key: string): Promise<void>;
  };
}

/** Stays whoever signs in or out: theme, language, bookmarks. */
export const deviceHome: Home = {
  fast: {
    getItem: (key) => fastStore.getString(key) ?? null,
    setItem: (key, text) => fastStore.set(key, text),
    removeItem: (key) => fastStore.remove(key),
  },
  async: {
    getItem: (key) => asyncStorage.getItem(key),
    setItem: (key, text) => asyncStorage.setItem(key, text),
    removeItem: (key) => asyncStorage.removeItem(key),
  },
};

// Each of the person's keys is marked on the device before it is written, so a sign-out finds it without the code
// that wrote it. One mark per key, not one list: two browser tabs would overwrite each other's list.
const FAST_MARK = 'nuvra.personal.fast:';
const ASYNC_MARK = 'nuvra.personal.async:';
const markedSinceWipe = new Set<string>();
let wipes = 0;

function mark(name: string): void {
  markedSinceWipe.add(name);
  if (fastStore.getString(name) === undefined) fastStore.set(name, '1');
}

/** Wiped at every sign-out, whether or not the file that wrote it was loaded in this run. */
export const personHome: Home = {
  fast: {
    ...deviceHome.fast,
    setItem(key, text) {
      mark(FAST_MARK + key);
      fastStore.set(key, text);
    },
    removeItem(key) {
      fastStore.remove(key);
      fastStore.remove(FAST_MARK + key);
    },
  },
  async: {
    ...deviceHome.async,
    async getItem(key) {
      const askedAt = wipes;
      const text = await asyncStorage.getItem(key);
      return askedAt === wipes ? text : null;
    },
    async setItem(key, text) {
      mark(ASYNC_MARK + key);
      await asyncStorage.setItem(key, text);
    },
  },
};

/** Only the sign-out calls this. A key that could not be removed keeps its mark for the next one. */
export async function wipePersonHome(): Promise<void> {
  wipes += 1;
  markedSinceWipe.clear();
  const names = fastStore.keys();
  const marked = (prefix: string) =>
    names.filter((name) => name.startsWith(prefix)).map((name) => name.slice(prefix.length));
  for (const key of marked(FAST_MARK)) personHome.fast.removeItem(key);
  const asyncKeys = marked(ASYNC_MARK);
  if (asyncKeys.length === 0) return;
  await asyncStorage.multiRemove(asyncKeys);
  for (const key of asyncKeys) {
    // A key that was written again meanwhile still needs its mark.
    if (!markedSinceWipe.has(ASYNC_MARK + key)) fastStore.remove(ASYNC_MARK + key);
  }
}
