import { getOutcomeLiveOddsTokenIds } from '@/core/realtime/liveOdds/liveOddsTokens';
import type { PredictionSmartSearchResult } from './searchRecords';

/** The tokens whose prices these rows show. */
export const collectPredictionSmartSearchTokenIds = (
  results: readonly Pick<PredictionSmartSearchResult, 'quickOutcomes'>[],
): string[] => getOutcomeLiveOddsTokenIds(results.flatMap(({ quickOutcomes }) => quickOutcomes ?? []));
