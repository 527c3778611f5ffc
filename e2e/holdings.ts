import type { Sandbox } from '../sandbox/sandbox.ts';
import type { WorldMarket } from '../sandbox/world/markets/catalogue/worldModel.ts';
import { bookOf } from '../sandbox/world/markets/quotes.ts';
import { resolutionOf } from '../sandbox/world/markets/world.ts';
import { positionsOf } from '../sandbox/world/venue/venueAccount.ts';

/** What the shares in a market would bring: the best bid, and after the verdict a dollar or nothing for each. */
export function figuresOf(sandbox: Sandbox, holder: string, market: WorldMarket) {
  const held = positionsOf(sandbox, holder).find(
    ({ place, shares }) => place.market === market && shares > 0,
  );
  if (!held) throw new Error(`Nothing is held in "${market.question}"`);
  const { outcome } = held.place;
  const winner = resolutionOf(sandbox, market)?.winner;
  const bid = bookOf(market, outcome, sandbox.now()).bids[0]?.price ?? Number.NaN;
  const value = held.shares * (winner === undefined ? bid : Number(winner === outcome));
  return { value, pnl: value - held.cost };
}

export const dollars = (amount: number) => `$${amount.toFixed(2)}`;
export const signed = (amount: number, minus = '−') =>
  `${amount < 0 ? minus : '+'}${dollars(Math.abs(amount))}`;
