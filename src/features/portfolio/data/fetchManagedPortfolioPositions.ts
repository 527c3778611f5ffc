import { noteOwner } from '@/core/session/owner';
import { type PendingRedemption, usePolymarketTradingStore } from '@/core/trading/tradingStore';
import {
  createManagedPredictionPositionAccountScope,
  type ScopedPositionRecord,
  scopePredictionPositions,
} from '@/features/positions/snapshot/accountScope';
import { fetchPredictionPositions } from '@/features/positions/snapshot/fetchPredictionPositions';

interface ManagedPositionsOptions {
  /** Hears of the redemptions whose shares have left the account. With nobody to hear it, they stay pending. */
  readonly onRedemptionsConfirmed?: (confirmed: PendingRedemption[]) => void;
}

/** All that the managed account holds. The options are read once that is known. */
export async function fetchManagedPortfolioPositions(
  address: string | undefined,
  signal: AbortSignal | undefined,
  options: ManagedPositionsOptions = {},
): Promise<ScopedPositionRecord[]> {
  if (!address) throw new Error('Address missing');
  const held = await noteOwner().settle(fetchPredictionPositions(address, signal));
  const { onRedemptionsConfirmed } = options;
  if (onRedemptionsConfirmed) {
    const confirmed = usePolymarketTradingStore.getState().reconcileRedemptions(
      held.flatMap(({ tokenId }) => tokenId || []),
      held.flatMap(({ conditionId }) => conditionId || []),
      address,
    );
    if (confirmed.length > 0) onRedemptionsConfirmed(confirmed);
  }
  return scopePredictionPositions(held, createManagedPredictionPositionAccountScope(address));
}
