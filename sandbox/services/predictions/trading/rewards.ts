/*
 * Tells which markets pay for resting orders and what the caller's orders earn there. Nothing is
 * stored: sharesOf goes through the account's orders at each request, asks scoringMarket whether
 * each one counts now, and adds them up by market. An order that stops qualifying therefore takes
 * its earlier earnings with it. The terms sent out use the same constants and daily rate as the
 * check.
 */
import { predictionsPaths } from '../../../../src/core/backendPaths.ts';
import { backend } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { DAY, type WorldMarket } from '../../../world/markets/catalogue/worldModel.ts';
import { allEvents, findToken, isTrading, quoteOf } from '../../../world/markets/world.ts';
import { hashText } from '../../../world/noise.ts';
import { requireCaller } from '../../../world/people/people.ts';
import { type Order, venueAccountOf } from '../../../world/venue/venueAccount.ts';

/** How far from the middle of the book an order may rest and still earn. */
const MAX_SPREAD = 0.03;
/**
 * Measured on what is still unfilled, not on the order's original size.
 */
const MIN_SHARES = 20;

/** Dollars a day for everybody who makes this market; most markets pay nothing. */
const dailyRate = ({ conditionId, event }: WorldMarket): number =>
  event.platform === 'polymarket' && hashText(`rewards/${conditionId}`) % 3 === 0
    ? 10 + (hashText(conditionId) % 9) * 5
    : 0;

/** Whether an order is earning now, and in which market. */
export function scoringMarket(sandbox: Sandbox, { tokenId, price, shares, filled, status }: Order) {
  const place = findToken(sandbox, tokenId);
  if (!place || status !== 'LIVE' || !isTrading(sandbox, place.market)) return undefined;
  const quote = quoteOf(sandbox, place.market);
  // The middle is taken from the side of the order's own token. With the market at 0.60, an order
  // for the second outcome is measured from 0.40, so 0.38 is near enough.
  const middle = place.outcome === 0 ? quote.price : 1 - quote.price;
  const isNear = Math.abs(price - middle) <= MAX_SPREAD;
  // An order of 50 shares with 35 filled has 15 left and earns nothing.
  return isNear && shares - filled >= MIN_SHARES && dailyRate(place.market) > 0 ? place.market : undefined;
}

/** What the venue pays for resting orders: its terms, and what the caller earns by theirs. */
export function rewards(sandbox: Sandbox): void {
  /** Shares in percent: whoever rests more has a larger part. */
  const sharesOf = (personId: string) => {
    // Keys are market objects, so two orders add up when findToken gives the same object for both.
    const shares = new Map<WorldMarket, { percent: number; earned: number }>();
    for (const order of venueAccountOf(sandbox, personId).orders) {
      const market = scoringMarket(sandbox, order);
      if (!market) continue;
      // Every 50 resting shares make one percent: 400 give 8, and 5000 or more give 100.
      const percent = Math.min(100, (order.shares - order.filled) / 50);
      // Time is counted up to one day per order; six hours count as 0.25.
      const days = Math.min(1, (sandbox.now() - order.createdAt) / DAY);
      const known = shares.get(market) ?? { percent: 0, earned: 0 };
      // An order with 8 percent of a rate of 30 dollars, resting for half a day, adds 1.20 to what
      // is earned.
      shares.set(market, {
        percent: Math.min(100, known.percent + percent),
        earned: known.earned + (percent / 100) * dailyRate(market) * days,
      });
    }
    return [...shares];
  };

  backend(sandbox, (routes) => {
    routes.get(`/v1${predictionsPaths.rewards}`, (c) => {
      requireCaller(sandbox, c);
      const paying = allEvents(sandbox)
        .flatMap(({ markets }) => markets)
        .filter((market) => dailyRate(market) > 0 && isTrading(sandbox, market));
      return c.json({
        data: paying.map((market) => ({
          condition_id: market.conditionId,
          rewards_min_size: MIN_SHARES,
          rewards_max_spread: MAX_SPREAD,
          rewards_config: [{ rate_per_day: dailyRate(market) }],
        })),
      });
    });
    routes.get('/v1/predictions/rewards/percentages', (c) => {
      const shares = sharesOf(requireCaller(sandbox, c).id);
      const percentages = shares.map(([market, { percent }]) => [market.conditionId, percent]);
      return c.json({ percentages: Object.fromEntries(percentages) });
    });
    routes.get('/v1/predictions/rewards/earnings/markets', (c) => {
      const shares = sharesOf(requireCaller(sandbox, c).id);
      return c.json({
        data: shares.map(([market, { percent, earned }]) => ({
          condition_id: market.conditionId,
          earning_percentage: percent,
          earnings: [{ earnings: Number(earned.toFixed(4)) }],
        })),
      });
    });
    routes.get('/v1/predictions/rewards/earnings', (c) => {
      const shares = sharesOf(requireCaller(sandbox, c).id);
      // Unrounded amounts are added and rounded once, so the total can differ in the last digit
      // from the sum of the per-market figures.
      const total = shares.reduce((sum, [, { earned }]) => sum + earned, 0);
      return c.json({ date: c.req.query('date'), earnings: Number(total.toFixed(4)) });
    });
  });
}
