import { queryOptions, useQuery } from '@tanstack/react-query';
import type { Hip4EventDto, Hip4Interval, Hip4SideName } from '@/core/predictions/discovery/hip4Contract';
import { discoveryClient } from '@/core/predictions/predictionsClient';
import { isRecord } from '@/core/records';
import { adaptBackendHip4Events } from './adaptCatalog';
import {
  adaptBackendHip4History,
  adaptBackendHip4Orderbook,
  BackendHip4SideUnavailableError,
} from './adaptMarketData';
import type { Hip4Event } from './hip4Event';
import { useHip4MetadataStore } from './metadataStore';

const PAGE_SIZE = 100;
const MOST_PAGES = 20;
const MOST_RETRIES = 2;

const MINUTE_MS = 60_000;

const NO_OUTCOME = 'No HIP-4 outcome specified.';
/** Stands in a key for the outcome that is not chosen yet. */
const UNKNOWN_ID = -1;

export const backendHip4EventsQueryKey = () =>
  ['hyperliquid', 'prediction', 'backend', 'events', 'v1'] as const;

export const backendHip4OrderbookQueryKey = (outcomeId: number) =>
  ['hyperliquid', 'prediction', 'backend', 'orderbook', 'v1', outcomeId] as const;

export const backendHip4HistoryQueryKey = (
  outcomeId: number,
  side: Hip4SideName,
  interval: Hip4Interval,
  lookbackMs: number,
) =>
  ['hyperliquid', 'prediction', 'backend', 'history', 'v1', outcomeId, side, interval, lookbackMs] as const;

/** The backend says itself whether asking again can help. */
function retry(retriesMade: number, error: unknown): boolean {
  if (isRecord(error) && (error.status === 404 || error.retryable === false)) return false;
  return retriesMade < MOST_RETRIES;
}

/** The whole catalogue, or a failure: with a part of it, outcomes would seem to have ended. */
async function fetchCatalog(signal: AbortSignal): Promise<Hip4Event[]> {
  const records: Hip4EventDto[] = [];
  let cursor: string | undefined;
  for (let pages = 0; pages < MOST_PAGES; pages += 1) {
    const page = await discoveryClient.getHip4Events({ limit: PAGE_SIZE, cursor, signal });
    records.push(...page.data);
    if (!page.hasMore) return adaptBackendHip4Events(records);
    if (!page.cursor) throw new Error('Backend HIP-4 pagination stopped without a cursor.');
    cursor = page.cursor;
  }
  throw new Error('Backend HIP-4 catalog exceeded the bounded page limit.');
}

/** All HIP-4 events. With `refetchInterval` they are read again and again, while the app is in front. */
export function useBackendAwareHip4Markets({
  enabled = true,
  refetchInterval = false,
}: {
  enabled?: boolean;
  refetchInterval?: number | false;
} = {}) {
  return useQuery({
    queryKey: backendHip4EventsQueryKey(),
    async queryFn({ signal }) {
      const events = await fetchCatalog(signal);
      useHip4MetadataStore.getState().cacheEvents(events);
      return events;
    },
    enabled,
    refetchInterval,
    staleTime: MINUTE_MS,
    gcTime: 10 * MINUTE_MS,
    retry,
  });
}

/** One side's book. Both sides come with one request. */
export function useBackendAwareHip4Orderbook({
  outcomeId,
  side,
  enabled = true,
}: {
  outcomeId: number | null;
  side: Hip4SideName;
  enabled?: boolean;
}) {
  const query = useQuery({
    queryKey: backendHip4OrderbookQueryKey(outcomeId ?? UNKNOWN_ID),
    queryFn({ signal }) {
      if (outcomeId === null) throw new Error(NO_OUTCOME);
      return discoveryClient.getHip4Orderbook(outcomeId, { signal });
    },
    select: ({ data }) => adaptBackendHip4Orderbook(data, side),
    enabled: enabled && outcomeId !== null,
    staleTime: 5000,
    gcTime: 30_000,
    refetchInterval: 5000,
    retry,
  });
  // The cache keeps what it read last beside the failure, and that may be the other side's book.
  return query.error instanceof BackendHip4SideUnavailableError ? { ...query, data: undefined } : query;
}

interface HistoryRequest {
  outcomeId: number | null;
  side: Hip4SideName;
  interval: Hip4Interval;
  lookbackMs: number;
}

export const backendHip4HistoryQuery = ({ outcomeId, side, interval, lookbackMs }: HistoryRequest) =>
  queryOptions({
    queryKey: backendHip4HistoryQueryKey(outcomeId ?? UNKNOWN_ID, side, interval, lookbackMs),
    async queryFn({ signal }) {
      if (outcomeId === null) throw new Error(NO_OUTCOME);
      const endTime = Date.now();
      const startTime = Math.max(0, endTime - lookbackMs);
      const request = { side, interval, startTime, endTime, signal };
      return adaptBackendHip4History((await discoveryClient.getHip4History(outcomeId, request)).data);
    },
    enabled: outcomeId !== null,
    staleTime: MINUTE_MS,
    gcTime: 5 * MINUTE_MS,
    refetchInterval: MINUTE_MS,
    retry,
  });

/** One side's candles up to now. */
export const useBackendAwareHip4History = (request: HistoryRequest) =>
  useQuery(backendHip4HistoryQuery(request));
