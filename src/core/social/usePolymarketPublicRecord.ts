import { useQuery } from '@tanstack/react-query';
import { shouldRetryQuery } from '@/core/query/queryClient';
import { socialDiscoveryCache } from '@/core/sdk/caches/readCaches';
import { readableData } from './readableData';
import { PolymarketPublicRecord, type PublicRecordTimeframe } from './records/publicRecord';
import { socialApi } from './socialClient';
import { socialQueryKeys } from './socialQueryKeys';

export type {
  PolymarketPublicRecord,
  PublicRecordMetric,
  PublicRecordTimeframe,
} from './records/publicRecord';

/** What a wallet has done on Polymarket. Anything but an address asks nothing. */
export function usePolymarketPublicRecord(
  walletAddress: string | undefined,
  timeframe: PublicRecordTimeframe,
  { enabled = true }: { enabled?: boolean } = {},
) {
  const address = walletAddress?.trim().toLowerCase() ?? '';
  const queryKey = socialQueryKeys.publicRecord(address, timeframe);
  const query = useQuery({
    queryKey,
    queryFn: ({ signal }) =>
      socialDiscoveryCache.fetch(queryKey, () =>
        socialApi.getPolymarketPublicRecord(address, timeframe, signal),
      ),
    ...socialDiscoveryCache.initialData(queryKey, PolymarketPublicRecord),
    enabled: enabled && /^0x[0-9a-f]{40}$/.test(address),
    staleTime: 120_000,
    gcTime: 600_000,
    retry: (made, error) => made < 1 && shouldRetryQuery(made, error),
  });
  return { ...query, data: readableData(query) };
}
