import type { QueryClient } from '@tanstack/react-query';
import {
  createPredictionAccountReconciler,
  type PredictionAccountReconciler,
} from '@/core/markets/account/accountReconciler';
import { PREDICTION_POSITIONS_QUERY_KEY } from '@/core/positions/fetchPredictionPositions';
import type { PolymarketPositionRecord } from '@/core/positions/positionRecords';
import { createFrameTask } from '@/core/realtime/frameTask';
import { useLiveOddsStore } from '@/core/realtime/liveOdds/liveOddsStore';
import { readTops } from '@/core/realtime/marketChannel/bookLevels';
import { subscribeToPolymarketWs } from '@/core/realtime/marketChannel/polymarketWs';
import { readList, type UnknownRecord } from '@/core/records';
import { type PositionPriceEntry, retainPositionPrices, usePositionsPriceStore } from './positionPrices';

type Patch = Partial<PositionPriceEntry>;

/** With so many, some price is always another, and each changes the total. Nobody reads more than one total in a second. */
const MANY_TOKENS = 100;
const PAUSE_MS = 1000;

const written = (value: unknown) => (value == null ? undefined : String(value));

/**
 * Brings the tokens' prices into the store, at most once per display frame and less often those of many, until the returned
 * function is called.
 */
export function followPositionPrices(tokenIds: readonly string[], cache: QueryClient): () => void {
  const { updatePrices, silence } = usePositionsPriceStore.getState();
  const followed = new Set(tokenIds);
  const pending = new Map<string, Patch>();
  const accounts = createPredictionAccountReconciler(cache);

  const pause = followed.size > MANY_TOKENS ? PAUSE_MS : 0;
  const publishing = createFrameTask(() => {
    updatePrices(pending);
    pending.clear();
  }, pause);

  /** What a message leaves out stays as it was. */
  function put(assetId: unknown, patch: Patch): void {
    const tokenId = String(assetId);
    if (!followed.has(tokenId)) return;
    const known = Object.entries(patch).filter(([, value]) => value !== undefined);
    pending.set(tokenId, { ...pending.get(tokenId), ...Object.fromEntries(known) });
    publishing.request();
  }

  /** Empty where nobody offers. */
  const offered = (price: string | number | null | undefined) => (price === null ? '' : written(price));

  function settle({ assets_ids, winning_asset_id }: UnknownRecord): void {
    const outcomes = readList(assets_ids).map(String);
    const winner = String(winning_asset_id);
    if (!outcomes.includes(winner)) return;
    const prices = new Map(outcomes.map((tokenId) => [tokenId, tokenId === winner ? 1 : 0]));
    for (const [tokenId, resolvedPrice] of prices) put(tokenId, { resolvedPrice });
    settleSnapshots(cache, accounts, prices);
  }

  const release = retainPositionPrices(tokenIds);
  // A token that is followed already sends no new book, and its next change can be long in coming.
  const odds = useLiveOddsStore.getState();
  for (const tokenId of odds.liveTokens) {
    const { bestBid, bestAsk, lastTradePrice } = odds.prices.get(tokenId) ?? {};
    put(tokenId, {
      bestBid: written(bestBid),
      bestAsk: written(bestAsk),
      lastTradePrice: written(lastTradePrice),
    });
  }
  const unsubscribe = subscribeToPolymarketWs(tokenIds, (event, data) => {
    switch (event) {
      case 'disconnected':
      case 'error':
        pending.clear();
        silence(followed);
        break;
      case 'market_resolved':
        settle(data);
        break;
      case 'book':
      case 'price_change':
      case 'best_bid_ask':
        for (const { tokenId, bestBid, bestAsk } of readTops(event, data)) {
          put(tokenId, { bestBid: offered(bestBid), bestAsk: offered(bestAsk) });
        }
        break;
      case 'last_trade':
        put(data.asset_id, {
          lastTradePrice: written(data.price),
          lastTradeSide: written(data.side),
          lastTradeSize: written(data.size),
        });
    }
  });
  return () => {
    unsubscribe();
    release();
    accounts.dispose();
    publishing.cancel();
    pending.clear();
  };
}

/** Gives the positions of a decided market their last price in every account's snapshot, and reads those accounts again. */
function settleSnapshots(
  cache: QueryClient,
  accounts: PredictionAccountReconciler,
  prices: ReadonlyMap<string, number>,
): void {
  for (const { queryKey, state } of cache.getQueryCache().findAll({
    queryKey: [PREDICTION_POSITIONS_QUERY_KEY],
  })) {
    const records = readList(state.data) as PolymarketPositionRecord[];
    if (!records.some(({ tokenId }) => tokenId && prices.has(tokenId))) continue;
    cache.setQueryData(
      queryKey,
      records.map((record) => settleRecord(record, prices)),
    );
    const address = queryKey.at(-1);
    if (typeof address === 'string') accounts.refresh(address);
  }
  void cache.invalidateQueries({ queryKey: ['unified-event'] });
  void cache.invalidateQueries({ queryKey: ['prediction-combos', 'positions'] });
}

/** Whether it can be redeemed already is for the backend to say. */
function settleRecord(
  record: PolymarketPositionRecord,
  prices: ReadonlyMap<string, number>,
): PolymarketPositionRecord {
  const currentPrice = prices.get(record.tokenId ?? '');
  if (currentPrice === undefined) return record;
  const { size, value } = record;
  return { ...record, closed: true, currentPrice, value: size === undefined ? value : size * currentPrice };
}
