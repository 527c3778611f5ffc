import { noteOwner } from '@/core/session/owner';
import { type PendingRedemption, usePolymarketTradingStore } from '@/core/trading/tradingStore';
import {
  createManagedPredictionPositionAccountScope,
  type ScopedPositionRecord,
  scopePredictionPositions,
} from './accountScope';
import { fetchPredictionPositions, POSITIONS_PER_PAGE } from './fetchPredictionPositions';
import type { PolymarketPositionRecord } from './positionRecords';

interface ManagedPositionsOptions {
  /** Hears of the redemptions whose shares have left the account. With nobody to hear it, they stay pending. */
  readonly onRedemptionsConfirmed?: (confirmed: PendingRedemption[]) => void;
  /** What the account held when it was last read. */
  readonly previous?: readonly PolymarketPositionRecord[];
}

/** All that the managed account holds. The options are read once that is known. */
export async function fetchManagedPortfolioPositions(
  address: string | undefined,
  signal: AbortSignal | undefined,
  options: ManagedPositionsOptions = {},
): Promise<ScopedPositionRecord[]> {
  if (!address) throw new Error('Address missing');
  const held = await noteOwner().settle(fetchPredictionPositions(address, signal));
  const { onRedemptionsConfirmed, previous } = options;
  // What a long list leaves out once can still be there. It has gone when the next one lacks it too.
  const standing = held.length < POSITIONS_PER_PAGE ? held : previous && [...held, ...previous];
  // Shares that nobody could name may be those that wait to be redeemed.
  if (onRedemptionsConfirmed && standing?.every(({ tokenId }) => tokenId)) {
    const confirmed = usePolymarketTradingStore.getState().reconcileRedemptions(
      standing.flatMap(({ tokenId }) => tokenId || []),
      standing.flatMap(({ conditionId }) => conditionId || []),
      address,
    );
    if (confirmed.length > 0) onRedemptionsConfirmed(confirmed);
  }
  return scopePredictionPositions(held, createManagedPredictionPositionAccountScope(address));
}
