import { queryOptions } from '@tanstack/react-query';
import { MarketsExploreResponse } from '@/core/predictions/discovery/explore';
import { discoveryClient } from '@/core/predictions/predictionsClient';
import { marketExploreCache } from '@/core/sdk/caches/readCaches';
import { warmFirstTopics, warmModes } from './warmFeeds';

const queryKey = ['prediction', 'explore'] as const;
const fetchExplore = () => marketExploreCache.fetch(queryKey, () => discoveryClient.getExplore());

/** The backend's topics with their subtopics. The last answer is kept on the device. */
export const marketsExploreQuery = queryOptions({
  queryKey,
  queryFn: fetchExplore,
  ...marketExploreCache.initialData(queryKey, MarketsExploreResponse),
});

/** The same for the explore page: every load also warms the feeds that are likely to be opened next. */
export const explorePageQuery = queryOptions({
  ...marketsExploreQuery,
  async queryFn() {
    const answer = await fetchExplore();
    warmModes();
    warmFirstTopics(answer);
    return answer;
  },
});
