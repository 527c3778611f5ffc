import { useEffect, useEffectEvent, useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useComboBuilderStore } from '../draft/comboDraftStore';
import { canSubmitComboReview, validateComboStake } from '../draft/comboErrors';
import { comboSelectionKey } from '../draft/comboPick';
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
  UNFILLED_TERMINAL_STATUSES,
  UNSIGNED_STATUSES,
} from './comboExecution';
import { dropQuote } from './dropQuote';
import { placeCombo } from './placeCombo';
import { type ComboPhase, useComboPlacementStore } from './placementStore';
import { refreshReview } from './refreshReview';
import { useAgreedPayout } from './useAgreedPayout';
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
   * For `comboCtaCopy`; undefined before the first quote. "acceptance_unknown" while nobody knows where it stands, and
   * "quote_expired" where a press asks for another quote and signs none.
   */
  executionStatus: string | undefined;
  /** The quote that can be signed now. */
  currentQuote: ComboQuote | undefined;
  /** What the combo pays if every pick wins: dollars as exact decimal text. */
  payout: string | undefined;
  /** A press signs whatever pays as much, and maybe a little more. Otherwise it is what the combo pays that is being bought. */
  isLeastPayout: boolean;
  /** Asks for a quote, or signs the one that is shown. Never fails. */
  placeCombo(): Promise<void>;
  /** From the first quote on, picks and stake stand still, also while the next quote has yet to be asked for. */
  isQuoted: boolean;
  /** Whether the quote can be given up, because nobody has signed it. */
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
  const hasEnded = UNFILLED_TERMINAL_STATUSES.has(execution?.status ?? '');
  const agreed = useAgreedPayout({
    terms: [account?.makerAddress, comboSelectionKey(picks), Number(stake)].join(),
    price,
    quoted:
      isSignable && !needsFreshQuote && execution?.payoutUsd
        ? { payoutUsd: execution.payoutUsd, price: pendingPrice }
        : undefined,
    isIdle: phase === 'idle',
    isAwaited: isPending && !isSignable && !hasEnded,
  });
  const isBought = LOCKED_AFTER_SUBMIT_STATUSES.has(execution?.status ?? '');
  const isRenewable = isPending || phase !== 'idle' || isDraftValid;
  const least = isBought || !isRenewable ? undefined : agreed;
  // A quote that has run out is as good as ready: a press takes the next one.
  const renewed = least && (phase === 'idle' ? 'quote_ready' : 'requesting_quote');

  useEndings((isConfirmed, endedStake) => {
    setTypedStake(isConfirmed ? '' : (endedStake ?? typedStake));
    if (isConfirmed) onConfirmed?.();
  });

  // Whoever closes the review has read it, and agrees to nothing any more.
  useEffect(() => () => useComboPlacementStore.setState({ lastError: null, agreed: null }), []);

  const canPlace = canSubmitComboReview({
    isOpen: true,
    accountReady: account !== null,
    draftValid: isDraftValid,
    stakeValid: validateComboStake(stake).valid,
    executionLocked: isBought,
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
  const isStakeLocked = phase !== 'idle' || (isPending && pendingStake !== null) || least !== undefined;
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
    executionStatus: isPending && !hasEnded ? getShownStatus(execution, needsFreshQuote && !least) : renewed,
    currentQuote: isSignable && !needsFreshQuote ? execution?.quote : undefined,
    payout: least ?? (needsFreshQuote ? undefined : execution?.payoutUsd),
    isLeastPayout: least !== undefined,
    async placeCombo() {
      if (!canPlace || !account) return;
      const press = { account, stake, price, shown: execution, feature };
      const isLate = shouldRefreshComboQuote(execution?.quote, execution?.status);
      await placeCombo({ ...press, needsFreshQuote: needsFreshQuote || isLate, agreed: least });
    },
    isQuoted: isPending || least !== undefined,
    canDropQuote:
      phase === 'idle' && (isPending ? UNSIGNED_STATUSES.has(execution?.status ?? '') : least !== undefined),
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
