import { noteOwner } from '@/core/session/owner';

const GONE_MS = 300;

/** Closes the screen of a transfer, and goes on once it is gone. */
export function leaveTransfer(close: () => void, goOn: () => unknown): void {
  const owner = noteOwner();
  close();
  setTimeout(() => owner.isCurrent() && goOn(), GONE_MS);
}
