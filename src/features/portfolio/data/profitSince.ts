import { roundToCents } from '@/core/cents';
import type { PredictionPosition } from '@/core/positions/predictionPosition';
import type { PositionPrices } from '@/features/positions/prices/positionPrices';
import { getPositionValue } from './moneyForms';
import type { PnlHistory } from './pnlHistory';

/** By history: what a share of each position was worth when it was first seen with it. */
const marks = new WeakMap<PnlHistory, Map<string, number>>();

/**
 * What the positions have gained since the history was read, in dollars. They count as they do in the total, so that it
 * never moves without the change that stands under it.
 */
export function getProfitSince(
  history: PnlHistory,
  positions: readonly PredictionPosition[],
  prices: PositionPrices,
): number {
  const known = marks.get(history) ?? new Map<string, number>();
  marks.set(history, known);
  let profit = 0;
  for (const position of positions) {
    const { id, platform, size, tokenId = '' } = position;
    const value = getPositionValue(position, prices);
    if (!size || value === undefined || (history.hip4RealizedOnly && platform === 'hyperliquid')) continue;
    // A snapshot tells the middle of the market, and the stream the bid: going from one to the other loses nothing.
    const mark = `${id}:${prices.has(tokenId)}`;
    const price = value / size;
    profit += (price - (known.get(mark) ?? price)) * size;
    if (!known.has(mark)) known.set(mark, price);
  }
  return roundToCents(profit);
}

/** Of a smaller percentage, rounding leaves too little to tell what amount it is one of. */
const SMALLEST_PERCENT = 1;

/** The history with what was gained since. Its percentage stays one of the same amount. */
export function bringUpToDate(history: PnlHistory, profitSince: number): PnlHistory {
  if (profitSince === 0) return history;
  const profit = history.profit + profitSince;
  const { percent = 0, points } = history;
  const last = points.at(-1);
  return {
    ...history,
    profit,
    percent: Math.abs(percent) >= SMALLEST_PERCENT ? (profit * percent) / history.profit : undefined,
    points: last ? [...points.slice(0, -1), { ...last, value: last.value + profitSince }] : points,
  };
}
