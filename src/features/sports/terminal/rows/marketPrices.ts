import { useMemo } from 'react';
import type { SportsMarket } from '@/core/sports/hubGame';
import { type SportsTokenPrice, useThrottledSportsTokenPrice } from '@/core/sports/live/sportsPrices';
import { getSportsOutcomeFallbackPrice } from '@/core/sports/moneyline';

/** What a share of each outcome costs now; null when nobody sells. */
interface MarketPrices {
  price0: number | null;
  price1: number | null;
}

/** A live null says that nobody sells. Only of a token that the feed has not mentioned the game's record speaks. */
const priceOf = (market: SportsMarket, outcomeIndex: 0 | 1, live: SportsTokenPrice): number | null =>
  live === undefined ? getSportsOutcomeFallbackPrice(market, outcomeIndex) : live;

/** The buy prices of a market's two outcomes, live. They change at most once a second. */
export function useMarketPrices(market: SportsMarket): MarketPrices {
  const [yesTokenId, noTokenId] = market.clobTokenIds;
  const price0 = priceOf(market, 0, useThrottledSportsTokenPrice(yesTokenId));
  const livePrice1 = useThrottledSportsTokenPrice(market.negRisk ? undefined : noTokenId);
  const rest = price0 === null ? null : 1 - price0;
  const price1 = market.negRisk ? rest : priceOf(market, 1, livePrice1);
  // Rows that pass it on draw anew only when a price has changed.
  return useMemo(() => ({ price0, price1 }), [price0, price1]);
}
