/** What was sent for one quote, as far as it is known. */
export interface SentRelayTransfer {
  /** Relay's name for the transfer. Without it nobody can ask what became of the money. */
  requestId?: string;
  /** Of the payments, on the origin chain, as far as they are known. */
  txHashes: readonly string[];
  /** When it was sent, or was about to be, by the server's clock. */
  startedAt?: number;
  /** It was under way already when the person asked for the same once more. Nothing was sent again. */
  isEarlier?: boolean;
}

/**
 * What became of a transfer over Relay.
 *
 * - "not-sent": surely nothing has left the person's account. They may try again.
 * - "pending": the money may have left and is still on its way. It must not be sent again.
 * - "delivered", "refunded", "failed": Relay's last word.
 */
export type RelayOutcome =
  | { state: 'not-sent'; error: string }
  | (SentRelayTransfer & {
      state: 'pending' | 'delivered' | 'refunded' | 'failed';
      /** Relay's latest status, in its own words; missing when it could not be asked. */
      status?: string;
    });

export type SentRelayOutcome = Exclude<RelayOutcome, { state: 'not-sent' }>;

/** Whether the payment is known to have gone out. The record is older than it, and may be all that there is. */
export const hasSurelyLeft = ({ state, txHashes, status = 'waiting' }: SentRelayOutcome): boolean =>
  state !== 'pending' || txHashes.length > 0 || status !== 'waiting';

/** Relay's own word for how a transfer stands, in ours. Only its last words end a transfer. */
export function readRelayState(status: string | undefined): SentRelayOutcome['state'] {
  if (status === 'success') return 'delivered';
  if (status === 'refund' || status === 'refunded') return 'refunded';
  return status === 'failure' ? 'failed' : 'pending';
}
