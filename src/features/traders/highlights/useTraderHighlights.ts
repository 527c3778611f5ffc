import { type QueryClient, type QueryKey, useQuery } from '@tanstack/react-query';
import * as v from 'valibot';
import { retryOnce } from '@/core/query/queryClient';
import { socialDiscoveryCache } from '@/core/sdk/caches/readCaches';
import { isReadAccessRevoked } from '@/core/stores/persistedReadCache';
import { traderInsightsKeys } from '../insights/traderQueries';
import { useTraderInsightsClient } from './TraderInsightsProvider';
import { TraderHighlights } from './traderHighlights';

/** The best and worst closed calls of a wallet address or social profile. Without an id nothing is asked. */
export function useTraderHighlights(id: string | undefined, limit = 5) {
  const client = useTraderInsightsClient();
  const queryKey = traderInsightsKeys.highlights(id ?? '', limit);
  return useQuery({
    queryKey,
    async queryFn({ client: queries }) {
      if (!client || !id) throw new Error('TraderInsightsClient not ready');
      try {
        return await socialDiscoveryCache.fetch(queryKey, async () =>
          v.parse(TraderHighlights, await client.getTraderHighlights(id, { limit })),
        );
      } catch (error) {
        if (isReadAccessRevoked(error)) takeOffScreen(queries, queryKey);
        throw error;
      }
    },
    ...socialDiscoveryCache.initialData(queryKey, TraderHighlights),
    enabled: Boolean(id && client),
    staleTime: 120_000,
    gcTime: 600_000,
    retry: retryOnce,
  });
}

/** A query keeps its data when a refresh fails. What somebody has made private must not stay to be seen. */
function takeOffScreen(queries: QueryClient, queryKey: QueryKey): void {
  queries
    .getQueryCache()
    .find({ queryKey })
    ?.setState({ data: undefined, dataUpdatedAt: 0, status: 'pending' });
}
