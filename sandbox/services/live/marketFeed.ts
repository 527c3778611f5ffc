/*
 * Tells one connection about the books, trades and verdicts of the tokens it follows. Books are
 * polled: a tick compares the time of a book's last change with the one already told, and sends
 * best prices if it is newer. Trades, resolutions and new markets are pushed through a single
 * world subscription, held while at least one token is followed. The subscribe handlers fill the
 * collections that both paths read, and isConnected, refreshed on each tick, holds back both.
 */
import { digest, type Json, textsOf } from '../../api.ts';
import { addLever, field } from '../../levers.ts';
import type { Sandbox } from '../../sandbox.ts';
import { bookShapeOf } from '../../world/markets/bookShapes.ts';
import type { WorldMarket } from '../../world/markets/catalogue/worldModel.ts';
import { bookSides } from '../../world/markets/marketViews.ts';
import type { Resolution, Trade } from '../../world/markets/quotes.ts';
import { breakVenueFeed, isVenueFeedConnected } from '../../world/markets/venueFeed.ts';
import {
  bookChangedAt,
  findToken,
  type MarketChange,
  quoteOf,
  subscribeToMarkets,
  type TokenPlace,
} from '../../world/markets/world.ts';
import type { LiveFamily } from './liveFamily.ts';

/** What a book was when it was last told of. */
interface ToldBook {
  changedAt: number;
  /**
   * The best prices as JSON text, so two states can be compared with ===.
   */
  top: string;
}

/**
 * The venue's market feed: each followed outcome's book once, then what its best prices are whenever an order changes;
 * besides them trades and verdicts. While the venue is out of the backend's reach, nothing.
 */
export const marketFeed: LiveFamily = (sandbox, { send, onTick, onClose }) => {
  /** The followed tokens; a book that waits for the venue has not been told yet. */
  const books = new Map<string, ToldBook | undefined>();
  const trades = new Set<string>();
  // The tick size last seen, kept by market because its outcomes share it.
  const ticks = new Map<WorldMarket, number>();
  let unsubscribe: (() => void) | undefined;
  let isConnected = isVenueFeedConnected(sandbox);

  const tell = (type: string, data: Json) => send({ type: `POLYMARKET_${type}`, data });

  /** The best prices of an outcome; empty where nobody buys or sells. */
  function topOf({ market, outcome }: TokenPlace): { best_bid: string; best_ask: string } {
    const { bids, asks } = bookSides(sandbox, market, outcome);
    return { best_bid: bids[0]?.price ?? '', best_ask: asks[0]?.price ?? '' };
  }

  // Records the book as told and sends it whole. Later ticks measure changes against this record,
  // so it must carry the same change time as the message.
  function tellBook(tokenId: string, place: TokenPlace): void {
    const { market, outcome } = place;
    const sides = bookSides(sandbox, market, outcome);
    const changedAt = bookChangedAt(sandbox, market);
    books.set(tokenId, { changedAt, top: JSON.stringify(topOf(place)) });
    const hash = digest('book', tokenId, sides).slice(0, 40);
    const timestamp = String(changedAt);
    tell('BOOK', { asset_id: tokenId, market: market.conditionId, ...sides, hash, timestamp });
  }

  /** Whoever wants the sizes behind the best prices has to read the book anew. */
  function tellChanges(market: WorldMarket, tokenIds: readonly string[]): void {
    const changedAt = bookChangedAt(sandbox, market);
    const timestamp = String(changedAt);
    const changes = tokenIds.flatMap((asset_id) => {
      const place = findToken(sandbox, asset_id);
      const before = books.get(asset_id);
      // Skips tokens that are unknown, still wait for their first book, or were already told of
      // this change; an equal time counts as told.
      if (!place || !before || before.changedAt >= changedAt) return [];
      const top = topOf(place);
      // Replaces the record at once, while `before` still holds the old one for the comparison of
      // best prices.
      books.set(asset_id, { changedAt, top: JSON.stringify(top) });
      return [{ change: { asset_id, ...top }, isNewTop: before.top !== JSON.stringify(top) }];
    });
    if (changes.length === 0) return;
    const price_changes = changes.map(({ change }) => change);
    tell('PRICE_CHANGE', { market: market.conditionId, price_changes, timestamp });
    const { tick } = quoteOf(sandbox, market);
    // Read before it is overwritten and outside the loop, so each changed token of the market is
    // compared with the same old tick size.
    const tickBefore = ticks.get(market);
    ticks.set(market, tick);
    for (const { change, isNewTop } of changes) {
      // A missing ask counts as 1 and a missing bid as 0, since Number('') is 0. A bid of 0.42
      // without an ask gives 0.58; toFixed removes the floating-point remainder.
      const spread = String(Number((Number(change.best_ask || 1) - Number(change.best_bid)).toFixed(4)));
      // A change deeper in the book still sends PRICE_CHANGE, but leaves the best prices as they
      // were and sends nothing here.
      if (isNewTop) tell('BEST_BID_ASK', { ...change, spread, timestamp });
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

  // Goes to connections that follow a book of this market; following its trades alone is not
  // enough. A split verdict carries no winning fields.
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
    // What happens during an outage is dropped, not queued. isConnected is as old as the last
    // tick.
    if (market.event.platform !== 'polymarket' || !isConnected) return;
    if (change.kind === 'trade') tellTrade(market, change.trade);
    if (change.kind === 'resolved') tellVerdict(market, change.resolution, at);
    // Not matched against the followed tokens: any connection with a running subscription hears of
    // each market that opens on this platform.
    if (change.kind === 'opened') {
      const { conditionId, question, slug, tokenIds, outcomes } = market;
      tell('NEW_MARKET', { market: conditionId, question, slug, assets_ids: tokenIds, outcomes });
    }
  }

  function syncSubscription(): void {
    const isFollowing = books.size + trades.size > 0;
    // ??= calls subscribeToMarkets only if no subscription is held, so following more tokens does
    // not deliver events twice. Call this after each change to books or trades.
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
      return place?.market.event.platform === 'polymarket' ? [{ tokenId, place }] : [];
    });

  const tellStatus = () => send({ type: 'POLYMARKET_MARKET_STATUS', connected: isConnected });

  onTick(() => {
    // The earlier value is needed twice: to report a switch of status just once, and to choose
    // whole books on the tick that reconnects.
    const wasConnected = isConnected;
    isConnected = isVenueFeedConnected(sandbox);
    if (isConnected !== wasConnected && books.size > 0) tellStatus();
    if (!isConnected) return;
    // Grouped by market, so that several followed outcomes of one market share a single
    // PRICE_CHANGE.
    const followed = new Map<WorldMarket, string[]>();
    for (const [tokenId, told] of books) {
      const place = findToken(sandbox, tokenId);
      if (!place) continue;
      // Every new connection begins with the books.
      if (!told || !wasConnected) tellBook(tokenId, place);
      else followed.set(place.market, [...(followed.get(place.market) ?? []), tokenId]);
    }
    for (const [market, tokenIds] of followed) tellChanges(market, tokenIds);
  });
  // Wrapped in a function because `unsubscribe` changes over time and must be read at the moment
  // of closing.
  onClose(() => unsubscribe?.());

  return {
    SUBSCRIBE_POLYMARKET_ORDERBOOK(message) {
      tellStatus();
      for (const { tokenId, place } of known(message)) {
        if (books.has(tokenId)) continue;
        // During an outage the entry stays undefined, which makes the first connected tick tell
        // the whole book.
        books.set(tokenId, undefined);
        // Gives the first tellChanges a tick size to compare with.
        ticks.set(place.market, quoteOf(sandbox, place.market).tick);
        if (isConnected) tellBook(tokenId, place);
      }
      syncSubscription();
    },
    SUBSCRIBE_POLYMARKET_TRADES(message) {
      for (const { tokenId } of known(message)) trades.add(tokenId);
      syncSubscription();
    },
    UNSUBSCRIBE_POLYMARKET_ORDERBOOK(message) {
      // The ids are not looked up, since deleting one that is not followed does nothing.
      for (const tokenId of textsOf(message.tokenIds)) books.delete(tokenId);
      syncSubscription();
    },
    UNSUBSCRIBE_POLYMARKET_TRADES(message) {
      for (const tokenId of textsOf(message.tokenIds)) trades.delete(tokenId);
      syncSubscription();
    },
  };
};

export function marketFeedLevers(sandbox: Sandbox): void {
  addLever(sandbox, {
    path: '/venue-feed/break',
    name: 'Break the venue’s feed',
    about:
      'The backend loses its connection to the venue for a while. Apps stay connected, and hear no prices.',
    fields: { seconds: field.number('Seconds', { example: '40' }) },
    run({ seconds }) {
      // The lever takes seconds and the feed milliseconds: 40 becomes 40,000.
      breakVenueFeed(sandbox, seconds * 1000);
      return { message: `The venue’s feed is gone for ${seconds} s.` };
    },
  });
}
