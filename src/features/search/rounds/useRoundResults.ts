import { useUpOrDownMarkets } from '@/core/rounds/roundQueries';
import type { PredictionSmartSearchResult } from '../answers/searchRecords';
import type { PredictionSmartSearchScope } from '../searchRoutes';
import { buildUpOrDownSmartSearchResults, isUpOrDownSmartSearchQuery } from './roundResults';

/** Among everything else, a few rounds must not push the markets away. */
const FEW = 3;

/** The app's own rounds that answer a search, and what brings them; nothing is read while they can't answer it. */
export function useRoundResults({
  query,
  scope,
  enabled,
}: {
  query: string;
  scope: PredictionSmartSearchScope;
  enabled: boolean;
}): { rounds: PredictionSmartSearchResult[]; read?: ReturnType<typeof useUpOrDownMarkets> } {
  const isOwnScope = scope === 'up_or_down';
  const isWanted = enabled && (isOwnScope || (scope === 'all' && isUpOrDownSmartSearchQuery(query)));
  const read = useUpOrDownMarkets({ enabled: isWanted });
  if (!isWanted) return { rounds: [] };
  const groupedMarkets = read.data?.data;
  const limit = isOwnScope ? undefined : FEW;
  return { rounds: buildUpOrDownSmartSearchResults({ groupedMarkets, query, limit }), read };
}
