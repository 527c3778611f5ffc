import type { Translate } from '@/ui/language';
import { FACET_KEYS, type FacetKey, type PredictionSmartSearchResponse } from '../answers/searchRecords';
import type { PredictionSmartSearchScope } from '../searchRoutes';

export const getScopeTabs = (t: Translate): { key: PredictionSmartSearchScope; label: string }[] => [
  { key: 'all', label: t('prediction.search.scope.all', 'All') },
  { key: 'markets', label: t('prediction.search.scope.markets', 'Markets') },
  { key: 'sports', label: t('prediction.search.scope.sports', 'Sports') },
  { key: 'up_or_down', label: t('prediction.search.scope.rounds', 'Up or Down') },
  { key: 'traders', label: t('prediction.search.scope.traders', 'Traders') },
  { key: 'my_positions', label: t('prediction.search.scope.picks', 'My Picks') },
];

export const getSortOptions = (t: Translate) =>
  [
    { sort: 'relevance', label: t('prediction.search.sort.best', 'Best') },
    { sort: 'live', label: t('prediction.search.sort.live', 'Live') },
    { sort: 'volume_desc', label: t('prediction.search.sort.volume', 'Top Volume') },
    { sort: 'ending_soon', label: t('prediction.search.sort.ending', 'Ending Soon') },
    { sort: 'new', label: t('prediction.search.sort.new', 'Newest') },
  ] as const;

export const getFacetGroups = (t: Translate): { key: FacetKey; title: string }[] => [
  { key: 'platforms', title: t('prediction.search.facet.platform', 'Platform') },
  { key: 'sports', title: t('prediction.search.facet.sport', 'Sport') },
  { key: 'leagues', title: t('prediction.search.facet.league', 'League') },
  { key: 'marketTypes', title: t('prediction.search.facet.marketType', 'Market Type') },
  { key: 'statuses', title: t('prediction.search.facet.status', 'Status') },
];

/** What the values of filters are called. */
function getValueLabels(t: Translate): ReadonlyMap<string, string> {
  const rounds = t('prediction.search.value.rounds', 'Up or Down');
  return new Map([
    ['volume_desc', t('prediction.search.value.volume', 'Top volume')],
    ['ending_soon', t('prediction.search.value.ending', 'Ending soon')],
    ['relevance', t('prediction.search.value.best', 'Best match')],
    ['new', t('prediction.search.value.new', 'New markets')],
    ['open', t('prediction.search.value.open', 'Open markets')],
    ['live', t('prediction.search.value.live', 'Live')],
    ['futures', t('prediction.search.value.futures', 'Futures')],
    ['props', t('prediction.search.value.props', 'Props')],
    ['polymarket', 'Polymarket'],
    ['up_or_down', rounds],
    ['updown', rounds],
  ]);
}

/** What the backend understood of the words that were searched for, each thing once. */
export function getIntentLabels(
  { appliedIntent, facetCounts }: Pick<PredictionSmartSearchResponse, 'appliedIntent' | 'facetCounts'>,
  t: Translate,
): string[] {
  const labels = FACET_KEYS.flatMap((key) =>
    appliedIntent.detectedFilters[key].map(
      (slug) =>
        getValueLabels(t).get(slug) ?? facetCounts[key].find((facet) => facet.slug === slug)?.label ?? slug,
    ),
  );
  return [...new Set(labels)];
}
