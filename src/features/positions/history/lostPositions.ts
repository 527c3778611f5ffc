import { useMinute } from '@/core/markets/useMinute';
import type { PolymarketPositionRecord } from '@/core/positions/positionRecords';
import { usePredictionPositions } from '@/core/positions/usePredictionPositions';
import { holdFailure } from '@/core/query/readState';
import { WORTH_COLLECTING } from '../scoreboard/positionGroups';
import type { PolymarketClosedPosition } from './historyRecords';
import { type DecidedTimes, useDecidedTimes } from './useDecidedTimes';
import { type SalesByToken, useEarlierSales } from './useEarlierSales';

const isLost = ({ redeemable, value }: PolymarketPositionRecord): boolean =>
  redeemable === true && value !== undefined && value <= WORTH_COLLECTING;

/**
 * The bets among the held positions that are lost. Nobody collects them, so some never get into the list of the closed
 * ones.
 */
function getLostPositions(
  records: readonly PolymarketPositionRecord[],
  decidedTimes: DecidedTimes,
  sales: SalesByToken,
  now: number,
): PolymarketClosedPosition[] {
  return records.flatMap((record) => {
    const { value, size, initialValue, avgPrice, tokenId, endDate, realizedPnl = 0 } = record;
    if (!isLost(record) || value === undefined || !size) return [];
    const told = initialValue !== undefined && {
      totalBought: record.totalBought ?? size,
      avgPrice,
      balance: realizedPnl - initialValue,
    };
    const earlier = sales.get(tokenId ?? '') ?? told;
    if (!earlier) return [];
    const { conditionId, marketTitle: title, outcome, imageUrl: icon, slug, eventSlug } = record;
    const decidedAt = decidedTimes.get(conditionId?.toLowerCase() ?? '') ?? getLatestVerdict(endDate, now);
    return {
      ...{ conditionId, asset: tokenId, title, outcome, icon, slug, eventSlug },
      avgPrice: earlier.avgPrice,
      totalBought: earlier.totalBought,
      // A part can have been sold before, perhaps for more than all of it had cost.
      realizedPnl: value + earlier.balance,
      timestamp: Math.floor(decidedAt / 1000),
    };
  });
}

/** Not every result says when it came. At its planned end a market is decided, and one that is lost before is so by now. */
const getLatestVerdict = (endDate = '', now: number): number => Math.min(Date.parse(endDate) || now, now);

/** Both lists as one. A lost bet can be in either, and in both. */
export function withLostPositions(
  closed: readonly PolymarketClosedPosition[],
  lost: readonly PolymarketClosedPosition[],
): PolymarketClosedPosition[] {
  const listed = new Set(closed.map(({ asset }) => asset));
  return [...closed, ...lost.filter(({ asset }) => !asset || !listed.has(asset))];
}

/** Those of the account that the portfolio shows. */
export function useLostPositions({ enabled = true }: { enabled?: boolean } = {}) {
  const held = usePredictionPositions('polymarket', { enabled, refetchInterval: false });
  const { times, isLoading } = useDecidedTimes(
    (held.data ?? []).filter(isLost).map(({ conditionId }) => conditionId),
  );
  const { sales, isLoading: areSalesLoading } = useEarlierSales((held.data ?? []).filter(isLost));
  const lost = getLostPositions(held.data ?? [], times, sales, useMinute());
  return {
    lost,
    /** Figures over a period wait until it is known which of the bets are among it, and what they came to. */
    read: { ...holdFailure(held), ...((isLoading || areSalesLoading) && { data: undefined }) },
    refetch: held.refetch,
  };
}
