/*
 * Reads price histories and event records through the query cache. For many outcomes it collects
 * their tokens, asks in batches, merges the answers by token and deals them out again in the order
 * the outcomes came in. For events, one function builds key and request together, so a record that
 * was warmed ahead is found by a screen that reads the same key.
 */
import { queryOptions, useQuery, useQueryClient } from '@tanstack/react-query';
import { useCallback } from 'react';
import { discoveryClient, getPredictionsClient } from '@/core/predictions/predictionsClient';
import type { PriceHistory, PriceHistoryInterval } from '@/core/predictions/trading/marketData';
import { getReadState, holdFailure } from '@/core/query/readState';

export type PricePoint = PriceHistory['history'][number];

const MINUTE_MS = 60_000;
/** The backend answers for this many tokens at once. */
const TOKENS_PER_CALL = 20;

export function predictionPriceHistoryQueryKey(
  tokenId: string | null | undefined,
  interval: PriceHistoryInterval,
) {
  // A missing or empty token still needs a key; the query is disabled then, so 'unknown' is not
  // fetched.
  return ['prediction-market', 'price-history', tokenId || 'unknown', interval] as const;
}

export function usePolymarketPriceHistory(
  tokenId: string | null | undefined,
  interval: PriceHistoryInterval,
) {
  return useQuery({
    queryKey: predictionPriceHistoryQueryKey(tokenId, interval),
    queryFn: () => {
      // A disabled query can still be refetched by hand, which would end up here. The check also
      // narrows tokenId to a string.
      if (!tokenId) throw new Error('tokenId is required');
      return getPredictionsClient().getPriceHistory(tokenId, interval);
    },
    enabled: Boolean(tokenId),
    staleTime: MINUTE_MS,
    refetchInterval: MINUTE_MS,
  });
}

interface OutcomeToken {
  tokenId?: string | null;
  id?: string | null;
}

export interface OutcomePriceHistory<Outcome> {
  outcome: Outcome;
  history: PricePoint[];
  /**
   * Loading and error belong to the shared query, so they are the same for each outcome of one
   * call.
   */
  isLoading: boolean;
  isError: boolean;
}

/**
 * Empty texts are skipped as well as null: a tokenId of '' falls through to the id.
 */
const tokenOf = ({ tokenId, id }: OutcomeToken): string | undefined => tokenId || id || undefined;

/** The price histories of all outcomes of an event, in the outcomes' order. */
export function usePolymarketMultiPriceHistory<Outcome extends OutcomeToken>(
  outcomes: readonly Outcome[],
  interval: PriceHistoryInterval,
) {
  // Sorted, so that the same outcomes in another order share one entry.
  const tokenIds = outcomes
    .map(tokenOf)
    .filter((tokenId) => tokenId !== undefined)
    .sort();
  // The joined ids are part of the key, so a changed set of outcomes is a new entry with its own
  // loading state. Sorting touches only the new array made by map and filter, not the caller's
  // list.
  const query = useQuery({
    queryKey: ['prediction-market', 'batch-price-history', tokenIds.join(','), interval],
    queryFn: () => fetchPriceHistories(tokenIds, interval),
    enabled: tokenIds.length > 0,
    staleTime: MINUTE_MS,
    gcTime: 2 * MINUTE_MS,
    refetchInterval: MINUTE_MS,
  });
  const { data, isLoading, isError, refetch } = query;
  // An outcome without a token looks up '', which was not asked for, and so gets an empty history.
  const outcomesWithHistory: OutcomePriceHistory<Outcome>[] = outcomes.map((outcome) => ({
    outcome,
    history: data?.[tokenOf(outcome) ?? ''] ?? [],
    isLoading,
    isError,
  }));
  const hasData = outcomesWithHistory.some(({ history }) => history.length > 0);
  const hasFailed = getReadState([holdFailure(query)]) === 'failed';
  return { outcomesWithHistory, isLoading, isError, hasFailed, hasData, refetch };
}

async function fetchPriceHistories(
  tokenIds: readonly string[],
  interval: PriceHistoryInterval,
): Promise<Record<string, PricePoint[]>> {
  // The hook is disabled for an empty list, so only a refetch by hand can reach this.
  if (tokenIds.length === 0) throw new Error('No token IDs');
  const client = getPredictionsClient();
  const calls: Promise<Record<string, PriceHistory>>[] = [];
  // For 46 tokens the chunks start at 0, 20 and 40, and slice cuts the last one to 6. The calls
  // are started without waiting for each other.
  for (let start = 0; start < tokenIds.length; start += TOKENS_PER_CALL) {
    const chunk = tokenIds.slice(start, start + TOKENS_PER_CALL);
    calls.push(client.getBatchPriceHistory({ tokenIds: chunk, interval }));
  }
  // One failed batch fails the whole read; no partial set of histories is returned.
  const answers = await Promise.all(calls);
  // Merging by token makes the order of batches irrelevant, since the hook looks each history up
  // by its token.
  return Object.fromEntries(
    answers.flatMap((answer) => Object.entries(answer).map(([tokenId, { history }]) => [tokenId, history])),
  );
}

/** The detail screen reads the event under this key. */
export const unifiedEventQueryKey = (eventId: string) =>
  ['unified-event', eventId, { includeCombos: true }] as const;

/** A slug without a venue before it is Polymarket's. */
export const toUnifiedEventId = (slugOrEventId: string): string =>
  slugOrEventId.includes(':') ? slugOrEventId : `polymarket:${slugOrEventId}`;

/**
 * The id is completed before it enters key and request, so 'rain' and 'polymarket:rain' share one
 * record.
 */
export function unifiedEventQueryOptions(slugOrEventId: string) {
  const eventId = toUnifiedEventId(slugOrEventId);
  return queryOptions({
    queryKey: unifiedEventQueryKey(eventId),
    queryFn: () => discoveryClient.getEvent(eventId, { includeCombos: true }),
    staleTime: 5 * MINUTE_MS,
  });
}

/** Warms an event's record just before its screen opens; takes a slug or a unified event id. */
export function usePrefetchPredictionDetail(): (slugOrEventId: string | null | undefined) => void {
  const queryClient = useQueryClient();
  // Lists hand it to their rows, which must not redraw for it.
  return useCallback(
    (slugOrEventId) => {
      // A record younger than five minutes is not read again. prefetchQuery does not reject, so a
      // failed warm-up leaves nothing to handle here.
      if (slugOrEventId) void queryClient.prefetchQuery(unifiedEventQueryOptions(slugOrEventId));
    },
    [queryClient],
  );
}
