import { useBookmarksStore } from '@/core/markets/bookmarks/bookmarksStore';
import type { PredictionDiscoveryCategory } from '@/core/markets/categories/exploreCategories';

export const getPredictionCategoryBookmarkId = (categoryId: string): string =>
  `prediction:category:${categoryId}`;

function toggleCategoryBookmark({ id, label, description, icon, color }: PredictionDiscoveryCategory): void {
  useBookmarksStore.getState().toggleBookmark({
    id: getPredictionCategoryBookmarkId(id),
    type: 'category',
    source: 'prediction',
    slug: id,
    title: label,
    subtitle: description,
    meta: { categorySlug: id, categoryIcon: icon, categoryColor: color },
  });
}

/** Saves categories to the watchlist, and tells which are in it. */
export function usePredictionCategoryBookmarks() {
  const bookmarks = useBookmarksStore((state) => state.bookmarks);
  return {
    toggleCategoryBookmark,
    isCategoryBookmarked: ({ id }: PredictionDiscoveryCategory): boolean =>
      Object.hasOwn(bookmarks, getPredictionCategoryBookmarkId(id)),
  };
}
