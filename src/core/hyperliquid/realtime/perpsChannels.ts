import type { SubscriptionClient } from '@nktkas/hyperliquid';
import type {
  ActiveAssetCtxEvent,
  AllDexsAssetCtxsEvent,
  BboEvent,
  L2BookEvent,
} from '@nktkas/hyperliquid/api/subscription';
import type { QueryClient } from '@tanstack/react-query';
import { type RealtimeAssetContext, toRealtimeAssetContext } from '../marketData/assetContexts';
import { buildAllDexsAssetSymbolIndex, findListedCoin, foldDexName } from '../marketData/marketLists';
import { useHyperliquidStore } from '../marketData/marketStore';
import {
  type Candle,
  hasCandle,
  type MarketTrade,
  mergeCandle,
  mergeTrades,
  toOrderBook,
} from '../marketData/merges';
import type { CandleInterval } from '../perps/candleLookback';
import { normalizeSymbol } from '../perps/values';
import { hyperliquidKeys } from '../queryKeys';
import { reportRealtimeFailure } from './sharedStream';
import { openStream, type Subscribe } from './stream';
import { throttle, throttleKeepingLast } from './throttle';

const BOOK_THROTTLE_MS = 500;
const MOST_CANDLES = 600;

export interface PerpsChannels {
  coin?: string | null;
  tradesCoin?: string | null;
  /** No candles without it. */
  interval?: CandleInterval | null;
  subscribeOrderBook: boolean;
  /** Best bid and offer; only when the full book is off. */
  subscribeBbo: boolean;
  subscribeTrades: boolean;
  subscribeAssetContext: boolean;
  /** Reaches the markets of the cached market lists (`allMarketsQuery`). */
  subscribeAllDexsAssetCtxs: boolean;
  candleThrottleMs: number;
  bboThrottleMs: number;
}

/** Writes a market's channels into the cache entries that its queries read. Returns what ends that. */
export function followPerpsChannels(
  queryClient: QueryClient,
  channels: PerpsChannels,
  client?: SubscriptionClient,
): () => void {
  const { interval, subscribeOrderBook, subscribeBbo, subscribeAssetContext, subscribeAllDexsAssetCtxs } =
    channels;
  const symbol = normalizeSymbol(channels.coin ?? '');
  const tradesSymbol = normalizeSymbol(channels.tradesCoin ?? '');
  const followsCoin = symbol && (subscribeOrderBook || subscribeBbo || subscribeAssetContext || interval);
  const followsTrades = tradesSymbol && channels.subscribeTrades;
  if (!followsCoin && !followsTrades && !subscribeAllDexsAssetCtxs) return () => {};

  const writeBook = throttle(BOOK_THROTTLE_MS, (book: L2BookEvent) => {
    queryClient.setQueryData(hyperliquidKeys.orderBook(symbol), toOrderBook(book));
  });
  const writeBbo = throttle(channels.bboThrottleMs, ({ bbo, time }: BboEvent) => {
    const levels = bbo?.map((best) => (best ? [best] : []));
    queryClient.setQueryData(hyperliquidKeys.orderBook(symbol), {
      ...toOrderBook({ levels }),
      time,
      source: 'bbo',
    });
  });
  const writeTrades = (trades: MarketTrade[]) => {
    const key = hyperliquidKeys.recentTrades(tradesSymbol);
    queryClient.setQueryData<MarketTrade[]>(key, (known) => mergeTrades(known, trades));
  };
  const writeContext = ({ ctx }: ActiveAssetCtxEvent) => {
    if (ctx) useHyperliquidStore.getState().setAssetContext(symbol, toRealtimeAssetContext(ctx));
  };
  const candles = throttleKeepingLast(channels.candleThrottleMs, (candle: Candle) => {
    queryClient.setQueryData<Candle[]>(hyperliquidKeys.ohlcv(symbol, interval ?? undefined), (known) =>
      hasCandle(known, candle) ? undefined : mergeCandle(known, candle, MOST_CANDLES),
    );
  });

  async function start(subscribe: Subscribe) {
    if (subscribeAllDexsAssetCtxs) {
      await subscribe((socket, options) =>
        socket.allDexsAssetCtxs((event) => writeAllContexts(queryClient, event), options),
      );
    }
    const coin = followsCoin && (await findListedCoin(queryClient, channels.coin ?? ''));
    if (coin && subscribeOrderBook)
      await subscribe((socket, options) => socket.l2Book({ coin }, writeBook, options));
    else if (coin && subscribeBbo)
      await subscribe((socket, options) => socket.bbo({ coin }, writeBbo, options));
    if (followsTrades) {
      const traded = await findListedCoin(queryClient, channels.tradesCoin ?? '');
      await subscribe((socket, options) => socket.trades({ coin: traded }, writeTrades, options));
    }
    if (coin && subscribeAssetContext) {
      await subscribe((socket, options) => socket.activeAssetCtx({ coin }, writeContext, options));
    }
    if (coin && interval)
      await subscribe((socket, options) => socket.candle({ coin, interval }, candles.push, options));
  }

  const stream = openStream({
    client,
    start,
    onFailure: (error) =>
      reportRealtimeFailure(error, {
        operation: 'realtime_subscribe',
        context: {
          coin: symbol,
          tradesCoin: tradesSymbol,
          interval,
          subscribeOrderBook,
          subscribeBbo,
          subscribeAllDexsAssetCtxs,
        },
      }),
  });
  return () => {
    candles.cancel();
    void stream.close();
  };
}

function writeAllContexts(queryClient: QueryClient, { ctxs }: AllDexsAssetCtxsEvent): void {
  const index = buildAllDexsAssetSymbolIndex(queryClient);
  const bySymbol: Record<string, RealtimeAssetContext> = {};
  for (const [dex, contexts] of ctxs) {
    index.get(foldDexName(dex))?.forEach((symbol, position) => {
      const context = contexts[position];
      if (symbol && context) bySymbol[symbol] = toRealtimeAssetContext(context);
    });
  }
  if (Object.keys(bySymbol).length > 0) useHyperliquidStore.getState().setAssetContexts(bySymbol);
}
