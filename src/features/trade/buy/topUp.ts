import { runLater, type WorkOwner } from '@/core/session/owner';
import type { OldSafe } from '@/core/trading/setup/oldSafe';
import { openOldSafeMove, openPredictionDeposit } from '@/features/deposit/entry/fundingRoutes';
import { GONE_MS } from '@/frame/leaveFor';

/** For a modal that has just been told to close. */
export function openDepositAfterClose(owner: WorkOwner, platform: string): void {
  runLater(owner, GONE_MS, () => openPredictionDeposit({ platform }));
}

export function openOldSafeAfterClose(owner: WorkOwner, oldSafe: OldSafe): void {
  runLater(owner, GONE_MS, () => openOldSafeMove(oldSafe));
}
