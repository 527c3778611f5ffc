/*
 * Turns the channel flags of a market screen into live subscriptions and pipes what they push to
 * where readers look: books, trades and candles go into query cache entries, asset contexts into
 * the Hyperliquid store. The writers are built once, outside `start`, so a retried start goes on
 * with the same throttles. `start` awaits its subscriptions one by one, which means that a refused
 * channel ends it and the later ones are not asked for. The function handed back ends both the
 * candle timer and the stream.
 */
import type { SubscriptionClient } from '@nktkas/hyperliquid';
import type { QueryClient } from '@tanstack/react-query';
import * as v from 'valibot';
import { anyRecord, orNull, validItems } from '@/core/schemas';
import { reading } from '../answers';
import { type RealtimeAssetContext, toRealtimeAssetContext } from '../marketData/assetContexts';
import { followCandles, followHistory } from '../marketData/liveHistory';
import { buildAllDexsAssetSymbolIndex, findListedCoin, foldDexName } from '../marketData/marketLists';
import { BestPrices, Candle, type MarketTrade, OrderBook, Trades } from '../marketData/marketRecords';
import { useHyperliquidStore } from '../marketData/marketStore';
import { mergeTrades } from '../marketData/merges';
import type { CandleInterval } from '../perps/candleLookback';
import { normalizeSymbol } from '../perps/values';
import { hyperliquidKeys } from '../queryKeys';
import { reportRealtimeFailure } from './sharedStream';
import { openStream, type Subscribe } from './stream';
import { throttle, throttleKeepingLast } from './throttle';

/**
 * A book replaces the cached one whole, so a dropped message costs freshness but leaves no
 * half-updated levels.
 */
const BOOK_THROTTLE_MS = 500;
const MOST_CANDLES = 600;

const ContextMessage = v.object({ ctx: anyRecord() });
/** Each dex with its markets' contexts, in the order of its universe. */
const AllContextsMessage = v.object({
  ctxs: validItems(v.tuple([v.string(), v.array(orNull(anyRecord()))])),
});

export interface PerpsChannels {
  coin?: string | null;
  /**
   * Kept apart from `coin`, so trades can follow another market or run without a coin.
   */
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
  // With nothing to follow, no stream is opened and the caller still gets a function to call.
  if (!followsCoin && !followsTrades && !subscribeAllDexsAssetCtxs) return () => {};

  const writeBook = throttle(BOOK_THROTTLE_MS, (book: OrderBook) => {
    queryClient.setQueryData(hyperliquidKeys.orderBook(symbol), book);
  });
  const writeBbo = throttle(channels.bboThrottleMs, ({ bbo, time }: BestPrices) => {
    // Brings the best prices into the shape of a book, as they share its cache entry: `[bid,
    // null]` becomes `[[bid], []]`, a missing side being an empty list.
    const levels = bbo.map((best) => (best ? [best] : []));
    queryClient.setQueryData(hyperliquidKeys.orderBook(symbol), { levels, time, source: 'bbo' });
  });
  // Not throttled: a dropped message would lose its trades, as later ones do not repeat them.
  const writeTrades = followHistory<MarketTrade, MarketTrade[]>(
    queryClient,
    hyperliquidKeys.recentTrades(tradesSymbol),
    mergeTrades,
  );
  const writeContext = ({ ctx }: v.InferOutput<typeof ContextMessage>) =>
    useHyperliquidStore.getState().setAssetContext(symbol, toRealtimeAssetContext(ctx));
  // The last message of a burst must get through, or the cache would show an outdated close until
  // the next push.
  const candles =
    interval &&
    throttleKeepingLast(
      channels.candleThrottleMs,
      followCandles(queryClient, hyperliquidKeys.ohlcv(symbol, interval), interval, MOST_CANDLES),
    );

  async function start(subscribe: Subscribe) {
    if (subscribeAllDexsAssetCtxs) {
      await subscribe((socket, options) =>
        socket.allDexsAssetCtxs(
          reading(AllContextsMessage, (message) => writeAllContexts(queryClient, message)),
          options,
        ),
      );
    }
    // The subscription uses the listed name found here, while the cache keys use `symbol`. An
    // empty result skips the coin's channels.
    const coin = followsCoin && (await findListedCoin(queryClient, channels.coin ?? ''));
    // Full book and best prices write the same entry, so at most one of them runs; the book wins.
    if (coin && subscribeOrderBook)
      await subscribe((socket, options) => socket.l2Book({ coin }, reading(OrderBook, writeBook), options));
    else if (coin && subscribeBbo)
      await subscribe((socket, options) => socket.bbo({ coin }, reading(BestPrices, writeBbo), options));
    if (followsTrades) {
      const traded = await findListedCoin(queryClient, channels.tradesCoin ?? '');
      await subscribe((socket, options) =>
        socket.trades({ coin: traded }, reading(Trades, writeTrades), options),
      );
    }
    if (coin && subscribeAssetContext) {
      await subscribe((socket, options) =>
        socket.activeAssetCtx({ coin }, reading(ContextMessage, writeContext), options),
      );
    }
    if (coin && interval && candles)
      await subscribe((socket, options) =>
        socket.candle({ coin, interval }, reading(Candle, candles.push), options),
      );
  }

  const stream = openStream({
    client,
    start,
    // Reached by refusals and other errors of the start; a lost connection is retried by the
    // stream instead.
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
    // A held-back candle sits in a timer that closing the stream does not touch, so it would still
    // be written afterwards.
    candles?.cancel();
    void stream.close();
  };
}

function writeAllContexts(
  queryClient: QueryClient,
  { ctxs }: v.InferOutput<typeof AllContextsMessage>,
): void {
  // Built anew for each message, so market lists cached since the last one count.
  const index = buildAllDexsAssetSymbolIndex(queryClient);
  const bySymbol: Record<string, RealtimeAssetContext> = {};
  for (const [dex, contexts] of ctxs) {
    // Contexts carry no names: position alone ties them to symbols. With symbols `[BTC, ETH]` and
    // contexts `[null, ctx]`, ETH alone is set; dropping the null would give BTC the context of
    // ETH.
    index.get(foldDexName(dex))?.forEach((symbol, position) => {
      const context = contexts[position];
      if (symbol && context) bySymbol[symbol] = toRealtimeAssetContext(context);
    });
  }
  if (Object.keys(bySymbol).length > 0) useHyperliquidStore.getState().setAssetContexts(bySymbol);
}
