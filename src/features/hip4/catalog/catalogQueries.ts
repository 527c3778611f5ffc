import { useQuery } from '@tanstack/react-query';
import type { Hip4EventDto, Hip4Interval, Hip4SideName } from '@/core/predictions/discovery/hip4Contract';
import { discoveryClient } from '@/core/predictions/predictionsClient';
import { isRecord } from '@/core/records';
import { adaptBackendHip4Events } from './adaptCatalog';
import { adaptBackendHip4History, adaptBackendHip4Orderbook } from './adaptMarketData';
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

/** All HIP-4 events. */
export function useBackendAwareHip4Markets({ enabled = true }: { enabled?: boolean } = {}) {
  return useQuery({
    queryKey: backendHip4EventsQueryKey(),
    async queryFn({ signal }) {
      const events = await fetchCatalog(signal);
      useHip4MetadataStore.getState().cacheEvents(events);
      return events;
    },
    enabled,
    staleTime: MINUTE_MS,
    gcTime: 10 * MINUTE_MS,
    retry,
  });
}

/** One side's book. Both sides come with one request. */
export function useBackendAwareHip4Orderbook({
  outcomeId,
  side,
}: {
  outcomeId: number | null;
  side: Hip4SideName;
}) {
  return useQuery({
    queryKey: backendHip4OrderbookQueryKey(outcomeId ?? UNKNOWN_ID),
    queryFn({ signal }) {
      if (outcomeId === null) throw new Error(NO_OUTCOME);
      return discoveryClient.getHip4Orderbook(outcomeId, { signal });
    },
    select: ({ data }) => adaptBackendHip4Orderbook(data, side),
    enabled: outcomeId !== null,
    staleTime: 5000,
    gcTime: 30_000,
    refetchInterval: 5000,
    retry,
  });
}

/** One side's candles up to now. */
export function useBackendAwareHip4History({
  outcomeId,
  side,
  interval,
  lookbackMs,
}: {
  outcomeId: number | null;
  side: Hip4SideName;
  interval: Hip4Interval;
  lookbackMs: number;
}) {
  return useQuery({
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
}
