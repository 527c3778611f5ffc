import type { PredictionPosition } from '@/core/positions/predictionPosition';
import type { PositionPriceEntry } from '@/features/positions/prices/positionPrices';
import type { PnlHistory } from './pnlHistory';
import { bringUpToDate, getProfitSince } from './profitSince';

const history: PnlHistory = {
  range: '1W',
  profit: 0.02,
  percent: 0.1,
  points: [0, 0.02].map((value, time) => ({ time, value })),
  hip4RealizedOnly: true,
};
const held = (id: string, fields?: Partial<PredictionPosition>) =>
  ({
    id,
    tokenId: id,
    platform: 'polymarket',
    status: 'open',
    size: 10,
    curPrice: 0.5,
    ...fields,
  }) as PredictionPosition;
const bids = (prices: Record<string, string>) =>
  new Map(
    Object.entries(prices).map(([assetId, bestBid]): [string, PositionPriceEntry] => [
      assetId,
      { assetId, bestBid, bestAsk: '' },
    ]),
  );

test('the change follows the prices from the moment at which it was read', () => {
  const positions = [held('a'), held('b'), held('on the exchange', { platform: 'hyperliquid' })];
  const since = (prices: Record<string, string>, of = history) => getProfitSince(of, positions, bids(prices));
  expect(since({})).toBe(0);
  // The first bid is lower than the middle of the market, and yet nothing was lost.
  expect(since({ a: '0.48' })).toBe(0);
  expect(since({ a: '0.24', 'on the exchange': '0.1' })).toBe(-2.4);
  // What is bought meanwhile begins at its own price.
  positions.push(held('c'));
  expect(since({ a: '0.24', c: '0.3' })).toBe(-2.4);
  expect(since({ a: '0.24', c: '0.4' })).toBe(-1.4);
  // A history that was read anew knows of all that.
  expect(since({ a: '0.24', c: '0.4' }, { ...history })).toBe(0);
});

test('change, line and percentage go on together', () => {
  const won = { ...history, profit: 2, percent: 10 };
  expect(bringUpToDate(won, 0)).toBe(won);
  const fallen = bringUpToDate(won, -3);
  expect(fallen).toMatchObject({ profit: -1, percent: -5 });
  expect(fallen.points.map(({ value }) => value)).toEqual([0, expect.closeTo(-2.98)]);
  // However small it is: it would come and go with every price.
  expect(bringUpToDate({ ...history, profit: 6, percent: 0.06 }, 3).percent).toBeCloseTo(0.09);
  expect(bringUpToDate({ ...history, profit: 0.2, percent: 0 }, 0.1).percent).toBe(0);
  // Two cents and a rounded percentage don't tell what was staked.
  expect(bringUpToDate(history, -2.41).percent).toBeUndefined();
  expect(bringUpToDate({ ...history, percent: undefined, points: [] }, 1)).toMatchObject({
    percent: undefined,
    points: [],
  });
});
