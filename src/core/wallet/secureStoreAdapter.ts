import { parseJson } from '@/core/records';
import { walletItemQueue } from '@/core/session/walletItemQueue';
import { secrets } from '@/platform/secrets';
import type { TextStorage } from './mpc/walletRecords';

const PREFIX = 'nuvra_mpc_';
/** Lists the keys written so far, so that a logout finds every one of them. */
const REGISTRY = `${PREFIX}keys_registry`;

interface ExtendedStorage extends TextStorage {
  clear(): Promise<void>;
  keys(): Promise<string[]>;
}

// An item and its place in the registry change in one task: no registration is lost to another.
const storage: ExtendedStorage = {
  get: (key) => walletItemQueue.run(() => secrets.get(PREFIX + key)),
  set: (key, value) =>
    walletItemQueue.run(async () => {
      await secrets.set(PREFIX + key, value);
      const keys = await readRegistry();
      if (!keys.includes(key)) await writeRegistry([...keys, key]);
    }),
  delete: (key) =>
    walletItemQueue.run(async () => {
      await secrets.remove(PREFIX + key);
      await writeRegistry((await readRegistry()).filter((other) => other !== key));
    }),
  clear: () =>
    walletItemQueue.run(async () => {
      for (const key of await readRegistry()) await secrets.remove(PREFIX + key);
      await secrets.remove(REGISTRY);
    }),
  keys: () => walletItemQueue.run(readRegistry),
};

/** Where the wallet client keeps its texts on this device. */
export const getMobileStorageAdapter = (): TextStorage => storage;

/** The same, and able to find and delete all of it. */
export const getExtendedMobileStorageAdapter = (): ExtendedStorage => storage;

async function readRegistry(): Promise<string[]> {
  const keys = parseJson((await secrets.get(REGISTRY)) ?? '');
  return Array.isArray(keys) ? keys.filter((key) => typeof key === 'string') : [];
}

const writeRegistry = (keys: string[]) => secrets.set(REGISTRY, JSON.stringify(keys));
