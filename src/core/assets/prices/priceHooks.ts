import { useMemo } from 'react';
import { parseNumeric } from '@/core/records';
import type { AssetKind } from '../identity/assetKey';
import { normalizePriceIdentity } from '../identity/priceIdentity';
import { type PriceEntry, usePriceStore } from './priceStore';

type PriceId = string | null | undefined;

/** Selects one value of one asset, so that ticks of other assets redraw nothing. */
function usePriceEntry<Value>(id: PriceId, read: (entry: PriceEntry | undefined) => Value): Value {
  const key = id && normalizePriceIdentity(id);
  return usePriceStore(({ prices }) => read(key ? prices[key] : undefined));
}

export function useTokenPrice(id: PriceId): number {
  return usePriceEntry(id, (entry) => entry?.value ?? 0);
}

export function useTokenPriceChange(id: PriceId): number {
  return usePriceEntry(id, (entry) => entry?.priceChange24h ?? 0);
}

export function useTokenPriceMaybe(id: PriceId): number | undefined {
  return usePriceEntry(id, (entry) => parseNumeric(entry?.value));
}

export function useTokenPriceChangeMaybe(id: PriceId): number | undefined {
  return usePriceEntry(id, (entry) => parseNumeric(entry?.priceChange24h));
}

export function useTokenPriceSnapshot(id: PriceId): PriceEntry | undefined {
  return usePriceEntry(id, (entry) => entry);
}

/** How much of a token is held, in whole units; 0 when none is. */
export type BalanceReader = (address: string, chain?: string | null, kind?: AssetKind) => number;

export const getZeroTokenBalance: BalanceReader = () => 0;

interface PriceHelperOptions {
  includePortfolio?: boolean;
  portfolioEnabled?: boolean;
  portfolioGateway?: { getTokenBalance: BalanceReader };
}

/** Price and balance look-ups for whole lists. They keep their identity when prices move, and redraw nothing then. */
export function usePriceHelpers({
  includePortfolio = false,
  portfolioEnabled = true,
  portfolioGateway,
}: PriceHelperOptions = {}) {
  const getTokenPrice = usePriceStore((state) => state.getTokenPrice);
  const getTokenPriceChange = usePriceStore((state) => state.getTokenPriceChange);
  const getTokenBalance =
    (includePortfolio && portfolioEnabled && portfolioGateway?.getTokenBalance) || getZeroTokenBalance;
  return useMemo(
    () => ({
      getTokenPrice,
      getTokenPriceChange,
      getTokenBalance,
      getTokenValue: (id: PriceId) => (id ? getTokenPrice(id) * getTokenBalance(id) : 0),
    }),
    [getTokenPrice, getTokenPriceChange, getTokenBalance],
  );
}
