import { onlineManager, queryOptions, useQuery } from '@tanstack/react-query';
import type { Hip4EventDto, Hip4Interval, Hip4SideName } from '@/core/predictions/discovery/hip4Contract';
import { discoveryClient } from '@/core/predictions/predictionsClient';
import { isRecord } from '@/core/records';
import { serverNow } from '@/core/serverClock';
import { isOutOfTime } from '@/platform/timeLimit';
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

/** The backend says itself whether asking again can help. Whoever has waited in vain has waited long enough. */
function retry(retriesMade: number, error: unknown): boolean {
  if (isOutOfTime(error)) return false;
  if (isRecord(error) && (error.status === 404 || error.retryable === false)) return false;
  return retriesMade < MOST_RETRIES && onlineManager.isOnline();
}

export interface Hip4Catalog {
  events: Hip4Event[];
  /** Some events could not be read: one that is not among these may still be on. */
  isPartial: boolean;
}

/** Every page of the catalogue, or a failure: with some of them, outcomes would seem to have ended. */
async function fetchCatalog(signal: AbortSignal): Promise<Hip4Catalog> {
  const records: Hip4EventDto[] = [];
  let isPartial = false;
  let cursor: string | undefined;
  for (let pages = 0; pages < MOST_PAGES; pages += 1) {
    const page = await discoveryClient.getHip4Events({ limit: PAGE_SIZE, cursor, signal });
    records.push(...page.data);
    isPartial ||= page.isPartial;
    if (!page.hasMore) return { events: adaptBackendHip4Events(records), isPartial };
    if (!page.cursor) throw new Error('Backend HIP-4 pagination stopped without a cursor.');
    cursor = page.cursor;
  }
  throw new Error('Backend HIP-4 catalog exceeded the bounded page limit.');
}

interface CatalogOptions {
  enabled?: boolean;
  /** With it, the catalogue is read again and again, while the app is in front. */
  refetchInterval?: number | false;
}

const catalogQuery = ({ enabled = true, refetchInterval = false }: CatalogOptions = {}) =>
  queryOptions({
    queryKey: backendHip4EventsQueryKey(),
    async queryFn({ signal }) {
      const catalog = await fetchCatalog(signal);
      useHip4MetadataStore.getState().cacheEvents(catalog.events);
      return catalog;
    },
    enabled,
    refetchInterval,
    staleTime: MINUTE_MS,
    gcTime: 10 * MINUTE_MS,
    retry,
  });

/** For whoever draws conclusions from what is not listed. */
export const useBackendAwareHip4Catalog = (options?: CatalogOptions) => useQuery(catalogQuery(options));

const listEvents = ({ events }: Hip4Catalog): Hip4Event[] => events;

/** All HIP-4 events. */
export const useBackendAwareHip4Markets = (options?: CatalogOptions) =>
  useQuery({ ...catalogQuery(options), select: listEvents });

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
      const endTime = serverNow();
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
