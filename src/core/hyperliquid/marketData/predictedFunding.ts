import type { PredictedFundingsResponse } from '@nktkas/hyperliquid/api/info';
import { useQuery } from '@tanstack/react-query';
import { loadInfoClient } from '../loadClients';
import { normalizeNumber } from '../perps/values';
import { hyperliquidKeys } from '../queryKeys';

const NO_RATES: ReadonlyMap<string, number> = new Map();

/** Each coin's rate at its first venue, or at Hyperliquid when the first has none. Coins are in upper case. */
export function toPredictedFundingMap(answer: PredictedFundingsResponse): ReadonlyMap<string, number> {
  const rates = new Map<string, number>();
  for (const [coin, venues] of answer) {
    const prediction = venues[0]?.[1] ?? venues.find(([venue]) => venue === 'Hyperliquid')?.[1];
    const rate = prediction?.fundingRate ? normalizeNumber(prediction.fundingRate) : undefined;
    if (rate !== undefined) rates.set(coin.toUpperCase(), rate);
  }
  return rates;
}

export function usePredictedFunding(enabled = true) {
  const { data, isLoading, isError, error } = useQuery({
    queryKey: hyperliquidKeys.predictedFundings(),
    queryFn: async () => (await loadInfoClient()).predictedFundings(),
    select: toPredictedFundingMap,
    enabled,
    staleTime: 30_000,
    gcTime: 120_000,
    retry: 2,
  });
  return { predictedFundingMap: data ?? NO_RATES, isLoading, isError, error };
}
