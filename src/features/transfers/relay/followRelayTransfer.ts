import { secureCoreService } from '@/core/wallet/secure/secureCoreService';
import { awaitBridgeStatus } from '../bridge/awaitBridgeStatus';
import { readRelayState, type SentRelayOutcome, type SentRelayTransfer } from './relayOutcome';

export interface RelayFollowing {
  /** Between two questions to Relay, whose own messages come at once. */
  intervalMs?: number;
  /** After this long a transfer that has not ended is left as "pending". 0 asks once. */
  timeoutMs?: number;
}

/** Asks Relay what became of a transfer. Only Relay's last word ends it: no answer, however late, is a failure. */
export async function followRelayTransfer(
  sent: SentRelayTransfer,
  { intervalMs, timeoutMs = 180_000 }: RelayFollowing = {},
): Promise<SentRelayOutcome> {
  const { requestId, txHashes, startedAt, isEarlier } = sent;
  const known = { requestId, txHashes, startedAt, ...(isEarlier && { isEarlier }) };
  const bridge = secureCoreService.getSDK()?.bridge;
  if (!requestId || !bridge) return { ...known, state: 'pending' };
  const { status } = await awaitBridgeStatus(bridge, requestId, { intervalMs, timeoutMs });
  return { ...known, state: readRelayState(status), status };
}
