import type { SubscriptionClient } from '@nktkas/hyperliquid';
import type { QueryClient } from '@tanstack/react-query';
import * as v from 'valibot';
import { validValues } from '@/core/schemas';
import { FigureText, reading } from '../answers';
import { hyperliquidKeys } from '../queryKeys';
import { createSharedStreams, type RetainHandle } from '../realtime/sharedStream';
import { throttle } from '../realtime/throttle';
import { useHyperliquidStore } from './marketStore';

const WATCH_EVERY_MS = 45_000;
const STALLED_AFTER_MS = 30_000;

/** Mid prices by coin. */
export const Mids = validValues(FigureText);
const MidsMessage = v.object({ mids: Mids });

const feed = createSharedStreams();

/** The one feed of mid prices for the whole app. The options are those of its first holder. */
export function retainAllMidsRealtime({
  client,
  throttleMs = 100,
}: {
  client?: SubscriptionClient;
  throttleMs?: number;
} = {}): RetainHandle {
  return feed.retain('allMids', {
    client,
    failure: { operation: 'all_mids_realtime_subscribe' },
    start: (subscribe) =>
      subscribe((socket, options) =>
        socket.allMids(reading(MidsMessage, throttle(throttleMs, storeMids)), options),
      ),
  });
}

function storeMids({ mids }: v.InferOutput<typeof MidsMessage>): void {
  const prices = Object.entries(mids).map(([coin, price]) => [coin, Number(price)] as const);
  if (prices.length > 0) useHyperliquidStore.getState().setMidPrices(Object.fromEntries(prices));
}

/** Reads the market lists again for as long as the feed is stalled. Returns what stops watching. */
export function watchMids(queryClient: QueryClient): () => void {
  const timer = setInterval(() => {
    const { midPricesUpdatedAt } = useHyperliquidStore.getState();
    if (midPricesUpdatedAt > 0 && Date.now() - midPricesUpdatedAt > STALLED_AFTER_MS) {
      void queryClient.invalidateQueries({ queryKey: hyperliquidKeys.allMarkets([]) });
    }
  }, WATCH_EVERY_MS);
  return () => clearInterval(timer);
}
