import { digest, type Json, textsOf } from '../../api.ts';
import { bookShapeOf, bookTime } from '../../world/markets/bookShapes.ts';
import type { WorldMarket } from '../../world/markets/catalogue/worldModel.ts';
import { bookSides } from '../../world/markets/marketViews.ts';
import type { Quote, Resolution, Trade } from '../../world/markets/quotes.ts';
import { findToken, type MarketChange, quoteOf, subscribeToMarkets } from '../../world/markets/world.ts';
import type { LiveFamily } from './liveFamily.ts';

/** How often a followed book is looked at; a large part of its levels has changed by then. */
const BOOK_PERIOD_MS = 2500;

/** The venue's market feed: books, prices, trades and verdicts of outcome tokens. */
export const marketFeed: LiveFamily = (sandbox, { send, onTick, onClose }) => {
  /** The followed tokens, with what was last told of their books. */
  const books = new Map<string, string | undefined>();
  const trades = new Set<string>();
  const ticks = new Map<WorldMarket, number>();
  let unsubscribe: (() => void) | undefined;
  let booksDueAt = 0;

  const tell = (type: string, data: Json) => send({ type: `POLYMARKET_${type}`, data });

  function tellBook(tokenId: string): void {
    const place = findToken(sandbox, tokenId);
    if (!place) return;
    const sides = bookSides(sandbox, place.market, place.outcome);
    const hash = digest('book', tokenId, sides).slice(0, 40);
    if (books.get(tokenId) === hash) return;
    books.set(tokenId, hash);
    const { conditionId: market } = place.market;
    const timestamp = String(bookTime(place.market, sandbox.now()));
    tell('BOOK', { asset_id: tokenId, market, ...sides, hash, timestamp });
  }

  /** The top of the book as each side sees it: what one outcome bids, the other asks. */
  function tellPrice(market: WorldMarket, { bid, ask, tick }: Quote, at: number): void {
    const followed = market.tokenIds.filter((tokenId) => books.has(tokenId));
    if (followed.length === 0) return;
    // The top of a shaped book is not the market's quote.
    if (bid === null || ask === null || bookShapeOf(market)) {
      for (const tokenId of followed) tellBook(tokenId);
      return;
    }
    const timestamp = String(at);
    const written = (price: number) => String(Number(price.toFixed(4)));
    const changes = followed.map((asset_id) =>
      asset_id === market.tokenIds[0]
        ? { asset_id, best_bid: written(bid), best_ask: written(ask) }
        : { asset_id, best_bid: written(1 - ask), best_ask: written(1 - bid) },
    );
    tell('PRICE_CHANGE', { market: market.conditionId, price_changes: changes, timestamp });
    const tickBefore = ticks.get(market);
    ticks.set(market, tick);
    for (const change of changes) {
      tell('BEST_BID_ASK', { ...change, spread: written(ask - bid), timestamp });
      if (tickBefore === undefined || tickBefore === tick) continue;
      const sizes = { old_tick_size: String(tickBefore), new_tick_size: String(tick) };
      tell('TICK_SIZE_CHANGE', { asset_id: change.asset_id, ...sizes, timestamp });
    }
  }

  function tellTrade(market: WorldMarket, trade: Trade): void {
    const asset_id = market.tokenIds[trade.outcome];
    if (!trades.has(asset_id) || bookShapeOf(market)?.shape === 'silent') return;
    tell('LAST_TRADE', {
      asset_id,
      market: market.conditionId,
      price: String(trade.price),
      side: trade.side,
      size: String(trade.shares),
      // This one message of the venue counts in seconds.
      timestamp: Math.floor(trade.at / 1000),
    });
  }

  function tellVerdict(market: WorldMarket, { winner, isSplit }: Resolution, at: number): void {
    if (!market.tokenIds.some((tokenId) => books.has(tokenId))) return;
    tell('MARKET_RESOLVED', {
      market: market.conditionId,
      assets_ids: market.tokenIds,
      ...(!isSplit && {
        winning_asset_id: market.tokenIds[winner],
        winning_outcome: market.outcomes[winner],
      }),
      timestamp: String(at),
    });
  }

  function onMarketChange(change: MarketChange): void {
    const { market, at } = change;
    if (market.event.platform !== 'polymarket') return;
    if (change.kind === 'price') tellPrice(market, change.quote, at);
    if (change.kind === 'trade') tellTrade(market, change.trade);
    if (change.kind === 'resolved') tellVerdict(market, change.resolution, at);
    if (change.kind === 'opened') {
      const { conditionId, question, slug, tokenIds, outcomes } = market;
      tell('NEW_MARKET', { market: conditionId, question, slug, assets_ids: tokenIds, outcomes });
    }
  }

  function syncSubscription(): void {
    const isFollowing = books.size + trades.size > 0;
    if (isFollowing) unsubscribe ??= subscribeToMarkets(sandbox, onMarketChange);
    else {
      unsubscribe?.();
      unsubscribe = undefined;
    }
  }

  /** The ones that this venue trades. */
  const known = (message: Json) =>
    textsOf(message.tokenIds).flatMap((tokenId) => {
      const place = findToken(sandbox, tokenId);
      return place?.market.event.platform === 'polymarket' ? [{ tokenId, market: place.market }] : [];
    });

  onTick(() => {
    if (sandbox.now() < booksDueAt) return;
    booksDueAt = sandbox.now() + BOOK_PERIOD_MS;
    for (const tokenId of books.keys()) tellBook(tokenId);
  });
  onClose(() => unsubscribe?.());

  return {
    SUBSCRIBE_POLYMARKET_ORDERBOOK(message) {
      send({ type: 'POLYMARKET_MARKET_STATUS', connected: true });
      for (const { tokenId, market } of known(message)) {
        if (books.has(tokenId)) continue;
        books.set(tokenId, undefined);
        ticks.set(market, quoteOf(sandbox, market).tick);
        tellBook(tokenId);
      }
      syncSubscription();
    },
    SUBSCRIBE_POLYMARKET_TRADES(message) {
      for (const { tokenId } of known(message)) trades.add(tokenId);
      syncSubscription();
    },
    UNSUBSCRIBE_POLYMARKET_ORDERBOOK(message) {
      for (const tokenId of textsOf(message.tokenIds)) books.delete(tokenId);
      syncSubscription();
    },
    UNSUBSCRIBE_POLYMARKET_TRADES(message) {
      for (const tokenId of textsOf(message.tokenIds)) trades.delete(tokenId);
      syncSubscription();
    },
  };
};
