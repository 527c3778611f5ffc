import { notFound } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { withGaps } from '../gaps.ts';
import { hasHabit } from '../money/habits.ts';
import { chanceAt, hashText } from '../noise.ts';
import { isVersion2, type WorldMarket } from './catalogue/worldModel.ts';
import { traderAt } from './crowd.ts';
import { bookOf, MIN_ORDER_SHARES, type Trade, tradesBetween } from './quotes.ts';
import { eventImage } from './unified.ts';
import { bookChangedAt, findMarket, isTrading, opensAt, quoteOf } from './world.ts';

export function needMarket(sandbox: Sandbox, name: string): WorldMarket {
  const market = findMarket(sandbox, name);
  if (!market) throw notFound('This market');
  return market;
}

/** Levels as the venue writes them: decimal texts. */
export function bookSides(sandbox: Sandbox, market: WorldMarket, outcome: 0 | 1) {
  if (!isTrading(sandbox, market)) return { bids: [], asks: [] };
  const { bids, asks } = bookOf(market, outcome, sandbox.now());
  const written = (levels: typeof bids) =>
    levels.map(({ price, size }) => ({ price: String(price), size: String(size) }));
  return { bids: written(bids), asks: written(asks) };
}

/** The ids of a market's shares, as its record lists them. Those of version 2 have a name of their own, and may lack the usual one. */
export function listedShares(market: WorldMarket): { clobTokenIds: readonly string[] } {
  const { tokenIds: clobTokenIds, conditionId } = market;
  if (!isVersion2(market)) return { clobTokenIds };
  const record = { clobTokenIds, positionIds: clobTokenIds };
  return withGaps(record, conditionId, { clobTokenIds: undefined });
}

export function marketOrderbook(sandbox: Sandbox, market: WorldMarket) {
  const book = {
    ...bookSides(sandbox, market, 0),
    outcomes: ([0, 1] as const).map((outcome) => ({
      tokenId: market.tokenIds[outcome],
      ...bookSides(sandbox, market, outcome),
    })),
    timestamp: bookChangedAt(sandbox, market),
    tickSize: quoteOf(sandbox, market).tick,
    minOrderSize: MIN_ORDER_SHARES,
    // A fee that is taken of orders is in no book.
    feeRateBps: hasHabit(sandbox, 'takes-a-fee-of-orders', market.conditionId) ? undefined : 0,
  };
  const optional = { timestamp: undefined, minOrderSize: undefined, feeRateBps: undefined };
  return withGaps(book, market.conditionId, optional);
}

/** A trade as the activity lists show it. */
export function shownTrade(market: WorldMarket, trade: Trade, origin: string) {
  const { wallet, displayName, pseudonym, image } = traderAt(trade.trader);
  const shown = {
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
  return withGaps(shown, trade.id, { outcome: undefined, outcomeIndex: undefined, valueUsd: undefined });
}

export function latestTrades(sandbox: Sandbox, market: WorldMarket, limit: number): Trade[] {
  return tradesBetween(market, opensAt(market.event), sandbox.now(), limit).reverse();
}

/** The largest holders of one outcome, with what they paid and what it is worth now. Pictures need `origin`. */
export function holdersOf(sandbox: Sandbox, market: WorldMarket, outcome: 0 | 1, origin?: string) {
  const seed = hashText(`holders/${market.conditionId}/${outcome}`);
  const { price } = quoteOf(sandbox, market);
  const currentPrice = Number((outcome === 0 ? price : 1 - price).toFixed(4));
  return Array.from({ length: 20 }, (_, rank) => {
    const { wallet, displayName, pseudonym, image } = traderAt(chanceAt(seed, rank) * 1e6);
    const shares = Math.round((market.event.liquidity * (0.4 + chanceAt(seed + 1, rank))) / (rank + 1.5));
    const avgPrice = Number(
      Math.min(Math.max(currentPrice + (chanceAt(seed + 2, rank) - 0.55) * 0.3, 0.02), 0.97).toFixed(3),
    );
    return {
      displayName,
      pseudonym,
      wallet,
      profileImage: image && origin ? `${origin}${image}` : null,
      shares,
      avgPrice,
      currentPrice,
      currentValueUsd: Number((shares * currentPrice).toFixed(2)),
      totalPnlUsd: Number((shares * (currentPrice - avgPrice)).toFixed(2)),
    };
  }).sort((one, other) => other.shares - one.shares);
}

/** A holder as the market's own screen gets them: not all figures of everybody are known. */
export const shownHolder = (market: WorldMarket, holder: ReturnType<typeof holdersOf>[number]) =>
  withGaps(holder, `${market.conditionId}/${holder.wallet}`, {
    avgPrice: undefined,
    currentPrice: undefined,
    currentValueUsd: undefined,
    totalPnlUsd: undefined,
  });

/** The market that a row is about, for its text, its picture and its link. */
export const marketNames = (market: WorldMarket, origin: string) => ({
  conditionId: market.conditionId,
  marketSlug: market.slug,
  eventSlug: market.event.slug,
  title: market.question,
  icon: `${origin}${eventImage(market.event)}`,
});
