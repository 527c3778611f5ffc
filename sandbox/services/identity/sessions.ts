import { randomBytes, randomUUID } from 'node:crypto';
import { defineState, type Sandbox } from '../../sandbox.ts';
import {
  ACCESS_TOKEN_SECONDS,
  endSession,
  issueAccessToken,
  type Person,
} from '../../world/people/people.ts';

/** One sign-in on one device. Its refresh token changes with every renewal. */
interface Session {
  sid: string;
  person: Person;
  refreshToken: string;
  /** The renewal that made the present refresh token: asked again, it is answered again. */
  lastRenewal?: { requestId: string; from: string };
  ended: boolean;
}

interface SessionTokens {
  accessToken: string;
  refreshToken: string;
  expiresIn: number;
}

/** Every refresh token ever given out, so that an old one still leads to its session. */
const sessions = defineState(() => new Map<string, Session>());

function tokensOf(sandbox: Sandbox, { person, sid, refreshToken }: Session): SessionTokens {
  return {
    accessToken: issueAccessToken(sandbox, person, { sid }),
    refreshToken,
    expiresIn: ACCESS_TOKEN_SECONDS,
  };
}

function renewToken(sandbox: Sandbox, session: Session): void {
  session.refreshToken = randomBytes(32).toString('base64url');
  sessions(sandbox).set(session.refreshToken, session);
}

export function startSession(sandbox: Sandbox, person: Person): SessionTokens {
  const session: Session = { sid: randomUUID(), person, refreshToken: '', ended: false };
  renewToken(sandbox, session);
  return tokensOf(sandbox, session);
}

/** New tokens for a refresh token that is still good, or nothing for one that isn't. */
export function renewSession(
  sandbox: Sandbox,
  refreshToken: string,
  requestId?: string,
): SessionTokens | undefined {
  const session = sessions(sandbox).get(refreshToken);
  if (!session || session.ended) return undefined;
  const { lastRenewal } = session;
  const repeated = requestId && lastRenewal?.requestId === requestId && lastRenewal.from === refreshToken;
  if (!repeated) {
    if (session.refreshToken !== refreshToken) {
      // A used token has come back with another request: it was copied, and the session can't be trusted.
      finish(sandbox, session);
      return undefined;
    }
    renewToken(sandbox, session);
    session.lastRenewal = requestId ? { requestId, from: refreshToken } : undefined;
  }
  return tokensOf(sandbox, session);
}

/** Signs out on one device. Unknown and ended sessions are fine: there is nothing left to end. */
export function finishSession(sandbox: Sandbox, refreshToken: string): void {
  const session = sessions(sandbox).get(refreshToken);
  if (session) finish(sandbox, session);
}

function finish(sandbox: Sandbox, session: Session): void {
  session.ended = true;
  endSession(sandbox, session.sid);
}
