/** Secrets at rest in the browser: AES-GCM under a key that never leaves the browser's own key storage. */
export interface SecretsVault {
  read(name: string): Promise<string | null>;
  write(name: string, text: string): Promise<void>;
  remove(name: string): Promise<void>;
}

interface SealedSecret {
  iv: Uint8Array<ArrayBuffer>;
  sealed: ArrayBuffer;
}

const KEYS = 'keys';
const SECRETS = 'secrets';
const KEY_NAME = 'main';

/** Rejects where the browser has no IndexedDB or no Web Crypto (a page without https, for one). */
export async function openSecretsVault(): Promise<SecretsVault> {
  const { subtle } = globalThis.crypto;
  if (!subtle || !globalThis.indexedDB) throw new Error('No safe place for secrets in this browser');
  const database = await openDatabase();
  const key = await findOrCreateKey(database, subtle);

  return {
    async read(name) {
      const record = await run<SealedSecret | undefined>(database, SECRETS, 'readonly', (store) =>
        store.get(name),
      );
      if (!record) return null;
      try {
        return new TextDecoder().decode(await subtle.decrypt(sealedAs(name, record.iv), key, record.sealed));
      } catch {
        // Changed by somebody, or moved here from another name: not what was stored.
        return null;
      }
    },
    async write(name, text) {
      const iv = globalThis.crypto.getRandomValues(new Uint8Array(12));
      const sealed = await subtle.encrypt(sealedAs(name, iv), key, new TextEncoder().encode(text));
      await run(database, SECRETS, 'readwrite', (store) =>
        store.put({ iv, sealed } satisfies SealedSecret, name),
      );
    },
    async remove(name) {
      await run(database, SECRETS, 'readwrite', (store) => store.delete(name));
    },
  };
}

/** The name is sealed in, so that one secret can never be passed off as another. */
function sealedAs(name: string, iv: Uint8Array<ArrayBuffer>): AesGcmParams {
  return { name: 'AES-GCM', iv, additionalData: new TextEncoder().encode(name) };
}

async function findOrCreateKey(database: IDBDatabase, subtle: SubtleCrypto): Promise<CryptoKey> {
  const readKey = () =>
    run<CryptoKey | undefined>(database, KEYS, 'readonly', (store) => store.get(KEY_NAME));
  const known = await readKey();
  if (known) return known;
  const created = await subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt']);
  try {
    // `add` refuses a name that is taken: of two tabs that start together, the first one's key holds for both.
    await run(database, KEYS, 'readwrite', (store) => store.add(created, KEY_NAME));
    return created;
  } catch (error) {
    const first = await readKey();
    if (!first) throw error;
    return first;
  }
}

function openDatabase(): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const request = globalThis.indexedDB.open('nuvra-secrets', 1);
    request.onupgradeneeded = () => {
      request.result.createObjectStore(KEYS);
      request.result.createObjectStore(SECRETS);
    };
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}

/** One request in a transaction of its own; done only when the browser has really stored it. */
function run<Result>(
  database: IDBDatabase,
  storeName: string,
  mode: IDBTransactionMode,
  ask: (store: IDBObjectStore) => IDBRequest,
): Promise<Result> {
  return new Promise((resolve, reject) => {
    const transaction = database.transaction(storeName, mode);
    const request = ask(transaction.objectStore(storeName));
    // Safari may freeze a page that is left. What it has not committed would keep every other page out of the store.
    transaction.commit();
    transaction.oncomplete = () => resolve(request.result);
    transaction.onabort = () => reject(transaction.error ?? request.error);
  });
}
