import { whenUnlocked } from '@/platform/appState';
import { SerialQueue } from '@/platform/SerialQueue';
import { secrets } from '@/platform/secrets';
import { readSessionRecord, type SessionRecord } from './record';

export const SESSION_RECORD_KEY = 'nuvra_session_v1';
export const PENDING_REVOKE_KEY = 'nuvra_session_pending_revoke';

const onThisDeviceOnly = { thisDeviceOnly: true };

/**
 * The session's two secure items. Every access is queued, so a write that was called before a sign-out's
 * delete is always undone by that delete.
 */
export class SessionStore extends SerialQueue {
  read(): Promise<SessionRecord | null> {
    return this.run(async () => {
      await whenUnlocked();
      const text = await secrets.get(SESSION_RECORD_KEY);
      return text ? readSessionRecord(text) : null;
    });
  }

  write(record: SessionRecord): Promise<void> {
    return this.run(() => secrets.set(SESSION_RECORD_KEY, JSON.stringify(record), onThisDeviceOnly));
  }

  clear(): Promise<void> {
    return this.run(() => secrets.remove(SESSION_RECORD_KEY));
  }

  /** The refresh tokens whose sessions still have to be ended at the service, the oldest first. */
  readPendingRevoke(): Promise<string[]> {
    return this.run(readPending);
  }

  /** Remembers one more refresh token; none that waits already is lost. */
  writePendingRevoke(refreshToken: string): Promise<void> {
    return this.run(async () => {
      const pending = await readPending();
      if (!pending.includes(refreshToken)) await writePending([...pending, refreshToken]);
    });
  }

  clearPendingRevoke(refreshToken: string): Promise<void> {
    return this.run(async () => {
      const pending = await readPending();
      if (pending.includes(refreshToken))
        await writePending(pending.filter((token) => token !== refreshToken));
    });
  }
}

// One token a line: the item of a device with a single waiting token is simply that token.
const readPending = async () => ((await secrets.get(PENDING_REVOKE_KEY)) ?? '').split('\n').filter(Boolean);
const writePending = (tokens: string[]) =>
  tokens.length > 0
    ? secrets.set(PENDING_REVOKE_KEY, tokens.join('\n'), onThisDeviceOnly)
    : secrets.remove(PENDING_REVOKE_KEY);

export const sessionStore = new SessionStore();
