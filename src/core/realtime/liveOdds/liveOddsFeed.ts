import { readText, type UnknownRecord } from '@/core/records';
import { serverNow } from '@/core/serverClock';
import { getTimestamp } from '../feedTime';
import { createFrameTask } from '../frameTask';
import { readTops } from '../marketChannel/bookLevels';
import { Followers } from '../marketChannel/Followers';
import {
  isPolymarketWsConnected,
  type PolymarketWsEvent,
  subscribeToPolymarketWs,
} from '../marketChannel/polymarketWs';
import { LIVE_ODDS_MAX_AGE_MS, type PricePatch } from './liveOdds';
import { useLiveOddsStore } from './liveOddsStore';

/**
 * Brings the market feed into the store. All screens share one buffer, so that the store changes at most once
 * per display frame however many of them follow prices.
 */

const followers = new Followers<object>();
const pending = new Map<string, PricePatch>();

function applyPending(): void {
  if (pending.size === 0) return;
  const patches = new Map(pending);
  pending.clear();
  useLiveOddsStore.getState().updatePrices(patches);
}
const applying = createFrameTask(applyPending);

function put(patch: PricePatch): void {
  const known = Object.entries(patch).filter(([, value]) => value !== undefined);
  pending.set(patch.tokenId, Object.assign(pending.get(patch.tokenId) ?? patch, Object.fromEntries(known)));
  applying.request();
}

let lastLossAt = 0;
let isWakingLater = false;

/** Prices that the feed no longer vouches for grow too old in silence: readers have to look again by then. */
function notifyReadersWhenStale(): void {
  lastLossAt = Date.now();
  if (isWakingLater) return;
  isWakingLater = true;
  setTimeout(notifyReaders, LIVE_ODDS_MAX_AGE_MS + 1);
}

function notifyReaders(): void {
  useLiveOddsStore.setState({});
  const stillYoungFor = lastLossAt + LIVE_ODDS_MAX_AGE_MS - Date.now();
  isWakingLater = stillYoungFor >= 0;
  if (isWakingLater) setTimeout(notifyReaders, stillYoungFor + 1);
}

function setConnected(isConnected: boolean): void {
  // What came before the connection was lost belongs to it.
  applyPending();
  const store = useLiveOddsStore.getState();
  if (store.isConnected && !isConnected) notifyReadersWhenStale();
  store.setConnected(isConnected);
}

/** Keeps the prices of these tokens live until the returned function is called. */
export function followLiveOdds(tokenIds: readonly string[]): () => void {
  const follower = {};
  const followed = new Set(tokenIds);
  followers.add(follower, tokenIds);
  setConnected(isPolymarketWsConnected());
  const unsubscribe = subscribeToPolymarketWs(tokenIds, (event, data) => {
    for (const patch of readPatches(event, data)) if (followed.has(patch.tokenId)) put(patch);
    if (event === 'connected') setConnected(true);
    if (event === 'disconnected' || event === 'error') setConnected(false);
    if (event === 'market_resolved') resolve(data);
  });
  return () => {
    unsubscribe();
    const released = followers.remove(follower, tokenIds);
    for (const tokenId of released) pending.delete(tokenId);
    if (pending.size === 0) applying.cancel();
    if (released.length === 0) return;
    notifyReadersWhenStale();
    useLiveOddsStore.getState().endLive(released);
  };
}

function readPatches(event: PolymarketWsEvent, data: UnknownRecord): PricePatch[] {
  const tokenId = String(data.asset_id ?? '');
  // An update from the future, as a phone whose clock is slow sees it, would stay fresh for too long.
  const updatedAt = () => Math.min(getTimestamp(data.timestamp), serverNow());
  switch (event) {
    case 'book':
    case 'price_change':
    case 'best_bid_ask': {
      const at = updatedAt();
      return readTops(event, data).map((top) => ({ ...top, updatedAt: at }));
    }
    case 'last_trade': {
      const { price: lastTradePrice, side: lastTradeSide, size: lastTradeSize } = data;
      return [{ tokenId, lastTradePrice, lastTradeSide, lastTradeSize, updatedAt: updatedAt() }];
    }
    case 'tick_size_change':
      return [{ tokenId, tickSize: data.new_tick_size, updatedAt: updatedAt() }];
    default:
      return [];
  }
}

/** A verdict does not wait for the next frame. */
function resolve({ market, assets_ids, winning_asset_id, winning_outcome, timestamp }: UnknownRecord): void {
  const winningAssetId = readText(winning_asset_id);
  // Without a winner every outcome would read as lost.
  if (!winningAssetId || !Array.isArray(assets_ids)) return;
  useLiveOddsStore.getState().resolveMarket({
    market: String(market ?? ''),
    assetIds: assets_ids.map(String),
    winningAssetId,
    winningOutcome: String(winning_outcome ?? ''),
    updatedAt: getTimestamp(timestamp),
  });
}
