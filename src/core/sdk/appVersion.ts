import { type QueryClient, queryOptions, useQuery } from '@tanstack/react-query';
import * as v from 'valibot';
import { anyRecord, FilledText, maybe, validValues } from '@/core/schemas';
import { deviceHome } from '@/core/stores/homes';
import { createPersistedReadCache } from '@/core/stores/persistedReadCache';
import { askBackend } from './askBackend';

/** What the backend says about versions of the app, and which features are on. */
const AppVersionRecord = v.pipe(
  anyRecord(),
  v.looseObject({
    features: maybe(validValues(v.nullable(v.boolean()))),
    /** An over-the-air update is required. */
    forceOTA: maybe(v.boolean()),
    /** Lowest store version that may still run. */
    minRequiredVersion: maybe(FilledText),
    /** Newest version in the Android store. */
    android: maybe(FilledText),
    /** Shown with a forced update. */
    message: maybe(FilledText),
  }),
);
export type AppVersionRecord = v.InferOutput<typeof AppVersionRecord>;

const Answer = v.fallback(v.object({ data: v.nullable(AppVersionRecord) }), { data: null });

export const appVersionQueryKey = ['app-versions'] as const;

const cache = createPersistedReadCache({
  home: deviceHome,
  storageKey: 'app-versions.v1',
  maxAge: 7 * 24 * 3600000,
  maxEntries: 1,
});

/** The record, or null when the answer holds none. Read it through `appVersionQuery`, which keeps the last good one. */
export async function fetchAppVersionData(): Promise<AppVersionRecord | null> {
  // It is needed before anybody has signed in.
  return (await askBackend(Answer, '/app-versions', { isPublic: true })).data;
}

const isNonEmpty = (record: AppVersionRecord | null) => record !== null && Object.keys(record).length > 0;

/**
 * The one query for the record, also for whoever only wants its versions. An empty answer never replaces a good
 * record, nor one without features those that are known, or every feature would go off at once.
 */
export const appVersionQuery = queryOptions<AppVersionRecord | null>({
  queryKey: appVersionQueryKey,
  ...cache.initialData(appVersionQueryKey, AppVersionRecord),
  async queryFn({ client }) {
    const held = client.getQueryData<AppVersionRecord | null>(appVersionQueryKey);
    async function fetchRecord(): Promise<AppVersionRecord | null> {
      const record = await fetchAppVersionData();
      return record?.features || !isNonEmpty(record) ? record : { ...record, features: held?.features };
    }
    const record = await cache.fetch(appVersionQueryKey, fetchRecord, { usable: isNonEmpty });
    if (held && !isNonEmpty(record)) throw new Error('CACHED_READ_REFRESH_UNAVAILABLE');
    return record;
  },
  staleTime: 300000,
  gcTime: 600000,
});

export function prefetchAppVersionData(client: QueryClient): Promise<void> {
  return client.prefetchQuery(appVersionQuery);
}

export function useAppVersionData() {
  return useQuery(appVersionQuery);
}
