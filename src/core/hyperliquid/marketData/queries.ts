import type { InfoClient } from '@nktkas/hyperliquid';
import { keepPreviousData, type QueryClient, useQuery } from '@tanstack/react-query';
import * as v from 'valibot';
import { retryTwice } from '@/core/query/queryClient';
import { serverNow } from '@/core/serverClock';
import { loadInfoClient } from '../loadClients';
import { type CandleInterval, getScaledCandleLookbackMs } from '../perps/candleLookback';
import { normalizeSymbol } from '../perps/values';
import { hyperliquidKeys } from '../queryKeys';
import { findListedCoin } from './marketLists';
import { Candles, Trades } from './marketRecords';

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
    retry: retryTwice,
  };
}

export function useRecentTrades(symbol: MaybeSymbol) {
  return useQuery({
    ...forMarket(symbol, async (info, coin) => v.parse(Trades, await info.recentTrades({ coin }))),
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
    ...forMarket(symbol, async (info, coin) => {
      const endTime = serverNow();
      const startTime = endTime - getScaledCandleLookbackMs(interval);
      return v.parse(Candles, await info.candleSnapshot({ coin, interval, startTime, endTime }));
    }),
    queryKey: hyperliquidKeys.ohlcv(normalizeSymbol(symbol ?? ''), interval),
    staleTime: 60_000,
    gcTime: 120_000,
    placeholderData: options.keepPreviousData ? keepPreviousData : undefined,
  });
}
