import { getMarketsExploreTopics } from '@/core/markets/categories/exploreCategories';
import type { MarketsExploreCategory } from '@/core/predictions/discovery/explore';
import type { PredictionExplorePin } from '../../interests/explorePinsStore';

/** One chip of the topics rail. */
export interface PredictionExploreNavigationItem {
  key: string;
  label: string;
  /** Null when the backend doesn't say. */
  eventCount: number | null;
  categorySlug: string;
  /** Null for a whole category. */
  subtopicSlug: string | null;
  pinned: boolean;
}

/** What somebody has pinned, the oldest first, then all other topics. Pins of topics that are gone are left out. */
export function getNavigationItems(
  categories: readonly MarketsExploreCategory[],
  pins: readonly PredictionExplorePin[],
): PredictionExploreNavigationItem[] {
  const topics = getMarketsExploreTopics(categories);
  const pinned = [...pins]
    .sort((one, other) => one.pinnedAt - other.pinnedAt)
    .flatMap(({ categorySlug, subtopicSlug }) => {
      const topic = topics.find(({ slug }) => slug === categorySlug);
      const shown =
        subtopicSlug === null ? topic : topic?.subtopics.find(({ slug }) => slug === subtopicSlug);
      return topic && shown ? [toItem(topic, subtopicSlug, shown, true)] : [];
    });
  const others = topics.map((topic) => toItem(topic, null, topic, false));
  // The first of two with the same key stays.
  const seen = new Set<string>();
  return [...pinned, ...others].filter(({ key }) => !seen.has(key) && seen.add(key));
}

const toItem = (
  { slug }: MarketsExploreCategory,
  subtopicSlug: string | null,
  { label, eventCount }: Pick<PredictionExploreNavigationItem, 'label' | 'eventCount'>,
  pinned: boolean,
): PredictionExploreNavigationItem => ({
  key: subtopicSlug === null ? slug : `${slug}:${subtopicSlug}`,
  label,
  eventCount,
  categorySlug: slug,
  subtopicSlug,
  pinned,
});
