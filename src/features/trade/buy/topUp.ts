import type { WorkOwner } from '@/core/session/owner';
import { runLater } from '../order/afterOrder';

let openDeposit: ((platform: string) => void) | undefined;

/** The shell hands over the way to add cash. Until then a short balance only says so. */
export function providePredictionDeposit(open: typeof openDeposit): void {
  openDeposit = open;
}

export const canTopUp = (): boolean => openDeposit !== undefined;

const MODAL_GONE_MS = 300;

/** For a modal that has just been told to close. */
export function openDepositAfterClose(owner: WorkOwner, platform: string): void {
  runLater(owner, MODAL_GONE_MS, () => openDeposit?.(platform));
}
