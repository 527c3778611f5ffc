import { CancelledError, onlineManager, type Query, QueryCache, type QueryKey } from '@tanstack/react-query';
import { captureHandledError } from '@/core/analytics/errors/handledErrors';
import { isRecord, parseNumeric } from '@/core/records';
import { OwnerChangedError } from '@/core/session/owner';
import { onSignedOut } from '@/core/signOut';
import { isOutOfTime } from '@/platform/timeLimit';
import { OwnedQueryClient } from './OwnedQueryClient';

const MINUTE_MS = 60_000;
const MOST_RETRIES = 3;

/**
 * The app's one cache of server data. A query key begins with the family of its data ("portfolio").
 * A query with `meta: { suppressGlobalError: true }` fails without a report.
 */
export const queryClient = new OwnedQueryClient({
  queryCache: new QueryCache({
    onError(error, query) {
      if (error instanceof CancelledError || query.meta?.suppressGlobalError === true) return;
      // What was still asked for somebody who has left is no failure.
      if (error instanceof OwnerChangedError) return;
      // Signed out elsewhere: the session deals with it.
      if (error instanceof Error && error.message.includes('Authentication failed')) return;
      captureHandledError(error, {
        location: 'queryClient.query',
        level: 'warning',
        deduplicate: true,
        tags: { 'query.family': familyOf(query.queryKey) },
      });
    },
  }),
  defaultOptions: {
    queries: {
      staleTime: 5 * MINUTE_MS,
      gcTime: 10 * MINUTE_MS,
      // Without a network a read fails at once, as any other that can't be done: it never waits without a word.
      networkMode: 'always',
      retry: shouldRetryQuery,
      refetchOnWindowFocus: isPolled,
      refetchOnReconnect: 'always',
    },
    mutations: {
      // What a person asks for is tried at once, not whenever the network returns.
      networkMode: 'always',
      // When an answer is lost, the work may be done all the same, and a second payment would be one too many.
      retry: false,
      onError(error) {
        // It was given up because somebody else has signed in.
        if (error instanceof OwnerChangedError) return;
        captureHandledError(error, { location: 'queryClient.mutation', level: 'warning' });
      },
    },
  },
});

/**
 * What is read again and again while somebody looks at it is read at once when the app is back in front: its timer has
 * slept, too, and would show the old record for one more period.
 */
function isPolled(query: Query): boolean {
  return query.observers.some(({ options: { refetchInterval } }) =>
    Boolean(typeof refetchInterval === 'function' ? refetchInterval(query) : refetchInterval),
  );
}

/**
 * Spread this into a mutation that may be sent twice without harm: the second time changes nothing, or carries a key
 * by which the backend knows the first. Never into one that signs, orders, pays, claims or posts without such a key.
 */
export const repeatableMutation = { retry: 1 } as const;

/**
 * An answer in the 400s stays the same however often one asks, and whoever has waited for one in vain has waited long
 * enough; anything else may pass.
 */
export function shouldRetryQuery(retriesMade: number, error: unknown): boolean {
  if (!onlineManager.isOnline()) return false;
  if (error instanceof OwnerChangedError || isOutOfTime(error)) return false;
  const status = isRecord(error) ? parseNumeric(error.status) : undefined;
  if (status !== undefined && status >= 400 && status <= 499) return false;
  return retriesMade < MOST_RETRIES;
}

/**
 * For reads that matter less, or whose screen has something else to show. Also when the session has changed meanwhile, as
 * it does while the app starts: the same person then asks again.
 */
const retryTimes = (most: number) => (retriesMade: number, error: Error) =>
  retriesMade < most && (error instanceof OwnerChangedError || shouldRetryQuery(retriesMade, error));
export const retryOnce = retryTimes(1);
export const retryTwice = retryTimes(2);

/** Start-up hook of the client stores; they need none. */
export function initializeStores(): void {}

onSignedOut('server data', () => {
  // Screens that are still open lose their data first; clearing alone would leave it on them.
  for (const query of queryClient.getQueryCache().getAll()) {
    query.reset();
    // What a query began with may have been kept on the device for this person.
    query.setState({ data: undefined, dataUpdatedAt: 0, status: 'pending' });
  }
  queryClient.clear();
});

function familyOf([family]: QueryKey): string {
  return typeof family === 'string' ? family : 'unknown';
}
