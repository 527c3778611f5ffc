import type { WorkOwner } from '@/core/session/owner';
import { openPredictionDeposit } from '@/features/deposit/entry/fundingRoutes';
import { runLater } from '../order/afterOrder';

const MODAL_GONE_MS = 300;

/** For a modal that has just been told to close. */
export function openDepositAfterClose(owner: WorkOwner, platform: string): void {
  runLater(owner, MODAL_GONE_MS, () => openPredictionDeposit({ platform }));
}
