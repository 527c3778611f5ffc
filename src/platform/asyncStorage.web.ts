import { openBrowserStore } from './browserStore';

const store = openBrowserStore('async');

/** The asynchronous key-value store, for larger records and queues. Never for secrets. */
export const asyncStorage = {
  getItem: async (key: string): Promise<string | null> => store.get(key),
  setItem: async (key: string, text: string): Promise<void> => store.set(key, text),
  removeItem: async (key: string): Promise<void> => store.remove(key),
  getAllKeys: async (): Promise<string[]> => store.keys(),
  async multiRemove(keys: readonly string[]): Promise<void> {
    for (const key of keys) store.remove(key);
  },
};
