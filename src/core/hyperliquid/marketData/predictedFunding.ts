import { useQuery } from '@tanstack/react-query';
import * as v from 'valibot';
import { retryTwice } from '@/core/query/queryClient';
import { Figure, orNull, validItems } from '@/core/schemas';
import { loadInfoClient } from '../loadClients';
import { hyperliquidKeys } from '../queryKeys';

/** Each coin with its venues, and their predictions. */
const Fundings = validItems(
  v.tuple([v.string(), validItems(v.tuple([v.string(), orNull(v.object({ fundingRate: Figure }))]))]),
);

const NO_RATES: ReadonlyMap<string, number> = new Map();

/** Each coin's rate at its first venue, or at Hyperliquid when the first has none. Coins are in upper case. */
export function toPredictedFundingMap(answer: unknown): ReadonlyMap<string, number> {
  const rates = new Map<string, number>();
  for (const [coin, venues] of v.parse(Fundings, answer)) {
    const prediction = venues[0]?.[1] ?? venues.find(([venue]) => venue === 'Hyperliquid')?.[1];
    if (prediction?.fundingRate !== undefined) rates.set(coin.toUpperCase(), prediction.fundingRate);
  }
  return rates;
}

export function usePredictedFunding(enabled = true) {
  const { data, isLoading, isError, error } = useQuery({
    queryKey: hyperliquidKeys.predictedFundings(),
    queryFn: async () => toPredictedFundingMap(await (await loadInfoClient()).predictedFundings()),
    enabled,
    staleTime: 30_000,
    gcTime: 120_000,
    retry: retryTwice,
  });
  return { predictedFundingMap: data ?? NO_RATES, isLoading, isError, error };
}
