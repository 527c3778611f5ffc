import { useEffect, useRef } from 'react';
import { track, trackCta } from '@/core/analytics';
import { useBalanceRefresh } from '@/core/assets/portfolio/balanceRefresh';
import { messageOf } from '@/core/errorMessage';
import { OwnerChangedError } from '@/core/session/owner';
import { toasts } from '@/core/toasts';
import { goBack } from '@/frame/goBack';
import { haptics } from '@/ui/haptics';
import { t } from '@/ui/language';
import type { TraderCashbackOffer } from './cashbackOffer';
import { UnknownClaimError } from './claimOnce';
import { openSolanaTransaction } from './openSolanaTransaction';
import type { useTraderCashback } from './useTraderCashback';

/** What the page's one button does. */
export function useCashbackAction({ offer, claim }: ReturnType<typeof useTraderCashback>) {
  useRefreshOnDelivery(offer);

  async function handleClaim(): Promise<void> {
    void trackCta('rewards', 'trader_cashback_claimed', { location: 'cashback_page' });
    await claim.mutateAsync().then(({ offer: claimed }) => tellSuccess(claimed?.state), tellFailure);
  }

  return async function handlePrimaryAction(): Promise<void> {
    if (!offer) return;
    const { state, payout } = offer;
    if (state === 'eligible') await handleClaim();
    else if (state === 'claimed' && payout?.txHash) await openSolanaTransaction(payout.txHash);
    else goBack('/airdrop');
  };
}

/** The state is missing when the claim was accepted without a word on the offer. */
function tellSuccess(state: string | undefined): void {
  haptics.success();
  void track('flow_completed', { flow: 'trader_cashback', step: state });
  if (state === 'claimed') {
    toasts.success(t('cashback.toast.sent', 'Cashback sent'), {
      description: t('cashback.toast.sentLine', 'USDC has been delivered to your wallet.'),
    });
  } else {
    toasts.success(t('cashback.toast.started', 'Cashback claim started'), {
      description: t('cashback.toast.startedLine', 'We’re verifying the treasury transfer.'),
    });
  }
}

function tellFailure(error: unknown): void {
  // Not for the eyes of whoever is signed in by now.
  if (error instanceof OwnerChangedError) return;
  if (error instanceof UnknownClaimError) {
    toasts.info(error.message);
    return;
  }
  void track('flow_failed', { flow: 'trader_cashback', step: 'claim' });
  toasts.error(messageOf(error) ?? t('cashback.toast.failed', 'Cashback could not be claimed right now.'));
}

/** The wallet shows the money as soon as this page says that it is there. */
function useRefreshOnDelivery(offer: TraderCashbackOffer | null): void {
  const { refreshBalances } = useBalanceRefresh();
  const state = offer?.state;
  const lastState = useRef(state);
  useEffect(() => {
    const isDelivered = state === 'claimed' && lastState.current !== undefined && lastState.current !== state;
    lastState.current = state;
    if (isDelivered) void refreshBalances();
  }, [state, refreshBalances]);
}
