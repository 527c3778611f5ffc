import { createFrameTask } from '@/core/realtime/frameTask';
import { readTops, type TopOfBook } from '@/core/realtime/marketChannel/bookLevels';
import {
  cleanTokenIds,
  getHeardTop,
  isPolymarketWsConnected,
  type PolymarketWsEvent,
  subscribeToPolymarketWs,
} from '@/core/realtime/marketChannel/polymarketWs';
import { useSubscription } from '@/core/realtime/useSubscription';
import { parseNumeric, readText, type UnknownRecord } from '@/core/records';
import { retainSportsPrices, useSportsMarketPriceConnected, useSportsMarketPriceStore } from './sportsPrices';

/** A price of the feed; one outside of 0 to 1 is none. */
function readPrice(value: unknown): number | undefined {
  const price = parseNumeric(value);
  return price !== undefined && price >= 0 && price <= 1 ? price : undefined;
}

/** Brings the prices of these tokens into the store until the returned function is called. */
function followSportsPrices(tokenIds: readonly string[]): () => void {
  const store = useSportsMarketPriceStore.getState;
  const watched = new Set(tokenIds);
  const prices = new Map<string, number | null>();
  const midpoints = new Map<string, number | null>();

  function write() {
    if (prices.size === 0) return;
    store().batchUpdatePrices(Object.fromEntries(prices));
    store().batchUpdateMidpoints(Object.fromEntries(midpoints));
    prices.clear();
    midpoints.clear();
  }
  const writing = createFrameTask(write);
  function drop() {
    writing.cancel();
    prices.clear();
    midpoints.clear();
  }

  function put({ tokenId, bestBid, bestAsk }: TopOfBook): void {
    if (!watched.has(tokenId)) return;
    const [bid, ask = null] = [readPrice(bestBid), readPrice(bestAsk)];
    prices.set(tokenId, ask);
    midpoints.set(tokenId, bid !== undefined && ask !== null && bid <= ask ? (bid + ask) / 2 : null);
    writing.request();
  }

  function receive(event: PolymarketWsEvent, data: UnknownRecord): void {
    switch (event) {
      case 'connected':
        store().setConnected(true);
        return;
      case 'disconnected':
        drop();
        store().setConnected(false);
        return;
      case 'last_trade': {
        const { asset_id, size, side, price, timestamp } = data;
        if (watched.has(String(asset_id)) && readPrice(price) !== undefined) {
          store().recordTrade(String(asset_id), { size, side, price, timestamp });
        }
        return;
      }
      case 'book':
      case 'price_change':
      case 'best_bid_ask':
        // A message can leave out one of the two prices.
        for (const top of readTops(event, data)) put(getHeardTop(top.tokenId) ?? top);
        return;
      case 'market_resolved':
        resolve(data);
    }
  }

  function resolve({ assets_ids, winning_asset_id }: UnknownRecord): void {
    const decided = Array.isArray(assets_ids) ? assets_ids.map(String) : [];
    const winner = readText(winning_asset_id);
    // Without a winner every outcome would read as lost.
    if (!winner || !decided.includes(winner)) return;
    const verdicts = decided
      .filter((id) => watched.has(id))
      .map((id) => [id, id === winner ? 1 : 0] as const);
    store().resolveTokens(Object.fromEntries(verdicts));
  }

  const release = retainSportsPrices(tokenIds);
  store().setConnected(isPolymarketWsConnected());
  const unsubscribe = subscribeToPolymarketWs(tokenIds, receive);
  return () => {
    unsubscribe();
    writing.cancel();
    // Whoever else holds a token has it from here: a follower that has just begun has not heard this price.
    write();
    release();
  };
}

const follow = (list: string) => followSportsPrices(list.split(','));

/** Keeps these tokens' prices live while the calling screen shows them. */
export function useSportsMarketPricesWS({
  tokenIds,
  enabled = true,
}: {
  tokenIds: readonly string[];
  enabled?: boolean;
}): { isConnected: boolean } {
  useSubscription(enabled ? cleanTokenIds(tokenIds).sort().join(',') : '', follow);
  return { isConnected: useSportsMarketPriceConnected() };
}
