import { areSamePrices, useSportsMarketPriceStore, useThrottledRead } from '@/core/sports/live/sportsPrices';

/** Chances by token id, halfway between the best bid and the best ask. A token without both is missing. */
export function readLivePricesForTokenIds(tokenIds: readonly string[]): Map<string, number> {
  const { midpoints } = useSportsMarketPriceStore.getState();
  return new Map(
    tokenIds.flatMap((tokenId) => {
      const midpoint = midpoints[tokenId];
      return typeof midpoint === 'number' ? [[tokenId, midpoint] as const] : [];
    }),
  );
}

/** A chart is drawn anew for every change of its prices. */
const CHART_MS = 3000;

/** The live chances of a few tokens, changing together at most once in three seconds. */
export const useLiveMidpoints = (tokenIds: readonly string[]): ReadonlyMap<string, number> =>
  useThrottledRead(tokenIds.join(','), () => readLivePricesForTokenIds(tokenIds), areSamePrices, CHART_MS);
