import { noteOwner, runLater } from '@/core/session/owner';

/** What a sheet, a modal or a screen needs to go. */
export const GONE_MS = 300;

/** Closes what is open, and goes on once it is gone: it would cover what comes next. */
export function leaveFor(close: () => void, next: () => unknown): void {
  const owner = noteOwner();
  close();
  runLater(owner, GONE_MS, next);
}
