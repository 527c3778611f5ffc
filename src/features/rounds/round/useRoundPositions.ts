import { useEffect } from 'react';
import { showPositionRedemptionConfirmedToast } from '@/core/trading/notices/predictionToasts';
import type { PendingRedemption } from '@/core/trading/tradingStore';
import { usePredictionPositions } from '@/features/positions/snapshot/usePredictionPositions';
import type { UpOrDownMarket } from '../catalog/round';
import { resolveUpOrDownPositions } from '../orders/roundPositions';
import { endListedHoldings, forgetHolding, useRoundTradeStore } from '../orders/roundTradeStore';

const STALE_MS = 15_000;
const POLL_MS = 30_000;
/** While a win waits to be collected, or for its payout. */
const FAST_POLL_MS = 5000;

/** What the account that trades holds of a round. */
export function useRoundPositions(market: UpOrDownMarket, isActive: boolean) {
  const holdings = useRoundTradeStore((state) => state.holdings);
  const query = usePredictionPositions('polymarket', {
    tradingAccount: true,
    staleTime: STALE_MS,
    refetchInterval: isActive && (market.isResolved ? FAST_POLL_MS : POLL_MS),
    onRedemptionsConfirmed,
  });
  const { data: records, dataUpdatedAt } = query;
  useEffect(() => {
    if (records) endListedHoldings(records, dataUpdatedAt);
  }, [records, dataUpdatedAt]);

  const traded = Object.entries(holdings).map(([tokenId, { position }]) => [tokenId, position] as const);
  return {
    positions: resolveUpOrDownPositions(market, records ?? [], Object.fromEntries(traded)),
    areKnown: records !== undefined,
  };
}

function onRedemptionsConfirmed(confirmed: readonly PendingRedemption[]): void {
  for (const { tokenId, kind, eventTitle } of confirmed) {
    forgetHolding(tokenId);
    showPositionRedemptionConfirmedToast(kind, eventTitle);
  }
}
