import { serverNow } from '@/core/serverClock';
import { noteOwner } from '@/core/session/owner';
import { followRelayTransfer } from '@/features/transfers/relay/followRelayTransfer';
import type { RelayOutcome, SentRelayOutcome } from '@/features/transfers/relay/relayOutcome';
import { whySendNeverPaid } from '../pending/chainMemory';

/** An hour in all. By now the person knows that it takes long, and Relay is asked less often. */
const ROUNDS = 12;
const ROUND = { timeoutMs: 5 * 60_000, intervalMs: 30_000 };

/** Waits for Relay's last word on a send, or until it is sure that the payment was never made. */
export async function awaitLateEnd(sent: SentRelayOutcome): Promise<RelayOutcome> {
  const owner = noteOwner();
  const { startedAt = serverNow() } = sent;
  let latest = sent;
  for (let round = 0; ; round += 1) {
    const error = await owner.settle(whySendNeverPaid({ ...latest, startedAt }));
    if (error) return { state: 'not-sent', error };
    if (latest.state !== 'pending' || round === ROUNDS) return latest;
    latest = await followRelayTransfer(sent, ROUND);
  }
}
