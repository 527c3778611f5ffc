import { onSignedOut } from '@/core/signOut';
import { asyncStorage } from '@/platform/asyncStorage';
import { fastStore } from '@/platform/storage';

/** Where stored data lives decides how long it stays. Keys are stored as they are given. Never for secrets. */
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
let signOuts = 0;

function mark(name: string): void {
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
  },
  async: {
    ...deviceHome.async,
    async getItem(key) {
      const askedAt = signOuts;
      const text = await asyncStorage.getItem(key);
      return askedAt === signOuts ? text : null;
    },
    async setItem(key, text) {
      mark(ASYNC_MARK + key);
      await asyncStorage.setItem(key, text);
    },
  },
};

async function wipePersonHome(): Promise<void> {
  signOuts += 1;
  const marked = (prefix: string) =>
    fastStore
      .keys()
      .filter((name) => name.startsWith(prefix))
      .map((name) => name.slice(prefix.length));
  for (const key of marked(FAST_MARK)) {
    fastStore.remove(key);
    fastStore.remove(FAST_MARK + key);
  }
  const asyncKeys = marked(ASYNC_MARK);
  await asyncStorage.multiRemove(asyncKeys);
  for (const key of asyncKeys) fastStore.remove(ASYNC_MARK + key);
}

onSignedOut('stored data', wipePersonHome);
