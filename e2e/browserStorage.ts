import type { Page } from '@playwright/test';

/** All that this site has stored: each record with its place and key in front of it, bytes as letters. */
export const readBrowserStorage = (page: Page): Promise<string[]> =>
  page.evaluate(async () => {
    const settled = <Result>(request: IDBRequest<Result>) =>
      new Promise<Result>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error);
      });
    const read = (value: unknown): string => {
      if (value instanceof ArrayBuffer) return read(new Uint8Array(value));
      if (ArrayBuffer.isView(value)) return new TextDecoder('latin1').decode(value);
      if (Array.isArray(value)) return value.map(read).join(' ');
      return value && typeof value === 'object' ? read(Object.entries(value)) : String(value);
    };
    const found = [localStorage, sessionStorage].flatMap((storage) => Object.entries(storage).map(read));
    for (const { name = '' } of await indexedDB.databases()) {
      const database = await settled(indexedDB.open(name));
      for (const storeName of database.objectStoreNames) {
        const store = database.transaction(storeName).objectStore(storeName);
        const [keys, records] = await Promise.all([settled(store.getAllKeys()), settled(store.getAll())]);
        found.push(...records.map((record, index) => read([`${name}/${storeName}`, keys[index], record])));
      }
      database.close();
    }
    return found;
  });
