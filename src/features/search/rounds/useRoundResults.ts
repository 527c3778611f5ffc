import { useUpOrDownMarkets } from '@/features/rounds/catalog/roundQueries';
import type { PredictionSmartSearchResult } from '../answers/searchRecords';
import type { PredictionSmartSearchScope } from '../searchRoutes';
import { buildUpOrDownSmartSearchResults, isUpOrDownSmartSearchQuery } from './roundResults';

/** Among everything else, a few rounds must not push the markets away. */
const FEW = 3;

/** The app's own rounds that answer a search. */
export function useRoundResults({
  query,
  scope,
  enabled,
}: {
  query: string;
  scope: PredictionSmartSearchScope;
  enabled: boolean;
}): PredictionSmartSearchResult[] {
  const isOwnScope = scope === 'up_or_down';
  const isWanted = enabled && (isOwnScope || (scope === 'all' && isUpOrDownSmartSearchQuery(query)));
  const groupedMarkets = useUpOrDownMarkets({ enabled: isWanted }).data?.data;
  if (!isWanted) return [];
  return buildUpOrDownSmartSearchResults({ groupedMarkets, query, limit: isOwnScope ? undefined : FEW });
}
