import { noteOwner, runLater } from '@/core/session/owner';
import { openScreen } from '@/frame/navigationGuard';

const SHEET_GONE_MS = 300;

/** Closes the sheet, and goes on once it is gone: it would cover what comes next. */
export function leaveTransferFor(open: () => unknown, close: () => void): void {
  close();
  runLater(noteOwner(), SHEET_GONE_MS, open);
}

/** Adds cash to the managed account. Once it has come, it can be moved on to the linked account it is meant for. */
export const openDepositFor = (moveTo: string | undefined): void =>
  openScreen({ pathname: '/funding/deposit', params: { destination: 'polymarket', moveTo } });
