import { useShallow } from 'zustand/react/shallow';
import type { SpotAssetContext } from '@/core/hyperliquid/marketData/assetContexts';
import { normalizePerpRealtimeKey, useHyperliquidStore } from '@/core/hyperliquid/marketData/marketStore';
import type { Hip4OutcomeMarket } from '../catalog/hip4Event';
import { parseHip4OutcomePrice } from '../prices/priceMarket';

/** Prices that move while the screen is open, where there are any; `useSpotRealtime` keeps them coming. */

type Coin = string | null | undefined;

const priceOf = (context: SpotAssetContext | undefined) => context?.markPx ?? context?.midPx;

const orFallback = (price: number | undefined, fallback: number) =>
  parseHip4OutcomePrice(Number.isFinite(price) ? price : fallback);

/** What a side costs now, from 0 to 1; NaN while nobody knows. */
export function useSpotProbability(coin: Coin, fallback = Number.NaN): number {
  const key = normalizePerpRealtimeKey(coin);
  const price = useHyperliquidStore(({ spotAssetContexts }) => priceOf(spotAssetContexts[key]));
  return orFallback(price, fallback);
}

/** How a side's price has changed in a day: 0.05 is 5 % more. */
export function useSpotChangePercent(coin: Coin, fallback?: number): number | undefined {
  const key = normalizePerpRealtimeKey(coin);
  const context = useHyperliquidStore(({ spotAssetContexts }) => spotAssetContexts[key]);
  const [now, before] = [Number(priceOf(context) ?? fallback ?? Number.NaN), Number(context?.prevDayPx)];
  return Number.isFinite(now) && before > 0 ? (now - before) / before : undefined;
}

/** The chance of each outcome, in the order given. */
export function useYesPrices(markets: readonly Hip4OutcomeMarket[]): number[] {
  return useHyperliquidStore(
    useShallow(({ spotAssetContexts }) =>
      markets.map(({ yesCoin, yesPrice }) =>
        orFallback(priceOf(spotAssetContexts[normalizePerpRealtimeKey(yesCoin)]), yesPrice),
      ),
    ),
  );
}
