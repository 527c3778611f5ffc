/*
 * Answers what outcomes cost over time and what they cost now. The single and the batch route
 * share one closure, which checks the interval and the token, cuts the span at the event's opening
 * and turns the points into the shape that is sent. The midpoint route needs no interval and reads
 * the current quote instead.
 */
import { predictionsPaths } from '../../../../src/core/backendPaths.ts';
import { backend, bodyOf, notFound, Refusal } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { DAY, HOUR, MINUTE } from '../../../world/markets/catalogue/worldModel.ts';
import { findToken, opensAt, priceHistory, quoteOf } from '../../../world/markets/world.ts';

/** How far back each interval reaches, and how close its points are. */
const INTERVALS: Record<string, { span: number; stepMs: number }> = {
  '1h': { span: HOUR, stepMs: MINUTE },
  '6h': { span: 6 * HOUR, stepMs: 2 * MINUTE },
  '1d': { span: DAY, stepMs: 10 * MINUTE },
  '1w': { span: 7 * DAY, stepMs: HOUR },
  '1m': { span: 30 * DAY, stepMs: 4 * HOUR },
  max: { span: 365 * DAY, stepMs: 12 * HOUR },
};

/** Prices of outcomes over time. Public, but the client also asks with a token. */
export function priceHistories(sandbox: Sandbox): void {
  const historyOf = (tokenId: string, interval: string | undefined) => {
    const place = findToken(sandbox, tokenId);
    const reach = INTERVALS[interval ?? '1d'];
    if (!reach) throw new Refusal(400, 'INVALID_REQUEST', 'This interval is not known.');
    if (!place) throw notFound('This outcome');
    const { span, stepMs } = reach;
    // The later of the two starts the history: an event that opened three hours ago gives three
    // hours for '1d', not a day.
    const from = Math.max(sandbox.now() - span, opensAt(place.market.event));
    const points = priceHistory(sandbox, place, { from, stepMs });
    // Times are milliseconds inside and whole seconds in the answer.
    return { history: points.map(({ at, price }) => ({ t: Math.floor(at / 1000), p: price })) };
  };

  backend(sandbox, (routes) => {
    routes.get(`/v1${predictionsPaths.priceHistory}`, (c) =>
      c.json(historyOf(c.req.query('tokenId') ?? '', c.req.query('interval'))),
    );
    routes.post(`/v1${predictionsPaths.batchPriceHistory}`, async (c) => {
      const { tokenIds, interval } = await bodyOf(c);
      if (!Array.isArray(tokenIds) || tokenIds.length > 20) {
        throw new Refusal(400, 'INVALID_REQUEST', 'Name at most 20 outcomes.');
      }
      // Unknown tokens are left out here, since `historyOf` throws for them and would fail the
      // whole batch.
      const known = tokenIds.map(String).filter((tokenId) => findToken(sandbox, tokenId));
      return c.json(
        Object.fromEntries(known.map((tokenId) => [tokenId, historyOf(tokenId, String(interval))])),
      );
    });
    routes.get(`/v1${predictionsPaths.midpoint}`, (c) => {
      const place = findToken(sandbox, c.req.query('tokenId') ?? '');
      if (!place) throw notFound('This outcome');
      const { price } = quoteOf(sandbox, place.market);
      // The quote is the first outcome's price, and the second gets the rest. Rounding clears
      // floating-point dust: 1 - 0.9 is sent as "0.1", not "0.09999999999999998".
      return c.json({ mid: String(Number((place.outcome === 0 ? price : 1 - price).toFixed(4))) });
    });
  });
}
