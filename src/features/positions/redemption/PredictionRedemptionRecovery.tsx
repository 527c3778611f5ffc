import { useEffect } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { usePredictionPositions } from '@/core/positions/usePredictionPositions';
import { showPositionRedemptionConfirmedToast } from '@/core/trading/notices/predictionToasts';
import { invalidateAfterRedemption } from '@/core/trading/tradeRefetch';
import { type PendingRedemption, usePolymarketTradingStore } from '@/core/trading/tradingStore';
import { releaseLeftBehind, releaseOverdue } from './unknownOutcome';

const POLL_MS = 5000;

/**
 * While a redemption is pending, watches for its position to go, also after the app was closed. `enabled` is for the
 * foreground.
 */
export function PredictionRedemptionRecovery({ enabled }: { enabled: boolean }) {
  const address = useAuth().user?.polymarketProxyAddress;
  useEffect(() => {
    if (address) usePolymarketTradingStore.getState().restoreRedemptions(address);
  }, [address]);
  const hasPending = usePolymarketTradingStore(
    ({ pendingRedemptions, unansweredRedemptions }) =>
      pendingRedemptions.size + unansweredRedemptions.size > 0,
  );
  return enabled && hasPending ? <PositionWatcher /> : null;
}

function PositionWatcher() {
  const address = useAuth().user?.polymarketProxyAddress;
  const { data, dataUpdatedAt } = usePredictionPositions('polymarket', {
    managedAccount: true,
    staleTime: 0,
    refetchOnMount: 'always',
    refetchInterval: POLL_MS,
    onRedemptionsConfirmed: announce,
  });
  useEffect(() => {
    if (!data) return;
    if (address) releaseLeftBehind(address);
    releaseOverdue(data, dataUpdatedAt);
  }, [data, dataUpdatedAt, address]);
  return null;
}

function announce(confirmed: PendingRedemption[]): void {
  invalidateAfterRedemption();
  for (const { kind, eventTitle } of confirmed) {
    showPositionRedemptionConfirmedToast(kind, eventTitle || undefined);
  }
}
