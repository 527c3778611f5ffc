import { useQuery } from '@tanstack/react-query';
import { upOrDownClient } from '@/core/predictions/predictionsClient';
import { queryClient } from '@/core/query';
import { readUpOrDownCatalog, type UpOrDownCatalog } from '@/core/rounds/round';
import { setClockBy } from '@/core/serverClock';

/** Every series with its past and its coming rounds. */
export function useUpOrDownRoundCatalog({ enabled = true }: { enabled?: boolean } = {}) {
  return useQuery({
    queryKey: ['up-or-down', 'round-catalog'],
    queryFn: async () => readUpOrDownCatalog(await setClockBy(() => upOrDownClient.listGroupedMarkets())),
    // What the list has read of the rounds that run now: a page that it opens is drawn at once.
    placeholderData: () => queryClient.getQueryData<UpOrDownCatalog>(['up-or-down', 'live-markets', {}]),
    enabled,
    staleTime: 15_000,
    gcTime: 300_000,
    refetchInterval: 30_000,
  });
}
