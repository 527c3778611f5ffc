/**
 * As much of IndexedDB as the secrets need, for tests: jsdom has none. It outlives a reload of the page's
 * modules, as the real one does.
 */
export function createFakeIndexedDb(): IDBFactory {
  const stores = new Map<string, Map<string, unknown>>();

  const storeOf = (name: string, transaction: { error: Error | null }) => {
    const records = stores.get(name) ?? new Map<string, unknown>();
    stores.set(name, records);
    const request = (work: () => unknown) => {
      const answer: { result: unknown } = { result: undefined };
      // Like the real one, it works through its requests in order, after the caller's own code.
      setTimeout(() => {
        answer.result = work();
      });
      return answer;
    };
    return {
      get: (key: string) => request(() => records.get(key)),
      put: (value: unknown, key: string) => request(() => records.set(key, value)),
      delete: (key: string) => request(() => records.delete(key)),
      add: (value: unknown, key: string) =>
        request(() => {
          if (records.has(key)) transaction.error = new DOMException('Taken', 'ConstraintError');
          else records.set(key, value);
        }),
    };
  };

  const database = {
    createObjectStore: (name: string) => stores.set(name, new Map()),
    transaction() {
      const transaction: {
        error: Error | null;
        oncomplete?(): void;
        onabort?(): void;
        objectStore: unknown;
      } = {
        error: null,
        objectStore: (name: string) => storeOf(name, transaction),
      };
      setTimeout(() =>
        setTimeout(() => (transaction.error ? transaction.onabort?.() : transaction.oncomplete?.())),
      );
      return transaction;
    },
  };

  const factory = {
    open() {
      const request: { result: unknown; onupgradeneeded?(): void; onsuccess?(): void } = { result: database };
      setTimeout(() => {
        if (stores.size === 0) request.onupgradeneeded?.();
        request.onsuccess?.();
      });
      return request;
    },
  };
  return factory as unknown as IDBFactory;
}
