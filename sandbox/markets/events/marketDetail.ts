/*
 * Answers what the screen of one market asks for: order book, largest holders, latest trades,
 * verdicts, and a summary of holders and trades as social evidence. Routes look the market up
 * first and then derive the answer from the world's quotes and from seeded draws, so nothing is
 * stored here. The helpers above the routes take a market that is already found, and several are
 * exported for use elsewhere. Only the resolutions route accepts unknown ids without an error.
 */
import { discoveryPaths } from '../../../src/core/backendPaths.ts';
import { backend, notFound } from '../../backend/api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { chanceAt, hashText } from '../noise.ts';
import { traderAt } from '../world/crowd.ts';
import { bookOf, isDisputed, type Trade, tradesBetween } from '../world/quotes.ts';
import { findEvent, findMarket, isTrading, opensAt, quoteOf, resolutionOf } from '../world/world.ts';
import type { WorldMarket } from '../world/worldModel.ts';
import { idOf, numberOf } from './eventLists.ts';

/**
 * Throws instead of returning undefined, so routes can use the result without a check of their
 * own.
 */
export function needMarket(sandbox: Sandbox, name: string): WorldMarket {
  const market = findMarket(sandbox, name);
  if (!market) throw notFound('This market');
  return market;
}

/** Levels as the venue writes them: decimal texts. */
export function bookSides(sandbox: Sandbox, market: WorldMarket, outcome: 0 | 1) {
  // A market that has stopped trading has an empty book, not an error.
  if (!isTrading(sandbox, market)) return { bids: [], asks: [] };
  const { bids, asks } = bookOf(market, outcome, sandbox.now());
  const written = (levels: typeof bids) =>
    levels.map(({ price, size }) => ({ price: String(price), size: String(size) }));
  return { bids: written(bids), asks: written(asks) };
}

/**
 * The book of outcome 0 appears twice: at the top level, and again as the first entry of
 * `outcomes`.
 */
export function marketOrderbook(sandbox: Sandbox, market: WorldMarket) {
  return {
    ...bookSides(sandbox, market, 0),
    outcomes: ([0, 1] as const).map((outcome) => ({
      tokenId: market.tokenIds[outcome],
      ...bookSides(sandbox, market, outcome),
    })),
    timestamp: sandbox.now(),
    tickSize: quoteOf(sandbox, market).tick,
    minOrderSize: 5,
    feeRateBps: 0,
  };
}

/** A trade as the activity lists show it. */
export function shownTrade(market: WorldMarket, trade: Trade, origin: string) {
  // The world counts milliseconds, while the list shows whole seconds. The image is a path, so it
  // needs the origin of the request in front to be loadable.
  const { wallet, displayName, pseudonym, image } = traderAt(trade.trader);
  return {
    txHash: trade.id,
    tokenId: market.tokenIds[trade.outcome],
    side: trade.side,
    outcome: market.outcomes[trade.outcome],
    outcomeIndex: trade.outcome,
    shares: trade.shares,
    price: trade.price,
    valueUsd: Number((trade.shares * trade.price).toFixed(2)),
    timestamp: Math.floor(trade.at / 1000),
    displayName,
    pseudonym,
    wallet,
    profileImage: image ? `${origin}${image}` : null,
  };
}

/**
 * Turns the order round for lists that start with the newest trade. `reverse` changes the array in
 * place, so this relies on `tradesBetween` handing out a new one for each call.
 */
export function latestTrades(sandbox: Sandbox, market: WorldMarket, limit: number): Trade[] {
  return tradesBetween(market, opensAt(market.event), sandbox.now(), limit).reverse();
}

/** The largest holders of one outcome, with what they paid and what it is worth now. */
export function holdersOf(sandbox: Sandbox, market: WorldMarket, outcome: 0 | 1) {
  // The seed holds no time. `seed`, `seed + 1` and `seed + 2` keep three draws per rank apart: who
  // holds, how much, and what was paid.
  const seed = hashText(`holders/${market.conditionId}/${outcome}`);
  const { price } = quoteOf(sandbox, market);
  const currentPrice = Number((outcome === 0 ? price : 1 - price).toFixed(4));
  return Array.from({ length: 20 }, (_, rank) => {
    const { wallet, displayName, pseudonym } = traderAt(chanceAt(seed, rank) * 1e6);
    // With a liquidity of 15000 and a draw of 0.5, rank 0 gets 15000 * 0.9 / 1.5 = 9000 shares and
    // rank 1 gets 5400. A high draw can lift a later rank above an earlier one, which is why the
    // list is sorted at the end.
    const shares = Math.round((market.event.liquidity * (0.4 + chanceAt(seed + 1, rank))) / (rank + 1.5));
    // A draw of 0.55 means bought at today's price. At a price of 0.6, a draw of 0.8 gives 0.675
    // and so a loss, a draw of 0.05 gives 0.45 and so a gain. The result stays between 0.02 and
    // 0.97.
    const avgPrice = Number(
      Math.min(Math.max(currentPrice + (chanceAt(seed + 2, rank) - 0.55) * 0.3, 0.02), 0.97).toFixed(3),
    );
    return {
      displayName,
      pseudonym,
      wallet,
      shares,
      avgPrice,
      currentPrice,
      currentValueUsd: Number((shares * currentPrice).toFixed(2)),
      totalPnlUsd: Number((shares * (currentPrice - avgPrice)).toFixed(2)),
    };
  }).sort((one, other) => other.shares - one.shares);
}

/** How far the official verdict of a market has come. */
function verdictOf(sandbox: Sandbox, market: WorldMarket) {
  const resolution = resolutionOf(sandbox, market);
  const wasDisputed = isDisputed(market.event);
  // Before a resolution the proposal follows the price; exactly 0.5 goes to outcome 0.
  const leaning = market.outcomes[quoteOf(sandbox, market).price >= 0.5 ? 0 : 1];
  const common = { conditionId: market.conditionId, question: market.question, wasDisputed };
  // Once resolved, the proposal equals the final outcome, even if the price leaned the other way.
  // `wasDisputed` still tells of an earlier dispute.
  if (resolution) {
    const finalOutcome = market.outcomes[resolution.winner];
    return { ...common, status: 'resolved', finalOutcome, proposedOutcome: finalOutcome };
  }
  return {
    ...common,
    status: wasDisputed ? 'disputed' : 'proposed',
    finalOutcome: null,
    proposedOutcome: leaning,
  };
}

/** What a market's own screen reads: book, holders, trades and verdict. */
export function marketDetail(sandbox: Sandbox): void {
  backend(sandbox, (routes) => {
    const v1 = (path: string) => `/v1${path}`;
    const path = {
      orderBook: '/markets/:id/orderbook',
      holders: '/markets/:id/holders',
      trades: '/markets/:id/trades',
    };

    routes.get(v1(path.orderBook), (c) => c.json(marketOrderbook(sandbox, needMarket(sandbox, idOf(c)))));

    routes.get(v1(path.holders), (c) => {
      const market = needMarket(sandbox, idOf(c));
      const [limit, minShares] = [numberOf(c, 'limit', 5), numberOf(c, 'minShares', 1, 1e9)];
      const sides = ([0, 1] as const).map((outcome) => ({
        outcome,
        all: holdersOf(sandbox, market, outcome),
      }));
      // `minShares` and `limit` shorten only the lists. The totals count all twenty holders of a
      // side, and a holder who is exactly even counts as winning.
      return c.json({
        outcomes: sides.map(({ outcome, all }) => ({
          tokenId: market.tokenIds[outcome],
          outcomeIndex: outcome,
          holders: all.filter(({ shares }) => shares >= minShares).slice(0, limit),
        })),
        totals: sides.map(({ outcome, all }) => ({
          tokenId: market.tokenIds[outcome],
          topValueUsd: Math.round(all.reduce((sum, { currentValueUsd }) => sum + currentValueUsd, 0)),
          losingCount: all.filter(({ totalPnlUsd }) => totalPnlUsd < 0).length,
          winningCount: all.filter(({ totalPnlUsd }) => totalPnlUsd >= 0).length,
        })),
      });
    });

    routes.get(v1(path.trades), (c) => {
      const market = needMarket(sandbox, idOf(c));
      const { origin } = new URL(c.req.url);
      const trades = latestTrades(sandbox, market, numberOf(c, 'limit', 50));
      return c.json({ items: trades.map((trade) => shownTrade(market, trade, origin)) });
    });

    routes.get(v1(discoveryPaths.resolutions), (c) => {
      const eventId = c.req.query('eventId');
      // Splitting an empty text yields one empty entry, which `filter(Boolean)` removes. At most
      // twenty ids are looked up.
      const conditionIds = (c.req.query('conditionIds') ?? '').split(',').filter(Boolean).slice(0, 20);
      // An `eventId` takes precedence over `conditionIds`. Unknown events and markets are left
      // out, so the answer can be an empty list.
      const markets = eventId
        ? (findEvent(sandbox, eventId)?.markets ?? [])
        : conditionIds.map((id) => findMarket(sandbox, id)).filter((market) => market !== undefined);
      // Markets that still trade have no verdict yet and do not appear.
      const decided = markets.filter((market) => !isTrading(sandbox, market));
      return c.json({ items: decided.map((market) => verdictOf(sandbox, market)) });
    });

    routes.get(v1('/predictions/polymarket/markets/:id/social-evidence'), (c) => {
      const market = needMarket(sandbox, idOf(c));
      const { origin } = new URL(c.req.url);
      const perOutcome = numberOf(c, 'holdersPerOutcome', 5);
      return c.json({
        marketId: market.id,
        conditionId: market.conditionId,
        outcomes: ([0, 1] as const).map((outcome) => ({
          tokenId: market.tokenIds[outcome],
          outcomeIndex: outcome,
          label: market.outcomes[outcome],
          holders: holdersOf(sandbox, market, outcome).slice(0, perOutcome),
        })),
        recentTrades: latestTrades(sandbox, market, numberOf(c, 'recentTrades', 10)).map((trade) =>
          shownTrade(market, trade, origin),
        ),
        posts: [],
      });
    });
  });
}
