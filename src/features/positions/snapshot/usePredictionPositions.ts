import { useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { noteOwner } from '@/core/session/owner';
import { getLinkedAccountDisplayLabel } from '@/core/trading/linked/linkedAccountStatus';
import {
  useLinkedPredictionAccountStore,
  useLinkedPredictionPortfolioAccount,
} from '@/core/trading/linked/linkedAccountStore';
import { type PendingRedemption, usePolymarketTradingStore } from '@/core/trading/tradingStore';
import {
  createLinkedPredictionPositionAccountScope,
  createManagedPredictionPositionAccountScope,
  type ScopedPositionRecord,
  scopePredictionPositions,
} from './accountScope';
import { fetchPredictionPositions, PREDICTION_POSITIONS_QUERY_KEY } from './fetchPredictionPositions';
import type { PolymarketPositionRecord } from './positionRecords';

type RedemptionListener = (confirmed: PendingRedemption[]) => void;

export interface PredictionPositionsOptions {
  /** Reads the managed account even while the portfolio shows a linked one. */
  managedAccount?: boolean;
  enabled?: boolean;
  staleTime?: number;
  /** Only in the foreground. */
  refetchInterval?: number | false;
  refetchOnMount?: boolean | 'always';
  /** Hears of each redemption, once, whose shares have left the managed account. */
  onRedemptionsConfirmed?: RedemptionListener;
}

const TWO_MINUTES_MS = 120_000;

/** All readers of an account share one fetch, which need not be that of the reader who waits for redemptions. */
const redemptionListeners = new Set<RedemptionListener>();

/** The Polymarket positions of the account that the portfolio shows. `mapPolymarketPositions` makes rows of them. */
export function usePredictionPositions(platform = 'polymarket', options: PredictionPositionsOptions = {}) {
  const {
    managedAccount = false,
    enabled = true,
    staleTime = TWO_MINUTES_MS,
    refetchInterval = TWO_MINUTES_MS,
    refetchOnMount = true,
    onRedemptionsConfirmed,
  } = options;
  const { user } = useAuth();
  const portfolioAccount = useLinkedPredictionPortfolioAccount();
  const linked = managedAccount ? null : portfolioAccount;
  const address = (enabled && (linked ? linked.accountAddress : user?.polymarketProxyAddress)) || undefined;

  const announce = useEffectEvent((confirmed: PendingRedemption[]) => onRedemptionsConfirmed?.(confirmed));
  const isListening = Boolean(onRedemptionsConfirmed && address && !linked);
  useEffect(() => {
    if (!isListening) return;
    const listener: RedemptionListener = (confirmed) => announce(confirmed);
    redemptionListeners.add(listener);
    return () => void redemptionListeners.delete(listener);
  }, [isListening]);

  return useQuery({
    queryKey: linked
      ? [PREDICTION_POSITIONS_QUERY_KEY, platform, 'linked', user?.id, linked.accountId, address]
      : [PREDICTION_POSITIONS_QUERY_KEY, platform, 'v1', address],
    async queryFn({ signal }): Promise<ScopedPositionRecord[]> {
      if (!enabled) return [];
      if (!address) throw new Error('Address missing');
      const owner = noteOwner();
      const records = await fetchPredictionPositions(address, signal);
      owner.assertCurrent();
      if (linked) {
        const label = getLinkedAccountDisplayLabel(
          linked,
          useLinkedPredictionAccountStore.getState().accounts,
        );
        return scopePredictionPositions(records, createLinkedPredictionPositionAccountScope(linked, label));
      }
      confirmRedemptions(records);
      return scopePredictionPositions(records, createManagedPredictionPositionAccountScope(address));
    },
    enabled: address !== undefined,
    staleTime,
    refetchInterval,
    refetchOnMount,
  });
}

/** With nobody to announce them, redemptions stay pending. */
function confirmRedemptions(held: readonly PolymarketPositionRecord[]): void {
  const [announce] = redemptionListeners;
  if (!announce) return;
  const confirmed = usePolymarketTradingStore.getState().reconcileRedemptions(
    held.flatMap(({ tokenId }) => tokenId || []),
    held.flatMap(({ conditionId }) => conditionId || []),
  );
  if (confirmed.length > 0) announce(confirmed);
}
