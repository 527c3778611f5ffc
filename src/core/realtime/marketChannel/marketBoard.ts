import * as v from 'valibot';
import { createStore } from 'zustand/vanilla';
import { isRecord, type UnknownRecord } from '@/core/records';
import { maybe } from '@/core/schemas';
import { createFrameTask } from '../frameTask';
import { bestPrice, type FeedLevel, readLevels, readSides } from './bookLevels';
import { isPolymarketWsConnected, subscribeToPolymarketWs } from './polymarketWs';

/** The books and prices of a few tokens for one screen. Values stay as they were received. */

export interface MarketOrderBook {
  bids: FeedLevel[];
  asks: FeedLevel[];
  timestamp: unknown;
  /** The same as long as the book is the same. */
  hash: unknown;
}

const Received = maybe(v.union([v.string(), v.number()]));

const PriceNews = v.object({
  bestBid: Received,
  bestAsk: Received,
  spread: Received,
  tickSize: Received,
  lastTradePrice: Received,
  lastTradeSide: maybe(v.string()),
  lastTradeSize: Received,
  lastTradeTimestamp: Received,
});
type PriceNews = v.InferOutput<typeof PriceNews>;

export interface MarketPriceData extends PriceNews {
  assetId: string;
  /** "0" for a side without offers. */
  bestBid: string | number;
  bestAsk: string | number;
}

export interface MarketEvents {
  onBookUpdate?: (book: MarketOrderBook, assetId: string) => void;
  /** Orders have changed: the last whole book is out of date. Once per frame for each token. */
  onBookChange?: (assetId: string) => void;
  /** Once per frame with changes, with the last price that changed. */
  onPriceChange?: (priceData: MarketPriceData) => void;
  onTrade?: (data: UnknownRecord) => void;
  onBestBidAsk?: (data: UnknownRecord) => void;
  onTickSizeChange?: (data: UnknownRecord) => void;
  onMarketResolved?: (data: UnknownRecord) => void;
  onNewMarket?: (data: UnknownRecord) => void;
}

export interface MarketBoard {
  isConnected: boolean;
  orderBooks: ReadonlyMap<string, MarketOrderBook>;
  priceData: ReadonlyMap<string, MarketPriceData>;
}

export const createMarketBoard = () =>
  createStore<MarketBoard>(() => ({
    isConnected: isPolymarketWsConnected(),
    orderBooks: new Map(),
    priceData: new Map(),
  }));

/** What makes a price another one for the screen. */
const COMPARED = [
  'bestBid',
  'bestAsk',
  'spread',
  'tickSize',
  'lastTradePrice',
  'lastTradeTimestamp',
] as const;

/**
 * Keeps the board up to date until the returned function is called. Books are stored as they come, prices at
 * most once per display frame. `tell` hands over the latest callbacks.
 */
export function followMarkets(
  board: ReturnType<typeof createMarketBoard>,
  assetIds: readonly string[],
  tell: (use: (events: MarketEvents) => void) => void,
): () => void {
  const followed = new Set(assetIds);
  const pending = new Map<string, MarketPriceData>();
  const changedBooks = new Set<string>();

  const publishing = createFrameTask(() => {
    for (const assetId of changedBooks) tell((events) => events.onBookChange?.(assetId));
    changedBooks.clear();
    const { priceData } = board.getState();
    const changed = [...pending.values()].filter((record) => {
      const before = priceData.get(record.assetId);
      return !before || COMPARED.some((field) => before[field] !== record[field]);
    });
    pending.clear();
    const last = changed.at(-1);
    if (!last) return;
    const entries = changed.map((record) => [record.assetId, record] as const);
    board.setState({ priceData: new Map([...priceData, ...entries]) });
    tell((events) => events.onPriceChange?.(last));
  });

  const offered = (price: unknown) => (price === '' ? '0' : price);

  /** What a message lacks stays as it was. */
  function put(assetId: string, news: { [Field in keyof PriceNews]?: unknown }): void {
    const known: MarketPriceData = {
      ...{ assetId, bestBid: '0', bestAsk: '0' },
      ...board.getState().priceData.get(assetId),
      ...pending.get(assetId),
    };
    const told = Object.entries(v.parse(PriceNews, news)).filter(([, value]) => value !== undefined);
    pending.set(assetId, Object.assign(known, Object.fromEntries(told)));
    publishing.request();
  }

  function receiveBook(assetId: string, message: UnknownRecord): void {
    const sides = readSides(message);
    if (!sides) return;
    const { timestamp, hash } = message;
    const { bids, asks } = sides;
    const book = { bids: readLevels(bids), asks: readLevels(asks), timestamp, hash };
    const { orderBooks } = board.getState();
    // Books that say no hash are not all the same book.
    const isKnown = Boolean(hash) && orderBooks.get(assetId)?.hash === hash;
    if (!isKnown) board.setState({ orderBooks: new Map([...orderBooks, [assetId, book]]) });
    put(assetId, { bestBid: bestPrice('bids', bids) ?? '0', bestAsk: bestPrice('asks', asks) ?? '0' });
    tell((events) => events.onBookUpdate?.(book, assetId));
  }

  board.setState({ isConnected: isPolymarketWsConnected() });
  const unsubscribe = subscribeToPolymarketWs(assetIds, (event, data) => {
    const assetId = String(data.asset_id ?? '');
    switch (event) {
      case 'connected':
      case 'disconnected':
        board.setState({ isConnected: event === 'connected' });
        break;
      case 'book':
        receiveBook(assetId, data);
        break;
      case 'price_change':
        for (const change of Array.isArray(data.price_changes) ? data.price_changes : []) {
          if (!isRecord(change) || !followed.has(String(change.asset_id))) continue;
          changedBooks.add(String(change.asset_id));
          put(String(change.asset_id), {
            bestBid: offered(change.best_bid),
            bestAsk: offered(change.best_ask),
          });
        }
        break;
      case 'best_bid_ask':
        changedBooks.add(assetId);
        put(assetId, {
          bestBid: offered(data.best_bid),
          bestAsk: offered(data.best_ask),
          spread: data.spread,
        });
        tell((events) => events.onBestBidAsk?.(data));
        break;
      case 'tick_size_change':
        put(assetId, { tickSize: data.new_tick_size });
        tell((events) => events.onTickSizeChange?.(data));
        break;
      case 'last_trade':
        put(assetId, {
          lastTradePrice: data.price,
          lastTradeSide: data.side,
          lastTradeSize: data.size,
          lastTradeTimestamp: data.timestamp,
        });
        tell((events) => events.onTrade?.(data));
        break;
      case 'market_resolved':
        tell((events) => events.onMarketResolved?.(data));
        break;
      case 'new_market':
        tell((events) => events.onNewMarket?.(data));
    }
  });
  return () => {
    unsubscribe();
    publishing.cancel();
    pending.clear();
  };
}
