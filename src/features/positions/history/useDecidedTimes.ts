import { useQuery } from '@tanstack/react-query';
import * as v from 'valibot';
import { MarketResolutions } from '@/core/predictions/discovery/marketDetail';
import { discoveryClient } from '@/core/predictions/predictionsClient';
import { retryOnce } from '@/core/query/queryClient';

/** The backend looks at no more in one request. */
const MOST_IDS = 20;

/** When markets were decided, in milliseconds, by their condition id in lower case. Some have no known time. */
export type DecidedTimes = ReadonlyMap<string, number>;

const NONE: DecidedTimes = new Map();

export function useDecidedTimes(conditionIds: readonly (string | undefined)[]) {
  const ids = [...new Set(conditionIds.flatMap((id) => id?.toLowerCase() || []))].sort();
  const { data, isLoading } = useQuery({
    queryKey: ['prediction-market-activity', 'decided', ids],
    queryFn: ({ signal }) => readDecidedTimes(ids, signal),
    enabled: ids.length > 0,
    // A result stays as it is. Only those without a time are worth another look.
    staleTime: ({ state }) => (state.data?.size === ids.length ? Number.POSITIVE_INFINITY : 120_000),
    retry: retryOnce,
  });
  return { times: data ?? NONE, isLoading };
}

async function readDecidedTimes(ids: readonly string[], signal: AbortSignal): Promise<DecidedTimes> {
  const times = new Map<string, number>();
  for (let start = 0; start < ids.length; start += MOST_IDS) {
    const conditionIds = ids.slice(start, start + MOST_IDS);
    const answer = await discoveryClient.getMarketResolutions({ conditionIds }, { signal });
    for (const { conditionId, status, updatedAt } of v.parse(MarketResolutions, answer).items) {
      const decidedAt = Date.parse(updatedAt ?? '');
      if (conditionId && status === 'resolved' && decidedAt) times.set(conditionId.toLowerCase(), decidedAt);
    }
  }
  return times;
}
