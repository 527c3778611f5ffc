import { useEffect, useEffectEvent } from 'react';
import { captureHandledError } from '@/core/analytics';
import { refreshWalletBalances } from '@/core/assets/portfolio/balanceRefresh';
import { refreshBuilderFeeStatus } from '@/core/hyperliquid/approvals/builderFee';
import { queryClient } from '@/core/query';
import { useIsAppActive } from '@/core/sdk/useIsAppActive';
import { adoptPurchaseAgent } from '@/core/trading/purchases/agent/purchaseAgent';
import { isSignedInAs, useBuyer } from '@/core/trading/purchases/buyer';
import { usePurchaseStore } from '@/core/trading/purchases/purchaseStore';
import { followPurchases } from '@/core/trading/purchases/recovery/followPurchases';
import { triggerPostTradeRefetch } from '@/core/trading/tradeRefetch';

const ADOPT_AGAIN_MS = 4000;
const LONGEST_PAUSE_MS = 120_000;

/** Follows the person's purchase to its end, whatever screen they are on, also after a restart. */
export function PredictionPurchaseRecoveryHost(): null {
  const { account = '', owner = '' } = useBuyer() ?? {};
  const isAppActive = useIsAppActive();
  const isFollowing = account !== '' && isAppActive;
  const status = usePurchaseStore(({ attempts }) => attempts[account]?.status);
  const runningId = status?.active ? status.purchaseId : undefined;
  const endedId = status?.active === false ? status.purchaseId : undefined;
  const isTold = usePurchaseStore(({ attempts }) => attempts[account]?.notified === true);

  useEffect(() => (isFollowing ? followPurchases(account) : undefined), [isFollowing, account]);

  // A running purchase holds cash back.
  useEffect(() => {
    if (runningId) void queryClient.invalidateQueries({ queryKey: ['prediction-cash'] });
  }, [runningId]);

  const takeInEnd = useEffectEvent((buyer: string) => {
    // It ended before the app's start.
    if (isTold) return;
    void refreshWalletBalances(queryClient, { evmAddress: buyer });
    triggerPostTradeRefetch();
    // A first purchase on Hyperliquid has had the fee approved. Selling must not ask for that again.
    void refreshBuilderFeeStatus(buyer);
  });
  useEffect(() => {
    if (endedId) takeInEnd(owner);
  }, [endedId, owner]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a purchase that has ended may have had an agent approved
  useEffect(() => {
    if (!isFollowing) return;
    let next: ReturnType<typeof setTimeout> | undefined;
    let isOver = false;
    let pause = ADOPT_AGAIN_MS;
    const adopt = () =>
      adoptPurchaseAgent(owner).catch((error: unknown) => {
        if (isOver || !isSignedInAs(account)) return;
        captureHandledError(error, { location: 'purchases.adoptAgent', level: 'warning', deduplicate: true });
        // Without it, the person would have another agent approved.
        next = setTimeout(adopt, pause);
        pause = Math.min(pause * 2, LONGEST_PAUSE_MS);
      });
    void adopt();
    return () => {
      isOver = true;
      clearTimeout(next);
    };
  }, [isFollowing, account, owner, endedId]);

  return null;
}
