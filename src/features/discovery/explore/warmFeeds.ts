import {
  getAdjacentExploreCategorySlugs,
  getMarketsExploreCategories,
  toPredictionDiscoveryCategory,
} from '@/core/markets/categories/exploreCategories';
import { FEED_PAGE_SIZE, type PredictionFeedSource } from '@/core/markets/categories/feedSource';
import type { MarketsExploreResponse } from '@/core/predictions/discovery/explore';
import { queryClient } from '@/core/query/queryClient';
import { getPredictionEventFeedInfiniteQueryOptions } from '../feed/eventFeedQuery';
import { PREDICTION_EXPLORE_MODES } from './exploreModes';

/** Loads a feed's first page ahead, under the key by which its list will ask. A fresh one is not asked for again. */
function warmFeed(source: PredictionFeedSource): void {
  const options = getPredictionEventFeedInfiniteQueryOptions(source, FEED_PAGE_SIZE, true);
  void queryClient.prefetchInfiniteQuery(options);
}

/** The feeds that everybody has, but for the one that is being opened. */
export function warmModes(openedSlug?: string): void {
  for (const { slug, source } of PREDICTION_EXPLORE_MODES) {
    if (source && slug !== openedSlug) warmFeed(source);
  }
}

/** The topics that are likely to be opened first. */
export function warmFirstTopics({ categories }: MarketsExploreResponse): void {
  const shown = getMarketsExploreCategories(categories);
  const anchor = shown.find(({ slug }) => slug === 'trending') ?? shown[0];
  if (!anchor) return;
  for (const neighbour of getAdjacentExploreCategorySlugs(shown, anchor.slug)) {
    const category = shown.find(({ slug }) => slug === neighbour);
    if (category) warmFeed(toPredictionDiscoveryCategory(category).source);
  }
}
