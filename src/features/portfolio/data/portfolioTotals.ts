import { getPositionPresentation } from '@/features/positions/presentation';
import { getPositionLivePrice, type PositionPrices } from '@/features/positions/prices/positionPrices';
import type { PredictionPosition } from '@/features/positions/snapshot/predictionPosition';
import type { PortfolioDataStatus } from '../header/headerRecords';
import { getPortfolioDataStatus, type PortfolioDataSource } from './portfolioDataStatus';

/** One account's cash as it was last read. */
export interface CashReading {
  /** Missing until it has been read once. */
  dollars: number | undefined;
  /** The last read failed; `dollars` is from before. */
  hasFailed: boolean;
}

/** Dollars, with what can be said of them. */
export interface PortfolioCash {
  /** Stands for an amount only while the status is "ready" or "stale". */
  cash: number;
  status: PortfolioDataStatus;
}

/** The cash of these accounts together. One that has not been read makes the whole unknown, never smaller. */
export function addCash(readings: readonly CashReading[]): PortfolioCash {
  return {
    cash: toCents(readings.reduce((sum, { dollars = 0 }) => sum + dollars, 0)),
    status: getPortfolioDataStatus(readings.map(toSource)),
  };
}

const toSource = ({ dollars, hasFailed }: CashReading): PortfolioDataSource => ({
  loaded: dollars !== undefined,
  error: hasFailed,
});

interface PortfolioTotals {
  /** What the positions are worth now. Missing until all of them are known. */
  inPlay: number | undefined;
  totalValue: number;
  totalValueStatus: PortfolioDataStatus;
}

/**
 * The figures over the list: total value is cash and what is in play, to the cent as they stand below it. `sources` are
 * those that the positions come from.
 */
export function getPortfolioTotals({
  cash,
  positions,
  prices,
  sources,
}: {
  cash: PortfolioCash;
  positions: readonly PredictionPosition[];
  prices: PositionPrices;
  sources: readonly PortfolioDataSource[];
}): PortfolioTotals {
  const inPlay = sources.every(({ loaded }) => loaded) ? getInPlay(positions, prices) : undefined;
  return {
    inPlay,
    totalValue: toCents(cash.cash + (inPlay ?? 0)),
    totalValueStatus: joinStatuses(cash.status, getPortfolioDataStatus(sources)),
  };
}

/** The sum of the positions' values as their rows show them. One whose worth nobody knows adds nothing. */
function getInPlay(positions: readonly PredictionPosition[], prices: PositionPrices): number {
  const values = positions.map((position) => {
    const { status, tokenId = '' } = position;
    // What a decided market pays is in the position. Its last bids are no price any more.
    const livePrice = status === 'resolved' ? null : getPositionLivePrice(prices.get(tokenId));
    return getPositionPresentation(position, livePrice).value ?? 0;
  });
  return toCents(values.reduce((sum, value) => sum + value, 0));
}

const WORST_FIRST: readonly PortfolioDataStatus[] = ['unavailable', 'loading', 'stale'];

const joinStatuses = (...statuses: PortfolioDataStatus[]): PortfolioDataStatus =>
  WORST_FIRST.find((status) => statuses.includes(status)) ?? 'ready';

/** Half a cent goes up, as it is written: 1.005 is a little less than that in binary. */
const toCents = (dollars: number): number => Math.round(Number(`${dollars.toFixed(8)}e2`)) / 100;
