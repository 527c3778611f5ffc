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

/** The history with what was gained since, and its percentage of the total above it: of what that was before. */
export function bringUpToDate(history: PnlHistory, profitSince: number, totalValue: number): PnlHistory {
  const profit = history.profit + profitSince;
  const before = totalValue - profit;
  const last = history.points.at(-1);
  return {
    ...history,
    profit,
    percent: history.percent !== undefined && before > 0 ? (profit / before) * 100 : undefined,
    points: last
      ? [...history.points.slice(0, -1), { ...last, value: last.value + profitSince }]
      : history.points,
  };
}
