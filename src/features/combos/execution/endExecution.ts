import { track } from '@/core/analytics';
import { onSignedOut } from '@/core/signOut';
import { toasts } from '@/core/toasts';
import { useLinkedPredictionAccountStore } from '@/core/trading/linked/linkedAccountStore';
import { isOnScreen } from '@/core/trading/orders/ordersOnScreen';
import { t } from '@/ui/language';
import { useComboBuilderStore } from '../draft/comboDraftStore';
import { nameComboAccount } from './comboAccount';
import type { ComboExecution } from './comboExecution';
import { useComboPlacementStore } from './placementStore';
import { refreshAfterCombo } from './refreshAfterCombo';

// What happens when a draft's execution ends. The app follows it from several places at once; whoever sees the end
// first deals with it, and the others find it done.

const FLOW = 'prediction_combo';

const ended = new Set<string>();
const cancelledHere = new Set<string>();

onSignedOut('combo executions', () => {
  ended.clear();
  cancelledHere.clear();
});

/** Notes that this app itself is about to cancel the execution, so that its end is no failure. */
export function expectCancellation(executionId: string): void {
  cancelledHere.add(executionId);
}

/** Who has seen the end, for analytics. */
export interface EndWitness {
  feature: string;
  isOutsideReview?: boolean;
}

/** Deals with the end of the draft's pending execution. */
export function endExecution(execution: ComboExecution, witness: EndWitness): void {
  const { executionId, status } = execution;
  const { pendingExecutionId, pendingIsSigned, picks } = useComboBuilderStore.getState();
  if (executionId !== pendingExecutionId) return;
  const isFirst = !ended.has(executionId);
  ended.add(executionId);
  const facts = { flow: FLOW, feature: witness.feature, pick_count: picks.length };
  const outside = witness.isOutsideReview && { recovered_outside_review: true };

  if (status === 'confirmed') {
    if (isFirst) {
      void track('flow_completed', { ...facts, ...outside, outcome: 'confirmed', execution_id: executionId });
      toasts.success(t('combo.confirmed', 'Combo confirmed'));
    }
    refreshAfterCombo();
    release({ executionId, isConfirmed: true, error: null, payout: execution.payoutUsd });
    return;
  }

  const isExpiry = status === 'quote_expired' || status === 'signature_expired';
  const { phase } = useComboPlacementStore.getState();
  const isIdle = phase === 'idle';
  const isOwnDoing = cancelledHere.has(executionId) && (isExpiry || status === 'canceled');
  // Nobody waits for a quote that lapses unsigned.
  const isQuiet = isOwnDoing || (isIdle && isExpiry && !pendingIsSigned);
  if (isFirst && !isOwnDoing && (witness.isOutsideReview || !isQuiet)) {
    const step = witness.isOutsideReview ? 'execution_terminal_outside_review' : 'execution_terminal';
    void track('flow_failed', { ...facts, step, execution_status: status });
  }
  const failure =
    execution.error?.message ??
    (isExpiry
      ? t('combo.quote.expired', 'Quote expired. Request a fresh Combo quote.')
      : t('combo.notCompleted', 'Combo placement did not complete.'));
  // Whoever has signed and left the review would never hear of it.
  const isUnseen = witness.isOutsideReview && !isOnScreen(executionId);
  if (isFirst && isUnseen && pendingIsSigned && !isOwnDoing) toasts.error(failure);
  // What made the app cancel it may have been said already.
  const { lastError } = useComboPlacementStore.getState();
  release({
    executionId,
    isConfirmed: false,
    error: isOwnDoing ? lastError : isQuiet ? null : failure,
    keepsAgreed: isQuiet && phase !== 'canceling',
  });
}

/**
 * The backend knows the execution no more, so nobody can say how it ended: the combo may have been bought. The draft
 * must not stay frozen for it.
 */
export function releaseLostExecution(executionId: string): void {
  if (useComboBuilderStore.getState().pendingExecutionId !== executionId) return;
  refreshAfterCombo();
  const { accounts } = useLinkedPredictionAccountStore.getState();
  const account = nameComboAccount(useComboBuilderStore.getState().pendingLinkedAccountId, accounts, t);
  const notice = account
    ? t(
        'combo.lostIn',
        'This Combo can no longer be followed. Look at the positions of {{account}} before you place it again.',
        { account },
      )
    : t(
        'combo.lost',
        'This Combo can no longer be followed. Look at your positions before you place it again.',
      );
  toasts.info(notice);
  release({ executionId, isConfirmed: false, error: notice });
}

/** Frees the draft. The picks of a combo that was not bought stay. */
function release(end: {
  executionId: string;
  isConfirmed: boolean;
  error: string | null;
  payout?: string | undefined;
  /** Its quote has only run out, or given way to the next. */
  keepsAgreed?: boolean;
}): void {
  const { executionId, isConfirmed, error, payout, keepsAgreed = false } = end;
  const { picks, pendingStake, pendingLinkedAccountId, actions } = useComboBuilderStore.getState();
  if (isConfirmed) actions.clearDraft(true);
  else actions.setPendingExecutionId(null);
  useComboPlacementStore.setState({
    lastError: error,
    signer: null,
    ...(!keepsAgreed && { agreed: null }),
    ending: {
      executionId,
      isConfirmed,
      stake: pendingStake,
      payout,
      pickCount: picks.length,
      linkedAccountId: pendingLinkedAccountId,
    },
  });
}
