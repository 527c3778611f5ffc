import { showPredictionToast } from '@/core/trading/notices/predictionToasts';
import { LAST_REDEMPTION_REFETCH_MS, triggerRedemptionRefetch } from '@/core/trading/tradeRefetch';
import { usePolymarketTradingStore } from '@/core/trading/tradingStore';
import { t } from '@/ui/language';
import type { PolymarketPositionRecord } from '../snapshot/positionRecords';
import { isStillHeld } from './isStillHeld';

/** The redemption was sent and no answer came. It has not failed: the positions will tell. */
export class RedemptionOutcomeUnknownError extends Error {
  override name = 'RedemptionOutcomeUnknownError';
  constructor(options?: ErrorOptions) {
    super('The outcome of this redemption is not known yet', options);
  }
}

/** Lets the positions decide: `releaseUnanswered` ends the wait when they still hold it after the last refetch. */
export function followUnansweredRedemption(key: string): void {
  usePolymarketTradingStore.getState().setRedemptionPhase(key, 'confirming');
  triggerRedemptionRefetch(key);
  showPredictionToast({
    type: 'info',
    message: t('prediction.redemption.checking', 'Checking your position'),
    description: t('prediction.redemption.checkingDetail', 'No answer came. It may have gone through.'),
  });
}

/** Frees the buttons of unanswered redemptions whose position stood when it was last read. The key is kept. */
export function releaseUnanswered(snapshot: readonly PolymarketPositionRecord[], readAt: number): void {
  const { pendingRedemptions, failRedemption } = usePolymarketTradingStore.getState();
  for (const redemption of pendingRedemptions.values()) {
    const { key, kind, phase, transactionHash, submittedAt = readAt } = redemption;
    const isUnanswered = phase === 'confirming' && !transactionHash;
    if (
      !isUnanswered ||
      readAt - submittedAt < LAST_REDEMPTION_REFETCH_MS ||
      !isStillHeld(redemption, snapshot)
    )
      continue;
    failRedemption(key);
    showOutcomeUnknownToast(kind);
  }
}

/** Ends the wait for accounts that the person has left, as with a new trading wallet: nobody reads their positions. */
export function releaseLeftBehind(accountAddress: string): void {
  const left = usePolymarketTradingStore.getState().dropRedemptionsOutside(accountAddress);
  for (const { kind } of left) showOutcomeUnknownToast(kind);
}

export function showOutcomeUnknownToast(kind: string): void {
  showPredictionToast({
    type: 'info',
    message: t('prediction.redemption.unknown', 'The outcome is not known yet'),
    description:
      kind === 'claim'
        ? t('prediction.redemption.unknownClaim', 'Your winnings may still arrive. Trying again is safe.')
        : t('prediction.redemption.unknownClear', 'The position may still clear. Trying again is safe.'),
  });
}
