interface BrowserStore {
  get(key: string): string | null;
  set(key: string, text: string): void;
  remove(key: string): void;
  keys(): string[];
}

const drops: (() => boolean)[] = [];

/**
 * Says how to make room when the browser has none left: by dropping copies of what can be read again. `drop` tells whether
 * there were any. Who says so first is asked first, and again as long as that helps.
 */
export function onBrowserStoreFull(drop: () => boolean): void {
  drops.push(drop);
}

/**
 * A part of the browser's localStorage with names of its own. Where the browser forbids storage (private
 * windows, blocked cookies) the texts stay in memory until the page is left.
 */
export function openBrowserStore(name: string): BrowserStore {
  const prefix = `${name}:`;
  const storage = findLocalStorage();
  if (!storage) {
    const memory = new Map<string, string>();
    return {
      get: (key) => memory.get(key) ?? null,
      set: (key, text) => void memory.set(key, text),
      remove: (key) => void memory.delete(key),
      keys: () => [...memory.keys()],
    };
  }
  return {
    get: (key) => storage.getItem(prefix + key),
    set(key, text) {
      const name = prefix + key;
      for (;;) {
        try {
          return storage.setItem(name, text);
        } catch (full) {
          const before = storage.getItem(name);
          if (!drops.some((drop) => drop())) throw full;
          // Whoever made room has saved this very record anew, with less in it.
          if (storage.getItem(name) !== before) return;
        }
      }
    },
    remove: (key) => storage.removeItem(prefix + key),
    keys: () =>
      Array.from({ length: storage.length }, (_, index) => storage.key(index) ?? '')
        .filter((key) => key.startsWith(prefix))
        .map((key) => key.slice(prefix.length)),
  };
}

function findLocalStorage(): Storage | undefined {
  try {
    // Merely touching it throws where storage is forbidden.
    const storage = globalThis.localStorage;
    storage.getItem('');
    return storage;
  } catch {
    return undefined;
  }
}
