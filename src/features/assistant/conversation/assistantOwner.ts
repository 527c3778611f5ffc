import { useAuthStore } from '@/core/auth/authStore';
import { getAccessToken, getSessionState } from '@/core/session';
import { noteOwner } from '@/core/session/owner';
import { assistantAccessTokenForOwner } from './ownerGuards';

/** The work was another person's. Whoever receives it does nothing more, and says nothing. */
export class StaleAssistantOwnerError extends Error {
  override name = 'StaleAssistantOwnerError';
  constructor() {
    super('Ask Nuvra owner changed');
  }
}

/** The signed-in person's user id; null while their session and their profile don't belong together. */
export function getSignedInUserId(): string | null {
  const session = getSessionState();
  const { user, profileSubject } = useAuthStore.getState();
  return session.status === 'signed_in' && user && profileSubject === session.subject
    ? String(user.id)
    : null;
}

export interface AssistantOwner {
  readonly userId: string;
  isCurrent(): boolean;
  /** Waits for the work. Throws `StaleAssistantOwnerError` when its result has no owner any more. */
  settle<Result>(work: Promise<Result>): Promise<Result>;
  /** Never another person's. */
  getAccessToken(): Promise<string | null>;
}

export function noteAssistantOwner(userId: string): AssistantOwner {
  const session = noteOwner();
  const isCurrent = () => session.isCurrent() && getSignedInUserId() === userId;
  const assertCurrent = () => {
    if (!isCurrent()) throw new StaleAssistantOwnerError();
  };
  const owner: AssistantOwner = {
    userId,
    isCurrent,
    async settle(work) {
      try {
        return await work;
      } finally {
        assertCurrent();
      }
    },
    async getAccessToken() {
      const sessionAccessToken = await owner.settle(getAccessToken());
      return assistantAccessTokenForOwner({
        ownerUserId: userId,
        sessionUserId: getSignedInUserId(),
        sessionAccessToken,
        sdkAccessToken: null,
      });
    },
  };
  return owner;
}
