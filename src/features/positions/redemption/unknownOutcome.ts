import type { PolymarketPositionRecord } from '@/core/positions/positionRecords';
import {
  showPositionRedemptionFailedToast,
  showPredictionToast,
} from '@/core/trading/notices/predictionToasts';
import { LAST_REDEMPTION_REFETCH_MS, triggerRedemptionRefetch } from '@/core/trading/tradeRefetch';
import { type PendingRedemption, usePolymarketTradingStore } from '@/core/trading/tradingStore';
import { t } from '@/ui/language';
import { isStillHeld } from './isStillHeld';

/** What no block has taken by then has been dropped, or was never sent. */
const LONGEST_WAIT_MS = 10 * 60_000;

/** The redemption was sent and no answer came. It has not failed: the positions will tell. */
export class RedemptionOutcomeUnknownError extends Error {
  override name = 'RedemptionOutcomeUnknownError';
  constructor(options?: ErrorOptions) {
    super('The outcome of this redemption is not known yet', options);
  }
}

/** Lets the positions decide: `releaseOverdue` ends the wait when they still hold it after the last refetch. */
export function followUnansweredRedemption(key: string): void {
  const { noteUnansweredRedemption, setRedemptionPhase } = usePolymarketTradingStore.getState();
  noteUnansweredRedemption(key);
  setRedemptionPhase(key, 'confirming');
  triggerRedemptionRefetch(key);
  showPredictionToast({
    type: 'info',
    message: t('prediction.redemption.checking', 'Checking your position'),
    description: t('prediction.redemption.checkingDetail', 'No answer came. It may have gone through.'),
  });
}

/**
 * Frees the buttons of redemptions whose position still stood after the last refetch: at once where no answer came, and
 * otherwise when the chain says that the transaction is over.
 */
export function releaseOverdue(snapshot: readonly PolymarketPositionRecord[], readAt: number): void {
  const { pendingRedemptions, unansweredRedemptions, failRedemption, endRedemption } =
    usePolymarketTradingStore.getState();
  for (const redemption of pendingRedemptions.values()) {
    const { key, kind, phase, transactionHash, submittedAt = readAt } = redemption;
    const isOverdue = phase === 'confirming' && readAt - submittedAt >= LAST_REDEMPTION_REFETCH_MS;
    if (!isOverdue || !isStillHeld(redemption, snapshot)) continue;
    if (transactionHash) {
      void releaseFailed(redemption, transactionHash);
      continue;
    }
    failRedemption(key);
    showOutcomeUnknownToast(kind);
  }
  // Those that can be tried again are still followed: they may be paid yet.
  for (const redemption of unansweredRedemptions.values()) {
    const { key, submittedAt = readAt } = redemption;
    const isOver = readAt - submittedAt > LONGEST_WAIT_MS && isStillHeld(redemption, snapshot);
    if (isOver && !pendingRedemptions.has(key)) endRedemption(key);
  }
}

/** Without a receipt, the transaction may still take its block. */
async function releaseFailed(redemption: PendingRedemption, hash: string): Promise<void> {
  const { key, kind, tokenId, accountAddress, submittedAt = Date.now() } = redemption;
  const { polygonService } = await import('@/core/chains/evm/PolygonService');
  const readEnd = async () => {
    const receipt = await polygonService.getProvider().getTransactionReceipt(hash);
    if (receipt?.status === 0) return 'reverted';
    if (!receipt && Date.now() - submittedAt > LONGEST_WAIT_MS) return 'unclear';
    const canLook = receipt && tokenId && accountAddress;
    const left = canLook ? await polygonService.getOutcomeShares(accountAddress, tokenId) : 0n;
    return left > 0n ? 'unclear' : undefined;
  };
  const end = await readEnd().catch(() => undefined);
  // Another look may have been quicker, or somebody else be signed in.
  const { pendingRedemptions, endRedemption } = usePolymarketTradingStore.getState();
  if (!end || pendingRedemptions.get(key)?.transactionHash !== hash) return;
  endRedemption(key);
  if (end === 'unclear') showOutcomeUnknownToast(kind);
  else showPositionRedemptionFailedToast(kind);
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
