import { useLiveOutcomeProbabilities } from '@/core/realtime/liveOdds/useLiveOdds';
import { usePolymarketLiveOddsSubscription } from '@/core/realtime/liveOdds/usePolymarketLiveOddsSubscription';
import type { ComboDraftPick } from '../draft/comboPick';

/** What each pick costs just now; NaN until that is known. */
export function useComboPrices(picks: readonly ComboDraftPick[]) {
  const tokenIds = picks.map(({ normalOrderTokenId }) => normalOrderTokenId);
  usePolymarketLiveOddsSubscription(tokenIds);
  return useLiveOutcomeProbabilities(
    // A price from when the pick was made says nothing about now.
    tokenIds.map((tokenId) => ({ tokenId, probability: Number.NaN })),
    'buy',
  );
}
