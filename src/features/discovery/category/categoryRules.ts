import type { BookmarkEntry } from '@/core/markets/bookmarks/bookmarksStore';
import { findPredictionDiscoveryCategory } from '@/core/markets/categories/discoveryCategories';
import {
  DEFAULT_CATEGORY_STYLE,
  type PredictionDiscoveryCategory,
  toPredictionDiscoveryCategory,
} from '@/core/markets/categories/exploreCategories';
import { predictionEventMatchesTheme } from '@/core/markets/categories/themes';
import type { MarketsExploreCategory, MarketsExploreGame } from '@/core/predictions/discovery/explore';
import type { UnifiedEvent } from '@/core/predictions/unifiedRecords';
import { readText } from '@/core/records';
import type { MarketFilters } from '@/features/traders/filter/signalsFilter';
import { MARKET_VENUES } from '@/features/traders/filter/venues';
import { buildUnifiedEventsListParams } from '../list/filters/filterParams';
import { type ExploreModuleFilter, getFilterStrips } from '../modules/moduleFilters';

export interface ShownCategory {
  category: PredictionDiscoveryCategory;
  /** The backend's topic that it is, or that it is a subtopic of. */
  topic?: MarketsExploreCategory;
  /** The game or company that the topic is narrowed to. */
  filter?: ExploreModuleFilter;
}

const toSlug = (text: string) =>
  text
    .trim()
    .toLowerCase()
    .replace(/[\s_&-]+/g, '-');

/**
 * What an address names. The part of a topic is one of its subtopics, or a game or company that it offers; one that the
 * topic no longer has gives the whole topic.
 */
export function resolveCategory(
  topics: readonly MarketsExploreCategory[],
  slug: string,
  partSlug?: string,
  games: readonly MarketsExploreGame[] = [],
): ShownCategory | undefined {
  const wanted = toSlug(slug);
  const isWanted = (entry: { slug: string }) => toSlug(entry.slug) === wanted;
  const topic = topics.find(isWanted);
  if (topic) {
    const filters = getFilterStrips(topic, games).flatMap(({ items }) => items);
    const filter = filters.find((one) => one.slug === partSlug);
    return { category: toPredictionDiscoveryCategory(topic, partSlug), topic, filter };
  }
  const fixed = findPredictionDiscoveryCategory(slug);
  if (fixed) return { category: fixed };
  // A subtopic is saved under its own slug, and opened by it alone. The topic of everything has it only by the way.
  const parents = topics.filter(({ subtopics }) => subtopics.some(isWanted));
  const parent = parents.find(({ filter }) => filter.kind !== 'all') ?? parents[0];
  const own = parent?.subtopics.find(isWanted);
  return parent && { category: toPredictionDiscoveryCategory(parent, own?.slug), topic: parent };
}

/** Subtopics come and go with their volume. One that was saved stays a tag, and can still be opened and removed. */
export function categoryFromBookmark({
  slug,
  title,
  subtitle,
  meta,
}: BookmarkEntry): PredictionDiscoveryCategory {
  return {
    id: slug,
    label: title,
    description: subtitle ?? '',
    icon: readText(meta?.categoryIcon) ?? DEFAULT_CATEGORY_STYLE.icon,
    color: readText(meta?.categoryColor) ?? DEFAULT_CATEGORY_STYLE.color,
    source: { type: 'tag', category: slug },
  };
}

/** The part of a category's feed that belongs to one game or company. The backend has a tag for each. */
export function narrowCategory(
  category: PredictionDiscoveryCategory,
  filter: ExploreModuleFilter | undefined,
): PredictionDiscoveryCategory {
  if (!filter) return category;
  return {
    ...category,
    id: `${category.id}.${filter.slug}`,
    source: { type: 'tag', category: filter.slug },
  };
}

export const countMarketFilters = ({
  marketPlatform = 'all',
  marketSort = 'trending',
}: MarketFilters): number => Number(marketPlatform !== 'all') + Number(marketSort !== 'trending');

const findVenue = ({ marketPlatform = 'all' }: MarketFilters) =>
  MARKET_VENUES.find(({ value }) => value === marketPlatform);

/** Some venues have no categories: the page then shows everything they have. */
export const keepsCategory = (filters: MarketFilters): boolean =>
  findVenue(filters)?.supportsCategories !== false;

/** The category's feed at one venue, or in another order. */
export function chooseMarkets(
  category: PredictionDiscoveryCategory,
  filters: MarketFilters,
): PredictionDiscoveryCategory {
  if (countMarketFilters(filters) === 0) return category;
  const { marketPlatform = 'all', marketSort = 'trending' } = filters;
  const asked = { platform: marketPlatform, sortBy: marketSort, category: 'all' };
  const { platform, sort } = buildUnifiedEventsListParams(asked, 0, 0);
  const chosen = { ...(platform && { platform }), ...(marketSort !== 'trending' && { sort }) };
  const id = `${category.id}.${marketPlatform}.${marketSort}`;
  return keepsCategory(filters)
    ? { ...category, id, source: { ...category.source, chosen } }
    : {
        ...category,
        id,
        label: findVenue(filters)?.label ?? marketPlatform,
        source: { type: 'system', id: 'popular', chosen },
      };
}

/** For search results, which the backend does not narrow. Events name their tags by label or by slug. */
export function isEventInCategory(
  event: UnifiedEvent,
  { source, label }: Pick<PredictionDiscoveryCategory, 'source' | 'label'>,
): boolean {
  const { platform: venues } = source.chosen ?? {};
  if (venues && !venues.includes(event.platform ?? 'polymarket')) return false;
  if (source.type === 'system') return true;
  if (source.type === 'theme') return predictionEventMatchesTheme(event, source.theme);
  const names = [toSlug(source.category), toSlug(label)];
  return [event.category, ...(event.tags ?? [])].some((tag) => tag && names.includes(toSlug(tag)));
}
