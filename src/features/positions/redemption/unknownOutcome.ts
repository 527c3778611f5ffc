import { noteTrade } from '@/core/positions/freshTrades';
import type { PolymarketPositionRecord } from '@/core/positions/positionRecords';
import {
  showPositionRedemptionConfirmedToast,
  showPositionRedemptionFailedToast,
  showPredictionToast,
} from '@/core/trading/notices/predictionToasts';
import {
  invalidateAfterRedemption,
  LAST_REDEMPTION_REFETCH_MS,
  triggerRedemptionRefetch,
} from '@/core/trading/tradeRefetch';
import { type PendingRedemption, usePolymarketTradingStore } from '@/core/trading/tradingStore';
import { t } from '@/ui/language';
import { isStillHeld } from './isStillHeld';
import { areSharesGone } from './sharesLeft';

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
  const { pendingRedemptions, noteUnansweredRedemption, setRedemptionPhase } =
    usePolymarketTradingStore.getState();
  noteTrade(pendingRedemptions.get(key)?.tokenId ?? '', {});
  noteUnansweredRedemption(key);
  setRedemptionPhase(key, 'confirming');
  triggerRedemptionRefetch(key);
  showPredictionToast({
    type: 'info',
    message: t('prediction.redemption.checking', 'Checking your position'),
    description: t('prediction.redemption.checkingDetail', 'No answer came. It may have gone through.'),
  });
}

/** Ends the wait for redemptions whose position still stood after the last refetch, as far as the chain says how it ended. */
export function releaseOverdue(snapshot: readonly PolymarketPositionRecord[], readAt: number): void {
  const { pendingRedemptions, unansweredRedemptions, endRedemption } = usePolymarketTradingStore.getState();
  for (const redemption of pendingRedemptions.values()) {
    const { phase, submittedAt = readAt } = redemption;
    const isOverdue = phase === 'confirming' && readAt - submittedAt >= LAST_REDEMPTION_REFETCH_MS;
    if (isOverdue && isStillHeld(redemption, snapshot)) void release(redemption);
  }
  // Those that can be tried again are still followed: they may be paid yet.
  for (const redemption of unansweredRedemptions.values()) {
    const { key, submittedAt = readAt } = redemption;
    const isOver = readAt - submittedAt > LONGEST_WAIT_MS && isStillHeld(redemption, snapshot);
    if (isOver && !pendingRedemptions.has(key)) endRedemption(key);
  }
}

type End = 'paid' | 'reverted' | 'unclear';

/** Undefined while it may still take its block, or nobody can say. */
async function readEnd(redemption: PendingRedemption): Promise<End | undefined> {
  const { tokenId, accountAddress, transactionHash: hash, submittedAt = Date.now() } = redemption;
  if (await areSharesGone(tokenId, accountAddress)) return 'paid';
  if (!hash) return 'unclear';
  const { polygonService } = await import('@/core/chains/evm/PolygonService');
  const receipt = await polygonService.getProvider().getTransactionReceipt(hash);
  if (receipt?.status === 0) return 'reverted';
  if (!receipt) return Date.now() - submittedAt > LONGEST_WAIT_MS ? 'unclear' : undefined;
  const canLook = tokenId && accountAddress;
  const left = canLook ? await polygonService.getOutcomeShares(accountAddress, tokenId) : 0n;
  return left > 0n ? 'unclear' : undefined;
}

async function release(redemption: PendingRedemption): Promise<void> {
  const { key, kind, isTold, transactionHash, submittedAt = Date.now() } = redemption;
  const isForgotten = isTold && Date.now() - submittedAt > LONGEST_WAIT_MS;
  const end = isTold ? undefined : await readEnd(redemption).catch(() => undefined);
  // Another look may have been quicker, or somebody else be signed in.
  const { pendingRedemptions, endRedemption, failRedemption } = usePolymarketTradingStore.getState();
  if (pendingRedemptions.get(key) !== redemption) return;
  if (isForgotten) endRedemption(key);
  if (!end) return;
  if (end === 'paid') return tellCollected(key);
  // Without an answer, another try is the same redemption.
  if (transactionHash) endRedemption(key);
  else failRedemption(key);
  if (end === 'unclear') showOutcomeUnknownToast(kind);
  else showPositionRedemptionFailedToast(kind);
}

/** The chain no longer has the position, while the venue's list may go on naming it for minutes. */
export function tellCollected(key: string): void {
  const { pendingRedemptions, noteToldRedemption } = usePolymarketTradingStore.getState();
  const redemption = pendingRedemptions.get(key);
  if (!redemption) return;
  noteToldRedemption(key);
  noteTrade(redemption.tokenId, {});
  invalidateAfterRedemption();
  showPositionRedemptionConfirmedToast(redemption.kind, redemption.eventTitle || undefined);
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
