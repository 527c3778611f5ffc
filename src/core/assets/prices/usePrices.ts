import * as v from 'valibot';
import { Figure, FigureOrZero, KnownFigure, validValues } from '@/core/schemas';
import { savePriceCache } from '@/core/sdk/caches/priceSnapshot';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import type { PriceService } from '@/core/sdk/prices/PriceService';
import { noteOwner } from '@/core/session/owner';
import { selectArePricesReady, usePriceStore } from './priceStore';

const Prices = validValues(
  v.looseObject({
    value: KnownFigure,
    priceChange24h: Figure,
    updateUnixTime: FigureOrZero,
    updateHumanTime: v.fallback(v.string(), ''),
  }),
);

async function refresh(service: PriceService, addresses: readonly string[] = []): Promise<void> {
  const owner = noteOwner();
  const { setLoading, setError, updatePrices, setLastUpdated } = usePriceStore.getState();
  setLoading(true);
  setError(null);
  try {
    const prices = v.parse(Prices, await owner.settle(service.fetchPrices(addresses)));
    updatePrices(prices);
    setLastUpdated(service.getLastUpdated());
    if (addresses.length === 0) savePriceCache(prices);
  } catch (error) {
    if (!owner.isCurrent()) return;
    setError(error instanceof Error ? error.message : 'Failed to refresh prices');
  }
  setLoading(false);
}

/** All prices with their status. Every tick redraws the caller: a row takes `useTokenPrice`. */
export function usePrices() {
  const { sdk } = useNuvraSDK();
  const state = usePriceStore();
  const { prices, lastUpdated, isLoading, isInitialized, isConnected, error } = state;
  return {
    prices,
    lastUpdated,
    isLoading,
    isInitialized,
    arePricesReady: selectArePricesReady(state),
    isConnected,
    error,
    getTokenPrice: state.getTokenPrice,
    getTokenPriceChange: state.getTokenPriceChange,
    hasPrices: Object.keys(prices).length > 0,
    /** All prices when no address is given. Never fails: `error` tells. */
    async refreshPrices(addresses?: readonly string[]): Promise<void> {
      if (sdk?.prices) await refresh(sdk.prices, addresses);
    },
  };
}
