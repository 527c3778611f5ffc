import { useQuery } from '@tanstack/react-query';
import { findVenueMarkets } from '@/core/markets/venueMarkets';
import type { ComboPositionLeg } from '@/core/positions/predictionPosition';
import { useLiveOutcomeProbabilities } from '@/core/realtime/liveOdds/useLiveOdds';
import { usePolymarketLiveOddsSubscription } from '@/core/realtime/liveOdds/usePolymarketLiveOddsSubscription';

type Leg = Pick<ComboPositionLeg, 'conditionId' | 'outcome' | 'status'>;

/** What each pick of a held combo is worth just now; not finite until that is known. One that has won counts no more. */
export function useLegPrices(legs: readonly Leg[]) {
  const running = legs.filter(({ status }) => status !== 'RESOLVED_WIN');
  const names = running.map(({ conditionId = '', outcome = '' }) => `${conditionId}:${outcome}`);
  const { data } = useQuery({
    queryKey: ['prediction-combos', 'leg-tokens', names],
    queryFn: () => findTokens(running),
    enabled: running.length > 0,
  });
  const tokenIds = data ?? running.map(() => undefined);
  usePolymarketLiveOddsSubscription(tokenIds);
  return useLiveOutcomeProbabilities(tokenIds.map((tokenId) => ({ tokenId, probability: Number.NaN })));
}

/** By the venue's own record of each market. Nothing for an outcome that it doesn't name. */
async function findTokens(legs: readonly Leg[]): Promise<(string | undefined)[]> {
  const marketOf = await findVenueMarkets(legs.map(({ conditionId }) => conditionId));
  return legs.map(({ conditionId, outcome = '' }) => {
    const { outcomes = [], clobTokenIds = [] } = marketOf(conditionId) ?? {};
    const name = outcome.toUpperCase();
    const named = outcomes.findIndex((one) => one.toUpperCase() === name);
    return clobTokenIds[named < 0 ? ['YES', 'NO'].indexOf(name) : named];
  });
}
