import type { WorkOwner } from '@/core/session/owner';

/** As the list of open orders has it; `unknown` when it cannot be read. */
export type CancelledOrderStanding = 'gone' | 'open' | 'unknown';

interface Cancellation {
  owner: WorkOwner;
  /** Its answer was lost, so that it may still be on its way. */
  mayStillArrive: boolean;
  readStanding(): Promise<CancelledOrderStanding>;
}

/** So long after its answer was lost, a request has arrived, if it ever does. */
const ARRIVES_WITHIN_MS = 30_000;
/** By then the list knows of a cancellation. One that is refused may be a copy of one that has worked. */
const LISTED_WITHIN_MS = 3000;
const GIVE_UP_MS = 80_000;
const PAUSE_MS = 3000;

/** Looks until the list says what became of an order that was to be cancelled. Only asks, and never fails. */
export async function awaitCancellation(cancellation: Cancellation): Promise<CancelledOrderStanding> {
  const { owner, mayStillArrive, readStanding } = cancellation;
  const since = Date.now();
  const knownAfter = mayStillArrive ? ARRIVES_WITHIN_MS : LISTED_WITHIN_MS;
  while (owner.isCurrent()) {
    const standing = await readStanding().catch(() => 'unknown' as const);
    const age = Date.now() - since;
    const isKnown = standing === 'gone' || (standing === 'open' && age >= knownAfter);
    if (isKnown || age >= GIVE_UP_MS) return standing;
    await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
  }
  return 'unknown';
}
