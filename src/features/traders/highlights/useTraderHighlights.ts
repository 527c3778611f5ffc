import { useQuery } from '@tanstack/react-query';
import * as v from 'valibot';
import { socialDiscoveryCache } from '@/core/sdk/caches/readCaches';
import { useTraderInsightsClient } from './TraderInsightsProvider';
import { TraderHighlights, traderInsightsKeys } from './traderHighlights';

/** The best and worst closed calls of a wallet address or social profile. Without an id nothing is asked. */
export function useTraderHighlights(id: string | undefined, limit = 5) {
  const client = useTraderInsightsClient();
  const queryKey = traderInsightsKeys.highlights(id ?? '', limit);
  return useQuery({
    queryKey,
    async queryFn() {
      if (!client || !id) throw new Error('TraderInsightsClient not ready');
      return socialDiscoveryCache.fetch(queryKey, async () =>
        v.parse(TraderHighlights, await client.getTraderHighlights(id, { limit })),
      );
    },
    ...socialDiscoveryCache.initialData<TraderHighlights>(queryKey),
    enabled: Boolean(id && client),
    staleTime: 120_000,
    gcTime: 600_000,
    retry: 1,
  });
}
