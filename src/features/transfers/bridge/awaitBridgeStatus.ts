import { delay } from '@/core/chains/delay';
import { nuvraTransport } from '@/core/realtime/NuvraTransport';
import { holdPrivateSubscription } from '@/core/realtime/privateSubscription';
import { readText } from '@/core/records';
import { noteOwner } from '@/core/session/owner';
import { updateBridgeStatusForTransaction } from './bridgeStatusStore';
import { BRIDGE_FAILURE, readBridgeStatus, type StatusReader } from './readBridgeStatus';

/** Relay's last words on a transfer. Every other status is free text, and means that it is on its way. */
export const BRIDGE_TERMINAL_STATUSES: readonly string[] = ['success', BRIDGE_FAILURE, 'refund', 'refunded'];

/**
 * Waits for Relay's last word on a transfer, which the backend pushes, and is asked for besides. A read that fails is
 * repeated and says nothing about the money. When the time is up, the answer holds the latest status, or none.
 */
export async function awaitBridgeStatus(
  bridge: StatusReader,
  requestId: string,
  { timeoutMs, intervalMs = 10_000 }: { timeoutMs: number; intervalMs?: number },
): Promise<{ status?: string }> {
  const owner = noteOwner();
  const deadline = Date.now() + timeoutMs;
  let latest: string | undefined;
  let hasEnded = false;
  let end = () => {};
  const ended = new Promise<void>((resolve) => {
    end = resolve;
  });

  function take(status: string | undefined): void {
    if (!status || hasEnded || !owner.isCurrent()) return;
    latest = status;
    updateBridgeStatusForTransaction(requestId, status);
    if (!BRIDGE_TERMINAL_STATUSES.includes(status)) return;
    hasEnded = true;
    end();
  }

  const ask = () =>
    readBridgeStatus(bridge, requestId).then(
      ({ status }) => take(status),
      () => undefined,
    );

  const stopListening = nuvraTransport.onMessage(['BRIDGE_STATUS_CHANGED'], (message) => {
    if (message.requestId !== requestId) return;
    const status = readText(message.status);
    if (status === BRIDGE_FAILURE) void ask();
    else take(status);
  });
  const release = holdPrivateSubscription();
  try {
    for (;;) {
      await owner.settle(Promise.race([ended, ask()]));
      const remaining = deadline - Date.now();
      if (hasEnded || remaining <= 0) return { status: latest };
      await owner.settle(Promise.race([ended, delay(Math.min(intervalMs, remaining))]));
      if (hasEnded) return { status: latest };
    }
  } finally {
    // A read that is still out comes too late to say anything.
    hasEnded = true;
    release();
    stopListening();
  }
}
