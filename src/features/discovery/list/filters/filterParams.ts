import type { ListEventsParams } from '@/core/predictions/discovery/DiscoveryClient';
import type { MarketSort, PredictionFilters } from './filtersStore';

/** The backend's names for each order: in the list of all venues, and in the list of Polymarket's own. */
const orders: Record<MarketSort, { sort: string; order: string; ascending: boolean }> = {
  trending: { sort: 'volume24h', order: 'volume24hr', ascending: false },
  newest: { sort: 'newest', order: 'id', ascending: false },
  closing_soon: { sort: 'endDate', order: 'endDate', ascending: true },
  volume: { sort: 'volume', order: 'volume', ascending: false },
  liquidity: { sort: 'liquidity', order: 'liquidity', ascending: false },
  popular: { sort: 'volume24h', order: 'commentCount', ascending: false },
};

/** The query of Polymarket's own list. What is not chosen is left out. */
export function filtersToApiParams(filters: PredictionFilters) {
  const { tagSlug, tagId, volumeRange, liquidityRange } = filters;
  const { order, ascending } = orders[filters.sortBy];
  return {
    closed: filters.showClosed,
    limit: filters.pageSize,
    order,
    ascending,
    ...(tagSlug && { tag_slug: tagSlug }),
    ...(tagId && { tag_id: tagId }),
    ...(volumeRange.min !== undefined && { volume_min: volumeRange.min }),
    ...(volumeRange.max !== undefined && { volume_max: volumeRange.max }),
    ...(liquidityRange.min !== undefined && { liquidity_min: liquidityRange.min }),
    ...(liquidityRange.max !== undefined && { liquidity_max: liquidityRange.max }),
    ...(filters.showFeatured && { featured: true }),
  };
}

/** What makes one list of events another. Screens with a list of their own may name an order that no filter has. */
export interface UnifiedEventsFilters {
  platform: string;
  sortBy: string;
  category: string;
}

export const resolveUnifiedEventsFilters = (
  base: UnifiedEventsFilters,
  overrides: Partial<UnifiedEventsFilters> = {},
): UnifiedEventsFilters => ({ ...base, ...overrides });

/** The query of the list of all venues. */
export function buildUnifiedEventsListParams(
  { platform, sortBy, category }: UnifiedEventsFilters,
  limit: number,
  offset: number,
): ListEventsParams {
  return {
    platform: toPlatformList(platform),
    sort: orders[sortBy as MarketSort]?.sort ?? 'volume24h',
    category: category === 'all' ? undefined : category,
    limit,
    offset,
    status: 'active',
  };
}

export const toPlatformList = (platform: string): string[] | undefined =>
  platform === 'all' ? undefined : [platform];
