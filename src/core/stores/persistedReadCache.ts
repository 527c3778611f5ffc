import { hashKey, type QueryKey } from '@tanstack/react-query';
import * as v from 'valibot';
import { isRecord, parseJson } from '@/core/records';
import { onSignedOut } from '@/core/signOut';
import { type Home, personHome } from './homes';

interface PersistedReadCacheOptions {
  storageKey: string;
  /** Default: the person's, so that the cache is empty after every sign-out. */
  home?: Home;
  /** Milliseconds that a snapshot stays valid. */
  maxAge: number;
  maxEntries?: number;
  /** Most characters that the cache may take in the synchronous store. */
  maxLength?: number;
  /** Message of the failure when a refresh gives nothing usable while an older answer is held. */
  unavailableError?: string;
}

interface ReadSnapshot<Data> {
  key: string;
  data: Data;
  updatedAt: number;
}

export interface CachedFetchOptions<Answer> {
  /** Refuses answers that must not replace a good one. */
  usable?: (answer: Answer) => boolean;
  /** What to keep of the answer. */
  toStored?: (answer: Answer) => unknown;
}

/** Reads what was kept as strictly as the answer was read. It meets what it gave before, so it must take that too. */
type KeptSchema<Data> = v.GenericSchema<unknown, Data>;

export interface PersistedReadCache {
  read(queryKey: QueryKey): ReadSnapshot<unknown> | undefined;
  /** What does not fit the schema is dropped, and reads as if it had never been kept. */
  read<Data>(queryKey: QueryKey, schema: KeptSchema<Data>): ReadSnapshot<Data> | undefined;
  /** Runs the fetcher and keeps its good answer. */
  fetch<Answer>(
    queryKey: QueryKey,
    fetcher: () => Promise<Answer>,
    options?: CachedFetchOptions<Answer>,
  ): Promise<Answer>;
  remove(queryKey: QueryKey): void;
  clear(): void;
  /** Query options that start a query with the last good answer. */
  initialData<Data>(queryKey: QueryKey, schema: KeptSchema<Data>): InitialData<Data>;
  /** The same for a paged query, whose first page was kept. */
  firstPage<Page, Param>(
    queryKey: QueryKey,
    param: Param,
    schema: KeptSchema<Page>,
  ): InitialData<FirstPage<Page, Param>>;
}

interface InitialData<Data> {
  initialData: () => Data | undefined;
  initialDataUpdatedAt: () => number | undefined;
}

interface FirstPage<Page, Param> {
  pages: Page[];
  pageParams: Param[];
}

/** True when the server says that this reader may no longer see what was asked for. */
export function isReadAccessRevoked(error: unknown): boolean {
  return isRecord(error) && [401, 403, 404, 410].some((status) => status === error.status);
}

/**
 * Keeps the last good answers of some queries on the device, newest first, so that a screen shows data at once
 * after a cold start and goes on showing it when a refresh fails.
 */
export function createPersistedReadCache({
  storageKey,
  home = personHome,
  maxAge,
  maxEntries = 24,
  maxLength = 2000000,
  unavailableError = 'CACHED_READ_REFRESH_UNAVAILABLE',
}: PersistedReadCacheOptions): PersistedReadCache {
  let parsed: { text: string; list: unknown[] } | undefined;
  // Grows with every clearing: a fetch that began before must not store anything afterwards.
  let generation = 0;

  function validSnapshots(): ReadSnapshot<unknown>[] {
    try {
      const text = home.fast.getItem(storageKey);
      if (!text || text.length > maxLength) {
        parsed = undefined;
        return [];
      }
      if (parsed?.text !== text) {
        const value = parseJson(text);
        parsed = { text, list: Array.isArray(value) ? value : [] };
      }
      const now = Date.now();
      return (
        parsed.list
          .filter(isSnapshot)
          // biome-ignore lint/plugin/phoneClock: the phone wrote this time
          .filter(({ updatedAt }) => updatedAt <= now && now - updatedAt < maxAge)
          .slice(0, maxEntries)
      );
    } catch {
      return [];
    }
  }

  const others = (key: string) => validSnapshots().filter((snapshot) => snapshot.key !== key);
  const find = (queryKey: QueryKey) => {
    const key = hashKey(queryKey);
    return validSnapshots().find((snapshot) => snapshot.key === key);
  };

  function store(key: string, data: unknown): void {
    // Undefined when the answer has no JSON text at all.
    const dataText: string | undefined = JSON.stringify(data);
    if (dataText === undefined) return;
    const newest = JSON.stringify({ key, data, updatedAt: Date.now() });
    if (newest.length > maxLength - 2) return;
    const texts = [newest, ...others(key).map((snapshot) => JSON.stringify(snapshot))].slice(0, maxEntries);
    const length = () => texts.reduce((sum, text) => sum + text.length + 1, 1);
    while (length() > maxLength) texts.pop();
    home.fast.setItem(storageKey, `[${texts.join(',')}]`);
  }

  function remove(queryKey: QueryKey): void {
    try {
      home.fast.setItem(storageKey, JSON.stringify(others(hashKey(queryKey))));
    } catch {
      // A store that cannot be written keeps its snapshots until they expire.
    }
  }

  function read(queryKey: QueryKey): ReadSnapshot<unknown> | undefined;
  function read<Data>(queryKey: QueryKey, schema: KeptSchema<Data>): ReadSnapshot<Data> | undefined;
  function read(queryKey: QueryKey, schema: KeptSchema<unknown> = v.unknown()) {
    const snapshot = find(queryKey);
    if (!snapshot) return undefined;
    const kept = v.safeParse(schema, snapshot.data);
    if (kept.success) return { ...snapshot, data: kept.output };
    remove(queryKey);
    return undefined;
  }

  async function ask<Answer>(
    queryKey: QueryKey,
    fetcher: () => Promise<Answer>,
    isSameReader: () => boolean,
  ) {
    try {
      return await fetcher();
    } catch (error) {
      if (isSameReader() && isReadAccessRevoked(error)) remove(queryKey);
      throw error;
    }
  }

  function clear(): void {
    generation += 1;
    parsed = undefined;
    try {
      home.fast.removeItem(storageKey);
    } catch {
      // Nothing was promised about a store that fails.
    }
  }

  if (home === personHome) onSignedOut(storageKey, clear);

  return {
    read,
    async fetch(queryKey, fetcher, { usable, toStored } = {}) {
      const startedIn = generation;
      const answer = await ask(queryKey, fetcher, () => generation === startedIn);
      if (usable && !usable(answer)) {
        if (find(queryKey)) throw new Error(unavailableError);
        return answer;
      }
      if (generation !== startedIn) return answer;
      try {
        // An answer too long to be kept is not worth cutting down either.
        const answerText: string | undefined = JSON.stringify(answer);
        if (answerText !== undefined && answerText.length <= maxLength - 2) {
          store(hashKey(queryKey), toStored ? toStored(answer) : answer);
        }
      } catch {
        // The answer is good even when it cannot be kept.
      }
      return answer;
    },
    remove,
    clear,
    initialData: <Data>(queryKey: QueryKey, schema: KeptSchema<Data>) => ({
      initialData: () => read(queryKey, schema)?.data,
      initialDataUpdatedAt: () => find(queryKey)?.updatedAt,
    }),
    firstPage: <Page, Param>(queryKey: QueryKey, param: Param, schema: KeptSchema<Page>) => ({
      initialData() {
        const snapshot = read(queryKey, schema);
        return snapshot && { pages: [snapshot.data], pageParams: [param] };
      },
      initialDataUpdatedAt: () => find(queryKey)?.updatedAt,
    }),
  };
}

function isSnapshot(value: unknown): value is ReadSnapshot<unknown> {
  return (
    isRecord(value) &&
    typeof value.key === 'string' &&
    typeof value.updatedAt === 'number' &&
    value.data !== null &&
    value.data !== undefined
  );
}
