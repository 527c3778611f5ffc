import { useEffect, useRef, useState } from 'react';
import { useBalanceRefresh } from '@/core/assets/portfolio/balanceRefresh';
import { messageOf } from '@/core/errorMessage';
import { useGuestGuard } from '@/core/sdk/account/useGuestGuard';
import { useIsAppActive } from '@/core/sdk/useIsAppActive';
import { serverNow, useServerTime } from '@/core/serverClock';
import { useSession } from '@/core/session/hooks';
import { noteOwner, OwnerChangedError } from '@/core/session/owner';
import { toasts } from '@/core/toasts';
import { formatMarketCountdown } from '@/frame/docks/countdown/formatMarketCountdown';
import { haptics } from '@/ui/haptics';
import { t } from '@/ui/language';
import { useSurpriseBonuses } from './bonusQueries';
import { formatBonusAmount, isOnItsWay, sayOnItsWay } from './bonusRecords';
import { newSpin, nextDayAfter, readStanding, type Spin, type SpinOutcome } from './spins';
import { useLastSpin } from './useLastSpin';

/** Some bonuses are paid only after a while. */
const PAID_WITHIN_MS = [15_000, 60_000];

/** Everything that the screen of the surprise bonus shows and does. */
export function useSurpriseBonus() {
  const { isSignedIn, isRestoring } = useSession();
  const { requireAuth } = useGuestGuard();
  const { refreshBalances, scheduleBalanceRefresh } = useBalanceRefresh();
  const { query, claim, readNow } = useSurpriseBonuses();
  const { spin, isLoading: isSpinStateLoading, keepSpin } = useLastSpin();
  const [isSpinning, setIsSpinning] = useState(false);
  const now = useServerTime(useIsAppActive());
  const nextSpin = useRef<Spin>(undefined);
  const hasFailedToLoad = query.data === undefined && query.errorUpdateCount > 0;
  useLoadingFailure(hasFailedToLoad);

  // What the wheel stands on must not change under a running spin.
  const standing = readStanding(query.data ?? [], isSpinning ? undefined : spin, now);
  const { hasCompletedSpin, pendingBonus, claimedBonus } = standing;

  async function handleSpinStart(): Promise<SpinOutcome> {
    if (!isSignedIn) {
      requireAuth(t('you.surpriseBonus.guest', 'Spin for a bonus'));
      throw new Error('Nobody is signed in');
    }
    setIsSpinning(true);
    const held = await noteOwner()
      .settle(readNow())
      .catch((error) => {
        setIsSpinning(false);
        if (!(error instanceof OwnerChangedError)) {
          toasts.error(
            t('you.surpriseBonus.spinFailed', 'The wheel didn’t start. Your spin isn’t used up: try again.'),
          );
        }
        throw error;
      });
    nextSpin.current = newSpin(held, serverNow());
    return nextSpin.current.outcome;
  }

  function handleSpinCompleted(outcome: SpinOutcome): void {
    if (outcome === 'win') haptics.success();
    const spun = nextSpin.current;
    // A wheel that turned past midnight has used up the new day's spin, which is the one that shows its result.
    if (spun) keepSpin({ ...spun, at: Math.max(spun.at, serverNow()) });
    setIsSpinning(false);
  }

  async function handleClaimBonus(): Promise<void> {
    if (!pendingBonus || claim.isPending) return;
    try {
      const claimed = await claim.mutateAsync(pendingBonus);
      const { amount } = claimed;
      const isLate = isOnItsWay(claimed);
      haptics.success();
      toasts.success(
        t('you.surpriseBonus.claimed', '{{amount}} USDC claimed', { amount: formatBonusAmount(amount) }),
        {
          description: isLate
            ? sayOnItsWay(amount, t)
            : t('you.surpriseBonus.claimedLine', 'Your bonus is in your wallet.'),
        },
      );
      if (isLate) scheduleBalanceRefresh({ delaysMs: PAID_WITHIN_MS });
      else void refreshBalances();
    } catch {
      // The screen says why, where the bonus waits.
    }
  }

  return {
    pendingBonus,
    claimedBonus,
    hasActiveBonus: pendingBonus !== undefined,
    timeUntilExpiry: pendingBonus?.expiresAt ? countdownTo(pendingBonus.expiresAt, now) : undefined,
    shouldShowClaimedState: claimedBonus !== undefined,
    isInitialLoading: isRestoring || (isSignedIn && query.data === undefined),
    hasFailedToLoad,
    loadAgain: () => void query.refetch(),
    isSpinStateLoading,
    wheelOutcome: standing.outcome,
    wheelDisabled: claim.isPending,
    hasCompletedSpin,
    countdownLabel: hasCompletedSpin ? countdownTo(nextDayAfter(now), now) : '',
    handleSpinStart,
    handleSpinCompleted,
    handleClaimBonus,
    isClaiming: claim.isPending,
    claimFailure: describeFailure(claim.error),
  };
}

const countdownTo = (moment: number, now: number): string => formatMarketCountdown((moment - now) / 1000);

function describeFailure(error: Error | null): string | undefined {
  // Not for the eyes of whoever is signed in by now.
  if (!error || error instanceof OwnerChangedError) return undefined;
  return messageOf(error) ?? t('you.surpriseBonus.claimFailed', 'Your bonus could not be claimed right now.');
}

/** Says once that the bonuses don't load; they are asked for until they do. */
function useLoadingFailure(hasFailed: boolean): void {
  useEffect(() => {
    if (!hasFailed) return;
    toasts.error(t('you.surpriseBonus.loadFailed', 'Your bonus didn’t load. We keep trying.'));
  }, [hasFailed]);
}
