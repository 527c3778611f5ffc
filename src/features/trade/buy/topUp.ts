import { runLater, type WorkOwner } from '@/core/session/owner';
import type { OldSafe } from '@/core/trading/setup/oldSafe';
import { openOldSafeMove, openPredictionDeposit } from '@/features/deposit/entry/fundingRoutes';

const MODAL_GONE_MS = 300;

/** For a modal that has just been told to close. */
export function openDepositAfterClose(owner: WorkOwner, platform: string): void {
  runLater(owner, MODAL_GONE_MS, () => openPredictionDeposit({ platform }));
}

export function openOldSafeAfterClose(owner: WorkOwner, oldSafe: OldSafe): void {
  runLater(owner, MODAL_GONE_MS, () => openOldSafeMove(oldSafe));
}
