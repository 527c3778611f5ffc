import { useShallow } from 'zustand/react/shallow';
import { useBackendAwareHip4Catalog } from '@/core/hyperliquid/catalog/catalogQueries';
import type { Hip4OutcomeMarket } from '@/core/hyperliquid/catalog/hip4Event';
import { getHip4SidePrices } from '@/core/hyperliquid/catalog/sidePrices';
import {
  isContextNewer,
  normalizePerpRealtimeKey,
  useHyperliquidStore,
} from '@/core/hyperliquid/marketData/marketStore';
import { parseHip4OutcomePrice } from '../prices/priceMarket';

/** Prices that move while the screen is open, where there are any; `useSpotRealtime` keeps them coming. */

type Coin = string | null | undefined;
type Contexts = Pick<ReturnType<typeof useHyperliquidStore.getState>, 'spotAssetContexts' | 'contextsCameAt'>;

/** Reads a side's price: the live one or the catalogue's, whichever is newer, or else the one that there is. */
function usePriceReader() {
  const { dataUpdatedAt } = useBackendAwareHip4Catalog({ enabled: false });
  return (contexts: Contexts, coin: Coin, listed = Number.NaN): number => {
    const { markPx, midPx } = contexts.spotAssetContexts[normalizePerpRealtimeKey(coin)] ?? {};
    const live = markPx ?? midPx ?? Number.NaN;
    const [newer, older] = isContextNewer(contexts, coin, dataUpdatedAt) ? [live, listed] : [listed, live];
    return parseHip4OutcomePrice(Number.isFinite(newer) ? newer : older);
  };
}

/** What a side costs now, from 0 to 1; NaN while nobody knows. */
export function useSpotProbability(coin: Coin, fallback?: number): number {
  const readPrice = usePriceReader();
  return useHyperliquidStore((contexts) => readPrice(contexts, coin, fallback));
}

/** How a side's price has changed in a day: 0.05 is 5 % more. */
export function useSpotChangePercent(coin: Coin, fallback?: number): number | undefined {
  const now = useSpotProbability(coin, fallback);
  const key = normalizePerpRealtimeKey(coin);
  const before = useHyperliquidStore(({ spotAssetContexts }) => spotAssetContexts[key]?.prevDayPx);
  return Number.isFinite(now) && before ? (now - before) / before : undefined;
}

/** The chance of each outcome, in the order given. */
export function useYesPrices(markets: readonly Hip4OutcomeMarket[]): number[] {
  const readPrice = usePriceReader();
  return useHyperliquidStore(
    useShallow((contexts) =>
      markets.map((market) => readPrice(contexts, market.yesCoin, getHip4SidePrices(market).yes)),
    ),
  );
}
