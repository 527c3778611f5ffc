import { useEffect, useEffectEvent, useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useComboBuilderStore } from '../draft/comboDraftStore';
import { canSubmitComboReview, validateComboStake } from '../draft/comboErrors';
import { combinePrices, hasLeftComboQuote } from '../markets/comboQuote';
import { useCashShortage } from '../review/useCashShortage';
import { useComboPrices } from '../review/useComboPrices';
import { useComboAccount } from './comboAccount';
import {
  type ComboExecution,
  type ComboQuote,
  getShownStatus,
  LOCKED_AFTER_SUBMIT_STATUSES,
  SIGNABLE_STATUSES,
  shouldRefreshComboQuote,
  UNSIGNED_STATUSES,
} from './comboExecution';
import { dropQuote } from './dropQuote';
import { placeCombo } from './placeCombo';
import { type ComboPhase, useComboPlacementStore } from './placementStore';
import { refreshReview } from './refreshReview';
import { useFollowedExecution } from './useFollowedExecution';
import { useIsTooOld } from './useIsTooOld';
import { useRenewal } from './useRenewal';

export type { ComboPhase } from './placementStore';

interface ComboReviewController {
  /** In dollars: what is typed, or what the pending execution was asked for. */
  stake: string;
  /** Does nothing while `isStakeLocked`. */
  setStake(stake: string): void;
  isStakeLocked: boolean;
  /** What each pick costs just now; not finite until that is known. */
  prices: readonly (number | undefined)[];
  phase: ComboPhase;
  lastError: string | null;
  /** What there is instead, for a stake that can't be paid. The way on is to add funds. */
  shortage: string | undefined;
  /** Whether a press of the button does anything. */
  canPlace: boolean;
  pendingExecution: ComboExecution | undefined;
  /**
   * For `comboCtaCopy`; undefined without a pending execution. "acceptance_unknown" while nobody knows where it
   * stands, and "quote_expired" for a quote that a press renews.
   */
  executionStatus: string | undefined;
  /** The quote that a press signs. */
  currentQuote: ComboQuote | undefined;
  /** What that quote, or the combo that is being bought, pays if every pick wins: dollars as exact decimal text. */
  payout: string | undefined;
  /** Asks for a quote, or signs the one that is shown. Never fails. */
  placeCombo(): Promise<void>;
  /** Whether the pending execution can be given up, because nobody has signed it. */
  canDropQuote: boolean;
  /** Frees picks and stake to be changed. Never fails. */
  dropQuote(): Promise<unknown>;
  /** For "try again". Never fails. */
  refreshComboReview(): Promise<void>;
}

/** What the review of a combo shows and does. It may also run outside the review's own route. */
export function useComboReviewController({
  sourceSurface = 'predict',
  onConfirmed,
}: {
  /** The `feature` of its analytics. */
  sourceSurface?: string;
  onConfirmed?: () => void;
} = {}): ComboReviewController {
  const [typedStake, setTypedStake] = useState('');
  const { picks, pendingStake, pendingPrice, pendingLinkedAccountId, isDraftValid } = useComboBuilderStore(
    useShallow(({ picks, validationStatus, ...draft }) => ({
      picks,
      pendingPrice: draft.pendingPrice,
      pendingStake: draft.pendingStake,
      pendingLinkedAccountId: draft.pendingLinkedAccountId,
      isDraftValid:
        picks.length >= 2 &&
        picks.every(({ availability }) => availability === 'eligible') &&
        !['idle', 'invalid', 'unknown'].includes(validationStatus),
    })),
  );
  const { phase, lastError } = useComboPlacementStore(
    useShallow((placement) => ({ phase: placement.phase, lastError: placement.lastError })),
  );
  const { executionId, execution, refetch } = useFollowedExecution({ feature: sourceSurface });
  const account = useComboAccount(executionId ? pendingLinkedAccountId : undefined);
  const isPending = executionId !== null;
  const stake = pendingStake ?? typedStake;
  const isSignable = SIGNABLE_STATUSES.has(execution?.status ?? '');
  const isTooOld = useIsTooOld(execution);
  // Nobody signs a sum that the ticket cannot name.
  const isUnknownSum = isSignable && (!pendingStake || !execution?.payoutUsd);
  const prices = useComboPrices(picks);
  const price = combinePrices(prices);
  const isLeft = isSignable && hasLeftComboQuote(pendingPrice, price);
  const needsFreshQuote = isTooOld || isUnknownSum || isLeft;
  const isActionable = isSignable || isTooOld;

  useEndings((isConfirmed, endedStake) => {
    setTypedStake(isConfirmed ? '' : (endedStake ?? typedStake));
    if (isConfirmed) onConfirmed?.();
  });

  // Whoever closes the review has read it.
  useEffect(() => () => useComboPlacementStore.setState({ lastError: null }), []);

  const canPlace = canSubmitComboReview({
    isOpen: true,
    accountReady: account !== null,
    draftValid: isDraftValid,
    stakeValid: validateComboStake(stake).valid,
    executionLocked: LOCKED_AFTER_SUBMIT_STATUSES.has(execution?.status ?? ''),
    executionBusy: isPending && !isActionable,
    hasPersistedExecution: isPending,
    actionableQuoteSafe: isActionable,
    phaseIdle: phase === 'idle',
  });
  const feature = sourceSurface;
  useRenewal(isLeft ? execution?.executionId : undefined, () => {
    if (canPlace && account) {
      void placeCombo({ account, stake, price, shown: execution, needsFreshQuote: true, feature });
    }
  });
  const isStakeLocked = phase !== 'idle' || (isPending && pendingStake !== null);
  const shortage = useCashShortage(isStakeLocked ? '' : stake);

  return {
    stake,
    setStake(next) {
      if (!isStakeLocked) setTypedStake(next);
    },
    isStakeLocked,
    prices,
    phase,
    lastError,
    shortage,
    canPlace,
    pendingExecution: execution,
    executionStatus: isPending ? getShownStatus(execution, needsFreshQuote) : undefined,
    currentQuote: isSignable && !needsFreshQuote ? execution?.quote : undefined,
    payout: needsFreshQuote ? undefined : execution?.payoutUsd,
    async placeCombo() {
      if (!canPlace || !account) return;
      const press = { account, stake, price, shown: execution, feature };
      const isLate = shouldRefreshComboQuote(execution?.quote, execution?.status);
      // What is on screen holds, also when its quote runs out.
      const agreed = !needsFreshQuote && isLate ? execution?.payoutUsd : undefined;
      await placeCombo({ ...press, needsFreshQuote: needsFreshQuote || isLate, agreed });
    },
    canDropQuote: phase === 'idle' && isPending && UNSIGNED_STATUSES.has(execution?.status ?? ''),
    dropQuote: () => dropQuote(feature),
    refreshComboReview: () => refreshReview(execution, needsFreshQuote, refetch, feature),
  };
}

/** Hears of every end from now on, whoever has seen it first. */
function useEndings(onEnding: (isConfirmed: boolean, stake: string | null) => void): void {
  const tell = useEffectEvent(onEnding);
  useEffect(
    () =>
      useComboPlacementStore.subscribe(({ ending }, before) => {
        if (ending && ending !== before.ending) tell(ending.isConfirmed, ending.stake);
      }),
    [],
  );
}
