import { noteOwner, type WorkOwner } from '@/core/session/owner';
import type { PendingSendOperation } from './pendingSendRecord';

type Attempt = Pick<PendingSendOperation, 'attemptNonce'>;

/** Those of whose end somebody in this run of the app tells the person: a screen, or the toast of a request. */
const followed = new Map<string, WorkOwner>();

export const isFollowed = ({ attemptNonce = '' }: Attempt): boolean =>
  followed.get(attemptNonce)?.isCurrent() === true;

/** Those for which this run of the app may still send something. */
const inWork = new Set<string>();

export const isBeingSent = ({ attemptNonce = '' }: Attempt): boolean => inWork.has(attemptNonce);

export async function whileSending<Result>(
  { attemptNonce = '' }: Attempt,
  send: () => Promise<Result>,
): Promise<Result> {
  inWork.add(attemptNonce);
  try {
    return await send();
  } finally {
    inWork.delete(attemptNonce);
  }
}

/** From now on the caller tells, until they call the returned function. */
export function followAttempt(attempt: Attempt): () => void {
  const { attemptNonce } = attempt;
  if (!attemptNonce || isFollowed(attempt)) return () => undefined;
  followed.set(attemptNonce, noteOwner());
  return () => void followed.delete(attemptNonce);
}
