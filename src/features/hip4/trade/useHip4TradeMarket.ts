import { useQueryClient } from '@tanstack/react-query';
import { getBackendHip4SideContext } from '@/core/hyperliquid/catalog/adaptMarketData';
import {
  backendHip4EventsQueryKey,
  backendHip4OrderbookQueryKey,
  useBackendAwareHip4Markets,
  useBackendAwareHip4Orderbook,
} from '@/core/hyperliquid/catalog/catalogQueries';
import { isContextNewer, useHyperliquidStore } from '@/core/hyperliquid/marketData/marketStore';
import { useSpotOrderBook } from '@/core/hyperliquid/marketData/spotQueries';
import { getHip4OutcomeCoin, type Hip4Side } from '@/core/hyperliquid/outcomes/codec';
import { hyperliquidKeys } from '@/core/hyperliquid/queryKeys';
import { useSpotRealtime } from '@/core/hyperliquid/realtime/useSpotRealtime';
import type { MaybeUser } from '@/core/hyperliquid/userState/keys';
import { useServerLead } from '@/core/serverClock';
import type { Hip4BuyInputActionPayload } from '@/features/trade/hip4Buy';
import { useSettlementCheck } from '../useSettlementCheck';
import { getHip4UsableProbability } from './hip4Order';

/** The market may settle meanwhile. */
const CATALOG_REFRESH_MS = 60_000;

/** What is known of one side of an outcome, kept live together with the owner's balances. */
export function useHip4TradeMarket(outcomeId: number, side: Hip4Side, owner: MaybeUser) {
  const queryClient = useQueryClient();
  const coin = getHip4OutcomeCoin(outcomeId, side);
  useSpotRealtime({ coin, userAddress: owner, subscribeAllSpotCtxs: false });
  const catalog = useBackendAwareHip4Markets({ refetchInterval: CATALOG_REFRESH_MS });
  const polled = useBackendAwareHip4Orderbook({ outcomeId, side });
  const live = useSpotOrderBook(coin);
  const context = useHyperliquidStore(({ spotAssetContexts }) => spotAssetContexts[coin]);
  const isContextNew = useHyperliquidStore((state) => isContextNewer(state, coin, catalog.dataUpdatedAt));
  const lead = useServerLead();

  const event = catalog.data?.find(({ markets }) => markets.some((one) => one.outcomeId === outcomeId));
  const outcome = event?.markets.find((one) => one.outcomeId === outcomeId);
  // Either can fall silent: the socket, or the backend's view of this side. A book without a time is as old as its answer.
  const timeOf = ({ data, dataUpdatedAt }: typeof live | typeof polled) => data?.time || dataUpdatedAt + lead;
  const isPolledNewer = polled.data && (!live.data || timeOf(polled) > timeOf(live));
  const book = (isPolledNewer ? polled.data : live.data) ?? undefined;
  const livePrice = context?.markPx ?? context?.midPx;
  const liveContext = livePrice === undefined ? null : { coin, markPx: livePrice };
  const isPriceGone = livePrice !== undefined && getHip4UsableProbability(livePrice) === null;
  useSettlementCheck(isPriceGone || book?.levels.every(({ length }) => length === 0) === true);
  const listedContext = getBackendHip4SideContext(outcome, side);
  const spotContext = isContextNew ? (liveContext ?? listedContext) : (listedContext ?? liveContext);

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
