import type { PolymarketPositionRecord } from '@/core/positions/positionRecords';
import { usePredictionPositions } from '@/core/positions/usePredictionPositions';
import { holdFailure } from '@/core/query/readState';
import { serverNow } from '@/core/serverClock';
import { WORTH_COLLECTING } from '../scoreboard/positionGroups';
import type { PolymarketClosedPosition } from './historyRecords';

/**
 * The bets among the held positions that are lost. Nobody collects them, so some never get into the list of the closed
 * ones. When exactly they were decided is not known: no later than now.
 */
export function getLostPositions(records: readonly PolymarketPositionRecord[]): PolymarketClosedPosition[] {
  return records.flatMap((record) => {
    const { redeemable, value, size, initialValue, avgPrice, tokenId, endDate } = record;
    const isLost = redeemable && value !== undefined && value <= WORTH_COLLECTING;
    if (!isLost || !size || initialValue === undefined) return [];
    const { conditionId, marketTitle: title, outcome, imageUrl: icon, slug, eventSlug } = record;
    const endsAt = Date.parse(endDate ?? '');
    return {
      ...{ conditionId, asset: tokenId, title, outcome, icon, slug, eventSlug },
      avgPrice,
      totalBought: size,
      realizedPnl: value - initialValue,
      timestamp: Math.floor(Math.min(Number.isNaN(endsAt) ? serverNow() : endsAt, serverNow()) / 1000),
    };
  });
}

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
  return { lost: getLostPositions(held.data ?? []), read: holdFailure(held), refetch: held.refetch };
}
