import { floorToCents, roundToCents } from '@/core/cents';
import type { PredictionPosition } from '@/core/positions/predictionPosition';
import type { Read } from '@/core/query/readState';
import type { PositionPrices } from '@/features/positions/prices/positionPrices';
import type { PortfolioDataStatus } from '../header/headerRecords';
import { isAmountKnown } from '../header/shownAmount';
import { getPositionValue } from './moneyForms';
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
 * The cash of these accounts together, cut to the cent as in the dock. One that has not been read makes the whole unknown,
 * never smaller. `isPartial`: there is another one, of which nobody says where its cash is.
 */
export const sumCash = (reads: readonly CashRead[], isPartial = false): PortfolioCash => ({
  cash: floorToCents(reads.reduce((sum, { data = 0 }) => sum + data, 0)),
  status: joinStatuses(getPortfolioDataStatus(reads), isPartial ? 'partial' : 'ready'),
});

interface PortfolioTotals {
  /**
   * What the positions are worth now, and what buy orders hold back. Missing until all of it is known. What is being
   * collected is not in play any more.
   */
  inPlay: number | undefined;
  totalValue: number;
  totalValueStatus: PortfolioDataStatus;
}

/**
 * The figures over the list: total value is cash, what is in play and what is being collected, to the cent as they stand
 * below it. `status` is that of the reads which the positions come from.
 */
export function getPortfolioTotals({
  cash,
  positions,
  collecting = [],
  prices,
  status,
}: {
  cash: PortfolioCash & { inOrders: number | undefined };
  positions: readonly PredictionPosition[];
  /** The ids of those whose payout is on its way. */
  collecting?: readonly string[];
  prices: PositionPrices;
  status: PortfolioDataStatus;
}): PortfolioTotals {
  const values = positions.map((position) => getPositionValue(position, prices));
  const { inOrders = 0 } = cash;
  const isKnown = cash.inOrders !== undefined && isAmountKnown(status);
  const sum = (leftOut: readonly string[]) =>
    roundToCents(
      positions.reduce(
        (total, { id }, index) => (leftOut.includes(id) ? total : total + (values[index] ?? 0)),
        inOrders,
      ),
    );
  const all = sum([]);
  return {
    inPlay: isKnown ? (collecting.length > 0 ? sum(collecting) : all) : undefined,
    totalValue: roundToCents(cash.cash + (isKnown ? all : 0)),
    totalValueStatus: joinStatuses(cash.status, status, values.includes(undefined) ? 'partial' : 'ready'),
  };
}

const WORST_FIRST: readonly PortfolioDataStatus[] = ['unavailable', 'loading', 'stale', 'partial'];

const joinStatuses = (...statuses: PortfolioDataStatus[]): PortfolioDataStatus =>
  WORST_FIRST.find((status) => statuses.includes(status)) ?? 'ready';
