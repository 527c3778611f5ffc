import { getPredictionExecutionErrorCode } from '@/core/trading/notices/executionErrors';
import { PURCHASE_BUSY_MESSAGE } from '@/core/trading/purchases/purchaseChecks';
import { PREDICTION_SELF_EXCLUSION_MESSAGE } from '@/core/trading/selfExclusion';
import { STILL_CONFIRMING } from '@/core/trading/setup/enableErrors';
import { NotReviewedError } from '@/core/wallet/signing/review';
import { showErrorToast, showInfoToast } from '@/ui/feedback/showToast';

const NOT_READY = 'Your account is almost ready. Nothing was bought. Try again in a moment.';
const OTHER_PURCHASE = 'Another purchase is still on its way. Try again when it’s done.';

/** Why a first prediction was not accepted. */
function getPlacementProblem(error: unknown): string {
  if (error instanceof NotReviewedError) return error.message;
  const code = getPredictionExecutionErrorCode(error);
  const message = error instanceof Error ? error.message : '';
  // They have stopped trading on another device.
  if (code === 'SELF_EXCLUDED') return PREDICTION_SELF_EXCLUSION_MESSAGE;
  if (code === 'PURCHASE_SIGNER_NOT_READY' || message === STILL_CONFIRMING) return NOT_READY;
  if (code === 'PURCHASE_ACTIVE' || message === PURCHASE_BUSY_MESSAGE) return OTHER_PURCHASE;
  return 'We couldn’t place your prediction. Nothing was bought. Please try again.';
}

export const tellPlacementProblem = (error: unknown): void => showErrorToast(getPlacementProblem(error));

/** The wallet of somebody who has just signed up is still being made. */
export const tellWalletMissing = (): void => showInfoToast(NOT_READY);

/** For somebody who has left the screen before its price changed. */
export const tellUnseenChange = (): void =>
  showInfoToast('Your free prediction wasn’t placed: its price has changed. Open it again to review it.');
