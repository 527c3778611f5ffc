import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/sandbox.ts';
import type { WorldMarket } from '../sandbox/world/markets/catalogue/worldModel.ts';
import { bookOf } from '../sandbox/world/markets/quotes.ts';
import { resolutionOf } from '../sandbox/world/markets/world.ts';
import { positionsOf } from '../sandbox/world/venue/venueAccount.ts';
import { expect, NEXT_READ } from './app.ts';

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

/** "−$1,234.50" as -1234.5; not a number where none stands. */
export const readDollars = (text: string) =>
  Number.parseFloat(text.replace('−', '-').replace(/[^\d.-]/g, ''));

/** On the portfolio, the total value is cash and what is in play, and cash is the dock's. Gives the cash. */
export async function expectFiguresToAddUp(page: Page): Promise<number> {
  let cash = Number.NaN;
  await expect(async () => {
    // Prices move: they are all read in the same moment.
    const texts = await page.evaluate(() =>
      [
        'portfolio.value-hero.total',
        'portfolio.cash.value',
        'portfolio.cash.in-play',
        'global.dock.balance',
      ].map((id) => document.querySelector<HTMLElement>(`[data-testid="${id}"]`)?.textContent ?? ''),
    );
    const [total = 0, free = 0, inPlay = 0, docked = 0] = texts.map(readDollars);
    expect(total).toBeGreaterThan(0);
    expect(total).toBeCloseTo(free + inPlay, 2);
    expect(docked).toBe(free);
    cash = free;
  }).toPass(NEXT_READ);
  return cash;
}
