import { useShallow } from 'zustand/react/shallow';
import type { PredictionPlatform } from '@/core/predictions/unifiedRecords';
import { createPersonStore } from '@/core/stores/createStore';

export type PlatformFilter = 'all' | PredictionPlatform;
export type MarketSort = 'trending' | 'newest' | 'closing_soon' | 'volume' | 'liquidity' | 'popular';

interface NumberRange {
  min?: number;
  max?: number;
}

/** What somebody chose to see in the markets list. */
export interface PredictionFilters {
  viewMode: string;
  platform: PlatformFilter;
  sortBy: MarketSort;
  /** "all" or the slug of a category. */
  category: string;
  tagId?: string;
  /** Follows the category. */
  tagSlug?: string;
  volumeRange: NumberRange;
  liquidityRange: NumberRange;
  showClosed: boolean;
  showFeatured: boolean;
  searchQuery: string;
  pageSize: number;
}

interface PredictionFiltersState extends PredictionFilters {
  setViewMode(viewMode: string): void;
  setPlatform(platform: PlatformFilter): void;
  setSortBy(sortBy: MarketSort): void;
  setCategory(category: string): void;
  setTagId(tagId: string | undefined): void;
  setVolumeRange(volumeRange: NumberRange): void;
  setLiquidityRange(liquidityRange: NumberRange): void;
  setShowClosed(showClosed: boolean): void;
  setShowFeatured(showFeatured: boolean): void;
  setSearchQuery(searchQuery: string): void;
  resetFilters(): void;
  /** Drops the chosen category when it is not among those that are offered now. */
  validateCategory(offered: readonly string[]): void;
}

const everyCategory = { category: 'all', tagSlug: undefined, tagId: undefined };

const usual: PredictionFilters = {
  ...everyCategory,
  viewMode: 'markets',
  platform: 'all',
  sortBy: 'trending',
  volumeRange: {},
  liquidityRange: {},
  showClosed: false,
  showFeatured: false,
  searchQuery: '',
  pageSize: 20,
};

export const usePredictionFiltersStore = createPersonStore<PredictionFiltersState>((set, get) => ({
  ...usual,
  setViewMode: (viewMode) => set({ viewMode }),
  setPlatform: (platform) => set({ platform }),
  setSortBy: (sortBy) => set({ sortBy }),
  setCategory: (category) =>
    set(category === 'all' ? everyCategory : { category, tagSlug: category, tagId: undefined }),
  setTagId: (tagId) => set({ tagId }),
  setVolumeRange: (volumeRange) => set({ volumeRange }),
  setLiquidityRange: (liquidityRange) => set({ liquidityRange }),
  setShowClosed: (showClosed) => set({ showClosed }),
  setShowFeatured: (showFeatured) => set({ showFeatured }),
  setSearchQuery: (searchQuery) => set({ searchQuery }),
  resetFilters: () => set(usual),
  validateCategory(offered) {
    const { category, tagSlug } = get();
    const chosen = tagSlug || category;
    if (chosen !== 'all' && !offered.includes(chosen)) set(everyCategory);
  },
}));

export const selectViewMode = ({ viewMode }: PredictionFilters) => viewMode;
export const selectPlatform = ({ platform }: PredictionFilters) => platform;
export const selectSortBy = ({ sortBy }: PredictionFilters) => sortBy;
export const selectCategory = ({ category }: PredictionFilters) => category;
export const selectSearchQuery = ({ searchQuery }: PredictionFilters) => searchQuery;
export const selectShowClosed = ({ showClosed }: PredictionFilters) => showClosed;
export const selectShowFeatured = ({ showFeatured }: PredictionFilters) => showFeatured;

/** Whether somebody asked for other markets than everybody gets. */
export const hasListFilters = ({ platform, sortBy, category }: PredictionFilters): boolean =>
  platform !== usual.platform || sortBy !== usual.sortBy || category !== usual.category;

/** The choices that make another list. The others draw nothing anew. */
export function useListFilters(): Pick<PredictionFilters, 'platform' | 'sortBy' | 'category'> {
  return usePredictionFiltersStore(
    useShallow(({ platform, sortBy, category }) => ({ platform, sortBy, category })),
  );
}
