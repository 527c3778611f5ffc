import { digest } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { PARTLY_RESOLVED_SLUG } from '../markets/catalogue/standing.ts';
import { DAY, HOUR, MINUTE, type WorldMarket } from '../markets/catalogue/worldModel.ts';
import { naturalResolution, tradingQuote } from '../markets/quotes.ts';
import { ROUND_ASSETS, roundSlug, roundStart } from '../markets/rounds.ts';
import { findEvent, resolutionOf } from '../markets/world.ts';
import { chanceAt, hashText } from '../noise.ts';
import { type Fill, venueAccountOf } from './venueAccount.ts';

/** Three months. */
const DAYS = 90;

/**
 * Gives an account calls on the coins' daily rounds that are over: won and collected, lost and cleared away, or sold
 * early, a few of those for what they cost. It was all paid long ago, so no cash moves.
 */
export function givePastCalls(sandbox: Sandbox, holder: string, count = 120): void {
  const { fills } = venueAccountOf(sandbox, holder);
  const today = roundStart('daily', sandbox.now());
  const seed = hashText('past calls');
  for (let index = 0; index < count; index++) {
    const start = today - (2 + Math.floor((index * DAYS) / count)) * DAY;
    const asset = ROUND_ASSETS[index % ROUND_ASSETS.length] ?? 'BTC';
    const market = findEvent(sandbox, roundSlug(asset, 'daily', start))?.markets[0];
    if (!market) throw new Error('This round has been forgotten');

    const outcome = chanceAt(seed, index) < 0.5 ? 0 : 1;
    const tokenId = market.tokenIds[outcome];
    const shares = 10 + Math.floor(chanceAt(seed + 1, index) * 50);
    const boughtAt = start + Math.floor(chanceAt(seed + 2, index) * 16) * HOUR;
    const priceAt = (at: number) => {
      const { price } = tradingQuote(market, at);
      return Number((outcome === 0 ? price : 1 - price).toFixed(4));
    };
    const add = (side: Fill['side'], price: number, at: number) => {
      const hash = `0x${digest('past call', holder, fills.length)}`;
      fills.push({ side, tokenId, shares, price, at, hash });
    };
    add('BUY', priceAt(boughtAt), boughtAt);
    if (index % 4 === 0) {
      const soldAt = boughtAt + 3 * HOUR;
      add('SELL', priceAt(index % 40 === 0 ? boughtAt : soldAt), soldAt);
    } else {
      const endedAt = market.event.endsAt + HOUR;
      const winner = naturalResolution(market, endedAt)?.winner;
      // Everybody comes back at a time of their own.
      add('REDEEM', winner === outcome ? 1 : 0, endedAt + (index % 50) * MINUTE);
    }
  }
  fills.sort((one, other) => one.at - other.at);
}

/**
 * Gives an account one call that won and was collected: a third of a hundred shares for 37 cents each. What it realized
 * is rounded to 21 dollars, so that whoever works out its payout from that gets a little more than a dollar a share.
 */
export function giveClosedWinner(sandbox: Sandbox, holder: string): WorldMarket {
  const market = findEvent(sandbox, PARTLY_RESOLVED_SLUG)?.markets[0];
  const resolution = market && resolutionOf(sandbox, market);
  if (!resolution) throw new Error('This market has no winner');
  const { fills } = venueAccountOf(sandbox, holder);
  const call = { tokenId: market.tokenIds[resolution.winner], shares: 33.333333 };
  if (fills.some(({ tokenId }) => tokenId === call.tokenId)) return market;
  const add = (side: Fill['side'], price: number, at: number) =>
    fills.push({ ...call, side, price, at, hash: `0x${digest('closed winner', holder, side)}` });
  add('BUY', 0.37, resolution.at - DAY);
  add('REDEEM', 1, resolution.at + HOUR);
  fills.sort((one, other) => one.at - other.at);
  return market;
}
