import type { SearchFilters } from '../answers/searchClient';
import { FACET_KEYS, type FacetKey } from '../answers/searchRecords';
import { isPredictionSmartSearchScope, type PredictionSmartSearchScope } from '../searchRoutes';

export interface SearchChoice {
  scope: PredictionSmartSearchScope;
  filters: SearchFilters;
}

/** Takes a facet in, or out if it is there. */
export function toggleFacet(filters: SearchFilters, key: FacetKey, slug: string): SearchFilters {
  const { [key]: chosen = [], ...others } = filters;
  const next = chosen.includes(slug) ? chosen.filter((one) => one !== slug) : [...chosen, slug];
  return next.length > 0 ? { ...others, [key]: next } : others;
}

/** What a result of the kind "apply_filter" changes. Whatever it names that can't be filtered by changes nothing. */
export function applyFilterRecord(
  choice: SearchChoice,
  record: Readonly<Record<string, unknown>>,
  /** "set" for one that is chosen again from the recent searches: that must never take its filter away. */
  manner: 'toggle' | 'set' = 'toggle',
): SearchChoice {
  let { scope, filters } = choice;
  for (const [key, value] of Object.entries(record)) {
    if (key === 'scope' && isPredictionSmartSearchScope(value)) scope = value;
    const facet = FACET_KEYS.find((known) => known === key);
    if (!facet || typeof value !== 'string' || value === '') continue;
    if (manner === 'toggle' || !filters[facet]?.includes(value)) filters = toggleFacet(filters, facet, value);
  }
  return { scope, filters };
}

/** How many facets are chosen. */
export const getPredictionSmartActiveFilterCount = (filters: SearchFilters): number =>
  FACET_KEYS.reduce((count, key) => count + (filters[key]?.length ?? 0), 0);
