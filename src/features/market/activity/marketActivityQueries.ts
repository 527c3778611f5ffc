import { type UseQueryResult, useQuery } from '@tanstack/react-query';
import * as v from 'valibot';
import {
  MarketActivityTrades,
  MarketHolders,
  MarketResolutions,
} from '@/core/predictions/discovery/marketDetail';
import { discoveryClient } from '@/core/predictions/predictionsClient';
import { useFreshReads } from '@/core/query/useFreshReads';

/** For each outcome. */
export const HOLDERS_LIMIT = 5;
export const HOLDERS_MIN_SHARES = 100;
export const ACTIVITY_TRADES_LIMIT = 50;
export const LIVE_TRADES_POLL_MS = 15_000;
const MOST_CONDITION_IDS = 20;

export const marketActivityQueryKeys = {
  holders: (conditionId?: string) =>
    ['prediction-market-activity', 'holders', conditionId, HOLDERS_LIMIT] as const,
  trades: (conditionId?: string) =>
    ['prediction-market-activity', 'trades', conditionId, ACTIVITY_TRADES_LIMIT] as const,
  resolutions: (scope?: string) => ['prediction-market-activity', 'resolutions', scope] as const,
};

export class UnexpectedActivityPayload extends Error {
  override name = 'UnexpectedActivityPayload';

  constructor(kind: 'holders' | 'activity trades' | 'resolutions') {
    super(`Unexpected ${kind} payload`);
  }
}

/** An answer without its list is a failure, not a market without holders. */
function read<Answer>(
  schema: v.GenericSchema<unknown, Answer>,
  answer: unknown,
  kind: ConstructorParameters<typeof UnexpectedActivityPayload>[0],
): Answer {
  const known = v.safeParse(schema, answer);
  if (!known.success) throw new UnexpectedActivityPayload(kind);
  return known.output;
}

const ACTIVITY_QUERY = {
  gcTime: 300_000,
  retry: false,
  // What has been read waits for its own time; what never was is wanted now.
  refetchOnReconnect: ({ state }: { state: { data: unknown } }) => state.data === undefined,
} as const;

/**
 * Every read so far has failed. `isError` can't tell: a query without data is pending again during each further
 * try, and what stands in for it would come and go.
 */
export const hasOnlyFailed = ({ data, errorUpdateCount }: UseQueryResult): boolean =>
  data === undefined && errorUpdateCount > 0;

const withAvailability = <Data>(query: UseQueryResult<Data>) => ({
  ...query,
  isUnavailable: hasOnlyFailed(query),
});

/** The largest holders of each side of a market. */
export function useMarketHolders(conditionId: string | undefined, { enabled = true } = {}) {
  const queryKey = marketActivityQueryKeys.holders(conditionId);
  const query = useQuery({
    ...ACTIVITY_QUERY,
    queryKey,
    async queryFn({ signal }) {
      const asked = { limit: HOLDERS_LIMIT, minShares: HOLDERS_MIN_SHARES, signal };
      const answer = await discoveryClient.getMarketHolders(conditionId ?? '', asked);
      return read(MarketHolders, answer, 'holders');
    },
    enabled: enabled && Boolean(conditionId),
    staleTime: 30_000,
  });
  useFreshReads([queryKey], enabled);
  return withAvailability(query);
}

/** A market's latest trades. With `live` they are polled, through failures too. */
export function useMarketActivityTrades(
  conditionId: string | undefined,
  { enabled = true, live = false } = {},
) {
  const query = useQuery({
    ...ACTIVITY_QUERY,
    queryKey: marketActivityQueryKeys.trades(conditionId),
    async queryFn({ signal }) {
      const asked = { limit: ACTIVITY_TRADES_LIMIT, signal };
      const answer = await discoveryClient.getMarketActivityTrades(conditionId ?? '', asked);
      return read(MarketActivityTrades, answer, 'activity trades');
    },
    enabled: enabled && Boolean(conditionId),
    staleTime: 10_000,
    refetchInterval: live && LIVE_TRADES_POLL_MS,
  });
  return withAvailability(query);
}

interface ResolutionScope {
  /** Wins over `conditionIds`. */
  eventId?: string;
  conditionIds?: readonly (string | null | undefined)[];
}

/** The same markets have the same key in any order; the request keeps the caller's. */
function readScope({ eventId, conditionIds = [] }: ResolutionScope) {
  if (eventId !== undefined) return { key: `event:${eventId}`, request: { eventId } };
  const ids = conditionIds.flatMap((id) => id || []).slice(0, MOST_CONDITION_IDS);
  if (ids.length === 0) return undefined;
  return { key: `conditions:${[...ids].sort().join(',')}`, request: { conditionIds: ids } };
}

/** How far the results of an event, or of some markets, have come. */
export function useMarketResolutions(
  scope: ResolutionScope,
  { enabled = true, refetchInterval = false }: { enabled?: boolean; refetchInterval?: number | false } = {},
) {
  const { key, request = { conditionIds: [] } } = readScope(scope) ?? {};
  const query = useQuery({
    ...ACTIVITY_QUERY,
    queryKey: marketActivityQueryKeys.resolutions(key),
    async queryFn({ signal }) {
      const answer = await discoveryClient.getMarketResolutions(request, { signal });
      return read(MarketResolutions, answer, 'resolutions');
    },
    enabled: enabled && key !== undefined,
    staleTime: 60_000,
    refetchInterval,
  });
  return withAvailability(query);
}
