import { roundToCents } from '@/core/cents';
import type { PredictionPosition } from '@/core/positions/predictionPosition';
import type { PositionPrices } from '@/features/positions/prices/positionPrices';
import { getPositionValue } from './moneyForms';
import type { PnlHistory } from './pnlHistory';

/**
 * By history: what a share of each position was worth when it was first seen with it. A snapshot tells the middle of the market,
 * and the stream the bid: going from one to the other loses nothing, so each has its own.
 */
const marks = new WeakMap<PnlHistory, Record<'middles' | 'bids', Map<string, number>>>();

/**
 * What the positions have gained since the history was read, in dollars. They count as they do in the total, so that it
 * never moves without the change that stands under it.
 */
export function getProfitSince(
  history: PnlHistory,
  positions: readonly PredictionPosition[],
  prices: PositionPrices,
): number {
  const { middles, bids } = marks.get(history) ?? { middles: new Map(), bids: new Map() };
  marks.set(history, { middles, bids });
  let profit = 0;
  for (const position of positions) {
    const { id, platform, size, tokenId = '' } = position;
    const value = getPositionValue(position, prices);
    if (!size || value === undefined || (history.hip4RealizedOnly && platform === 'hyperliquid')) continue;
    const known = prices.has(tokenId) ? bids : middles;
    const price = value / size;
    const before = known.get(id);
    if (before === undefined) known.set(id, price);
    else profit += (price - before) * size;
  }
  return roundToCents(profit);
}

/** Percentages come rounded to hundredths, and are shown in tenths. */
const ROUNDED_BY = 0.005;
const MOST_ERROR = 0.1;

/**
 * The history with what was gained since. Its percentage stays one of the same amount, unless the profit has grown so
 * much that the rounding would show.
 */
export function bringUpToDate(history: PnlHistory, profitSince: number): PnlHistory {
  if (profitSince === 0) return history;
  const profit = history.profit + profitSince;
  const { percent, points } = history;
  const last = points.at(-1);
  const growth = profit / history.profit;
  const isTold = percent !== undefined && Math.abs(growth) * ROUNDED_BY <= MOST_ERROR;
  return {
    ...history,
    profit,
    percent: isTold ? percent * growth : undefined,
    points: last ? [...points.slice(0, -1), { ...last, value: last.value + profitSince }] : points,
  };
}
