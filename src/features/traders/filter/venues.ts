import { CATEGORY_CONFIGS } from '@/core/markets/categories/categories';
import type { TagDiscovery } from '@/core/predictions/discovery/explore';
import type { Translate } from '@/ui/language';
import type { SignalsFilterDraft, TraderSignalsFilter } from './signalsFilter';

export interface MarketPlatformOption {
  /** "all" or a venue. */
  value: string;
  label: string;
  /** The orders that the venue's markets can be listed in. Absent: all. */
  supportedSorts?: readonly string[];
  /** The only order that the venue has: it replaces whatever is chosen. */
  defaultSort?: string;
  supportsCategories?: boolean;
  /** Its own button in the sheet shows the venue's markets. */
  usesInlineApply?: boolean;
}

export const MARKET_VENUES: readonly MarketPlatformOption[] = [
  { value: 'all', label: 'All venues' },
  { value: 'polymarket', label: 'Polymarket' },
  {
    value: 'hyperliquid',
    label: 'Hyperliquid',
    supportedSorts: ['trending', 'newest', 'closing_soon', 'volume'],
    supportsCategories: false,
    usesInlineApply: true,
  },
];

export const getMarketSorts = (t: Translate) => [
  { value: 'trending', label: t('sheets.signalsFilter.marketSorts.trending', 'Trending') },
  { value: 'newest', label: t('sheets.signalsFilter.marketSorts.newest', 'Newest') },
  { value: 'closing_soon', label: t('sheets.signalsFilter.marketSorts.closing_soon', 'Ending soon') },
  { value: 'volume', label: t('sheets.signalsFilter.marketSorts.volume', 'Most traded') },
  { value: 'liquidity', label: t('sheets.signalsFilter.marketSorts.liquidity', 'Most liquid') },
];

const findVenue = (venues: readonly MarketPlatformOption[], code: string) =>
  venues.find(({ value }) => value === code);

/** The order that a venue gives when this one is asked for. */
function sortAt(venue: MarketPlatformOption | undefined, sort: string): string {
  if (venue?.defaultSort) return venue.defaultSort;
  const [first = sort, ...others] = venue?.supportedSorts ?? [];
  return others.includes(sort) ? sort : first;
}

export const changeVenue = (
  draft: SignalsFilterDraft,
  code: string,
  venues: readonly MarketPlatformOption[],
): SignalsFilterDraft => ({
  ...draft,
  marketPlatform: code,
  marketCategory: 'all',
  marketSort: sortAt(findVenue(venues, code), draft.marketSort),
});

/** What can be chosen at the draft's venue. */
export function getVenueChoices<Sort extends { value: string }>(
  { marketPlatform }: Pick<SignalsFilterDraft, 'marketPlatform'>,
  venues: readonly MarketPlatformOption[],
  sorts: readonly Sort[],
) {
  const venue = findVenue(venues, marketPlatform);
  const { supportedSorts, supportsCategories = true, usesInlineApply = false } = venue ?? {};
  return {
    sorts: supportedSorts ? sorts.filter(({ value }) => supportedSorts.includes(value)) : sorts,
    supportsCategories,
    usesInlineApply,
  };
}

/** What the sheet hands back. */
export function buildAppliedFilter(
  draft: SignalsFilterDraft,
  venues: readonly MarketPlatformOption[],
): TraderSignalsFilter {
  const { traderMode: _traderMode, selectedPresetId, ...fields } = draft;
  const venue = findVenue(venues, draft.marketPlatform);
  return {
    ...fields,
    marketSort: sortAt(venue, draft.marketSort),
    marketCategory: venue?.supportsCategories === false ? 'all' : draft.marketCategory,
    preset: selectedPresetId ?? undefined,
  };
}

export interface MarketCategoryOption {
  id: string;
  label: string;
}

/** The backend's tags as it ranks them, then the categories that it did not name. */
export function buildMarketCategoryOptions(
  discovery: Partial<TagDiscovery> | null | undefined,
): MarketCategoryOption[] {
  const known = CATEGORY_CONFIGS.map(({ id, name }) => ({ id, label: name }));
  const { featuredTags, trendingTags, categories } = discovery ?? {};
  const tags = [featuredTags, trendingTags, categories].flatMap((list) => list ?? []);
  const options = new Map([['all', 'All']]);
  for (const { id, label } of [...tags.map(({ slug, label }) => ({ id: slug, label })), ...known]) {
    if (!options.has(id)) options.set(id, label);
  }
  return [...options].map(([id, label]) => ({ id, label }));
}
