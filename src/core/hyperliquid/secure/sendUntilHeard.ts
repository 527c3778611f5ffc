import { delay } from '@/core/chains/delay';
import { isRefusalStatus } from '@/core/sdk/NuvraError';
import { noteOwner } from '@/core/session/owner';

/** Before the same is sent again. */
const PAUSES_MS = [1000, 2000];

/**
 * Sends a signed action until the exchange itself has heard it. What stands before the exchange refuses by an HTTP status,
 * and may refuse a copy of what has worked. The exchange takes a nonce only once: the same signature, sent again, tells more
 * and moves no money twice.
 */
export async function sendUntilHeard<Answer>(
  send: () => Promise<Answer>,
  statusOf: (answer: Answer) => unknown,
): Promise<Answer> {
  const owner = noteOwner();
  for (const pause of PAUSES_MS) {
    const answer = await send();
    if (!isRefusalStatus(statusOf(answer))) return answer;
    await delay(pause);
    if (!owner.isCurrent()) return answer;
  }
  return send();
}
