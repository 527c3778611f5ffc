import { buildTopLevelCategoryItems } from '@/core/markets/categories/categories';
import type { TagDiscovery } from '@/core/predictions/discovery/explore';
import type { Translate } from '@/ui/language';

interface CategoryFilter {
  id: string;
  label: string;
}

/** The categories to choose from, with "All" at the front. */
export function buildCategoryFilters(
  discovery: TagDiscovery | null | undefined,
  t: Translate,
): CategoryFilter[] {
  const categories = buildTopLevelCategoryItems(discovery).map(({ id, label }) => ({ id, label }));
  return [{ id: 'all', label: t('prediction.filters.all', 'All') }, ...categories];
}
