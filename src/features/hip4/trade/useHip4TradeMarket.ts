import { useQueryClient } from '@tanstack/react-query';
import { useHyperliquidStore } from '@/core/hyperliquid/marketData/marketStore';
import { useSpotOrderBook } from '@/core/hyperliquid/marketData/spotQueries';
import { getHip4OutcomeCoin, type Hip4Side } from '@/core/hyperliquid/outcomes/codec';
import { hyperliquidKeys } from '@/core/hyperliquid/queryKeys';
import { useSpotRealtime } from '@/core/hyperliquid/realtime/useSpotRealtime';
import type { MaybeUser } from '@/core/hyperliquid/userState/keys';
import { getBackendHip4SideContext } from '../catalog/adaptMarketData';
import {
  backendHip4EventsQueryKey,
  backendHip4OrderbookQueryKey,
  useBackendAwareHip4Markets,
  useBackendAwareHip4Orderbook,
} from '../catalog/catalogQueries';
import type { Hip4BuyInputActionPayload } from './buyPayload';
import { getHip4UsableProbability } from './hip4Order';

/** What is known of one side of an outcome, kept live together with the owner's balances. */
export function useHip4TradeMarket(outcomeId: number, side: Hip4Side, owner: MaybeUser) {
  const queryClient = useQueryClient();
  const coin = getHip4OutcomeCoin(outcomeId, side);
  useSpotRealtime({ coin, userAddress: owner, subscribeAllSpotCtxs: false });
  const catalog = useBackendAwareHip4Markets();
  const polled = useBackendAwareHip4Orderbook({ outcomeId, side });
  const live = useSpotOrderBook(coin);
  const context = useHyperliquidStore(({ spotAssetContexts }) => spotAssetContexts[coin]);

  const event = catalog.data?.find(({ markets }) => markets.some((one) => one.outcomeId === outcomeId));
  const outcome = event?.markets.find((one) => one.outcomeId === outcomeId);
  // Either can fall silent: the socket, or the backend's view of this side.
  const books = [live.data, polled.data].filter((book) => book != null);
  const book = books.sort((one, other) => other.time - one.time).at(0);
  const livePrice = context?.markPx ?? context?.midPx;
  const spotContext =
    livePrice === undefined ? getBackendHip4SideContext(outcome, side) : { coin, markPx: livePrice };

  return {
    coin,
    event,
    outcome,
    spotContext,
    book,
    /** A book that is still on its way is not a missing one. */
    isLoading: catalog.isPending || (!book && (live.isPending || polled.isPending)),
    /** The live price of this side, and what it leaves of a dollar for the other; else those that were known before. */
    getSidePrices({ yesPrice, noPrice }: Pick<Hip4BuyInputActionPayload, 'yesPrice' | 'noPrice'>) {
      const price = getHip4UsableProbability(Number(spotContext?.markPx));
      if (price === null) return { YES: yesPrice, NO: noPrice };
      const rest = Number((1 - price).toFixed(8));
      return side === 'YES' ? { YES: price, NO: rest } : { YES: rest, NO: price };
    },
    /** For a market that has stopped: whatever still says otherwise is read again. */
    refresh(): void {
      const keys = [
        hyperliquidKeys.outcomeMeta(),
        hyperliquidKeys.spotMarkets(),
        hyperliquidKeys.spotOrderBook(coin),
        backendHip4EventsQueryKey(),
        backendHip4OrderbookQueryKey(outcomeId),
      ];
      for (const queryKey of keys) void queryClient.invalidateQueries({ queryKey });
    },
  };
}
