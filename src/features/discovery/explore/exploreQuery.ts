import { queryOptions } from '@tanstack/react-query';
import type { MarketsExploreResponse } from '@/core/predictions/discovery/explore';
import { discoveryClient } from '@/core/predictions/predictionsClient';
import { marketExploreCache } from '@/core/sdk/caches/readCaches';

const queryKey = ['prediction', 'explore'] as const;

/** The backend's topics with their subtopics. The last answer is kept on the device. */
export const marketsExploreQuery = queryOptions({
  queryKey,
  queryFn: () => marketExploreCache.fetch(queryKey, fetchExplore),
  ...marketExploreCache.initialData<MarketsExploreResponse>(queryKey),
});

async function fetchExplore(): Promise<MarketsExploreResponse> {
  const answer = await discoveryClient.getExplore();
  if (!Array.isArray(answer?.categories)) throw new Error('Invalid explore response');
  return answer;
}
