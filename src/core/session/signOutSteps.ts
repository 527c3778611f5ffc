import { captureHandledError } from '@/core/analytics';
import { clearAfterSignOut } from '@/core/signOut';
import { fastStore, getBoolean, setBoolean } from '@/platform/storage';
import { revokeMPCSession } from './authService';
import type { SessionRecord } from './record';
import { sessionStore } from './sessionStore';

/** Set while a sign-out is not done: the stored record may still be there, or what was kept for the person. */
const SIGN_OUT_UNFINISHED_KEY = 'nuvra_session_left_behind';
/** Set while somebody who wants to leave is still signed in, for the moment that their last requests take. */
const SIGN_OUT_ASKED_KEY = 'nuvra_session_leaving';

export const isSignOutUnfinished = (): boolean => getBoolean(SIGN_OUT_UNFINISHED_KEY) === true;
export const setSignOutUnfinished = (isUnfinished: boolean): void =>
  mark(SIGN_OUT_UNFINISHED_KEY, isUnfinished);

/** With it, the next start signs out if this run of the app does not get to it. */
export const setSignOutAsked = (isAsked: boolean): void => mark(SIGN_OUT_ASKED_KEY, isAsked);

/** Whether the app was closed in the middle of a sign-out. */
export const wasSignOutLeft = (): boolean => isSignOutUnfinished() || getBoolean(SIGN_OUT_ASKED_KEY) === true;

function mark(key: string, isSet: boolean): void {
  try {
    if (isSet) setBoolean(key, true);
    else fastStore.remove(key);
  } catch {
    // A store that is full must not stop a sign-out half-way.
  }
}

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

/** Does what was left of a sign-out when the app was stopped, or the record could not be deleted. */
export async function finishSignOut(record: SessionRecord | null): Promise<void> {
  const remembered = record?.refresh ? sessionStore.writePendingRevoke(record.refresh) : undefined;
  const deleted = sessionStore.clear().then(
    () => true,
    () => false,
  );
  const [isDeleted, isCleared] = await Promise.all([
    deleted,
    clearPersonalData(),
    remembered?.catch(() => undefined),
  ]);
  if (!isDeleted) return;
  setSignOutUnfinished(!isCleared);
  setSignOutAsked(false);
}

/** Clears what the person leaves, and says whether all of it is gone. Never fails: what is left is reported. */
export async function clearPersonalData(): Promise<boolean> {
  const failed = await clearAfterSignOut();
  if (failed.length === 0) return true;
  captureHandledError(new Error(`Not cleared after sign-out: ${failed.join(', ')}`), {
    location: 'session.signOut',
  });
  return false;
}
