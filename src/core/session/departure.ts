import { captureHandledError } from '@/core/analytics';
import { clearAfterSignOut } from '@/core/signOut';
import { getBoolean, setBoolean } from '@/platform/storage';
import { revokeMPCSession } from './authService';
import type { SessionRecord } from './record';
import { sessionStore } from './sessionStore';

/** Set while a stored record may still be there that nobody is to be signed in with. */
const LEFT_BEHIND_KEY = 'nuvra_session_left_behind';

export const isRecordLeftBehind = (): boolean => getBoolean(LEFT_BEHIND_KEY) === true;
export const setRecordLeftBehind = (leftBehind: boolean): void => setBoolean(LEFT_BEHIND_KEY, leftBehind);

/**
 * Ends a session at the service. The token is remembered until that has worked, so neither a lost network nor
 * the end of the app leaves a session open.
 */
export async function revokeOrRemember(refreshToken: string | null): Promise<void> {
  if (!refreshToken) return;
  const remembered = sessionStore.writePendingRevoke(refreshToken).catch(() => undefined);
  try {
    await revokeMPCSession(refreshToken);
    await remembered;
    await sessionStore.clearPendingRevoke(refreshToken);
  } catch {
    // The next start tries again.
  }
}

/** Ends the sessions that earlier sign-outs could not end. */
export async function retryPendingRevoke(): Promise<void> {
  const pending = await sessionStore.readPendingRevoke().catch(() => []);
  await Promise.all(pending.map(revokeOrRemember));
}

/** Deletes a record whose sign-out did not get that far. */
export async function discardLeftBehind({ refresh }: SessionRecord): Promise<void> {
  const remembered = refresh ? sessionStore.writePendingRevoke(refresh) : undefined;
  const [deleted] = await Promise.allSettled([sessionStore.clear(), remembered]);
  if (deleted.status === 'fulfilled') setRecordLeftBehind(false);
}

/** Clears what the person leaves in stores and caches. Never fails: what could not be cleared is reported. */
export async function clearPersonalData(): Promise<void> {
  const failed = await clearAfterSignOut();
  if (failed.length === 0) return;
  captureHandledError(new Error(`Not cleared after sign-out: ${failed.join(', ')}`), {
    location: 'session.signOut',
  });
}
