import type { InfoClient } from '@nktkas/hyperliquid';
import { keepPreviousData, type QueryClient, useQuery } from '@tanstack/react-query';
import { loadInfoClient } from '../loadClients';
import { type CandleInterval, getScaledCandleLookbackMs } from '../perps/candleLookback';
import { normalizeSymbol } from '../perps/values';
import { hyperliquidKeys } from '../queryKeys';
import { findListedCoin } from './marketLists';

type MaybeSymbol = string | null | undefined;

/** What all queries of one perps market have in common. */
function forMarket<Data>(symbol: MaybeSymbol, read: (info: InfoClient, coin: string) => Promise<Data>) {
  return {
    async queryFn({ client }: { client: QueryClient }) {
      if (!symbol) throw new Error('No symbol specified');
      const coin = await findListedCoin(client, symbol);
      return read(await loadInfoClient(), coin);
    },
    enabled: Boolean(symbol),
    retry: 2,
  };
}

export function useRecentTrades(symbol: MaybeSymbol) {
  return useQuery({
    ...forMarket(symbol, (info, coin) => info.recentTrades({ coin })),
    queryKey: hyperliquidKeys.recentTrades(normalizeSymbol(symbol ?? '')),
    staleTime: 5000,
    gcTime: 30_000,
  });
}

export function useCandles(
  symbol: MaybeSymbol,
  interval: CandleInterval = '1h',
  options: { keepPreviousData?: boolean } = {},
) {
  return useQuery({
    ...forMarket(symbol, (info, coin) => {
      const endTime = Date.now();
      const startTime = endTime - getScaledCandleLookbackMs(interval);
      return info.candleSnapshot({ coin, interval, startTime, endTime });
    }),
    queryKey: hyperliquidKeys.ohlcv(normalizeSymbol(symbol ?? ''), interval),
    staleTime: 60_000,
    gcTime: 120_000,
    placeholderData: options.keepPreviousData ? keepPreviousData : undefined,
  });
}
