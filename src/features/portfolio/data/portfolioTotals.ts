import type { PredictionPosition } from '@/core/positions/predictionPosition';
import { getPositionPresentation } from '@/core/positions/presentation';
import { getReadState, type Read } from '@/core/query/readState';
import { getPositionLivePrice, type PositionPrices } from '@/features/positions/prices/positionPrices';
import type { PortfolioDataStatus } from '../header/headerRecords';
import { getPortfolioDataStatus } from './portfolioDataStatus';

/** One account's cash as it was last read, in dollars. */
export type CashRead = Read<number | undefined>;

/** Dollars, with what can be said of them. */
export interface PortfolioCash {
  /** Stands for an amount only while the status is "ready" or "stale". */
  cash: number;
  status: PortfolioDataStatus;
}

/**
 * The cash of these accounts together. One that has not been read makes the whole unknown, never smaller. `isPartial`:
 * there is another one, of which nobody says where its cash is.
 */
export const addCash = (reads: readonly CashRead[], isPartial = false): PortfolioCash => ({
  cash: toCents(reads.reduce((sum, { data = 0 }) => sum + data, 0)),
  status: joinStatuses(getPortfolioDataStatus(reads), isPartial ? 'partial' : 'ready'),
});

interface PortfolioTotals {
  /** What the positions are worth now, and what buy orders hold back. Missing until all of it is known. */
  inPlay: number | undefined;
  totalValue: number;
  totalValueStatus: PortfolioDataStatus;
}

/**
 * The figures over the list: total value is cash and what is in play, to the cent as they stand below it. `reads` are
 * those that the positions come from.
 */
export function getPortfolioTotals({
  cash,
  positions,
  prices,
  reads,
}: {
  cash: PortfolioCash & { inOrders: number | undefined };
  positions: readonly PredictionPosition[];
  prices: PositionPrices;
  reads: readonly Read[];
}): PortfolioTotals {
  const values = positions.map((position) => getValue(position, prices));
  const { inOrders } = cash;
  const inPlay =
    inOrders !== undefined && getReadState(reads) === 'complete'
      ? toCents(values.reduce<number>((sum, value = 0) => sum + value, inOrders))
      : undefined;
  return {
    inPlay,
    totalValue: toCents(cash.cash + (inPlay ?? 0)),
    totalValueStatus: joinStatuses(
      cash.status,
      getPortfolioDataStatus(reads),
      values.includes(undefined) ? 'partial' : 'ready',
    ),
  };
}

/** A position's value as its row shows it; missing when nobody knows its worth. */
function getValue(position: PredictionPosition, prices: PositionPrices): number | undefined {
  const { status, tokenId = '' } = position;
  // What a decided market pays is in the position. Its last bids are no price any more.
  const livePrice = status === 'resolved' ? null : getPositionLivePrice(prices.get(tokenId));
  return getPositionPresentation(position, livePrice).value;
}

const WORST_FIRST: readonly PortfolioDataStatus[] = ['unavailable', 'loading', 'stale', 'partial'];

const joinStatuses = (...statuses: PortfolioDataStatus[]): PortfolioDataStatus =>
  WORST_FIRST.find((status) => statuses.includes(status)) ?? 'ready';

/** Half a cent goes up, as it is written: 1.005 is a little less than that in binary. */
const toCents = (dollars: number): number => Math.round(Number(`${dollars.toFixed(8)}e2`)) / 100;
