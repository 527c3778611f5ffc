import { delay } from '@/core/chains/delay';
import type { BridgeService } from '@/core/sdk/chainPlatform/BridgeService';
import { noteOwner } from '@/core/session/owner';

export type StatusReader = Pick<BridgeService, 'getStatus'>;

/** Relay has given up on a transfer. Before it sends the money back it says so, too, for some seconds. */
export const BRIDGE_FAILURE = 'failure';
/** What is still called a failure by then is one. */
const STANDS_MS = 10_000;
const ASK_AGAIN_MS = 2000;

/** Since when each transfer is called one, by Relay's name for it. */
const failedSince = new Map<string, number>();

/** It stood already when the person was told, perhaps before a restart. */
export const believeFailure = (requestId: string): void => void failedSince.set(requestId, 0);

/** What Relay says of a transfer. A failure is asked about until it stands, or turns out to be money on its way back. */
export async function readBridgeStatus(bridge: StatusReader, requestId: string) {
  const owner = noteOwner();
  for (;;) {
    const answer = await owner.settle(bridge.getStatus(requestId));
    if (answer.status !== BRIDGE_FAILURE) {
      failedSince.delete(requestId);
      return answer;
    }
    const since = failedSince.get(requestId) ?? Date.now();
    failedSince.set(requestId, since);
    if (Date.now() - since >= STANDS_MS) return answer;
    await owner.settle(delay(ASK_AGAIN_MS));
  }
}
