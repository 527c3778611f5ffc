import type { SubscriptionClient } from '@nktkas/hyperliquid';
import { type QueryClient, useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import * as v from 'valibot';
import { anyRecord, FilledText, maybe, validItems } from '@/core/schemas';
import { reading } from '../answers';
import { toSpotAssetContext } from '../marketData/assetContexts';
import { followCandles } from '../marketData/liveHistory';
import { Candle, OrderBook } from '../marketData/marketRecords';
import { useHyperliquidStore } from '../marketData/marketStore';
import { hyperliquidNetwork } from '../network';
import type { CandleInterval } from '../perps/candleLookback';
import { hyperliquidKeys } from '../queryKeys';
import { retainUserSpotStateRealtime } from '../userState/sessions';
import { releaseOnCleanup } from './sharedStream';
import { openStream, type Subscribe } from './stream';
import { throttle } from './throttle';

const BOOK_THROTTLE_MS = 250;
const MOST_CANDLES = 500;

const ContextMessage = v.object({ coin: maybe(FilledText), ctx: anyRecord() });
const AllContextsMessage = validItems(v.looseObject({ coin: FilledText }));

interface SpotChannels {
  /** A pair or an outcome's side, as the exchange names it: "@107", "#120". */
  coin?: string | null;
  /** No candles without it. */
  interval?: CandleInterval | null;
  subscribeAllSpotCtxs?: boolean;
  /** The least time between two writes of all contexts. */
  throttleMs?: number;
}

interface SpotRealtimeOptions extends SpotChannels {
  userAddress?: string | null;
  enabled?: boolean;
}

/** Keeps the spot markets, the coin on screen and the user's balances live while the screen is mounted. */
export function useSpotRealtime(options: SpotRealtimeOptions = {}): void {
  const {
    coin,
    userAddress,
    interval,
    enabled = true,
    subscribeAllSpotCtxs = true,
    throttleMs = 100,
  } = options;
  const queryClient = useQueryClient();

  useEffect(() => {
    if (!enabled || !userAddress) return;
    const onSpotBalances = market().setSpotBalances;
    return releaseOnCleanup(retainUserSpotStateRealtime({ queryClient, userAddress, onSpotBalances }));
  }, [enabled, queryClient, userAddress]);

  useEffect(() => {
    if (!enabled) return;
    return followSpotChannels(queryClient, { coin, interval, subscribeAllSpotCtxs, throttleMs });
  }, [coin, enabled, interval, queryClient, subscribeAllSpotCtxs, throttleMs]);
}

const market = () => useHyperliquidStore.getState();

/** Returns what ends the subscriptions. A refusal is not reported: the screen keeps its last values. */
export function followSpotChannels(
  queryClient: QueryClient,
  { coin, interval, subscribeAllSpotCtxs, throttleMs = 0 }: SpotChannels,
  client?: SubscriptionClient,
): () => void {
  async function start(subscribe: Subscribe) {
    if (subscribeAllSpotCtxs) {
      await subscribe((socket, options) =>
        socket.spotAssetCtxs(reading(AllContextsMessage, throttle(throttleMs, writeAllContexts)), options),
      );
    }
    if (!coin) return;
    const network = hyperliquidNetwork();

    const writeContext = reading(ContextMessage, (event) =>
      market().setSpotAssetContext(event.coin ?? coin, toSpotAssetContext(event.ctx)),
    );
    await subscribe((socket, options) => socket.activeSpotAssetCtx({ coin }, writeContext, options));

    const writeBook = throttle(BOOK_THROTTLE_MS, (book: OrderBook) => {
      queryClient.setQueryData([...hyperliquidKeys.spotOrderBook(coin), network], book);
    });
    await subscribe((socket, options) => socket.l2Book({ coin }, reading(OrderBook, writeBook), options));

    if (!interval) return;
    const candlesKey = [...hyperliquidKeys.spotCandles(coin, interval), network] as const;
    const writeCandle = followCandles(queryClient, candlesKey, interval, MOST_CANDLES);
    await subscribe((socket, options) =>
      socket.candle({ coin, interval }, reading(Candle, writeCandle), options),
    );
  }

  if (!subscribeAllSpotCtxs && !coin) return () => {};
  const stream = openStream({ client, start });
  return () => void stream.close();
}

function writeAllContexts(contexts: v.InferOutput<typeof AllContextsMessage>): void {
  market().setSpotAssetContexts(
    Object.fromEntries(contexts.map((context) => [context.coin, toSpotAssetContext(context)])),
  );
}
